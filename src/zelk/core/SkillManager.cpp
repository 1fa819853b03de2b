/*
 * Finds skills, title skills and buffs by number in their tables; each result points into the live
 * table, or is null without such a row.
 */
#include "core/SkillManager.h"
#include "core/Tables.h"

namespace zk {

ZK_MANAGER(SkillManager)

SkillConfig* SkillManager::getSkillCfg(int skillId) const { return require<SkillConfig>().find(skillId); }
TitleSkillConfig* SkillManager::getTitleSkillCfg(int type) const { return require<TitleSkillConfig>().find(type); }
BuffConfig* SkillManager::getBufferCfg(int buffId) const { return require<BuffConfig>().find(buffId); }

} // namespace zk
