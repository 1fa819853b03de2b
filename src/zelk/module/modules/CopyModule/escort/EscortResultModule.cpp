#include "module/UIManager.h"
#include "module/UIModule.h"

namespace zk {
namespace {

// A dark pause after an escort, which a touch ends. What it has earned is told by the escort's own result.
class EscortResultModule : public UIModule {
protected:
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        the<UIManager>().addUIShowEffect(_root.get(), {this, [this](const TouchEvent&) { onClose(); }});
    }
};

} // namespace
ZK_MODULE(EscortResultModule)
} // namespace zk
