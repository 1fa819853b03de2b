#pragma once
#include "tables/Activity.h"

namespace zk {

// A moment of the tables in seconds, -1 for one that is not told. Days of the server's life count from the moment when
// it opened; where that isn't known, today is the first.
std::int64_t secondsOf(const OpenTime& time, std::int64_t serverOpened);

// Without an opening it has always run, without a closing it runs for good.
bool isRunning(const ActivityConfig& activity, std::int64_t serverOpened);

} // namespace zk
