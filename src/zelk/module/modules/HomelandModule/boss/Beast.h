#pragma once
#include "engine/MovieArt.h"
#include "engine/draw/Picture.h"
#include "protocol/ObjDef.h"
#include "state/copy/CopyManager.h"
#include "state/world/WorldCfgManager.h"

namespace zk::home {

// How the beast looks at a level of it, and what it is called.
struct Beast {
    std::uint32_t movie = 0x70110001;
    std::string name = "未知怪兽";

    static Beast of(std::uint32_t monsterId) {
        const MonsterConfig* monster = the<CopyManager>().getMonsterCfg(monsterId);
        const ObjConfig* obj = monster ? the<WorldCfgManager>().getObjCfg(monster->resid) : nullptr;
        Beast beast;
        if (!obj) return beast;
        beast.name = obj->ObjName;
        if (auto clothes = obj->DecorateData.find(AvatarLayer::CLOTHES); clothes != obj->DecorateData.end())
            beast.movie = clothes->second;
        return beast;
    }
    float scaleFor(float room) const { // a grown one has wings that rise high above its head
        MovieArt art = MovieArt::find(movie, ObjAction::STAND, ObjDirection::SOUTH_WEST);
        float tall = art.frames.empty() ? 0 : art.frames.front()->size.height * art.scale;
        return tall > room ? room / tall : 1;
    }
};

} // namespace zk::home
