/*
 * Paints a picture into its own render surface and rubs holes into it with erasing marks along the
 * finger's way.
 */
#include "module/modules/OtherActivityModule/featuresPlay/ScratchCover.h"

#include "engine/Sprite.h"

#include <algorithm>

namespace zk {

static constexpr float Eraser = 50, Step = 12; // wide; between two marks on the way of the finger

ScratchCover::ScratchCover(std::string_view picture, Size size) : NodeOf(size), _picture(picture) { renew(); }

ScratchCover* ScratchCover::renew() {
    _isWiping = false;
    clear({0, 0, 0, 0});
    Ref<Sprite> whole = new Sprite(_picture);
    whole->size(width(), height())->pos(width() / 2, height() / 2);
    paint(whole.get());
    // A caller may have faded the cover out, so repainting alone would not bring it back.
    opacity(255);
    return this;
}

// A quick finger leaves no gaps.
void ScratchCover::wipe(Point screen) {
    Point to = fromScreen(screen), from = std::exchange(_isWiping, true) ? _last : to;
    _last = to;
    // The first touch has no way behind it and still leaves one mark. A way of 120 gets 10 marks,
    // and 60 is the most for one call.
    int steps = std::clamp(int(distance(from, to) / Step), 1, 60);
    for (int i = 1; i <= steps; ++i) {
        float share = float(i) / float(steps);
        Ref<Sprite> mark = new Sprite("image/jiqingdabao_xiangpi.png");
        mark->blend(Blend::Erase)->size(Eraser, Eraser);
        mark->pos(from.x + (to.x - from.x) * share, from.y + (to.y - from.y) * share);
        paint(mark.get());
    }
}

} // namespace zk
