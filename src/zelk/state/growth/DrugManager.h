#pragma once
#include "core/Processable.h"
#include "protocol/Realm.h"
#include "tables/Elixirs.h"

#include <optional>

namespace zk {

// The elixirs that the player has taken.
class DrugManager : public BaseManager {
public:
    struct CanUse {
        int canUseNum = 0;        // that he may take now, as far as the bag holds them
        bool isCanUseMax = false; // he has taken all that he ever may
        bool isToDayCan = true;   // he may take more of these today
        bool isDayCan = true;     // and more of any
        int useNum = 0, useMaxNum = 0, bagNum = 0;
    };

    void registerAll(bool isRegister) override { registerCmd(&DrugManager::onGCDrugUseRsp, isRegister); }
    void clear() override { _taken.clear(); }

    DrugConfig* getCfg(ItemId itemId) const;
    std::vector<ItemId> getTypeList(int stage) const;
    std::optional<CanUse> getCanUseData(ItemId itemId) const; // nothing for what is no elixir
    int getUseNum(ItemId itemId) const;                       // its canUseNum
    bool getRedState() const;                                 // he can take one

private:
    void onGCDrugUseRsp(const GCDrugUseRsp& taken) { _taken = taken.useMap; }

    std::map<ItemId, ElixirUse> _taken;
};

} // namespace zk
