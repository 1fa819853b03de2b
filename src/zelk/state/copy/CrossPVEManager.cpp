/*
 * Looks up the bosses of the cross-server challenge by position and words their rewards as rich
 * text. An unknown position gives empty text, and getBeatBossText works on the position last set
 * by setCurrentChallengePos.
 */
#include "state/copy/CrossPVEManager.h"

#include "core/Language.h"
#include "core/Tables.h"
#include "state/copy/CopyManager.h"
#include "state/item/BagManager.h"
#include "tables/CrossPVE.h"

namespace zk {

ZK_MANAGER(CrossPVEManager)

const CrossPVEConfig* CrossPVEManager::cfgOf(int position) { return require<CrossPVEConfig>().find(position); }

std::string CrossPVEManager::getMonsterNameByPos(int position) const {
    const CrossPVEConfig* cfg = cfgOf(position);
    const MonsterConfig* boss = cfg ? the<CopyManager>().getMonsterCfg(cfg->monsterId) : nullptr;
    return boss ? boss->name : "";
}

std::string CrossPVEManager::getTitleImgByPos(int position) const {
    const CrossPVEConfig* cfg = cfgOf(position);
    return cfg ? cfg->titleImg : "";
}

std::string CrossPVEManager::getBeatBossText() const {
    std::string text;
    const CrossPVEConfig* cfg = cfgOf(_position);
    if (!cfg) return text;
    // Each known item gets a line such as "Sword#7df130 x2#fffbe5"; one without a configuration is
    // left out together with its line break.
    for (const Reward& reward : cfg->reward)
        if (const ItemConfig* item = the<BagManager>().getItemCfg(reward.itemId))
            text += (text.empty() ? "" : "\n") + item->name + "#7df130 x" + std::to_string(reward.count) + "#fffbe5";
    return text;
}

} // namespace zk
