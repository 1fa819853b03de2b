/*
 * Carries frames between the client and a server through one Link per connection, which the
 * client's side and a detached thread share. send() appends to the link's out buffer and receive()
 * takes from its queue of frames, while the thread resolves, connects and then moves bytes in
 * run(). The mutex guards both buffers and the size count, the status is atomic, and a pipe wakes
 * the thread out of poll() when the other side has changed something. Closing marks the link and
 * lets go of it; the thread then sends what is left and ends.
 */
#include "core/TcpTransport.h"

#include "base/Frames.h"
#include "base/Log.h"
#include "base/Socket.h"

#include <atomic>
#include <cerrno>
#include <chrono>
#include <cstring>
#include <deque>
#include <mutex>
#include <netdb.h>
#include <poll.h>
#include <thread>
#include <unistd.h>

namespace zk {
namespace {

constexpr int ConnectTimeout = 8000;                  // milliseconds
constexpr int RestTimeout = 1000;                     // milliseconds for what was sent before a farewell
constexpr int SilenceTimeout = 20;                    // seconds without a sign that what was sent has come
constexpr std::size_t MostWaiting = 16 * 1024 * 1024; // bytes that a dead server may leave unread, and that the
                                                      // client takes in before it has handled them

// A phone that loses its network hears nothing of it. Left alone, the system would go on trying for many minutes.
void giveUpOnSilence(int socket) {
#if defined(TCP_USER_TIMEOUT)
    int timeout = SilenceTimeout * 1000;
    setsockopt(socket, IPPROTO_TCP, TCP_USER_TIMEOUT, &timeout, sizeof timeout);
#elif defined(TCP_RXT_CONNDROPTIME)
    setsockopt(socket, IPPROTO_TCP, TCP_RXT_CONNDROPTIME, &SilenceTimeout, sizeof SilenceTimeout);
#endif
}

} // namespace

// One connection. Its thread ends with it, also when the client has long gone on.
struct TcpTransport::Link {
    std::string host, port;
    // Closed is final: the thread changes the status only by compare-and-exchange, so a late
    // success or failure can't overwrite it.
    std::atomic<NetStatus> status = NetStatus::Connecting;
    std::mutex mutex;
    // Frames with their lengths, guarded by the mutex until run() swaps them into its own buffer.
    Bytes out;
    std::deque<Bytes> frames;
    // The sum of the sizes in frames; both change under the same lock.
    std::size_t framesSize = 0; // in bytes
    int socket = -1;
    int wake[2] = {-1, -1};

    Link(std::string host, std::string port) : host(std::move(host)), port(std::move(port)) {
        if (pipe(wake) != 0) status = NetStatus::Failed;
        // Without O_NONBLOCK a full pipe would hold up the client in rouse(), and an empty one the
        // thread in calm().
        for (int end : wake) fcntl(end, F_SETFL, O_NONBLOCK), fcntl(end, F_SETFD, FD_CLOEXEC);
    }
    ~Link() {
        for (int end : {socket, wake[0], wake[1]})
            if (end >= 0) ::close(end);
    }

    // One waiting byte is enough to end a poll(), so nothing is lost when the pipe is full and the
    // write fails.
    void rouse() { [[maybe_unused]] auto written = write(wake[1], "", 1); }
    void calm() {
        char roused[256];
        [[maybe_unused]] auto count = read(wake[0], roused, sizeof roused);
    }

    // Whoever sees that it has failed finds the reason in the log.
    void fail(const std::string& why) {
        NetStatus before = status;
        if (before != NetStatus::Closed && LOG_LEVEL > 0) WRITE_INFO("connection to " + host + ": " + why, "net");
        // A failed exchange loads the present status into before, so the loop ends as soon as
        // someone else has closed the link.
        while (before != NetStatus::Closed && !status.compare_exchange_weak(before, NetStatus::Failed)) {
        }
    }

