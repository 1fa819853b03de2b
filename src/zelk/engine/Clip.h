#pragma once
#include "engine/Sprite.h"

#include <optional>

namespace zk {

// Shows its children only inside its own box, or a window in it, and lets touches in only there. The window may move
// and grow without moving what it shows.
class ClipNode : public NodeOf<ClipNode> {
public:
    explicit ClipNode(Size own) { size(own); }
    ClipNode* window(const Rect& part); // in its own points; an empty one shows nothing
    Rect window() const { return _window.value_or(Rect{0, 0, width(), height()}); }
    Rect contentBox() const override { return window(); }
    bool letsTouchesIn(Point screen) const override;

protected:
    void drawAll(Canvas& canvas, const Affine& parent, const Paint& paint) override;

private:
    std::optional<Rect> _window;
};

// Shows its children only where a picture is opaque, or where it isn't.
class StencilNode : public NodeOf<StencilNode> {
public:
    explicit StencilNode(Ref<Node> stencil, float threshold = .1f, bool inverted = false);
    Node* stencil() const { return _stencil.get(); } // in the same space as the children

protected:
    void drawAll(Canvas& canvas, const Affine& parent, const Paint& paint) override;

private:
    Ref<Node> _stencil;
    float _threshold;
    bool _inverted;
};

// A portrait in a circle: a picture cut round.
class RoundPicture : public NodeOf<RoundPicture> {
public:
    RoundPicture(std::string_view picture, float radius);
    RoundPicture* picture(std::string_view name);

protected:
    void draw(Canvas& canvas, const Affine& place, const Paint& paint) override;

private:
    Ref<Picture> _picture;
    float _radius;
};

// A picture of the screen's or any other size that nodes outside the tree are drawn into; each drawing adds to the
// last.
class RenderNode : public NodeOf<RenderNode> {
public:
    explicit RenderNode(Size size);
    RenderNode* clear(Color color);
    RenderNode* paint(Ref<Node> node); // with the next frame; from the lower left corner
    Ref<Picture> picture();
    bool isPainted() const { return _orders.empty(); } // a frame has been drawn since

protected:
    void draw(Canvas& canvas, const Affine& place, const Paint& paint) override;

private:
    struct Order {
        Ref<Node> node;
        Color color;
    };
    std::vector<Order> _orders; // an order without a node clears
    Ref<RenderTexture> _texture;
};

} // namespace zk
