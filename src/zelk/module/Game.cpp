/*
 * Sets up the shared services of the client, advances them frame by frame and takes them down
 * again. The constructor ties the scene and the buttons to events, sound and tips through
 * callbacks. After it, either openFirstScreen or enterAtOnce brings up the first modules. From
 * then on the driver calls frame and asks untilNextFrame how long it may rest; _preparing carries
 * over from one to the other whether words are still being drawn ahead.
 */
#include "module/Game.h"

#include "base/Log.h"
#include "core/LoadingManager.h"
#include "core/MovieTables.h"
#include "core/Processable.h"
#include "engine/AudioManager.h"
#include "engine/Background.h"
#include "engine/Button.h"
#include "engine/Http.h"
#include "engine/Scene.h"
#include "events/Module.h"
#include "events/Net.h"
#include "module/LayerManager.h"
#include "module/ModuleManager.h"
#include "module/UIManager.h"
#include "module/manager/TipsWordManager.h"
#include "state/LoginManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>
#include <chrono>
#include <thread>

namespace zk {
namespace {

constexpr double TimeToPrepare = .002; // a frame
constexpr int TapSound = 2003;
constexpr int MostUpdates = 5000;    // until the role is in the game, with all that he has
constexpr double LongestFrame = .25; // after a pause the client doesn't run to catch up

} // namespace

Game::Game(std::unique_ptr<Transport> transport) {
    the<PictureCache>();
    the<MovieTables>();
    the<LayerManager>();
    the<MsgManager>().setTransport(std::move(transport));
    the<Scene>().onResized = [] { the<EventManager>().dispatchEvent(EventName::SCREEN_RESIZED); };
    the<Scene>().onAppState = [](bool inSight) {
        the<EventManager>().dispatchEvent(
            EventName::EVENT_APP_EVENT,
            std::string(inSight ? "APP_ENTER_FOREGROUND_EVENT" : "APP_ENTER_BACKGROUND_EVENT"));
    };
    Button::tapSound = [] { the<AudioManager>().playAudio(TapSound); };
    Button::unanswered = [] { the<TipsWordManager>().showWord("该功能尚未开放，敬请期待"); };
    startManagers();
}

Game::~Game() {
    // Both hooks are static and outlive this object, so they get empty functions, which can still
    // be called.
    Button::tapSound = Button::unanswered = [] {};
    // Modules end before the timers are run down below, so that the work they leave to the
    // scheduler is still done. The limit of 1000 rounds ends the loop even if some timer never
    // goes away.
    the<ModuleManager>().dispose();
    // Screens take themselves apart over several frames.
    for (int i = 0; i < 1000 && !the<SchedulerCaller>().keys().empty(); ++i) the<SchedulerCaller>().update(0);
    the<MsgManager>().setTransport(nullptr);
}

void Game::openFirstScreen() {
    the<ModuleManager>().open("NetState");
    the<ModuleManager>().open("ServerSelect");
    the<PictureCache>().drawAhead();
}

void Game::enterAtOnce(std::string_view moduleName) {
    the<ModuleManager>().open("NetState");
    the<LoginManager>().enterAtOnce();
    auto& net = the<MsgManager>();
    auto isReady = [] { return the<RoleManager>().getHumanData() && !the<LoadingManager>().isWaiting(); };
    // The sleep starts with the twelfth round, so a wait through all 5000 rounds lasts about five
    // seconds or longer.
    for (int i = 0; i < MostUpdates && !isReady() && net.status() != NetStatus::Failed; ++i) {
        net.update();
        if (i > 10) std::this_thread::sleep_for(std::chrono::milliseconds(1)); // a server on the network takes longer
    }
    // Only the role's data decides here: if it has come, the screens open even though something is
    // still loading.
    if (!the<RoleManager>().getHumanData()) return openFirstScreen();
    for (std::string_view behind : {"World", "Main"})
        if (behind != moduleName) the<ModuleManager>().open(behind);
    the<ModuleManager>().open(moduleName);
}

void Game::frame(double passed) {
    passed = std::min(passed, LongestFrame);
    auto& scene = the<Scene>();
    scene.updateActions(float(passed));
    scene.updateNodes(float(passed));
    // The time scale is applied here to the timers alone; actions and nodes are given the unscaled
    // time.
    the<SchedulerCaller>().update(passed * scene.timeScale);
    the<Http>().update();
    the<Background>().update();
    the<MsgManager>().update();
    _preparing = the<PictureCache>().drawWordsAhead(TimeToPrepare);
    if (!DEBUG_FPS) return;
    for (const std::string& error : takeErrors()) the<EventManager>().dispatchEvent(EventName::ERROR_TRACK_BACK, error);
}

double Game::untilNextFrame() const {
    if (the<Scene>().isMoving() || _preparing) return 0;
    constexpr double NetworkCheck = .05;
    double timer = the<SchedulerCaller>().untilNext();
    // A negative value means that no timer is waiting. A timer due in .2 s gives .05, one due in
    // .01 s gives .01.
    return timer < 0 ? NetworkCheck : std::min(timer, NetworkCheck);
}

} // namespace zk
