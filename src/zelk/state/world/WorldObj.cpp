/*
 * Works out which way figures face and where they are at a given moment. Nothing is moved step by
 * step: walkTo notes start, goal, starting time and duration, and getPosition derives the place
 * from the Clock whenever it is asked. A WorldObj keeps its facts in the ObjInfo that it holds, so
 * changes to that record show at once. Hero widens a reset so that his pathfinding and his pending
 * skill end with the walk.
 */
#include "state/world/WorldObj.h"

#include "state/player/RoleManager.h"
#include "state/world/TaskFindWayManager.h"
#include "state/world/WorldProcessManager.h"

#include <cmath>
#include <numbers>

namespace zk {
namespace {

constexpr int UsualSpeed = 300; // points a second
constexpr double Degrees = 180 / std::numbers::pi;

} // namespace

double ObjDirection::calculateAngle(double x1, double y1, double x2, double y2) {
    return std::atan2(y2 - y1, x2 - x1) * Degrees;
}

Point ObjDirection::calculatePointtWithAngle(Point from, double angle, double distance) {
    return {float(from.x + distance * std::cos(angle / Degrees)), float(from.y + distance * std::sin(angle / Degrees))};
}

int ObjDirection::towards(Point from, Point to) {
    // Straight right is angle 0, so 270 / 45 = 6 and the result is 7. Straight down gives 360 / 45
    // = 8, which the remainder folds back to direction 1.
    double fromSouth = 270 - calculateAngle(from.x, from.y, to.x, to.y); // clockwise
    return (int(std::lround(fromSouth / 45)) % 8 + 8) % 8 + 1;
}

ObjInfo::ObjInfo(ObjRecord own, int kind) : record(std::move(own)), category(kind) {
    if (!record.speed) record.speed = UsualSpeed;
    // Without a maximum both become 1000, even if hp was given.
    if (!record.maxHp) record.maxHp = record.hp = 1000;
    if (!record.direction) record.direction = ObjDirection::SOUTH;
}

ObjInfo::ObjInfo(const ObjLayout& layout)
    : ObjInfo(
          ObjRecord{
              .objId = layout.ObjId, .objType = layout.ObjType, .objName = layout.ObjName, .pos = {layout.X, layout.Y}},
          layout.Category) {
    leftTime = layout.LeftTime;
    alwaysRender = layout.AlwaysRender;
}

void ObjInfo::attachObjInfo(const ObjInfo& other) {
    // Only the record is taken over; category, leftTime and the drawing settings stay as they
    // were.
    if (other._given.empty()) record = other.record;
    for (const auto& take : other._given) take(record);
}

WorldObj::WorldObj(Ref<ObjInfo> info) : _info(std::move(info)) {
    setPosition({_info->record.pos.x, _info->record.pos.y});
}

void WorldObj::setPosition(Point at) {
    _from = _to = at;
    _time = 0;
    _info->record.pos = {at.x, at.y};
}

void WorldObj::walkTo(Point to, int speed) {
    // Read before _to and _time change, or a turn in mid-walk would start from a wrong point. The
    // record's pos keeps its old value until setPosition.
    _from = getPosition();
    _to = to;
    _start = the<Clock>().running();
    _time = distance(_from, to) / std::max(1, speed ? speed : _info->record.speed);
    face(to);
}

void WorldObj::face(Point to) {
    if (Point from = getPosition(); from != to) _info->record.direction = ObjDirection::towards(from, to);
}

double WorldObj::arrivesIn() const { return _time <= 0 ? 0 : std::max(0., _start + _time - the<Clock>().running()); }

Point WorldObj::getPosition() const {
    double left = arrivesIn();
    // Of a walk of 600 points in 2 seconds, 1.5 are left after half a second: the place is 0.75 of
    // the way back from _to.
    return left <= 0 ? _to : _to + (_from - _to) * float(left / _time);
}

int WorldObj::getAction() const {
    if (the<Clock>().running() < _actionEnd) return _action;
    return isWalking() ? ObjAction::RUN : ObjAction::STAND;
}

void WorldObj::act(int action, double seconds) {
    _action = action;
    _actionEnd = the<Clock>().running() + seconds;
}

void WorldObj::reset(std::string_view) { stop(); }

std::int64_t WorldObj::getFiled(std::string_view name) const {
    auto found = _fields.find(name);
    return found == _fields.end() ? 0 : found->second;
}

void Hero::reset(std::string_view reason) {
    // Both must end as well, since a pending approach would soon send him walking again.
    the<TaskFindWayManager>().stopFindWay();
    the<WorldProcessManager>().getObjSkillProcessor().cancel();
    WorldObj::reset(reason);
}

int Hero::getMServerId() const {
    const PlayerRecord* human = the<RoleManager>().getHumanData();
    return human ? human->getCurServerId() : 0;
}

} // namespace zk
