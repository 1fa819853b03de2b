/*
 * Fills the recharge window of a new role on top of the tab, button and claim logic of
 * RechargeGifts. The base class chooses a gift and calls back showAwards and showPictures, which
 * empty and refill the two nodes made in build, so build has to run before the first page is
 * chosen. Once the manager reports daily offers, opening the screen and fresh data both lead to
 * DailyFirstRecharge instead.
 */
#include "device/GameLauncher.h"
#include "engine/Sprite.h"
#include "loaddata/FirstRecharge.h"
#include "module/ModuleManager.h"
#include "module/common/NodeUtil.h"
#include "module/common/activity/FirstRechargeWindow.h"
#include "module/common/item/ItemCell.h"
#include "module/modules/FirstRechargeModule/RechargeGifts.h"
#include "state/shop/FirstRechargeManager.h"

namespace zk {
namespace {

constexpr Point Places[] = {{-404, 84}, {-404, -6}, {-404, -96}, {-314, -96}, {-224, -96}}; // of the awards
// Both are read with the same index, but the loop in showPictures is bounded by Sides alone, so
// they have to stay equally long.
constexpr Point Sides[] = {{-170, 12}, {246, -74}}, Words[] = {{-14, 120}, {50, 20}};

} // namespace

// The gifts for a new role's recharges. Once the offers change every day, another screen takes its place.
class FirstRechargeModule : public RechargeGifts {
public:
    FirstRechargeModule()
        : RechargeGifts({.tabs = {-370, 208}, .tab = {240, 58}, .button = {0, -182}, .pulses = false}) {}

    bool checkCanOpen(const Data&) override {
        if (GameLauncher::IS_AUDIT_VERSION) return false;
        // The other screen is opened from here and this one refused, so the two don't open
        // together.
        if (!the<FirstRechargeManager>().isDaily()) return true;
        the<ModuleManager>().open("DailyFirstRecharge");
        return false;
    }

protected:
    void build() override {
        NodeUtil::newShield(_root.get(), {this, &FirstRechargeModule::closeSelf});
        auto* window = _root->add<FirstRechargeWindow>(Callback<void()>{this, &FirstRechargeModule::closeSelf});
        _pictures = window->add<Node>();
        _awards = window->add<Node>();
        addParts(window);
    }

    void onData() override {
        // The offers can turn daily while this window is open, so each answer is checked again
        // before the base class refreshes.
        if (!the<FirstRechargeManager>().isDaily()) return RechargeGifts::onData();
        the<ModuleManager>().open("DailyFirstRecharge");
        closeSelf();
    }

    void showAwards(const FirstRechargeConfig& gift) override {
        _awards->removeChildren();
        // Awards beyond the fifth have no place and are left out.
        for (std::size_t i = 0; i < gift.awards.size() && i < std::size(Places); ++i) {
            const Prize& award = gift.awards[i];
            auto* cell = _awards->add<ItemCell>()->setShowQualityEffect(true);
            // An award listed in propList is drawn from its id, binding and expiry together with
            // those extra attributes; the others are handed over whole.
            auto attributes = gift.propList.find(award.itemId);
            if (attributes == gift.propList.end()) cell->setReward(award);
            else
                cell->initForIcon(
                    award.itemId,
                    {.bind = award.bind, .vanishTime = award.vanishTime, .extraAttrList = attributes->second});
            cell->pos(Places[i]);
        }
    }

    void showPictures(int gift, FirstRechargeType type) override {
        _pictures->removeChildren();
        // The pictures are looked up under kCreateRole whatever type was passed in, so the type
        // decides only how much of them is drawn.
        const FirstRechargeConfig* cfg =
            the<FirstRechargeManager>().getFirstRechargeCfg(gift, FirstRechargeType::kCreateRole);
        // The daily type has pictures for gift 1 only. The node was emptied above, so the other
        // gifts show none.
        if (!cfg || (type == FirstRechargeType::kDaily && gift != 1)) return;
        for (std::size_t i = 0; i < cfg->show.size() && i < std::size(Sides); ++i) {
            const AwardShow& show = cfg->show[i];
            Node* side = _pictures->add<Node>()->pos(Sides[i]);
            if (type == FirstRechargeType::kDaily) {
                addRole(side, show);
                continue;
            }
            addPicture(side, show.img);
            addRole(side, show);
            addMovie(side, show);
            // These words hang on _pictures and not on the side, so their place counts from the
            // window's node: the first is at -14, 120 although its side is at -170, 12.
            if (!show.itemDesc.empty()) _pictures->add<Sprite>(show.itemDesc)->pos(Words[i]);
            addPicture(side, show.descImg);
        }
    }

private:
    Ref<Node> _pictures, _awards;
};
ZK_MODULE(FirstRechargeModule)

} // namespace zk
