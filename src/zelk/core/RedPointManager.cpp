/*
 * Keeps an on/off state for each red dot id and a set of marked icons, and passes changes on. A
 * dot's change runs the callbacks registered for its id at once, while an icon's change goes out
 * as an event. The class listens to that event too, so a removal dispatched elsewhere also takes
 * the icon out of the set.
 */
#include "core/RedPointManager.h"

#include "core/InGame.h"
#include "events/Main.h"

namespace zk {

ZK_MANAGER(RedPointManager)
ZK_IN_GAME(9, [] { the<RedPointManager>().notifyRedInfo(); })

void RedPointManager::registerAll(bool isRegister) {
    addEvent(EventName::ICON_FULL_STATE_CHANGE_EVENT, &RedPointManager::onIcon, isRegister);
}

// Triggers stay registered and are not told; every id reads as off afterwards.
void RedPointManager::clear() {
    _states.clear();
    _icons.clear();
}

// An id that was never set counts as off, so setting it to false changes and reports nothing.
bool RedPointManager::getRedState(int redId) const {
    auto found = _states.find(redId);
    return found != _states.end() && found->second;
}

void RedPointManager::setRedState(int redId, bool state) {
    if (getRedState(redId) == state) return;
    _states[redId] = state;
    report(redId);
}

void RedPointManager::report(int redId) {
    auto found = _triggers.find(redId);
    if (found == _triggers.end()) return;
    std::erase_if(found->second, [](const Trigger& trigger) { return !trigger.callback.isAlive(); });
    // Runs over a copy, since a callback may add or remove triggers of this id and so invalidate
    // the live vector's iterators.
    for (const Trigger& trigger : std::vector(found->second)) trigger.callback(redId, getRedState(redId));
}

void RedPointManager::addRedListTrigger(const std::vector<int>& ids, Object* owner,
                                        Callback<void(int, bool)> callback) {
    // Registering again replaces the owner's earlier callback for these ids instead of adding a
    // second.
    delRedListTrigger(ids, owner);
    for (int id : ids) {
        _triggers[id].push_back({owner, callback});
        if (getRedState(id)) _toReport.insert(id);
    }
    if (_toReport.empty()) return;
    // The key is fixed, so a second registration before the next update replaces the timer, but
    // its ids join those already in _toReport. One call then reports them all, to every listener
    // of each id.
    the<SchedulerCaller>().addCaller("RedPointManager.report",
                                     {this,
                                      [this] {
                                          // The set is emptied before the loop, so ids that a
                                          // callback registers meanwhile wait for a new timer.
                                          for (int id : std::exchange(_toReport, {})) report(id);
                                      }},
                                     1, 0);
}

void RedPointManager::delRedListTrigger(const std::vector<int>& ids, const Object* owner) {
    for (int id : ids)
        if (auto found = _triggers.find(id); found != _triggers.end())
            std::erase_if(found->second, [owner](const Trigger& trigger) { return trigger.key == owner; });
}

void RedPointManager::notifyRedInfo() {
    for (const auto& [id, state] : std::map(_states)) report(id);
    // A copy again: a listener that unmarks the current icon would otherwise erase the element the
    // loop stands on.
    for (int icon : std::set(_icons))
        the<EventManager>().dispatchEvent(EventName::ICON_FULL_STATE_CHANGE_EVENT, IconStateEvent{"add", icon, 0});
}

// What a screen has cleared by itself can be marked again.
void RedPointManager::onIcon(const IconStateEvent& event) {
    if (event.state != "add") _icons.erase(event.type);
}

void RedPointManager::markIcon(int iconId, bool on) {
    // Both calls tell whether the set really changed; marking icon 5 twice sends one event. The
    // set is updated first, so listeners already see the new state.
    if (on ? !_icons.insert(iconId).second : !_icons.erase(iconId)) return;
    the<EventManager>().dispatchEvent(EventName::ICON_FULL_STATE_CHANGE_EVENT,
                                      IconStateEvent{on ? "add" : "delete", iconId, 0});
}

} // namespace zk
