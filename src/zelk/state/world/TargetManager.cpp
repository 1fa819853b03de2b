/*
 * Stores a newly selected id and announces the object's info, or null where the scene has no such
 * object; selecting the same id again announces nothing.
 */
#include "state/world/TargetManager.h"

#include "events/Combat.h"
#include "state/world/WorldManager.h"

namespace zk {

void TargetManager::setCurrSelectObjId(const ObjId&, const ObjId& target) {
    if (_selected == target) return;
    _selected = target;
    WorldObj* obj = the<WorldManager>().getObj(target);
    the<EventManager>().dispatchEvent(EventName::MAP_SHOW_TARGET_HEADER_EVENT,
                                      TargetEvent{obj ? obj->info() : nullptr});
}

} // namespace zk
