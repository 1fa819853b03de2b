#pragma once
#include "module/common/shop/GoodsUnit.h"

namespace zk {

// Goods of which there are only so many, always at a reduced price. They are bought through the popup.
class LimitBuySellUnit : public GoodsUnit {
public:
    explicit LimitBuySellUnit(const ShopConfig& goods, bool isDelayUpdate = false);

    void setMaxCount(int count) override;
    void setAloneCount(int count) override;
    void showDiscountGoods(int time) override;

protected:
    void build() override;

private:
    void showLeft();

    Label* _limit = nullptr;
    ItemCell* _cell = nullptr;
};

// Goods that are bought one at a time, some only by who has once stood high enough in the arena.
class HonorSellUnit : public GoodsUnit {
public:
    explicit HonorSellUnit(const ShopConfig& goods, bool isDelayUpdate = false);

    void setMaxCount(int count) override;
    void setAloneCount(int count) override;
    void showDiscountGoods(int time) override;

protected:
    void build() override;

private:
    bool hasGate() const; // a place in the arena is asked for
    bool isOpen() const;
    bool isNamedPrice() const;
    void onBuyClick();

    Label* _stock = nullptr;
};

} // namespace zk
