#pragma once
#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace zk {

// A ready-made action of the console's panel.
struct CheatPreset {
    std::string label; // rich text
    std::function<void()> action;
    std::string_view screen = {}; // that it opens
    bool isMessage = false;       // that a server might send
};

std::vector<CheatPreset> cheatlist(); // in its order

} // namespace zk
