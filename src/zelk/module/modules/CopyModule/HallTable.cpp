/*
 * Holds the table of the hall's copies and answers from it which are open and which red dots
 * belong to the hall.
 */
#include "module/modules/CopyModule/HallTable.h"

#include "state/player/FuncManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {

bool HallRow::isOpen() const {
    // A row without a function, here row 9, follows the others of its group: it opens once row 12
    // or 8 does. Asking only rows with a funcId keeps it from calling itself without end.
    if (!funcId)
        return std::ranges::any_of(
            all(), [this](const HallRow& row) { return row.funcId && row.group == group && row.isOpen(); });
    const FuncConfig* function = the<FuncManager>().getFuncCfg(funcId);
    return the<FuncManager>().getFuncState(funcId) || (function && function->limit <= the<RoleManager>().getLevel());
}

std::span<const HallRow> HallRow::all() {
    static constexpr HallRow Rows[] = {
        {7, 1, 450, 124, "符石塔", "CopyRuneTowerPage"}, {10, 1, 76, 130, "守护灵宠", "CopyPetPage"},
        {11, 1, 77, 131, "龙皇宝殿", "CopyMoneyPage"},   {12, 2, 482, 132, "灵渺幻境", "CopyTeamExpPage"},
        {8, 2, 80, 133, "乾坤神殿", "CopyEquipPage"},    {9, 2, 0, 0, "狼人杀组队副本", "CopyWerewolfKillPage"},
    };
    return Rows;
}

std::vector<int> hallRedIds() {
    std::vector<int> ids;
    for (HallGroup group : HallGroups) ids.push_back(group.redId);
    // A redId of 0 means no dot and is left out.
    for (const HallRow& row : HallRow::all())
        if (row.redId) ids.push_back(row.redId);
    return ids;
}

} // namespace zk
