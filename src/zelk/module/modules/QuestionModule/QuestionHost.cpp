#include "core/Processable.h"
#include "events/Combat.h"
#include "events/World.h"
#include "loaddata/Question.h"
#include "module/ModuleManager.h"
#include "state/world/WorldObj.h"

namespace zk {

namespace {
constexpr std::string_view Host = "60105"; // in the city
}

// The scholar who holds the quiz: the hero walks up to him when he is tapped, and is then shown in.
class QuestionHost : public BaseManager {
public:
    void registerAll(bool isRegister) override {
        addEvent(EventName::MAP_SHOW_TARGET_HEADER_EVENT, &QuestionHost::onSelected, isRegister);
        addEvent(EventName::HERO_ARRIVED, &QuestionHost::onArrived, isRegister);
    }

private:
    void onSelected(const TargetEvent& target) {
        if (target.objInfo && target.objInfo->getObjId() == Host)
            the<EventManager>().dispatchEvent(EventName::MAP_FIND_WAY_TO_OBJ, FindWayEvent{.toObjId = ObjId(Host)});
    }
    void onArrived(const FindWayEvent& way) {
        if (way.toObjId == Host) the<ModuleManager>().open(QuestionEnterData{.ObjId = way.toObjId});
    }
};
ZK_MANAGER(QuestionHost)

} // namespace zk
