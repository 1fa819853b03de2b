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
    ScrollView* toEnd();
    // After it has been filled anew. It stays where it is read as long as it shows the same, which numbers tell where
    // it can be something else. Anything else, or what was out of sight meanwhile, is shown from its start, and it says
    // true: the page may know a better place.
    template <class... Numbers> bool show(Numbers... what) { return showThat({std::int64_t(what)...}); }
    void stopScrolling();
    Point range() const;                // the farthest scroll
    virtual Size contentExtent() const; // of everything that the content holds
    ScrollView* contentSize(Size to);   // told, in place of measured; {} measures again

    ScrollView* draggable(bool to); // taps still work
    ScrollView* bounces(bool to);
    ScrollView* showBar(bool to);

    // Began and ended by the finger; moved by it, by a throw or a spring; scrollEnd once it rests; clicked for a tap
    // without a drag. A scroll that is set while it moves holds.
    struct Event {
        enum Kind { Began, Moved, Ended, ScrollEnd, Clicked } kind;
        Point at;
    };
    ScrollView* onScroll(Callback<void(const Event&)> handler);

    bool takesTouches() const override { return true; }
    bool touch(const TouchEvent& event) override;
    bool letsTouchesIn(Point screen) const override;
    bool scrollsWithTouches() const override { return true; }
    Rect contentBox() const override { return {0, 0, width(), height()}; } // more can't be seen

protected:
    void drawAll(Canvas& canvas, const Affine& parent, const Paint& paint) override;
    void draw(Canvas& canvas, const Affine& place, const Paint& paint) override;
    void update(float dt) override;
    void resized() override;
    void exiting() override;
    virtual void scrolled() {} // the content stands elsewhere
    virtual void filled(bool isOther) { isOther ? toStart() : clampScroll(); }
    virtual void clicked(Point) {} // on the screen
    // What lies before the view has become longer by so much: what is seen stays where it is.
    void shift(Point by);
    bool isGliding() const { return _glideTime > 0; }
    void glideOnTo(Point goal) { _goal = goal; } // which has moved meanwhile
    Direction _direction;

private:
    bool showThat(std::vector<std::int64_t> what);
    void place();
    void glide(float dt);
    void drift(float dt);
    void begin(const TouchEvent& event, Point own);
    void drag(const TouchEvent& event, Point own, Point start);
    void letGo(const TouchEvent& event);
    void moveBy(Point way);
    void tell(Event::Kind kind, Point at);
    float over(float value, float most) const; // how far beyond its range
    void drawBar(Canvas& canvas, const Affine& place, const Paint& paint);

    Ref<Node> _content;
    Size _toldSize;
    std::optional<std::vector<std::int64_t>> _shown;
    Point _scroll, _speed, _last, _from, _goal, _touched;
    float _glide = 0, _glideTime = 0, _barTime = 0;
    double _lastTime = 0;
    Callback<void(const Event&)> _onScroll;
    Callback<void()> _glided;
    int _finger = 0; // that holds it; others don't move it
    bool _held = false, _dragging = false, _moving = false, _draggable = true, _bounces = true, _showBar = true;
};

} // namespace zk
