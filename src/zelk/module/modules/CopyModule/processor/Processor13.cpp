/*
 * Answers the result message of a duel by calling end() first and then opening the result window,
 * which gets that same message as its data.
 */
#include "core/ClassRegistry.h"
#include "loaddata/Arena.h"
#include "module/ModuleManager.h"
#include "module/modules/CopyModule/processor/DuelProcessor.h"
#include "protocol/CopyDef.h"

namespace zk {
namespace {

// Duels of one against one.
class Processor13 : public DuelProcessor {
public:
    Processor13() : DuelProcessor(CopyDef::COPY_ID_PVP_READY) {}

protected:
    void registerAll(bool isRegister) override { registerCmd(&Processor13::onResult, isRegister); }

private:
    void onResult(const GCPVPResultNotify& result) {
        end();
        the<ModuleManager>().open(PVPResultData{result});
    }
};

} // namespace
ZK_CLASS(Processor13)
} // namespace zk
