#pragma once
#include "base/Callback.h"
#include "base/Fields.h"
#include "base/Geometry.h"

#include <string>

namespace zk {

// A title that the climb pays, and how far it still is.
struct CopyClimbHelpData {
    Callback<void()> closeFunc{}; // once the card has gone
    std::string text{};           // rich text
    std::string desc{};           // the same, with links
    int title = 0;
    Point closePos{}; // where the card vanishes
    float opacity = 125;
    ZK_FIELDS()
};

} // namespace zk
