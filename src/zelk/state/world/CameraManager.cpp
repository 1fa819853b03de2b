/*
 * Works out, whenever it is asked, which point of the world is in the middle of the view. A look
 * sets a goal and a time, and position() blends from where the view stood towards where the goal
 * is now, so a moving object is still met. The small managers at the end pass hidden kinds and the
 * selection on to WorldManager.
 */
#include "state/world/CameraManager.h"

#include "state/world/TargetManager.h"
#include "state/world/WorldManager.h"

namespace zk {
namespace {
constexpr std::string_view DoneTimer = "CameraManager_done";
}

void CameraManager::start(double time, Callback<void()> done) {
    // Reads the old goal and times, so it comes before they change, and callers set a new goal
    // only after start().
    _from = position();
    _start = the<Clock>().running();
    _time = std::max(0., time);
    the<SchedulerCaller>().addCaller(DoneTimer, {this, [done] { done(); }}, 1, _time);
}

void CameraManager::lookToObj(const ObjId& objId, double time, Callback<void()> done) {
    start(time, std::move(done));
    _obj = objId;
    _point.reset();
}

void CameraManager::lookToPoint(float x, float y, double time, Callback<void()> done) {
    start(time, std::move(done));
    _point = Point{x, y};
}

void CameraManager::followHero() {
    _obj.clear();
    _point.reset();
    _time = 0;
}

Point CameraManager::goal() const {
    if (_point) return *_point;
    const WorldObj* obj = the<WorldManager>().getObj(_obj);
    if (!obj) obj = the<WorldManager>().getHero();
    return obj ? obj->getPosition() : Point();
}

Point CameraManager::position() const {
    double passed = the<Clock>().running() - _start;
    // With 0.5 of 2 seconds passed, it is a quarter of the way. A time of 0 takes the first branch
    // and is never divided by.
    return passed >= _time ? goal() : _from + (goal() - _from) * float(passed / _time);
}

void ViewManager::hideCategory(int category, bool hide) {
    if (hide) _hidden.insert(category);
    else _hidden.erase(category);
    the<WorldManager>().changed();
}

void SelectorManager::objUnSelected() { the<WorldManager>().selectObj(""); }

} // namespace zk
