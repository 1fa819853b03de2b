/*
 * Lets the player carry a node from one box to another. touch() turns the phases into lift(),
 * move() and drop(), and _from and _object, set by lift() and cleared when the drag is over, mark
 * one in progress. The object leaves its box's parent only at the first move. On release dropOn()
 * gives it to the target and a former occupant to the source; otherwise it goes back. Handlers may
 * call removeDragAll() in the middle, so _from is tested again after some of them.
 */
#include "module/common/choice/UIDrag.h"

#include "engine/Scene.h"

#include <algorithm>

namespace zk {
namespace {

constexpr float GhostOpacity = 150;

// From a node's place to its middle.
Point toMiddle(const Node& node) {
    Point anchor = node.ignoresAnchor() ? Point{} : node.anchor();
    return {node.width() * (.5f - anchor.x), node.height() * (.5f - anchor.y)};
}

} // namespace

UIDragItem::UIDragItem(Node* box, Node* object, int z, int group) : _box(box), _z(z), _group(group) {
    if (object) setDragObj(object);
}

UIDragItem* UIDragItem::setDragObj(Node* object) {
    // Holds the new object while the old one is let go. The same object again is not detached,
    // just put back in place.
    Ref<Node> held = object;
    if (_object && _object != held) _object->detach();
    _object = held;
    if (!object) return this;
    // Lines up the two middles whatever the anchors: a box 100 wide at x = 10 with anchor 0 and an
    // object with anchor .5 give 10 + 50 - 0 = 60.
    object->pos(_box->pos() + toMiddle(*_box) - toMiddle(*object));
    _box->parent()->addChild(object, _box->z() + _z);
    return this;
}

UIDragItem* UIDragItem::setDragObjFun(std::function<Ref<Node>()> make) {
    _make = std::move(make);
    return setDragObj(_make().get());
}

UIDrag::UIDrag() { size(the<Scene>().size()); }

UIDragItem* UIDrag::addDragItem(Node* box, Node* object, int group, int z) {
    return addDragItem(new UIDragItem(box, object, z, group));
}
UIDragItem* UIDrag::addDragItem(UIDragItem* item) { return _items.emplace_back(item).get(); }

UIDragItem* UIDrag::find(const Node* box) const {
    auto found = std::ranges::find_if(_items, [&](const auto& item) { return item->dragBox() == box; });
    return found == _items.end() ? nullptr : found->get();
}

UIDrag* UIDrag::addHinder(Node* hinder) {
    _hinders.emplace_back(hinder);
    return this;
}

void UIDrag::removeDragAll() {
    for (auto& item : _items) item->setDragObj(nullptr);
    _items.clear();
    _hinders.clear();
    removeChildren();
    _from = nullptr, _object = nullptr;
}

bool UIDrag::touch(const TouchEvent& event) {
    switch (event.phase) {
    case TouchEvent::Began: return lift(event.at);
    case TouchEvent::Moved: move(event.at); break;
    case TouchEvent::Ended: drop(event.at, false); break;
    case TouchEvent::Cancelled: drop(event.at, true); break;
    }
    return true;
}

bool UIDrag::lift(Point at) {
    if (_from || std::ranges::any_of(_hinders, [&](const auto& hinder) { return hinder->isHit(at); })) return false;
    auto found =
        std::ranges::find_if(_items, [&](const auto& item) { return item->dragObj() && item->dragBox()->isHit(at); });
    if (found == _items.end()) return false;
    Ref<UIDragItem> item = *found;
    if (onDragUpBeforeEvent && !onDragUpBeforeEvent(item.get(), at)) return false;
    _from = item, _object = item->_object, _dragging = false;
    // Keeps the distance between finger and object, so that it does not jump to the finger when
    // moved.
    _grabbed = fromScreen(at) - _object->parent()->toNode(_object->pos(), *this);
    onDragUpAfterEvent(item.get(), at);
    return true;
}

void UIDrag::move(Point at) {
    if (!_from) return;
    if (!_dragging) {
        onDragMoveBeforeEvent(_from.get(), at);
        if (!_from) return;
        _dragging = true;
        addChild(_object.get());
        if (isISOModel) {
            _object->opacity(GhostOpacity);
            // Let go first, or setDragObj() would detach the ghost just added above when the copy
            // takes its place.
            _from->_object = nullptr;
            if (_from->_make) _from->setDragObj(_from->_make().get());
        }
    }
    _object->pos(fromScreen(at) - _grabbed);
    onDragMoveEvent(_from.get(), _object.get(), at);
}

// Whether the object has found its place.
bool UIDrag::dropOn(UIDragItem& target, Point at) {
    Ref<Node> other = target._object;
    if (_from->_object == _object) _from->_object = nullptr;
    else _from->setDragObj(nullptr); // the copy
    // Cleared so that setDragObj() does not detach the former occupant, which goes to the source
    // below.
    target._object = nullptr;
    _object->opacity(255);
    target.setDragObj(_object.get());
    if (other) _from->setDragObj(other.get());
    // The maker goes with its object, so a box goes on making copies of what it now holds.
    if (isISOModel) {
        if (other) std::swap(target._make, _from->_make);
        else target._make = std::exchange(_from->_make, {});
    }
    onDragDownAfterEvent(_from.get(), &target, at);
    return true;
}

void UIDrag::drop(Point at, bool cancelled) {
    if (!_from) return;
    Ref<UIDragItem> from = _from;
    bool hit = false, done = false;
    // A copy, since a handler may empty _items during the loop.
    auto items = _items;
    if (!cancelled && from->dragBox()->isHit(at)) {
        onDragToSelfEvent(from.get(), at);
    } else if (!cancelled) {
        for (auto& target : items) {
            if (!target->dragBox()->isHit(at)) continue;
            hit = true;
            if (onDragDownBeforeEvent && !onDragDownBeforeEvent(from.get(), target.get(), at)) break;
            // Without exchange an occupied box is passed over, and another one under the same
            // point may still take the object.
            if (target->_object && !isExchangeModel) continue;
            done = dropOn(*target, at);
            break;
        }
    }
    if (!_from) return; // its owner has taken everything away
    if (!done) {
        // A null target tells that no other box was hit, also after a cancel or a release on the
        // object's own box.
        if (!hit) onDragDownBeforeEvent(from.get(), nullptr, at);
        _object->opacity(255);
        from->setDragObj(_object.get());
    }
    _from = nullptr, _object = nullptr;
}

} // namespace zk
