/*
 * Sends the hero to a tapped object whose id begins with a registered prefix, and calls that
 * entry's function when he arrives. NpcVisit objects fill the list that entries holds, and
 * NpcVisits searches it through find, once for the tap and once for the arrival.
 */
#include "module/manager/NpcVisit.h"

#include "core/Processable.h"
#include "events/Combat.h"
#include "events/World.h"
#include "state/task/TaskManager.h"
#include "state/world/WorldObj.h"

#include <algorithm>
#include <vector>

namespace zk {
namespace {

struct Entry {
    // A view without a copy: the text must live as long as the list, as a literal does.
    std::string_view idPrefix;
    NpcVisit::Arrived arrived;
};
std::vector<Entry>& entries() {
    // Made on first use, so NpcVisit objects with static lifetime can register from other files in
    // whatever order these are initialised.
    static std::vector<Entry> all;
    return all;
}
// Whoever wants something for a task speaks of that first.
const Entry* find(const ObjId& id) {
    // The first match in order of registration wins, so a short prefix registered early hides a
    // longer one that begins with it.
    auto entry = std::ranges::find_if(entries(), [&id](const Entry& each) { return id.starts_with(each.idPrefix); });
    return entry == entries().end() || the<TaskManager>().taskWith(id) ? nullptr : &*entry;
}

class NpcVisits : public BaseManager {
public:
    void registerAll(bool isRegister) override {
        addEvent(EventName::MAP_SHOW_TARGET_HEADER_EVENT, &NpcVisits::onSelected, isRegister);
        addEvent(EventName::HERO_ARRIVED, &NpcVisits::onArrived, isRegister);
    }

private:
    void onSelected(const TargetEvent& target) {
        if (target.objInfo && find(target.objInfo->getObjId()))
            the<EventManager>().dispatchEvent(EventName::MAP_FIND_WAY_TO_OBJ,
                                              FindWayEvent{.toObjId = target.objInfo->getObjId()});
    }
    void onArrived(const FindWayEvent& way) {
        // Searched anew, since a task may have begun or ended on the way. It also serves arrivals
        // that no tap started.
        if (const Entry* entry = find(way.toObjId)) entry->arrived(way.toObjId);
    }
};
ZK_MANAGER(NpcVisits)

} // namespace

NpcVisit::NpcVisit(std::string_view idPrefix, Arrived arrived) { entries().push_back({idPrefix, arrived}); }

} // namespace zk
