/*
 * Lists today's activities on several tabs, with a bar of liveness and its reward boxes below, and
 * has a last tab for rewards missed on earlier days. select() is the centre: it sets the page and
 * the kind of money, shows or hides the parts that belong to it, and then either lists activities
 * at once or asks for the missed ones, which are drawn when their event arrives. The lists are
 * drawn from _activities and _missed, copies taken from DailyActivityManager, so they have to be
 * replaced together with the rows. Once a second the states are compared with the copy to notice
 * activities that begin or end. Effects on the boxes are kept apart and stopped before their nodes
 * are removed.
 */
#include "core/DateUtil.h"
#include "core/Language.h"
#include "core/TriggerManager.h"
#include "engine/Button.h"
#include "engine/CheckBox.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/ProgressBar.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "events/Activity.h"
#include "events/Guide.h"
#include "loaddata/DailyActivity.h"
#include "loaddata/Shop.h"
#include "module/ModuleManager.h"
#include "module/UIModule.h"
#include "module/common/NodeUtil.h"
#include "module/common/NpcTips.h"
#include "module/common/ZelkUtil.h"
#include "module/common/choice/TabRow.h"
#include "module/common/item/ItemCell.h"
#include "module/manager/ItemUse.h"
#include "module/manager/LinkManager.h"
#include "module/manager/OfflineHangupManager.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/Hangup.h"
#include "protocol/ObjType.h"
#include "state/activity/DailyActivityManager.h"
#include "state/item/BagManager.h"
#include "state/player/RoleManager.h"
#include "state/player/SettingManager.h"

#include <algorithm>

namespace zk {

using namespace Palette;

namespace {

using Types = DailyActivityManager::Type;
using ResTypes = DailyActivityManager::ResType;
using LivenessState = DailyActivityManager::LivenessState;

constexpr Size WindowSize{1094, 635}, Tab{145, 51}, Entry{488, 101};
constexpr float ListWidth = 986, Gap = 5, ListTop = 190, TopY = 222, LowY = -240, LeftX = -505;
constexpr float BarWidth = 762, BarX = -392, RightX = 400; // of the liveness bar, and the middle of an entry's button
constexpr float MissedHeight = 111, Shown = .6f;           // of the money that coins bring back
constexpr int OfflineCard = 20008;                         // among the goods of the shop
constexpr std::string_view Second = "DailyActivityModule.second";
// Indexed by ResType - 1, as the types count from 1.
constexpr std::string_view MoneyIcons[] = {"#common2plist/icon_tongbi.png", "#common2plist/icon_bangdingyuanbao.png"};

// Joins the weekdays behind one leading word, with a separator before each day but the first. Days
// outside 1 to 7 are moved to the nearest end, so a text key exists for them.
std::string daysText(const std::vector<int>& days) {
    std::string text = L("dailyactivity_zhou");
    for (int day : days)
        text += (day == days.front() ? "" : "、") + L("dailyactivity_weekday_" + std::to_string(std::clamp(day, 1, 7)));
    return text;
}

} // namespace

// What can be done today, the reward boxes for it, and what was missed on earlier days.
class DailyActivityModule : public UIModule {
protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        registerCmd(&DailyActivityModule::onGCActivityInfoRsp, isRegister);
        registerCmd(&DailyActivityModule::onGCGetActivityRewardRsp, isRegister);
        registerCmd(&DailyActivityModule::onGCRetrieveOldDataRsp, isRegister);
        registerCmd(&DailyActivityModule::onGCOffLineDataNotify, isRegister);
        // The missed rewards are drawn from this event, since select() only asks for them and
        // doesn't wait.
        addEvent(EventName::DAILY_ACTIVITY_MANAGER_UPDATE_FIND_RES, &DailyActivityModule::onMissed, isRegister);
        addEvent(EventName::GUIDE_CLICK_FIRST_BTN, &DailyActivityModule::goToFirst, isRegister);
    }
    void build() override {
        auto* window = NodeUtil::newBgLevel2(
            _root.get(),
            {.size = WindowSize, .title = "word/richang_zi.png", .closeFunc = {this, &DailyActivityModule::closeSelf}});
        std::vector<std::string> tabs;
        // One tab for each type up to kFindRes, so a tab's number is also its type.
        for (int i = 1; i <= Types::kFindRes; ++i) tabs.push_back(L("dailyactivity_tab" + std::to_string(i)));
        _tabs = window->add<TabRow>(tabs, Tab, Callback<void(int)>{this, &DailyActivityModule::onTab});
        _tabs->pos(LeftX, TopY);
        _ground = window->add<Sprite9>("#common2plist/tongyong_toudi1.png")->anchor(.5f, 1)->pos(0, ListTop + 2);
        _list = window->add<Node>()->pos(0, ListTop);
        _offline = window->add<Node>()->pos(0, TopY);
        _offline->add<Label>(L("dailyactivity_lixianshijian"), 20.f, COLOR_NEW_6)->anchor(1, .5f)->pos(280, 0);
        _offlineTime = _offline->add<Label>("", 20.f, COLOR_NEW_5)->anchor(0, .5f)->pos(284, 0);
        _offline->add<Button>("#common2plist/cm_but_jiahao_normal.png")
            ->pos(474, 0)
            ->clickInterval(1000) // a second tap would use another card
            ->onTap({this, &DailyActivityModule::addOfflineTime});
        _liveness = window->add<Node>()->pos(0, LowY);
        // Has to happen in build(), because select() uses the check boxes and _missedPart without
        // checking them.
        buildMissed(window);
    }
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        // Opened without data, the window returns to the page and money it had last. Numbers from
        // outside are held within the known pages, which also keeps _resType valid as an index.
        if (!loadData.empty()) {
            const auto& asked = loadData.as<DailyActivityData>();
            _type = std::clamp(asked.openPage, int(Types::kMustDo), int(Types::kFindRes));
            _resType = std::clamp(asked.subOpenpage, int(ResTypes::kTale), int(ResTypes::kGold));
        }
        showOfflineTime(the<SettingManager>().getOfflineTime());
        // The page is drawn from what the manager has already, and only then are new data
        // requested; the answer comes in through onGCActivityInfoRsp().
        select(_type, _resType);
        showLiveness();
        request(CGActivityInfoReq{});
        the<TriggerManager>().addSecTrigger(Second, {this, &DailyActivityModule::onSecond});
    }
    void doUnLoad(const Data& loadData) override {
        // Stopped first, so onSecond() can't send a request for a window that is closing.
        the<TriggerManager>().delSecTrigger(Second);
        clearEffects();
        _list->removeChildren();
        UIModule::doUnLoad(loadData);
    }

