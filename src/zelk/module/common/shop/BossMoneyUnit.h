#pragma once
#include "module/common/shop/GoodsUnit.h"

namespace zk {

// Goods for a score, exchanged one at a time.
class BossMoneyUnit : public GoodsUnit {
public:
    explicit BossMoneyUnit(const ShopConfig& goods, bool isDelayUpdate = false);

    void setMaxCount(int count) override;
    void setAloneCount(int count) override;
    void showDiscountGoods(int time) override;

protected:
    void build() override;
    virtual bool canBuy() const { return true; } // or tells why not

private:
    void onBuyClick();

    Ref<Node> _limit;
};

// Those of team copies ask for more than the score.
class TeamScoreUnit : public BossMoneyUnit {
public:
    using BossMoneyUnit::BossMoneyUnit;
    void showDiscountGoods(int) override {}

protected:
    bool canBuy() const override;
};

} // namespace zk
