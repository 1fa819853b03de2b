/*
 * Keeps extra objects on the map in step with a list of those wanted. Each call describes every
 * object in a line of text, compares it with the line from the call before, and sends out events
 * only for what differs. The two makers below prepare objects for that list.
 */
#include "module/common/fight/SceneThings.h"

#include "base/Format.h"
#include "core/EventManager.h"
#include "events/World.h"

namespace zk {

void SceneThings::show(const std::vector<Ref<ObjInfo>>& all) {
    std::map<ObjId, std::string> wanted;
    std::vector<Ref<ObjInfo>> fresh;
    for (const Ref<ObjInfo>& one : all) {
        const ObjRecord& record = one->record;
        // The time left becomes a fixed end, or the countdown itself would look like a change: 30
        // left at 100 and 20 left at 110 both give 130. 0 stays 0.
        std::int64_t end = one->leftTime ? one->leftTime + std::int64_t(the<Clock>().now()) : 0;
        // Only a change in one of these values causes an object to be drawn anew.
        std::string look = format("%s %s %d %d %d %d %d %d", one->picture, record.objName, record.objType,
                                  record.looks.avatarId, int(record.pos.x), int(record.pos.y), one->category, end);
        auto shown = _shown.find(one->getObjId());
        if (shown == _shown.end() || shown->second != look) fresh.push_back(one);
        wanted[one->getObjId()] = std::move(look);
    }
    std::vector<ObjId> gone;
    for (const auto& [id, look] : _shown)
        if (auto kept = wanted.find(id); kept == wanted.end() || kept->second != look) gone.push_back(id);
    _shown = std::move(wanted);
    // A changed object is in both lists, so removal must come first, or it would take away the new
    // one.
    if (!gone.empty()) the<EventManager>().dispatchEvent(EventName::MAP_REMOVE_SCENE_OBJS, gone);
    if (!fresh.empty()) the<EventManager>().dispatchEvent(EventName::MAP_ADD_SCENE_OBJS, fresh);
}

Ref<ObjInfo> SceneThings::thing(const ObjId& id, std::string_view picture, const MapPos& pos, std::string_view name) {
    ObjRecord record{.objId = id, .objName = std::string(name), .pos = pos};
    // Without a name it is a mere marker, with one it can be collected.
    Ref<ObjInfo> info = new ObjInfo(record, name.empty() ? ObjCategory::MARKER : ObjCategory::COLLECT);
    info->picture = picture;
    return info;
}

Ref<ObjInfo> SceneThings::figure(const ObjId& id, std::uint32_t movie, const MapPos& pos, std::string_view name,
                                 float scale) {
    ObjRecord record{.objId = id, .objName = std::string(name), .pos = pos, .direction = ObjDirection::SOUTH};
    record.looks.avatarId = movie;
    Ref<ObjInfo> info = new ObjInfo(record, ObjCategory::MARKER);
    info->scale = scale;
    return info;
}

} // namespace zk
