/*
 * Turns seconds since 1970 into local calendar fields and back, and draws random numbers. Both
 * constructors go through set, which fills the fields by way of localTime, while format converts
 * the stored seconds anew. The random functions share one generator that is made on first use.
 */
#include "core/Date.h"

#include "base/Clock.h"
#include "base/Instance.h"
#include "base/Numbers.h"
#include "core/Seed.h"

#include <algorithm>
#include <ctime>
#include <random>

namespace zk {
namespace {

std::tm localTime(std::int64_t seconds) {
    constexpr std::int64_t EndOfYears = 253402300799; // of four digits
    // Negative moments become 1970 and later ones stop at the end of 9999, so the year fits four
    // digits. Only the fields are bounded so; toSeconds still returns the number that was given.
    std::time_t time = std::time_t(std::clamp<std::int64_t>(seconds, 0, EndOfYears));
    std::tm local{};
    localtime_r(&time, &local);
    return local;
}

} // namespace

Date::Date() {
    // The clock is read once, so that seconds and milliseconds tell the same moment.
    double now = the<Clock>().now();
    set(clampTo<std::int64_t>(now));
    _milliseconds = clampTo<std::int64_t>(now * 1000);
}

Date::Date(std::int64_t seconds) {
    set(seconds);
    _milliseconds = mulClamped(seconds, 1000);
}

void Date::set(std::int64_t seconds) {
    _seconds = seconds;
    std::tm local = localTime(seconds);
    _year = local.tm_year + 1900, _month = local.tm_mon + 1, _day = local.tm_mday;
    _hour = local.tm_hour, _minute = local.tm_min, _second = local.tm_sec, _weekday = local.tm_wday;
}

std::string Date::format(std::string_view pattern) const {
    std::tm local = localTime(_seconds);
    // strftime needs a terminated pattern, which a string_view doesn't promise, hence the copy. A
    // result that outgrows the buffer gives 0 and thus an empty text.
    std::string own(pattern), text(own.size() * 4 + 64, '\0');
    text.resize(own.empty() ? 0 : std::strftime(text.data(), text.size(), own.c_str(), &local));
    return text;
}

std::int64_t Date::at(int year, int month, int day, int hour, int minute, int second) {
    std::tm local{};
    local.tm_year = year - 1900, local.tm_mon = month - 1, local.tm_mday = day;
    // With -1 mktime finds out itself whether summer time holds. It also carries fields over:
    // month 13 of 2024 is January 2025.
    local.tm_hour = hour, local.tm_min = minute, local.tm_sec = second, local.tm_isdst = -1;
    return std::int64_t(std::mktime(&local));
}

static std::mt19937& randomSource() {
    static std::mt19937 source(std::random_device{}());
    return source;
}

int randomInt(int low, int high) {
    // The distribution requires low <= high, so randomInt(5, 3) gives 5.
    return std::uniform_int_distribution<int>(low, std::max(low, high))(randomSource());
}

void seedRandom(unsigned seed) { randomSource().seed(seed); }

} // namespace zk
