/*
 * Finds midnights through the calendar rather than by adding 86400 seconds, and compares them to
 * count days or notice a new one.
 */
#include "practice/Days.h"

#include "core/Date.h"

#include <cmath>
#include <utility>

namespace zk {

std::int64_t practiceMidnight() { return practiceMidnight(Date::now().toSeconds()); }
std::int64_t practiceMidnight(std::int64_t seconds, int days) {
    Date date(seconds);
    return Date::at(date.getYear(), date.getMonth(), date.getDay() + days);
}
int practiceDaysSince(std::int64_t seconds) {
    constexpr double Day = 86400;
    // Rounded, since a day may last 23 or 25 hours: 0.96 and 1.04 both give 1.
    return int(std::lround(double(practiceMidnight() - practiceMidnight(seconds)) / Day));
}

bool practiceNewDay(std::int64_t& day) {
    std::int64_t today = practiceMidnight();
    return std::exchange(day, today) != today;
}
bool practiceNewDay(std::string& day) {
    std::string today = Date::now().format("%Y%m%d");
    return std::exchange(day, today) != today;
}

} // namespace zk
