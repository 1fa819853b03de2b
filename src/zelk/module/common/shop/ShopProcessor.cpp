/*
 * Turns the goods of a shop tab into cells batch by batch, hands them to the page and builds them
 * through a delayed queue. Cells stay in _units by goods key, while _shown remembers how far each
 * tab has got. Queued draws and server messages both end in setSellUnit, which passes over cells
 * not built yet. Closing drops the queue, and the next load queues the unbuilt cells again.
 */
#include "module/common/shop/ShopProcessor.h"

#include "base/Clock.h"
#include "module/UIManager.h"
#include "module/common/shop/ShopSellUnit.h"
#include "state/shop/ShopManager.h"

#include <algorithm>

namespace zk {
namespace {

constexpr std::string_view DrawQueue = "ShopProcessor.delayUpdate";
constexpr double DrawEvery = .02;
constexpr int FirstTreasure = 80000, LastTreasure = 89999; // goods of the treasure hunt

std::vector<ShopConfig> goodsOf(int tab) {
    auto& shops = the<ShopManager>();
    if (tab == ShopManager::LIMIT_SHOP) return shops.getLimitBuyCfg(shops.getLimitKey());
    if (tab == ShopManager::OWN_LIMIT_SHOP) return shops.getLimitBuyCfg(shops.getOwnerLimitKey());
    std::vector<ShopConfig> goods;
    for (const ShopConfig* row : shops.getGoodsByTypeAndConditions(tab)) goods.push_back(*row);
    return goods;
}

} // namespace

void ShopProcessor::registerAll(bool isRegister) {
    registerCmd(&ShopProcessor::onSetGoodsData, isRegister);
    registerCmd(&ShopProcessor::onUpdataSellUnit, isRegister);
}

// What was still to be drawn when it was closed comes now.
void ShopProcessor::load(const Data& loadData) {
    Processable::load(loadData);
    for (const auto& [key, unit] : _units)
        if (!unit->isInit()) drawLater(key);
}

// The queued draws hold a bare this, so they go when it closes.
void ShopProcessor::onUnload() { the<UIManager>().clearDelayCallFunc(this, DrawQueue); }

// ---- the cells

void ShopProcessor::onTagChange(int tab) {
    if (!_shown.contains(tab)) _page.addSells(makeSells(tab), false);
    if (tab != ShopManager::OWN_LIMIT_SHOP && tab != ShopManager::LIMIT_SHOP && tab != ShopManager::BOSS_SHOP)
        _page.updataStyle(the<ShopManager>().getPriceType(tab));
}

// _shown counts the rows gone through, not the cells made: a row for which the maker returns null
// is passed over for good. With 30 goods, _loadNum 12 and no nulls, three calls give 12, 12 and 6
// cells, a fourth none.
std::vector<Ref<GoodsUnit>> ShopProcessor::makeSells(int tab) {
    std::vector<ShopConfig> goods = goodsOf(tab);
    std::vector<Ref<GoodsUnit>> made;
    int& shown = _shown[tab];
    while (int(made.size()) < _loadNum && shown < int(goods.size())) {
        const ShopConfig& row = goods[std::size_t(shown++)];
        Ref<GoodsUnit> unit = _maker ? _maker(tab, row) : Ref<GoodsUnit>(new ShopSellUnit(row, true));
        if (!unit) continue;
        unit->setClickFunc({this, &ShopProcessor::select});
        _units[row.key] = unit;
        made.push_back(unit);
        drawLater(row.key);
        if (made.size() > 1) continue;
        unit->setShowSelect(true);
        select(row.key);
    }
    return made;
}

// The cell is looked up by key when its turn comes, and init() goes first because setSellUnit
// ignores an unbuilt cell.
void ShopProcessor::drawLater(int key) {
    auto draw = [this, key] {
        if (auto unit = _units.find(key); unit != _units.end()) unit->second->init();
        setSellUnit(key);
    };
    the<UIManager>().pushDelayCallFunc(this, DrawQueue, draw, DrawEvery);
}

void ShopProcessor::select(int key) {
    if (auto before = _units.find(_selected); before != _units.end() && _selected != key)
        before->second->showSelect(false);
    _selected = key;
    _page.showSelectMall(key);
}

// ---- what the server tells

void ShopProcessor::setSellUnit(int key) {
    auto unit = _units.find(key);
    const MallRecord* left = the<ShopManager>().getMallDataMap(key);
    if (unit == _units.end() || !unit->second->isInit() || !left) return;
    // A negative aloneCount leaves it to maxCount. Otherwise aloneAllCount caps it unless it is
    // -1: 5 with 3 gives 3, 5 with -1 gives 5.
    if (left->aloneCount < 0) unit->second->setMaxCount(left->maxCount);
    else
        unit->second->setAloneCount(left->aloneAllCount == -1 ? left->aloneCount
                                                              : std::min(left->aloneCount, left->aloneAllCount));
    unit->second->showDiscountGoods(std::max(0, int(_discountEnds[key] - the<Clock>().running())));
}

// Ends are kept, not times left, so that a late draw is still right: 60 received at 100 is stored
// as 160, and a cell drawn at 130 gets 30.
void ShopProcessor::onSetGoodsData(const GCMallDataRsp& all) {
    _discountEnds.clear();
    for (const auto& [key, left] : all.mallDataMap) _discountEnds[key] = the<Clock>().running() + left.time;
    for (const auto& [key, unit] : _units) setSellUnit(key);
}

// Goods whose numbers begin with 14 are sold elsewhere.
void ShopProcessor::onUpdataSellUnit(const GCMallBuyRsp& bought) {
    if (std::to_string(bought.id).starts_with("14")) return;
    _discountEnds[bought.id] = the<Clock>().running() + bought.mallData.time;
    setSellUnit(bought.id);
    // Buying goods of this range refreshes the price on all built cells, not just on the one
    // bought.
    if (bought.id < FirstTreasure || bought.id > LastTreasure) return;
    for (const auto& [key, unit] : _units)
        if (unit->isInit()) unit->showIntegralPrice();
}

} // namespace zk
