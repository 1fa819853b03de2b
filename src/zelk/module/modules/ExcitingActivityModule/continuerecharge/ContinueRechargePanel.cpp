/*
 * Shows two lists of recharge prizes on one page, switched by tabs: chests for days on which a sum
 * was reached, and rebates for the running total. Each draw sorts the configured prizes into
 * _tiers and _rebates, then opens the current tab, which sets the headings and shows the one list
 * both tabs share. What can be claimed follows from the server's last GCContinueChargeRsp, kept by
 * OpenActivityManager. A claim changes only states, so it repaints the tab marks and rows without
 * sorting again.
 */
#include "core/Language.h"
#include "engine/Action.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/Sprite.h"
#include "loaddata/CopyHall.h"
#include "loaddata/Main.h"
#include "module/ModuleManager.h"
#include "module/common/activity/HeadedPage.h"
#include "module/common/activity/PrizeRow.h"
#include "module/common/choice/TabColumn.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "state/activity/OpenActivityManager.h"
#include "state/item/BagManager.h"

#include <algorithm>

namespace zk {

using namespace Palette;

namespace {

constexpr Size Below = HeadedPage::Below;
constexpr float Gap = 6, TabWidth = 50, HeadingHeight = 28, FirstChest = 210, ChestStep = 135;
constexpr float ListWidth = Below.width - TabWidth - Gap, ListHeight = Below.height - HeadingHeight;
// Half of what the tabs and the gap take, which is -28. The list thus begins at the left edge of
// the area and ends 56 short of the right one, where the 6 of gap and the 50 of tabs follow.
constexpr float ListX = -(TabWidth + Gap) / 2;
constexpr Size Row{ListWidth, 104};
constexpr std::size_t MostPrizes = 3; // of a rebate

} // namespace

// Recharging pays twice: a chest for so many days on which a sum was reached, and a rebate for all of it together.
class ContinueRechargePanel : public HeadedPage {
public:
    explicit ContinueRechargePanel(Node* container) : HeadedPage(container) {
        float under = BelowY + Below.height / 2;
        _head->timeText(L("continuerecharge_shengyushijian") + "%s");
        _tabs = _root->add<TabColumn>(
            std::vector{L("continuerecharge_lianchonghaoli"), L("continuerecharge_chongzhifanli")}, Size{TabWidth, 108},
            Callback<void(int)>{this, &ContinueRechargePanel::openPage}, 18.f);
        _tabs->pos((Below.width - TabWidth) / 2, under);
        // The node's origin lies on the list's left edge, so a heading and a chest in a row line
        // up when they are given the same x.
        _headings = _root->add<Node>()->pos(ListX - ListWidth / 2, under - HeadingHeight / 2);
        _list = _root->add<ListView>(Size{ListWidth, ListHeight}, Row.height)->gap(4)->delayCreate();
        _list->pos(ListX, BelowY - HeadingHeight / 2);
        // Both callbacks look at _page when they are called, which lets one list serve both tabs.
        // The page must therefore be set before the list is shown.
        _list->rows({this, [this] { return int(_page == kRebate ? _rebates.size() : _tiers.size()); }},
                    {this, [this](ListRow& row) { _page == kRebate ? fillRebate(row) : fillTier(row); }});
    }

protected:
    void registerAll(bool isRegister) override {
        HeadedPage::registerAll(isRegister);
        drawOn<GCContinueChargeRsp>(isRegister);
    }
    bool ask() override { return request(CGContinueChargeReq{activityId()}), true; }

    void draw() override {
        // Has to come before openPage, which reads the tiers for the headings and whose list
        // counts and fills from both vectors.
        sortPrizes();
        const auto* known = told();
        HeadedPage::draw();
        _head->progress(L("continuerecharge_leijichongzhi") + COLOR_NEW_10_STR +
                        L("continuerecharge_yuanbao", known ? known->process : 0));
        _head->button("前往充值", {this, [] { the<ModuleManager>().openOrTell(VipData{.openPage = 1}); }});
        // Opens the tab the player is on, so a fresh answer doesn't throw him back to the chests.
        openPage(_page);
    }
    void onClaimed(int) override {
        markTabs();
        _list->refresh();
    }

private:
    // Starts at 1 because these are also the tab numbers that openPage receives and that select
    // and red are given.
    enum PageType { kChest = 1, kRebate };
    struct Tier {
        std::int64_t rechargeGold = 0; // of a day
        // Pointers into cfg().reward, as in _rebates; they are collected anew on each draw and own
        // nothing.
        std::vector<const ActivityReward*> chests{};
    };

