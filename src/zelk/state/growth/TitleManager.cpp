#include "state/growth/TitleManager.h"

#include "core/Tables.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {

ZK_MANAGER(TitleManager)

void TitleManager::registerAll(bool isRegister) { registerCmd(&TitleManager::onGCTitleDataRsp, isRegister); }

TitleConfig* TitleManager::getCfgKeyList(int titleId) const { return require<TitleConfig>().find(titleId); }

int TitleManager::getcurAdornType() const { return int(the<RoleManager>().getProp(RoleProp::curTitle)); }

const TitleRecord* TitleManager::getSeverData(int key) const {
    auto found = _titles.find(key);
    return found == _titles.end() ? nullptr : &found->second;
}

int TitleManager::getCurTitleSkillLevel(int type) const {
    int level = 0;
    for (const auto& [key, title] : _titles)
        if (const TitleConfig* row = getCfgKeyList(key); row && row->skillType.type == type)
            level = std::max(level, row->skillType.level);
    return level;
}

int TitleManager::getTitleSkillMaxLevel(int type) const {
    int level = 0;
    for (const auto& [key, row] : require<TitleConfig>())
        if (row.skillType.type == type) level = std::max(level, row.skillType.level);
    return level;
}

std::string TitleManager::getTitleSkillSource(int type, int level) const {
    for (const auto& [key, row] : require<TitleConfig>())
        if (row.skillType.type == type && row.skillType.level == level) return row.desc;
    return {};
}

} // namespace zk
