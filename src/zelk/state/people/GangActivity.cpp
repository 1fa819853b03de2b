/*
 * Turns the server's start notice into an end time on the client's running clock, so isRunning()
 * only compares two numbers; stop and clear() reset that to 0.
 */
#include "state/people/GangActivity.h"

#include "base/Clock.h"

namespace zk {

ZK_MANAGER(GangActivity)

void GangActivity::registerAll(bool isRegister) {
    registerCmd(&GangActivity::onStart, isRegister);
    registerCmd(&GangActivity::onStop, isRegister);
}

bool GangActivity::isRunning() const { return the<Clock>().running() < _ends; }

// Below 0 it only is about to begin.
void GangActivity::onStart(const GCGangActivityStartNotify& start) {
    // With the clock at 100, a time of 60 ends at 160.
    _ends = start.time > 0 ? the<Clock>().running() + start.time : 0;
}

} // namespace zk
