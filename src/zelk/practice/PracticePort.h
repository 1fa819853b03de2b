#pragma once
#include "base/Frames.h"
#include "practice/PracticeServer.h"

namespace zk {

// Lets clients of this machine, and no others, play on a practice server.
class PracticePort {
public:
    PracticePort(PracticeServer& server, int port); // 0 takes any free one
    ~PracticePort();

    int port() const { return _port; } // 0 when it can't be opened
    void serve(double waitAtMost);     // what has come, and what is to go out

private:
    struct Client {
        int socket;
        std::shared_ptr<PracticePlayer> player;
        FrameReader in;
        Bytes out;
        double mayAsk;         // so many requests now
        bool isBehind = false; // the others wait
    };
    void accept();
    bool exchange(Client& client, bool readable); // false once it has gone
    void grantRequests(double passed);

    PracticeServer& _server;
    std::vector<Client> _clients;
    int _socket = -1, _port = 0;
    double _last;
};

} // namespace zk
