#include "core/ClassRegistry.h"
#include "events/Copy.h"
#include "loaddata/Copy.h"
#include "module/ModuleManager.h"
#include "module/modules/CopyModule/ui/DuelCopyUI.h"
#include "module/modules/CopyModule/ui/PvpFight.h"

namespace zk {
namespace {

class PVPCopyUI : public PvpFight<DuelCopyUI> {
protected:
    void initUI() override {
        the<ModuleManager>().close("PVPResult");
        DuelCopyUI::initUI();
        hold();
        // The panel may be made anew while an earlier one's countdown runs, which would then free nobody.
        FightWaitData wait{.funcName = "waitStart3", .layer = 14, .callback = {this, [this](int) { begin(); }}};
        the<ModuleManager>().open(FightWaitData::key, Data(std::move(wait)), true);
    }
    void registerAll(bool isRegister) override {
        registerCmd(&PVPCopyUI::showInfo, isRegister);
        addEvent(EventName::COPY_LEAVE, &PVPCopyUI::release, isRegister);
    }

private:
    void showInfo(const GCGetPVPInfoRsp& info) { DuelCopyUI::showInfo(info); }
};

} // namespace
ZK_CLASS(PVPCopyUI)
} // namespace zk
