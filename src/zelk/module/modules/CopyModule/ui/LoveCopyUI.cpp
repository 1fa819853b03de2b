/*
 * Gives the single copy panel its two lists: the rewards configured for LOVE_ID, or none without a
 * configuration, and the fixed Drop.
 */
#include "core/ClassRegistry.h"
#include "module/modules/CopyModule/ui/SingleCopyUI.h"

namespace zk {
namespace {

constexpr Reward Drop{537002012, 1, 0};

// The couple's copy.
class LoveCopyUI : public SingleCopyUI {
protected:
    Items items() const override {
        const CopyConfig* copy = the<CopyManager>().getCopyCfg(CopyDef::LOVE_ID);
        return {copy ? copy->rewardDescList : std::vector<Reward>(), {Drop}};
    }
};

} // namespace
ZK_CLASS(LoveCopyUI)
} // namespace zk
