/*
 * Turns clock readings, durations, moments and numbers into the values and Chinese texts that
 * screens show, and cuts or pads texts to a width. Nothing is kept between calls: countdowns to an
 * end time read the shared clock afresh, so a screen has to ask again to move on. Countdown texts
 * meet in steadyTime, abbreviated amounts in shortNumber, and written-out numerals in numeral,
 * which calls itself for the parts above and below 万 and 亿.
 */
#include "module/util/GameUtil.h"

#include "base/Clock.h"
#include "base/Format.h"
#include "base/Numbers.h"
#include "base/Utf8.h"
#include "core/Date.h"
#include "engine/text/TextLayout.h"
#include "state/activity/OpenActivityManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace zk::GameUtil {
namespace {

constexpr double Year = 31536000; // smaller numbers are durations

std::string two(std::int64_t number) { return format("%02d", number); }

} // namespace

// ---- clock and times

std::int64_t getTimer() { return the<Clock>().milliseconds(); }
double getTimerS() { return the<Clock>().now(); }

// The current time loses its fraction before it is subtracted, so the last second still counts as
// 1 until the clock reaches the end. With 93784 seconds left the result is 1 day, 2 h, 3 m, 4 s.
CountTime getCountTimeData(std::int64_t endTime) {
    std::int64_t left = std::max<std::int64_t>(0, endTime - std::int64_t(getTimerS()));
    return {int(left / 86400), int(left / 3600 % 24), int(left / 60 % 60), int(left % 60)};
}

// Days show only from 86400 seconds on, while hours, minutes and seconds stay even at zero, so
// that the text keeps its form as it counts down.
static std::string steadyTime(std::int64_t left) {
    std::string day = left >= 86400 ? std::to_string(left / 86400) + "天" : "";
    return day + two(left / 3600 % 24) + "时" + two(left / 60 % 60) + "分" + two(left % 60) + "秒";
}

std::optional<std::string> getCountTimeStr(std::int64_t endTime) {
    std::int64_t left = endTime - std::int64_t(getTimerS());
    if (left <= 0) return std::nullopt;
    return steadyTime(left);
}

// Takes the seconds left, not an end time. Zero still gives a text here, whereas getCountTimeStr
// gives nothing at zero.
std::optional<std::string> getCountTimeStr2(double seconds, bool steady) {
    if (seconds < 0) return std::nullopt;
    std::int64_t left = clampTo<std::int64_t>(seconds);
    if (steady) return steadyTime(left);
    std::string text;
    // Units that come to zero are left out, in the middle too: 3605 gives "1小时5秒". A length below
    // one second leaves the text empty and falls back to "0秒".
    for (auto [length, unit] :
         {std::pair<std::int64_t, const char*>{86400, "天"}, {3600, "小时"}, {60, "分"}, {1, "秒"}}) {
        if (left >= length) text += std::to_string(left / length) + unit;
        left %= length;
    }
    return text.empty() ? "0秒" : text;
}

// Hours are not carried into days: 90000 seconds give "25:00:00". Negative input counts as 0.
std::string getTimerString(double seconds) {
    std::int64_t left = std::max<std::int64_t>(0, clampTo<std::int64_t>(seconds));
    return two(left / 3600) + ":" + two(left / 60 % 60) + ":" + two(left % 60);
}

std::string timeFormat(std::string_view format, double seconds) {
    std::string text;
    bool isDuration = seconds < Year;
    std::int64_t whole = std::max<std::int64_t>(0, clampTo<std::int64_t>(seconds));
    Date moment(whole);
    // Without %H in the format the minutes of a duration have to hold the hours as well: 3725
    // gives "62:05" for "%M:%S", but "01:02:05" for "%H:%M:%S".
    bool hasHours = format.find("%H") != std::string_view::npos;
    for (std::size_t at = 0; at < format.size(); ++at) {
        char sign = format[at] == '%' && at + 1 < format.size() ? format[at + 1] : 0;
        switch (sign) {
        case 'Y': text += std::to_string(moment.getYear()); break;
        case 'm': text += two(moment.getMonth()); break;
        case 'd': text += two(isDuration ? whole / 86400 : moment.getDay()); break;
        case 'H': text += two(isDuration ? whole / 3600 : moment.getHour()); break;
        case 'M': text += two(!isDuration ? moment.getMinute() : hasHours ? whole / 60 % 60 : whole / 60); break;
        case 'S': text += two(isDuration ? whole % 60 : moment.getSeconds()); break;
        // An unknown sign or a lone "%" is copied as it stands. The continue skips the extra step
        // below, so the character after the "%" is looked at on its own next.
        default: text += format[at]; continue;
        }
        ++at;
    }
    return text;
}

// Built from the calendar fields instead of a remainder by 86400, which would give midnight of UTC
// and not of the local day.
std::int64_t getZeroTime(std::int64_t seconds) {
    Date date(seconds);
    return Date::at(date.getYear(), date.getMonth(), date.getDay());
}

std::int64_t openTime2Time(const OpenTime& time) { return OpenActivityManager::secondsOf(time); }

