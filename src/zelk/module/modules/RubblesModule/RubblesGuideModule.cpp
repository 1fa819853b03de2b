/*
 * Shows one shop pack with its weekly limit, the number already held, the player's gold and the
 * cost of the chosen count, and sends the purchase. Loading the page and both shop replies run
 * readGoods, which takes price and remaining count from ShopManager and ends in showCost. The
 * number bar writes _count and runs showCost as well. buy checks these same fields before it
 * sends, and the display waits for a reply to lead back to readGoods.
 */
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "module/BasePage.h"
#include "module/common/choice/SetNumbBar.h"
#include "module/common/item/ItemCell.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/GameUtil.h"
#include "module/util/ItemTips.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/RoleProp.h"
#include "protocol/Shop.h"
#include "state/item/BagManager.h"
#include "state/shop/ShopManager.h"

#include <algorithm>
#include <optional>

namespace zk {

using namespace Palette;

// Sells packs of rune essence, so many a week, beside the other ways of getting it.
class RubblesGuideModule : public BasePage {
public:
    explicit RubblesGuideModule(Node* container);

protected:
    void registerAll(bool isRegister) override {
        registerCmd(&RubblesGuideModule::onGCMallBuyRsp, isRegister);
        registerCmd(&RubblesGuideModule::onGCMallDataRsp, isRegister);
    }
    void doLoad(const Data&) override { readGoods(); }

private:
    Label* addField(Node* panel, std::string_view caption, float y);
    void readGoods();
    void showCost();
    void buy();
    void onGCMallBuyRsp(const GCMallBuyRsp&) { readGoods(); }
    void onGCMallDataRsp(const GCMallDataRsp&) { readGoods(); } // a new week

    RichText* _limit;
    Label *_held, *_gold, *_cost;
    SetNumbBar* _number;
    Button* _buy;
    // The defaults let showCost print 60 * 1 = 60 while the goods have not been found. Both are
    // 64-bit, so their product is too.
    std::int64_t _price = 60, _count = 1;
    // Empty until readGoods has found the goods, which buy tells apart from 0, sold out.
    std::optional<int> _left{}; // that he may still buy this week
};

ZK_PAGE(RubblesGuideModule)

namespace {

constexpr Size Panel{340, 454};
constexpr int Goods = 10006;
// Used here for the icon cell alone; the number held is looked up by the itemId of the shop's own
// entry.
constexpr ItemId Pack = 0x2004030C;

std::int64_t goldHeld() { return GameUtil::getGoldCountByType(RoleProp::circulateGold); }

} // namespace

RubblesGuideModule::RubblesGuideModule(Node* container) : BasePage(container) {
    auto* panel = _root->add<Node>();
    panel->add<Sprite9>("#common2plist/tongyong_tipsdiban.png", Panel)->onTouch({this, [](const TouchEvent&) {}});
    panel->add<ItemCell>(Pack)->pos(-146, 128);
    panel->add<Label>("超级符石精华", 20, COLOR_Q_9)->anchor(0, .5f)->pos(-56, 186);
    _limit = panel->add<RichText>("", 18.f, COLOR_NEW_12)->anchor(0, .5f)->pos(-56, 150);
    panel->add<Sprite9>("image/chenhao_dia.png", Size{300, 44})->pos(0, 92);
    panel->add<Label>("打开可获得20000符石精华", 18, COLOR_NEW_12)->pos(0, 92);
    panel->add<Label>("每周一00 : 00重置", 16, COLOR_9)->anchor(0, .5f)->pos(-146, 52);
    _held = panel->add<Label>("", 16, COLOR_9)->anchor(1, .5f)->pos(146, 52);
    _gold = addField(panel, "拥有：", 14);
    panel->add<Button>(UIUtil::HELP)->size(30, 30)->pos(134, 14)->onTap({this, [](Button*) {
                                                                             GameUtil::clickItemDataHandler(
                                                                                 new ItemData(
                                                                                     BagManager::getCoinToItemId(
                                                                                         RoleProp::gold)));
                                                                         }});
    _cost = addField(panel, "花费：", -32);
    panel->add<Label>("数量：", 20, COLOR_Q_9)->anchor(0, .5f)->pos(-146, -86);
    _number = panel->add<SetNumbBar>(SetNumbOptions{.width = 90},
                                     Callback<void(std::int64_t)>{this, [this](std::int64_t count) {
                                                                      _count = count;
                                                                      showCost();
                                                                  }});
    _number->pos(26, -86);
    _buy = panel->add<Button>(UIUtil::YELLOW_FLOWER, "购 买")->size(170, 58)->pos(0, -176);
    _buy->onTap({this, [this](Button*) { buy(); }});
}

// Puts caption, plate and gold icon on one line at height y and returns the empty value label,
// which showCost fills later.
Label* RubblesGuideModule::addField(Node* panel, std::string_view caption, float y) {
    panel->add<Label>(caption, 20, COLOR_Q_9)->anchor(0, .5f)->pos(-146, y);
    panel->add<Sprite9>("#common2plist/tongyong_jinbiwenzidi.png", Size{180, 34})->pos(20, y);
    panel->add<Sprite>(GameUtil::getPropIcon(RoleProp::gold))->size(28, 28)->pos(-52, y);
    return panel->add<Label>("", 20, COLOR_NEW_12)->pos(30, y);
}

void RubblesGuideModule::readGoods() {
    auto& shop = the<ShopManager>();
    auto shown = shop.getGoodsByTypeAndConditions(ShopManager::GOLD_SHOP);
    auto goods = std::ranges::find(shown, Goods, &ShopConfig::key);
    // When the shop does not show the goods, the former price and limit stay, and gold and cost
    // alone are refreshed.
    if (goods != shown.end()) {
        const MallRecord* record = shop.getMallDataMap(Goods);
        int week = (*goods)->aloneWeekCount;
        // Without a record the whole week's number is left: with a weekly limit of 5, no record
        // gives 5/5 and an aloneCount of 2 gives 2/5. A negative count becomes 0.
        _left = std::max(0, record ? record->aloneCount : week);
        _price = (*goods)->price();
        _limit->set("每周限购 : #7df130" + std::to_string(*_left) + "/" + std::to_string(week));
        _held->text("已有数量 : " + std::to_string(the<BagManager>().getItemCount((*goods)->itemId)));
        // The bar's maximum stays at 1 even when nothing is left; the button text and the check in
        // buy deal with a sold-out pack.
        _number->setMaxCount(std::max(*_left, 1));
        _buy->text(*_left ? "购 买" : "已售馨");
    }
    showCost();
}

void RubblesGuideModule::showCost() {
    // Gold equal to the cost is enough: at 60 each and a count of 3, 180 keeps the normal colour
    // and 179 gets the other.
    std::int64_t held = goldHeld(), cost = _price * _count;
    _gold->text(GameUtil::getNumShow(double(held)));
    _cost->text(std::to_string(cost))->color(held >= cost ? COLOR_NEW_12 : COLOR_NEW_14);
}

void RubblesGuideModule::buy() {
    auto& tips = the<TipsWordManager>();
    // Gold is checked first, so a player short of it gets that message even when the pack is sold
    // out.
    if (goldHeld() < _price * _count) return tips.showKey("元宝不足");
    // The limit is not known yet, so the tap is dropped without a message.
    if (!_left) return;
    if (*_left < 1) return tips.showKey("shop_yishouqing");
    the<ShopManager>().buyNorMalShop(Goods, int(_count));
}

} // namespace zk
