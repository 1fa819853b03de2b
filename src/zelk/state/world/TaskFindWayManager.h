#pragma once
#include "core/Processable.h"
#include "events/World.h"
#include "protocol/World.h"
#include "tables/World.h"

#include <optional>

namespace zk {

// Walks the hero to where he is sent, through the gateways of other scenes too, and lets him fly there.
class TaskFindWayManager : public BaseManager {
public:
    void registerAll(bool isRegister) override;
    void clear() override;

    void find(WayTarget target); // walks there, and attacks on arrival where auto-fight is allowed
    void findWay(const std::optional<FindWayEvent>& way); // findWay(task.way()) walks to where a task is done
    void flyway(std::optional<WayTarget> target = {}, int line = 0); // without one to the last place that he walked to
    void goOnIn(int sceneId, MapPos to, FindWaySelect selectData);   // once the scene that is being entered is there
    void stopFindWay(int count = 0);
    void resetOldFindInfo() { _last = {}; }
    bool isOnWay() const { return _way.worldId != 0; }

private:
    void onFindWay(const FindWayEvent& way);
    void onEntered();
    void onPlaced() { _waitsUntil = 0; }
    void start(const FindWayEvent& way);
    void step();
    void walkOn();
    bool goThroughGate();
    void arrive();
    void goThrough(const WorldObj& gate);

    FindWayEvent _way; // present one; worldId 0 for none
    WayTarget _last;
    double _waitsUntil = 0; // for the next scene
};

// He walks there, in the scene that he is in.
void walkHere(FindWayEvent way);
void fightAt(MapPos place);                               // and fights what he meets
void sendHero(std::string_view reason, FindWayEvent way); // letting go of his present fight

// The way from one scene to another through gateways: the next gateway, nothing where none leads there.
const ObjLayout* nextGateway(int fromScene, int toScene);
int sceneBehind(const ObjId& gateway); // the id of a gateway ends with the scene that it leads to

} // namespace zk
