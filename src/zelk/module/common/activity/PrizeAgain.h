#pragma once
#include <string_view>

namespace zk {

// A prize that can be had once more by who recharges on the same day: tells so, and leads there. Not once the activity
// has ended.
void offerPrizeAgain(int activityId, std::string_view alertType);

} // namespace zk
