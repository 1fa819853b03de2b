/*
 * Decodes incoming frames for the registered handlers and passes encoded requests on to the
 * transport. The spending and question services see a message before its handlers do, and a
 * request before it leaves. update drives the receiving side: it reports a connection first, then
 * handles frames within its time, and reports a loss only after the frames that came before it.
 */
#include "core/MsgManager.h"

#include "base/Log.h"
#include "core/EventManager.h"
#include "core/HeartBeat.h"
#include "core/Questions.h"
#include "core/Spending.h"
#include "events/Net.h"

#include <chrono>

namespace zk {
namespace {

constexpr std::size_t LargestMessage = 4 * 1024 * 1024; // in memory; a larger one would hold up its frame

} // namespace

MsgManager::MsgManager() = default;
MsgManager::~MsgManager() = default;

void MsgManager::removeAll(const Object* owner) {
    // The kinds themselves stay, so known still names messages that have lost their last handler.
    for (auto& [number, kind] : _kinds) kind->listeners.remove(owner);
}

bool MsgManager::dispatchFrame(ByteView frame) {
    std::uint64_t number;
    if (!readNumber(frame, number)) {
        WRITE_ERROR("a message without a number", "net");
        return false;
    }
    the<HeartBeat>().onSign();
    the<SpendingRequests>().onMessage(number);
    the<Questions>().onMessage(number);
    // The keys have 32 bits. Without the comparison, 0x100000005 would be cut to 5 and could reach
    // the handlers of another message.
    auto found = number <= 0xFFFFFFFF ? _kinds.find(std::uint32_t(number)) : _kinds.end();
    if (found == _kinds.end()) {
        if (LOG_MSG > 0) WRITE_INFO("nobody takes message " + std::to_string(number), "net");
        // A message that nobody takes is no failure; false is kept for frames that can't be read.
        return true;
    }
    Kind& kind = *found->second;
    if (LOG_MSG > 0) WRITE_INFO("received " + std::string(kind.name), "net");
    ReadLimit limit(LargestMessage);
    if (kind.read(kind, frame)) return true;
    WRITE_ERROR("message " + std::string(kind.name) + " can't be read", "net");
    return false;
}

void MsgManager::send(std::string_view name) {
    // A request refused here is neither noted as a question nor shown to onSend.
    if (!the<SpendingRequests>().maySend(name, _out)) return;
    the<Questions>().onSend(name, _out);
    if (LOG_MSG > 0) WRITE_INFO("sent " + std::string(name), "net");
    if (onSend) onSend(name, _out);
    if (_transport) _transport->send(_out);
}

void MsgManager::setTransport(std::unique_ptr<Transport> transport) { _transport = std::move(transport); }

void MsgManager::connect(const std::string& host, int port) {
    // Lifts an earlier stopNetHandle.
    _handles = true;
    the<HeartBeat>().onSign();
    the<SpendingRequests>().clear();
    if (!_transport) return;
    _transport->connect(host, port);
    _status = NetStatus::Connecting;
}

void MsgManager::disconnect() {
    if (_transport) _transport->close();
    // Set here without an event, so update finds no change when the transport reports Closed as
    // well.
    _status = NetStatus::Closed;
}

void MsgManager::stopNetHandle() { _handles = false; }

void MsgManager::update() {
    if (!_transport) return;
    auto tell = [this](NetStatus status) {
        if (std::exchange(_status, status) != status && status != NetStatus::Connecting)
            the<EventManager>().dispatchEvent(EventName::NET_STATUS_CHANGE, NetStatusEvent{status});
    };
    NetStatus status = _transport->status();
    if (status == NetStatus::Success) tell(status);
    // What came before a loss is still handled. A handler may leave, or connect anew: then the rest is over.
    NetStatus before = _status;
    Bytes frame;
    using Time = std::chrono::steady_clock;
    auto end = Time::now() + std::chrono::duration<double>(timeToHandle);
    // The transport is tested on every turn, as a handler may have replaced it.
    while (_status == before && _transport && _transport->receive(frame)) {
        ++_received;
        // After stopNetHandle, frames are still taken out and counted, but dropped.
        if (_handles) dispatchFrame(frame);
        // Tested after the frame, so even a slow one gets through. Returning here also puts off
        // the report of a loss until the remaining frames have been handled.
        if (Time::now() > end) return;
    }
    if (_status == before && status != NetStatus::Success) tell(status);
}

std::vector<std::string_view> MsgManager::known() const {
    std::vector<std::string_view> names;
    for (const auto& [number, kind] : _kinds) names.push_back(kind->name);
    return names;
}

std::vector<std::string> MsgManager::forgotten() const {
    std::vector<std::string> names;
    for (const auto& [number, kind] : _kinds)
        if (kind->listeners.hasForgotten()) names.emplace_back(kind->name);
    return names;
}

} // namespace zk
