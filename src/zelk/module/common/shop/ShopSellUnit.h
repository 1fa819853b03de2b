#pragma once
#include "module/common/shop/GoodsUnit.h"

namespace zk {

class Sprite9;

// Goods to choose: it has no button of its own, who lists it decides what a choice leads to.
class ShopSellUnit : public GoodsUnit {
public:
    explicit ShopSellUnit(const ShopConfig& goods, bool isDelayUpdate = false);

    void setMaxCount(int count) override;
    void setAloneCount(int count) override { setMaxCount(count); }
    void showDiscountGoods(int time) override;

    void setClickFunc(Callback<void(int key)> func) override { _onChosen = std::move(func); }
    void setShowSelect(bool isSelect) override { _isSelected = isSelect; }
    void showSelect(bool isSelect) override;

    void showDiscountNode(int tenths);                                    // 0 for none
    void showLimitNode(std::optional<int> count, std::optional<int> all); // as "3/5"

protected:
    void build() override;

private:
    void onClick();

    Callback<void(int)> _onChosen;
    Ref<Node> _frame, _selection, _discount, _limit;
    bool _isSelected = false;
};

} // namespace zk
