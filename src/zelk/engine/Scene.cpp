/*
 * Hands touches, keys and frame ticks to the nodes of one tree, and draws it. A touch that begins
 * gathers the nodes under it from the topmost down; those that claim it are kept in a Way, which
 * gets the later phases of the same finger until it ends or is cancelled. Handlers may change the
 * touches, the key handlers or the tick list while they are called, so the loops work on copies or
 * indices and look things up again.
 */
#include "engine/Scene.h"

#include "base/Clock.h"
#include "engine/EditBox.h"

#include <algorithm>

namespace zk {

Scene::Scene() : _root(new Node) {
    _root->size(1280, 720);
    _root->name("scene");
    _root->_running = true;
}

Scene::~Scene() {
    // Members are destroyed in reverse order, so _root would outlive _ticking, _ways and _keys;
    // the children leave while these still exist.
    _root->removeChildren();
    _root->_running = false;
}

// In whole points: half ones blur texts, and make pictures a pixel too wide.
Size Scene::sizeFor(int pixelWidth, int pixelHeight) {
    float width = float(std::max(1, pixelWidth)), height = float(std::max(1, pixelHeight));
    // Wide screens keep 720 points of height, the others 1280 of width: 2400 × 1080 pixels become
    // 1600 × 720, and 1024 × 768 become 1280 × 960.
    return width * 720 >= height * 1280 ? Size{std::round(720 * width / height), 720}
                                        : Size{1280, std::round(1280 * height / width)};
}

void Scene::resize(Size points) {
    _root->size(points);
    _root->keepPlaces();
    onResized();
    redraw();
}

// The topmost node comes first: children over their parent, then itself, then those that lie under it.
void Scene::collect(Node* node, Point at, std::vector<Ref<Node>>& found) {
    if (!node->visible()) return;
    bool letsIn = node->letsTouchesIn(at);
    const auto& children = node->children();
    // Takes the children to be sorted by z: from here on they lie over the node, those before it
    // under it.
    auto lowest =
        std::find_if(children.begin(), children.end(), [](const Ref<Node>& child) { return child->z() >= 0; });
    if (letsIn)
        for (auto child = children.end(); child != lowest;) collect((--child)->get(), at, found);
    if (node->takesTouches() && node->touchable() && node->isHit(at)) found.push_back(node);
    if (letsIn)
        for (auto child = lowest; child != children.begin();) collect((--child)->get(), at, found);
}

static bool lies(const Node* inside, const Node* outside) {
    for (const Node* node = inside; node; node = node->parent())
        if (node == outside) return true;
    return false;
}

void Scene::begin(Way& way, Point at) {
    std::vector<Ref<Node>> found;
    collect(_root.get(), at, found);
    Node* swallower = nullptr;
    for (const Ref<Node>& node : found) {
        if (!node->isRunning() || !node->touchable()) continue;
        // Below a swallowed touch only the lists are left that the swallower lies in.
        if (swallower && (!node->scrollsWithTouches() || !lies(swallower, node.get()))) continue;
        // Up to and including the swallower; isSecondTap compares this list with what lies there
        // later.
        if (!swallower) way.asked.emplace_back(node.get());
        bool claims = node->touch({TouchEvent::Began, at, at, node.get(), way.finger, false, swallower != nullptr});
        if (!claims) continue;
        way.claimers.push_back({node, swallower != nullptr});
        if (swallower || !node->swallows()) continue;
        swallower = node.get();
        if (node->keepsDrags()) return;
    }
}

double Scene::sinceLastTouch() const { return the<Clock>().running() - _touchedAt; }

bool Scene::isSecondTap(Point at) const {
    constexpr double Within = .35; // seconds
    constexpr float Reach = 40;
    const auto& [first, since, asked] = _lastTap;
    if (the<Clock>().running() - since >= Within || distance(at, first) >= Reach) return false;
    std::vector<Ref<Node>> found;
    // Looks at the place of the first tap, not of this one. If a button swallowed that tap and has
    // gone, what lay below it is found now but wasn't asked then, so the answer is true.
    collect(_root.get(), first, found);
    for (const Ref<Node>& node : found) {
        auto known = std::ranges::find(asked, node.get(), &Weak<Node>::get);
        if (known == asked.end()) return true;
        if (known + 1 == asked.end()) return false; // it kept the first one, too
    }
    return false;
}

void Scene::touch(TouchEvent::Phase phase, Point at, int finger) {
    ++_touches;
    handOut(phase, at, finger);
    --_touches;
}

void Scene::handOut(TouchEvent::Phase phase, Point at, int finger) {
    auto found = std::find_if(_ways.begin(), _ways.end(), [finger](const Way& way) { return way.finger == finger; });
    if (phase == TouchEvent::Began) {
        // This erases the finger's old way, so found must not be used in the rest of this branch.
        if (found != _ways.end()) touch(TouchEvent::Cancelled, at, finger);
        _touchedAt = the<Clock>().running();
        if (finger >= 0) { // turning the wheel is no touch
            // No way is kept, so the later phases of this finger find none and are dropped.
            if (isSecondTap(at)) return;
            EditBox::touchBegins(at);
        }
        Way way;
        way.finger = finger;
        way.start = at;
        // The way joins _ways only after begin, so startScrolling reaches it through this pointer
        // meanwhile. The outer one is put back because a handler may begin a touch of its own.
        Way* outer = std::exchange(_beginning, &way);
        begin(way, at);
        _beginning = outer;
        _ways.push_back(std::move(way));
        return;
    }
    if (found == _ways.end()) return;
    // The handlers may begin and end touches themselves.
    std::vector<Way::Claimer> claimers = found->claimers;
    Point start = found->start;
    if (TouchEvent{phase, at, start}.isTap()) _lastTap = {start, the<Clock>().running(), found->asked};
    for (const Way::Claimer& claimer : claimers) {
        // Looked up anew for each claimer: one called before may have ended the touch or turned it
        // into a scroll, and those after it must hear so.
        auto way =
            std::find_if(_ways.begin(), _ways.end(), [finger](const Way& other) { return other.finger == finger; });
        bool scrolling = way != _ways.end() && way->scrolling && way->scroller != claimer.node.get();
        if (claimer.node->isRunning() && claimer.node->takesTouches())
            claimer.node->touch({phase, at, start, claimer.node.get(), finger, scrolling, claimer.borrowed});
    }
    if (phase != TouchEvent::Moved) std::erase_if(_ways, [finger](const Way& way) { return way.finger == finger; });
}

void Scene::startScrolling(int finger, Node* scroller) {
    auto mark = [&](Way& way) {
        if (way.finger == finger && !way.scrolling) way.scrolling = true, way.scroller = scroller;
    };
    if (_beginning) mark(*_beginning);
    for (Way& way : _ways) mark(way);
}

void Scene::wheel(Point at, float dx, float dy) {
    constexpr int Finger = -1; // no real one
    touch(TouchEvent::Began, at, Finger);
    touch(TouchEvent::Moved, {at.x + dx * .5f, at.y + dy * .5f}, Finger);
    touch(TouchEvent::Moved, {at.x + dx, at.y + dy}, Finger);
    // Cancelled rather than ended, so that a ScrollView drops its speed and sees no tap.
    touch(TouchEvent::Cancelled, {at.x + dx, at.y + dy}, Finger);
}

void Scene::key(int code) {
    std::erase_if(_keys, [](const KeyHandler& entry) { return !entry.node.get(); });
    std::vector<KeyHandler> keys = _keys;
    for (auto entry = keys.rbegin(); entry != keys.rend(); ++entry) {
        Ref<Node> node = entry->node.get();
        if (node && node->isRunning() && entry->handler(code).claims) return;
    }
}

void Scene::onKey(Node* node, Callback<Claim(int)> handler) {
    // A node has one handler at most. Setting it again makes it the first to be asked, and an
    // empty one only removes it.
    std::erase_if(_keys, [node](const KeyHandler& entry) { return !entry.node.get() || entry.node.get() == node; });
    if (handler) _keys.push_back({node, std::move(handler)});
}

void Scene::tickAll(float dt, bool actions) {
    // By index and with the count taken first: nodes added by a tick may move the array, and they
    // wait for the next pass.
    for (std::size_t at = 0, count = _ticking.size(); at < count; ++at)
        if (_ticking[at]) _ticking[at]->tick(dt, actions);
}

void Scene::updateActions(float dt) { tickAll(dt * timeScale, true); }

void Scene::updateNodes(float dt) {
    tickAll(dt, false);
    if (!std::exchange(_holes, false)) return;
    std::erase(_ticking, nullptr);
    // Each node keeps its index in this list, which closing the holes may have shifted.
    for (std::size_t at = 0; at < _ticking.size(); ++at) _ticking[at]->_ticking = int(at);
}

bool Scene::isMoving() const {
    return std::any_of(_ticking.begin(), _ticking.end(), [](const Node* node) { return node != nullptr; });
}

void Scene::draw(Canvas& canvas) {
    _changed = false;
    canvas.node(_root->_drawn, [&] { _root->drawAll(canvas, {}, {}); });
}

} // namespace zk
