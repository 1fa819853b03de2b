#pragma once
#include "base/Instance.h"
#include "core/MsgManager.h"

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
    // Enters with a role of the practice server, without the way through the screens, and opens one.
    void enterAtOnce(std::string_view moduleName);
    // Node actions, node handlers, timers, answers of downloads and server messages, in this order.
    void frame(double passed);
    double untilNextFrame() const; // seconds that nobody needs one for

private:
    bool _preparing = false;
};

} // namespace zk
