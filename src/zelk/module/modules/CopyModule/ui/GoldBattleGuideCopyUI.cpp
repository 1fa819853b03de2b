/*
 * Registers the same gold battle panel constructed with true, adding nothing else to it.
 */
#include "core/ClassRegistry.h"
#include "module/modules/CopyModule/ui/GoldBattlePanel.h"

namespace zk {
namespace {

struct GoldBattleGuideCopyUI : GoldBattlePanel {
    GoldBattleGuideCopyUI() : GoldBattlePanel(true) {}
};

} // namespace
ZK_CLASS(GoldBattleGuideCopyUI)
} // namespace zk
