/*
 * Gives StarCopyUI a label of its own and inherits all the rest.
 */
#include "core/ClassRegistry.h"
#include "module/modules/CopyModule/ui/StarCopyUI.h"

namespace zk {
namespace {

struct MoneyCopyUI : StarCopyUI {
    MoneyCopyUI() : StarCopyUI({.label = "当前波数: "}) {}
};

} // namespace
ZK_CLASS(MoneyCopyUI)
} // namespace zk
