#include "core/ClassRegistry.h"
#include "engine/DeviceStore.h"
#include "module/modules/CopyModule/processor/BaseProcessor.h"
#include "module/util/GameUtil.h"
#include "state/player/RoleManager.h"

namespace zk {
namespace {

// The battlefield of three camps. The device remembers when the player has left it, since he may not go back at once.
class Processor101 : public BaseProcessor {
public:
    void onLeaveWorld() override {
        the<DeviceStore>().setIntegerForKey(the<RoleManager>().getPlayerId() + "battleLeaveTime",
                                            std::int64_t(GameUtil::getTimerS()));
        BaseProcessor::onLeaveWorld();
    }
};

} // namespace
ZK_CLASS(Processor101)
} // namespace zk
