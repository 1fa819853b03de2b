/*
 * Brings up the main view in stages. Loading first runs the pages and processors found in the
 * class registry, then a timer opens the child screens one per tick. When that list is used up,
 * the end of loading is announced and the calls that can wait are spread over one-second ticks.
 * Unloading cancels the timers, unloads the parts and closes the children, while the part objects
 * stay until dispose. Apart from this it counts kills in a row, with a one-second timer that ends
 * the row after a quiet spell, and it shows or hides the whole main layer on request.
 */
#include "module/modules/MainModule/MainModule.h"

#include "base/Log.h"
#include "core/InGame.h"
#include "core/Language.h"
#include "engine/Action.h"
#include "engine/DigitText.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "events/Main.h"
#include "loaddata/Chat.h"
#include "loaddata/Copy.h"
#include "module/LayerManager.h"
#include "module/ModuleManager.h"
#include "module/manager/AlertManager.h"
#include "protocol/GameEnum.h"
#include "state/LoginManager.h"
#include "state/player/FuncManager.h"

namespace zk {

ZK_MODULE(MainModule)

namespace {

// Processors and pages, in the order in which they load. Each is a Processable; a page takes the main screen's root
// from getRoot() of the module "Main". One whose file is not there yet is left out.
constexpr std::string_view Pages[] = {
    ".module.modules.MainModule.processor.CommonProcessor",
    ".module.modules.MainModule.processor.ItemProcessor",
    ".module.modules.MainModule.ui.HeaderPanel",
    ".module.modules.MainModule.ui.SkillPage",
    ".module.modules.TipsModule.TipsShowAttrPanel",
    ".module.modules.TipsModule.TipsShowItemPanel",
};

// The other screens of the main view, a tick apart.
constexpr std::string_view Children[] = {"MainChat",    "MainMiniMap", "MainIcon",    "Herald",
                                         "Hostility",   "TipsIcon",    "MainTopIcon", "MainPhoneInfo",
                                         "MainExpTips", "MainMinBox",  "Guide"};
// Closed together with the children on unload, though openNextChild does not open them;
// ChatNotice, for one, is opened by doLoad.
constexpr std::string_view MoreToClose[] = {"ChatNotice", "CopyPopTips", "MainChildIcon"};

// The scheduler knows each timer by its name, so adding, asking and removing must use the same
// one.
constexpr std::string_view OpenTimer = "MainModule.delayOpenModule", DelayTimer = "MainModule_delay_handler",
                           ShowTimer = "main_show_main_layer_delay", KillTimer = "EffectHandler_EventKill_clear";
constexpr int MainScreen = 4; // as the login manager counts
constexpr int QuietTime = 15; // seconds that end a row of kills
constexpr int OverIcons = 100000;

} // namespace

// One list serves both directions, since isRegister is handed on to each call. A new listener
// needs no second entry for taking it off.
void MainModule::registerAll(bool isRegister) {
    UIModule::registerAll(isRegister);
    registerCmd(&MainModule::onDead, isRegister);
    registerCmd(&MainModule::onKillLimit, isRegister);
    registerCmd(&MainModule::onBrushBox, isRegister);
    addEvent(EventName::MAINLAYER_SHOWORHIDE, &MainModule::onShowOrHide, isRegister);
    addEvent(EventName::ACTIVE_SCENE_KILL_PEOPLE, &MainModule::onKillPeople, isRegister);
}

void MainModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    _root->pos(0, 0)->pin(0, 0);
    the<LayerManager>().getLayer(LAYER::MAIN_LAYER)->visible(true);
    // Parts are created on the first load and kept over an unload, so a second load calls load()
    // on the same objects. They come in the order of Pages.
    if (_parts.empty())
        for (std::string_view path : Pages)
            if (Ref<Processable> part =
                    ClassRegistry::has(path) ? ClassRegistry::newInstance<Processable>(path) : nullptr)
                _parts.push_back(part);
    for (auto& part : _parts) part->load();
    auto& modules = the<ModuleManager>();
    Point centre = the<Scene>().centre();
    if (modules.exists("ChatNotice")) modules.open(ChatNoticeData{LAYER::MAIN_LAYER, centre.x, centre.y + 200});
    // Starts the list from its beginning again, as an earlier unload may have stopped it halfway.
    _nextChild = 0;
    the<SchedulerCaller>().addCaller(OpenTimer, {this, &MainModule::openNextChild}, 0, .01);
}

// Opens one screen per tick. A key without a module is skipped within the same tick: with
// MainMiniMap absent, the second tick opens MainIcon. With all eleven present, the twelfth tick
// finds nothing left and finishes the loading.
void MainModule::openNextChild() {
    auto& modules = the<ModuleManager>();
    while (_nextChild < int(std::size(Children))) {
        std::string_view key = Children[_nextChild++];
        if (modules.exists(key)) {
            modules.open(key);
            return;
        }
    }
    // Without this the timer would go on and finish the loading again at each tick.
    the<SchedulerCaller>().removeCaller(OpenTimer);
    onAllDataLoadDone();
    // Set last, after the listeners of the load event and the calls that do not wait have run.
    the<LoginManager>().setWhere(MainScreen);
}

