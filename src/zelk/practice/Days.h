#pragma once
#include <cstdint>
#include <string>

// Days of the practice server begin at midnight. Where clocks are put forward and back some are longer than others.
namespace zk {

std::int64_t practiceMidnight();                                   // with which this day has begun
std::int64_t practiceMidnight(std::int64_t seconds, int days = 0); // or the day of that moment, or so many days later
int practiceDaysSince(std::int64_t seconds);                       // 0 today
// Whether that was another day, or none yet. It is this one from now on.
bool practiceNewDay(std::int64_t& day);
bool practiceNewDay(std::string& day);

} // namespace zk
