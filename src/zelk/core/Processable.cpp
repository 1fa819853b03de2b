/*
 * Ties registrations to the loaded state of an object, and loads or clears the managers collected
 * from their static entries.
 */
#include "core/Processable.h"

namespace zk {
namespace {

std::vector<BaseManager& (*)()>& managers() {
    static std::vector<BaseManager& (*)()> all;
    return all;
}

} // namespace

std::uint64_t getZelkGuid() {
    static std::uint64_t last = 0;
    return ++last;
}

void Processable::load(const Data& loadData) {
    _isLoaded = true;
    registerAll(true);
    doLoad(loadData);
}

void Processable::unload() {
    // onUnload runs only for a loaded object, but registrations are ended in either case.
    if (_isLoaded) onUnload();
    _isLoaded = false;
    registerAll(false);
}

void Processable::dispose() {
    if (!isDisposed()) unload();
    // Also catches registrations that a subclass's registerAll doesn't take back.
    the<MsgManager>().removeAll(this);
    the<EventManager>().removeAll(this);
    Disposable::dispose();
}

ManagerEntry::ManagerEntry(BaseManager& (*get)()) { managers().push_back(get); }

void startManagers() {
    for (auto* get : managers()) get().load();
}

void clearManagers() {
    for (auto* get : managers()) get().clear();
}

} // namespace zk
