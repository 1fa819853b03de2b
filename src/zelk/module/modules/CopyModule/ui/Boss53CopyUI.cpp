#include "module/modules/CopyModule/ui/Boss53CopyUI.h"

#include "core/ClassRegistry.h"
#include "protocol/RoleProp.h"
#include "state/copy/CopyManager.h"
#include "state/player/RoleManager.h"
#include "state/world/TargetManager.h"

namespace zk {

ZK_CLASS(Boss53CopyUI)

void Boss53CopyUI::registerAll(bool isRegister) {
    BossCopyUI::registerAll(isRegister);
    registerCmd(&Boss53CopyUI::onFindPlayerRsp, isRegister);
    registerCmd(&Boss53CopyUI::onUpdatePlayerDataRsp, isRegister);
}

void Boss53CopyUI::addOwn() {
    _uiNode->setHd("FindFirstClicked", {this, [this](const Data& id) { onFindFirstClicked(id.as<PlayerId>()); }});
    showPilao(the<RoleManager>().getProp(RoleProp::fatigueSecondValue));
}

void Boss53CopyUI::showBoss(const GCGetNewBossHurtListRsp& hurts) {
    if (hurts.hpRate <= 0) return;
    _uiNode->showBossInfo(rowOf(hurts));
    _uiNode->showType53Node(firstOf(hurts));
}

FirstPlace Boss53CopyUI::firstOf(const GCGetNewBossHurtListRsp& hurts) {
    if (hurts.hurtList.empty()) return {};
    return {hurts.hurtList.front().playerId, hurts.hurtList.front().playerName};
}

void Boss53CopyUI::onBossListRsp(const GCGetSceneNewBossHPListRsp& bosses) {
    if (bosses.way == OtherBosses) return showOtherBossList(bosses);
    showAllBossList(bosses);
    _uiNode->showBossInfo({});
    _uiNode->showType53Node({});
}

void Boss53CopyUI::onFindFirstClicked(const PlayerId& playerId) {
    if (!playerId.empty()) request(CGGetPlayerPosReq{playerId});
}

void Boss53CopyUI::onFindPlayerRsp(const GCGetPlayerPosRsp& player) {
    if (player.sceneId != the<RoleManager>().getSceneId()) return;
    the<TargetManager>().setCurrSelectObjId(the<RoleManager>().getPlayerId());
    _walk.toPlayer(player.pos);
}

void Boss53CopyUI::onUpdatePlayerDataRsp(const GCPlayerDataUpdata& change) {
    auto tired = change.baseAttr.find(RoleProp::fatigueSecondValue);
    if (tired != change.baseAttr.end()) showPilao(tired->second);
}

void Boss53CopyUI::showPilao(std::int64_t value) {
    _uiNode->showPiLao(std::to_string(value) + "/" +
                       std::to_string(the<CopyManager>().getBossOtherCfg().fatigue2MaxValue));
}

} // namespace zk
