/*
 * Splits the prizes of one activity into tabs by the number of recharging players they need, and
 * lists one group at a time. _players holds the chosen group: drawTabs settles it, isListed
 * filters by it and onGroup changes it. Whether a prize is reached is worked out in entryOf from
 * the stored GCFirstChargeActivityRsp, and both the rows and the red marks on the tabs rely on
 * that.
 */
#include "base/Format.h"
#include "engine/ListView.h"
#include "module/common/choice/TabRow.h"
#include "module/modules/ActivityNew/panel/PrizeListPage.h"
#include "module/util/UIUtil.h"
#include "state/activity/OpenActivityManager.h"

#include <set>

namespace zk {
namespace {

constexpr Size Tab{120, 40};
constexpr float TabY = 186;

} // namespace

// Prizes that wait until enough players of the server have recharged, in groups by how many. Some ask for the player's
// own gold, too.
class ActivityGoupBuyPanel : public PrizeListPage {
public:
    explicit ActivityGoupBuyPanel(Node* container) : PrizeListPage(container, "活动倒计时：", 84) {
        addRecharging();
        _tabs = _root->add<Node>();
    }
    void hidePage() override {
        PrizeListPage::hidePage();
        _players = 0; // it begins with the smallest group
    }

protected:
    void registerAll(bool isRegister) override {
        PrizeListPage::registerAll(isRegister);
        drawOn<GCFirstChargeActivityRsp>(isRegister);
    }
    void draw() override {
        // The tabs come first because drawTabs may replace _players, by which the list is then
        // filtered. With the initial 0 still in place, a list of groups 10 and 50 would come out
        // empty.
        drawTabs();
        PrizeListPage::draw();
    }
    void onClaimed(int key) override {
        // A claim can clear the last red mark of a group, so the tabs are built again, while the
        // base only refreshes the rows.
        drawTabs();
        PrizeListPage::onClaimed(key);
    }
    bool isListed(int key) const override { return reward(key).rechargeNum == _players; }
    // Replaces the base's order by state: within a group the prizes that ask for the least own
    // gold come first.
    std::int64_t placeOf(int key) const override { return reward(key).rechargeGold; }

    Entry entryOf(int key) const override {
        constexpr std::string_view OwnPart = "且个人充值金额达到%d元宝,";
        const auto* known = the<OpenActivityManager>().data<GCFirstChargeActivityRsp>(activityId());
        const ActivityReward& prize = reward(key);
        std::string title = cfg().desckey;
        // A prize without a gold condition loses that clause, and with it the second %d. The
        // clause must match the configured text to the letter, or it stays in the title.
        if (std::size_t own = title.find(OwnPart); prize.rechargeGold <= 0 && own != std::string::npos)
            title.erase(own, OwnPart.size());
        int players = known ? known->chargeCount : 0;
        // Both conditions must hold, but the progress shows players alone: with 12 of 10 players
        // and 50 of 100 gold it reads 12 of 10 and the prize is still disabled.
        bool reached = known && players >= prize.rechargeNum && known->process >= prize.rechargeGold;
        return {format(title, prize.rechargeNum, prize.rechargeGold), stateOf(key, reached), players,
                prize.rechargeNum};
    }

private:
    void drawTabs() {
        // Sets drop duplicates and sort: prizes that need 50, 10 and 50 players make two tabs, 10
        // and 50.
        std::set<int> groups, red;
        for (int key = 1; key <= int(cfg().reward.size()); ++key) {
            groups.insert(reward(key).rechargeNum);
            if (entryOf(key).state == AMState::kCanGet) red.insert(reward(key).rechargeNum);
        }
        _tabs->removeChildren();
        if (groups.empty()) return;
        // A choice that still exists survives a redraw; otherwise the smallest group is taken.
        if (!groups.contains(_players)) _players = *groups.begin();
        _groups.assign(groups.begin(), groups.end());
        std::vector<std::string> names;
        for (int players : _groups) names.push_back("团购" + std::to_string(players) + "人");
        auto* row = _tabs->add<TabRow>(names, Tab, Callback<void(int)>{this, &ActivityGoupBuyPanel::onGroup}, 18.f);
        row->pos(_left, TabY);
        for (int i = 0; i < int(_groups.size()); ++i) {
            UIUtil::updateObjRedWid(row->tab(i + 1), red.contains(_groups[std::size_t(i)]), {}, true);
            if (_groups[std::size_t(i)] == _players) row->select(i + 1);
        }
    }
    void onGroup(int place) {
        _players = _groups[std::size_t(place) - 1];
        draw();
        // The list is shown under the same activity id for every group, so the return to the first
        // row has to be asked for.
        _list->toStart();
    }

    Node* _tabs;
    std::vector<int> _groups; // by their players
    int _players = 0;         // of the group on show
};
ZK_PAGE(ActivityGoupBuyPanel)

} // namespace zk
