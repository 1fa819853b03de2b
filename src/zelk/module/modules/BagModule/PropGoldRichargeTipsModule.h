#pragma once
#include "module/UIModule.h"
#include "state/item/ItemData.h"

namespace zk {

// Vouchers recharge one of some fixed amounts in place of money.
class PropGoldRichargeTipsModule : public UIModule {
protected:
    void doLoad(const Data& loadData) override;

private:
    void addAmount(Node* row, int amount, int held);

    Ref<ItemData> _vouchers;
};

} // namespace zk
