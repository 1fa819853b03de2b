/*
 * Works out when the next territory war begins and puts that moment into words.
 */
#include "module/common/fight/TerritoryWarTime.h"

#include "core/Date.h"
#include "core/Language.h"
#include "core/SchedulerCaller.h"
#include "core/Tables.h"
#include "module/util/GameUtil.h"
#include "protocol/CopyDef.h"
#include "state/copy/CopyManager.h"
#include "tables/Battle.h"

namespace zk {

std::string nextTerritoryWar() {
    constexpr int OpenHour = 20;
    auto opens = GameUtil::getNextOpenTime(rowOrNone<LigeanceConfig>().day, OpenHour, 0);
    // A negative value is the time still to go, so subtracting it moves forward: server time 1000
    // and -300 give 1300.
    if (int left = the<CopyManager>().getCopyActivityTime(CopyDef::Copy_ID_LIGEAN); left < 0) // it is announced
        opens = Date(the<SchedulerCaller>().getServerTime() - left);
    if (!opens) return "";
    return L("copy_new_nianyuerishifen", opens->getYear(), opens->getMonth(), opens->getDay(), opens->getHour(),
             opens->getMinute());
}

} // namespace zk
