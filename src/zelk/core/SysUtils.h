#pragma once
#include "base/Callback.h"
#include "base/Instance.h"

#include <string>

namespace zk {

// What the device tells and does.
class SysUtils : public Object {
public:
    std::string getNetState() const { return _netState; } // "wifi", "mobile" or "unknown"
    void addNetFunction(Callback<void(const std::string& state)> function) {
        _netChanged = std::move(function);
    }                                         // an empty one ends it
    void setNetState(std::string_view state); // reported by the device

    int getBattery() const; // percent, 100 without one
    void openUrl(const std::string& url) const;
    std::string getItunesAppId() const { return {}; }

private:
    std::string _netState = "wifi";
    Callback<void(const std::string&)> _netChanged;
};

} // namespace zk
