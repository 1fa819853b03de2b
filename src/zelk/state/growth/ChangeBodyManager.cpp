/*
 * Keeps the awakenings that the server reports and looks up the figure or the configuration row of
 * one by its id.
 */
#include "state/growth/ChangeBodyManager.h"

#include "core/Tables.h"

namespace zk {

ZK_MANAGER(ChangeBodyManager)

void ChangeBodyManager::registerAll(bool isRegister) { registerCmd(&ChangeBodyManager::onGCAwakeDataRsp, isRegister); }

std::string ChangeBodyManager::getHeroSysShowAvatarId(int awakeId) const {
    return rowOrNone<AwakeConfig>(awakeId).spineId;
}

const AwakeConfig* ChangeBodyManager::getSkillDataByAwakeId(int awakeId) const {
    // Ids of 0 or less give null without a lookup.
    return awakeId > 0 ? require<AwakeConfig>().find(awakeId) : nullptr;
}

} // namespace zk
