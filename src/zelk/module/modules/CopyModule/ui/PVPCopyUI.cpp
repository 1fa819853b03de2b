#include "core/ClassRegistry.h"
#include "events/Copy.h"
#include "loaddata/Copy.h"
#include "module/ModuleManager.h"
#include "module/modules/CopyModule/ui/DuelCopyUI.h"
#include "state/copy/CopyManager.h"
#include "state/world/HangupManager.h"
#include "state/world/LockManager.h"

namespace zk {
namespace {

constexpr std::string_view WaitLock = "PVPWaitStart";

// The fight. The hero stands still until it begins.
class PVPCopyUI : public DuelCopyUI {
public:
    void updateUI(const GCGetCopyInfoRsp& state, const CopyConfig*, const WorldConfig*) override {
        the<CopyManager>().showExitBtn(true, state.time);
    }
    void dispose() override {
        if (!isDisposed()) {
            release();
            the<CopyManager>().showExitBtn(false);
        }
        DuelCopyUI::dispose();
    }

protected:
    void initUI() override {
        the<ModuleManager>().close("PVPResult");
        the<ModuleManager>().close("CopyHall");
        DuelCopyUI::initUI();
        the<LockManager>().lock(WaitLock);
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
    void begin() {
        the<HangupManager>().setHangup(true);
        release();
    }
    void release() { the<LockManager>().unlock(WaitLock); }
};

} // namespace
ZK_CLASS(PVPCopyUI)
} // namespace zk
