#pragma once
#include "core/SchedulerCaller.h"

#include <map>

namespace zk {

// Calls once a second, with the clock in whole seconds.
class TriggerManager : public Object {
public:
    void addSecTrigger(std::string_view key, Callback<void(std::int64_t now)> function); // the same key replaces
    void delSecTrigger(std::string_view key);

private:
    void onSecond();
    std::map<std::string, Callback<void(std::int64_t)>, std::less<>> _triggers;
};

} // namespace zk
