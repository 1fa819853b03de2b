/*
 * Picks the side panel that fits the scene and keeps a head above it with a title or two tabs.
 * Entering a scene, or a change noticed by the tick each second, leads to showScene. It derives a
 * style from the kind of copy, adds the switch and exit buttons where they apply, and hands the
 * style to onStyle, which stores it. From there apply draws the head and showChild swaps the
 * panel. Tabs and the guide come in at apply and leave the stored style alone.
 */
#include "module/modules/MainModule/MainMinBoxModule.h"

#include "core/TriggerManager.h"
#include "engine/Action.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "events/Task.h"
#include "module/ModuleManager.h"
#include "state/copy/CopyManager.h"
#include "state/copy/EscortManager.h"
#include "state/copy/HuntManager.h"
#include "state/people/GangManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {

ZK_MODULE(MainMinBoxModule)

namespace {

constexpr int TabLevel = 50, ActivityLevel = 50; // two tabs above it, bonfire and chests from it on
constexpr float FromTop = 212, FoldWay = 270, ExitHeight = 208, ExitY = 140;
constexpr Size HeadSize{262, 40}, TabSize{124, 38};
constexpr std::string_view TaskWord = "#main2plist/zhujiemian_zi_renwu.png", SideBar = "CopyInfo",
                           SecondTrigger = "MainMinBox.activities";
constexpr std::string_view TabWords[2][2] = {
    {"#main2plist/zhujiemian_zi_renwubai.png", "#main2plist/zhujiemian_zi_renwuhei.png"},
    {"#main2plist/zhujiemian_zi_duiwubai.png", "#main2plist/zhujiemian_zi_duiwuhei.png"}};

// Strictly above, so a player at level 50 still has the single title and gets the tabs at 51,
// while styleOf lets the activities in at 50 already.
bool hasTabs() { return the<RoleManager>().getLevel() > TabLevel; }

MinBoxStyle taskStyle() {
    if (!hasTabs()) return {.type = "MainTask", .btnImg = std::string(TaskWord)};
    // With tabs the type stays empty and infoList names the panels in the order of the tabs; apply
    // picks from it by _selectIndex. Code that tests for the tasks must therefore look at
    // doubleBtn as well as at type.
    return {.doubleBtn = true, .infoList = {"MainTask", "TeamInfo"}};
}
MinBoxStyle roastStyle() {
    return {.type = "RoastInfo", .btnImg = "#main2plist/quanchengkaohuo_zi_quanchengkaohuoa.png"};
}
MinBoxStyle collectStyle() { return {.type = "CollectInfo", .btnImg = "word/zhujiemian_zi_caijibaoxiang.png"}; }
MinBoxStyle escortStyle() { return {.type = "MainEscort", .btnImg = "word/husongxiannv_zi_husongxiannvb.png"}; }
MinBoxStyle huntStyle() { return {.type = "CopyInfo", .btnImg = "word/wenquan_shaungbeishaguai.png"}; }
MinBoxStyle gangStyle() {
    auto activity = the<GangManager>().getActivityData();
    return {.type = "MainGang", .btnImg = activity ? activity->cfg.name : ""};
}

// The guild's runs most of the day. So it leaves the tasks their place, and is a tap away.
std::string activityOf(const MinBoxStyle& style) {
    // Anything that isn't the tasks counts as an activity under its panel's name, copies included,
    // so this can return CopyInfo. For the tasks the answer is MainGang while a member's guild has
    // time left on its activity, and otherwise empty.
    if (!style.doubleBtn && style.type != "MainTask") return style.type;
    auto& guild = the<GangManager>();
    auto activity = guild.getActivityData();
    return guild.isGangMember() && activity && activity->time > 0 ? "MainGang" : "";
}

// Copies whose panel has a title of its own; an empty one has none.
struct Titled {
    int copyType;
    std::string_view child, image;
};
constexpr Titled Titles[] = {
    {CopyDef::PVPTower, "CopyInfo", TaskWord},
    {CopyDef::WorldBoss, "CopyInfo", TaskWord},
    {CopyDef::FlyBoss, "CopyInfo", ""},
    {CopyDef::CrossBoss, "CopyInfo", ""},
    {CopyDef::SuperGoldVip, "CopyInfo", ""},
    {CopyDef::GoldVip, "CopyInfo", ""},
    {CopyDef::Escort, "CopyInfo", "word/husongxiannv_zi_husongxiannvb.png"},
    {CopyDef::GangScene, "CopyInfo", "word/bangpai_zi_xianmengzhudia.png"},
    {CopyDef::Question, "QuestionInfo", "word/dati_ziz_jifenpaihangbang.png"},
    {CopyDef::Spring, "CopyInfo", "word/wenquan_wenquan.png"},
    {CopyDef::Home, "HomeInfo", "word/jiayuan_zi_jiayuanqingkuang.png"},
    {CopyDef::Pet, "CopyInfo", "image/cm_null.png"},
    {CopyDef::Money, "CopyInfo", "image/cm_null.png"},
    {CopyDef::PVPAcross, "CopyInfo", "word/kuafu_zi_kuafu1.png"},
    {CopyDef::GoldBattle, "CopyInfo", "word/kuafuzhenba_zi_kuafu1v1zhengba.png"},
    {CopyDef::Fairyland, "CopyInfo", ""},
    {CopyDef::CrossFairyland, "CopyInfo", ""},
    {CopyDef::PeakBattle, "CopyInfo", ""},
    {CopyDef::PVPAcrossReady, "CopyInfo", ""},
    {CopyDef::FlaseFamBoss, "CopyInfo", ""},
};

// The order is the priority: outside, an escort under way comes before the rest, then the level
// gate, then the roast before the chests. A copy with no rule and no row in Titles falls to the
// end, where the copy id decides between the tasks and the general copy panel.
MinBoxStyle styleOf(int copyType) {
    const auto& copies = the<CopyManager>();
    bool isOutside = copyType == CopyDef::MainScene || copyType == CopyDef::Hangup;
    if (isOutside && the<EscortManager>().getEscortInfo()) return escortStyle(); // its time goes on
    if (copyType == CopyDef::MainScene) {
        if (the<RoleManager>().getLevel() < ActivityLevel) return taskStyle();
        if (copies.getCopyActivityTime(CopyDef::RoastID) > 0) return roastStyle();
        return copies.getCopyActivityTime(CopyDef::CollectId) > 0 ? collectStyle() : taskStyle();
    }
    if (copyType == CopyDef::Hangup)
        return the<HuntManager>().getHangupAddExpState() == CopyDef::ActStateDoing ? huntStyle() : taskStyle();
    if (copyType == CopyDef::Siege) { // the contest of guilds, or a castle, which is stormed at any time
        bool isContest = the<RoleManager>().getCopyId() == CopyDef::COPY_ID_SIEGE;
        if (isContest && copies.getCopyActivityTime(CopyDef::COPY_ID_SIEGE) == 0) return taskStyle();
        return {.type = "CopyInfo", .btnImg = "word/xianmengzhengba_zi_xianmengzhengba.png"};
    }
    for (const Titled& titled : Titles)
        if (titled.copyType == copyType)
            return {.type = std::string(titled.child),
                    .btnImg = std::string(titled.image),
                    .NoShowHeard = titled.image.empty()};
    if (!the<RoleManager>().getCopyId()) return taskStyle();
    return {.type = "CopyInfo", .btnImg = std::string(TaskWord)};
}

} // namespace

