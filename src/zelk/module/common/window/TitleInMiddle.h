#pragma once
#include "module/common/window/Window.h"

namespace zk {

// For a FirstLevel window whose title has no money beside it.
constexpr WindowOptions TitleInMiddle{.titleX = -20};

} // namespace zk
