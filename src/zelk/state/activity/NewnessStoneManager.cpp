/*
 * Looks up what a stone takes and may hold in the table of rare stones, and fetches the goods of
 * its shop from ShopManager. Checking a stone sends the selected activity with it, so
 * setSelectActId() has to come first; after clear() that is 0.
 */
#include "state/activity/NewnessStoneManager.h"

#include "core/Spending.h"
#include "core/Tables.h"
#include "state/shop/ShopManager.h"

namespace zk {

ZK_MANAGER(NewnessStoneManager)
ZK_SPENDS(CGCheckStoneReq, GCCheckStoneRsp)

int NewnessStoneManager::getStoneCount() const { return int(require<RareStoneConfig>().size()); }
const std::vector<ItemCount>& NewnessStoneManager::getConsume(int stoneKey) const {
    return rowOrNone<RareStoneConfig>(stoneKey).consume;
}

const std::vector<RareStoneConfig::Treasure>& NewnessStoneManager::getTreasure(int stoneKey) const {
    return rowOrNone<RareStoneConfig>(stoneKey).treasure;
}

RareStoneConfig NewnessStoneManager::getResource(int stoneKey) const {
    // A copy, so that the default pictures filled in below don't end up in the table.
    RareStoneConfig cfg = rowOrNone<RareStoneConfig>(stoneKey);
    if (cfg.stone.empty()) cfg.stone = "image/qishijianbao_qingtongyuanshi.png";
    if (cfg.title.empty()) cfg.title = "word/qishijianbao_zi_qingtongyuanshi.png";
    return cfg;
}

std::vector<ShopConfig> NewnessStoneManager::getCfg() const {
    std::vector<ShopConfig> goods;
    for (const ShopConfig* row : the<ShopManager>().getGoodsByType(kShop)) goods.push_back(*row);
    return goods;
}

} // namespace zk
