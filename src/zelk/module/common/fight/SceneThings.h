#pragma once
#include "state/world/WorldObj.h"

#include <map>

namespace zk {

// What a feature puts into the scene and keeps up to date there. Only what has changed is made anew:
//
//     _things.show({thing("tree", "place/oak.png", {600, 800}), ...});
class SceneThings {
public:
    void show(const std::vector<Ref<ObjInfo>>& all); // in place of those that were
    void forget() { _shown.clear(); }                // the hero has come into another scene

    // Something with a picture; without a name it is only to look at, else a tap leads there.
    static Ref<ObjInfo> thing(const ObjId& id, std::string_view picture, const MapPos& pos, std::string_view name = "");
    // A figure that only stands there.
    static Ref<ObjInfo> figure(const ObjId& id, std::uint32_t movie, const MapPos& pos, std::string_view name = "",
                               float scale = 1);

private:
    std::map<ObjId, std::string> _shown; // how they look
};

} // namespace zk
