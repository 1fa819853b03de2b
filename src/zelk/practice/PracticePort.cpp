/*
 * Carries frames between local TCP sockets and a PracticeServer, all in one thread. Each call of
 * serve waits for the sockets, lets the server's time pass, then reads, answers and writes for
 * every client, and at last takes in a new one. A client's entry holds the shared pointer to its
 * player, while the server has only a weak one, so erasing the entry makes the player leave the
 * game. The server has to outlive the port.
 */
#include "practice/PracticePort.h"

#include "base/Clock.h"
#include "base/Instance.h"
#include "base/Log.h"
#include "base/Socket.h"

#include <algorithm>
#include <arpa/inet.h>
#include <cerrno>
#include <cstring>
#include <poll.h>
#include <unistd.h>

namespace zk {

static constexpr std::size_t MostWaiting = 16 * 1024 * 1024; // bytes for a client that doesn't read them
// Requests of a client, so that one that sends them without end holds up nobody else.
static constexpr double MostAtOnce = 500, MostInASecond = 100;

PracticePort::PracticePort(PracticeServer& server, int port) : _server(server), _last(the<Clock>().running()) {
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_port = htons(std::uint16_t(port));
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    _socket = socket(AF_INET, SOCK_STREAM, 0);
    prepareSocket(_socket);
    int on = 1;
    // Lets a restarted server take the same port while old connections still linger in the system.
    setsockopt(_socket, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
    socklen_t size = sizeof address;
    auto* place = reinterpret_cast<sockaddr*>(&address);
    if (bind(_socket, place, size) == 0 && listen(_socket, 8) == 0) {
        // With port 0 the system chooses, and only this call tells which one it was.
        getsockname(_socket, place, &size);
        _port = ntohs(address.sin_port);
    } else {
        WRITE_ERROR("port " + std::to_string(port) + ": " + std::strerror(errno), "net");
    }
}

PracticePort::~PracticePort() {
    for (const Client& client : _clients) close(client.socket);
    if (_socket >= 0) close(_socket);
}

void PracticePort::accept() {
    int made = ::accept(_socket, nullptr, nullptr);
    if (made < 0) return;
    prepareSocket(made);
    auto player = _server.connect();
    if (player) _clients.push_back({made, std::move(player), {}, {}, MostAtOnce});
    else close(made);
}

bool PracticePort::exchange(Client& client, bool readable) {
    // A client that is behind isn't polled for input, so this can only be a hangup or an error.
    if (readable && client.isBehind) return false; // it has gone without waiting
    if (readable) {
        std::uint8_t buffer[65536];
        ssize_t got = recv(client.socket, buffer, sizeof buffer, 0);
        if (got == 0 || (got < 0 && errno != EAGAIN && errno != EINTR)) return false;
        if (got > 0) client.in.add(buffer, std::size_t(got));
    }
    // The allowance is tested before next, so that no frame is taken out and then dropped. What
    // stays in the reader is served by later calls, even if nothing new arrives.
    for (Bytes frame; client.mayAsk >= 1 && client.in.next(frame); --client.mayAsk)
        _server.receive(*client.player, frame);
    client.isBehind = client.mayAsk < 1;
    if (client.in.isTooLong()) return false;
    for (const Bytes& frame : client.player->takeDue()) appendFrame(client.out, frame);
    if (client.out.empty()) return true;
    if (client.out.size() > MostWaiting) return false;
    // Reset only here, where there are bytes to cut; the flag waits through calls with nothing to
    // send.
    bool breaksOff = std::exchange(_server.cutsFrame, false);
    if (breaksOff) client.out.resize(client.out.size() - 1);
    ssize_t sent = send(client.socket, client.out.data(), client.out.size(), SendFlags);
    if (sent < 0) return errno == EAGAIN || errno == EINTR;
    // The socket may take only a part; the rest stays in front for the next call.
    client.out.erase(client.out.begin(), client.out.begin() + sent);
    return !breaksOff;
}

void PracticePort::grantRequests(double passed) {
    // With 0.4 left, 0.05 seconds add 5: five requests pass and 0.4 remains. An empty allowance is
    // full again after five seconds.
    for (Client& client : _clients) client.mayAsk = std::min(MostAtOnce, client.mayAsk + passed * MostInASecond);
}

void PracticePort::serve(double waitAtMost) {
    // The listening socket comes first, so client i is at ready[i + 1]. Input of a client that is
    // behind, and room to write when nothing waits, are not asked for: either would end the wait
    // at once, over and over.
    std::vector<pollfd> ready{{_socket, POLLIN, 0}};
    for (const Client& client : _clients)
        ready.push_back({client.socket, short((client.isBehind ? 0 : POLLIN) | (client.out.empty() ? 0 : POLLOUT)), 0});
    poll(ready.data(), nfds_t(ready.size()), int(waitAtMost * 1000));
    double now = the<Clock>().running(), passed = now - std::exchange(_last, now);
    // Comes before the exchange, so that what a tick sends goes out in this same call.
    _server.update(passed);
    grantRequests(passed);
    // Backwards, so that erasing one doesn't shift those still to come away from their poll
    // results.
    for (std::size_t i = _clients.size(); i-- > 0;) {
        if (exchange(_clients[i], ready[i + 1].revents & (POLLIN | POLLHUP | POLLERR))) continue;
        close(_clients[i].socket);
        _clients.erase(_clients.begin() + std::ptrdiff_t(i));
    }
    // Only after the loop, since a new client has no entry in ready.
    if (ready[0].revents) accept();
}

} // namespace zk
