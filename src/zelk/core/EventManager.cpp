/*
 * Keeps one Listeners for each event name and hands payloads to it. Entries are made with the
 * first listener and stay when the last one goes, so an entry alone doesn't mean that anybody
 * hears.
 */
#include "core/EventManager.h"

namespace zk {

void EventManager::add(std::string_view name, Object* owner, int priority, Listeners::Handler handler) {
    auto found = _events.find(name);
    if (found == _events.end()) found = _events.emplace(std::string(name), Listeners()).first;
    found->second.add(owner, priority, std::move(handler));
}

void EventManager::removeEventListener(std::string_view name, const Object* owner) {
    if (auto found = _events.find(name); found != _events.end()) found->second.remove(owner);
}

void EventManager::removeAll(const Object* owner) {
    for (auto& [name, listeners] : _events) listeners.remove(owner);
}

void EventManager::dispatchEvent(std::string_view name, const Payload& payload) {
    auto found = _events.find(name);
    if (found == _events.end()) return;
    // The copy is there to carry the event's name, which Payload::as tells when a handler asks for
    // another type. It still only points at the sender's value, so handlers mustn't keep it.
    Payload carried = payload;
    carried._event = name;
    // A handler may add listeners for new events meanwhile: a rehash of the map leaves its
    // elements where they are.
    found->second.call(&carried);
}

bool EventManager::isHeard(std::string_view name) const {
    auto found = _events.find(name);
    return found != _events.end() && !found->second.empty();
}

std::vector<std::string> EventManager::forgotten() const {
    std::vector<std::string> names;
    for (const auto& [name, listeners] : _events)
        if (listeners.hasForgotten()) names.push_back(name);
    return names;
}

} // namespace zk
