#include "core/ClassRegistry.h"
#include "module/modules/CopyModule/page/HallPages.h"
#include "module/modules/CopyModule/processor/BaseProcessor.h"
#include "state/copy/CopyTeamManager.h"

namespace zk {
namespace {

// A copy for a team, whose room is forgotten with it.
class Processor26 : public BaseProcessor {
public:
    void onEnterWorld(int worldId, WorldConfig* scene) override {
        BaseProcessor::onEnterWorld(worldId, scene);
        CopyHall::close(); // the captain may have started while it was open
    }
    void onLeaveWorld() override {
        BaseProcessor::onLeaveWorld();
        the<CopyTeamManager>().setRoomData();
    }
};

} // namespace
ZK_CLASS(Processor26)
} // namespace zk
