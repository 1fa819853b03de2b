/*
 * Supplies the shared reward screen with the battlefield's own title, sizes, timer name and reward
 * tiers.
 */
#include "core/Tables.h"
#include "module/modules/CopyModule/pvp/DuelRewardModule.h"
#include "tables/Battle.h"

namespace zk {
namespace {

constexpr int HiddenLevel = 30;

// What the battlefield's ranking brings.
class BattleShowModule : public DuelRewardModule {
public:
    BattleShowModule()
        : DuelRewardModule({.title = "word/gongchengzhan_zi_jianglizhanshi.png",
                            .window = {690, 510},
                            .row = {627, 96},
                            .rewards = {.step = 85, .mine = true, .mostWidth = 410},
                            .timer = "BattleShowModule.loadNext"}) {}

protected:
    // The tiers keep the order of the table. Rows whose level is HiddenLevel are skipped, and if
    // no others exist the list is empty.
    std::vector<Tier> tiers() const override {
        std::vector<Tier> all;
        for (auto& [key, tier] : require<BattleRewardShowConfig>())
            if (tier.level != HiddenLevel) all.push_back({tier.rewardTitle, tier.reward});
        return all;
    }
};

} // namespace
ZK_MODULE(BattleShowModule)
} // namespace zk
