#pragma once
#include "core/Processable.h"
#include "events/World.h"
#include "protocol/Player.h"
#include "protocol/World.h"
#include "state/world/WorldObj.h"

#include <set>

namespace zk {

struct GCObjFollowersNotify;
struct GCObjMountNotify;

// The scene around the player, and who is in it.
class GameWorld : public Object {
public:
    int getWorldId() const { return _worldId; }
    WorldConfig* getWorldCfg() const;
    Hero* getHero() const { return _hero.get(); } // nothing before the first scene
    ObjId getHeroId() const { return _hero ? _hero->getObjId() : ObjId(); }
    WorldObj* getHeroCloned() const { return getObj("hero_clone"); }
    WorldObj* getObj(const ObjId& id) const;
    const std::map<ObjId, Ref<WorldObj>>& getObjs() const { return _objs; } // the hero as well
    bool isOwnSide(const WorldObj& obj) const;                              // in a battle that has sides
    // The nearest living foe among the monsters to a point, maybe only of a kind.
    WorldObj* nearestMonster(Point from, std::uint32_t objType = 0) const;

    WorldObj* addObj(Ref<ObjInfo> info); // the world keeps a description of its own
    void removeObj(const ObjId& id);

private:
    friend class WorldManager;
    int _worldId = 0;
    Ref<Hero> _hero;
    std::map<ObjId, Ref<WorldObj>> _objs;
};

// Takes the hero from scene to scene and keeps what the server tells about them. Orders come as events.
class WorldManager : public BaseManager {
public:
    void registerAll(bool isRegister) override;
    void clear() override;

    GameWorld& getQuarnel() const { return *_world; } // empty before the first scene
    Hero* getHero() const { return _world->getHero(); }
    WorldObj* getObj(const ObjId& id) const { return _world->getObj(id); }
    WorldObj* addObj(Ref<ObjInfo> info);
    void removeObj(const ObjId& id) { onRemoveObjs({id}); }
    WorldConfig* getWorldCfg(int sceneId) const;

    void enterWorld(const EnterWorldEvent& where);
    void enterByGate(const ObjId& gate); // he arrives at the gateway that leads back
    void walkHero(Point to);             // as the player wishes, which ends what the hero was about to do
    void walk(Point to);                 // as part of an order; he stays within the scene
    Point within(Point at) const;
    void cancelOrders();             // he no longer walks to a place or after somebody
    void selectObj(const ObjId& id); // nobody for an empty one
    void leaveNpc();                 // before whom he stands

    // Hit points, as the server tells them or as the client's own fights leave them.
    void setHp(WorldObj& obj, std::int64_t hp);
    void die(WorldObj& obj);
    void changed(); // for the view

private:
    void onGCEnterSceneRsp(const GCEnterSceneRsp& scene);
    void onGCObjEnterNotify(const GCObjEnterNotify& notify);
    void onGCObjLeaveNotify(const GCObjLeaveNotify& notify);
    void onGCObjStatusNotify(const GCObjStatusNotify& notify);
    void onGCObjMountNotify(const GCObjMountNotify& notify);
    void onGCObjFollowersNotify(const GCObjFollowersNotify& notify);
    void onGCSetPosNotify(const GCSetPosNotify& notify);
    void onGCPlayerAttrBroadcast(const GCPlayerAttrBroadcast& notify);
    void onGCPlayerDataUpdata(const GCPlayerDataUpdata& update);
    void onGCFullHpNotify(const GCFullHpNotify& notify);
    void onGCUseSkillNotify(const GCUseSkillNotify& notify);
    void onGCPlayerDeadNotify(const GCPlayerDeadNotify& killer);
    void onGCPlayerReliveRsp(const GCPlayerReliveRsp& alive);
    void onGCPickItemRsp(const GCPickItemRsp& picked);
    void onEnterWorld(const EnterWorldEvent& where);
    void onLockWorld(const LockWorldEvent& event);
    void onAddObjs(const std::vector<Ref<ObjInfo>>& objs);
    void onMoveObjs(const std::vector<ObjMove>& moves);
    void onRemoveObjs(const std::vector<ObjId>& ids);
    void onTurnObj(const ObjDirectionEvent& event);
    void onStrikeBack();

    void layOut(GameWorld& world);
    void heroIsHurt();
    void endHostility();
    void takeAttrs(WorldObj& obj, const PropMap& attrs);

    Ref<GameWorld> _world = new GameWorld;
    std::set<std::string, std::less<>> _locks;
    ObjId _caster;       // player who has just used a skill near the hero
    double _castAt = -1; // when
    ObjId _attacker;     // who has hurt the hero, while that is told
};

} // namespace zk
