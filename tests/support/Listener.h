#pragma once
#include "base/Codec.h"

#include <arpa/inet.h>
#include <chrono>
#include <gtest/gtest.h>
#include <string>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>

namespace zk {

// A server of a few lines.
struct Listener {
    int socket = ::socket(AF_INET, SOCK_STREAM, 0), port = 0;
    Listener() {
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        socklen_t size = sizeof address;
        auto* place = reinterpret_cast<sockaddr*>(&address);
        EXPECT_EQ(bind(socket, place, size) + listen(socket, 1) + getsockname(socket, place, &size), 0);
        port = ntohs(address.sin_port);
    }
    ~Listener() { close(socket); }
    std::string url() const { return "http://127.0.0.1:" + std::to_string(port) + "/"; }
    // Gives back what it was asked, if it waits for that.
    std::string answerAndClose(const Bytes& bytes, bool asked = false) const {
        int client = accept(socket, nullptr, nullptr);
        char request[4096];
        ssize_t length = asked ? read(client, request, sizeof request) : 0;
        EXPECT_TRUE(!asked || length > 0);
        EXPECT_EQ(write(client, bytes.data(), bytes.size()), ssize_t(bytes.size()));
        close(client);
        return {request, std::size_t(std::max<ssize_t>(0, length))};
    }
};

// For what keeps real time. A busy machine needs some of it.
template <class Condition> bool comesTrue(Condition condition) {
    for (int i = 0; i < 3000 && !condition(); ++i) std::this_thread::sleep_for(std::chrono::milliseconds(10));
    return condition();
}

} // namespace zk
