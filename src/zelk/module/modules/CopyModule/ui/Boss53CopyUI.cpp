/*
 * Adds to the common boss panel the player's fatigue, the name of whoever leads the hurt list, and
 * a rest during which the player is locked. A tap on the leader asks for his position, and the
 * answer starts the walk to him. The rest begins with an event and ends with its countdown, with
 * the next such event or with the unloading of the panel.
 */
#include "module/modules/CopyModule/ui/Boss53CopyUI.h"

#include "core/ClassRegistry.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "module/common/Countdown.h"
#include "module/util/Palette.h"
#include "protocol/RoleProp.h"
#include "state/copy/CopyManager.h"
#include "state/player/RoleManager.h"
#include "state/world/LockManager.h"
#include "state/world/TargetManager.h"

namespace zk {

ZK_CLASS(Boss53CopyUI)

namespace {
constexpr std::string_view Resting = "lock_and_wait_time";
// Fractions are cut off: 3.9 seconds left show as 3.
std::string seconds(double left) { return std::to_string(int(left)); }
} // namespace

void Boss53CopyUI::registerAll(bool isRegister) {
    BossCopyUI::registerAll(isRegister);
    registerCmd(&Boss53CopyUI::onFindPlayerRsp, isRegister);
    registerCmd(&Boss53CopyUI::onUpdatePlayerDataRsp, isRegister);
    addEvent(EventName::LOCK_AND_WAIT_TIME, &Boss53CopyUI::onWait, isRegister);
}

void Boss53CopyUI::addOwn() {
    _uiNode->setHd("FindFirstClicked", {this, [this](const Data& id) { onFindFirstClicked(id.as<PlayerId>()); }});
    showPilao(the<RoleManager>().getProp(RoleProp::fatigueSecondValue));
}

void Boss53CopyUI::showBoss(const GCGetNewBossHurtListRsp& hurts) {
    // A fallen boss needs no drawing here: the base has already asked for the whole list, whose
    // answer blanks both parts.
    if (hurts.hpRate <= 0) return;
    _uiNode->showBossInfo(rowOf(hurts));
    _uiNode->showType53Node(firstOf(hurts));
}

FirstPlace Boss53CopyUI::firstOf(const GCGetNewBossHurtListRsp& hurts) {
    // With nobody on the list an empty id and name go out, and a tap with an empty id asks for
    // nothing.
    if (hurts.hurtList.empty()) return {};
    return {hurts.hurtList.front().playerId, hurts.hurtList.front().playerName};
}

void Boss53CopyUI::onBossListRsp(const GCGetSceneNewBossHPListRsp& bosses) {
    // The list of the other bosses lies beside the panel and leaves the current boss shown. The
    // full list means that the player stands at none.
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
    // The value is empty when the change doesn't touch this property; what is shown then stays.
    if (auto tired = RoleManager::valueIn(change, RoleProp::fatigueSecondValue)) showPilao(*tired);
}

void Boss53CopyUI::showPilao(std::int64_t value) {
    _uiNode->showPiLao(std::to_string(value) + "/" +
                       std::to_string(the<CopyManager>().getBossOtherCfg().fatigue2MaxValue));
}

void Boss53CopyUI::onWait(const CopyWaitEvent& wait) {
    // A second event may come while a rest is still shown. Without this its node would stay on the
    // panel with nothing left to remove it.
    endWait();
    the<LockManager>().lock(Resting);
    _wait = _root->add<Node>()->pos(_root->fromScreen(the<Scene>().centre() + Point{0, 120}));
    _wait->add<Sprite9>("image/fubentongguan_di.png", Size{460, 96});
    _wait->add<Sprite>(wait.tipsImg)->pos(0, 18);
    auto* left = _wait->add<Countdown>(24.f, Palette::COLOR_Q_9, CountdownOptions{"%s", "", seconds});
    left->anchor(.5f, .5f)->pos(0, -22);
    left->lasts(wait.leftTime, {this, &Boss53CopyUI::endWait});
}

void Boss53CopyUI::endWait() {
    the<LockManager>().unlock(Resting);
    // The field is emptied before the node goes, so a further call finds nothing to remove.
    if (auto shown = std::exchange(_wait, {})) shown->remove();
}

void Boss53CopyUI::onUnload() {
    // The lock is held by LockManager and not by the panel, so it has to be given back here or it
    // would outlast the panel.
    endWait();
    BossCopyUI::onUnload();
}

} // namespace zk
