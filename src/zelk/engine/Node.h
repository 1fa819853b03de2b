#pragma once
#include "base/Callback.h"
#include "base/Data.h"
#include "base/Geometry.h"
#include "engine/draw/Canvas.h"

#include <map>
#include <memory>
#include <string>
#include <vector>

namespace zk {

class Action;
class Node;
class Scene;

// One phase of a touch, as it is handed to a node.
struct TouchEvent {
    enum Phase { Began, Moved, Ended, Cancelled };
    Phase phase = Began;
    Point at;               // on the screen
    Point start;            // where the touch began
    Node* target = nullptr; // the node that is asked
    int finger = 0;
    bool scrolling = false; // a list has begun to scroll with this touch: what lies in it is not tapped any more
    bool borrowed = false;  // a node inside has swallowed the touch, and this one may only scroll with it
    bool isTap(float reach = 15) const { return phase == Ended && distance(at, start) <= reach; }
};

// What a touch handler answers: true claims the rest of the touch. A handler without an answer claims it.
struct Claim {
    Claim(bool claims = true) : claims(claims) {}
    bool claims;
};

// Base of all that is shown. A node has a place in its parent and children that move, scale and fade with it. Its
// children's places count from its lower left corner; a plain node has no size until it is given one.
// Nodes are made in place and set up in a chain: root->add<Label>("需要：", 18)->pos(-60, 0).
class Node : public Object {
public:
    Node();
    ~Node() override;

    // ---- the tree
    template <class T, class... Args> T* add(Args&&... args) {
        Ref<T> made = new T(std::forward<Args>(args)...);
        addChild(made.get());
        return made.get();
    }
    void addChild(Node* child); // takes it out of its present parent, if any; its actions and a running touch go on
    void addChild(Node* child, int z);
    // Two ways out of the tree. Removing ends the actions, frame handlers and touch handlers of the node and of all
    // below it; detaching keeps them, and they go on at the next attach.
    void remove();
    void detach();
    void removeChildren();
    void removeChild(std::string_view name); // an unknown name removes nothing
    Node* parent() const { return _parent; }
    const std::vector<Ref<Node>>& children() const; // in drawing order
    Node* child(std::string_view name) const;       // nothing for an unknown name
    template <class T> T* child(std::string_view name) const { return dynamic_cast<T*>(child(name)); }
    Node* childByTag(int tag) const;
    bool isRunning() const { return _running; } // part of the scene that is shown

    // ---- place and look; without arguments they tell the present value
    Node* pos(float x, float y);
    Node* pos(Point to) { return pos(to.x, to.y); }
    Node* x(float to) { return pos(to, _pos.y); }
    Node* y(float to) { return pos(_pos.x, to); }
    Node* move(float dx, float dy) { return pos(_pos.x + dx, _pos.y + dy); }
    Point pos() const { return _pos; }
    float x() const { return _pos.x; }
    float y() const { return _pos.y; }

    Node* size(float width, float height) { return size(Size{width, height}); }
    Node* size(Size to);
    Size size() const { return _size; }
    float width() const { return _size.width; }
    float height() const { return _size.height; }

    // Where the screen changes its shape: a pinned node keeps its distance from the edge or middle of the screen that
    // it belongs to, (0, 0) lower left, (.5, .5) the middle, (1, 1) upper right; the other grows with the screen.
    Node* pin(float x, float y);
    Node* fillScreen(float times = 1);

    Node* anchor(float x, float y);
    Point anchor() const { return _anchor; }
    Node* ignoreAnchor(bool ignore); // its place then names its lower left corner
    bool ignoresAnchor() const { return _ignoreAnchor; }

    Node* scale(float both) { return scale(both, both); }
    Node* scale(float x, float y);
    Node* scaleX(float to) { return scale(to, _scale.y); }
    Node* scaleY(float to) { return scale(_scale.x, to); }
    float scale() const { return _scale.x; }
    float scaleX() const { return _scale.x; }
    float scaleY() const { return _scale.y; }

    Node* rotation(float degrees); // clockwise
    float rotation() const { return _rotation; }
    Node* skewX(float degrees);
    float skewX() const { return _skewX; }
    Node* turn(float degrees); // about its vertical axis: at 90 it is edge-on and shows nothing
    float turn() const { return _turn; }

