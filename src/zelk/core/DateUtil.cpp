/*
 * Writes lengths of time either with colons and fixed digits or with Chinese units. getTimeStr3
 * and getTimeStr4 do the work, and the other two pass on to them.
 */
#include "core/DateUtil.h"

#include "base/Format.h"
#include "base/Numbers.h"
#include "core/Date.h"

namespace zk::DateUtil {
namespace {

constexpr double Year = 31536000; // from there on it is a moment

} // namespace

std::string getTimeStr3(double seconds) {
    // Negative lengths show as zero. Hours don't wrap into days: 360000 gives "100:00:00".
    int whole = clampTo<int>(std::max(0., seconds));
    return format("%02d:%02d:%02d", whole / 3600, whole / 60 % 60, whole % 60);
}
std::string getTimeStr6(double seconds) { return getTimeStr3(seconds); }

std::optional<std::string> getTimeStr4(double seconds, bool brief) {
    if (seconds < 0) return std::nullopt;
    // So large a number is shown as a local time of day, and `brief` makes no difference to it.
    if (seconds >= Year) return Date(clampTo<std::int64_t>(seconds)).format("%H时%M分");
    int whole = clampTo<int>(seconds), hours = whole / 3600, minutes = whole / 60 % 60;
    if (brief) return format("%d时%d分", hours, minutes);
    std::string text;
    if (hours) text = format("%d时", hours);
    // Minutes stay once hours are shown, even at 0: 3605 gives "1时0分5秒", but 65 gives "1分5秒".
    if (hours || minutes) text += format("%d分", minutes);
    return text + format("%d秒", whole % 60);
}
std::optional<std::string> getTimeStr5(double seconds) { return getTimeStr4(seconds, true); }

} // namespace zk::DateUtil