MinBoxStyle MainMinBoxModule::makeMinBoxStyleData(int sceneId) {
    int copyType = the<CopyManager>().getCopyTypeBySceneId(sceneId);
    MinBoxStyle style = styleOf(copyType);
    const CopyTypeConfig* cfg = the<CopyManager>().getCopyTypeCfg(copyType);
    // Filled in every time, with 0 where the type has no configuration, so that onStyle puts the
    // head back after a copy that had moved it.
    style.offsetY = cfg ? float(cfg->offsetY) : 0.f;
    return style;
}

void MainMinBoxModule::registerAll(bool isRegister) {
    UIModule::registerAll(isRegister);
    addEvent(EventName::WORLD_ENTER_END, &MainMinBoxModule::showScene, isRegister);
    addEvent(EventName::MAIN_CHANGE_MIN_MENU_BTN, &MainMinBoxModule::onStyle, isRegister);
    addEvent(EventName::GUIDE_SHOW_MIN_BOX_EVENT, &MainMinBoxModule::onGuideStyle, isRegister);
    addEvent(EventName::MAIN_MIN_MENU_EXPAND, &MainMinBoxModule::onExpand, isRegister);
    addEvent(EventName::MOVE_MIN_MAP, &MainMinBoxModule::onMoveMinMap, isRegister);
    addEvent(EventName::COPY_EXIT_BTN, &MainMinBoxModule::onExitBtn, isRegister);
}

void MainMinBoxModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    Size screen = the<Scene>().size();
    _root->pos(0, screen.height - FromTop)->pin(0, 1);
    _head = _root->add<Node>();
    _head->add<Sprite9>("image/fenjie_heitiao.png", HeadSize)->anchor(0, 1)->name("ground");
    _title = _head->add<Sprite>(TaskWord)->pos(HeadSize.width / 2, -HeadSize.height / 2);
    for (int i = 0; i < 2; ++i) {
        auto* tab = _head->add<Button>(ButtonImages{"#common2plist/cm_null.png", "#main2plist/cm_but_duiwu_pressed.png",
                                                    "#main2plist/cm_but_duiwu_pressed.png"});
        tab->size(TabSize)->pos(TabSize.width / 2 + 5 + float(i) * (TabSize.width + 4), -HeadSize.height / 2);
        // Tabs count from 1, as _selectIndex does. Their centres lie at 67 and 195, since each is
        // 124 wide with 4 between them, so the second ends at 257, within the head's 262.
        tab->onTap({this, [this, i] { selectTab(i + 1); }});
        _tabs[std::size_t(i)] = tab;
    }
    _arrow = _root->add<Sprite>("#main2plist/cm_but_renwu_jiantou_normal.png")
                 ->pos(HeadSize.width + 18, -HeadSize.height / 2)
                 ->z(2);
    _arrow->onTouch({this, [this](const TouchEvent& event) {
                         // The event carries the state before the tap. onExpand compares it with
                         // _isHidden and turns it round, so the head folds on the same message as
                         // the others who listen.
                         if (event.phase == TouchEvent::Began)
                             the<EventManager>().dispatchEvent(EventName::MAIN_MIN_MENU_EXPAND, bool(_isHidden));
                     }});
    // The y is counted from the root, which lies 212 below the top edge: 348 is 136 above the
    // screen, and 140 is 72 below its top. So the button is out of view until the small map leaves
    // that corner.
    _exit = _root->add<Node>()->pos(screen.width - 70, ExitHeight + ExitY)->pin(1, 1);
    _child.clear();
    _isHidden = false;
    // Must come after the tabs, title, arrow and exit node are made, since apply and showChild
    // write to them at once.
    showScene();
    the<TriggerManager>().addSecTrigger(SecondTrigger, {this, &MainMinBoxModule::onSecond});
}

void MainMinBoxModule::doUnLoad(const Data& loadData) {
    the<TriggerManager>().delSecTrigger(SecondTrigger);
    the<CopyManager>().setExitFunc({});
    if (!_child.empty()) the<ModuleManager>().close(std::exchange(_child, {}));
    the<ModuleManager>().close("MainTask"); // which stays open behind the others
    _exitButton = _exchange = nullptr;
    _exitText = nullptr;
    UIModule::doUnLoad(loadData);
}

// An activity has begun around him, or is over.
void MainMinBoxModule::onSecond() {
    int copyType = the<CopyManager>().getCopyType();
    if (copyType != CopyDef::MainScene && copyType != CopyDef::Hangup) return;
    std::string now = activityOf(makeMinBoxStyleData(the<WorldManager>().getQuarnel().getWorldId()));
    if (now.empty() && _child == "MainGang") return; // it tells of its end until he switches
    // A player who passes from level 50 to 51 with the tasks showing gets his tabs here. The style
    // stored by showScene then has an empty type, so this doesn't hold again on the next tick.
    bool hasGrown = hasTabs() && _style.type == "MainTask";
    if (now != _activity || hasGrown) showScene();
}

