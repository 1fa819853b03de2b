#pragma once
#include "core/MsgManager.h"

#include <memory>

namespace zk {

// Frames over TCP, each with its length in four bytes before it. Resolving, connecting, sending and receiving run on a
// thread of their own, so nothing here ever waits.
class TcpTransport : public Transport {
public:
    // An address "HOST:PORT" takes the place of the one that is asked for.
    explicit TcpTransport(std::string address = "");
    ~TcpTransport() override;

    void connect(const std::string& host, int port) override;
    void close() override;
    void send(ByteView frame) override;
    NetStatus status() override;
    bool receive(Bytes& frame) override;

private:
    struct Link;
    std::string _address;
    std::shared_ptr<Link> _link;
};

} // namespace zk