void MainModule::onAllDataLoadDone() {
    if (LOG_LEVEL > 0) WRITE_INFO("main ui load done ", "main");
    the<EventManager>().dispatchEvent(EventName::MAIN_MODULE_LOAD_DONE);
    the<ModuleManager>().setAutoDestroyModule(true, 10);
    // An unload takes the timer away but leaves the queue, so calls from an earlier load may still
    // be in it.
    _delayed.clear();
    // A place above 0 puts the call into the queue, in the order in which the list gives it; 0 or
    // less runs it at once, within this tick.
    for (auto [place, call] : inGameCalls())
        if (place > 0) _delayed.push_back(call);
        else call();
    the<SchedulerCaller>().addCaller(DelayTimer, {this, &MainModule::callNextDelayed}, 0, 1);
}

void MainModule::callNextDelayed() {
    // The tick after the last call finds the queue empty and takes the timer off.
    if (_delayed.empty()) return the<SchedulerCaller>().removeCaller(DelayTimer);
    auto* next = _delayed.front();
    _delayed.pop_front();
    next();
}

// The timers go first, so that no child opens and no waiting call runs while the screens close.
// Children are closed by the full list, because an unload may come before all of them have been
// opened. KillTimer is left to endStreak.
void MainModule::doUnLoad(const Data& loadData) {
    auto& timers = the<SchedulerCaller>();
    for (std::string_view timer : {OpenTimer, DelayTimer, ShowTimer}) timers.removeCaller(timer);
    for (auto& part : _parts) part->unload();
    for (std::string_view key : Children) the<ModuleManager>().close(key);
    for (std::string_view key : MoreToClose) the<ModuleManager>().close(key);
    endStreak();
    // The picture takes itself off the layer when its action ends, but _streak still refers to it
    // until it is replaced or dropped here.
    if (_streak) std::exchange(_streak, nullptr)->remove();
    UIModule::doUnLoad(loadData);
}

// With the list empty, a later doLoad would create the parts anew.
void MainModule::dispose() {
    for (auto& part : _parts) part->dispose();
    _parts.clear();
    UIModule::dispose();
}

// Hiding works at once, showing waits .3 seconds, and each event cancels a show still pending. A
// show followed by a hide .1 seconds later therefore leaves the layer hidden.
void MainModule::onShowOrHide(bool show) {
    auto& timers = the<SchedulerCaller>();
    timers.removeCaller(ShowTimer);
    if (!show) the<LayerManager>().getLayer(LAYER::MAIN_LAYER)->visible(false);
    else
        timers.addCaller(ShowTimer, {this, [] { the<LayerManager>().getLayer(LAYER::MAIN_LAYER)->visible(true); }}, 1,
                         .3);
}

void MainModule::onKillLimit(const GCKillMonsterLimitNotify& notify) {
    the<AlertManager>().showAlert({.alertType = "main_module_show_kill_moster_limit",
                                   .content = L("tips_ji_sha_shang_xian", notify.rate),
                                   .mode = AlertMode::OK,
                                   .yesLabel = L("tips_sure"),
                                   .size = {480, 270},
                                   .btnConY = -80});
}

// The notification is a mere signal. The wait opens if the player's level has unlocked collecting,
// and otherwise nothing happens.
void MainModule::onBrushBox(const GCBrushBoxNotify&) {
    if (the<FuncManager>().checkFuncOpenLevel(ENUM::FUNC_ID::COLLECT))
        the<ModuleManager>().open(FightWaitData{.funcName = "startCollect", .layer = 12, .time = 10});
}

// ---- kills in a row

void MainModule::onKillPeople() {
    // The timer runs through the whole row; a kill resets _killTime and not the timer. The first
    // kill only counts, and from the second on the number is shown.
    if (!the<SchedulerCaller>().hasCaller(KillTimer))
        the<SchedulerCaller>().addCaller(KillTimer, {this, &MainModule::onQuietSecond}, 0, 1);
    ++_killPeople;
    _killTime = 0;
    // The previous number may still be fading, so it goes before the new one appears in the same
    // place.
    if (_streak) _streak->remove();
    _streak = nullptr;
    if (_killPeople < 2) return;
    // With cascading opacity the fade of this node takes the picture and the digits with it.
    _streak = the<LayerManager>().getLayer(LAYER::MAIN_LAYER)->add<Node>()->z(OverIcons)->cascadeOpacity(true);
    _streak->pos(the<Scene>().centre() + Point{0, 100})->pin(.5f, .5f);
    _streak->add<Sprite>("#main2plist/liansha_zi_liansha.png")->anchor(1, .5f)->pos(-5, 0);
    _streak->add<DigitText>(std::to_string(_killPeople), NumCol::LIANJI)->anchor(0, .5f)->pos(5, 0);
    _streak->run(sequence({together({fadeOut(3), moveBy(2.5f, {0, 120})}), removeSelf()}));
}

// Counts ticks since the last kill. A second kill at tick 10 sets the count back to 0, so the row
// then lasts another 15 ticks.
void MainModule::onQuietSecond() {
    if (++_killTime >= QuietTime) endStreak();
}

// Also serves the player's death and the unload. The number on the screen is left alone and fades
// by its own action.
void MainModule::endStreak() {
    _killPeople = _killTime = 0;
    the<SchedulerCaller>().removeCaller(KillTimer);
}

void MainModule::onDead(const GCPlayerDeadNotify&) { endStreak(); }

} // namespace zk
