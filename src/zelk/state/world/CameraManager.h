#pragma once
#include "core/Processable.h"
#include "state/world/WorldObj.h"

#include <optional>
#include <set>

namespace zk {

// What the view of the world looks at: the hero, until somebody points it elsewhere.
class CameraManager : public Disposable {
public:
    // Moves there in that time and calls back, also for an object that is gone. It goes on following the object.
    void lookToObj(const ObjId& objId, double time, Callback<void()> done = {});
    void lookToPoint(float x, float y, double time, Callback<void()> done = {});
    void followHero(); // at once

    Point position() const; // of what stands in the middle now

private:
    void start(double time, Callback<void()> done);
    Point goal() const;

    ObjId _obj; // empty for the hero
    std::optional<Point> _point;
    Point _from;
    double _start = 0, _time = 0;
};

// Kinds of objects that are not to be seen.
class ViewManager : public Disposable {
public:
    void hideCategory(int category, bool hide); // those that come later as well
    bool isHidden(int category) const { return _hidden.contains(category); }

private:
    std::set<int> _hidden;
};

class SelectorManager : public Disposable {
public:
    void objUnSelected(); // nobody is selected any longer
};

} // namespace zk
