/*
 * Shows the growth tasks of one day out of seven, with tabs above and the day's own reward at the
 * foot. draw fills everything for _day from AllGrowthManager; a tab changes _day through showDay
 * and draws again. After a claim onGot renews only the list and the states. The next prizes of
 * claimed tasks are asked for when the day is changed, which _hasClaimed remembers until then.
 */
#include "base/Format.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "module/common/NpcTips.h"
#include "module/common/activity/ActivityPage.h"
#include "module/common/activity/ActivitySide.h"
#include "module/common/activity/PrizeButton.h"
#include "module/common/choice/TabRow.h"
#include "module/common/item/RewardRow.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "state/activity/AllGrowthManager.h"

#include <algorithm>

namespace zk {

using namespace Palette;

namespace {

constexpr std::string_view Card = "#common2plist/tongyong_wenzidikuang.png";
constexpr Size Page{ActivityPage::Wide.width, 558}, Tab{131, 59}, Row{698, 117}, Foot{698, 96};
// ListX is the middle of the list, placed so that its right edge meets that of the page.
constexpr float Gap = 6, Top = Page.height / 2, ListX = (Page.width - Row.width) / 2;
// What tabs, foot and three gaps leave of the page: 558 - 59 - 96 - 18 = 385.
constexpr float ListHeight = Page.height - Tab.height - Foot.height - 3 * Gap;
constexpr PrizeLook ClaimLook{.text = "领取奖励", .size = {136, 48}, .fontSize = 20};

} // namespace

// The growth tasks of seven days: tabs for the days, the tasks of one of them, and what it pays for all.
class ActivityAllGrowthPanel : public ActivityPage {
public:
    explicit ActivityAllGrowthPanel(Node* container) : ActivityPage(container) {
        _tabs = _root->add<TabRow>(
            std::vector<std::string>{"第一天", "第二天", "第三天", "第四天", "第五天", "第六天", "第七天"}, Tab,
            Callback<void(int)>{this, &ActivityAllGrowthPanel::showDay}, 24.f);
        _tabs->pos(-Page.width / 2 + 30, Top - Tab.height / 2);
        _side = _root->add<ActivitySide>();
        _side->y(Top - Tab.height - Gap - ActivitySide::Panel.height / 2);
        _list = _root->add<ListView>(Size{Row.width, ListHeight}, Row.height)->gap(Gap)->delayCreate();
        _list->pos(ListX, Top - Tab.height - Gap - ListHeight / 2);
        _list->rows({this, [this] { return int(_tasks.size()); }}, {this, &ActivityAllGrowthPanel::fillTask});
        _allGot = _root->add<NpcTips>("您已领取全部奖励啦！", NpcTipsOptions{.scale = .8f, .lableSize = 20});
        _allGot->pos(ListX, _list->y() - 40)->visible(false);
        addFoot();
    }
    void hidePage() override {
        ActivityPage::hidePage();
        // The next time the page is shown it begins with the first day again.
        _day = 1;
    }

protected:
    void registerAll(bool isRegister) override {
        ActivityPage::registerAll(isRegister);
        drawOn<GCGrowthTaskDataRsp>(isRegister);
        registerCmd(&ActivityAllGrowthPanel::onTask, isRegister);
        registerCmd(&ActivityAllGrowthPanel::onDay, isRegister);
    }
    bool ask() override {
        the<AllGrowthManager>().reqTaskData();
        return true;
    }

    void draw() override {
        auto& tasks = the<AllGrowthManager>();
        _side->show(cfg());
        _tabs->select(_day);
        _tasks = tasks.growthTaskPrize(_day);
        _list->show(_day);
        const GrowthDayConfig* day = tasks.getDayCfg(_day);
        _picture->picture(day ? day->iconUrl : "image/cm_null.png");
        _prizes->show(day ? day->prize : std::vector<Prize>());
        // An empty list alone isn't enough: the day's own reward must have been claimed, too.
        _allGot->visible(_tasks.empty() && tasks.isGrowthDayRewardGeted(_day) == AMState::kGot);
        drawStates();
    }

private:
    void showDay(int day) {
        // Stores the new day and compares the old one in one step; a tap on the day already shown
        // does nothing.
        if (std::exchange(_day, day) == day) return;
        draw();
        // Draws first from what is known, then asks; the answer, GCGrowthTaskDataRsp, draws again.
        // Clearing the flag in the same step keeps further changes of day from asking without a
        // new claim.
        if (std::exchange(_hasClaimed, false)) the<AllGrowthManager>().reqTaskData(); // tasks have their next prizes
    }
    void onTask(const GCGrowthTaskPrizeRsp&) {
        _hasClaimed = true;
        onGot();
    }
    void onDay(const GCGrowthExtraPrizeRsp&) { onGot(); }
    void onGot() {
        _tasks = the<AllGrowthManager>().growthTaskPrize(_day);
        // The day is the same, so the list is refreshed in place, and the picture and prizes of
        // the foot stay as draw set them.
        _list->refresh();
        drawStates();
    }

    // A day that hasn't come yet says so in place of the button.
    static void addClaim(PrizeButton* button, Label* notYet, int day, AMState state) {
        // Button and text share one place and are never seen together. Day 3 shows (第3天开启) until
        // it is open.
        bool isOpen = the<AllGrowthManager>().isOpen(day);
        button->state(state)->visible(isOpen);
        notYet->text("(第" + std::to_string(day) + "天开启)")->visible(!isOpen);
    }

