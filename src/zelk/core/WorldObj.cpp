/*
 * Computes where things are and which way they face. A walk is stored as start, goal, starting
 * time and duration, and getPosition() derives the place from the clock, so nothing has to be
 * updated while something moves. The record's pos changes only in setPosition(), not during a
 * walk.
 */
#include "core/WorldObj.h"
#include <cmath>
#include <numbers>

namespace zk {
namespace {

constexpr int UsualSpeed = 300; // points a second
constexpr double Degrees = 180 / std::numbers::pi;

} // namespace

double ObjDirection::calculateAngle(double x1, double y1, double x2, double y2) { return std::atan2(y2 - y1, x2 - x1) * Degrees; }

Point ObjDirection::calculatePointtWithAngle(Point from, double angle, double distance) {
    return {float(from.x + distance * std::cos(angle / Degrees)), float(from.y + distance * std::sin(angle / Degrees))};
}

int ObjDirection::towards(Point from, Point to) {
    double fromSouth = 270 - calculateAngle(from.x, from.y, to.x, to.y); // clockwise
    // Rounds to the nearest eighth of a turn: due east is 0 degrees, so 270 / 45 = 6 and the
    // result is 7, EAST. Due south gives 360 / 45 = 8, which wraps to 0 and becomes 1.
    return (int(std::lround(fromSouth / 45)) % 8 + 8) % 8 + 1;
}

ObjInfo::ObjInfo(ObjRecord own, int kind) : record(std::move(own)), category(kind) {
    if (!record.speed) record.speed = UsualSpeed;
    // A missing maximum replaces hp too, so the two fit together.
    if (!record.maxHp) record.maxHp = record.hp = 1000;
    if (!record.direction) record.direction = ObjDirection::SOUTH;
}

ObjInfo::ObjInfo(const ObjLayout& layout) : ObjInfo(ObjRecord{.objId = layout.ObjId, .objType = layout.ObjType, .objName = layout.ObjName, .pos = {layout.X, layout.Y}}, layout.Category) {}

WorldObj::WorldObj(Ref<ObjInfo> info) : _info(std::move(info)) { setPosition({_info->record.pos.x, _info->record.pos.y}); }

void WorldObj::setPosition(Point at) {
    _from = _to = at;
    _time = 0;
    _info->record.pos = {at.x, at.y};
}

void WorldObj::walkTo(Point to) {
    // Read before the other fields change, so a new order in mid-walk starts from where the object
    // is now.
    _from = getPosition();
    _to = to;
    _start = the<Clock>().running();
    // 600 points at a speed of 300 take 2 seconds; the max keeps a speed below 1 from dividing by
    // zero or giving a negative time.
    _time = distance(_from, to) / std::max(1, _info->record.speed);
    if (_time > 0) _info->record.direction = ObjDirection::towards(_from, to);
}

double WorldObj::arrivesIn() const { return std::max(0., _start + _time - the<Clock>().running()); }

Point WorldObj::getPosition() const {
    double left = arrivesIn();
    if (_time <= 0 || left <= 0) return _to;
    // With 0.5 of 2 seconds left, the object is a quarter of the way short of its goal.
    return _to + (_from - _to) * float(left / _time);
}

} // namespace zk
