#pragma once
#include "base/Callback.h"
#include "base/Geometry.h"

#include <string_view>
#include <vector>

namespace zk {

class Node;

// Something that a node does over time. Made by the words below and started with Node::run; it begins on the next
// frame and ends exactly on its target:
//
//     panel->run(sequence({moveTo(0.3f, {0, 0})->ease("backOut"), call({this, &ShopModule::onShown})}));
//
// An action belongs to one run.
class Action : public Object {
public:
    // "in", "out", "inOut", and "sine", "back", "bounce", "elastic", "quad", "cubic" with In, Out or InOut behind;
    // capitals count for nothing and an unknown name is an even pace. It may cover a whole sequence.
    Ref<Action> ease(std::string_view name);
    Ref<Action> times(int count);
    Ref<Action> forever();
    Action* tag(int to) {
        _tag = to;
        return this;
    }
    int tag() const { return _tag; }

    float duration() const { return _duration; }
    virtual void begin(Node&) {}
    // How it stands some seconds after its begin. `done` comes once, with its full time over.
    virtual void at(Node& node, float time, bool done) = 0;
    virtual void stop() { _stopped = true; } // what it would still have called is not called
    virtual void shift(Point) {}             // the edge that the node is pinned to has moved by that
    bool isStopped() const { return _stopped; }

protected:
    float _duration = 0;

private:
    int _tag = 0;
    bool _stopped = false;
};

Ref<Action> moveTo(float time, Point to);
Ref<Action> moveBy(float time, Point by);
Ref<Action> moveXTo(float time, float x); // leaves y as it is
Ref<Action> moveYTo(float time, float y);
Ref<Action> curveTo(float time, Point control1, Point control2, Point to);
Ref<Action> jumpBy(float time, Point by, float height, int jumps = 1);
Ref<Action> jumpTo(float time, Point to, float height, int jumps = 1);
Ref<Action> scaleTo(float time, float to);
Ref<Action> scaleTo(float time, float x, float y);
Ref<Action> rotateTo(float time, float degrees);
Ref<Action> rotateBy(float time, float degrees);
Ref<Action> turnTo(float time, float degrees); // about the vertical axis
Ref<Action> fadeTo(float time, float opacity);
Ref<Action> fadeIn(float time);  // from 0, whatever the opacity was
Ref<Action> fadeOut(float time); // from the present opacity
Ref<Action> delay(float time);
Ref<Action> show();
Ref<Action> hide();
Ref<Action> call(Callback<void()> function);
Ref<Action> removeSelf();
Ref<Action> detachSelf();
Ref<Action> change(float time, float from, float to, Callback<void(float value)> function); // any value over time
Ref<Action> sequence(std::vector<Ref<Action>> steps);
Ref<Action> together(std::vector<Ref<Action>> actions);

// How far an easing has come at a share of the time, both from 0 to 1; it may overshoot.
float eased(std::string_view name, float share);

} // namespace zk
