#pragma once
#include "engine/Node.h"

#include <optional>

namespace zk {

// The player's taels, gold and bound gold along the top of a screen. The first call for a root builds the bar; it keeps
// itself current.
Node* updateMoney(Node* root, std::optional<Point> at = {});

} // namespace zk
