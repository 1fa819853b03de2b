/*
 * Changes the revive choices of a player who dies in another player's home: the first is greyed
 * and the second becomes the way back. In his own home, and outside the homes, the base's answer
 * goes through untouched.
 */
#include "core/ClassRegistry.h"
#include "core/Language.h"
#include "module/modules/CopyModule/processor/BaseProcessor.h"
#include "state/people/HomelandManager.h"

namespace zk {
namespace {

// Homes. Who falls in somebody else's has to leave it.
class Processor49 : public BaseProcessor {
public:
    ReliveData getReliveData(const GCPlayerDeadNotify& death) override {
        ReliveData data = BaseProcessor::getReliveData(death);
        const auto& homes = the<HomelandManager>();
        if (!homes.isInHomeScene() || homes.isInMyHomeScene()) return data;
        data.reliveList[0].btnGray = true;
        data.reliveList[1].btnTxt = L("deadModuleBackRelive");
        data.reliveList[1].reliveFunc = {this, [this] { requestRelive(ReliveWay::Back); }};
        return data;
    }
};

} // namespace
ZK_CLASS(Processor49)
} // namespace zk
