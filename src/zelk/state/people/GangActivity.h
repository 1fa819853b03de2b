#pragma once
#include "core/Processable.h"
#include "protocol/Guild.h"

namespace zk {

// The hours in which the player's guild can call its boss.
class GangActivity : public BaseManager {
public:
    void registerAll(bool isRegister) override;
    void clear() override { _ends = 0; }
    bool isRunning() const;

private:
    void onStart(const GCGangActivityStartNotify& start);
    void onStop(const GCGangActivityStopNotify&) { clear(); }
    double _ends = 0; // on the client's clock
};

} // namespace zk
