/*
 * Keeps the tree of nodes: who holds whom, where each one stands, what it runs over time and how
 * it is drawn. A parent holds references to its children and they point back to it, so adding and
 * detaching change both sides. Entering and leaving the scene spreads down the tree, and a node is
 * in the scene's ticking list while it runs and has something to do there. Places are worked out
 * when they are asked for, and drawing multiplies each onto that of its parent. Handlers may
 * change the tree under way, which is why many loops here walk over copies.
 */
#include "engine/Node.h"

#include "engine/Action.h"
#include "engine/Scene.h"

#include <algorithm>
#include <numbers>
#include <optional>

namespace zk {

namespace {
// What follows the size of the screen: a pin in shares of the screen, a fill as a multiple of it,
// with 0 for none.
struct Hold {
    std::optional<Point> pin;
    float fill = 0;
    Size screen; // that the node stands right in
};
} // namespace

// Made at first use, so that a node without handlers, actions, values or a hold doesn't carry
// their room.
struct Node::Extras {
    struct Run {
        Ref<Action> action;
        float time = 0;
        bool begun = false;
    };
    std::vector<Run> actions;
    Callback<void(float)> onFrame;
    Callback<void()> onEnter, onExit;
    Callback<Claim(const TouchEvent&)> onTouch;
    Callback<void(Node*)> onTap;
    std::map<std::string, Data, std::less<>> values;
    std::optional<Hold> hold;
};

Node::Node() { ++_alive; }

Node::~Node() {
    --_alive;
    for (const Ref<Node>& child : _children) {
        // A child may live on when somebody else holds it, so it must not keep pointing to this
        // node.
        child->_parent = nullptr;
        if (child->_running) child->exitScene();
    }
    if (_ticking >= 0) {
        // The slot is emptied, not erased: the other nodes remember their own index in this list.
        the<Scene>()._ticking[std::size_t(_ticking)] = nullptr;
        the<Scene>()._holes = true;
    }
}

Node::Extras& Node::extras() {
    if (!_extras) _extras = std::make_unique<Extras>();
    return *_extras;
}

// ---- the tree

void Node::addChild(Node* child) {
    if (!child || child == this) return;
    // Climbs to the root, as a child that is already above this node would close a ring of
    // references.
    for (Node* above = this; above; above = above->_parent)
        if (above == child) return; // it would hold itself
    // Taking it out of its former parent could drop the last reference.
    Ref<Node> held = child;
    bool wasRunning = child->_running;
    if (Node* former = child->_parent) {
        // Between two running parents it stays running, so neither exit nor enter is called.
        if (wasRunning && !_running) child->exitScene();
        std::erase_if(former->_children, [child](const Ref<Node>& other) { return other.get() == child; });
        former->redrawBelow();
    }
    child->_parent = this;
    // A sorted list stays sorted: the child goes behind those of the same order, so into 0, 0, 5 a
    // new 0 comes third. An unsorted list is put right by children().
    auto place = _sorted ? std::upper_bound(_children.begin(), _children.end(), child->_z,
                                            [](int z, const Ref<Node>& other) { return z < other->_z; })
                         : _children.end();
    _children.insert(place, held);
    if (_running && !child->_running) child->enterScene();
    child->redraw();
}

void Node::addChild(Node* child, int z) {
    // The order comes first, as the insertion goes by it.
    if (child) child->z(z);
    addChild(child);
}

void Node::remove() {
    Ref<Node> held = this;
    detach();
    // This is what sets it apart from detach, which leaves actions and handlers in place for a
    // node that is to be added again. Enter and exit handlers and values survive both.
    endHandlers();
}

void Node::detach() {
    if (!_parent) return;
    Ref<Node> held = this;
    if (_running) exitScene();
    if (!_parent) return; // somebody has taken it out meanwhile
    _parent->redrawBelow();
    auto& siblings = _parent->_children;
    // Searched from the back, where removeChildren takes its nodes. The base of the next reverse
    // iterator is the forward one to the same element.
    auto found = std::find_if(siblings.rbegin(), siblings.rend(),
                              [this](const Ref<Node>& other) { return other.get() == this; });
    siblings.erase(std::next(found).base());
    _parent = nullptr;
}

void Node::endHandlers() {
    if (_extras) {
        std::vector<Extras::Run> running;
        // Swapped out first, so that the loop doesn't walk over a list that a stopping action
        // could change.
        running.swap(_extras->actions);
        for (const Extras::Run& run : running) run.action->stop();
        _extras->onFrame = {};
        _extras->onTouch = {};
        _extras->onTap = {};
    }
    updateTicking();
    for (const Ref<Node>& child : _children) child->endHandlers();
}

void Node::removeChildren() {
    // Exit handlers may alter the list, so a copy is walked, and a child that has got another
    // parent meanwhile is left alone.
    std::vector<Ref<Node>> children = _children;
    for (auto child = children.rbegin(); child != children.rend(); ++child) // the last is found and taken out at once
        if ((*child)->_parent == this) (*child)->remove();
}

void Node::removeChild(std::string_view name) {
    if (Node* found = child(name)) found->remove();
}

const std::vector<Ref<Node>>& Node::children() const {
    // Sorting waits until somebody asks. It is stable, so children of equal order keep the order
    // in which they were added.
    if (!_sorted) {
        std::stable_sort(_children.begin(), _children.end(),
                         [](const Ref<Node>& a, const Ref<Node>& b) { return a->_z < b->_z; });
        _sorted = true;
    }
    return _children;
}

Node* Node::child(std::string_view name) const {
    // Looks at direct children only and returns the first match, in the order of the list as it
    // stands.
    for (const Ref<Node>& child : _children)
        if (child->_name == name) return child.get();
    return nullptr;
}

Node* Node::childByTag(int tag) const {
    for (const Ref<Node>& child : _children)
        if (child->_tag == tag) return child.get();
    return nullptr;
}

void Node::enterScene() {
    // Set before all else, since ticking depends on it and a child that a handler adds now enters
    // at once. The loop below then passes over such a child.
    _running = true;
    // The screen may have changed while the node was outside the scene.
    keepPlace();
    updateTicking();
    entered();
    if (_extras && _extras->onEnter) _extras->onEnter();
    std::vector<Ref<Node>> children = _children;
    for (const Ref<Node>& child : children)
        if (_running && child->_parent == this && !child->_running) child->enterScene();
}

void Node::exitScene() {
    // The handler and exiting() still find the node running; its children leave after it.
    if (_extras && _extras->onExit) _extras->onExit();
    exiting();
    _running = false;
    updateTicking();
    std::vector<Ref<Node>> children = _children;
    for (const Ref<Node>& child : children)
        if (child->_running) child->exitScene();
}

// ---- screens of another shape

Node* Node::pin(float x, float y) {
    auto& hold = extras().hold;
    if (!hold) hold.emplace();
    hold->pin = Point{x, y};
    // The present place counts as right for the present screen; later moves are measured from
    // here.
    hold->screen = the<Scene>().size();
    return this;
}

Node* Node::fillScreen(float times) {
    auto& hold = extras().hold;
    if (!hold) hold.emplace();
    hold->fill = times;
    hold->screen = the<Scene>().size();
    return size(hold->screen.width * times, hold->screen.height * times);
}

void Node::keepPlace() {
    if (!_extras || !_extras->hold) return;
    Hold& hold = *_extras->hold;
    // The new size is stored at once, so the same change is never applied twice.
    Size screen = the<Scene>().size(), before = std::exchange(hold.screen, screen);
    if (screen == before) return;
    if (hold.fill > 0) size(screen.width * hold.fill, screen.height * hold.fill);
    if (!hold.pin) return;
    Point from; // what it lies in has moved already
    // The nearest pinned node above is enough, for its pin already stands for its whole way on the
    // screen.
    for (const Node* above = _parent; above; above = above->_parent)
        if (above->_extras && above->_extras->hold && above->_extras->hold->pin) {
            from = *above->_extras->hold->pin;
            break;
        }
    // When the screen grows from 1000 x 600 to 1200 x 700, a pin of (1, .5) moves the node by
    // (200, 50). Inside a node pinned at (.5, .5) just (.5, 0) is left, which gives (100, 0).
    Point way = *hold.pin - from;
    Point by{way.x * (screen.width - before.width), way.y * (screen.height - before.height)};
    move(by.x, by.y);
    // Actions under way get the same shift, as they may have places of their own in mind.
    for (const Extras::Run& run : _extras->actions) run.action->shift(by);
}

void Node::keepPlaces() {
    keepPlace();
    std::vector<Ref<Node>> children = _children;
    for (const Ref<Node>& child : children) child->keepPlaces();
}

// ---- place and look

void Node::redraw() const {
    if (!_running) return;
    // Those above are only marked as changed below; this node itself is marked as a whole.
    if (_parent) _parent->redrawBelow();
    _drawn.change = DrawnPart::All;
    the<Scene>()._changed = true;
}

void Node::redrawBelow() const {
    if (!_running) return;
    // The climb ends at the first node that is marked already, because those above it were marked
    // along with it.
    for (const Node* node = this; node && node->_drawn.change == DrawnPart::None; node = node->_parent)
        node->_drawn.change = DrawnPart::Below;
    the<Scene>()._changed = true;
}

Node* Node::pos(float x, float y) {
    if (_pos == Point{x, y}) return this;
    _pos = {x, y};
    markPlace();
    return this;
}

Node* Node::size(Size to) {
    // An equal size ends here, so resized() runs for real changes only.
    if (_size == to) return this;
    _size = to;
    markPlace();
    resized();
    return this;
}

Node* Node::anchor(float x, float y) {
    _anchor = {x, y};
    markPlace();
    return this;
}

Node* Node::ignoreAnchor(bool ignore) {
    _ignoreAnchor = ignore;
    markPlace();
    return this;
}

Node* Node::scale(float x, float y) {
    if (_scale == Point{x, y}) return this;
    _scale = {x, y};
    markPlace();
    return this;
}

Node* Node::rotation(float degrees) {
    if (_rotation == degrees) return this;
    _rotation = degrees;
    markPlace();
    return this;
}

Node* Node::skewX(float degrees) {
    _skewX = degrees;
    markPlace();
    return this;
}

Node* Node::turn(float degrees) {
    if (_turn == degrees) return this;
    _turn = degrees;
    markPlace();
    return this;
}

Node* Node::visible(bool to) {
    if (_visible == to) return this;
    _visible = to;
    redraw();
    return this;
}

Node* Node::opacity(float to) {
    to = std::clamp(to, 0.f, 255.f);
    if (_opacity == to) return this;
    _opacity = to;
    redraw();
    return this;
}

Node* Node::cascadeOpacity(bool to) {
    _cascadeOpacity = to;
    redraw();
    return this;
}

Node* Node::color(Color tint) {
    if (_color == tint) return this;
    _color = tint;
    redraw();
    return this;
}

Node* Node::grey(bool to, bool all) {
    // The wider grey counts only together with grey itself: (false, true) is the same as (false,
    // false).
    if (_grey == to && _greyAll == (to && all)) return this;
    _grey = to;
    _greyAll = to && all;
    redraw();
    return this;
}

Node* Node::z(int order) {
    if (_z == order) return this;
    _z = order;
    // The parent's list is only marked here and sorted when children() is next called.
    if (_parent) _parent->_sorted = false;
    redraw();
    return this;
}

Node* Node::name(std::string_view to) {
    _name = to;
    return this;
}

Node* Node::tag(int to) {
    _tag = to;
    return this;
}

Node* Node::value(std::string_view key, Data data) {
    extras().values.insert_or_assign(std::string(key), std::move(data));
    return this;
}

Data Node::value(std::string_view key) const {
    if (!_extras) return {};
    auto found = _extras->values.find(key);
    return found == _extras->values.end() ? Data() : found->second;
}

// ---- spaces

Affine Node::toParent() const {
    if (_placeKnown) return _place;
    constexpr float ToRadians = std::numbers::pi_v<float> / 180;
    // A turn narrows the width by its cosine: 60 degrees halve it, 90 leave nothing and 180 mirror
    // it.
    float wide = _turn == 0 ? _scale.x : _scale.x * std::cos(_turn * ToRadians);
    Affine& place = _place;
    place = {wide, 0, 0, _scale.y, 0, 0};
    if (_skewX != 0) place.c = std::tan(_skewX * ToRadians) * _scale.y;
    if (_rotation != 0) {
        // The angle is negated, so 90 degrees send the x axis to (0, -1).
        float sine = std::sin(-_rotation * ToRadians), cosine = std::cos(-_rotation * ToRadians);
        place = Affine{cosine, sine, -sine, cosine, 0, 0} * place;
    }
    // The anchor is brought to the position: a size of 100 x 40 with anchor (.5, .5) at (200, 100)
    // gives an offset of (150, 80). When the anchor is ignored the offset is (200, 100), yet scale
    // and rotation still go around the anchor.
    Point own{_size.width * _anchor.x, _size.height * _anchor.y};
    Point moved = place.apply(own);
    place.tx = _pos.x - moved.x;
    place.ty = _pos.y - moved.y;
    if (_ignoreAnchor) place.tx += own.x, place.ty += own.y;
    _placeKnown = true;
    return place;
}

Affine Node::toScreen() const {
    Affine place = toParent();
    // Each parent goes on the left, since the inner place is applied first.
    for (const Node* above = _parent; above; above = above->_parent) place = above->toParent() * place;
    return place;
}

Rect Node::box() const { return toParent().apply(Rect{0, 0, _size.width, _size.height}); }

Rect Node::contentBox() const {
    Rect all{0, 0, _size.width, _size.height};
    // Hidden children don't count, and each child brings the boxes of its own children along.
    for (const Ref<Node>& child : _children)
        if (child->_visible) all = all.united(child->toParent().apply(child->contentBox()));
    return all;
}

bool Node::isHit(Point screen) const {
    Point own = fromScreen(screen);
    // A node without a size of its own is hit where its visible content lies.
    return _size.width > 0 && _size.height > 0 ? Rect{0, 0, _size.width, _size.height}.contains(own)
                                               : contentBox().contains(own);
}

// ---- time

Node* Node::onFrame(Callback<void(float)> handler) {
    extras().onFrame = std::move(handler);
    updateTicking();
    return this;
}

void Node::needsUpdate(bool to) {
    _needsUpdate = to;
    updateTicking();
}

Node* Node::run(Ref<Action> action) {
    if (!action) return this;
    // The action begins at its first tick, not here.
    extras().actions.push_back({std::move(action), 0, false});
    updateTicking();
    return this;
}

void Node::stopActions() {
    if (!_extras) return;
    // They are only marked as stopped, because tick may be walking over this very list; it erases
    // them when it is through. Until then action() and hasActions() pass over them.
    for (Extras::Run& run : _extras->actions) run.action->stop();
    updateTicking();
}

void Node::stopAction(int tag) {
    if (!_extras) return;
    for (Extras::Run& run : _extras->actions)
        if (run.action->tag() == tag) run.action->stop();
    updateTicking();
}

Action* Node::action(int tag) const {
    if (!_extras) return nullptr;
    for (const Extras::Run& run : _extras->actions)
        if (run.action->tag() == tag && !run.action->isStopped()) return run.action.get();
    return nullptr;
}

bool Node::hasActions() const {
    return _extras && std::any_of(_extras->actions.begin(), _extras->actions.end(),
                                  [](const Extras::Run& run) { return !run.action->isStopped(); });
}

Node* Node::onEnter(Callback<void()> handler) {
    extras().onEnter = std::move(handler);
    return this;
}

Node* Node::onExit(Callback<void()> handler) {
    extras().onExit = std::move(handler);
    return this;
}

void Node::updateTicking() {
    // The index is -1 outside the list. Whoever changes one of these conditions has to call this
    // again.
    bool wants = _running && (_needsUpdate || (_extras && (_extras->onFrame || !_extras->actions.empty())));
    if (wants == (_ticking >= 0)) return;
    Scene& scene = the<Scene>();
    if (wants) {
        _ticking = int(scene._ticking.size());
        scene._ticking.push_back(this);
    } else {
        scene._ticking[std::size_t(_ticking)] = nullptr;
        scene._holes = true;
        _ticking = -1;
    }
}

void Node::tick(float dt, bool actions) {
    // A handler may drop the last reference to the node while it is at work.
    Ref<Node> held = this;
    // The flag parts two passes: one for update and the frame handler, the other for actions.
    if (!actions) {
        if (_needsUpdate) update(dt);
        if (_extras && _extras->onFrame && _running) _extras->onFrame(dt);
        return;
    }
    if (!_extras) return;
    // The count is taken beforehand, so actions added meanwhile wait for the next tick. The min
    // covers a list that has become shorter, and a node that has left the scene stops here.
    for (std::size_t i = 0, count = _extras->actions.size(); i < std::min(count, _extras->actions.size()) && _running;
         ++i) {
        // Held by a reference of its own, as the list may grow and move its entries.
        Ref<Action> action = _extras->actions[i].action;
        if (action->isStopped()) continue;
        if (!std::exchange(_extras->actions[i].begun, true)) action->begin(*this);
        float time = _extras->actions[i].time += dt;
        // The last step is cut to the duration: an action of 1 second that stands at .95 gets
        // exactly 1 after a dt of .1, and is told that it is done.
        bool done = time >= action->duration();
        action->at(*this, done ? action->duration() : time, done);
        if (done) action->stop();
    }
    std::erase_if(_extras->actions, [](const Extras::Run& run) { return run.action->isStopped(); });
    updateTicking();
}

// ---- touches

Node* Node::onTouch(Callback<Claim(const TouchEvent&)> handler) {
    extras().onTouch = std::move(handler);
    return this;
}

Node* Node::onTap(Callback<void(Node*)> handler) {
    extras().onTap = std::move(handler);
    return this;
}

Node* Node::touchable(bool to) {
    _touchable = to;
    return this;
}

Node* Node::swallow(bool to) {
    _swallow = to;
    return this;
}

Node* Node::keepDrags(bool to) {
    _keepDrags = to;
    return this;
}

bool Node::takesTouches() const { return _extras && (_extras->onTouch || _extras->onTap); }

bool Node::touch(const TouchEvent& event) {
    if (!_extras) return false;
    bool claims = _extras->onTap.isAlive();
    // The handler stands first in the condition, so it is called even when the tap has already
    // claimed the touch.
    if (_extras->onTouch.isAlive()) claims = _extras->onTouch(event).claims || claims;
    // Asked again, because the touch handler may have taken the tap handler away.
    if (_extras->onTap && event.isTap() && !event.scrolling && isHit(event.at)) _extras->onTap(this);
    return claims;
}

// ---- drawing

Paint Node::ownPaint(const Paint& from) const {
    Paint paint = from;
    // The tint replaces the one passed in, while opacity multiplies: 51 of 255 leaves a fifth of
    // the alpha. Grey from above can't be undone.
    paint.tint = _color;
    paint.alpha = from.alpha * _opacity / 255;
    paint.grey = from.grey || _grey;
    return paint;
}

void Node::drawAll(Canvas& canvas, const Affine& parent, const Paint& paint) {
    if (!_visible) return;
    Affine place = parent * toParent();
    if (_children.empty()) {
        draw(canvas, place, ownPaint(paint));
        return;
    }
    Paint inner = paint;
    // Children see this node's opacity only when it cascades, and its grey only when that was set
    // for all.
    if (_cascadeOpacity) inner.alpha *= _opacity / 255;
    inner.grey = paint.grey || _greyAll;
    // Children of negative order lie behind the node's own drawing, the others in front of it.
    drawChildren(canvas, place, inner, true);
    draw(canvas, place, ownPaint(paint));
    drawChildren(canvas, place, inner, false);
}

void Node::drawChildren(Canvas& canvas, const Affine& place, const Paint& paint, bool below) {
    // The sorted list is used, so a higher order is drawn later and covers a lower one.
    for (const Ref<Node>& child : children())
        if ((child->_z < 0) == below) canvas.node(child->_drawn, [&] { child->drawAll(canvas, place, paint); });
}

} // namespace zk
