#include "state/battle/GangBattleManager.h"

#include "core/Date.h"
#include "core/Tables.h"
#include "tables/Battle.h"

#include <algorithm>

namespace zk {

bool GangBattleManager::isOpenDay() const {
    const LigeanceConfig* war = require<LigeanceConfig>().find(1);
    int weekday = Date().getDayOfWeek();
    return war && std::ranges::any_of(war->day, [weekday](int day) { return day % 7 == weekday; });
}

} // namespace zk
