/*
 * Shows one or two offers for a guardian: more time for the present one and, unless it is already
 * of the special kind, a change to that kind. doLoad takes both guardians' configs from
 * EquipManager and lays out the offers, addOffer draws each with its shop price, and buy orders
 * the goods and closes the screen.
 */
#include "module/modules/RoleModule/ShouhuTipsModule.h"

#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "module/common/NodeUtil.h"
#include "module/common/item/ItemCell.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "protocol/RoleProp.h"
#include "state/item/EquipManager.h"
#include "state/shop/ShopManager.h"

namespace zk {

ZK_MODULE(ShouhuTipsModule)

namespace {

constexpr int Special = 3; // kind of guardian
// Middle of the offers, and how far each of two stands from it.
constexpr float OfferX = 112, Apart = 104;

} // namespace

void ShouhuTipsModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    ItemId own = loadData.as<ShouhuTipsData>().equipId;
    NodeUtil::newShield(_root.get(), {this, &ShouhuTipsModule::closeSelf});
    // The empty handler lets the picture take taps itself, so that a tap on it does not fall
    // through to the shield and close the screen.
    _root->add<Sprite>("image/shouhu_ditu.png")->onTap({this, [](Node*) {}});
    _root->add<Sprite>("word/shouhu_biaoti.png")->pos(OfferX, 176);
    _root->add<Sprite>("image/shouhu_renwu.png")->pos(-210, -4);
    _root->add<Label>("更多守护在商城特价热销中~", 20, Palette::COLOR_NEW_6)->pos(OfferX, -176);
    _root->add<Button>(UIUtil::CLOSE)->pos(306, 198)->onTap({this, [this] { closeSelf(); }});
    const ShouhuConfig* cfg = the<EquipManager>().getShouhuCfgByItemId(own);
    auto special = the<EquipManager>().getShouhuCfgByIndex(Special);
    // Without a config for either guardian, or with a type outside 1 to 3, the screen stays open
    // but has no offers.
    if (!cfg || cfg->type < 1 || cfg->type > Special || !special.cfg) return;
    bool isSpecial = cfg->type == Special;
    // A guardian of type 1 or 2 gets two offers, renewal at 112 - 104 = 8 and change at 112 + 104
    // = 216. For type 3 both would be the same, so a single renewal stands in the middle at 112.
    if (!isSpecial) addOffer(own, cfg->buyCost, true, false, OfferX - Apart);
    addOffer(special.itemId, special.cfg->buyCost, isSpecial, true, isSpecial ? OfferX : OfferX + Apart);
}

// The goods number serves both to look up the price here and to buy on a tap. If the shop has no
// such row, the button shows the gold icon and no price.
void ShouhuTipsModule::addOffer(ItemId guardian, int goods, bool renews, bool isSpecial, float x) {
    const ShopConfig* row = the<ShopManager>().getShopCfgById(goods);
    auto* offer = _root->add<Node>()->pos(x, 0);
    offer->add<Sprite>("image/shouhu_faguang.png")->pos(0, 84);
    offer->add<ItemCell>(guardian)->setShowQualityEffect(true)->anchor(.5f, .5f)->pos(0, 84);
    offer->add<Label>("主人", 18, Palette::COLOR_NEW_6)->pos(0, 26);
    offer->add<Label>(isSpecial ? "让更强的我守护您" : "请让我继续守护您", 18, Palette::COLOR_NEW_5)->pos(0, 0);
    if (isSpecial)
        offer->add<RichText>("#3c638a杀怪经验\n自动拾取\n吸收伤害", 16)->lineSpacing(4)->anchor(.5f, .5f)->pos(0, -48);
    auto* button = offer->add<Button>(renews ? UIUtil::GREEN : UIUtil::YELLOW_FLOWER)->size(172, 54)->pos(0, -118);
    button->onTap({this, [this, goods] { buy(goods); }});
    button->add<Label>(renews ? "续费" : "更换", 20)->outline({20, 30, 38, 255})->pos(44, 27);
    button->add<Sprite>(GameUtil::getPropIcon(row ? row->buyPriceType : int(RoleProp::gold)))
        ->size(28, 28)
        ->pos(88, 27);
    button->add<Label>(row ? std::to_string(row->price()) : "", 20)
        ->outline({20, 30, 38, 255})
        ->anchor(0, .5f)
        ->pos(106, 27);
}

void ShouhuTipsModule::buy(int goods) {
    // The screen closes at once and does not wait to hear how the purchase went.
    the<ShopManager>().buyNorMalShop(goods);
    closeSelf();
}

} // namespace zk
