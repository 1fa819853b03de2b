#include "module/manager/NpcVisit.h"

#include "core/Processable.h"
#include "events/Combat.h"
#include "events/World.h"
#include "state/world/WorldObj.h"

#include <vector>

namespace zk {
namespace {

struct Entry {
    std::string_view idPrefix;
    NpcVisit::Arrived arrived;
};
std::vector<Entry>& entries() {
    static std::vector<Entry> all;
    return all;
}
const Entry* find(const ObjId& id) {
    for (const Entry& entry : entries())
        if (id.starts_with(entry.idPrefix)) return &entry;
    return nullptr;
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
        if (const Entry* entry = find(way.toObjId)) entry->arrived(way.toObjId);
    }
};
ZK_MANAGER(NpcVisits)

} // namespace

NpcVisit::NpcVisit(std::string_view idPrefix, Arrived arrived) { entries().push_back({idPrefix, arrived}); }

} // namespace zk
