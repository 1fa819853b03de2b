#pragma once
#include "base/Clock.h"
#include "base/Geometry.h"
#include "base/Instance.h"
#include "protocol/Combat.h"
#include "protocol/ObjDef.h"
#include "tables/World.h"

#include <functional>
#include <map>

namespace zk {

namespace ObjDirection {
double calculateAngle(double x1, double y1, double x2, double y2); // degrees, counter-clockwise from the right
Point calculatePointtWithAngle(Point from, double angle, double distance);
int towards(Point from, Point to);
} // namespace ObjDirection

// What is known about something in the world, before or after it is there.
class ObjInfo : public Object {
public:
    ObjInfo() = default;
    explicit ObjInfo(ObjRecord record, int category = 0);
    explicit ObjInfo(const ObjLayout& layout);

    const ObjId& getObjId() const { return record.objId; }
    const std::string& getObjName() const { return record.objName; }
    int getLevel() const { return record.level; }

    // Fields that are set one by one are all that such an info knows: attachObjInfo takes only them over. An info made
    // of a whole record is taken over whole.
    template <class T> ObjInfo& set(T ObjRecord::*field, std::type_identity_t<T> value) {
        record.*field = value;
        _given.push_back([field, value](ObjRecord& other) { other.*field = value; });
        return *this;
    }
    void attachObjInfo(const ObjInfo& other);
    void setCalculateLocal(bool local) { calculateLocal = local; }

    ObjRecord record;
    int category = ObjCategory::HUMAN;
    int leftTime = 0;            // seconds that it counts down, 0 for none
    bool alwaysRender = false;   // also drawn while it is off the screen
    bool calculateLocal = false; // no server knows it: the client fights for it
    std::string picture{};       // that shows a thing without a figure, with its name at its foot
    float scale = 1;             // of how it is drawn

private:
    std::vector<std::function<void(ObjRecord&)>> _given;
};

// Something in the world: a player, a monster, a thing. It walks in a straight line; where it is follows from the
// clock.
class WorldObj : public Object {
public:
    explicit WorldObj(Ref<ObjInfo> info);

    const Ref<ObjInfo>& info() const { return _info; }
    const ObjId& getObjId() const { return _info->record.objId; }
    const std::string& getObjName() const { return _info->record.objName; }
    std::uint32_t getObjType() const { return _info->record.objType; } // of a monster its kind
    int getCategory() const { return _info->category; }
    int getLevel() const { return _info->record.level; }
    std::int64_t getHp() const { return _info->record.hp; }
    std::int64_t getMaxHp() const { return _info->record.maxHp; }
    std::map<int, BuffRecord>& getBuffers() { return _buffs; }
    bool isDeath() const { return _info->record.status == ObjStatus::DEAD; }

    Point getPosition() const;
    void setPosition(Point at);
    void walkTo(Point to, int speed = 0); // 0 for its own
    void stop() { setPosition(getPosition()); }
    bool isWalking() const { return arrivesIn() > 0; }
    int direction() const { return _info->record.direction; }
    void face(Point to);
    double arrivesIn() const; // seconds, 0 when it stands

    int getAction() const;                       // as ObjAction names them
    void act(int action, double seconds);        // in place of standing
    virtual void reset(std::string_view reason); // drops what it is about to do

    void setAlwaysRender(bool on) { _info->alwaysRender = on; }
    void updateFiled(std::string_view name, std::int64_t value) {
        _fields[std::string(name)] = value;
    } // what its sign shows
    std::int64_t getFiled(std::string_view name) const;

private:
    Ref<ObjInfo> _info;
    Point _from, _to;
    double _start = 0, _time = 0;
    int _action = ObjAction::STAND;
    double _actionEnd = 0;
    std::map<int, BuffRecord> _buffs;
    std::map<std::string, std::int64_t, std::less<>> _fields;
};

// The player's own figure.
class Hero : public WorldObj {
public:
    using WorldObj::WorldObj;
    void reset(std::string_view reason) override;       // stops his walk and his attack
    bool isLock() const { return locked || isDeath(); } // may not act now
    bool isBodyShift() const { return bodyShift; }      // is changed into something else
    bool isInCage() const { return inCage; }
    bool isShenQi() const { return shenQi; } // carries the divine weapon or rides the beast
    int getMountId() const { return mountId; }
    int getMServerId() const; // server that he belongs to

    bool locked = false, bodyShift = false, inCage = false, shenQi = false;
    int mountId = 0;
};

} // namespace zk