    Node* visible(bool to);
    bool visible() const { return _visible; }
    Node* opacity(float to); // 0 to 255, keeps fractions
    float opacity() const { return _opacity; }
    Node* cascadeOpacity(bool to); // its opacity multiplies that of its children
    bool cascadesOpacity() const { return _cascadeOpacity; }
    Node* color(Color tint); // multiplies the picture's colours
    Color color() const { return _color; }
    Node* grey(bool to, bool all = false); // only a look; `all` also reaches everything below the node
    bool isGrey() const { return _grey; }
    Node* z(int order);
    int z() const { return _z; }

    // ---- what callers keep here
    Node* name(std::string_view to);
    const std::string& name() const { return _name; }
    Node* tag(int to);
    int tag() const { return _tag; }
    Node* value(std::string_view key, Data data);
    Data value(std::string_view key) const; // an empty one for an unknown key
    template <class T> T value(std::string_view key) const { return value(key).template as<T>(); }

    // ---- spaces
    Affine toParent() const; // from its own points to its parent's
    Affine toScreen() const; // to the screen's
    Point toScreen(Point own) const { return toScreen().apply(own); }
    Point fromScreen(Point screen) const { return toScreen().inverse().apply(screen); }
    Point toNode(Point own, const Node& other) const { return other.fromScreen(toScreen(own)); }
    Rect box() const;                       // its own box in its parent's points
    virtual Rect contentBox() const;        // the box of everything it shows, in its own points
    virtual bool isHit(Point screen) const; // inside its own box or, without a size, inside all that it holds

    // ---- time
    // Runs on the next frame, then every frame, while the node is in the running scene. An empty one takes it off.
    Node* onFrame(Callback<void(float dt)> handler);
    Node* run(Ref<Action> action);
    void stopActions();
    void stopAction(int tag);
    Action* action(int tag) const;
    bool hasActions() const;
    Node* onEnter(Callback<void()> handler);
    Node* onExit(Callback<void()> handler);

    // ---- touches
    // A node with a handler takes touches. Its answer to Began claims the rest of that touch; a handler without an
    // answer claims it. Swallowing keeps a claimed touch from the nodes below, and is on unless switched off.
    Node* onTouch(Callback<Claim(const TouchEvent&)> handler);
    Node* onTap(Callback<void(Node* target)> handler); // a touch that ends on the node without a drag
    Node* touchable(bool to);
    bool touchable() const { return _touchable; }
    Node* swallow(bool to);
    bool swallows() const { return _swallow; }
    // The same for subclasses.
    virtual bool touch(const TouchEvent& event);
    virtual bool takesTouches() const;
    // Whether what lies in it can be touched at a point of the screen; a clipped part can't.
    virtual bool letsTouchesIn(Point) const { return true; }
    // Lists answer true: a touch that a node inside has swallowed still reaches them, so that it can scroll them,
    // unless that node keeps its drags.
    virtual bool scrollsWithTouches() const { return false; }
    Node* keepDrags(bool to);
    bool keepsDrags() const { return _keepDrags; }

    // The text that a player reads on it, for tests.
    virtual std::string shownText() const { return {}; }
    // Nodes that exist; none is left when a client has ended.
    static int alive() { return _alive; }

    // Whoever shows something new calls this; without it he is drawn as in the frame before.
    void redraw() const;

protected:
    friend class Scene;
    virtual void draw(Canvas&, const Affine&, const Paint&) {}
    virtual void drawAll(Canvas& canvas, const Affine& parent, const Paint& paint); // itself and its children
    void drawChildren(Canvas& canvas, const Affine& place, const Paint& paint, bool below);
    virtual void entered() {}     // it has come into the running scene
    virtual void exiting() {}     // it is about to leave it
    virtual void update(float) {} // every frame, once needsUpdate is set
    virtual void resized() {}
    void needsUpdate(bool to);
    Paint ownPaint(const Paint& from) const; // what it draws itself with
    void markPlace() {
        _placeKnown = false;
        redraw();
    }

private:
    struct Extras;
    Extras& extras();
    void enterScene();
    void exitScene();
    void endHandlers();
    void redrawBelow() const; // other children, or in another order
    void tick(float dt, bool actions);
    void updateTicking();
    void keepPlace(); // in a screen of another shape
    void keepPlaces();