std::optional<Date> getNextOpenTime(const std::vector<int>& days, int hour, int minute) {
    Date now;
    // Eight days are tried, today included: if today is the only weekday listed and its hour has
    // passed, the answer lies exactly 7 days ahead. The day number may run past the end of the
    // month, which Date::at has to carry over.
    for (int ahead = 0; ahead <= 7 && !days.empty(); ++ahead) {
        Date moment(Date::at(now.getYear(), now.getMonth(), now.getDay() + ahead, hour, minute));
        // Date counts Sunday as 0, the list as 7.
        int weekday = moment.getDayOfWeek() ? moment.getDayOfWeek() : 7;
        // A moment equal to the present second counts as passed.
        if (moment.toSeconds() > now.toSeconds() && std::find(days.begin(), days.end(), weekday) != days.end())
            return moment;
    }
    return std::nullopt;
}

int getOpenServerDay() { return the<RoleManager>().getOpenServerDay(); }

// ---- numbers and texts

static std::string shortNumber(double number, const char* tenThousand, const char* hundredMillion) {
    double size = std::abs(number);
    if (size < 10000) return std::to_string(std::int64_t(number));
    bool large = size >= 1e8;
    // The tiny push away from zero in the next step makes up for products that land just below a
    // whole tenth. 99999 becomes 9.9999, then 99 tenths, and shows as "9.9万".
    double part = number / (large ? 1e8 : 1e4);
    // Never rounded up: nobody should believe that he has more than he has.
    std::int64_t tenths = std::int64_t(std::trunc(part * 10 + (part < 0 ? -1e-6 : 1e-6)));
    std::string text = std::to_string(tenths / 10);
    // The decimal shows only below ten units and when it isn't 0: 20000 gives "2万", 123456 gives
    // "12万". The sign already stands in the whole part, which is never 0 here, so the tenth is
    // written without it.
    if (tenths % 10 != 0 && std::abs(part) < 10) text += "." + std::to_string(std::abs(tenths % 10));
    return text + (large ? hundredMillion : tenThousand);
}

std::string getNumShow(double number) { return shortNumber(number, "万", "亿"); }
std::string getQMoneyNumShow(double number, bool digits) {
    return digits ? shortNumber(number, "w", "y") : getNumShow(number);
}

// Inside a longer numeral ten is told with its "one": 12 alone is 十二, 10012 is 一万零一十二.
static std::string numeral(int number, bool isInside) {
    constexpr const char* Digits[] = {"零", "一", "二", "三", "四", "五", "六", "七", "八", "九"};
    constexpr const char* Units[] = {"", "十", "百", "千"};
    // The larger unit has to come first, as its head may itself hold 万. The head keeps isInside,
    // so 120000 starts with 十二; the rest is always inside.
    for (auto [size, unit] : {std::pair{100000000, "亿"}, {10000, "万"}}) {
        if (number < size) continue;
        int rest = number % size;
        std::string text = numeral(number / size, isInside) + unit;
        if (rest == 0) return text;
        // A rest without its leading digit needs a zero: 10500 gives 一万零五百, 15000 gives 一万五千.
        return text + (rest < size / 10 ? Digits[0] : "") + numeral(rest, true);
    }
    if (number < 10) return Digits[number];
    std::string text;
    bool gap = false;
    for (int unit = 3, part = 1000; unit >= 0; --unit, part /= 10) {
        int digit = number / part % 10;
        if (digit == 0) {
            // Zeros are only remembered and then written once before the next digit. Leading ones
            // leave the text empty and don't count, and trailing ones are never written: 105 gives
            // 一百零五, 100 gives 一百.
            gap = !text.empty();
            continue;
        }
        if (std::exchange(gap, false)) text += Digits[0];
        if (isInside || unit != 1 || digit != 1 || !text.empty()) text += Digits[digit];
        text += Units[unit];
    }
    return text;
}

std::string numToChineseNum(int number) {
    // The smallest int has no positive counterpart, so it is raised by one before the sign is
    // turned.
    return number < 0 ? "负" + numeral(-std::max(number, -std::numeric_limits<int>::max()), false)
                      : numeral(number, false);
}

std::string stringToLenString(std::string_view text, double length) {
    std::string made;
    double used = 0;
    for (std::size_t at = 0; at < text.size();) {
        std::size_t size = utf8::length(text, at);
        // Widths are counted in full-width characters; one of a single byte takes a third.
        double width = size == 1 ? 1. / 3 : 1;
        // The margin absorbs the rounding of summed thirds, so that three letters still fit a
        // length of 1.
        if (used + width > length + 1e-9) break;
        made += text.substr(at, size);
        used += width;
        at += size;
    }
    // A wide space is added only while more than half of one is lacking, so the result may miss
    // the length by up to half a character either way. Two letters at length 3 get two spaces and
    // end at 2.67.
    for (; used + .5 < length; ++used) made += "　";
    return made;
}

// The lower four decimal digits are the level, the rest the transLevel: 20060 gives 60 and 2.
Levels getLvAndTransLv(int level) { return {level % 10000, level / 10000}; }

std::string getLevelStrByOne(int level) { return RoleManager::levelText(level); }

float getStringWidth(std::string_view text, float size) { return textWidth(text, size); }
std::string getStringByWidth(std::string_view text, float width, float size) { return textByWidth(text, width, size); }

} // namespace zk::GameUtil
