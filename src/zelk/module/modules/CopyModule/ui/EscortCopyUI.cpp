#include "core/ClassRegistry.h"
#include "loaddata/Escort.h"
#include "module/PageHost.h"
#include "module/modules/CopyModule/ui/CopyInfoUI.h"
#include "protocol/CopyDef.h"
#include "state/copy/CopyManager.h"

namespace zk {
namespace {

// Where escorts are made: how the present one stands, or the way to the next.
class EscortCopyUI : public CopyInfoUI {
public:
    void unload() override {
        _pages.dispose();
        CopyInfoUI::unload();
    }

protected:
    void doLoad(const Data&) override {
        const CopyConfig* copy = the<CopyManager>().getCopyCfg(CopyDef::COPY_ID_ESCORT);
        _pages.show("EscortSide", _root.get(),
                    EscortIdleData{.rewards = copy ? copy->rewardDescList : std::vector<Reward>{}});
    }

private:
    PageHost _pages;
};

} // namespace
ZK_CLASS(EscortCopyUI)
} // namespace zk
