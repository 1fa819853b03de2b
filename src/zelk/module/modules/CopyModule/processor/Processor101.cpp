#include "core/ClassRegistry.h"
#include "engine/DeviceStore.h"
#include "module/modules/CopyModule/processor/BaseProcessor.h"
#include "module/util/GameUtil.h"
#include "state/player/RoleManager.h"

namespace zk {
namespace {

// The battlefield, whose entry keeps those out for a while who have just left it.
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
