/*
 * Runs one of two waits by the step's function name: a plain timer, or a level that is checked at
 * once and then on each level change.
 */
#include "events/Role.h"
#include "module/modules/GuideModule/GuideBase.h"
#include "state/player/RoleManager.h"

namespace zk {

// Waits `time` seconds, or until the player reaches `level`.
class GuideDelay : public GuideBase {
protected:
    void begin() override;

private:
    void guideDelayTime() { delayEndItem(tagged("guide_delay_time"), object().time.value_or(0)); }
    void guideDelayLevel();
    void onLevel(const RoleValueEvent& change) {
        if (change.newValue >= object().level) endItem();
    }
};
ZK_CLASS(GuideDelay)

void GuideDelay::begin() {
    static constexpr Function<GuideDelay> Functions[] = {{"DelayTime", &GuideDelay::guideDelayTime},
                                                         {"DelayLevel", &GuideDelay::guideDelayLevel}};
    runFunction(Functions);
}

void GuideDelay::guideDelayLevel() {
    // Asked before listening: a player already at 30, for a step that wants 30, might get no
    // further change to end it.
    if (the<RoleManager>().getLevel() >= object().level) delayEndItem(tagged("Guide_Delay_Level"));
    else addEvent(EventName::ROLE_LEVEL_CHANGE_EVENT, &GuideDelay::onLevel, true);
}

} // namespace zk
