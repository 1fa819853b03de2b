/*
 * Turns the award tiers that CopyManager gives for these duels into rows, in its order. With no
 * timer name the base adds them at once.
 */
#include "module/modules/CopyModule/pvp/DuelRewardModule.h"
#include "state/copy/CopyManager.h"
#include "tables/Battle.h"

namespace zk {

class PVPAcrossRewardShowModule : public DuelRewardModule {
public:
    // Naming rewards replaces the base's whole default for it, so scale, mine and mostWidth are
    // repeated here; left out, they would fall back to the defaults of RewardRowOptions.
    PVPAcrossRewardShowModule()
        : DuelRewardModule({.rewards = {.scale = .8f, .mine = true, .glows = false, .mostWidth = 400}}) {}

protected:
    std::vector<Tier> tiers() const override {
        std::vector<Tier> all;
        for (const auto* tier : the<CopyManager>().getPvp2v4AwardCfg()) all.push_back({tier->rewardTitle, tier->award});
        return all;
    }
};
ZK_MODULE(PVPAcrossRewardShowModule)

} // namespace zk
