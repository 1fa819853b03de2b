/*
 * Runs the buttons under the portrait, the icons of timed activities, the countdown texts and the
 * hint bubble for the main icon bars. Server notices and events change single parts at once, while
 * onSecond() moves all countdowns and looks for the next activity when the minute changes. Icons
 * are mostly switched through the FuncManager: the code feeds it a function state and then writes
 * texts into the icon's cell. The flag _showBooze links two of these paths, since an activity with
 * an icon of its own is not shown as the next one too. doLoad has to create the buttons before
 * anything updates them, and onUnload ends the timers that use them.
 */
#include "module/modules/MainModule/icon/ActivityIcons.h"

#include "base/Format.h"
#include "core/Date.h"
#include "core/DateUtil.h"
#include "core/Language.h"
#include "core/Tables.h"
#include "core/TriggerManager.h"
#include "device/SDKManager.h"
#include "engine/Action.h"
#include "engine/Button.h"
#include "engine/DigitText.h"
#include "engine/Label.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "loaddata/CopyHall.h"
#include "loaddata/Main.h"
#include "module/ModuleManager.h"
#include "module/UIManager.h"
#include "module/common/Hourglass.h"
#include "module/manager/LinkManager.h"
#include "module/modules/MainModule/MainIconModule.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/CopyDef.h"
#include "protocol/GameEnum.h"
#include "state/battle/GoldBattleManager.h"
#include "state/copy/CopyManager.h"
#include "state/player/FuncManager.h"
#include "state/player/RoleManager.h"
#include "state/player/SettingManager.h"
#include "state/shop/VipManager.h"

