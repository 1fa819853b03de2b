#pragma once
#include "core/Processable.h"
#include "core/WorldObj.h"
#include "events/World.h"
#include "protocol/World.h"

namespace zk {

// The scene around the player, and who is in it.
class GameWorld : public Object {
public:
    int getWorldId() const { return _worldId; }
    Hero* getHero() const { return _hero.get(); } // nothing before the first scene
    ObjId getHeroId() const { return _hero ? _hero->getObjId() : ObjId(); }
    WorldObj* getObj(const ObjId& id) const;
    const std::map<ObjId, Ref<WorldObj>>& getObjs() const { return _objs; } // the hero as well

    WorldObj* addObj(Ref<ObjInfo> info);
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
    void clear();

    GameWorld& getQuarnel() const { return *_world; } // empty before the first scene
    Hero* getHero() const { return _world->getHero(); }
    WorldConfig* getWorldCfg(int sceneId) const;
    void enterWorld(const EnterWorldEvent& where);
    void walkHero(Point to); // he stays within the scene
    void selectObj(const ObjId& id); // nobody for an empty one

private:
    void onGCEnterSceneRsp(const GCEnterSceneRsp& scene);
    void onGCObjEnterNotify(const GCObjEnterNotify& notify);
    void onGCObjLeaveNotify(const GCObjLeaveNotify& notify);
    void onGCObjStatusNotify(const GCObjStatusNotify& notify);
    void onGCSetPosNotify(const GCSetPosNotify& notify);
    void onFindWay(const FindWayEvent& way);
    void onAddObjs(const std::vector<Ref<ObjInfo>>& objs);
    void onMoveObjs(const std::vector<ObjMove>& moves);
    void onRemoveObjs(const std::vector<ObjId>& ids);
    void changed();

    Ref<GameWorld> _world = new GameWorld;
    FindWayEvent _wayAfterEntry; // the rest of a walk that leads through another scene
};

} // namespace zk
