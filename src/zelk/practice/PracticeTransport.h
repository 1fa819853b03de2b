#pragma once
#include "core/MsgManager.h"
#include "practice/PracticeServer.h"

namespace zk {

// Leads to a practice server in the same process. Its answers come with the next frame, never inside a request.
class PracticeTransport : public Transport {
public:
    explicit PracticeTransport(std::shared_ptr<PracticeServer> server) : _server(std::move(server)) {}

    void connect(const std::string& host, int port) override;
    void close() override; // what was sent before still arrives
    void send(ByteView frame) override;
    NetStatus status() override;
    bool receive(Bytes& frame) override;

    void cut() { _player = nullptr, _status = NetStatus::Failed; } // as a lost network would
    PracticePlayer* player() const { return _player.get(); }

private:
    std::shared_ptr<PracticeServer> _server;
    std::shared_ptr<PracticePlayer> _player;
    std::vector<Bytes> _sent, _ready;
    NetStatus _status = NetStatus::Closed;
    double _lastTime = 0;
};

} // namespace zk
