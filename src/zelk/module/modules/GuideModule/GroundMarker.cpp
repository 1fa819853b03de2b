/*
 * Adds a marker to the scene and removes it again through map events, each carrying a list with
 * one element. Both go by the same Id, which is how hide finds what show has added, so the two
 * must not come to use different ones.
 */
#include "module/modules/GuideModule/GroundMarker.h"

#include "core/EventManager.h"
#include "events/World.h"

namespace zk::GroundMarker {

constexpr std::uint32_t Type = 2500853761;

void show(Point place) {
    Ref<ObjInfo> info = new ObjInfo(ObjRecord{.objId = Id,
                                              .objType = Type,
                                              .pos = {place.x, place.y},
                                              .direction = ObjDirection::SOUTH,
                                              .hp = 1,
                                              .maxHp = 1},
                                    ObjCategory::MARKER);
    the<EventManager>().dispatchEvent(EventName::MAP_ADD_SCENE_OBJS, std::vector<Ref<ObjInfo>>{info});
}

void hide() { the<EventManager>().dispatchEvent(EventName::MAP_REMOVE_SCENE_OBJS, std::vector<ObjId>{Id}); }

} // namespace zk::GroundMarker
