#include "core/Processable.h"
#include "events/Combat.h"
#include "events/World.h"
#include "loaddata/Question.h"
#include "module/ModuleManager.h"
#include "state/task/TaskManager.h"
#include "state/world/TaskFindWayManager.h"
#include "state/world/WorldObj.h"

namespace zk {

namespace {
constexpr std::string_view Host = "60105"; // in the city

// Who comes to him for a task isn't examined.
bool isAskedForTask() { return the<TaskManager>().taskWith(ObjId(Host)) != nullptr; }
} // namespace

// The scholar who holds the quiz: the hero walks up to him when he is tapped, and is then shown in.
class QuestionHost : public BaseManager {
public:
    void registerAll(bool isRegister) override {
        addEvent(EventName::MAP_SHOW_TARGET_HEADER_EVENT, &QuestionHost::onSelected, isRegister);
        addEvent(EventName::HERO_ARRIVED, &QuestionHost::onArrived, isRegister);
    }

private:
    void onSelected(const TargetEvent& target) {
        if (target.objInfo && target.objInfo->getObjId() == Host && !isAskedForTask())
            walkHere({.toObjId = ObjId(Host)});
    }
    void onArrived(const FindWayEvent& way) {
        if (way.toObjId == Host && !isAskedForTask())
            the<ModuleManager>().open(QuestionEnterData{.ObjId = way.toObjId});
    }
};
ZK_MANAGER(QuestionHost)

} // namespace zk
