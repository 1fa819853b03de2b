/*
 * Registers the gold battle panel constructed with false, adding no behaviour of its own.
 */
#include "core/ClassRegistry.h"
#include "module/modules/CopyModule/ui/GoldBattlePanel.h"

namespace zk {
namespace {

struct GoldBattleCopyUI : GoldBattlePanel {
    GoldBattleCopyUI() : GoldBattlePanel(false) {}
};

} // namespace
ZK_CLASS(GoldBattleCopyUI)
} // namespace zk
