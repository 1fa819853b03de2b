/*
 * Lays an invisible shield under the last touch for a moment, so that a quick second tap ends
 * there.
 */
#include "module/common/window/SecondTap.h"

#include "base/Instance.h"
#include "engine/Action.h"
#include "engine/Scene.h"
#include "engine/Shapes.h"
#include "module/LayerManager.h"

namespace zk {

void swallowSecondTap() {
    constexpr float Within = .35f; // seconds
    constexpr int OverAll = 100000;
    constexpr std::string_view Name = "secondTap";
    constexpr Size Fingertip{80, 80};
    Node* layer = the<LayerManager>().getLayer(LAYER::PLOT_LAYER);
    if (Node* last = layer->child(Name)) last->remove(); // it was for an earlier tap
    auto* shield = layer->add<ColorLayer>(Color{0, 0, 0, 0}, Fingertip);
    // The touch is in screen coordinates and must be converted for the layer. Centred there, the
    // shield reaches 40 to each side.
    shield->name(Name)->z(OverAll)->anchor(.5f, .5f)->pos(layer->fromScreen(the<Scene>().lastTouch()));
    shield->onTouch([](const TouchEvent&) {});
    shield->run(sequence({delay(Within), removeSelf()}));
}

} // namespace zk
