#pragma once
#include <string_view>

namespace zk::EventName {

// No payload: midnight has passed where the server stands, or where the player is. What is counted by days is to be
// asked for again.
inline constexpr std::string_view NEW_DAY = "new_day";

} // namespace zk::EventName
