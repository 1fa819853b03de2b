/*
 * Gives the base panel the title and reward items of the fly boss row for the current copy, or
 * both empty without a row.
 */
#include "core/ClassRegistry.h"
#include "module/modules/CopyModule/ui/VipCopyUI.h"

namespace zk {
namespace {

class FlyBossCopyUI : public VipCopyUI {
    std::pair<std::string, std::vector<Reward>> titleAndRewards() const override {
        const auto* row = rowOfCopy(the<CopyManager>().getFlyBossConfig());
        return row ? std::pair{row->title, row->rewardItems} : std::pair<std::string, std::vector<Reward>>();
    }
};

} // namespace
ZK_CLASS(FlyBossCopyUI)
} // namespace zk
