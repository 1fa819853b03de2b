#include "events/World.h"
#include "module/Modulable.h"
#include "state/copy/CopyManager.h"
#include "state/world/WorldManager.h"

namespace zk {
namespace {

constexpr std::string_view CloseTimer = "CopyLeaveModule.onClose", Gate = "copyLeaveNpc";
constexpr double CloseDelay = .1;

// The hero has gone through the gate that opens when a copy is won: to the next floor of a tower, else out.
class CopyLeaveModule : public Modulable {
public:
    void dispose() override {
        the<SchedulerCaller>().removeCaller(CloseTimer);
        Modulable::dispose();
    }

protected:
    void doLoad(const Data&) override {
        auto& copies = the<CopyManager>();
        int next = copies.getCurTowerFloor() + 1;
        const TowerConfig* floor = copies.getCopyType() == CopyDef::Tower ? copies.getTowerconfig(next) : nullptr;
        if (floor)
            the<EventManager>().dispatchEvent(EventName::MAP_ENTER_WORLD,
                                              EnterWorldEvent{.worldId = floor->sceneId, .line = next});
        else copies.leave();
        the<SchedulerCaller>().addCaller(CloseTimer, {this, &CopyLeaveModule::closeSelf}, 1, CloseDelay);
    }
    void doUnLoad(const Data&) override {
        the<SchedulerCaller>().removeCaller(CloseTimer);
        the<WorldManager>().getQuarnel().removeObj(ObjId(Gate));
    }
};

} // namespace
ZK_MODULE(CopyLeaveModule)
} // namespace zk
