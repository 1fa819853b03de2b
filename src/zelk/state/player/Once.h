#pragma once
#include <string_view>

namespace zk {

// For what comes by itself: true when this device shows it to the player for the first time, ever or today.
bool isFirstTime(std::string_view what);
bool isFirstTimeToday(std::string_view what);
bool hasSeen(std::string_view what); // only asks for the first one's answer

} // namespace zk
