/*
 * Hangs one named node for each layer under the scene's root, with its number as z, and hands it
 * out by that number.
 */
#include "module/LayerManager.h"

#include "base/Log.h"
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
    if (found != _layers.end()) return found->second.get();
    WRITE_ERROR("there is no layer " + std::to_string(layer), "Module");
    // The constructor has made this layer, so at() finds it and the caller still gets a node.
    return _layers.at(LAYER::FRAME_LAYER).get();
}

} // namespace zk
