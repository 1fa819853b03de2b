#include "core/ClassRegistry.h"
#include "loaddata/Arena.h"
#include "module/ModuleManager.h"
#include "module/modules/CopyModule/processor/Processor0.h"
#include "state/copy/CopyManager.h"
#include "state/world/HangupManager.h"

namespace zk {
namespace {

// Duels of one against one. As long as their activity runs, the way leads from the result back to the waiting room.
class Processor13 : public BaseProcessor {
public:
    void toNextScene() override {
        auto* global = dynamic_cast<Processor0*>(the<CopyManager>().getProcessor0());
        if (_isOver && global && global->getActTime(CopyDef::COPY_ID_PVP_READY) > 0) BaseProcessor::toNextScene();
        else reqExitCopy();
    }

protected:
    void registerAll(bool isRegister) override {
        _isOver = false;
        registerCmd(&Processor13::onResult, isRegister);
    }

private:
    void onResult(const GCPVPResultNotify& result) {
        _isOver = true;
        the<HangupManager>().setHangup(false);
        the<ModuleManager>().open(PVPResultData{result});
    }

    bool _isOver = false;
};

} // namespace
ZK_CLASS(Processor13)
} // namespace zk
