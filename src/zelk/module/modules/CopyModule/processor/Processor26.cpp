#include "core/ClassRegistry.h"
#include "module/modules/CopyModule/processor/BaseProcessor.h"
#include "state/copy/CopyTeamManager.h"

namespace zk {
namespace {

// A copy for a team, whose room is forgotten with it.
class Processor26 : public BaseProcessor {
public:
    void onLeaveWorld() override {
        BaseProcessor::onLeaveWorld();
        the<CopyTeamManager>().setRoomData();
    }
};

} // namespace
ZK_CLASS(Processor26)
} // namespace zk