    // 0 once the connection stands, else why it doesn't.
    int finishConnecting(int made) {
        using Time = std::chrono::steady_clock;
        // The end is fixed once, so wake-ups and interrupted polls don't lengthen the wait.
        // Rounding up turns 0.4 ms left into 1 instead of a timeout that comes too early.
        for (auto end = Time::now() + std::chrono::milliseconds(ConnectTimeout); status == NetStatus::Connecting;) {
            auto left = std::chrono::ceil<std::chrono::milliseconds>(end - Time::now()).count();
            if (left <= 0) return ETIMEDOUT;
            pollfd ready[] = {{made, POLLOUT, 0}, {wake[0], POLLIN, 0}};
            if (poll(ready, 2, int(left)) <= 0) continue;
            if (ready[1].revents) calm();
            if (!ready[0].revents) continue;
            int fault = ETIMEDOUT;
            socklen_t size = sizeof fault;
            // A socket becomes writable after a failed attempt as well; only SO_ERROR tells the
            // two apart.
            getsockopt(made, SOL_SOCKET, SO_ERROR, &fault, &size);
            return fault;
        }
        return ECANCELED;
    }

    bool open() {
        addrinfo wanted{}, *found = nullptr;
        wanted.ai_socktype = SOCK_STREAM;
        if (int fault = getaddrinfo(host.c_str(), port.c_str(), &wanted, &found))
            return fail(gai_strerror(fault)), false;
        int fault = 0;
        // The addresses of a host are tried in turn, each with its own timeout, until one answers
        // or the client closes. The reason logged in the end is that of the last attempt.
        for (addrinfo* address = found; address && status == NetStatus::Connecting; address = address->ai_next) {
            int made = ::socket(address->ai_family, address->ai_socktype, address->ai_protocol);
            if (made < 0) continue;
            prepareSocket(made);
            giveUpOnSilence(made);
            fault = ::connect(made, address->ai_addr, address->ai_addrlen) == 0 ? 0 : errno;
            if (fault == EINPROGRESS) fault = finishConnecting(made);
            if (fault == 0) {
                socket = made;
                break;
            }
            ::close(made);
        }
        freeaddrinfo(found);
        if (socket < 0) fail(std::strerror(fault));
        return socket >= 0;
    }

    void run() {
        if (!open()) return;
        NetStatus before = NetStatus::Connecting;
        // The client may have closed while the connection was being made; then the exchange fails
        // and the thread ends without serving it.
        if (!status.compare_exchange_strong(before, NetStatus::Success)) return;
        FrameReader in;
        Bytes part, frame;
        std::uint8_t buffer[65536];
        while (status == NetStatus::Success) {
            bool isFull; // then the server has to wait, too
            {
                std::lock_guard lock(mutex);
                // A new load is taken only when the last one has gone out whole, which keeps the
                // order. Sending from part needs no lock, so the client can go on appending to
                // out.
                if (part.empty()) part.swap(out);
                isFull = framesSize > MostWaiting;
            }
            // POLLOUT is asked for only with something to send, as an idle socket is nearly always
            // writable and the loop would spin. Leaving out POLLIN lets the system's receive
            // buffer fill up, and that slows the server down.
            pollfd ready[] = {{socket, short((isFull ? 0 : POLLIN) | (part.empty() ? 0 : POLLOUT)), 0},
                              {wake[0], POLLIN, 0}};
            // There is no timeout, so new output, a close and room in the queue each have to be
            // announced with rouse().
            if (poll(ready, 2, -1) < 0 && errno != EINTR) return fail(std::strerror(errno));
            if (ready[1].revents) calm();
            if (ready[0].revents & POLLOUT) {
                ssize_t sent = ::send(socket, part.data(), part.size(), SendFlags);
                if (sent < 0 && errno != EAGAIN && errno != EINTR) return fail(std::strerror(errno));
                // The system may take less than was offered; the remainder stays at the front for
                // the next round.
                if (sent > 0) part.erase(part.begin(), part.begin() + sent);
            }
            // POLLHUP and POLLERR come unasked, also when the queue is full, and recv() then tells
            // what happened.
            if (ready[0].revents & ((isFull ? 0 : POLLIN) | POLLHUP | POLLERR)) {
                ssize_t got = recv(socket, buffer, sizeof buffer, 0);
                if (got == 0) return fail(in.isInMiddle() ? "cut in the middle of a frame" : "closed by the server");
                if (got < 0 && errno != EAGAIN && errno != EINTR) return fail(std::strerror(errno));
                if (got > 0) in.add(buffer, std::size_t(got));
                // One read may complete several frames or none. The size is added before the move,
                // which takes the bytes out of frame.
                while (in.next(frame)) {
                    std::lock_guard lock(mutex);
                    framesSize += frame.size();
                    frames.push_back(std::move(frame));
                }
                // Checked after the loop, so the complete frames ahead of the bad one still reach
                // the client.
                if (in.isTooLong()) return fail("a frame is too long");
            }
        }
        if (status == NetStatus::Closed) sendRest(std::move(part));
    }

