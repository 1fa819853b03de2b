/*
 * Keeps the artifacts that the server has reported and the red mark on their icon. onData replaces
 * the whole record, while later messages change parts of it. The messages that touch the list of
 * claimable artifacts end in markIcon, so that the mark follows the list.
 */
#include "state/growth/ArtifactsManager.h"

#include "core/RedPointManager.h"
#include "core/Spending.h"
#include "core/Tables.h"
#include "state/item/BagManager.h"
#include "state/player/RoleManager.h"
#include "tables/Artifacts.h"

namespace zk {

ZK_MANAGER(ArtifactsManager)
ZK_SPENDS(CGGetArtifactsReq, GCGetArtifactsRsp)
ZK_SPENDS(CGInjectNimbusReq, GCInjectNimbusRsp)

static constexpr int Icon = 123001; // of the main screen

void ArtifactsManager::registerAll(bool isRegister) {
    registerCmd(&ArtifactsManager::onData, isRegister);
    registerCmd(&ArtifactsManager::onGCOpenArtiDataNotify, isRegister);
    registerCmd(&ArtifactsManager::onGCArtiActivateNotify, isRegister);
    registerCmd(&ArtifactsManager::onGCGetArtifactsRsp, isRegister);
    registerCmd(&ArtifactsManager::onGCDressArtiRsp, isRegister);
    registerCmd(&ArtifactsManager::onGCInjectNimbusRsp, isRegister);
}

void ArtifactsManager::onData(const GCGetArtifactsDataRsp& data) {
    _data = data;
    markIcon();
}

void ArtifactsManager::onGCOpenArtiDataNotify(const GCOpenArtiDataNotify& claimable) {
    _data.noOwnArtis = claimable.noOwnArtis;
    markIcon();
}

void ArtifactsManager::own(int id) {
    // Activation and claim both end here, perhaps for the same id: try_emplace keeps step and star
    // of one already owned, and a second erase finds nothing.
    _data.ownArtiMap.try_emplace(id);
    std::erase(_data.noOwnArtis, id);
    markIcon();
}

void ArtifactsManager::onGCInjectNimbusRsp(const GCInjectNimbusRsp& tried) {
    // A reply for an artifact that he does not own is dropped, not added.
    if (auto own = _data.ownArtiMap.find(tried.id); own != _data.ownArtiMap.end())
        own->second = {tried.step, tried.star};
}

void ArtifactsManager::markIcon() { the<RedPointManager>().markIcon(Icon, !_data.noOwnArtis.empty()); }

bool ArtifactsManager::checkArtifactCanFor(int id, int step, int star) const {
    const ArtifactsConfig* cfg = require<ArtifactsConfig>().find(id);
    auto next = cfg ? cfg->next({step, star}) : std::nullopt;
    // Without a next star or a cost for it the answer is false. An item id in the cost sends the
    // question to the bag; with 0 his nimbus counts, so a cost of 50 is met by 60.
    const auto* cost = next ? ArtifactsConfig::at(cfg->lingCost, next->step, next->star) : nullptr;
    if (!cost) return false;
    return cost->itemId ? the<BagManager>().getItemCount(cost->itemId) >= cost->count
                        : the<RoleManager>().getProp(RoleProp::nimbus) >= cost->nimbus;
}

} // namespace zk