namespace zk {
namespace {

using namespace ENUM;
constexpr std::string_view Second = "main_icon_sec_update", HintTimer = "MainIconModule_onHideSingContent",
                           Activities = "main_icon_act_icon";
constexpr double HintShown = 10, HintHidden = 20;
constexpr int NextActLevel = 49;
constexpr int HallActivity1 = 2019, HallActivity2 = 2020;
constexpr Point VipPlace{255, -122}, PassionPlace{165, -118}, OfflinePlace{395, -48}; // from the upper left corner
constexpr float HintEdge = -225;                                                      // from the right
constexpr float LongText = 14; // fits beside that of the next icon
constexpr float GlassScale = .25f;

// Fills one shared static object and returns its address, so the result holds only until the next
// call: use or copy it at once. The level is written only when the result is not null.
const CopyActivityPopData* noticeOf(int id, int* level) {
    static CopyActivityPopData notice;
    const MainActIconConfig* row = require<MainActIconConfig>().find(id);
    // An id without a row borrows the first row of the table, so null comes back only when the
    // table is empty.
    if (!row && require<MainActIconConfig>().size()) row = &require<MainActIconConfig>().begin()->second;
    if (!row) return nullptr;
    notice = {row->icon, row->font, row->desc, row->linkId};
    *level = row->linklevel;
    return &notice;
}

} // namespace

void ActivityIcons::registerAll(bool isRegister) {
    registerCmd(&ActivityIcons::onPlayerData, isRegister);
    registerCmd(&ActivityIcons::onOffline, isRegister);
    addEvent(EventName::MAIN_ICON_UPDATE_VIP_RED, &ActivityIcons::onVipRed, isRegister);
    addEvent(EventName::PASSION_ICON_PERCENT, &ActivityIcons::onPercent, isRegister);
    addEvent(EventName::ICON_FULL_STATE_CHANGE_EVENT, &ActivityIcons::onState, isRegister);
    addEvent(EventName::MAIN_ICON_SHOW_ACT_TIPS, &ActivityIcons::showActTips, isRegister);
    addEvent(EventName::MAIN_ICON_UPDATE_LEFT_TIME, &ActivityIcons::onLeftTime, isRegister);
    addEvent(EventName::MAIN_ICON_SHOW_TO_SIGN_BTN, &ActivityIcons::onHint, isRegister);
}

void ActivityIcons::doLoad(const Data&) {
    // The buttons come first: onFunctions writes to them without asking whether they exist. The
    // two calls at the end give the first state, without waiting for a tick or an event.
    createButtons();
    the<TriggerManager>().addSecTrigger(Second, {this, &ActivityIcons::onSecond});
    the<CopyManager>().addCopyActFunc(Activities, {this, &ActivityIcons::onActivityTimes});
    onFunctions();
    onActivityTimes();
}

void ActivityIcons::onUnload() {
    the<TriggerManager>().delSecTrigger(Second);
    // The tick, the activity callback and the hint timer all point at this object and its nodes,
    // so they end before the references are dropped.
    the<CopyManager>().delCopyActFunc(Activities);
    the<SchedulerCaller>().removeCaller(HintTimer);
    _hint = nullptr, _bubble = nullptr, _hintText = nullptr;
    // createButtons appends to this list, so without clearing it a second load would leave the old
    // sprites in front of the four new ones.
    _quarters.clear();
    _showBooze = false; // the next bar has a new icon for it
}

// ---- the buttons under the portrait

void ActivityIcons::createButtons() {
    Node* row = _bars.headerDownRow();
    // The row counts x from the right, so minus the scene width leads to its left edge: at 1280
    // wide, a place at 255 becomes -1025.
    float left = -the<Scene>().size().width;
    _vip = row->add<Button>("#main2plist/zhujiemian_vip.png")->pos(left + VipPlace.x, VipPlace.y)->pin(0, 1);
    Size size = _vip->size();
    _vip->add<Sprite>("#main2plist/zhujiemian_zi_vip.png")->pos(size.width / 2 - 12, size.height / 2);
    _vipLevel = _vip->add<DigitText>("", NumCol::VIP, -8.f)->anchor(0, .5f)->pos(size.width / 2 + 8, size.height / 2);
    _vip->onTap({this, [] { openFeature(GameLauncher::IS_AUDIT_VERSION ? "Vip|1" : "Vip|2"); }});
    updateVip(the<RoleManager>().getProp(RoleProp::vipLevel));
    onVipRed(the<VipManager>().hasGift());

    _passion = row->add<Button>("#main2plist/zhujiemian_jiqingdabaotubiao.png")
                   ->pos(left + PassionPlace.x, PassionPlace.y)
                   ->pin(0, 1);
    size = _passion->size();
    // The order runs around the button and goes with the rotation below, a quarter turn for each
    // step. onPercent lights them in this same order.
    constexpr Point Quarters[] = {{-15, -15}, {-15, 15}, {15, 15}, {15, -15}};
    for (int i = 0; i < 4; ++i)
        _quarters.emplace_back(_passion->add<Sprite>("#main2plist/zhujiemian_jiqingdabao_jingdutiao.png")
                                   ->pos(size.width / 2 + Quarters[i].x, size.height / 2 + Quarters[i].y)
                                   ->rotation(90.f * float(i))
                                   ->visible(false));
    auto* word = _passion->add<Sprite>("#main2plist/zi_jiqingdabao.png")->pos(size.width / 2, 0);
    word->onTap({this, [this](Node*) { _passion->click(); }}); // half of it hangs below the button
    _passion->onTap({this, [] { openFeature("FeaturesPlay"); }});

    Node* root = _bars.getRoot();
    Point place{left + OfflinePlace.x, OfflinePlace.y};
    // The hourglass is a sibling of the button, not its child, so its visibility has to be set
    // separately. The button's z of 1 puts it in front.
    _glass = root->add<Hourglass>()->pos(place.x, place.y + 5)->pin(0, 1)->scale(GlassScale);
    _offline = root->add<Button>("#main2plist/zhujiemian_lixianwawa.png")->pos(place)->pin(0, 1)->z(1);
    size = _offline->size();
    _offlineText = _offline->add<Label>("0时0分", 16.f, Color{255, 229, 88, 255})
                       ->outline({40, 30, 20, 255})
                       ->anchor(.5f, .5f)
                       ->pos(size.width / 2, -8);
    _offlineText->onTap({this, [this](Node*) { _offline->click(); }});
    _offline->onTap({this, [] {
                         // The icon's row is looked up at the tap, and a fixed name serves when
                         // there is none.
                         const MainIconConfig* icon = the<FuncManager>().getIconCfg(ICON_ID::OFFLINE);
                         openFeature(icon ? icon->moduleName : "offLineShow");
                     }});
    updateOffline(0);
}

void ActivityIcons::updateVip(std::int64_t level) { _vipLevel->set(std::to_string(level)); }

void ActivityIcons::onPlayerData(const GCPlayerDataUpdata& update) {
    // An update need not contain the VIP level; without it the number stays as it is.
    if (auto level = RoleManager::valueIn(update, RoleProp::vipLevel)) updateVip(*level);
}

void ActivityIcons::onVipRed(bool on) { UIUtil::updateObjRedWid(_vip.get(), on, Point{40, 12}); }

void ActivityIcons::onPercent(const IconPercentEvent& event) {
    // Despite its name the value counts quarters: 2 shows the first two and hides the others, 0
    // hides all, and 4 or more shows all.
    for (int i = 0; i < int(_quarters.size()); ++i) _quarters[std::size_t(i)]->visible(i < event.percent);
}

void ActivityIcons::onState(const IconStateEvent& event) {
    // The event is sent for many icons, by updateHall below too, so other types are passed over.
    // Any state but "add" takes the red mark away.
    if (event.type == ICON_ID::PASSION) UIUtil::updateObjRedWid(_passion.get(), event.state == "add", Point{17, 22});
}

void ActivityIcons::onFunctions() {
    _passion->visible(the<FuncManager>().getFuncState(FUNC_ID::PASSION));
    updateOffline(0);
    // No minute equals -1, so the next tick sees a change and calls showNextActIcon.
    _minute = -1; // a level may have opened those of activities that are not next
}

// The 1 reaches only the hourglass, as the second argument of its show; the other callers pass 0.
// The text is set at once in either case.
void ActivityIcons::onOffline(const GCOffLineDataNotify&) { updateOffline(1); }

void ActivityIcons::updateOffline(float time) {
    bool open = the<FuncManager>().getFuncState(FUNC_ID::OFFLINE);
    std::int64_t seconds = the<SettingManager>().getOfflineTime();
    _offline->visible(open);
    _glass->visible(open);
    // The formatter may give no text at all, which leaves the label empty.
    _offlineText->text(DateUtil::getTimeStr4(double(seconds), true).value_or(""));
    _glass->show(seconds, time);
}

// ---- timed activities

void ActivityIcons::showActTips(int id) {
    int level = 0;
    const CopyActivityPopData* notice = noticeOf(id, &level);
    // A player below the level in the row gets no notice, and nothing is kept to show it later.
    if (notice && the<RoleManager>().getAllLevel() >= level)
        the<UIManager>().pushWaitingOpenModule(CopyActivityPopData::key, *notice);
}

void ActivityIcons::onActivityTimes() {
    // This has to come before showNextActIcon, which asks _showBooze whether that activity already
    // has its own icon.
    updateBooze(the<CopyManager>().getCopyActivityTime(CopyDef::COPY_BOOZE_ACT_ID));
    updateHall(HallActivity1, FUNC_ID::HALL1);
    updateHall(HallActivity2, FUNC_ID::HALL2);
    showNextActIcon();
}

// The next activity of the day has an icon, and so has one that starts with it.
void ActivityIcons::showNextActIcon() {
    // Below this level the function leaves both icons as they are; it does not switch them off.
    if (the<RoleManager>().getLevel() < NextActLevel) return;
    auto first = the<CopyManager>().getNextActInfo(), second = the<CopyManager>().getNextAct2Info();
    // A null time stands for no activity and makes showNext switch the icon off.
    showNext(ICON_ID::NEXTACT, FUNC_ID::NEXTACT, first ? &first->time : nullptr, first ? first->copyId : 0);
    showNext(ICON_ID::NEXTACT2, FUNC_ID::NEXTACT2, second ? &second->time : nullptr, second ? second->copyId : 0);
}

void ActivityIcons::showNext(int iconId, int funcId, const CopyActConfig::Hour* time, int copyId) {
    IconCell* cell = _bars.icons().cell(iconId);
    int level = 0;
    bool hasOwnIcon = _showBooze && copyId == CopyDef::COPY_BOOZE_ACT_ID;
    // The notice decides everything that follows: no time, no cell or an icon elsewhere leaves it
    // null, and the icon goes out.
    const CopyActivityPopData* notice = time && cell && !hasOwnIcon ? noticeOf(copyId, &level) : nullptr;
    // The state is sent only when it differs from the present one, as this runs every minute and
    // would otherwise repeat the same update.
    if (the<FuncManager>().getFuncState(funcId) != bool(notice))
        the<FuncManager>().onUpdateFuncRsp({{{funcId, notice ? 1 : 0}}});
    if (!notice) return;
    cell->changeIconFont(notice->font)->changeIconImage(notice->icon);
    // The time is padded with zeros, so hour 9 and minute 5 give 09:05 before the text that
    // follows.
    cell->setTopText(format("%02d:%02d", time->hour, time->minute) + L("plotbossenter_kaiqi"),
                     Color{255, 226, 64, 255});
    // The first one leads to the hall, which tells them all; the other one is told nowhere else.
    if (iconId == ICON_ID::NEXTACT2)
        cell->setIconClickFunc({cell, [link = notice->linkId] { the<LinkManager>().gotoLink(link); }});
}

// The sign of the time matters: 0 means no activity, above 0 it runs, and below 0 the icon and its
// countdown are shown but nobody is invited yet. The text uses the size alone, so -90 and 90 look
// the same.
void ActivityIcons::updateBooze(int time) {
    auto& functions = the<FuncManager>();
    IconCell* cell = _bars.icons().cell(ICON_ID::BOOZEACT);
    // Leaving before the flags are touched keeps the invitation for a later tick, when the cell
    // exists.
    if (!cell) return;
    if (time == 0) {
        // Clearing both flags lets the next round invite again and switch its icon on again.
        _showBooze = _invitedToBooze = false;
        if (!functions.getFuncState(FUNC_ID::BOOZE)) return;
        // Here and below the effect is set before the function update, so whatever reacts to that
        // update finds the new value in the cell.
        cell->effectState = 0;
        functions.onUpdateFuncRsp({{{FUNC_ID::BOOZE, 0}}});
        return;
    }
    // The flag is exchanged only once the time is above 0, so the wait before the start does not
    // use up the single invitation of a round.
    if (time > 0 && !std::exchange(_invitedToBooze, true)) showActTips(CopyDef::COPY_BOOZE_ACT_ID);
    // The function is switched on at the first tick only; later ticks just renew the text.
    if (!std::exchange(_showBooze, true)) {
        cell->effectState = 1;
        functions.onUpdateFuncRsp({{{FUNC_ID::BOOZE, 1}}});
    }
    setText(ICON_ID::BOOZEACT, GameUtil::timeFormat("%M:%S", std::abs(double(time))));
}

// The hall's icon is red while one of its two activities runs.
void ActivityIcons::updateHall(int activity, int funcId) {
    auto& functions = the<FuncManager>();
    bool runs = the<CopyManager>().getCopyActivityTime(activity) > 0;
    // Without a change nothing is sent, which matters because this is called for both activities
    // whenever the times are looked at.
    if (functions.getFunRedState(funcId) == runs) return;
    functions.setFunRedState(funcId, runs);
    // Read after the new state is stored, so it covers both. If the first activity ends while the
    // second runs, the event still says "add" and the mark stays.
    bool any = functions.getFunRedState(FUNC_ID::HALL1) || functions.getFunRedState(FUNC_ID::HALL2);
    the<EventManager>().dispatchEvent(EventName::ICON_FULL_STATE_CHANGE_EVENT,
                                      IconStateEvent{any ? "add" : "delete", ICON_ID::HALL, 0});
}

// ---- countdowns

void ActivityIcons::setText(int iconId, std::string_view text, float fontSize) {
    // An icon without a cell is passed over, so countdowns can go on for icons that are not there.
    if (IconCell* cell = _bars.icons().cell(iconId)) cell->setTopText(text, Palette::COLOR_6, fontSize);
}

void ActivityIcons::onLeftTime(const IconTimeEvent& event) {
    if (!event.iconId) return;
    // The number is only stored here and first appears at the next tick, already one lower: 60
    // starts as 59. A later event for the same icon replaces it.
    _leftTimeMap[event.iconId] = event.time;
    // An event with a close state never reaches the function state; the two are alternatives. The
    // list is laid out again only if setClosed reports a change.
    if (event.closeState) {
        if (_bars.icons().setClosed(event.iconId, *event.closeState)) _bars.updateIconList(false);
    } else if (event.funcId) {
        the<FuncManager>().onUpdateFuncRsp({{{event.funcId, event.funcState}}});
    }
}

void ActivityIcons::updateFinal() {
    if (!the<FuncManager>().getFuncState(FUNC_ID::FINELGOLDBATTLE)) return;
    auto left = std::int64_t(the<GoldBattleManager>().getFinalTime());
    // Above one day the text has days and hours, else hours and minutes: 90000 seconds give 1 day
    // and 1 hour, while exactly 86400 still gives 24 hours and 0 minutes. At 0 the text is
    // cleared.
    if (left == 0) setText(ICON_ID::FINELGOLDBATTLE, "");
    else if (left > 86400)
        setText(ICON_ID::FINELGOLDBATTLE, L("changSkin_left_time", left / 86400, left % 86400 / 3600), LongText);
    else setText(ICON_ID::FINELGOLDBATTLE, L("gold_battle_xiaoshifenzhong", left / 3600, left % 3600 / 60), LongText);
}

void ActivityIcons::onSecond() {
    updateFinal();
    updateBooze(the<CopyManager>().getCopyActivityTime(CopyDef::COPY_BOOZE_ACT_ID));
    // The old minute is replaced and compared in one step, so this runs once for each new minute,
    // and at once after onFunctions has set -1.
    if (int minute = Date().getMinute(); std::exchange(_minute, minute) != minute) showNextActIcon();
    for (auto entry = _leftTimeMap.begin(); entry != _leftTimeMap.end();) {
        // Time is counted in ticks, not read from a clock. An entry at 1 falls to 0, has its text
        // cleared and is erased; erase returns the following entry, which is why the loop head
        // does not advance.
        int left = --entry->second;
        setText(entry->first, left > 0 ? DateUtil::getTimeStr3(left) : "");
        entry = left > 0 ? std::next(entry) : _leftTimeMap.erase(entry);
    }
}

// ---- the bubble at the hint icon: ten seconds shown, twenty hidden

void ActivityIcons::onHint(const IconHintEvent& event) {
    IconCell* cell = _bars.icons().cell(ICON_ID::TISHI);
    if (event.showContent.empty() || !cell) {
        // The timer ends before the node is dropped, since cycleHint uses _hint without asking.
        // The bubble and its text are children of that node and are set anew with the next one.
        the<SchedulerCaller>().removeCaller(HintTimer);
        if (_hint) _hint->remove();
        _hint = nullptr;
        return;
    }
    // A bubble that is already there is kept and only gets the new text.
    if (!_hint) {
        _hint = cell->add<Node>()->z(10);
        _bubble = _hint->add<Sprite9>("image/youqiubiying-duihuangdi.png", Size{198, 73})->anchor(0, 1);
        _bubble->onTap({this, [](Node*) { openFeature("ElevateTips"); }}); // as the icon does
        _hintText = _hint->add<Label>("", 18.f, Color{43, 216, 17, 255})->anchor(.5f, .5f);
    }
    _hintText->text(event.showContent);
    // The width follows the text but never falls below 188 + 10 = 198, the size it was made with;
    // a text 240 wide gives 250.
    _bubble->size(std::max(_hintText->width(), 188.f) + 10, 73);
    // The bubble hangs from its upper left corner, so its middle lies half its width to the right
    // and half its height down.
    _hintText->pos(_bubble->width() / 2, -_bubble->height() / 2);
    // New content starts with the shown phase, even if the old text was hidden just then.
    cycleHint(true);
}

void ActivityIcons::cycleHint(bool show) {
    // Beside the function to come, which stands at the edge below.
    float icon = _bars.icons().cell(ICON_ID::TISHI)->getTarPos().x;
    // The place is relative to the icon, so its own x is taken off: with the icon at -100 and a
    // bubble 198 wide this gives -323, which puts the right end at -225, the chosen edge. It is
    // worked out at each turn, as the icon may have moved.
    _hint->pos(std::min(-88.f, HintEdge - icon - _bubble->width()), -15)->visible(show);
    // Each turn orders the next one with the opposite state, so the cycle goes on until onHint or
    // onUnload removes the timer.
    the<SchedulerCaller>().addCaller(HintTimer, {this, [this, show] { cycleHint(!show); }}, 1,
                                     show ? HintShown : HintHidden);
}

} // namespace zk