// A tap switches between the tasks and an activity, for as long as that runs.
void MainMinBoxModule::showScene() {
    if (std::exchange(_showsExit, false)) showExitCopyBtn(false);
    MinBoxStyle style = makeMinBoxStyleData(the<WorldManager>().getQuarnel().getWorldId());
    _activity = activityOf(style);
    if (_exchange) std::exchange(_exchange, nullptr)->remove();
    if (_activity.empty()) _switched.clear();
    constexpr std::string_view Beside[] = {"RoastInfo", "CollectInfo", "MainEscort", "MainGang"};
    // For the guild the tasks come first and the activity second; for the other three it is the
    // reverse. Say the roast runs and he taps: _switched becomes RoastInfo, so the next showScene
    // starts at 2 and shows the tasks. Once no activity is left, the choice is forgotten.
    if (std::ranges::count(Beside, _activity)) {
        MinBoxStyle other = _activity == "MainGang" ? gangStyle() : taskStyle();
        // Both choices share the scene's offset, so the head keeps its height when he switches.
        other.offsetY = style.offsetY;
        bool hasSwitched = _activity == _switched;
        showExchangeBtn({{style, "切换"}, {other, "切换"}}, hasSwitched ? 2 : 1);
        if (hasSwitched) style = other;
    }
    onStyle(style);
    // The side bar has its own way out. Where something else shows, the player needs one as well.
    CopyProcessor* copy = the<CopyManager>().getCurProcessor();
    _showsExit = copy && copy->getCurCopyId() && _child != SideBar && _child != "HomeInfo";
    if (_showsExit)
        showExitCopyBtn(true, "退出副本", {this, [] { the<CopyManager>().getCurProcessor()->doExitCopy(); }});
}

void MainMinBoxModule::onStyle(const MinBoxStyle& style) {
    _style = style;
    // An offset of 0 still counts as set and moves the head back; an unset one leaves it in place.
    if (style.offsetY) _head->y(*style.offsetY);
    apply(_style);
}

// Shown for now; a tap on a tab brings the scene's own style back.
void MainMinBoxModule::onGuideStyle(const std::string& word) {
    if (word == "task" && _child == SideBar) return; // which has them itself
    if (word == "task") {
        // Otherwise a player on the team tab would be shown the team, since apply goes by
        // _selectIndex.
        if (hasTabs()) _selectIndex = 1;
        apply(taskStyle());
    } else if (word == "roast") {
        apply(roastStyle());
    } else if (word == "collect") {
        apply(collectStyle());
    } else if (word == "hangup") {
        apply(huntStyle());
    }
}

void MainMinBoxModule::apply(const MinBoxStyle& style) {
    for (int i = 0; i < 2; ++i) {
        // The chosen tab is disabled, so a second tap on it does nothing. _selectIndex outlasts a
        // scene: a player who chose the team gets it again when the tabs return.
        bool chosen = _selectIndex == i + 1;
        _tabs[std::size_t(i)]->visible(style.doubleBtn)->enabled(!chosen)->face(TabWords[i][chosen ? 1 : 0]);
    }
    _title->visible(!style.doubleBtn && !style.NoShowHeard);
    _head->child("ground")->visible(style.doubleBtn || !style.NoShowHeard);
    _title->picture(style.btnImg.empty() ? TaskWord : style.btnImg);
    // Tab 1 becomes entry 0. Past the end of infoList the key is empty, and showChild then puts
    // the old panel away and opens none.
    std::size_t entry = std::size_t(_selectIndex) - 1;
    showChild(!style.doubleBtn ? style.type : entry < style.infoList.size() ? style.infoList[entry] : "");
}

