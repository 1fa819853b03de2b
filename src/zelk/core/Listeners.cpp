/*
 * Keeps handlers in a list that is replaced, never changed in place, whenever one comes or goes. A
 * running call holds on to the list it began with, so its loop stays valid whatever the handlers
 * do. Owners are held weakly, and add drops those that have gone.
 */
#include "core/Listeners.h"

#include <algorithm>

namespace zk {

void Listeners::add(Object* owner, int priority, Handler handler) {
    Ref<List> next = new List;
    if (_list)
        for (const Ref<Listener>& other : _list->all) {
            // The new handler is discarded if this owner is still there. A gone owner may have had
            // the same address, so the key alone isn't enough.
            if (other->key == owner && other->owner.get()) return;
            if (other->owner.get()) next->all.push_back(other);
        }
    Ref<Listener> made = new Listener;
    made->owner = owner;
    made->key = owner;
    made->priority = priority;
    made->handler = std::move(handler);
    // Stopping at the first lower priority puts equals in order of arrival: into 5, 0, a further 5
    // goes between.
    auto place = std::find_if(next->all.begin(), next->all.end(),
                              [&](const Ref<Listener>& other) { return other->priority < priority; });
    next->all.insert(place, made);
    _list = next;
}

void Listeners::remove(const Object* owner) {
    if (!_list) return;
    // The address is compared, which needs no living owner. add leaves at most one listener for
    // each, so the first match is enough.
    auto found = std::find_if(_list->all.begin(), _list->all.end(),
                              [&](const Ref<Listener>& other) { return other->key == owner; });
    if (found == _list->all.end()) return;
    (*found)->removed = true;
    // The flag set above is what a running call sees, since its older list still holds this
    // listener.
    Ref<List> next = new List;
    for (const Ref<Listener>& other : _list->all)
        if (other.get() != found->get()) next->all.push_back(other);
    _list = next;
}

void Listeners::call(const void* argument) const {
    Ref<List> list = _list; // stays as it is while its handlers change the present one
    if (!list) return;
    for (const Ref<Listener>& listener : list->all) {
        // The strong reference keeps the owner alive until its handler returns, even if the
        // handler lets go of the last other one.
        Ref<Object> owner = listener->owner.get();
        if (owner && !owner->isDisposed() && !listener->removed) listener->handler(argument);
    }
}

bool Listeners::empty() const {
    return !_list || std::none_of(_list->all.begin(), _list->all.end(),
                                  [](const Ref<Listener>& listener) { return listener->owner.get() != nullptr; });
}

bool Listeners::hasForgotten() const {
    return _list && std::any_of(_list->all.begin(), _list->all.end(),
                                [](const Ref<Listener>& listener) { return !listener->owner.get(); });
}

} // namespace zk
