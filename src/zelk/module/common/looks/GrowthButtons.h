#pragma once
#include "engine/Button.h"
#include "engine/CheckBox.h"

// What stands beside the figure of a growth system wherever it is shown.
namespace zk::NodeUtil {

Button* newHuanXing(Node* parent); // leads to its further looks
CheckBox* newHidetn(Node* parent); // while it is ticked nobody sees it

} // namespace zk::NodeUtil
