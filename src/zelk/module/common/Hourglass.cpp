/*
 * Shows time left as the height of a sand layer seen through the shape of a glass.
 */
#include "module/common/Hourglass.h"

#include "engine/Action.h"
#include "engine/Shapes.h"
#include "engine/Sprite.h"

#include <algorithm>

namespace zk {
namespace {

constexpr float Empty = -180, Rise = 175, Full = 20 * 60; // minutes

} // namespace

Hourglass::Hourglass() : NodeOf(new Sprite("image/jiqingdabao_boli.png"), .2f), _sand(add<Node>()->pos(0, Empty)) {
    constexpr float Below = -85; // it reaches the floor when there is none left
    _sand->add<ColorLayer>(Color::rgb(0xe9b95f), Size{256, 320})->pos(0, Below);
}

Hourglass* Hourglass::show(std::int64_t seconds, float time) {
    // Whole minutes count, and 1200 or more fill the glass. 600 minutes give -180 + 175 * .5 =
    // -92.5.
    Point to{0, Empty + Rise * std::clamp(float(seconds / 60) / Full, 0.f, 1.f)};
    if (time > 0) _sand->run(moveTo(time, to));
    else _sand->pos(to);
    return this;
}

} // namespace zk
