#pragma once
#include <cstdint>
#include <string>

// Days of the practice server begin at midnight.
namespace zk {

std::int64_t practiceMidnight();                     // with which this day has begun
std::int64_t practiceMidnight(std::int64_t seconds); // or the day of that moment
// Whether that was another day, or none yet. It is this one from now on.
bool practiceNewDay(std::int64_t& day);
bool practiceNewDay(std::string& day);

} // namespace zk
