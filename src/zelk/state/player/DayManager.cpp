#include "core/Date.h"
#include "core/Processable.h"
#include "core/TriggerManager.h"
#include "events/Day.h"
#include "protocol/Login.h"

namespace zk {
namespace {

constexpr std::string_view Trigger = "DayManager.second";
constexpr int After = 2; // seconds after midnight, so that the server's clock has passed it too

int dayAt(std::int64_t now) { return Date(now - After).getDay(); }

} // namespace

// Tells whoever is in the game that a new day has begun.
class DayManager : public BaseManager {
public:
    void registerAll(bool isRegister) override { registerCmd(&DayManager::onGCLoginRsp, isRegister); }
    void onUnload() override { clear(); }
    void clear() override { the<TriggerManager>().delSecTrigger(Trigger); }

private:
    void onGCLoginRsp(const GCLoginRsp&) {
        _day = dayAt(the<SchedulerCaller>().getServerTime());
        the<TriggerManager>().addSecTrigger(Trigger, {this, &DayManager::onSecond});
    }
    void onSecond(std::int64_t now) {
        int day = dayAt(now);
        if (std::exchange(_day, day) != day) the<EventManager>().dispatchEvent(EventName::NEW_DAY);
    }

    int _day = 0;
};
ZK_MANAGER(DayManager)

} // namespace zk
