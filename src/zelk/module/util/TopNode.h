#pragma once
#include "engine/Node.h"

namespace zk {

// What a touch there comes to first, without the part of the screen that is passed over. Lists let it through.
const Node* topNodeAt(Point screen, const Node* passed = nullptr);

bool isPartOf(const Node* node, const Node* whole);

// Something else has opened over the middle of the control. What goes on by itself at its tap ends there.
bool isCovered(const Node* control);

} // namespace zk
