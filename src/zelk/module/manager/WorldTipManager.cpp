/*
 * Makes a number such as "e+250" that rises by 80 while it fades within a second and then removes
 * itself, and sends it out by event with the id of its object.
 */
#include "module/manager/WorldTipManager.h"

#include "engine/Action.h"
#include "engine/DigitText.h"
#include "events/World.h"

namespace zk {
namespace {

constexpr float Rise = 80, Time = 1;

} // namespace

void WorldTipManager::showEXPEffect(const ObjId& objId, std::int64_t exp) {
    Ref<DigitText> tip = new DigitText("e+" + std::to_string(exp), NumCol::ADDEXP);
    tip->anchor(.5f, 0)->run(sequence({together({moveBy(Time, {0, Rise}), fadeOut(Time)->ease("in")}), removeSelf()}));
    the<EventManager>().dispatchEvent(EventName::MAP_ADD_OBJ_DISPLAY, ObjDisplayEvent{.objId = objId, .node = tip});
}

} // namespace zk
