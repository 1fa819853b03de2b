/*
 * Nodes that change where drawing lands: inside a rectangle, through a stencil, on a disc or in a
 * texture. ClipNode and StencilNode draw their children between a push and a pop on the canvas,
 * which must stay paired. RenderNode carries out the orders queued by clear() and paint() before
 * it shows its texture.
 */
#include "engine/Clip.h"

#include "base/Instance.h"

#include <numbers>

namespace zk {

bool ClipNode::letsTouchesIn(Point screen) const { return window().contains(fromScreen(screen)); }

ClipNode* ClipNode::window(const Rect& part) { return _window = part, redraw(), this; }

void ClipNode::drawAll(Canvas& canvas, const Affine& parent, const Paint& paint) {
    if (!visible() || window().empty()) return;
    // The window is in this node's own points, so the clip needs the whole transform, while
    // Node::drawAll takes the parent's.
    canvas.pushClip(parent * toParent(), window());
    Node::drawAll(canvas, parent, paint);
    canvas.popClip();
}

StencilNode::StencilNode(Ref<Node> stencil, float threshold, bool inverted)
    : _stencil(std::move(stencil)), _threshold(threshold), _inverted(inverted) {}

namespace {

// Gives access to the drawing of a node outside the tree.
struct Drawn : Node {
    // The pointer to the inherited protected member has Node's type, so it fits any node, and the
    // call through it is still virtual.
    static void draw(Node& node, Canvas& canvas, const Affine& place) { (node.*&Drawn::drawAll)(canvas, place, {}); }
};

} // namespace

void StencilNode::drawAll(Canvas& canvas, const Affine& parent, const Paint& paint) {
    if (!visible()) return;
    Affine place = parent * toParent();
    // The stencil gets this node's place as its parent, but a default paint instead of the one
    // handed to the children.
    canvas.pushStencil([&](Canvas& masked) { Drawn::draw(*_stencil, masked, place); }, _threshold, _inverted);
    Node::drawAll(canvas, parent, paint);
    canvas.popStencil();
}

RoundPicture::RoundPicture(std::string_view name, float radius) : _radius(radius) {
    anchor(.5f, .5f);
    size(radius * 2, radius * 2);
    picture(name);
}

RoundPicture* RoundPicture::picture(std::string_view name) {
    _picture = the<PictureCache>().get(name);
    redraw();
    return this;
}

void RoundPicture::draw(Canvas& canvas, const Affine& place, const Paint& paint) {
    if (!_picture->texture) return;
    constexpr int Segments = 40;
    // The picture covers the circle evenly, whatever its shape.
    Size shape = _picture->shape;
    // A 200 by 100 picture gives wide .25 and high .5, so u runs from .25 to .75 and v from 0 to
    // 1: its middle square.
    float wide = std::min(1.f, shape.height / shape.width) / 2, high = std::min(1.f, shape.width / shape.height) / 2;
    std::vector<Vertex> corners;
    corners.reserve(Segments * 3);
    auto rim = [&](int i) {
        float angle = 2 * std::numbers::pi_v<float> * float(i) / Segments, x = std::cos(angle), y = std::sin(angle);
        return Vertex{{_radius + _radius * x, _radius + _radius * y}, .5f + wide * x, .5f - high * y, {}};
    };
    for (int i = 0; i < Segments; ++i)
        corners.insert(corners.end(), {Vertex{{_radius, _radius}, .5f, .5f, {}}, rim(i), rim(i + 1)});
    canvas.triangles(_picture.get(), place, corners, paint);
}

RenderNode::RenderNode(Size own) {
    anchor(.5f, .5f);
    size(own);
}

RenderNode* RenderNode::clear(Color color) {
    // Orders still waiting are dropped, since the clear would wipe out what they draw.
    _orders.clear();
    _orders.push_back({nullptr, color});
    redraw();
    return this;
}

RenderNode* RenderNode::paint(Ref<Node> node) {
    _orders.push_back({std::move(node), {}});
    redraw();
    return this;
}

Ref<Picture> RenderNode::picture() {
    // Made at first use in the size of that moment; a later size doesn't remake it.
    if (!_texture) _texture = new RenderTexture(size());
    return _texture->picture();
}

void RenderNode::draw(Canvas& canvas, const Affine& place, const Paint& own) {
    Ref<Picture> shown = picture();
    if (!_orders.empty()) {
        // Emptying the queue first also leaves a paint() made during this drawing for the next
        // frame.
        auto orders = std::exchange(_orders, {}); // their pictures are needed until popTarget has sent them out
        canvas.pushTarget(*_texture);
        for (const Order& order : orders) {
            if (order.node) Drawn::draw(*order.node, canvas, {});
            else canvas.clear(order.color);
        }
        canvas.popTarget();
    }
    canvas.picture(*shown, place, {0, 0, width(), height()}, own);
}

} // namespace zk
