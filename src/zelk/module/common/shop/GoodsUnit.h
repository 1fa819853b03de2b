#pragma once
#include "loaddata/Shop.h"
#include "module/common/item/ItemCell.h"
#include "tables/Shop.h"

namespace zk {

class Countdown;
class Label;

// One cell of a list of goods. Lists make many at once and draw them one by one: until init() it is only its size.
class GoodsUnit : public NodeOf<GoodsUnit> {
public:
    void init();
    bool isInit() const { return _isInit; }

    // What the server tells of them, once they are drawn. Below 0 says nothing.
    virtual void setMaxCount(int count) = 0;      // left of the stock
    virtual void setAloneCount(int count) = 0;    // left for the player
    virtual void showDiscountGoods(int time) = 0; // seconds that the reduced price still holds, 0 for none
    virtual void showIntegralPrice() { showPrice(PriceLook::Integral); }

    // Cells without a button of their own are chosen by a tap.
    virtual void setClickFunc(Callback<void(int key)>) {}
    virtual void setShowSelect(bool) {} // before it is drawn
    virtual void showSelect(bool) {}

protected:
    GoodsUnit(const ShopConfig& goods, Size size);
    virtual void build() = 0;
    void entered() override;
    void exiting() override;

    enum class PriceLook {
        Normal,
        Discount, // the full price struck out, the reduced one beside it
        Integral, // with the currency's name
    };
    struct PriceStyle {
        Point at{};
        Color color{}, struck{};
        std::string_view before{}; // a text in place of the currency's icon
        float fontSize = 20;
    };
    void showPrice(PriceLook look); // in red while he has too little
    bool isIntegral() const;        // priced in the score of the treasure hunt

    ItemCell* addItem(Point at, float scale = 1);
    Label* addName(Point at, float width, float anchorX = 0);
    Button* addBuyButton(std::string_view text, Point at, Size size, Callback<void()> onTap);
    void setVipLevelTips(int vipLevel, Point at, std::string_view picture = "image/shangcheng_vipdi.png");
    void showVipLevel(Point at, std::string_view picture = "image/shangcheng_vipdi.png"); // that he still lacks
    void showDiscountMark(bool to);
    // A badge with the price in tenths of the full one, as "八折".
    void showTenths(Point at, std::string_view picture);
    // With nothing left it says so, and sells nothing.
    void showSalesEnd(int count);
    int canBuyCount() const { return _canBuyCount.value_or(99); }
    void discountLasts(int time, Callback<void()> done); // and no longer with 0
    void askHowMany();                                   // with the popup that then buys

    ShopConfig _goods;
    PriceStyle _price{};
    Point _soldOut{}, _discountMark{}; // places of the marks
    Countdown* _left = nullptr;        // of the discount; a cell may make one that shows

private:
    void showWhetherEnough();

    Ref<Label> _cost;
    Ref<Node> _pricePlate, _soldOutMark, _vip, _discountWord, _tenths;
    Button* _buy = nullptr;
    std::optional<int> _canBuyCount;
    bool _isInit = false;
};

// The cell for goods of a kind of shop, not drawn yet; nothing for a kind that isn't sold in cells.
Ref<GoodsUnit> makeGoodsUnit(int shopType, const ShopConfig& goods);

} // namespace zk
