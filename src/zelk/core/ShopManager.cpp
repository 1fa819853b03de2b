/*
 * Looks up goods in the shop table and keeps the purchase limits the server sends. A full answer
 * replaces all limits, the answer to a purchase just the one of its goods.
 */
#include "core/ShopManager.h"
#include "core/LoadingManager.h"
#include "core/RoleProp.h"
#include "core/Tables.h"

namespace zk {

ZK_MANAGER(ShopManager)
ZK_STARTUP(CGMallDataReq, GCMallDataRsp)

void ShopManager::registerAll(bool isRegister) {
    registerCmd(&ShopManager::onGCMallDataRsp, isRegister);
    registerCmd(&ShopManager::onGCMallBuyRsp, isRegister);
}

void ShopManager::clear() {
    _limits.clear();
    _silentTips.clear();
}

// Points into the live table, so the pointer is good only until that table is forgotten.
ShopConfig* ShopManager::getShopCfgById(int key) const { return require<ShopConfig>().find(key); }

std::vector<ShopConfig*> ShopManager::getGoodsByType(int type) const {
    std::vector<ShopConfig*> goods;
    for (auto& [key, row] : require<ShopConfig>())
        if (row.type == type) goods.push_back(&row);
    return goods;
}

// Any kind but 2 means gold. Where several goods fit, the one with the lowest key is taken.
ShopConfig* ShopManager::getShopDeailByItemId(int kind, ItemId itemId) const {
    int currency = kind == 2 ? RoleProp::bindGold : RoleProp::gold;
    for (auto& [key, row] : require<ShopConfig>())
        if (row.itemId == itemId && row.buyPriceType == currency) return &row;
    return nullptr;
}

// The record belongs to _limits and may be gone after the next full answer or clear().
const MallRecord* ShopManager::getMallDataMap(int key) const {
    auto found = _limits.find(key);
    return found == _limits.end() ? nullptr : &found->second;
}

void ShopManager::setBinGoldTipsNoshow(int key, bool to) {
    if (to) _silentTips.insert(key);
    else _silentTips.erase(key);
}

} // namespace zk
