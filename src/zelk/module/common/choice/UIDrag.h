#pragma once
#include "engine/Node.h"

#include <functional>
#include <vector>

namespace zk {

// A box that may hold one object, which can be dragged out of it.
class UIDragItem : public Object {
public:
    explicit UIDragItem(Node* box, Node* object = nullptr, int z = 1, int group = -1);

    Node* dragBox() const { return _box.get(); }
    Node* dragObj() const { return _object.get(); }
    UIDragItem* setDragObj(Node* object); // middle on middle; nothing empties the box
    // Makes objects like the one that it holds, for a box that keeps showing it while it is dragged; holds one at once.
    UIDragItem* setDragObjFun(std::function<Ref<Node>()> make);
    int getGroup() const { return _group; } // for the owner
    UIDragItem* setGroup(int group) { return _group = group, this; }
    UIDragItem* setZ(int z) { return _z = z, this; } // over the box, from the next object on

private:
    friend class UIDrag;
    Ref<Node> _box, _object;
    std::function<Ref<Node>()> _make;
    int _z, _group;
};

// Lets the player drag objects from box to box. It lies over the boxes, as large as the screen, and takes only touches
// that lift something. Whatever happens, each object ends in one box.
class UIDrag : public NodeOf<UIDrag> {
public:
    UIDrag();

    UIDragItem* addDragItem(Node* box, Node* object = nullptr, int group = -1, int z = 1);
    UIDragItem* addDragItem(UIDragItem* item);
    UIDragItem* find(const Node* box) const;
    UIDrag* addHinder(Node* hinder); // no drag begins on it
    void removeDragAll();            // the objects too

    bool isExchangeModel = false; // a drop on a full box swaps the two; else the object goes back
    bool isISOModel = false;      // the box keeps showing a copy meanwhile

    // All points are on the screen. `target` is nothing beside every box.
    Callback<bool(UIDragItem* item, Point at)> onDragUpBeforeEvent{}; // false: it stays
    Callback<void(UIDragItem* item, Point at)> onDragUpAfterEvent{};
    Callback<void(UIDragItem* item, Point at)> onDragMoveBeforeEvent{};
    Callback<void(UIDragItem* item, Node* object, Point at)> onDragMoveEvent{};
    Callback<bool(UIDragItem* item, UIDragItem* target, Point at)> onDragDownBeforeEvent{}; // false: it goes back
    Callback<void(UIDragItem* item, UIDragItem* target, Point at)> onDragDownAfterEvent{};
    Callback<void(UIDragItem* item, Point at)> onDragToSelfEvent{}; // a tap, too

    bool takesTouches() const override { return true; }
    bool isHit(Point) const override { return true; }
    bool touch(const TouchEvent& event) override;

private:
    bool lift(Point at);
    void move(Point at);
    void drop(Point at, bool cancelled);
    bool dropOn(UIDragItem& target, Point at);

    std::vector<Ref<UIDragItem>> _items;
    std::vector<Ref<Node>> _hinders;
    Ref<UIDragItem> _from;
    Ref<Node> _object;
    Point _grabbed; // from the object's place to the finger
    bool _dragging = false;
};

} // namespace zk
