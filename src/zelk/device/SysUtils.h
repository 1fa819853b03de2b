#pragma once
#include "base/Callback.h"
#include "base/Instance.h"

#include <string>
#include <string_view>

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
    std::string getItunesAppId() const; // empty without a store

    // Values that stay on the device; "" when absent.
    std::string getStringForKey(std::string_view key) const;
    void setStringForKey(std::string_view key, std::string_view value);

    // The player picks a photo, a jpg: told later, empty when there is none. Where the device has no album to choose
    // from, each pick takes the next one of its folder of pictures.
    void pickPhoto(Callback<void(const std::string& file)> callback);
    // Sends a file under a name. Told later: "SUCCESS", or what to say to the player.
    void upload(Callback<void(const std::string& result)> callback, const std::string& path, const std::string& name);
    void deleteAllFilesExceptFile(const std::string& folder, const std::string& fileName) const;

private:
    std::string _netState = "wifi";
    std::size_t _photosPicked = 0;
    Callback<void(const std::string&)> _netChanged;
};

} // namespace zk
