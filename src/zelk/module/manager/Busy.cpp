#include "module/manager/Busy.h"

#include "module/ModuleManager.h"
#include "state/copy/CopyManager.h"
#include "state/task/TaskManager.h"
#include "state/world/HangupManager.h"

#include <algorithm>

namespace zk {
namespace {

constexpr std::string_view Results[] = {"CopyOver",     "CopyWin",         "CopyResult",   "ArenaResult", "PVPResult",
                                        "BattleResult", "PVPAcrossResult", "EscortResult", "CopyReward"};
constexpr std::string_view Talks[] = {"TaskTalk", "OriginGet", "Relive", "FashionTip"};

bool isOpen(std::string_view key) { return the<ModuleManager>().isOpen(key); }

} // namespace

bool showsResult() { return drawsOnShow > 0 || std::ranges::any_of(Results, isOpen); }

bool isPlayerTalking() { return showsResult() || std::ranges::any_of(Talks, isOpen); }

bool isPlayerBusy() {
    auto& copies = the<CopyManager>();
    bool fightsForTask = the<HangupManager>().getHangup() && the<TaskManager>().getFoughtMonster();
    return isPlayerTalking() || fightsForTask || (copies.getCurProcessor() && !copies.canJoinTeamCopy());
}

} // namespace zk
