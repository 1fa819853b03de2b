#pragma once
#include "core/Processable.h"

namespace zk {

// Auto-fight: the hero takes on one monster after another by himself.
class HangupManager : public BaseManager {
public:
    void registerAll(bool isRegister) override;
    void clear() override;

    bool getHangup() const { return _on; }
    void setHangup(bool on = true); // stays off where the scene forbids it
    void delayResumeHangup();       // back on a moment after a revival, if it was on at death
    void removeResumeCaller();
    bool getHangupBefore() const { return _before; } // kept from one floor of a tower to the next
    void setHangupBefore(bool on) { _before = on; }
    void setHangupBeforeDead(bool on) { _beforeDead = on; }

private:
    void fight();
    void onEnterWorld();

    bool _on = false, _before = false, _beforeDead = false, _inCopy = false;
};

} // namespace zk
