/*
 * Turns a calendar date or a day of the server's life into seconds, and tests whether now lies
 * between two such moments.
 */
#include "core/OpenTime.h"

#include "core/Date.h"
#include "core/SchedulerCaller.h"

namespace zk {

std::int64_t secondsOf(const OpenTime& time, std::int64_t serverOpened) {
    if (time.openDay <= 0)
        return time.year ? Date::at(time.year, time.month, time.day, time.hour, time.min, time.sec) : -1;
    Date first(serverOpened > 0 ? serverOpened : the<SchedulerCaller>().getServerTime());
    // Day 1 is the opening day itself: opened on the 5th, day 3 is the 7th.
    return Date::at(first.getYear(), first.getMonth(), first.getDay() + time.openDay - 1, time.hour, time.min,
                    time.sec);
}

bool isRunning(const ActivityConfig& activity, std::int64_t serverOpened) {
    std::int64_t now = the<SchedulerCaller>().getServerTime(), end = secondsOf(activity.closeTime, serverOpened);
    // The closing second itself is already outside.
    return secondsOf(activity.openTime, serverOpened) <= now && (end < 0 || now < end);
}

} // namespace zk