    const GCContinueChargeRsp* told() const {
        return the<OpenActivityManager>().data<GCContinueChargeRsp>(activityId());
    }

    // Splits the prizes by days: above 0 it is a chest, otherwise a rebate. Chests with the same
    // sum share a tier, so prizes for 100 gold on 3 and 5 days and for 500 gold on 3 days make two
    // tiers, with two chests and one. The configuration may come in any order, as tiers, chests
    // and rebates are all sorted at the end.
    void sortPrizes() {
        _tiers.clear(), _rebates.clear();
        for (const ActivityReward& prize : cfg().reward) {
            if (prize.days <= 0) {
                _rebates.push_back(&prize);
                continue;
            }
            auto tier = std::ranges::find(_tiers, prize.rechargeGold, &Tier::rechargeGold);
            if (tier == _tiers.end()) tier = _tiers.insert(tier, {prize.rechargeGold});
            tier->chests.push_back(&prize);
        }
        std::ranges::sort(_tiers, {}, &Tier::rechargeGold);
        std::ranges::sort(_rebates, {}, &ActivityReward::rechargeGold);
        for (Tier& tier : _tiers) std::ranges::sort(tier.chests, {}, &ActivityReward::days);
    }

    int daysOf(std::int64_t rechargeGold) const {
        const auto* known = told();
        // Without an answer there is no map to search; the empty iterator only gives both branches
        // one type and is never compared, since known is tested first. A sum missing from the map
        // counts as 0 days.
        auto found = known ? known->chargeMap.find(int(rechargeGold)) : std::map<int, int>::const_iterator();
        return known && found != known->chargeMap.end() ? found->second : 0;
    }
    AMState stateOf(const ActivityReward& prize) const {
        const auto* known = told();
        if (!known) return AMState::kDisable;
        // Comes before the test of the sum, because a prize already taken still meets its
        // condition and would otherwise be offered again.
        if (std::ranges::find(known->prize, prize.key) != known->prize.end()) return AMState::kGot;
        // A chest for 3 days at 100 gold needs 3 days counted under 100; a rebate at 100 needs a
        // total of 100, however many days it took.
        bool can = prize.days > 0 ? daysOf(prize.rechargeGold) >= prize.days : known->process >= prize.rechargeGold;
        return can ? AMState::kCanGet : AMState::kDisable;
    }

    void markTabs() {
        // Indexed by the tab numbers 1 and 2; slot 0 stays unused. One claimable prize is enough
        // to mark its tab.
        bool canGet[3]{};
        for (const ActivityReward& prize : cfg().reward)
            canGet[prize.days > 0 ? kChest : kRebate] |= stateOf(prize) == AMState::kCanGet;
        for (int tab : {kChest, kRebate}) _tabs->red(tab, canGet[tab]);
    }

    void openPage(int page) {
        _page = page;
        _tabs->select(page);
        markTabs();
        _list->show(activityId(), page);
        _headings->removeChildren();
        if (page == kRebate) {
            _headings->add<Label>(L("continuerecharge_shuaxinshijian"), 18, COLOR_NEW_6)->anchor(0, .5f)->pos(12, 0);
            return;
        }
        _headings->add<Label>(L("continuerecharge_chongzhixinxi"), 18, COLOR_NEW_6)->pos(72, 0);
        // The headings come from the tier with the smallest sum, at 210, 345, 480 and so on. They
        // fit the rows below only as long as every tier has chests for the same days.
        float x = FirstChest;
        if (!_tiers.empty())
            for (const ActivityReward* chest : _tiers[0].chests)
                _headings
                    ->add<Label>(L("continuerecharge_baoxiangtianshu", GameUtil::numToChineseNum(chest->days)), 18,
                                 COLOR_NEW_6)
                    ->pos(std::exchange(x, x + ChestStep), 0);
    }

