#include "core/ClassRegistry.h"
#include "core/Language.h"
#include "module/modules/CopyModule/processor/BaseProcessor.h"
#include "state/copy/CopyManager.h"

namespace zk {
namespace {

constexpr int TotemStands = 3;

// The guilds' territory, where a totem brings the dead back as long as it stands.
class Processor30 : public BaseProcessor {
public:
    ReliveData getReliveData(const GCPlayerDeadNotify& death) override {
        ReliveData data = BaseProcessor::getReliveData(death);
        bool stands = the<CopyManager>().getReliveState() == TotemStands;
        ReliveWay way = stands ? ReliveWay::Here : ReliveWay::Totem;
        data.reliveList[0].btnTxt = L("copy_new_tutengfuhuo");
        data.reliveList[0].btnGray = !stands;
        data.reliveList[0].reliveFunc = {this, [this, way] { requestRelive(way); }};
        return data;
    }
};

} // namespace
ZK_CLASS(Processor30)
} // namespace zk
