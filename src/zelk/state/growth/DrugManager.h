#pragma once
#include "core/Processable.h"
#include "protocol/Realm.h"
#include "tables/Elixirs.h"

namespace zk {

// The elixirs that the player has taken.
class DrugManager : public BaseManager {
public:
    void registerAll(bool isRegister) override { registerCmd(&DrugManager::onGCDrugUseRsp, isRegister); }
    void clear() override { _taken.clear(); }

    DrugConfig* getCfg(ItemId itemId) const;
    int getUseNum(ItemId itemId) const; // that he may take now, as far as the bag holds them

private:
    void onGCDrugUseRsp(const GCDrugUseRsp& taken) { _taken = taken.useMap; }

    std::map<ItemId, ElixirUse> _taken;
};

} // namespace zk