private:
    // ---- which page

    void onTab(int type) {
        if (type != _type) select(type, _resType);
    }
    // The two boxes work as a choice of one. Unticking the chosen box comes here with the type
    // unchanged and ticks it again, so one of them stays on.
    void onMoney(int resType) {
        if (resType != _resType) select(_type, resType);
        else _money[std::size_t(resType) - 1]->selected(true);
    }
    // Also used to redraw the current page, which is why it doesn't check for a change; onTab()
    // and onMoney() do that.
    void select(int type, int resType) {
        // Both are set before tabs and boxes are touched. If one of those reports its change, the
        // callbacks compare with the new values and do nothing, instead of taking the old box's
        // untick for a tap.
        _type = type, _resType = resType;
        _tabs->select(type);
        for (int i = 0; i < 2; ++i) _money[std::size_t(i)]->selected(resType == i + 1);
        _offline->visible(type != Types::kFindRes);
        _liveness->visible(type != Types::kFindRes);
        _missedPart->visible(type == Types::kFindRes);
        if (type == Types::kFindRes) the<DailyActivityManager>().reqFindResData();
        else showActivities();
    }
    // Replaces the list by one for another page and fits the ground behind it. An entry takes its
    // own height plus the gap, in two columns. The number of rows is fixed when the list is made,
    // so a different number needs a new list and not just a refresh().
    void newList(int count, float entry, float height, Callback<void(ListRow&)> fill) {
        _list->removeChildren();
        _ground->size(ListWidth + 5, height + 5);
        _rows = _list->add<ListView>(Size{ListWidth, height}, entry + Gap)->columns(2)->delayCreate();
        _rows->anchor(.5f, 1)->rows({this, [count] { return count; }}, std::move(fill));
    }

    void onGCActivityInfoRsp(const GCActivityInfoRsp&) {
        auto now = the<DailyActivityManager>().getActivityDataList(_type);
        // With an equal number of activities the rows can be filled again in place. Otherwise
        // select() builds the list anew, and on the page of missed rewards it asks for those
        // again.
        if (_type != Types::kFindRes && now.size() == _activities.size()) { // he may be reading further down
            _activities = std::move(now);
            _rows->refresh();
        } else {
            select(_type, _resType);
        }
        showLiveness();
    }

    // ---- activities

    void showActivities() {
        // The copy is taken before the list is made, because both the count and fillActivity()
        // rest on it.
        _activities = the<DailyActivityManager>().getActivityDataList(_type);
        newList(int(_activities.size()), Entry.height, 386, {this, &DailyActivityModule::fillActivity});
    }
    // Some begin and end while he looks.
    void onSecond() {
        if (_type == Types::kFindRes) return;
        auto now = the<DailyActivityManager>().getActivityDataList(_type);
        // Compares the states one by one with those on show; a different number of activities also
        // counts as a change. The copy isn't changed here, so the request is repeated each second
        // until the answer has brought a new one.
        if (!std::ranges::equal(
                now, _activities, {}, [](const auto& one) { return one->state; },
                [](const auto& one) { return one->state; }))
            request(CGActivityInfoReq{}); // when it begins next
    }
    void fillActivity(ListRow& row) {
        // Rows count from 1.
        const Ref<ActivityData>& activity = _activities[std::size_t(row.index()) - 1];
        const DailyActivityRow& now = activity->row;
        // A row can be filled more than once, as after refresh(), so the old content goes first.
        row.removeChildren();
        row.add<Sprite9>("#common2plist/tongyong_wenzidikuang.png", Entry)->anchor(0, 0)->pos(2, 2);
        row.add<Sprite>("image/richang_fubenkuang.png")->pos(50, 52);
        auto* icon = row.add<Button>(activity->cfg.icon)->size(62, 62)->pos(50, 52);
        // The callback holds its own reference, so the activity stays alive even if _activities is
        // replaced before the tap.
        icon->onTap({this, [activity] { the<ModuleManager>().open(DailyActivityInfoData{.data = activity}); }});
        // Kept because the lock picture is placed behind the end of the name, whose width is known
        // only once the text is set.
        auto* name = row.add<Label>(activity->cfg.name, 22.f, COLOR_NEW_6)->anchor(0, .5f)->pos(100, 78);
        auto line = [&row](std::string_view key, int has, int all, float y) {
            row.add<Label>(L(key) + std::to_string(has) + "/" + std::to_string(all), 18.f, COLOR_NEW_5)
                ->anchor(0, .5f)
                ->pos(100, y);
        };
        line("dailyactivity_cishu", now.curTimes, now.maxTimes, 48);
        line("dailyactivity_huoyuedu", now.curActive, now.maxActive, 22);
        showState(row, *activity, name->x() + name->width());
    }
    // Fills the right side of an entry, where each state puts its button, picture or text. Only
    // kOpen leads anywhere when tapped.
    void showState(ListRow& row, const ActivityData& activity, float nameEnd) {
        constexpr float Y = 52;
        switch (activity.state) {
        // The link is copied, as the tap may come after the row's activity has been replaced.
        case DailyState::kOpen:
            row.add<Button>(UIUtil::YELLOW_FLOWER, L("dailyactivity_qianwang"))
                ->size(140, 52)
                ->pos(RightX, Y)
                ->onTap({this, [this, link = activity.cfg.linkId] { goTo(link); }});
            break;
        case DailyState::kComplete: row.add<Sprite>("word/richang_yiwancheng.png")->pos(RightX, Y); break;
        // Looks like a button but is grey and takes no touches; it only says that the time is
        // over.
        case DailyState::kFinish:
            row.add<Button>(UIUtil::YELLOW_FLOWER, L("dailyactivity_yijieshu"))
                ->size(140, 52)
                ->pos(RightX, Y)
                ->grey(true, true)
                ->touchable(false);
            break;
        case DailyState::kWillOpen:
            row.add<Sprite9>("image/richang_kaiqidi.png", Size{150, 40})->pos(RightX, Y);
            row.add<Label>(L("dailyactivity_shijiankaiqi", DailyActivityManager::clockText(activity.row.openTime)),
                           20.f, COLOR_NEW_12)
                ->pos(RightX, Y);
            break;
        case DailyState::kLock:
            // Two reasons share this state. If the level is too low, say 30 where 45 is needed,
            // the lock and that level are shown; with enough level the obstacle is the time, so
            // the days and hours are shown instead.
            if (the<RoleManager>().getLevel() < activity.cfg.openLevel) {
                row.add<Sprite>("word/richang_suo.png")->pos(nameEnd + 24, 78);
                row.add<Label>(L("dailyactivity_kaiqidengji", activity.cfg.openLevel), 20.f, COLOR_Q_6)->pos(RightX, Y);
                break;
            }
            row.add<Label>(daysText(activity.cfg.weekDay), 18.f, COLOR_NEW_6)->pos(RightX, Y + 14);
            row.add<Label>(activity.timeText(), 18.f, COLOR_NEW_5)->pos(RightX, Y - 14);
            break;
        }
    }
    void goTo(int link) {
        Ref<Object> self = this; // the link may close it
        the<LinkManager>().gotoLink(link);
        closeSelf();
    }
    // Takes the same way as a tap on the first entry. On the page of missed rewards, or with no
    // entries, it does nothing.
    void goToFirst() {
        if (_type != Types::kFindRes && !_activities.empty()) goTo(_activities.front()->cfg.linkId);
    }

    // ---- liveness

    void clearEffects() {
        // The list is emptied before disposing, so it can be called any number of times, as
        // showLiveness() and doUnLoad() do.
        for (const Ref<MoviePlayer>& effect : std::exchange(_effects, {})) effect->dispose();
    }
    void onGCGetActivityRewardRsp(const GCGetActivityRewardRsp&) { showLiveness(); }
    // Builds the whole lower part again: value, bar, boxes and calendar button. Effects are
    // cleared before the children, since their parent nodes are among them.
    void showLiveness() {
        const auto& daily = the<DailyActivityManager>();
        int current = daily.getCurActiveValue(), most = daily.getMaxActiveValue();
        clearEffects();
        _liveness->removeChildren();
        _liveness->add<Label>(L("dailyactivity_jintianhuoyue"), 18.f, COLOR_NEW_6)->anchor(0, .5f)->pos(LeftX, 14);
        _liveness->add<Label>(std::to_string(current), 24.f, COLOR_Q_3)->anchor(0, .5f)->pos(LeftX, -16);
        _liveness->add<Sprite9>("#common2plist/tongyong_jindutiaodi.png", Size{BarWidth, 25})
            ->anchor(0, .5f)
            ->pos(BarX, 0);
        // A whole percentage, rounded down and held at 100: 75 of 120 gives 7500 / 120 = 62. The
        // product is made in 64 bits so that it can't overflow.
        float percent = float(std::min<std::int64_t>(100, current * std::int64_t{100} / most));
        _liveness->add<ProgressBar>("#common2plist/tongyong_jindutiao.png", Size{BarWidth - 4, 21})
            ->percent(percent)
            ->visible(percent > 0)
            ->anchor(0, .5f)
            ->pos(BarX + 2, 0);
        for (const auto& box : daily.getActiveRewardList()) addBox(box, most);
        _liveness->add<Button>(UIUtil::YELLOW)
            ->face("word/richang_huodongzhouli.png")
            ->size(104, 44)
            ->pos(470, 0)
            ->onTap({this, [] { the<ModuleManager>().open("ActivityWeek"); }});
    }
    void addBox(const DailyActivityManager::LivenessData& box, int most) {
        int liveness = box.cfg->liveness;
        // The box stands at its share of the bar: 60 of 120 gives -392 + 762 / 2 = -11. It uses
        // the same scale as the filling, so the bar reaches a box about when its liveness is
        // reached.
        Point at{BarX + BarWidth * float(liveness) / float(most), 6};
        auto* button = _liveness->add<Button>(box.cfg->icon)->size(58, 58)->scale(.9f)->pos(at)->z(1);
        button->grey(box.state == LivenessState::kGot, true)->touchable(box.state != LivenessState::kGot);
        _liveness->add<Label>(L("dailyactivity_huoyuezhi", liveness), 16.f, COLOR_NEW_5)->pos(at.x, -36);
        // A reward that can be fetched gets a glow and a tap that requests it. A locked one shows
        // its first item instead, and one already fetched takes no touches at all.
        if (box.state == LivenessState::kCanGet) {
            // Kept in _effects because it loops without end and is stopped only by clearEffects().
            _effects.push_back(ZelkUtil::playMovie(
                {.movieName = 0x94400002u, .parent = _liveness->add<Node>()->pos(at)->z(2), .loopTime = -1}));
            button->onTap({this, [this, liveness] { request(CGGetActivityRewardReq{liveness}); }});
        } else if (box.state == LivenessState::kLock && !box.cfg->reward.empty()) {
            button->onTap({this, [itemId = box.cfg->reward.front().itemId] { // what is in it
                               // An item made for display alone: it carries just the id and isn't
                               // one the player owns.
                               Ref<ItemData> item = new ItemData;
                               item->setItemId(itemId);
                               GameUtil::clickItemDataHandler(item);
                           }});
        }
    }

    // ---- what was missed

    void buildMissed(Node* window) {
        _missedPart = window->add<Node>()->pos(0, LowY - 28);
        auto explain = [] {
            the<ModuleManager>().open(
                FindResInfoData{.pos = {-318, -162}, .content = L("dailyactivity_zhaohuishuoming")});
        };
        _missedPart->add<Button>(UIUtil::HELP)->name("help")->pos(LeftX + 20, 0)->onTap({this, explain});
        _missedPart->add<Label>(L("dailyactivity_zhaohuileixing"), 20.f, COLOR_NEW_6)->anchor(0, .5f)->pos(-60, 0);
        float x = 60;
        // Gold stands first on the window, at x = 60, and the other kind at 280. Their slots in
        // _money go by type and not by this order.
        for (int resType : {ResTypes::kGold, ResTypes::kTale}) {
            auto* box = _missedPart->add<CheckBox>("#common2plist/tongyong_gouxuankuang.png",
                                                   "#common2plist/tongyong_gouxuan.png");
            box->pos(x, 0)->onChange({this, [this, resType](bool on) {
                                          // Ticking a box chooses it. An untick counts only for
                                          // the box that is chosen, and onMoney() then puts the
                                          // tick back; the untick that select() gives the other
                                          // box is ignored.
                                          if (on || resType == _resType) onMoney(resType);
                                      }});
            _missedPart->add<Sprite>(MoneyIcons[resType - 1])->size(30, 30)->pos(x + 40, 0);
            _missedPart->add<Label>(L("dailyactivity_zhaohui_" + std::to_string(resType)), 20.f, COLOR_NEW_5)
                ->anchor(0, .5f)
                ->pos(x + 60, 0);
            _money[std::size_t(resType) - 1] = box;
            x += 220;
        }
    }
    void onMissed() {
        // The data may arrive after the player has gone to another tab, and drawing them then
        // would overwrite the activities.
        if (_type == Types::kFindRes) showMissed();
    }
    void onGCRetrieveOldDataRsp(const GCRetrieveOldDataRsp&) { onMissed(); }
    void showMissed() {
        // Which records are listed depends on the kind of money, so they are fetched again after
        // every switch.
        _missed = the<DailyActivityManager>().getFindResDataList(_resType);
        newList(int(_missed.size()), MissedHeight, 423, {this, &DailyActivityModule::fillMissed});
        // The hint is put into _list beside the empty rows, so the next newList() removes it too.
        if (_missed.empty()) _list->add<NpcTips>(L("dailyactivity_zanwuziyuanzhaohui"))->scale(.8f)->pos(-40, -220);
    }
    void fillMissed(ListRow& row) {
        const Ref<FindResData>& missed = _missed[std::size_t(row.index()) - 1];
        const DailyRetrieveRow& now = missed->row;
        row.removeChildren();
        row.add<Sprite9>("#common2plist/tongyong_wenzidikuang.png", Size{Entry.width, MissedHeight})
            ->anchor(0, 0)
            ->pos(2, 2);
        auto* name = row.add<Label>(missed->typeName, 20.f, COLOR_NEW_6)->anchor(0, .5f)->pos(16, 94);
        // Extra times have a text of their own that names both numbers; without them the shorter
        // one is used.
        std::string times = now.extraTimes > 0 ? L("dailyactivity_zhaohuicishu2", now.times, now.extraTimes)
                                               : L("dailyactivity_zhaohuicishu1", now.times);
        row.add<RichText>(times, 18, COLOR_NEW_5)->anchor(0, .5f)->pos(20 + name->width(), 94);
        float x = 16;
        // No more than four items are shown, 70 apart from x = 16 on.
        for (std::size_t i = 0; i < std::min<std::size_t>(4, now.itemList.size()); ++i) {
            // A copy, so lowering the count for display leaves the record itself unchanged.
            Reward item = now.itemList[i];
            if (_resType == ResTypes::kTale && ObjType::isMoney(item.itemId))
                item.count = std::int64_t(double(item.count) * Shown);
            row.add<ItemCell>(item)->scale(.8f)->pos(std::exchange(x, x + 70), 12);
        }
        // What has been brought back shows a stamp in place of the button; the price stays below
        // in either case.
        if (missed->state == DailyState::kComplete) {
            row.add<Sprite>("word/richang_yizhaohui.png")->pos(RightX, 62);
        } else {
            row.add<Button>(UIUtil::YELLOW_FLOWER, L("dailyactivity_zhaohui"))
                ->size(130, 48)
                ->pos(RightX, 64)
                ->onTap({this, [missed, resType = _resType] {
                             // The kind of money is copied along with the record, so the dialog
                             // opens for the one this row was drawn with.
                             the<ModuleManager>().open(FindResDialogData{.data = missed, .findType = resType});
                         }});
        }
        // Price and icon follow the same _resType, so the number stands beside the money it is
        // counted in.
        std::int64_t price = _resType == ResTypes::kGold ? now.goldPrice : now.talePrice;
        row.add<Sprite>(MoneyIcons[_resType - 1])->size(24, 24)->pos(RightX - 26, 24);
        row.add<Label>(GameUtil::getNumShow(double(price)), 18.f, COLOR_NEW_5)->anchor(0, .5f)->pos(RightX - 8, 24);
    }

    // ---- time for being offline

    void showOfflineTime(std::int64_t seconds) {
        // Negative times are shown as 0, and the label is left empty if no text can be made.
        _offlineTime->text(DateUtil::getTimeStr4(double(std::max<std::int64_t>(0, seconds)), true).value_or(""));
    }
    void onGCOffLineDataNotify(const GCOffLineDataNotify& notify) {
        // The notice may come without this value, and then the time on show stays.
        if (notify.intParam.offLineTime) showOfflineTime(*notify.intParam.offLineTime);
    }
    void addOfflineTime() {
        int pos = the<BagManager>().getItemPosByItemId(OfflineHangupManager::getOfflineTimeItemId());
        // No valid place means that there is no card in the bag, so the shop is opened at the card
        // instead. Otherwise the card at that place is used.
        if (pos <= 0) return void(the<ModuleManager>().openOrTell(ShopData{.mallId = OfflineCard}));
        GameUtil::useGuajika(pos);
    }

    TabRow* _tabs = nullptr;
    Sprite9* _ground = nullptr;
    ListView* _rows = nullptr; // of the page that is shown
    Node *_list = nullptr, *_offline = nullptr, *_liveness = nullptr, *_missedPart = nullptr;
    Label* _offlineTime = nullptr;
    // Not the order on the window; an entry belongs to the type one above its index.
    CheckBox* _money[2]{}; // by ResType
    // What the rows of activities are drawn from. Its size has to match the count that the current
    // list was made with, since fillActivity() indexes it by row.
    std::vector<Ref<ActivityData>> _activities;
    std::vector<Ref<FindResData>> _missed;
    // Looping movies on the boxes that can be fetched, held so that they can be stopped.
    std::vector<Ref<MoviePlayer>> _effects;
    int _type = Types::kMustDo, _resType = ResTypes::kGold; // kept from one opening to the next
};
ZK_MODULE(DailyActivityModule)

} // namespace zk
