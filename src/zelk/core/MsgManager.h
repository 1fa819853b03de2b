#pragma once
#include "base/Codec.h"
#include "base/Instance.h"
#include "base/TypeName.h"
#include "core/Listeners.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace zk {

enum class NetStatus { Success, Connecting, Failed, Closed };

// Carries frames between the client and a server. Nothing here ever blocks: it is polled once a frame.
class Transport {
public:
    virtual ~Transport() = default;
    virtual void connect(const std::string& host, int port) = 0;
    virtual void close() = 0;
    virtual void send(ByteView frame) = 0;
    virtual NetStatus status() = 0;
    virtual bool receive(Bytes& frame) = 0; // one frame that has come whole, if any
};

// Sends requests and hands out the server's messages. A message is its struct; its number on the wire follows from the
// struct's name. A message reaches the handlers of MSG_MAX_LEVEL first, which still see the old state, then the
// managers that keep the state, then the screens, then the low levels.
class MsgManager : public Object {
public:
    static constexpr int MSG_MAX_LEVEL = 2000000000;
    static constexpr int MSG_STATE_LEVEL = 1000000;
    static constexpr int MSG_NORMAL_LEVEL = 0;
    static constexpr int MSG_LOW_LEVEL = -1000;
    static constexpr int MSG_MIN_LEVEL = -2000000000;

    MsgManager();
    ~MsgManager() override;

    // One handler for each owner and message.
    template <class Owner, class Self, class Message>
    void registerMsg(Owner* owner, void (Self::*handler)(const Message&), int level = MSG_NORMAL_LEVEL) {
        Kind& kind = kindOf<Message>();
        kind.listeners.add(owner, level, [owner, handler](const void* message) {
            (owner->*handler)(*static_cast<const Message*>(message));
        });
    }
    template <class Message> void unRegisterMsg(const Object* owner) { kindOf<Message>().listeners.remove(owner); }
    void removeAll(const Object* owner);

    // The answer never arrives inside this call.
    template <class Message> void request(const Message& message) {
        _out.clear();
        writeNumber(_out, nameHash(typeName<Message>()));
        encode(message, _out);
        send(typeName<Message>());
    }
    // Hands a message to every handler at once, as if the server had sent it.
    template <class Message> void dispatchMsg(const Message& message) { kindOf<Message>().listeners.call(&message); }
    // The same with the bytes of a frame. False, and a line in the log, when they can't be read.
    bool dispatchFrame(ByteView frame);

    void setTransport(std::unique_ptr<Transport> transport);
    Transport* transport() const { return _transport.get(); }
    void connect(const std::string& host, int port); // reports through NET_STATUS_CHANGE
    void disconnect();
    NetStatus status() const { return _status; }
    void stopNetHandle(); // no further message is handled until the next connection
    // Once a frame. What there is no time for is handled in the next ones.
    void update();
    double timeToHandle = .02;                           // seconds a frame
    std::uint64_t received() const { return _received; } // messages of all connections

    // Sees every frame that is sent, for tests and the log.
    std::function<void(std::string_view name, ByteView frame)> onSend;
    std::vector<std::string_view> known() const; // messages that somebody takes, or has taken
    std::vector<std::string> forgotten() const;  // messages with a handler whose owner has gone without taking it off

private:
    struct Kind {
        std::string_view name;
        bool (*read)(Kind&, ByteView) = nullptr;
        Listeners listeners;
    };
    template <class Message> Kind& kindOf() {
        constexpr std::uint32_t number = nameHash(typeName<Message>());
        std::unique_ptr<Kind>& kind = _kinds[number];
        if (!kind) {
            kind = std::make_unique<Kind>();
            kind->name = typeName<Message>();
            kind->read = [](Kind& own, ByteView bytes) {
                Message message{};
                if (!decode(bytes, message)) return false;
                own.listeners.call(&message);
                return true;
            };
        }
        return *kind;
    }
    void send(std::string_view name);

    std::unordered_map<std::uint32_t, std::unique_ptr<Kind>> _kinds;
    Bytes _out;
    std::unique_ptr<Transport> _transport;
    NetStatus _status = NetStatus::Closed;
    bool _handles = true;
    std::uint64_t _received = 0;
};

} // namespace zk
