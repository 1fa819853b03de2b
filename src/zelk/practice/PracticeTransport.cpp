/*
 * Carries message frames to a server in the same process and brings its answers back. Sent frames
 * wait until status() is polled. That call lets the server's time run on, hands it the waiting
 * frames and collects the answers that are due, which receive() then gives out in order, one at a
 * time.
 */
#include "practice/PracticeTransport.h"

#include "base/Clock.h"
#include "core/Tables.h"
#include "tables/Role.h"

#include <ctime>

namespace zk {

// The practice server stands here, and begins its days when this machine does.
static double zoneOfThisMachine() {
    auto now = std::time_t(the<Clock>().now());
    std::tm local{};
    localtime_r(&now, &local);
    // tm_gmtoff counts seconds east of UTC, so 19800 becomes 5.5 hours.
    return double(local.tm_gmtoff) / 3600;
}

void PracticeTransport::connect(const std::string&, int) {
    _sent.clear();
    _ready.clear();
    requireRecord<TimeZoneConfig>().serverTimeZone = zoneOfThisMachine();
    _player = _server->connect();
    _status = _player ? NetStatus::Connecting : NetStatus::Failed;
}

void PracticeTransport::close() {
    std::shared_ptr<PracticePlayer> player = std::exchange(_player, nullptr);
    for (const Bytes& frame : std::exchange(_sent, {}))
        if (player) _server->receive(*player, frame);
    _status = NetStatus::Closed;
    _ready.clear();
}

void PracticeTransport::send(ByteView frame) {
    if (_player) _sent.emplace_back(frame.begin(), frame.end());
}

NetStatus PracticeTransport::status() {
    if (_status == NetStatus::Connecting && _player) _status = NetStatus::Success;
    double now = the<Clock>().running();
    if (_lastTime > 0 && now > _lastTime) _server->update(now - _lastTime);
    _lastTime = now;
    if (!_player) return _status;
    // The queue is swapped for an empty one first, so a frame sent while the server handles these
    // waits for the next poll and cannot disturb the loop.
    for (const Bytes& frame : std::exchange(_sent, {}))
        if (_player) _server->receive(*_player, frame);
    if (_player)
        for (Bytes& frame : _player->takeDue()) _ready.push_back(std::move(frame));
    // The flag is tested only when an answer is there, so it stays set until there is a frame to
    // lose.
    if (!_ready.empty() && std::exchange(_server->cutsFrame, false)) {
        _ready.pop_back();
        cut();
    }
    return _status;
}

bool PracticeTransport::receive(Bytes& frame) {
    if (_ready.empty()) return false;
    frame = std::move(_ready.front());
    _ready.erase(_ready.begin());
    return true;
}

} // namespace zk