    Node* _parent = nullptr;
    mutable std::vector<Ref<Node>> _children;
    mutable bool _sorted = true;
    std::unique_ptr<Extras> _extras; // what few nodes have

    Point _pos, _anchor, _scale{1, 1};
    Size _size;
    float _rotation = 0, _skewX = 0, _turn = 0, _opacity = 255;
    int _z = 0, _tag = 0;
    Color _color;
    bool _visible = true, _cascadeOpacity = false, _grey = false, _greyAll = false, _ignoreAnchor = false;
    bool _touchable = true, _swallow = true, _keepDrags = false, _running = false, _needsUpdate = false;
    mutable bool _placeKnown = false;
    mutable Affine _place;
    mutable DrawnPart _drawn;
    int _ticking = -1; // its place among the nodes that the scene calls every frame
    std::string _name;
    static inline int _alive = 0;
};

// Gives a kind of node the words of the chain in its own type: class Sprite : public NodeOf<Sprite>.
template <class Self, class Base = Node> class NodeOf : public Base {
public:
    using Base::Base;
    using Base::pos, Base::x, Base::y, Base::size, Base::anchor, Base::scale, Base::scaleX, Base::scaleY,
        Base::rotation, Base::skewX, Base::turn, Base::visible, Base::opacity, Base::color, Base::z, Base::name,
        Base::tag, Base::value, Base::touchable;
#define ZK_CHAIN(word, parameters, ...)                                                                                \
    Self* word parameters {                                                                                            \
        Base::word(__VA_ARGS__);                                                                                       \
        return static_cast<Self*>(this);                                                                               \
    }
    ZK_CHAIN(pos, (float x, float y), x, y)
    ZK_CHAIN(pos, (Point to), to)
    ZK_CHAIN(x, (float to), to)
    ZK_CHAIN(y, (float to), to)
    ZK_CHAIN(move, (float dx, float dy), dx, dy)
    ZK_CHAIN(size, (float width, float height), width, height)
    ZK_CHAIN(size, (Size to), to)
    ZK_CHAIN(anchor, (float x, float y), x, y)
    ZK_CHAIN(pin, (float x, float y), x, y)
    ZK_CHAIN(fillScreen, (float times = 1), times)
    ZK_CHAIN(ignoreAnchor, (bool ignore), ignore)
    ZK_CHAIN(scale, (float both), both)
    ZK_CHAIN(scale, (float x, float y), x, y)
    ZK_CHAIN(scaleX, (float to), to)
    ZK_CHAIN(scaleY, (float to), to)
    ZK_CHAIN(rotation, (float degrees), degrees)
    ZK_CHAIN(skewX, (float degrees), degrees)
    ZK_CHAIN(turn, (float degrees), degrees)
    ZK_CHAIN(visible, (bool to), to)
    ZK_CHAIN(opacity, (float to), to)
    ZK_CHAIN(cascadeOpacity, (bool to), to)
    ZK_CHAIN(color, (Color tint), tint)
    ZK_CHAIN(grey, (bool to, bool all = false), to, all)
    ZK_CHAIN(z, (int order), order)
    ZK_CHAIN(name, (std::string_view to), to)
    ZK_CHAIN(tag, (int to), to)
    ZK_CHAIN(value, (std::string_view key, Data data), key, std::move(data))
    ZK_CHAIN(run, (Ref<Action> action), std::move(action))
    ZK_CHAIN(onFrame, (Callback<void(float)> handler), std::move(handler))
    ZK_CHAIN(onEnter, (Callback<void()> handler), std::move(handler))
    ZK_CHAIN(onExit, (Callback<void()> handler), std::move(handler))
    ZK_CHAIN(touchable, (bool to), to)
    ZK_CHAIN(swallow, (bool to), to)
    ZK_CHAIN(keepDrags, (bool to), to)
    ZK_CHAIN(onTouch, (Callback<Claim(const TouchEvent&)> handler), std::move(handler))
    ZK_CHAIN(onTap, (Callback<void(Node*)> handler), std::move(handler))
#undef ZK_CHAIN
};

} // namespace zk
