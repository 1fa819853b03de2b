#include "state/battle/GoldBattleManager.h"

#include "core/InGame.h"
#include "core/Notices.h"
#include "protocol/CopyDef.h"
#include "state/world/WorldManager.h"

namespace zk {

ZK_MANAGER(GoldBattleManager)
ZK_IN_GAME(5, [] { the<GoldBattleManager>().checkAndEnterBattleScene(); })

void GoldBattleManager::registerAll(bool isRegister) {
    registerCmd(&GoldBattleManager::onGCCrossPVPGetDataRsp, isRegister);
    registerCmd(&GoldBattleManager::onGCCrossPVPUpdateNotify, isRegister);
    registerCmd(&GoldBattleManager::onGCCrossPVPGetGameRsp, isRegister);
    registerCmd(&GoldBattleManager::onGCCrossPVPUpdateLifeNotify, isRegister);
}

void GoldBattleManager::onGCCrossPVPGetGameRsp(const GCCrossPVPGetGameRsp& game) {
    _data.lifeCount = game.lifeCount;
    _data.selfBetCount = game.selfBetCount;
    if (game.player) _data.rivalInfo = game.player;
}

void GoldBattleManager::onGCCrossPVPUpdateLifeNotify(const GCCrossPVPUpdateLifeNotify& notify) {
    _data.lifeCount = notify.lifeCount;
    if (_data.rivalInfo) _data.rivalInfo->lifeCount = notify.otherLifeCount;
}

void GoldBattleManager::onGCCrossPVPUpdateNotify(const GCCrossPVPUpdateNotify& notify) {
    _data.battleInfo.state = notify.state;
    _data.battleInfo.round = notify.round;
}

bool GoldBattleManager::isInRound() const {
    GoldBattlePhase phase = _data.battleInfo.state;
    return _data.battleId && _data.lifeCount > 0 && _data.playerRound == _data.battleInfo.round &&
           (phase == GoldBattlePhase::Prepare || phase == GoldBattlePhase::Fight);
}

void GoldBattleManager::openBattleModule() { openScreen(isInRound() ? "GoldBattleReady" : "GoldBattle"); }

void GoldBattleManager::checkAndEnterBattleScene() {
    if (isInRound() && _data.battleInfo.state == GoldBattlePhase::Fight)
        the<WorldManager>().enterWorld({.worldId = CopyDef::COPY_ID_GOLD_BATTLE});
}

} // namespace zk
