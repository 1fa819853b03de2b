/*
 * Collects the calls that source files register through static entries, sorted by place.
 */
#include "core/InGame.h"

#include <algorithm>

namespace zk {
namespace {

std::vector<InGameCall>& calls() {
    // Made on first use, as entries in other source files may be constructed before this file's
    // own statics.
    static std::vector<InGameCall> all;
    return all;
}

} // namespace

InGameEntry::InGameEntry(int place, void (*call)()) {
    // Going behind equal places keeps those in the order of their registration.
    auto next = std::ranges::upper_bound(calls(), place, {}, &InGameCall::place);
    calls().insert(next, {place, call});
}

const std::vector<InGameCall>& inGameCalls() { return calls(); }

} // namespace zk
