/*
 * Keeps one record of the championship up to date from the server's messages and works out from it
 * times, rounds and which screen to open. A full answer replaces the server's part of the record,
 * while the smaller messages change single fields. The time left is not counted down: it is stored
 * together with the moment it came, and the getters subtract what has passed since. Lengths of
 * later rounds come from the tables. A battleId other than zero marks a player who has signed up,
 * and much of the rest depends on it.
 */
#include "state/battle/GoldBattleManager.h"

#include "base/Clock.h"
#include "base/Numbers.h"
#include "core/DateUtil.h"
#include "core/InGame.h"
#include "core/Notices.h"
#include "core/Tables.h"
#include "protocol/Coins.h"
#include "protocol/CopyDef.h"
#include "protocol/GameEnum.h"
#include "state/player/FuncManager.h"
#include "state/player/RoleManager.h"
#include "state/world/WorldManager.h"
#include "tables/Battle.h"

#include <algorithm>

namespace zk {

ZK_MANAGER(GoldBattleManager)
ZK_IN_GAME(0, [] { the<GoldBattleManager>().askForIcon(); })
ZK_IN_GAME(5, [] { the<GoldBattleManager>().checkAndEnterBattleScene(); })

void GoldBattleManager::registerAll(bool isRegister) {
    registerCmd(&GoldBattleManager::onGCCrossPVPGetDataRsp, isRegister);
    registerCmd(&GoldBattleManager::onGCCrossPVPUpdateNotify, isRegister);
    registerCmd(&GoldBattleManager::onGCCrossPVPGetGameRsp, isRegister);
    registerCmd(&GoldBattleManager::onGCCrossPVPUpdateLifeNotify, isRegister);
    registerCmd(&GoldBattleManager::onGCCrossPVPSignUpRsp, isRegister);
    registerCmd(&GoldBattleManager::onGCCrossPVPBuyLifeRsp, isRegister);
    registerCmd(&GoldBattleManager::onGCCrossPVPBetRsp, isRegister);
}

void GoldBattleManager::onGCCrossPVPGetDataRsp(const GCCrossPVPGetDataRsp& answer) {
    // Has to come before the assignment, which overwrites the old round. Rival and bet belong to
    // one round and would otherwise be shown in the next.
    if (answer.battleInfo.round != _data.battleInfo.round) forgetRival();
    // Assigns just the base part, so that selfBetCount and rivalInfo, which this answer doesn't
    // carry, survive it.
    static_cast<GCCrossPVPGetDataRsp&>(_data) = answer;
    _toldAt = the<Clock>().running();
}

void GoldBattleManager::onGCCrossPVPGetGameRsp(const GCCrossPVPGetGameRsp& game) {
    _data.lifeCount = game.lifeCount;
    _data.selfBetCount = game.selfBetCount;
    // An answer without a player leaves the rival known so far in place.
    if (game.player) _data.rivalInfo = game.player;
}

void GoldBattleManager::onGCCrossPVPUpdateLifeNotify(const GCCrossPVPUpdateLifeNotify& notify) {
    _data.lifeCount = notify.lifeCount;
    if (_data.rivalInfo) _data.rivalInfo->lifeCount = notify.otherLifeCount;
}

// Phases of a round are as long as the tables say. How long the others are is told with all the data.
void GoldBattleManager::onGCCrossPVPUpdateNotify(const GCCrossPVPUpdateNotify& notify) {
    GoldBattleInfo& info = _data.battleInfo;
    // Compared before info.round is overwritten below, or a new round would never be noticed.
    if (info.round != notify.round) forgetRival();
    info.state = notify.state;
    info.round = notify.round;
    _toldAt = the<Clock>().running();
    // Stays 0 for a phase other than fight and preparation, and for a round that the table lacks,
    // until the full data brings a time.
    info.time = 0;
    if (notify.state == GoldBattlePhase::Fight) info.time = rowOrNone<GoldBattleConfig>().time;
    if (const CrossPvpRoundConfig* round = getBattleRoundConfig(notify.round);
        round && notify.state == GoldBattlePhase::Prepare)
        info.time = round->readyTime;
    if (notify.state != GoldBattlePhase::SignUp) return;
    // With battleId at 0 he no longer counts as signed up, and with roundState at 0 isOut() is
    // false again, so someone beaten last time can take part.
    _data.battleId = _data.lifeCount = _data.playerRound = _data.roundState = 0; // a new one
    _data.betList.clear();
    info.topList.clear();
    // The new sign-up's length is still 0 here, and getFinalTime() takes that for unknown. The
    // answer to this request fills it in.
    askForIcon();
}

// It tells when the final is.
void GoldBattleManager::askForIcon() {
    if (the<FuncManager>().getFuncState(ENUM::FUNC_ID::FINELGOLDBATTLE)) reqBattleData();
}

void GoldBattleManager::onGCCrossPVPSignUpRsp(const GCCrossPVPSignUpRsp& signedUp) {
    _data.battleInfo.playerCount = signedUp.playerCount;
    // The zone is copied from the data received before, not from this answer. From here on the
    // player counts as signed up.
    _data.battleId = _data.battleInfo.battleId;
}

// ---- what the tables tell of it

std::vector<CrossPvpBattleConfig*> GoldBattleManager::getBattleListConfig() const {
    return rowsOf<CrossPvpBattleConfig>();
}
const CrossPvpBattleConfig* GoldBattleManager::getBattleListConfig(int battleId) const {
    return require<CrossPvpBattleConfig>().find(battleId);
}
const CrossPvpRoundConfig* GoldBattleManager::getBattleRoundConfig(int round) const {
    return require<CrossPvpRoundConfig>().find(round);
}

static std::int64_t countOf(const std::vector<Reward>& rewards, int currency) {
    std::int64_t count = 0;
    // A currency may be spread over several entries: 100 gold, 5 honour and 50 gold give 150 for
    // gold. Without a match the sum is 0.
    for (const Reward& reward : rewards)
        if (currencyOf(reward.itemId) == currency) count += reward.count;
    return count;
}
std::int64_t GoldBattleManager::getGoldCount(const std::vector<Reward>& rewards) {
    return countOf(rewards, RoleProp::gold);
}
std::int64_t GoldBattleManager::getHonourScore(const std::vector<Reward>& rewards) {
    return countOf(rewards, RoleProp::honourMoney);
}
std::int64_t GoldBattleManager::getChampionRewardByBattleId(int battleId) const {
    return getGoldCount(rowOrNone<CrossPvpBattleConfig>(battleId).areaChampionList);
}
std::string GoldBattleManager::getChampionNameByBattleId(int battleId) const {
    auto champion = _data.championMap.find(battleId);
    return champion == _data.championMap.end() ? "" : champion->second;
}

double GoldBattleManager::getPhaseTime() const {
    // Told 60 seconds at clock 100, it gives 45 at clock 115. From clock 160 on it stays 0 until
    // the server tells of the next phase.
    return std::max(0., _data.battleInfo.time - (the<Clock>().running() - _toldAt));
}
// Each round is prepared and fought.
double GoldBattleManager::getFinalTime() const {
    const GoldBattleInfo& info = _data.battleInfo;
    bool isSignUp = info.state == GoldBattlePhase::SignUp, isFought = info.state == GoldBattlePhase::Fight;
    // Sign-up counts as round 0, whatever round the record still holds, so the loop below adds all
    // rounds from the first.
    int round = isSignUp ? 0 : info.round, last = getMaxRound();
    // Without round16 the last round can't be reckoned, and a sign-up with no time left has no
    // usable start. Both give 0.
    bool isKnown = _data.round16 > 0 && (info.time > 0 || !isSignUp);
    if (!isKnown || info.state == GoldBattlePhase::Over || (isFought ? round >= last : round > last)) return 0;
    double left = getPhaseTime(), fight = rowOrNone<GoldBattleConfig>().time;
    // A round in preparation still has its fight ahead. The final's own fight is left out, as the
    // count ends where that begins.
    if (info.state == GoldBattlePhase::Prepare && round < last) left += fight;
    // Adds the rounds to come. With a last round of 4, fights of 60 seconds and preparations of
    // 30, 20 seconds before the end of round 2's fight this gives 20 + (30 + 60) + 30 = 140.
    for (const auto& [id, row] : require<CrossPvpRoundConfig>())
        if (id.number > round && id.number <= last) left += row.readyTime + (id.number < last ? fight : 0);
    return left;
}
double GoldBattleManager::getEndTime() const {
    const GoldBattleInfo& info = _data.battleInfo;
    if (info.state == GoldBattlePhase::Over) return 0;
    // In the final fight the rest of the phase is all that remains. Before it, the length of that
    // fight is added to the time until it starts: 140 + 60 = 200 in the example above.
    bool isFinal = info.state == GoldBattlePhase::Fight && info.round >= getMaxRound();
    return isFinal ? getPhaseTime() : getFinalTime() + rowOrNone<GoldBattleConfig>().time;
}
std::string GoldBattleManager::getTimeDesc(double seconds) { return DateUtil::getTimeStr3(seconds); }

// ---- the duels

bool GoldBattleManager::isRoundOn() const {
    GoldBattlePhase phase = _data.battleInfo.state;
    return phase == GoldBattlePhase::Prepare || phase == GoldBattlePhase::Fight;
}
bool GoldBattleManager::isInRound() const {
    // He must have signed up, have lives left, not be out, and his own round must be the present
    // one. A playerRound beyond it means that he has already fought, see isSelfRoundOver().
    return _data.battleId && _data.lifeCount > 0 && !isOut() && _data.playerRound == _data.battleInfo.round &&
           isRoundOn();
}

bool GoldBattleManager::knowsRival() const { return _data.battleInfo.round >= _data.round16 && !isOut(); }

int GoldBattleManager::getMaxRound() const {
    constexpr int RoundsOfSixteen = 4;
    // Sixteen, eight, four and two players make four rounds, and round16 is the first of them: if
    // that is 5, the final is round 8.
    return addClamped(_data.round16, RoundsOfSixteen - 1);
}
int GoldBattleManager::getBattleRound() const {
    const GoldBattleInfo& info = _data.battleInfo;
    // The comparison adds 1 or 0: with a final in round 8 it gives 9 once all is over, and 8 while
    // it is still fought.
    return addClamped(info.round, info.round == getMaxRound() && info.state == GoldBattlePhase::Over);
}

// Whoever has signed up and waits for the first round may try a duel first.
void GoldBattleManager::openBattleModule() {
    const GoldBattleInfo& info = _data.battleInfo;
    // isIn and tries can't both be true, since isRoundOn() is false during sign-up. A round
    // missing from the table leads to the general screen.
    bool isIn = _data.battleId && !isOut() && isRoundOn() && getBattleRoundConfig(info.round);
    bool tries = _data.battleId && info.state == GoldBattlePhase::SignUp && !_hasTried;
    // Remembered before the screen opens, so the trial is offered once and later calls open the
    // general screen, until clear() resets it.
    _hasTried = _hasTried || tries;
    openScreen(isIn ? "GoldBattleReady" : tries ? "GoldBattleReadyGuide" : "GoldBattle");
}

void GoldBattleManager::checkAndEnterBattleScene() {
    // Waits for the fight itself, as there is no duel to return to during preparation, and acts
    // just from the main scene, so that a player who is in some other copy isn't pulled out of it.
    if (isInRound() && _data.battleInfo.state == GoldBattlePhase::Fight &&
        the<RoleManager>().getCopyType() == CopyDef::MainScene)
        the<WorldManager>().enterWorld({.worldId = CopyDef::COPY_ID_GOLD_BATTLE});
}

} // namespace zk