    // Whoever leaves may have said something just before.
    void sendRest(Bytes rest) {
        // What is left of part is older than out and has to go first. The timeout holds for each
        // wait, not for the whole, so a server that keeps reading gets everything.
        std::lock_guard lock(mutex);
        rest.insert(rest.end(), out.begin(), out.end());
        while (!rest.empty()) {
            pollfd ready{socket, POLLOUT, 0};
            if (poll(&ready, 1, RestTimeout) <= 0) return;
            ssize_t sent = ::send(socket, rest.data(), rest.size(), SendFlags);
            if (sent <= 0) return;
            rest.erase(rest.begin(), rest.begin() + sent);
        }
    }
};

TcpTransport::TcpTransport(std::string address) : _address(std::move(address)) {}
TcpTransport::~TcpTransport() { close(); }

void TcpTransport::connect(const std::string& host, int port) {
    close();
    // The last colon divides the address, so "::1:9000" gives the host "::1" and the port "9000".
    std::size_t colon = _address.rfind(':');
    _link = colon == std::string::npos ? std::make_shared<Link>(host, std::to_string(port))
                                       : std::make_shared<Link>(_address.substr(0, colon), _address.substr(colon + 1));
    // The thread's own shared pointer keeps the link alive after close(); whoever lets go last
    // closes the socket and the pipe.
    std::thread([link = _link] { link->run(); }).detach();
}

void TcpTransport::close() {
    if (!_link) return;
    // The status has to be set before the wake-up, or the thread could look at it too early and go
    // back to waiting.
    _link->status = NetStatus::Closed;
    _link->rouse();
    _link = nullptr;
}

void TcpTransport::send(ByteView frame) {
    // Frames sent while still connecting are collected and go out once the connection stands.
    if (!_link || _link->status == NetStatus::Failed) return;
    std::lock_guard lock(_link->mutex);
    // Tested before appending, so the buffer may pass the limit by one frame.
    if (_link->out.size() > MostWaiting) return _link->fail("nothing is read there");
    appendFrame(_link->out, frame);
    _link->rouse();
}

NetStatus TcpTransport::status() { return _link ? _link->status.load() : NetStatus::Closed; }

bool TcpTransport::receive(Bytes& frame) {
    // Frames that came before a failure can still be fetched, but after close() the unread ones
    // are gone with the link.
    if (!_link) return false;
    std::lock_guard lock(_link->mutex);
    if (_link->frames.empty()) return false;
    frame = std::move(_link->frames.front());
    _link->frames.pop_front();
    bool wasFull = _link->framesSize > MostWaiting;
    _link->framesSize -= frame.size();
    // The thread needs waking only when the limit is crossed: with 17 MiB waiting, taking a frame
    // of 2 MiB leaves 15 and reading resumes.
    if (wasFull && _link->framesSize <= MostWaiting) _link->rouse();
    return true;
}

} // namespace zk
