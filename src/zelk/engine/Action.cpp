/*
 * Builds the animations of nodes. begin lets an action read the node's state, and at sets the
 * state for a time since then; done asks for the exact end, whatever the time. Change and Moment
 * work on the node itself, while Sequence, Together, Eased and Repeated hold other actions and
 * hand them their times, stops and shifts. Progress is stored in the action objects, so one object
 * can't serve two runs at once. The functions at the end put these classes together.
 */
#include "engine/Action.h"

#include "engine/Node.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <limits>
#include <numbers>

namespace zk {
namespace {

constexpr float Pi = std::numbers::pi_v<float>;

// A share of 1 gives the target itself, since the sum could miss it by a rounding error.
float mix(float from, float to, float share) { return share == 1 ? to : from + (to - from) * share; }
Point mix(Point from, Point to, float share) { return {mix(from.x, to.x, share), mix(from.y, to.y, share)}; }

using Curve = float (*)(float);

// Four parabolas, each with its own lowest point: t = .5 falls into the second, is .045 away from
// its middle and gives about .766.
float bounceOut(float t) {
    constexpr float Steep = 7.5625f;
    if (t < 1 / 2.75f) return Steep * t * t;
    float back = t < 2 / 2.75f ? 1.5f : t < 2.5f / 2.75f ? 2.25f : 2.625f;
    float height = t < 2 / 2.75f ? .75f : t < 2.5f / 2.75f ? .9375f : .984375f;
    t -= back / 2.75f;
    return Steep * t * t + height;
}

// Each curve as it starts slowly; "out" is the same seen from its end, "inOut" both halves.
struct EaseKind {
    std::string_view name;
    Curve in;
};
// The empty name fits every text, so that a plain "in", "out" or "inout" eases by the square.
constexpr EaseKind EaseKinds[] = {
    {"sine", [](float t) { return 1 - std::cos(t * Pi / 2); }},
    {"quad", [](float t) { return t * t; }},
    {"cubic", [](float t) { return t * t * t; }},
    {"back", [](float t) { return t * t * (2.70158f * t - 1.70158f); }},
    {"bounce", [](float t) { return 1 - bounceOut(1 - t); }},
    {"elastic",
     [](float t) { return t <= 0 || t >= 1 ? t : -std::exp2(10 * (t - 1)) * std::sin((t - 1.075f) * 2 * Pi / .3f); }},
    {"", [](float t) { return t * t; }},
};

// Only the letters of text are made small, so start has to be given in small letters.
bool startsWith(std::string_view text, std::string_view start) {
    return text.size() >= start.size() &&
           std::equal(start.begin(), start.end(), text.begin(), [](char a, char b) { return a == std::tolower(b); });
}

enum class EaseEnd { None, In, Out, InOut };
// The rest of the name has to be exactly an ending: "inquad" gives None.
EaseEnd easeEnd(std::string_view name) {
    if (startsWith(name, "inout") && name.size() == 5) return EaseEnd::InOut;
    if (startsWith(name, "in") && name.size() == 2) return EaseEnd::In;
    if (startsWith(name, "out") && name.size() == 3) return EaseEnd::Out;
    return EaseEnd::None;
}

// With the square, Out at .25 gives 1 - .75 * .75 = .4375, and InOut at .75 gives 1 - .25 / 2 =
// .875. For None the curve isn't called, so it may be null.
float easeBy(Curve in, EaseEnd end, float t) {
    switch (end) {
    case EaseEnd::In: return in(t);
    case EaseEnd::Out: return 1 - in(1 - t);
    case EaseEnd::InOut: return t < .5f ? in(2 * t) / 2 : 1 - in(2 - 2 * t) / 2;
    default: return t;
    }
}

// A kind counts only if a valid ending follows its name. An unknown name gives a null curve and
// None, which callers take as no easing.
std::pair<Curve, EaseEnd> findEase(std::string_view name) {
    for (const EaseKind& kind : EaseKinds)
        if (startsWith(name, kind.name))
            if (EaseEnd end = easeEnd(name.substr(kind.name.size())); end != EaseEnd::None) return {kind.in, end};
    return {nullptr, EaseEnd::None};
}

// Goes evenly from the state at its begin: `prepare` looks at the node and gives the function that sets a share.
class Change : public Action {
public:
    using Set = std::function<void(Node&, float share)>;
    // A negative time counts as 0. prepare isn't called before begin, so an action that waits in a
    // sequence starts from the state that the earlier steps left.
    Change(float time, std::function<Set(Node&)> prepare) : _prepare(std::move(prepare)) {
        _duration = std::max(0.f, time);
    }
    void begin(Node& node) override { _set = _prepare(node); }
    // done sets the full share even if the time falls short. Without a duration the share stays 0
    // until then, which also avoids a division by zero.
    void at(Node& node, float time, bool done) override { _set(node, done ? 1 : _duration > 0 ? time / _duration : 0); }

private:
    std::function<Set(Node&)> _prepare;
    Set _set;
};

Ref<Action> over(float time, std::function<Change::Set(Node&)> prepare) { return new Change(time, std::move(prepare)); }

// Takes the node along a way. It is told in the places that held when the action was made; since then the edge that
// the node is pinned to may have moved.
class Journey : public Change {
public:
    using Way = std::function<Point(Point now, float share)>;
    Journey(float time, std::function<Way(Point from)> plan)
        : Change(time, [this, plan = std::move(plan)](Node& node) -> Set {
              // The way is reckoned in the old places: the shift is taken off the node's place
              // before and added to the result after. If the goal is x = 100 and the edge moves by
              // 10 on the way, the node ends at 110.
              return [this, way = plan(node.pos() - _shift)](Node& n, float share) {
                  n.pos(way(n.pos() - _shift, share) + _shift);
              };
          }) {}
    // Shifts add up, and may come before the action begins as well as while it runs.
    void shift(Point by) override { _shift = _shift + by; }

private:
    Point _shift;
};

Ref<Action> along(float time, std::function<Journey::Way(Point from)> plan) {
    return new Journey(time, std::move(plan));
}

// Happens at one moment, once.
class Moment : public Action {
public:
    explicit Moment(std::function<void(Node&)> happen) : _happen(std::move(happen)) {}
    // Calls before done are ignored, so the action depends on whoever runs it to send done once in
    // a run.
    void at(Node& node, float, bool done) override {
        if (done) _happen(node);
    }

private:
    std::function<void(Node&)> _happen;
};

class Sequence : public Action {
public:
    explicit Sequence(std::vector<Ref<Action>> steps) : _steps(std::move(steps)) {
        // Empty steps are dropped, so a caller can leave one out by giving nothing.
        std::erase_if(_steps, [](const Ref<Action>& step) { return !step; });
        for (const Ref<Action>& step : _steps) _duration += step->duration();
    }
    void begin(Node&) override { _index = 0, _start = 0, _begun = false; }
    void at(Node& node, float time, bool done) override {
        // One call may pass several steps, and time left over goes to the next: with steps of 1
        // and 2 seconds, a time of 1.25 ends the first and gives the second .25. A step may stop
        // the sequence, so that is asked before each one.
        while (_index < _steps.size() && !isStopped()) {
            Ref<Action> step = _steps[_index];
            // A step begins only when its turn comes, and once, so that it reads the node as the
            // step before left it.
            if (!std::exchange(_begun, true)) step->begin(node);
            float end = _start + step->duration();
            // What stands at the very end waits for the full time, also when an easing is there early.
            bool over = done || (time >= end && end < _duration);
            step->at(node, over ? step->duration() : time - _start, over);
            if (!over) return;
            _start = end, _begun = false, ++_index;
        }
    }
    void stop() override {
        Action::stop();
        // All steps are told, because a running one may be in a loop of its own that looks at its
        // own isStopped.
        for (const Ref<Action>& step : _steps) step->stop();
    }
    void shift(Point by) override {
        // Steps that haven't begun are shifted too, since their goals were also told in the old
        // places.
        for (const Ref<Action>& step : _steps) step->shift(by);
    }

private:
    std::vector<Ref<Action>> _steps;
    std::size_t _index = 0;
    float _start = 0;
    bool _begun = false;
};

class Together : public Action {
public:
    explicit Together(std::vector<Ref<Action>> actions) {
        for (Ref<Action>& action : actions) {
            if (!action) continue;
            // The longest action sets the duration of the whole.
            _duration = std::max(_duration, action->duration());
            _running.push_back({std::move(action), false});
        }
    }
    void begin(Node& node) override {
        for (Part& part : _running) {
            // Cleared here so that the same actions can run again, as in another round of
            // Repeated.
            part.over = false;
            part.action->begin(node);
        }
    }
    void at(Node& node, float time, bool done) override {
        for (std::size_t i = 0; i < _running.size() && !isStopped(); ++i) {
            Part& part = _running[i];
            if (part.over) continue;
            // A shorter action ends at its own time, while the longest ones wait for done. With 1
            // and 3 seconds, a time of 1.2 gives the first its final state, and later calls pass
            // over it.
            part.over = done || (time >= part.action->duration() && part.action->duration() < _duration);
            part.action->at(node, part.over ? part.action->duration() : time, part.over);
        }
    }
    void stop() override {
        Action::stop();
        for (Part& part : _running) part.action->stop();
    }
    void shift(Point by) override {
        for (Part& part : _running) part.action->shift(by);
    }

private:
    struct Part {
        Ref<Action> action;
        bool over;
    };
    std::vector<Part> _running;
};

class Eased : public Action {
public:
    // Easing changes the pace within the duration but not its length.
    Eased(Action* inner, Curve in, EaseEnd end) : _inner(inner), _in(in), _end(end) { _duration = inner->duration(); }
    void begin(Node& node) override { _inner->begin(node); }
    void at(Node& node, float time, bool done) override {
        // The time is held within the duration, but the eased share may leave 0 to 1: "backin"
        // half-way gives about -.09, so the inner action gets a time before its start.
        float share = _duration > 0 ? easeBy(_in, _end, std::clamp(time / _duration, 0.f, 1.f)) : 1;
        _inner->at(node, done ? _duration : share * _duration, done);
    }
    void stop() override {
        Action::stop();
        _inner->stop();
    }
    void shift(Point by) override { _inner->shift(by); }

private:
    Ref<Action> _inner;
    Curve _in;
    EaseEnd _end;
};

// Each round ends exactly where it should before the next one begins there.
class Repeated : public Action {
public:
    // A count of 0 stands for endless, with an infinite duration.
    Repeated(Action* inner, int count) : _inner(inner), _count(count) {
        _duration = count > 0 ? inner->duration() * float(count) : std::numeric_limits<float>::infinity();
    }
    void begin(Node& node) override {
        _round = 0;
        _inner->begin(node);
    }
    void at(Node& node, float time, bool done) override {
        float length = _inner->duration();
        int rounds = 0;
        // Finishes the rounds that have passed, except the last one, which waits for done. With 3
        // rounds of 1 second, a time of 2.5 ends two and gives the third .5; done at that time
        // would end the third as well.
        while (!isStopped() && (_count == 0 || _round < _count - 1) && (done || time >= length * float(_round + 1))) {
            _inner->at(node, length, true);
            // The end of a round can run a function that stops this action, and then no new round
            // may begin.
            if (isStopped()) return;
            // Beginning again reads the node anew, so a repeated moveBy goes on from where the
            // last round ended.
            _inner->begin(node);
            ++_round;
            if (length <= 0 && ++rounds > 0 && !done) return; // without a length one round a frame
        }
        if (!isStopped()) _inner->at(node, done ? length : time - length * float(_round), done);
    }
    void stop() override {
        Action::stop();
        _inner->stop();
    }
    void shift(Point by) override { _inner->shift(by); }

private:
    Ref<Action> _inner;
    int _count;
    int _round = 0;
};

} // namespace

// An unknown name gives the share back unchanged.
float eased(std::string_view name, float share) {
    auto [in, end] = findEase(name);
    return easeBy(in, end, share);
}

Ref<Action> Action::ease(std::string_view name) {
    auto [in, end] = findEase(name);
    // With an unknown name the action stays as it is, without a wrapper.
    if (!in) return this;
    Ref<Action> made = new Eased(this, in, end);
    // The wrapper takes the inner action's tag, because it is the one that is handed on from here.
    made->tag(_tag);
    return made;
}
Ref<Action> Action::times(int count) {
    // At least 1, because Repeated takes 0 for endless.
    Ref<Action> made = new Repeated(this, std::max(1, count));
    made->tag(_tag);
    return made;
}
Ref<Action> Action::forever() {
    Ref<Action> made = new Repeated(this, 0);
    made->tag(_tag);
    return made;
}

Ref<Action> moveTo(float time, Point to) {
    return along(time, [to](Point from) { return [=](Point, float share) { return mix(from, to, share); }; });
}
Ref<Action> moveBy(float time, Point by) {
    // The goal is fixed when the move begins, as the node's place then plus the way.
    return along(time, [by](Point from) { return [=](Point, float share) { return mix(from, from + by, share); }; });
}
Ref<Action> moveXTo(float time, float x) {
    return along(time, [x](Point from) {
        // Only x is set and y is handed back as it is now, so a moveYTo can run at the same time.
        return [=](Point now, float share) { return Point{mix(from.x, x, share), now.y}; };
    });
}
Ref<Action> moveYTo(float time, float y) {
    return along(time, [y](Point from) {
        return [=](Point now, float share) { return Point{now.x, mix(from.y, y, share)}; };
    });
}
Ref<Action> curveTo(float time, Point control1, Point control2, Point to) {
    return along(time, [=](Point from) {
        return [=](Point, float t) {
            float s = 1 - t;
            // A cubic Bézier curve. The control points are places, not distances from the start;
            // half-way the four points weigh 1/8, 3/8, 3/8 and 1/8.
            return from * (s * s * s) + control1 * (3 * s * s * t) + control2 * (3 * s * t * t) + to * (t * t * t);
        };
    });
}
static Journey::Way jump(Point from, Point to, float height, int jumps) {
    return [=](Point, float share) {
        // The part of the present jump that is done. With 2 jumps a share of .25 gives .5, where 4
        // * .5 * .5 = 1 reaches the full height; at 0 the node is on the straight line.
        float hop = std::fmod(share * float(jumps), 1.f);
        Point at = mix(from, to, share);
        return Point{at.x, share == 1 ? to.y : at.y + height * 4 * hop * (1 - hop)};
    };
}
Ref<Action> jumpBy(float time, Point by, float height, int jumps) {
    return along(time, [=](Point from) { return jump(from, from + by, height, jumps); });
}
Ref<Action> jumpTo(float time, Point to, float height, int jumps) {
    return along(time, [=](Point from) { return jump(from, to, height, jumps); });
}
Ref<Action> scaleTo(float time, float to) { return scaleTo(time, to, to); }
Ref<Action> scaleTo(float time, float x, float y) {
    return over(time, [x, y](Node& node) {
        return [from = Point{node.scaleX(), node.scaleY()}, x, y](Node& n, float share) {
            n.scale(mix(from.x, x, share), mix(from.y, y, share));
        };
    });
}
Ref<Action> rotateTo(float time, float degrees) {
    return over(time, [degrees](Node& node) {
        // Goes straight through the numbers and doesn't look for the shorter way: from 350 to 10
        // it turns back by 340 degrees.
        return [from = node.rotation(), degrees](Node& n, float share) { n.rotation(mix(from, degrees, share)); };
    });
}
Ref<Action> rotateBy(float time, float degrees) {
    return over(time, [degrees](Node& node) {
        return [from = node.rotation(), degrees](Node& n, float share) { n.rotation(from + degrees * share); };
    });
}
Ref<Action> turnTo(float time, float degrees) {
    return over(time, [degrees](Node& node) {
        return [from = node.turn(), degrees](Node& n, float share) { n.turn(mix(from, degrees, share)); };
    });
}
Ref<Action> fadeTo(float time, float opacity) {
    return over(time, [opacity](Node& node) {
        return [from = node.opacity(), opacity](Node& n, float share) { n.opacity(mix(from, opacity, share)); };
    });
}
Ref<Action> fadeIn(float time) {
    // Starts at 0 whatever the node's opacity is, unlike fadeOut, which starts from the present
    // one.
    return over(time, [](Node&) { return [](Node& n, float share) { n.opacity(255 * share); }; });
}
Ref<Action> fadeOut(float time) { return fadeTo(time, 0); }
Ref<Action> delay(float time) {
    // Changes nothing; only its duration counts, as a pause in a sequence.
    return over(time, [](Node&) { return [](Node&, float) {}; });
}
Ref<Action> show() {
    return new Moment([](Node& node) { node.visible(true); });
}
Ref<Action> hide() {
    return new Moment([](Node& node) { node.visible(false); });
}
Ref<Action> call(Callback<void()> function) {
    return new Moment([function](Node&) { function(); });
}
Ref<Action> removeSelf() {
    return new Moment([](Node& node) { node.remove(); });
}
Ref<Action> detachSelf() {
    return new Moment([](Node& node) { node.detach(); });
}
Ref<Action> change(float time, float from, float to, Callback<void(float)> function) {
    // The node isn't touched; the function gets each value, and exactly `to` at the end.
    return over(time, [=](Node&) { return [=](Node&, float share) { function(mix(from, to, share)); }; });
}
Ref<Action> sequence(std::vector<Ref<Action>> steps) { return new Sequence(std::move(steps)); }
Ref<Action> together(std::vector<Ref<Action>> actions) { return new Together(std::move(actions)); }

} // namespace zk
