#include "base/Format.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "module/ModuleManager.h"
#include "module/common/ActivityPage.h"
#include "module/common/ActivitySide.h"
#include "module/common/Countdown.h"
#include "module/common/PrizeRow.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/activity/OpenActivityManager.h"

#include <algorithm>

namespace zk {

using namespace Palette;

namespace {

constexpr Size Page = ActivityPage::Wide, Row{Page.width - ActivitySide::Panel.width - 16, 112};
constexpr float HeadHeight = 40;

} // namespace

// Prizes for the gold that the player has recharged in all while the activity runs.
class ActivityServenDayRechagePanel : public ActivityPage {
public:
    explicit ActivityServenDayRechagePanel(Node* container) : ActivityPage(container) {
        _side = _root->add<ActivitySide>();
        float middle = ActivitySide::Panel.width / 2;
        _paid = _side->add<RichText>("", 20, COLOR_NEW_12)->anchor(.5f, .5f)->pos(middle, 150);
        _side->add<Button>(UIUtil::YELLOW_FLOWER, "前往充值")
            ->size(170, 58)
            ->pos(middle, 60)
            ->onTap({this, [] { the<ModuleManager>().openOrTell("Shop"); }});
        float right = (Page.width - Row.width) / 2;
        _left = _root->add<Countdown>(18.f, COLOR_NEW_6, CountdownOptions{.text = "活动倒计时：#0d773f%s", .over = ""});
        _left->anchor(0, .5f)->pos(right - Row.width / 2 + 8, (Page.height - HeadHeight) / 2);
        _list = _root->add<ListView>(Size{Row.width, Page.height - HeadHeight}, Row.height)->gap(6)->delayCreate();
        _list->pos(right, -HeadHeight / 2);
    }

protected:
    void registerAll(bool isRegister) override {
        ActivityPage::registerAll(isRegister);
        drawOn<GCCumulativeChargeRsp>(isRegister);
    }

    void draw() override {
        auto& activities = the<OpenActivityManager>();
        _total = activities.getOpenActProcess(activityId());
        _side->show(cfg());
        _paid->set(format("已充值#fff229%d#ffffff元宝", _total));
        _left->until(double(activities.getCloseTime(activityId())));
        _order.resize(cfg().reward.size());
        for (std::size_t i = 0; i < _order.size(); ++i) _order[i] = int(i) + 1;
        std::ranges::stable_sort(_order, {}, [this](int key) {
            AMState state = stateOf(key);
            return state == AMState::kCanGet ? 0 : state == AMState::kDisable ? 1 : 2;
        });
        _list->rows({this, [this] { return int(_order.size()); }}, {this, &ActivityServenDayRechagePanel::fillRow});
    }
    void onClaimed(int) override { _list->refresh(); } // it keeps its place

private:
    AMState stateOf(int key) const {
        const auto& got = the<OpenActivityManager>().getOpenActGettedList(activityId());
        if (std::ranges::find(got, key) != got.end()) return AMState::kGot;
        return cfg().reward[std::size_t(key) - 1].rechargeGold <= _total ? AMState::kCanGet : AMState::kDisable;
    }

    void fillRow(ListRow& row) {
        int key = _order[std::size_t(row.index()) - 1];
        const ActivityReward& reward = cfg().reward[std::size_t(key) - 1];
        std::vector<Prize> mine;
        std::ranges::copy_if(reward.prize, std::back_inserter(mine),
                             [](const Prize& prize) { return GameUtil::isMyCareerItem(prize.itemId); });
        auto* button = fillPrize(row, format(cfg().desckey, reward.rechargeGold), mine, stateOf(key), {.size = Row});
        button->progress(_total, reward.rechargeGold)->onTake({this, [this, key] { claim(key); }});
    }

    ActivitySide* _side;
    RichText* _paid;
    Countdown* _left;
    ListView* _list;
    std::int64_t _total = 0;
    std::vector<int> _order; // keys of the prizes
};

ZK_PAGE(ActivityServenDayRechagePanel)

} // namespace zk
