/*
 * Counts down a time only while the parent node can be seen, then calls done once.
 */
#include "module/common/window/SeenFor.h"

#include "module/LayerManager.h"
#include "module/util/TopNode.h"

#include <algorithm>
#include <utility>

namespace zk {

constexpr double Pause = .25; // from one look at what covers it to the next

void SeenFor::lasts(double seconds, Callback<void()> done) {
    _left = seconds;
    _done = std::move(done);
}

void SeenFor::update(float dt) {
    if (_left <= 0) return;
    // Starts at 0, so the first update looks at once; later ones reuse the answer for a quarter of
    // a second.
    if ((_untilLook -= dt) <= 0) _untilLook = Pause, _wasSeen = isSeen();
    // The callback is taken out before it runs, so it can call lasts again without its new one
    // being lost.
    if (_wasSeen && (_left -= dt) <= 0) std::exchange(_done, {})();
}

bool SeenFor::isSeen() const {
    const Node* shown = parent();
    for (const Node* node = shown; node; node = node->parent())
        if (!node->visible()) return false;
    Rect box = shown->contentBox();
    // Only the middle is tested, so something over an edge doesn't stop the time.
    const Node* top = topNodeAt(shown->toScreen(Point{box.x + box.width / 2, box.y + box.height / 2}));
    // What lies on top stops the time only if it belongs to one of these three layers.
    return isPartOf(top, shown) ||
           std::ranges::none_of(std::initializer_list<int>{LAYER::FRAME_LAYER, LAYER::ALERT_LAYER, LAYER::PLOT_LAYER},
                                [top](int layer) { return isPartOf(top, the<LayerManager>().getLayer(layer)); });
}

} // namespace zk
