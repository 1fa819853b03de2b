#pragma once
#include "base/Instance.h"
#include "engine/Node.h"

#include <map>

namespace zk {

// The layers of the screen lie over each other by number, with their origins in the screen's lower left corner.
namespace LAYER {
enum : int {
    GROUND_LAYER = 1,
    OBJECT_LAYER = 2, // moves with the map: its points are those of the scene
    MAIN_LAYER = 11,  // the main screen, shown and hidden as a whole
    FRAME_LAYER = 12, // the screens and their popups
    ALERT_LAYER = 13,
    PLOT_LAYER = 14, // tips, tutorial and masks
};
}

class LayerManager : public Object {
public:
    LayerManager();
    ~LayerManager() override;
    Node* getLayer(int layer) const; // an unknown number is an error, and gives that of the screens

private:
    std::map<int, Ref<Node>> _layers;
};

} // namespace zk
