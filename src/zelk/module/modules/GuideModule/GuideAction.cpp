#include "module/modules/GuideModule/GuideBase.h"

namespace zk {

// Runs the handler "delay" with the row's `type` behind it. There is none so far.
class GuideAction : public GuideBase {
protected:
    void begin() override { tellUnknown("delay" + getItemCfg().type); }
};
ZK_CLASS(GuideAction)

} // namespace zk
