#pragma once
#include "core/Processable.h"
#include "events/Combat.h"

namespace zk {

class WorldObj;

// Casts the hero's skills: sees to the cooldown and the target, and walks him into reach.
class ObjSkillProcessor : public Disposable {
public:
    // False when it can't be cast now. Without a target a skill of the bar is cast on the spot.
    bool attack(int skillType, int level);
    bool attackCustom(int skillType, int level, std::string_view noTargetText = {}); // tells the text without a target
    bool isReady(int skillType) const;
    bool isBusy() const;                       // in a cast, or on the way to one
    void cancel();                             // he no longer runs after somebody
    WorldObj* target() const;                  // whom he would hit now
    bool hasJustStruck(const ObjId& id) const; // who falls now has fallen to him
    void clearCooldown(const std::vector<int>& skills);

private:
    struct Order {
        int skillType = 0, level = 0;
        ObjId target;
    };
    bool canCast(int skillType) const;
    bool begin(int skillType, int level, WorldObj* target);
    void approach();
    void cast(const Order& order, WorldObj* target);
    void hurtLocal(WorldObj& target);

    Order _order; // that he runs for, skillType 0 for none
    std::map<int, double> _readyAt;
    double _castEnd = 0;
    ObjId _struck; // whom the last cast was for
};

// The leap that takes the hero out of danger.
class ExtremeMoveProcessor : public Disposable {
public:
    bool jumpForward();

private:
    double _readyAt = 0;
};

class WorldProcessManager : public BaseManager {
public:
    void registerAll(bool isRegister) override;

    ObjSkillProcessor& getObjSkillProcessor() { return *_skills; }
    ExtremeMoveProcessor& getExtremeMoveProcessor() { return *_moves; }

private:
    void clearCooldown(const std::vector<int>& skills) { _skills->clearCooldown(skills); }

    Ref<ObjSkillProcessor> _skills = new ObjSkillProcessor;
    Ref<ExtremeMoveProcessor> _moves = new ExtremeMoveProcessor;
};

} // namespace zk
