#include "practice/Fight.h"
#include "protocol/Combat.h"
#include "protocol/CopyDef.h"
#include "protocol/GameEnum.h"
#include "protocol/GoldBattle.h"
#include "protocol/RoleProp.h"

#include <algorithm>

// A duel of the championship: both have several lives, and may strengthen themselves.
namespace zk {
namespace {

using namespace ENUM::BUFF_ID;

constexpr int Lives = 5, BackAfter = 3, BuffTime = 60, TooLittleGold = 3;
constexpr int RivalBuffEvery = 40; // seconds

struct ChampionshipDuel {
    int ownLives = Lives, rivalLives = Lives;
    int untilBack = 0; // seconds that he lies there
    std::int64_t hp = 0;
};

int livesOf(const PracticeFighter& fighter) { return std::max(0, Lives - fighter.deaths); }

void tellLives(PracticePlayer& player, const PracticeFight& fight) {
    ChampionshipDuel& duel = player.data<ChampionshipDuel>();
    int own = livesOf(fight.fighters[0]), rival = livesOf(fight.fighters[1]);
    if (own == duel.ownLives && rival == duel.rivalLives) return;
    duel.ownLives = own, duel.rivalLives = rival;
    player.send(GCCrossPVPUpdateLifeNotify{own, rival});
}

void standUp(PracticePlayer& player) {
    ChampionshipDuel& duel = player.data<ChampionshipDuel>();
    if (player.prop(RoleProp::hp) > 0) return void(duel.untilBack = BackAfter);
    if (--duel.untilBack > 0) return;
    player.setProp(RoleProp::hp, player.prop(RoleProp::maxHp));
    player.send(GCPlayerReliveRsp{});
}

} // namespace

ZK_ANSWER(CGCrossPVPGetGameReq) {
    const PracticeFight& fight = player.data<PracticeFight>();
    if (fight.fighters.size() < 2) return;
    const PracticeFighter& foe = fight.fighters[1];
    GoldBattleRival rival{.playerId = foe.playerId,
                          .roleName = foe.roleName,
                          .level = foe.level,
                          .career = foe.career,
                          .lifeCount = livesOf(foe)};
    const auto& monsters = player.data<PracticeScene>().monsters;
    if (auto obj = monsters.find(foe.objId); obj != monsters.end())
        rival.hp = obj->second.hp, rival.maxHp = obj->second.maxHp;
    player.send(GCCrossPVPGetGameRsp{
        .lifeCount = livesOf(fight.fighters[0]), .hp = player.prop(RoleProp::hp), .player = rival});
}

ZK_ANSWER(CGCrossPVPBuyBuffReq) {
    bool isMedicine = request.buffId == MIYAO;
    if (player.data<PracticeFight>().copyType != CopyDef::GoldBattle || (!isMedicine && request.buffId != DALIWAN))
        return;
    if (!player.pay(RoleProp::gold, isMedicine ? 30 : 20)) return player.error(TooLittleGold);
    practiceGiveBuff(player, request.buffId, BuffTime);
}

ZK_ON_SECOND {
    const PracticeFight& fight = player.data<PracticeFight>();
    if (fight.copyType != CopyDef::GoldBattle || fight.fighters.size() < 2)
        return void(player.data<ChampionshipDuel>() = {});
    if (fight.isOver) return;
    tellLives(player, fight);
    standUp(player);
    if (std::int64_t hp = player.prop(RoleProp::hp); hp != std::exchange(player.data<ChampionshipDuel>().hp, hp))
        player.send(GCPlayerAttrBroadcast{player.role.playerId, {{RoleProp::hp, hp}}});
    if (fight.secondsLeft % RivalBuffEvery == 0)
        player.send(GCAddBuffNotify{{{.buffId = fight.secondsLeft % (2 * RivalBuffEvery) ? MIYAO : DALIWAN,
                                      .targetId = fight.fighters[1].objId,
                                      .lastTime = BuffTime,
                                      .overlayCount = 1}}});
    // Who has more lives in the end has won.
    int own = livesOf(fight.fighters[0]), rival = livesOf(fight.fighters[1]);
    if (rival == 0 || fight.secondsLeft <= 1) practiceEndFight(player, own > rival);
}

} // namespace zk
