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
    auto* shield = the<LayerManager>().getLayer(LAYER::MAIN_LAYER)->add<ColorLayer>(Color{0, 0, 0, 0});
    shield->z(OverAll)->pos(the<Scene>().centre())->onTouch([](const TouchEvent&) {});
    shield->run(sequence({delay(Within), removeSelf()}));
}

} // namespace zk
