#include "module/LayerManager.h"

#include "engine/Scene.h"

namespace zk {

LayerManager::LayerManager() {
    using namespace LAYER;
    for (int layer : {GROUND_LAYER, OBJECT_LAYER, MAIN_LAYER, FRAME_LAYER, ALERT_LAYER, PLOT_LAYER})
        _layers[layer] = the<Scene>().root()->add<Node>()->z(layer)->name("layer" + std::to_string(layer));
}

LayerManager::~LayerManager() {
    for (auto& [number, layer] : _layers) layer->remove();
}

Node* LayerManager::getLayer(int layer) const {
    auto found = _layers.find(layer);
    return found == _layers.end() ? nullptr : found->second.get();
}

} // namespace zk
