#pragma once
#include "loaddata/Role.h"
#include "module/UIModule.h"

namespace zk {

// Sells time for a guardian, or a better one in its place.
class ShouhuTipsModule : public UIModule {
public:
    bool checkCanOpen(const Data& loadData) override { return loadData.as<ShouhuTipsData>().equipId != 0; }

protected:
    void doLoad(const Data& loadData) override;

private:
    void addOffer(ItemId guardian, int goods, bool renews, bool isSpecial, float x);
    void buy(int goods);
};

} // namespace zk
