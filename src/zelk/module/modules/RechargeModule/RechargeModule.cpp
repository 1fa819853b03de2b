/*
 * Shows a recharge popup with the pack that fits the player's total so far, links to other offers,
 * and the bonus gold that comes with the pack. tier picks the table row from the VIP experience,
 * and updadeData redraws offers, bonus and price from it. That happens on loading and again when
 * an update carries new VIP experience, so a payment moves the popup on to the next pack. The
 * nodes that it fills are made in initWindow, which has to run first.
 */
#include "core/Language.h"
#include "core/Tables.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "loaddata/Main.h"
#include "module/ModuleManager.h"
#include "module/common/GameUtilNodes.h"
#include "module/manager/LinkManager.h"
#include "module/modules/RechargeModule/GiftBase.h"
#include "module/util/Palette.h"
#include "protocol/Player.h"
#include "state/activity/FestivalActivityManager.h"
#include "state/activity/OpenActivityManager.h"
#include "state/player/RoleManager.h"
#include "state/shop/ShopManager.h"
#include "state/shop/VipManager.h"

namespace zk {

using namespace Palette;

namespace {

constexpr std::string_view Npc = "image/chongzhi_npc.png";
constexpr int MostOffers = 4;
constexpr float Middle = 570, OffersTop = 440, OfferHeight = 60, BonusX = 30;
constexpr Size Offer{480, 56}, Bonus{480, 50};
constexpr Color OfferEdge{110, 32, 54};

// The one that is meant for players who have recharged so much.
const RechargeConfig* tier() {
    std::int64_t total = the<VipManager>().getVipExp();
    const RechargeConfig* last = nullptr;
    for (const auto& [key, row] : require<RechargeConfig>()) {
        // Remembered before the test, so a total that fits no range gets the last row visited.
        // Only an empty table gives null.
        last = &row;
        // The lower limit belongs to the range and the upper one doesn't: with ranges 0 to 100 and
        // 100 to 500, a total of 100 takes the second.
        if (row.maneyLimit.low <= total && total < row.maneyLimit.high) break;
    }
    return last;
}

// One of the packs that each player can buy only so often.
bool isBought(std::size_t pack) {
    auto& shops = the<ShopManager>();
    std::vector<ShopConfig> packs = shops.getLimitBuyCfg(shops.getOwnerLimitKey());
    // Must come before indexing: the pack number counts only goods sold for gold, so other
    // currencies in the list would shift it.
    std::erase_if(packs, [](const ShopConfig& goods) { return goods.buyPriceType != RoleProp::gold; });
    // A pack that isn't in the list counts as bought, which hides its link just like one with no
    // purchases left.
    return pack >= packs.size() || shops.getLimitValue(packs[pack].key).aloneCount == 0;
}

// Some offers show only while there is something in them for him.
bool getCanLink(int linkId) {
    constexpr int StepUp = 2; // an activity
    // A link without a condition here is shown. The three packs are numbered from 0 in the order
    // of the filtered list.
    switch (linkId) {
    case 9019: return the<VipManager>().getVipExp() == 0;
    case 9056: return !the<FestivalActivityManager>().getOpenPanelList("Preferential").empty();
    case 9057: return the<OpenActivityManager>().isOngoing(StepUp);
    case 9058: return !isBought(0);
    case 9059: return !isBought(1);
    case 9060: return !isBought(2);
    default: return true;
    }
}

} // namespace

// Offers to recharge as much as suits the player, and tells what else he would get for it.
class RechargeModule : public GiftBase {
protected:
    void registerAll(bool isRegister) override {
        GiftBase::registerAll(isRegister);
        registerCmd(&RechargeModule::onPlayerData, isRegister);
    }

