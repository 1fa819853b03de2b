/*
 * Either sends the step to the server and ends when the answer names the same guide and step, or
 * asks for a title reward, or brings the hero to a point. The last has three ways: entering
 * another scene, walking when the point is near, and being placed by the server when it is far.
 * Placing hides the world behind a cover until both the answer and the position notice have come,
 * in whichever order. The flags and _loading record how far that has got.
 */
#include "base/Log.h"
#include "core/Spending.h"
#include "engine/Scene.h"
#include "engine/Shapes.h"
#include "module/LayerManager.h"
#include "module/common/window/LoadingUI.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/GuideModule/GuideBase.h"
#include "protocol/Task.h"
#include "protocol/World.h"
#include "state/player/RoleManager.h"
#include "state/world/HangupManager.h"
#include "state/world/WorldManager.h"

namespace zk {

ZK_SPENDS(CGGetGuideMarryRewardReq, GCPlayerDataUpdata)

// Has the server do what the step stands for, or takes the hero to `pos` in `sceneId`.
class GuideByServer : public GuideBase {
protected:
    // The position notice is not among these; it is registered only when the hero is to be placed.
    void registerAll(bool isRegister) override { registerCmd(&GuideByServer::onGCDoGuideStepRsp, isRegister); }
    void begin() override;
    void clear() override;

private:
    void guideRequest();
    void guideRequestTitle();
    void guideJumpToPoint();
    void enterScene();
    void walk();
    void askToBePlaced();
    void showLoading();
    void onEntered();
    void onGCDoGuideStepRsp(const GCDoGuideStepRsp& answer);
    void onGCSetPosNotify(const GCSetPosNotify& placed);
    void checkPlaced();

    MapPos goal() const { return {object().pos->x, object().pos->y}; }

