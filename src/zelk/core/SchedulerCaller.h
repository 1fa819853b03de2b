#pragma once
#include "base/Callback.h"
#include "base/Clock.h"
#include "base/Instance.h"

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace zk {

// Timers under text keys, one a key, and the server's clock. Timers belong to no node and outlive screens, so their
// owner removes them; they go quiet with him all the same.
class SchedulerCaller : public Object {
public:
    // First called one interval later, then every interval, `count` times (0: until removed), each time with the time
    // passed since the last call. Interval 0 is every frame. A running timer of that key is replaced.
    void addCaller(std::string_view key, Callback<void(double passed)> function, int count, double interval);
    void removeCaller(std::string_view key); // harmless when none runs
    bool hasCaller(std::string_view key) const;

    void setServerTime(std::int64_t seconds) { the<Clock>().set(double(seconds)); }
    std::int64_t getServerTime() const { return std::int64_t(the<Clock>().now()); }

    void update(double passed); // once a frame
    double untilNext() const;   // seconds until a timer wants to run, below 0 when none does

    std::vector<std::string> keys() const;      // of the running ones
    std::vector<std::string> forgotten() const; // of those whose owner is gone

private:
    struct Timer {
        std::string key;
        Callback<void(double)> function;
        int count = 0;
        double interval = 0;
        double passed = 0;
        bool ended = false;
    };
    void tidy();

    std::map<std::string, Timer*, std::less<>> _byKey;
    std::vector<std::shared_ptr<Timer>> _timers;
    bool _updating = false;
};

} // namespace zk
