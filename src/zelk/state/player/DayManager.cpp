#include "core/Date.h"
#include "core/Processable.h"
#include "core/TriggerManager.h"
#include "events/Day.h"
#include "protocol/Login.h"
#include "state/player/RoleManager.h"
#include "tables/Role.h"

#include <cmath>

namespace zk {
namespace {

constexpr std::string_view Trigger = "DayManager.second";
constexpr int After = 2; // seconds after midnight, so that the server's clock has passed it too

// The server counts days where it stands; dates are shown as they are where the player is.
struct Days {
    std::int64_t there = 0;
    int here = 0;
    bool operator==(const Days&) const = default;
};
Days daysAt(std::int64_t now) {
    now -= After;
    std::int64_t zone = std::llround(the<RoleManager>().getGlobalconfig().serverTimeZone * 3600);
    return {(now + zone) / 86400, Date(now).getDay()};
}

} // namespace

// Tells whoever is in the game that a new day has begun.
class DayManager : public BaseManager {
public:
    void registerAll(bool isRegister) override { registerCmd(&DayManager::onGCLoginRsp, isRegister); }
    void onUnload() override { clear(); }
    void clear() override { the<TriggerManager>().delSecTrigger(Trigger); }

private:
    void onGCLoginRsp(const GCLoginRsp&) {
        _days = daysAt(the<SchedulerCaller>().getServerTime());
        the<TriggerManager>().addSecTrigger(Trigger, {this, &DayManager::onSecond});
    }
    void onSecond(std::int64_t now) {
        Days days = daysAt(now);
        if (std::exchange(_days, days) != days) the<EventManager>().dispatchEvent(EventName::NEW_DAY);
    }

    Days _days;
};
ZK_MANAGER(DayManager)

} // namespace zk
