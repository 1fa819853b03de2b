/*
 * On each frame, looks at the people in the scene and leaves a fading picture behind those who
 * have a footmark and have gone far enough. The last point of each is kept by object id.
 */
#include "module/modules/WorldModule/Footmarks.h"

#include "engine/Action.h"
#include "engine/MovieArt.h"
#include "engine/Sprite.h"
#include "protocol/ObjDef.h"
#include "state/world/WorldManager.h"

namespace zk {

void Footmarks::update(float) {
    constexpr float Step = 76, Size = .6f;
    for (const auto& [id, obj] : the<WorldManager>().getQuarnel().getObjs()) {
        auto movie = obj->getCategory() == ObjCategory::HUMAN ? std::uint32_t(obj->getFiled("footmarkId")) : 0;
        const MovieLook* look = movie ? MovieArt::look(movie) : nullptr;
        if (!look) continue;
        Point at = obj->getPosition();
        // On first sight the point is the present one, so the distance is 0 and no mark appears
        // yet.
        auto [last, isFirst] = _last.try_emplace(id, at);
        if (distance(at, last->second) < Step) continue;
        // The mark lies where the last step began, 76 or more behind, and not under his feet.
        add<Sprite>("figure/" + look->picture + "-1.png")
            ->scale(Size)
            ->pos(std::exchange(last->second, at))
            ->run(sequence({delay(.7f), fadeOut(.6f), removeSelf()}));
    }
}

} // namespace zk
