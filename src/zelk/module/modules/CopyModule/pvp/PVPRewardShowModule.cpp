/*
 * Turns the rows of a reward table into tiers, in the order the table gives them. The timer name
 * makes the base bring them in one by one.
 */
#include "core/Tables.h"
#include "module/modules/CopyModule/pvp/DuelRewardModule.h"
#include "tables/Battle.h"

namespace zk {

class PVPRewardShowModule : public DuelRewardModule {
public:
    PVPRewardShowModule() : DuelRewardModule({.timer = "PVPRewardShowModule.loadNext"}) {}

protected:
    std::vector<Tier> tiers() const override {
        std::vector<Tier> all;
        for (auto& [key, tier] : require<PvpRewardShowConfig>()) all.push_back({tier.rewardTitle, tier.reward});
        return all;
    }
};
ZK_MODULE(PVPRewardShowModule)

} // namespace zk
