#pragma once
#include "core/Processable.h"
#include "protocol/Skill.h"
#include "tables/Skill.h"

namespace zk {

// Skills and buffs.
class SkillManager : public BaseManager {
public:
    SkillConfig* getSkillCfg(int skillId) const;       // nothing for one that titles grant
    TitleSkillConfig* getTitleSkillCfg(int type) const;
    bool isTitleSkill(int skillId) const { return getTitleSkillCfg(skillId) != nullptr; }
    BuffConfig* getBufferCfg(int buffId) const;
};

} // namespace zk