void MainMinBoxModule::showChild(const std::string& key) {
    auto& events = the<EventManager>();
    auto& modules = the<ModuleManager>();
    // These three can stay across scenes. Another key, CopyInfo say, is closed and opened again
    // even when it repeats, as from one copy to the next.
    bool stays = key == _child && (key == "MainTask" || key == "TeamInfo" || key == "RoastInfo");
    if (stays && key == "MainTask") events.dispatchEvent(EventName::SHOW_MAIN_TASK_PAGE, ShowEvent{true});
    if (stays) return;
    // The list of tasks is only hidden, since it is soon wanted again.
    if (_child == "MainTask") events.dispatchEvent(EventName::SHOW_MAIN_TASK_PAGE, ShowEvent{false});
    else if (!_child.empty()) modules.close(_child);
    _child = key;
    _head->visible(key != SideBar), _arrow->visible(key != SideBar); // which has its own
    if (!key.empty() && modules.exists(key)) modules.open(key, {}, key == "CopyInfo");
    // This head is folded already: false differs from _isHidden, so its own onExpand ignores the
    // event.
    if (_isHidden) events.dispatchEvent(EventName::MAIN_MIN_MENU_EXPAND, false); // what has just opened folds too
    events.dispatchEvent(EventName::MAIN_MIN_MENU_ITEM, MinBoxItemEvent{true, key});
}

void MainMinBoxModule::selectTab(int index) {
    _selectIndex = index;
    apply(_style);
}

// ---- folding

void MainMinBoxModule::onExpand(bool wasHidden) {
    if (wasHidden != _isHidden) return;
    _isHidden = !wasHidden;
    // 270 is 8 more than the head's width, so it leaves the screen wholly, while the arrow goes
    // from 280 to 22 and stays in reach.
    _head->run(moveXTo(.2f, _isHidden ? -FoldWay : 0));
    _arrow->run(moveXTo(.2f, _isHidden ? 22 : HeadSize.width + 18));
    _arrow->flip(_isHidden);
}

// ---- buttons

void MainMinBoxModule::onMoveMinMap(const HideEvent& event) {
    _exit->run(moveYTo(.5f, event.isHide ? ExitY : ExitHeight + ExitY)->ease("backOut"));
}

void MainMinBoxModule::onExitBtn(const CopyExitBtnEvent& event) {
    // One way out is enough where the side bar has its own, unless this one does something else.
    const CopyTypeConfig* type = the<CopyManager>().getCopyTypeCfg(the<CopyManager>().getCopyType());
    bool hasOne = _child == SideBar && type && type->exitState > 0 && !event.onClick;
    showExitCopyBtn(event.isShow && !hasOne, event.label, event.onClick);
}

void MainMinBoxModule::showExitCopyBtn(bool isShow, std::string_view label, Callback<void()> callFunc) {
    if (!isShow) {
        if (_exitButton) std::exchange(_exitButton, nullptr)->remove();
        return;
    }
    if (!_exitButton) {
        _exitButton = _exit->add<Button>("#main2plist/cm_but_tuichua_normal.png")->name("exit");
        // The handler is bound when the button is made. A later call while it stands can change
        // the label alone, so a new handler needs the button removed first.
        _exitButton->onTap({this, [callFunc] { callFunc ? callFunc() : the<CopyManager>().leave(); }});
        _exitText = _exitButton->add<Label>("", 18.f)
                        ->outline({30, 40, 50, 255})
                        ->anchor(.5f, .5f)
                        ->pos(_exitButton->width() / 2, -14);
    }
    if (!label.empty()) _exitText->text(label);
}

void MainMinBoxModule::showExchangeBtn(std::vector<Exchange> choices, int current) {
    _choices = std::move(choices);
    if (!_exchange) {
        // A new button starts at the given choice; with one in place the choice stays as the
        // player left it. That is why showScene removes the old button first.
        _choice = current;
        _exchange = _root->add<Button>("#main2plist/quanchengkaohuo_qiehuan.png", "", 16.f)
                        ->pos(HeadSize.width + 95, -HeadSize.height / 2);
        _exchange->countsOnce()->onTap({this, [this] {
                                            // Unfolds before the switch, so the player sees the
                                            // new panel, and showChild finds the head open and
                                            // sends no fold.
                                            if (_isHidden)
                                                the<EventManager>().dispatchEvent(EventName::MAIN_MIN_MENU_EXPAND,
                                                                                  true);
                                            _choice = 3 - _choice;
                                            _switched = _choice == 2 ? _activity : "";
                                            if (_choice <= int(_choices.size()))
                                                onStyle(_choices[std::size_t(_choice) - 1].style);
                                        }});
    }
    if (current >= 1 && current <= int(_choices.size())) _exchange->text(_choices[std::size_t(current) - 1].label);
}

} // namespace zk
