#pragma once
#include "base/Object.h"

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

namespace zk {

// Values that stay on the device, under text keys. What has been stored is there after a crash or a full disk as well;
// a file that can't be read is set aside and a new one begun.
class DeviceStore : public Object {
public:
    DeviceStore(); // in the user's own data folder
    explicit DeviceStore(const std::string& file);
    ~DeviceStore() override;

    std::string getStringForKey(std::string_view key) const;   // "" when absent
    std::int64_t getIntegerForKey(std::string_view key) const; // 0 when absent
    bool getBoolForKey(std::string_view key) const;
    void setStringForKey(std::string_view key, std::string_view value);
    void setIntegerForKey(std::string_view key, std::int64_t value);
    void setBoolForKey(std::string_view key, bool value) { setIntegerForKey(key, value); }
    void removeKey(std::string_view key);

    bool flush(); // waits until everything is written; false when the disk refuses it for now

    static std::string folder();           // with a "/" at its end; empty when nothing is kept
    static inline std::string defaultFile; // in place of the usual one; ":memory:" keeps nothing

private:
    struct Inner;
    std::unique_ptr<Inner> _inner;
};

} // namespace zk
