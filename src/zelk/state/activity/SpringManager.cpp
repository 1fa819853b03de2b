/*
 * Reads the hot spring's tables and, when the server confirms a shared practice, tells the player
 * his partner's name and for how many seconds experience is doubled.
 */
#include "state/activity/SpringManager.h"

#include "base/Format.h"
#include "core/Notices.h"
#include "core/Tables.h"

namespace zk {

ZK_MANAGER(SpringManager)

const SpringExtraConfig* SpringManager::getSpringExtraCfg() const { return require<SpringExtraConfig>().find(1); }

std::string SpringManager::getSpringNpcName(int npcId) const {
    const SpringNpcConfig* npc = require<SpringNpcConfig>().find(npcId);
    return npc ? npc->name : "";
}

void SpringManager::onPractice(const GCSpringPracticeRsp& answer) {
    tellPlayer(format("正与%s双修，%d秒内经验翻倍", answer.name, answer.leftTime));
}

} // namespace zk
