#pragma once
#include "protocol/Copy.h"
#include "state/copy/CopyManager.h"
#include "state/world/HangupManager.h"
#include "state/world/LockManager.h"

namespace zk {

// A panel beside a fight between players: the hero stands still until it begins, and the exit tells the time left.
template <class Panel> class PvpFight : public Panel {
public:
    void updateUI(const GCGetCopyInfoRsp& state, const CopyConfig*, const WorldConfig*) override {
        the<CopyManager>().showExitBtn(true, state.time);
    }
    void dispose() override {
        if (!this->isDisposed()) {
            release();
            the<CopyManager>().showExitBtn(false);
            the<CopyManager>().setExitBtnState(false);
        }
        Panel::dispose();
    }

protected:
    void hold() { the<LockManager>().lock(WaitLock); }
    void begin() {
        release();
        the<HangupManager>().setHangup(true);
    }
    virtual void release() { the<LockManager>().unlock(WaitLock); }

private:
    static constexpr std::string_view WaitLock = "PVPWaitStart";
};

} // namespace zk
