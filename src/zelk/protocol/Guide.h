#pragma once
#include "protocol/Task.h"

#include <vector>

namespace zk {

// The player is shown the game, and how far he has come in each guide that he has begun: the last step that is done.
// Whoever isn't told this knows the game already.
struct GCGuideListNotify {
    std::vector<GuideStep> guides{};
    ZK_FIELDS(guides)
};

} // namespace zk
