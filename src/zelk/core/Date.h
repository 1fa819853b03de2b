#pragma once
#include <cstdint>
#include <string>
#include <string_view>

namespace zk {

// A moment of the client's clock as calendar fields, in the device's time zone.
class Date {
public:
    Date(); // now
    explicit Date(std::int64_t seconds);
    static Date now() { return Date(); }

    int getYear() const { return _year; }
    int getMonth() const { return _month; }
    int getDay() const { return _day; }
    int getHour() const { return _hour; }
    int getMinute() const { return _minute; }
    int getSeconds() const { return _second; }
    int getDayOfWeek() const { return _weekday; }   // 0 for Sunday to 6
    int getWeekday() const { return _weekday + 1; } // 1 for Sunday to 7
    std::int64_t toSeconds() const { return _seconds; }
    std::int64_t toMillSecond() const { return _milliseconds; }
    std::string format(std::string_view pattern) const; // as strftime; other text stays

    static std::int64_t at(int year, int month, int day, int hour = 0, int minute = 0, int second = 0);

private:
    void set(std::int64_t seconds);
    std::int64_t _seconds = 0, _milliseconds = 0;
    int _year = 0, _month = 0, _day = 0, _hour = 0, _minute = 0, _second = 0, _weekday = 0;
};

int randomInt(int low, int high); // even chances, both ends included

} // namespace zk