    void initWindow() override {
        GiftBase::initWindow();
        getBtn->text(L("rechargemodule_chongdianxiaoqian"))->size(200, 64)->pos(Middle, 88);
        getBtn->clickInterval(1000); // what is paid brings the next offer, which a double tap would pay as well
        _window->add<Sprite>(Npc)->anchor(0, 0)->scale(.7f)->pos(50, 60);
        pushTextureKey(Npc);
        // Empty holders for what depends on the pack; updadeData clears and refills them while the
        // rest of the window stays.
        _offers = _window->add<Node>();
        _bonus = _window->add<Sprite9>("image/shouchong_di.png", Bonus)->pos(Middle, 164);
        auto* more = _window->add<Label>(L("rechargemodule_gengfuoedu"), 18, COLOR_9)->underline();
        more->pos(Middle + 170, 88)->onTap({this, [] { the<ModuleManager>().openOrTell(VipData{.openPage = 1}); }});
    }

    void doLoad(const Data& loadData) override {
        GiftBase::doLoad(loadData);
        updadeData();
    }

    void onGetHandler() override {
        // The pack is worked out again at the tap, and with an empty table nothing is sent.
        if (const RechargeConfig* goods = tier()) the<VipManager>().recharge(*goods);
    }

private:
    void onPlayerData(const GCPlayerDataUpdata& update) {
        // Other changes of the player's data can't move him to another pack, so they cause no
        // redraw.
        if (RoleManager::valueIn(update, RoleProp::vipExp)) updadeData();
    }

    void updadeData() {
        const RechargeConfig* goods = tier();
        if (!goods) return;
        _offers->removeChildren();
        float y = OffersTop;
        // The limit of four applies to the entries looked at, not to those shown. y moves only
        // when an offer is added, so hidden ones leave no gap: if only the first and third pass,
        // they stand at 440 and 380.
        for (int i = 0; i < std::min(int(goods->desc.size()), MostOffers); ++i)
            if (std::size_t place = std::size_t(i); place < goods->linkId.size() && getCanLink(goods->linkId[place]))
                addOffer(*goods, place, std::exchange(y, y - OfferHeight));
        showBonus(*goods);
        getBtn->text(L("rechargemodule_chongxyuan", goods->money));
    }

    // place must be valid for both desc and linkId, which the caller's loop ensures; icon may be
    // shorter, and the offer then has no picture.
    void addOffer(const RechargeConfig& goods, std::size_t place, float y) {
        auto* offer = _offers->add<Button>("image/cm_but_chongzhitiaozhuan_normal.png")->size(Offer)->pos(Middle, y);
        if (place < goods.icon.size())
            offer->add<Sprite>("#main2plist/" + goods.icon[place])->size(46, 46)->pos(48, Offer.height / 2);
        offer->add<Label>(goods.desc[place], 22, COLOR_NEW_12)
            ->outline(OfferEdge, 2)
            ->anchor(0, .5f)
            ->pos(88, Offer.height / 2);
        // The link id is copied into the handler, which runs long after this call.
        offer->onTap({this, [link = goods.linkId[place]] { the<LinkManager>().gotoLink(link); }});
    }

    // "购60元宝 再送60元宝"
    void showBonus(const RechargeConfig& goods) {
        _bonus->removeChildren();
        float x = BonusX;
        // Sets a piece at x by its left edge and moves x on by its width. A first piece 50 wide
        // stands at 30, and the next one at 80.
        auto lay = [&](Node* piece) {
            piece->anchor(0, .5f)->pos(x, Bonus.height / 2);
            x += piece->width();
        };
        auto addNumber = [&](int number) {
            auto* digits = _bonus->add<Node>();
            // The digits are drawn before the node is laid, as its width decides where the next
            // piece begins.
            GameUtil::numToPic(digits, number, NumCol::ZHANLI);
            lay(digits);
        };
        lay(_bonus->add<Sprite>("word/shouchong_zi_gou.png"));
        addNumber(goods.buyGold);
        lay(_bonus->add<Sprite>("word/shouchong_zi_yuanbao.png"));
        lay(_bonus->add<Sprite>("word/shouchong_zi_zaisong.png"));
        addNumber(goods.giftGold);
        lay(_bonus->add<Sprite>("word/shouchong_zi_yuanbao.png"));
    }

    Ref<Node> _offers, _bonus;
};
ZK_MODULE(RechargeModule)

} // namespace zk
