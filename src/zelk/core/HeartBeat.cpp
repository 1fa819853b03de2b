#include "core/HeartBeat.h"

#include "base/Clock.h"
#include "core/MsgManager.h"
#include "core/SchedulerCaller.h"
#include "engine/Scene.h"
#include "protocol/Player.h"

namespace zk {
namespace {

constexpr double SignWithin = 4; // seconds
constexpr std::string_view TellTimer = "HeartBeat_tell";
constexpr double TellAfter = .3; // fast taps are answered together
constexpr int NotSent = 9;       // error code

} // namespace

void HeartBeat::onBeat() {
    if (!_waitsSince) _waitsSince = the<Clock>().running();
}

// Whoever waits for an answer hears the refusal as if it came from the server.
bool HeartBeat::refuses() {
    if (!_waitsSince || the<Clock>().running() < *_waitsSince + SignWithin || !the<Scene>().isTouching()) return false;
    the<SchedulerCaller>().addCaller(TellTimer, {this, [] { the<MsgManager>().dispatchMsg(GCError{NotSent}); }}, 1,
                                     TellAfter);
    return true;
}

} // namespace zk