    void fillRebate(ListRow& row) {
        // Rows count from 1, the vector from 0; the same holds in fillTier.
        const ActivityReward& prize = *_rebates[std::size_t(row.index()) - 1];
        std::string title = "#f7fafa累计充值#f7b71e" + L("continuerecharge_yuanbao", prize.rechargeGold);
        const auto* known = told();
        // At most three prizes are shown; a rebate with fewer shows what it has, and an empty one
        // gives an empty list.
        std::vector<Prize> shown(prize.prize.begin(),
                                 prize.prize.begin() + std::ptrdiff_t(std::min(MostPrizes, prize.prize.size())));
        fillPrize(row, title, shown, stateOf(prize), {.size = Row, .isAlive = true})
            ->progress(known ? known->process : 0, prize.rechargeGold)
            ->onTake({this, [this, key = prize.key] { claim(key); }});
    }

    void fillTier(ListRow& row) {
        const Tier& tier = _tiers[std::size_t(row.index()) - 1];
        // The row is filled from scratch, so what an earlier fill left in it must go first, or a
        // refresh would pile chests on chests.
        row.removeChildren();
        row.add<Sprite9>("#common2plist/tongyong_wenzidikuang.png", Row)->anchor(0, 0);
        row.add<Label>(L("continuerecharge_yuanbao", tier.rechargeGold), 22, COLOR_NEW_6)->pos(72, Row.height / 2 + 16);
        row.add<Label>(L("continuerecharge_leijitianshu", daysOf(tier.rechargeGold)), 18, COLOR_NEW_8)
            ->pos(72, Row.height / 2 - 16);
        float x = FirstChest;
        for (const ActivityReward* chest : tier.chests) addChest(row, *chest, std::exchange(x, x + ChestStep));
    }

    // One that can be opened shines; what the others hold can be looked at.
    void addChest(Node& row, const ActivityReward& chest, float x) {
        AMState state = stateOf(chest);
        Point place{x, Row.height / 2};
        if (state == AMState::kCanGet)
            row.add<Sprite>("image/fuben_faguang.png")->pos(place)->run(rotateBy(6, 360)->forever());
        std::string picture = chest.boxres;
        // Turns "box.png" into "box_kai.png" for an opened chest. A name without a dot makes rfind
        // return npos, which min cuts down to the length, so the suffix lands at the end.
        if (state == AMState::kGot) picture.insert(std::min(picture.rfind('.'), picture.size()), "_kai");
        auto* button = row.add<Button>(picture)->pos(place)->name("chest" + std::to_string(chest.key));
        UIUtil::updateObjRedWid(button, state == AMState::kCanGet);
        if (state == AMState::kGot) row.add<Sprite>("word/fuli_yilingqu.png")->pos(place.x, place.y - 26);
        // The handler keeps the state from the time of filling; the refresh in onClaimed fills the
        // rows again and so replaces it. The pointer leads to the configured reward, not to a
        // local of this call.
        button->onTap({this, [this, chest = &chest, state] {
                           if (state == AMState::kCanGet) claim(chest->key);
                           else showContent(*chest);
                       }});
    }

    void showContent(const ActivityReward& chest) {
        CopyTipsData tips{.funcName = "showExpRewardTips",
                          .title = L("continuerecharge_baoxiangjiangli", chest.days, chest.rechargeGold)};
        // Items that the bag's configuration doesn't know are left out of the text.
        for (const Prize& prize : chest.prize)
            if (const ItemConfig* item = the<BagManager>().getItemCfg(prize.itemId))
                tips.txtList.push_back(L("copy_new_jingyanjiangli",
                                         GameUtil::getQualityRGBString(item->quality, 2) + item->name, prize.count));
        the<ModuleManager>().open(tips);
    }

    TabColumn* _tabs;
    Node* _headings;
    ListView* _list;
    std::vector<Tier> _tiers;
    std::vector<const ActivityReward*> _rebates;
    int _page = kChest;
};
ZK_PAGE(ContinueRechargePanel)

} // namespace zk
