#pragma once
#include "core/Processable.h"
#include "module/common/shop/GoodsUnit.h"
#include "protocol/Shop.h"

#include <map>
#include <vector>

namespace zk {

// Who lists goods lays their cells out.
class ShopGoodsPage {
public:
    virtual ~ShopGoodsPage() = default;
    virtual void addSells(const std::vector<Ref<GoodsUnit>>& units, bool isAppend) = 0;
    virtual void updataStyle([[maybe_unused]] int priceType) {} // the currency of the tab
    virtual void showSelectMall([[maybe_unused]] int key) {}    // goods were chosen
};

// Makes the cells of a shop's goods, a few whenever the list has come to its end, draws them one after another, and
// keeps them as the server tells. A tab is a type of shop.
class ShopProcessor : public Processable {
public:
    using Maker = Ref<GoodsUnit> (*)(int tab, const ShopConfig& goods);
    // Without a maker the cells are there to be chosen.
    explicit ShopProcessor(ShopGoodsPage& page, Maker maker = nullptr) : _page(page), _maker(maker) {}

    void load(const Data& loadData = {}) override;
    void setLoadNum(int count = 10) { _loadNum = count; }
    void onTagChange(int tab);
    void onScrollEnd(int tab) { _page.addSells(makeSells(tab), true); }

protected:
    void registerAll(bool isRegister) override;
    void onUnload() override;

private:
    std::vector<Ref<GoodsUnit>> makeSells(int tab);
    void drawLater(int key);
    void setSellUnit(int key);
    void select(int key);
    void onSetGoodsData(const GCMallDataRsp& all);
    void onUpdataSellUnit(const GCMallBuyRsp& bought);

    ShopGoodsPage& _page;
    Maker _maker;
    int _loadNum = 12, _selected = 0;
    std::map<int, int> _shown; // goods of each tab that have a cell
    std::map<int, Ref<GoodsUnit>> _units;
    std::map<int, double> _discountEnds;
};

} // namespace zk
