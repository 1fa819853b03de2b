/*
 * Searches the scene from its root for the node that takes a touch at a point, and judges by the
 * answer whether a control is covered.
 */
#include "module/util/TopNode.h"

#include "engine/Scene.h"
#include "module/LayerManager.h"

namespace zk {

bool isPartOf(const Node* node, const Node* whole) {
    for (; node; node = node->parent())
        if (node == whole) return true;
    return false;
}

static const Node* topOf(const Node* node, Point at, const Node* passed) {
    if (!node->visible() || node == passed) return nullptr;
    bool letsIn = node->letsTouchesIn(at);
    const auto& children = node->children();
    // Nearest first: children with z of 0 or more, the last before the first, then the node
    // itself, then those below 0. With children of z -1, 0 and 5 the first of them stays behind
    // the node.
    auto look = [&](bool above) -> const Node* {
        for (auto child = children.rbegin(); letsIn && child != children.rend(); ++child)
            if (((*child)->z() >= 0) == above)
                if (const Node* found = topOf(child->get(), at, passed)) return found;
        return nullptr;
    };
    if (const Node* found = look(true)) return found;
    if (node->takesTouches() && node->touchable() && node->swallows() && node->isHit(at)) return node;
    return look(false);
}

const Node* topNodeAt(Point screen, const Node* passed) { return topOf(the<Scene>().root(), screen, passed); }

bool isCovered(const Node* control) {
    Point middle = control->toScreen(Point{control->width() / 2, control->height() / 2});
    // A hit on a child of the control counts as the control. Where nothing takes the touch, the
    // null is part of nothing, so the control counts as covered.
    return !isPartOf(topNodeAt(middle, the<LayerManager>().getLayer(LAYER::PLOT_LAYER)), control);
}

} // namespace zk
