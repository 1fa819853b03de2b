/*
 * Leaves all behaviour to StarCopyUI and just sets its label, tellsLeft and badgeY.
 */
#include "core/ClassRegistry.h"
#include "module/modules/CopyModule/ui/StarCopyUI.h"

namespace zk {
namespace {

struct PetCopyUI : StarCopyUI {
    PetCopyUI() : StarCopyUI({.label = "剩余波数: ", .tellsLeft = true, .badgeY = 83}) {}
};

} // namespace
ZK_CLASS(PetCopyUI)
} // namespace zk
