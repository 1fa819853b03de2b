#pragma once
#include "loaddata/Role.h"
#include "module/UIModule.h"

namespace zk {

// What the levels of all that the player wears give together: now, and on the next tier.
class EquipAttrAddTipsModule : public UIModule {
protected:
    void doLoad(const Data& loadData) override;

private:
    float addTier(Node* content, int tier, float top); // its lower end

    EquipAATipsData _data;
};

} // namespace zk
