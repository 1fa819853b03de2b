#pragma once
#include "engine/Node.h"

namespace zk {

class Sprite9;

// A window onto content that is larger than it. The content's origin is the upper left corner of what it holds: rows
// are placed downward from there. Dragging past an end springs back.
class ScrollView : public NodeOf<ScrollView> {
public:
    enum Direction { Vertical = 1, Horizontal = 2, Both = 3 };
    explicit ScrollView(Size view, Direction direction = Vertical);

    Node* content() const { return _content.get(); }
    // How far the content has been scrolled from its start, taken as given; clampScroll brings it back into its range.
    ScrollView* scroll(Point to);
    Point scroll() const { return _scroll; }
    ScrollView* scrollTo(Point to, float time, Callback<void()> done = {});
    ScrollView* clampScroll();
    ScrollView* toStart() { return stopScrolling(), scroll({0, 0}); }
    ScrollView* toEnd() { return stopScrolling(), scroll(range()); }
    void stopScrolling();
    Point range() const;                // the farthest scroll
    virtual Size contentExtent() const; // of everything that the content holds
    ScrollView* contentSize(Size to);   // told, in place of measured; {} measures again

    ScrollView* draggable(bool to); // taps still work
    ScrollView* bounces(bool to);
    ScrollView* showBar(bool to);

    // began, moved, ended by the finger; scrollEnd once it rests; clicked for a tap without a drag.
    struct Event { enum Kind { Began, Moved, Ended, ScrollEnd, Clicked } kind; Point at; };
    ScrollView* onScroll(Callback<void(const Event&)> handler);

    bool takesTouches() const override { return true; }
    bool touch(const TouchEvent& event) override;
    bool letsTouchesIn(Point screen) const override;
    bool scrollsWithTouches() const override { return true; }

protected:
    void drawAll(Canvas& canvas, const Affine& parent, const Paint& paint) override;
    void draw(Canvas& canvas, const Affine& place, const Paint& paint) override;
    void update(float dt) override;
    void resized() override;
    virtual void scrolled() {}           // the content stands elsewhere
    virtual void clicked(Point) {}       // on the screen
    Direction _direction;

private:
    void place();
    void moveBy(Point way);
    void tell(Event::Kind kind, Point at);
    float over(float value, float most) const; // how far beyond its range
    void drawBar(Canvas& canvas, const Affine& place, const Paint& paint);

    Ref<Node> _content;
    Size _toldSize;
    Point _scroll, _speed, _last, _from, _goal;
    float _glide = 0, _glideTime = 0, _barTime = 0;
    double _lastTime = 0;
    Callback<void(const Event&)> _onScroll;
    Callback<void()> _glided;
    bool _held = false, _dragging = false, _draggable = true, _bounces = true, _showBar = true;
};

} // namespace zk
