#pragma once
#include "core/Processable.h"
#include "protocol/Hangup.h"
#include <map>
#include <set>
#include <string>

namespace zk {

// What the player has set: switches and numbers by name. They last until the client ends, some of them on the device.
class SettingManager : public BaseManager {
public:
    void registerAll(bool isRegister) override;
    void clear() override { _offlineTime = 0; }

    bool getSetting(std::string_view name) const { return getNumber(name) != 0; }
    std::int64_t getNumber(std::string_view name) const;
    void setSetting(std::string_view name, std::int64_t value);
    void setSettingAndLocal(std::string_view name, std::int64_t value); // kept on the device too

    std::int64_t getOfflineTime() const { return _offlineTime; } // seconds for being offline
    // Walks that he starts may end in a flight.
    bool isAutoFly() const { return getSetting("autoFly"); }
    void setAutoFly(bool on) { setSettingAndLocal("autoFly", on); }

private:
    void onGCOffLineDataNotify(const GCOffLineDataNotify& notify);

    mutable std::map<std::string, std::int64_t, std::less<>> _values;
    std::int64_t _offlineTime = 0;
};

} // namespace zk
