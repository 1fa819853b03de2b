#pragma once
#include "base/Clock.h"
#include "base/Geometry.h"
#include "base/Instance.h"
#include "protocol/Combat.h"
#include "tables/World.h"
#include <map>

namespace zk {

// Eight directions, clockwise from south.
namespace ObjDirection {
enum : int { SOUTH = 1, SOUTH_WEST, WEST, NORTH_WEST, NORTH, NORTH_EAST, EAST, SOUTH_EAST };
double calculateAngle(double x1, double y1, double x2, double y2); // degrees, counter-clockwise from the right
Point calculatePointtWithAngle(Point from, double angle, double distance);
int towards(Point from, Point to);
} // namespace ObjDirection

namespace ObjAction {
enum : int { STAND = 2, RUN = 3, ATTACK = 4, HURT = 5 };
}
namespace ObjCategory {
enum : int { HUMAN = 1, MONSTER = 2, NPC = 3, COLLECT = 4, GATE = 5, MARKER = 7 };
}
namespace ObjStatus {
enum : int { NORMAL = 0, DEAD = 8 };
}

// What is known about something in the world, before or after it is there.
class ObjInfo : public Object {
public:
    ObjInfo() = default;
    explicit ObjInfo(ObjRecord record, int category = 0);
    explicit ObjInfo(const ObjLayout& layout);

    const ObjId& getObjId() const { return record.objId; }
    const std::string& getObjName() const { return record.objName; }
    int getLevel() const { return record.level; }

    ObjRecord record;
    int category = ObjCategory::HUMAN;
};

// Something in the world: a player, a monster, a thing. It walks in a straight line; where it is follows from the clock.
class WorldObj : public Object {
public:
    explicit WorldObj(Ref<ObjInfo> info);

    const Ref<ObjInfo>& info() const { return _info; }
    const ObjId& getObjId() const { return _info->record.objId; }
    const std::string& getObjName() const { return _info->record.objName; }
    std::uint32_t getObjType() const { return _info->record.objType; } // of a monster its kind
    int getCategory() const { return _info->category; }
    std::int64_t getHp() const { return _info->record.hp; }
    std::int64_t getMaxHp() const { return _info->record.maxHp; }
    std::map<int, BuffRecord>& getBuffers() { return _buffs; }
    bool isDeath() const { return _info->record.status == ObjStatus::DEAD; }

    Point getPosition() const;
    void setPosition(Point at);
    void walkTo(Point to);
    void stop() { setPosition(getPosition()); }
    bool isWalking() const { return getPosition() != _to; }
    int direction() const { return _info->record.direction; }
    double arrivesIn() const; // seconds, 0 when it stands

private:
    Ref<ObjInfo> _info;
    Point _from, _to;
    double _start = 0, _time = 0;
    std::map<int, BuffRecord> _buffs;
};

// The player's own figure.
class Hero : public WorldObj {
public:
    using WorldObj::WorldObj;
    bool isLock() const { return locked || isDeath(); } // may not act now
    bool isBodyShift() const { return bodyShift; }      // is changed into something else
    bool isInCage() const { return inCage; }
    bool isShenQi() const { return shenQi; } // carries the divine weapon or rides the beast

    bool locked = false, bodyShift = false, inCage = false, shenQi = false;
};

} // namespace zk
