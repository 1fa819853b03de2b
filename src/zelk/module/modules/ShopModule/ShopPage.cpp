/*
 * Lists the goods of one shop type in rows of two and shows the chosen ones in a panel with count,
 * cost and a buy button. showType() fills _goods, then choose() sets _chosen, redraws the rows and
 * has showChosen() build the panel anew. The count is kept in _counts by goods key, so it survives
 * a rebuild, and onBuy() reads it from there. Server answers about goods and a changed VIP level
 * rebuild rows and panel, while money and item changes only rewrite two labels through showHeld().
 */
#include "module/modules/ShopModule/ShopPage.h"

#include "core/Language.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "events/Role.h"
#include "module/common/NodeUtil.h"
#include "module/common/choice/SetNumbBar.h"
#include "module/common/choice/TabRow.h"
#include "module/common/item/ItemCell.h"
#include "module/common/item/PriceLabel.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/GameUtil.h"
#include "module/util/ItemTips.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/item/BagManager.h"
#include "state/player/RoleManager.h"
#include "state/shop/ShopManager.h"

#include <algorithm>
#include <cmath>

namespace zk {

ZK_PAGE(ShopPage)

using namespace Palette;

namespace {

constexpr int GoldTypes[] = {1, 21, 22, 23}; // shelves of the gold shop
constexpr auto Paper = "#common2plist/tongyong_toudi1.png", Card = "#common2plist/tongyong_wenzidikuang.png";
constexpr Size Goods{688, 500}, Row{688, 105}, GoodsCard{340, 100}, Panel{356, 560}, TypeTab{145, 51};
constexpr float GoodsX = -530, GoodsTop = 224, AllGoodsTop = 280, PanelX = 352;
constexpr float Left = -158, Right = 158;

// Shops without a tab of their own stand under the one for gold.
bool isUnderGold(int type) {
    return type != ShopManager::BIND_GOLD_SHOP && type != ShopManager::HONOUR_SHOP && type != ShopManager::BOSS_SHOP;
}

// Tenths of the full price, as players count discounts; none from nine and a half on.
std::string discountOf(const ShopConfig& goods) {
    // A discount needs a record with time above zero and both prices set; the price test also
    // guards the division. 80 instead of 100 gives 8 tenths.
    const MallRecord* record = the<ShopManager>().getMallDataMap(goods.key);
    if (!record || record->time <= 0 || goods.discountMoney <= 0 || goods.buyPriceValue <= 0) return {};
    int tenths = int(std::ceil(double(goods.discountMoney) * 10 / double(goods.buyPriceValue)));
    return tenths < 10 ? GameUtil::numToChineseNum(tenths) + L("taoBaoShopModule_zhe") : "";
}

bool needsVip(const ShopConfig& goods) { return goods.vipLevel > the<RoleManager>().getProp(RoleProp::vipLevel); }

} // namespace

ShopPage::ShopPage(Node* container) : BasePage(container) {
    std::vector<std::string> types;
    for (int type : GoldTypes) types.push_back(L("shop_yuanbaoshagndian_" + std::to_string(type)));
    // TabRow counts from 1, the array from 0: tab 2 shows GoldTypes[1], which is type 21.
    auto onType = [this](int tab) { showType(GoldTypes[tab - 1]); };
    _types = _root->add<TabRow>(types, TypeTab, Callback<void(int)>{this, onType})->pos(GoodsX, 254);
    _list = _root->add<ListView>(Goods, Row.height)->anchor(0, 1)->pos(GoodsX, GoodsTop);
    // Rows hold two goods, so the number is rounded up: 5 goods take (5 + 1) / 2 = 3 rows. It is
    // read from _goods at the time of the call, so the list follows once showType() has replaced
    // the goods and reloaded.
    _list->delayCreate()->rows({this, [this] { return int(_goods.size() + 1) / 2; }}, {this, &ShopPage::fillRow});
    _root->add<Sprite9>(Paper, Panel)->pos(PanelX, 0);
}

void ShopPage::registerAll(bool isRegister) {
    registerCmd(&ShopPage::onGCMallDataRsp, isRegister);
    registerCmd(&ShopPage::onGCMallBuyRsp, isRegister);
    registerCmd(&ShopPage::onGCItemChangeNotify, isRegister);
    registerCmd(&ShopPage::onPlayerData, isRegister);
    addEvent(EventName::UPDATE_MONEY_SHOW, &ShopPage::showHeld, isRegister);
}

// ---- the goods

void ShopPage::onChosen(const Data& data) {
    auto asked = data.as<ShopPageData>();
    showType(asked.type, asked.mallId);
}

// Replaces the goods and chooses among them. With a mallId of 0, or one that is not on the shelf,
// the first goods are chosen; an empty shelf leaves nothing chosen. Choosing comes last, so that
// _chosen does not stay on goods of the shelf before.
void ShopPage::showType(int type, int mallId) {
    int career = int(the<RoleManager>().getProp(RoleProp::career));
    _goods = the<ShopManager>().getGoodsByTypeAndConditions(type);
    // A careerBit of 0 suits any career. Otherwise it is compared as a whole number with the
    // player's career, not as a set of bits.
    std::erase_if(_goods, [career](const ShopConfig* goods) { return goods->careerBit && goods->careerBit != career; });
    bool hasTypes = isUnderGold(type);
    _types->visible(hasTypes);
    _types->select(int(std::ranges::find(GoldTypes, type) - GoldTypes) + 1);
    // Without the row of types the list takes over its space: 560 high from 280 down, instead of
    // 500 from 224.
    _list->size(Goods.width, hasTypes ? Goods.height : Panel.height);
    _list->pos(GoodsX, hasTypes ? GoodsTop : AllGoodsTop);
    auto asked = std::ranges::find(_goods, mallId, &ShopConfig::key);
    _list->reload();
    // Rows count from 1 and hold two goods: index 4 is in row 4 / 2 + 1 = 3.
    if (asked != _goods.end()) _list->toRow(int(asked - _goods.begin()) / 2 + 1);
    choose(asked != _goods.end() ? *asked : _goods.empty() ? nullptr : _goods.front());
}

// Rows are filled again on a refresh, so the old cards go first. Row 3 shows the goods with index
// 4 and 5, the second at x 344; an odd number of goods leaves that side empty.
void ShopPage::fillRow(ListRow& row) {
    row.removeChildren();
    for (std::size_t i = std::size_t(row.index() - 1) * 2, side = 0; side < 2 && i + side < _goods.size(); ++side)
        addGoods(&row, _goods[i + side], side ? 344 : 2);
}

void ShopPage::addGoods(Node* row, ShopConfig* goods, float x) {
    auto* card = row->add<Sprite9>(Card, GoodsCard)->anchor(0, 0)->pos(x, 2);
    card->onTap({this, [this, goods] { choose(goods); }});
    if (goods == _chosen) card->add<Sprite9>("image/haoyou_xuanzhongkuang.png", GoodsCard)->anchor(0, 0);
    // The cell does not take touches, which leaves the tap to the card that chooses the goods.
    card->add<ItemCell>(goods->itemId,
                        ItemCellParam{.count = goods->count, .bind = goods->bind, .vanishTime = goods->vanishTime})
        ->touchable(false)
        ->pos(12, 12);
    card->add<Label>(GameUtil::getStringByWidth(goods->name, 226, 20), 20,
                     GameUtil::getQualityRGB(GameUtil::getConfigQuality(goods->itemId), 2))
        ->anchor(0, .5f)
        ->pos(102, 70);
    // As long as the VIP level is too low, the level that is needed stands where the price would
    // be.
    if (needsVip(*goods)) {
        card->add<Label>(L("shop_xuyaovip", goods->vipLevel), 18, COLOR_Q_6)->anchor(0, .5f)->pos(102, 30);
    } else {
        card->add<PriceLabel>()->money(goods->buyPriceType, goods->price())->anchor(0, .5f)->pos(102, 30);
    }
    if (std::string discount = discountOf(*goods); !discount.empty()) {
        card->add<Sprite>("image/shangcheng_dazhedi.png")->pos(306, 86);
        card->add<Label>(discount, 16, COLOR_NEW_12)->pos(306, 86);
    }
    Limit limit = limitOf(*goods);
    // Sold out is shown by a picture; the remaining number appears only for goods that have a
    // limit.
    if (limit.most < 1) card->add<Sprite>("#common2plist/shangdian_zi_yishouwan.png")->pos(290, 36);
    else if (!limit.left.empty()) card->add<Label>(limit.left, 18, COLOR_Q_3)->anchor(1, .5f)->pos(326, 30);
}

// The first limit that goods have is the one that counts.
ShopPage::Limit ShopPage::limitOf(const ShopConfig& goods) {
    // The daily limit is tested first, then the one for all time, then the weekly one. Goods with
    // none of them return early with the default of 99 and empty texts.
    const MallRecord* record = the<ShopManager>().getMallDataMap(goods.key);
    Limit limit;
    int all = 0;
    if (goods.aloneCount.value_or(0) > 0) {
        all = *goods.aloneCount;
        limit.text = L("GangShopItemPanel_meiRiXianGou") + "：" + std::to_string(all);
        limit.reset = L("shop_lindianchongzhi");
    } else if (goods.aloneAllCount > 0) {
        all = goods.aloneAllCount;
        limit.text = L("GangShopItemPanel_zhongshengxiangou", all);
    } else if (goods.aloneWeekCount > 0) {
        all = goods.aloneWeekCount;
        limit.text = L("shop_meizhouxiangou", all);
        limit.reset = L("shop_zhouyishuaxing");
    } else return limit;
    // The record holds what is left. Without one, or with a negative number in it, the whole limit
    // is still open. With a limit of 5 and a record of 2, most is 2 and left reads "2/5".
    limit.most = record && record->aloneCount >= 0 ? record->aloneCount : all;
    limit.left = std::to_string(limit.most) + "/" + std::to_string(all);
    return limit;
}

// ---- the chosen ones

void ShopPage::choose(ShopConfig* goods) {
    _chosen = goods;
    // The frame around the chosen card is drawn in addGoods(), so the rows must be filled again
    // after _chosen has changed.
    _list->refresh();
    showChosen();
}

void ShopPage::showChosen() {
    if (_panel) _panel->remove();
    _panel = _root->add<Node>()->pos(PanelX, 0);
    // These labels belonged to the panel just removed. An empty _held makes showHeld() do nothing
    // if no goods are chosen, and an empty _cost makes onCount() ignore a call that comes before
    // the price label exists.
    _held = nullptr, _cost = nullptr;
    if (!_chosen) return;
    Limit limit = limitOf(*_chosen);
    const ItemConfig* item = the<BagManager>().getCfg(_chosen->itemId);
    _panel
        ->add<ItemCell>(
            _chosen->itemId,
            ItemCellParam{.count = _chosen->count, .bind = _chosen->bind, .vanishTime = _chosen->vanishTime})
        ->pos(Left, 178);
    _panel
        ->add<Label>(GameUtil::getStringByWidth(_chosen->name, 220, 20), 20,
                     GameUtil::getQualityRGB(GameUtil::getConfigQuality(_chosen->itemId), 2))
        ->anchor(0, .5f)
        ->pos(Left + 90, 236);
    _panel->add<Label>(limit.text, 18, COLOR_NEW_6)->anchor(0, .5f)->pos(Left + 90, 204);
    auto* words = _panel->add<ScrollView>(Size{316, 120})->anchor(.5f, .5f)->pos(0, 100);
    words->content()->add<RichText>(item ? item->desc : "", 18, COLOR_NEW_6)->wrap(310)->anchor(0, 1);
    _panel->add<Label>(limit.reset, 16, COLOR_Q_2)->anchor(0, .5f)->pos(Left, 22);
    _owned = _panel->add<Label>("", 18, COLOR_NEW_6)->anchor(0, .5f)->pos(Left, -8);

    auto addCaption = [this](std::string_view caption, float y) {
        _panel->add<Label>(L(caption), 20, COLOR_NEW_6)->anchor(0, .5f)->pos(Left, y);
    };
    addCaption("shop_shuliang", -50);
    // Sold-out goods still get a bar with 1, since std::clamp needs an upper bound of at least 1
    // here. A count of 10 set earlier shrinks to 4 if only 4 are left.
    int most = std::max(1, limit.most);
    int count = std::clamp(_counts.contains(_chosen->key) ? _counts[_chosen->key] : 1, 1, most);
    _panel
        ->add<SetNumbBar>(SetNumbOptions{.maxCount = most, .initCount = count, .keybord = true, .width = 110},
                          Callback<void(std::int64_t)>{this, &ShopPage::onCount})
        ->pos(32, -50);
    addCaption("shop_yongyou", -100);
    _panel->add<Sprite>(GameUtil::getPropIcon(_chosen->buyPriceType))->size(28, 28)->pos(Left + 80, -100);
    _held = _panel->add<Label>("", 20, COLOR_NEW_5)->anchor(0, .5f)->pos(Left + 100, -100);
    showHeld();
    _panel->add<Button>(UIUtil::HELP)->pos(Right - 16, -100)->onTap({this, [this] {
                                                                         GameUtil::clickItemDataHandler(
                                                                             new ItemData(BagManager::getCoinToItemId(
                                                                                 _chosen->buyPriceType)));
                                                                     }});
    addCaption("shop_huafei", -142);
    _cost = _panel->add<PriceLabel>()->anchor(0, .5f)->pos(Left + 66, -142);
    _panel->add<Button>(UIUtil::YELLOW_FLOWER, L(limit.most < 1 ? "shop_yishouqing" : "peakbattle_goumai"))
        ->size(170, 58)
        ->pos(0, -214)
        ->onTap({this, &ShopPage::onBuy});
    // Writes the clamped count back to _counts, where onBuy() looks for it, and fills in the cost,
    // which could not be shown while the bar was being made.
    onCount(count);
}

void ShopPage::onCount(std::int64_t count) {
    if (!_chosen || !_cost) return;
    _counts[_chosen->key] = int(count);
    _cost->money(_chosen->buyPriceType, _chosen->price() * count);
}

// Money comes all the time while the hero fights on: nothing that the player has his finger on is made anew for it.
void ShopPage::showHeld() {
    // _held is set only while goods are chosen, and _owned is made just before it, so this one
    // test covers _chosen and _owned too.
    if (!_held) return;
    _held->text(GameUtil::getNumShow(double(GameUtil::getGoldCountByType(_chosen->buyPriceType))));
    _owned->text(L("shop_yiyoushuliang") + std::to_string(the<BagManager>().getItemCount(_chosen->itemId)));
}

void ShopPage::onBuy() {
    if (!_chosen) return;
    // The limit is worked out again at the tap, so the newest record decides and not what the
    // panel was built with.
    if (limitOf(*_chosen).most < 1) return the<TipsWordManager>().showKey("shop_yishouqing");
    the<ShopManager>().buyNorMalShop(_chosen->key, _counts[_chosen->key]);
}

void ShopPage::onGCMallBuyRsp(const GCMallBuyRsp& bought) {
    // After a purchase the count of these goods starts at 1 again. It has to go before refresh(),
    // which would otherwise put the old count back into the bar.
    _counts.erase(bought.id);
    refresh();
}

void ShopPage::onPlayerData(const GCPlayerDataUpdata& update) {
    // Of the player's data only the VIP level changes the cards. Reacting to the rest would
    // rebuild the panel while he is using it.
    if (RoleManager::valueIn(update, RoleProp::vipLevel)) refresh();
}

void ShopPage::refresh() {
    _list->refresh();
    showChosen();
}

} // namespace zk
