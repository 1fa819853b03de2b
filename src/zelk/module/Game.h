#pragma once
#include "base/Instance.h"
#include "core/MsgManager.h"
#include "engine/draw/Canvas.h"
#include <memory>
#include <string>

namespace zk {

// The running client: everything from its start to its end, a frame at a time. The window and the tests drive it.
class Game {
public:
    // The server is reached through the transport.
    explicit Game(std::unique_ptr<Transport> transport);
    ~Game();

    void openFirstScreen(); // from which the player logs in
    // Node actions, node handlers, timers, answers of downloads and server messages, in this order.
    void frame(double passed);
    bool draw(Canvas& canvas, int pixelWidth, int pixelHeight); // false when nothing has changed since the last time
    double untilNextFrame() const;                              // seconds that nobody needs one for
};

} // namespace zk