    void fillTask(ListRow& row) {
        const ActivityGrowthTask& task = _tasks[std::size_t(row.index()) - 1];
        const GrowthTaskConfig* cfg = the<AllGrowthManager>().getCfg(task.taskId);
        row.removeChildren();
        row.add<Sprite9>(Card, Row)->anchor(0, 0);
        if (!cfg) return;
        // prizeIndex counts from 1: with three prizes, 1 takes the first and 3 the last, while 0
        // or 4 leaves an empty tier, so that the row shows no rewards and nothing is read outside
        // the list.
        GrowthTaskConfig::Tier tier;
        if (task.prizeIndex >= 1 && task.prizeIndex <= int(cfg->prize.size()))
            tier = cfg->prize[std::size_t(task.prizeIndex) - 1];
        std::string target = AllGrowthManager::valueText(cfg->taskType, tier.condition);

        constexpr Point Icon{56, Row.height / 2};
        constexpr float TextX = 112, Right = Row.width - 84;
        row.add<Sprite9>("#common2plist/tongyong_jinbiwenzidi.png", Size{84, 84})->pos(Icon);
        row.add<Sprite>(cfg->iconName)->pos(Icon);
        row.add<Label>(cfg->name, 20, COLOR_NEW_6)->anchor(0, .5f)->pos(TextX, 96);
        row.add<Label>(format(cfg->des, target, cfg->otherParam.stepLevel), 20, COLOR_NEW_5)
            ->anchor(0, .5f)
            ->pos(TextX, 66);
        row.add<Label>("奖励:", 18, COLOR_NEW_6)->anchor(0, .5f)->pos(TextX, 28);
        float x = TextX + 48;
        for (const Reward& reward : tier.itemList) {
            // The cell is told a count of 1, as the true amount stands beside it in a label of its
            // own.
            row.add<ItemCell>(reward.itemId, ItemCellParam{.count = 1, .bind = reward.bind})->scale(.55f)->pos(x, 7);
            row.add<Label>(GameUtil::getNumShow(double(reward.count)), 18, COLOR_NEW_5)
                ->anchor(0, .5f)
                ->pos(x + 50, 28);
            // Rewards stand 130 apart, each cell with its number: the first at 160, the second at
            // 290.
            x += 130;
        }
        auto* button = row.add<PrizeButton>(ClaimLook);
        // The colour compares the plain numbers, not the texts that valueText makes of them.
        button->progress(AllGrowthManager::valueText(cfg->taskType, task.process) + "/" + target,
                         task.process >= tier.condition ? COLOR_Q_11 : COLOR_Q_6);
        // Takes the id by value, since onGot replaces _tasks and a reference to the task would not
        // outlive that.
        button->onTake({this, [id = task.taskId] { the<AllGrowthManager>().reqGetReward(id); }});
        button->pos(Right, Row.height / 2);
        addClaim(button, row.add<Label>("", 20, COLOR_Q_6)->pos(Right, Row.height / 2), _day, task.prizeState);
    }

    void addFoot() {
        // Puts the foot on the lower edge of the page: -279 + 48 = -231. Left is its left edge,
        // from which the picture and texts are placed.
        constexpr float Y = -Top + Foot.height / 2, Left = ListX - Foot.width / 2;
        _root->add<Sprite9>(Card, Foot)->pos(ListX, Y);
        _picture = _root->add<Sprite>()->pos(Left + 56, Y);
        _root->add<RichText>("#b35b2c活动期间完成以上任务可获得:", 18)->anchor(0, .5f)->pos(Left + 112, Y + 32);
        _progress = _root->add<RichText>("", 18)->anchor(0, .5f)->pos(Left + 400, Y + 32);
        _prizes = _root->add<RewardRow>(RewardRowOptions{.step = 88, .scale = .72f});
        _prizes->anchor(0, .5f)->pos(Left + 112, Y - 14);
        _claim = _root->add<PrizeButton>(ClaimLook)->pos(ListX + Foot.width / 2 - 84, Y);
        // _day is read at the tap, not when the button is made, so this one button serves
        // whichever day is shown.
        _claim->onTake({this, [this] { the<AllGrowthManager>().reqGetDayReward(_day); }});
        _notYet = _root->add<Label>("", 20, COLOR_Q_6)->pos(_claim->pos());
    }

    void drawStates() {
        auto& tasks = the<AllGrowthManager>();
        // The tabs show the red points of all days, whereas the rest of this method is about the
        // chosen day.
        for (int day = 1; day <= GrowthTaskConfig::Days; ++day) _tabs->red(day, tasks.hasRed(day));
        AMState state = tasks.isGrowthDayRewardGeted(_day);
        _progress->set(format("#03b234%d/%d", tasks.doneCount(_day), tasks.taskCount(_day)));
        _prizes->got(state == AMState::kGot);
        addClaim(_claim, _notYet, _day, state);
    }

    TabRow* _tabs;
    ActivitySide* _side;
    ListView* _list;
    NpcTips* _allGot;
    Sprite* _picture = nullptr;
    RichText* _progress = nullptr;
    RewardRow* _prizes = nullptr;
    PrizeButton* _claim = nullptr;
    Label* _notYet = nullptr;
    std::vector<ActivityGrowthTask> _tasks; // in the list
    int _day = 1;
    bool _hasClaimed = false; // since the tasks were told
};
ZK_PAGE(ActivityAllGrowthPanel)

} // namespace zk
