/*
 * Joins the riddle state told by the server with the riddle table, and opens the riddle screen
 * when the hero arrives at the place to dig. An id without a row counts as no riddle, which also
 * keeps the arrival check quiet.
 */
#include "state/activity/RiddleManager.h"

#include "core/Notices.h"
#include "core/Questions.h"
#include "core/Spending.h"
#include "core/Tables.h"
#include "events/World.h"

namespace zk {

ZK_MANAGER(RiddleManager)
ZK_SPENDS(CGRiddleDigReq, GCRiddleDigRsp)
ZK_ASKS(CGRiddleReq)

void RiddleManager::registerAll(bool isRegister) {
    registerCmd(&RiddleManager::onGCRiddleRsp, isRegister);
    addEvent(EventName::HERO_ARRIVED, &RiddleManager::onArrived, isRegister);
}

// The window may have been closed on the way.
void RiddleManager::onArrived(const FindWayEvent& way) {
    auto riddle = getDigData();
    // Both scene and position must match, as other walks raise the same event.
    if (riddle && way.worldId == riddle->copyId && way.worldPt == riddle->pos) openScreen("Riddle");
}

void RiddleManager::clear(bool givesUp) {
    if (givesUp && _told.riddleId) request(CGRiddleClearReq{});
    // Only the id is dropped: dig count, remaining count and solved state stay readable, unlike
    // after the full clear.
    _told.riddleId = 0;
}

std::optional<RiddleManager::DigData> RiddleManager::getDigData() const {
    const RiddleConfig* cfg = require<RiddleConfig>().find(_told.riddleId);
    if (!cfg) return {};
    return DigData{cfg->content1, cfg->content2, cfg->copyId, _told.pos};
}

std::vector<const RiddleSceneConfig*> RiddleManager::getRiddleSceneCfg() const {
    std::vector<const RiddleSceneConfig*> places;
    for (const auto& [key, place] : require<RiddleSceneConfig>()) places.push_back(&place);
    return places;
}

const RiddleSceneConfig* RiddleManager::getRiddleSceneObjBySceneId(int sceneId) const {
    for (const auto& [key, place] : require<RiddleSceneConfig>())
        if (place.copy_id == sceneId) return &place;
    // The table is not keyed by scene, so the first row with that scene is taken.
    return nullptr;
}

} // namespace zk
