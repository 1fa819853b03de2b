#pragma once
#include "core/Processable.h"
#include "protocol/Fashion.h"
#include "state/growth/GrowthvaryEntry.h"
#include "tables/Growth.h"

namespace zk {

// Further looks for what a growth system gives.
class SkinManager : public BaseManager {
public:
    void registerAll(bool isRegister) override;
    void clear() override;

    GrowthvaryConfig* getVariantCfg(int skinId) const;
    int getSkinLevel(int type, int skinKey) const; // 1 for one that the player has, else 0
    int getWornSkin(int type) const;               // 0 none
    std::vector<int> getOwned() const;             // skins that have not run out
    SkinState checkSkinState(int skinId) const;
    bool canMake(int skinId) const;                                  // he lacks it for good, and holds what it takes
    static int redId(int growthType) { return 121100 + growthType; } // of the dot at a system's further looks
    bool checkSkinRedWidByRedType(bool isGet, int redType);          // a new one can be had

private:
    void onGCActivateVaryNotify(const GCActivateVaryNotify& gained) {
        _owned[gained.growthType][gained.varyId] = gained.endTime;
    }
    void onGCClearVaryNotify(const GCClearVaryNotify& lost);
    void onGCUseGrowthVaryRsp(const GCUseGrowthVaryRsp& worn);

    std::map<int, std::map<int, std::int64_t>> _owned; // when it ends, by type and skin
    std::map<int, int> _worn;
};

} // namespace zk
