#pragma once
#include "module/common/TabScreen.h"

namespace zk {

// The main shop, with a tab for each currency. Shops without a tab of their own show under the gold tab.
class ShopModule : public TabScreen {
public:
    ShopModule();

protected:
    int askedPage(const Data& loadData) const override;
    Data dataFor(const Page& page, const Data& asked) override;
    void doLoad(const Data& loadData) override;
};

} // namespace zk
