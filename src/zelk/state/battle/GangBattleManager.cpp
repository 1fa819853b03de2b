/*
 * Decides from the table's weekdays and the state of a function whether the territory war or the
 * siege has the day.
 */
#include "state/battle/GangBattleManager.h"

#include "core/Date.h"
#include "core/Tables.h"
#include "protocol/CopyDef.h"
#include "state/player/FuncManager.h"
#include "tables/Battle.h"

#include <algorithm>

namespace zk {

bool GangBattleManager::isOpenDay() const {
    const LigeanceConfig* war = require<LigeanceConfig>().find(1);
    int weekday = Date().getDayOfWeek();
    // The remainder turns a 7 in the table into weekday 0, and leaves 1 to 6 as they are.
    return war && std::ranges::any_of(war->day, [weekday](int day) { return day % 7 == weekday; });
}

bool GangBattleManager::isHeldToday(int activity) const {
    if (activity != CopyDef::COPY_ID_SIEGE && activity != CopyDef::Copy_ID_LIGEAN) return true;
    bool isWarDay = the<FuncManager>().getFuncState(Function) && isOpenDay();
    // On a war day the siege gives true == false, so it is not held.
    return isWarDay == (activity == CopyDef::Copy_ID_LIGEAN);
}

} // namespace zk