    // _jumps tells the answer's handler that the answer alone doesn't end the step. The other two
    // are the halves that checkPlaced waits for.
    bool _jumps = false, _isAnswered = false, _isPlaced = false;
    Ref<Node> _cover;
    Ref<LoadingUI> _loading;
};
ZK_CLASS(GuideByServer)

namespace {

// Up to and including this distance the hero walks; beyond it the server places him.
constexpr float FarAway = 3000;
constexpr int TitleReward = 14;
constexpr std::string_view EndTimer = "task_find_way_stop_end_delay_GuideByServer";
// The bar goes to 90 while the server is awaited and to 100 once the hero is placed.
constexpr float AlmostThere = 90, There = 100;
constexpr LoadingUI::Look Bar{.background = "#common2plist/tongyong_jindutiaodi.png",
                              .bar = "#common2plist/tongyong_jindutiao.png",
                              .backgroundSize = {606, 22},
                              .barSize = {600, 16}};

} // namespace

void GuideByServer::begin() {
    const auto& func = object().func;
    std::string_view name = func.size() > 1 ? std::string_view(func[1]) : std::string_view();
    // The second entry of func picks the way. A missing or unknown name falls to the plain request
    // and is not reported as an error.
    if (name == "JumpToPoint") guideJumpToPoint();
    else if (name == "RequestTitle") guideRequestTitle();
    else guideRequest();
}

void GuideByServer::clear() {
    // Each pointer is emptied before its object goes, so clear may run both at the end and at the
    // disposal. The bar goes before the cover it was started in.
    if (_loading) std::exchange(_loading, nullptr)->dispose();
    if (_cover) std::exchange(_cover, nullptr)->remove();
}

// ---- the server does it

void GuideByServer::guideRequest() {
    WRITE_INFO("guide request data," + std::to_string(guideId()) + "-----" + std::to_string(step()), "guide");
    request(CGDoGuideStepReq{{guideId(), step()}});
}

void GuideByServer::guideRequestTitle() {
    request(CGGetGuideMarryRewardReq{TitleReward});
    // No answer is awaited here; the step ends by the timer once the request is sent.
    endSoon();
}

void GuideByServer::onGCDoGuideStepRsp(const GCDoGuideStepRsp& answer) {
    // Answers for another guide or step must not end this one.
    if (answer.guide.id != guideId() || answer.guide.step != step()) return;
    _isAnswered = true;
    // On a jump the answer is one of two things needed, so it is noted and checked, and the end is
    // left to checkPlaced.
    if (_jumps) return checkPlaced();
    WRITE_INFO("guide respond data," + std::to_string(guideId()) + "-----" + std::to_string(step()), "guide");
    endItem();
}

// ---- a point in the world

void GuideByServer::guideJumpToPoint() {
    _jumps = true;
    // Hanging up is switched off before the hero is moved.
    the<HangupManager>().setHangup(false);
    const Hero* hero = the<WorldManager>().getHero();
    // The scene is compared first, because the position of the hero says nothing about a point in
    // another scene.
    if (object().sceneId != the<RoleManager>().getSceneId()) return enterScene();
    if (!object().pos || !hero) {
        if (LOG_LEVEL > 0) WRITE_ERROR("guide " + std::to_string(guideId()) + " jumps to no point", "guide");
        return;
    }
    // At a distance of 3000 he still walks, at 3001 the server is asked.
    if (distance(hero->getPosition(), {goal().x, goal().y}) > FarAway) askToBePlaced();
    else walk();
}

void GuideByServer::enterScene() {
    // Listens before it asks to enter, so that the end of the entrance can't be missed.
    addEvent(EventName::ENTRANCE_ENTER_END, &GuideByServer::onEntered, true);
    // Without a point in the table the default position is sent, so here pos may be absent, unlike
    // on the ways within a scene.
    MapPos to = object().pos ? goal() : MapPos{};
    the<WorldManager>().enterWorld({.worldId = object().sceneId, .x = to.x, .y = to.y, .line = 1});
}

void GuideByServer::onEntered() {
    // The end of an entrance into another scene is passed over, and the item keeps listening.
    if (the<RoleManager>().getSceneId() != object().sceneId) return;
    // Dropped at once, so that a further entrance doesn't switch hanging up on again or set the
    // end a second time.
    addEvent(EventName::ENTRANCE_ENTER_END, &GuideByServer::onEntered, false);
    the<HangupManager>().setHangup(true);
    delayEndItem(std::string(EndTimer));
}

void GuideByServer::walk() {
    the<TipsWordManager>().showKey("task_find_way_near_target");
    the<EventManager>().dispatchEvent(
        EventName::MAP_FIND_WAY_TO_OBJ,
        FindWayEvent{.worldId = object().sceneId, .worldPt = goal(), .selectData = {.autoAttack = true}});
    // The step ends once the walk has been sent out, not when the hero arrives.
    delayEndItem(std::string(EndTimer));
}

void GuideByServer::askToBePlaced() {
    // Registered before the request goes out, so that a quick notice finds its handler.
    registerCmd(&GuideByServer::onGCSetPosNotify, true);
    request(CGDoGuideStepReq{{guideId(), step()}});
    showLoading();
}

void GuideByServer::showLoading() {
    _cover = the<LayerManager>().getLayer(LAYER::PLOT_LAYER)->add<Node>()->pos(the<Scene>().centre())->pin(.5f, .5f);
    // The handler does nothing by intent: it lets the cover take touches while the hero is being
    // placed.
    _cover->add<ColorLayer>(Color{18, 34, 42, 255})->onTouch({this, [] {}});
    _loading = new LoadingUI;
    _loading->startLoading(_cover.get(), {}, 4, Bar);
    _loading->showProgress(AlmostThere, true);
}

void GuideByServer::onGCSetPosNotify(const GCSetPosNotify& placed) {
    // A notice for a position other than the goal belongs to some other move and doesn't count.
    if (placed.pos != goal()) return;
    _isPlaced = true;
    checkPlaced();
}

void GuideByServer::checkPlaced() {
    // Runs after the answer and after the notice; the first call finds the other flag unset and
    // returns, the second finishes. Without _loading no placing is under way, as when the hero
    // walks or after clear.
    if (!_isAnswered || !_isPlaced || !_loading) return;
    _loading->showProgress(There);
    the<HangupManager>().setHangup(true);
    // The end goes through the timer, and endItem then calls clear, which takes off the bar and
    // the cover.
    delayEndItem(std::string(EndTimer));
}

} // namespace zk
