#include "core/ClassRegistry.h"
#include "module/modules/CopyModule/processor/BaseProcessor.h"
#include "protocol/GameEnum.h"

namespace zk {
namespace {

// The siege of the cities, whose icon shows only for its beginning.
class Processor56 : public BaseProcessor {
public:
    void updateActTime(int actId, const CopyActConfig& act, int leftTime) override {
        if (!isActFuncOpen(act)) return;
        if (actId == ENUM::COPY_ACT_ID::LOCALBATTLE_START) updateActIcon(actId, act, leftTime);
        updateActTips(actId, act, leftTime);
    }
};

} // namespace
ZK_CLASS(Processor56)
} // namespace zk
