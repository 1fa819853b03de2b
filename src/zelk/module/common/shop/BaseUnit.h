#pragma once
#include "module/common/shop/GoodsUnit.h"

namespace zk {

// Goods for any currency, with their stock or what is left for the player, bought through the popup.
class BaseUnit : public GoodsUnit {
public:
    explicit BaseUnit(const ShopConfig& goods, bool isDelayUpdate = false);

    void setMaxCount(int count) override;
    void setAloneCount(int count) override;
    void showDiscountGoods(int) override { showPrice(PriceLook::Normal); }

protected:
    void build() override;

private:
    void showStock(std::string_view title, int count);

    Ref<Node> _stock;
};

} // namespace zk
