#include "module/modules/GuideModule/GuideBase.h"

namespace zk {

// Holds its step until the player skips it or something else ends it.
class GuideObject : public GuideBase {
protected:
    void begin() override {}
};
ZK_CLASS(GuideObject)

} // namespace zk
