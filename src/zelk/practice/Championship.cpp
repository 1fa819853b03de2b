/*
 * Leads a duel from entering to its result, within the championship or as a trial outside it.
 * enterDuel() brings the player together with his opponent, or with one played by the server; the
 * hook of each second then counts lives, lets the fallen stand up and ends the fight by lives or
 * by time. endDuel() writes the outcome into the entry of the championship, which is common to the
 * server, while the count of a single fight lies in the player's ChampionshipDuel. Who loses his
 * connection keeps his lives for later, but who walks out loses.
 */
#include "practice/Championship.h"

#include "base/Numbers.h"
#include "practice/Copies.h"
#include "practice/Fight.h"
#include "practice/People.h"
#include "practice/World.h"
#include "protocol/Combat.h"
#include "protocol/CopyDef.h"
#include "protocol/GameEnum.h"
#include "protocol/RoleProp.h"

#include <algorithm>

// A duel of the championship: both have several lives, and may strengthen themselves. Without the championship around
// it, it is just a duel.
namespace zk {
namespace {

using namespace ENUM::BUFF_ID;
using Cup = PracticeChampionship;

constexpr int Lives = 5, RivalLivesInTrial = 3, BackAfter = 3, BuffTime = 60;
// Reckoned on the seconds that are left: at 120 and at 40 the rival takes MIYAO, at 80 DALIWAN, as
// 80 is a multiple of 2 * 40.
constexpr int RivalBuffEvery = 40; // seconds
constexpr int CopyId = 183;        // property: where he is
constexpr int Duel = CopyDef::COPY_ID_GOLD_BATTLE;
enum Error : int { TooLittleGold = 3, NoDuel = 127608 };

// Belongs to one fight: it goes back to these defaults while he is in no such fight, and when his
// duel begins anew.
struct ChampionshipDuel {
    int ownAtFirst = 0, rivalAtFirst = 0;     // lives that they came with, 0 until that is asked
    int ownLives = Lives, rivalLives = Lives; // that have been told
    int untilBack = 0;                        // seconds that he lies there
    std::int64_t hp = 0;
    bool counts = false; // for the championship
};

PracticeFight& fightOf(PracticePlayer& player) { return player.data<PracticeFight>(); }
// True also promises that fighters isn't empty, which livesOf() needs.
bool isOn(PracticePlayer& player) {
    const PracticeFight& fight = fightOf(player);
    return fight.copyType == CopyDef::GoldBattle && fight.copyId && !fight.fighters.empty() && !fight.isOver;
}

struct LivesLeft {
    int own = 0, rival = 0;
};
// Gives the lives at the start less the deaths in this fight: 4 at the start and 1 death leave 3.
// The start is read once and kept, because keepLives() writes the rest into the entry, and reading
// it again would take off the same deaths twice. fighters[0] is the player himself and must exist.
LivesLeft livesOf(PracticePlayer& player) {
    ChampionshipDuel& duel = player.data<ChampionshipDuel>();
    const auto& fighters = fightOf(player).fighters;
    bool isDuel = fightOf(player).copyId == Duel;
    auto atFirst = [&](const PracticeFighter& fighter) {
        // Entries matter in the championship's duel alone. A trial is 5 lives against 3, and a
        // rival in a duel who has no entry gets 5.
        const Cup::Entry* entry = isDuel ? practiceChampionship(player.server).entry(fighter.playerId) : nullptr;
        return entry ? entry->lives : Lives;
    };
    bool isAlone = fighters.size() < 2; // his rival has gone
    if (!duel.ownAtFirst) {
        duel.ownAtFirst = atFirst(fighters[0]);
        duel.rivalAtFirst = isAlone ? 0 : isDuel ? atFirst(fighters[1]) : RivalLivesInTrial;
    }
    return {std::max(0, duel.ownAtFirst - fighters[0].deaths),
            isAlone ? 0 : std::max(0, duel.rivalAtFirst - fighters[1].deaths)};
}

void tellLives(PracticePlayer& player, LivesLeft left) {
    ChampionshipDuel& duel = player.data<ChampionshipDuel>();
    // As 5 and 5 count as told, the first message comes with the first death, or at once when
    // somebody starts with fewer.
    if (left.own == duel.ownLives && left.rival == duel.rivalLives) return;
    duel.ownLives = left.own, duel.rivalLives = left.rival;
    player.send(GCCrossPVPUpdateLifeNotify{left.own, left.rival});
}

// What his rival has taken.
void tellBuff(PracticePlayer& player, const ObjId& rival, int buff) {
    player.send(GCAddBuffNotify{{{.buffId = buff, .targetId = rival, .lastTime = BuffTime, .overlayCount = 1}}});
}

// Relies on being called once a second. While he lives, the count is put back to 3; once he is
// down it goes to 2, 1 and 0, and the third call stands him up.
void standUp(PracticePlayer& player) {
    ChampionshipDuel& duel = player.data<ChampionshipDuel>();
    if (player.prop(RoleProp::hp) > 0) return void(duel.untilBack = BackAfter);
    if (--duel.untilBack <= 0) practiceStandUp(player);
}

// ---- in the championship

void lose(PracticePlayer& player, Cup::Entry& entry) {
    entry.isOut = true;
    practiceTellChampionship(player);
}

void endDuel(PracticePlayer& player, const PracticeFight& fight, bool isWon) {
    Cup& cup = practiceChampionship(player.server);
    Cup::Entry* entry = cup.fighter(player.role.playerId);
    // Who has no open duel in this round, or no fighters left to count, gets the result of an
    // ordinary copy, and no entry changes.
    if (!entry || fight.fighters.empty()) return practiceCopyResult(player, fight, isWon);
    LivesLeft left = livesOf(player);
    tellLives(player, left);
    GCCrossPVPResultNotify result{.isWon = isWon,
                                  .round = cup.round,
                                  .lifeCount = left.own,
                                  .otherLifeCount = left.rival,
                                  .awards = practicePayDuel(player, isWon)};
    // Lives aren't filled up between rounds: who wins with 2 begins the next duel with 2. The
    // raised round is also how hasWon() knows of the win.
    entry->lives = left.own;
    if (isWon) ++entry->round;
    else entry->isOut = true;
    practiceTellChampionship(player);
    practiceLeaveSoon(player);
    player.send(result);
}
const PracticeFightEnd duelEnd(Duel, endDuel);

// Played by the server. From round to round they are stronger: who has grown beyond what is usual comes further.
void expect(PracticePlayer& player, const GoldBattlePlayer& rival) {
    std::int64_t usual = practiceUsualPower(player.role.level);
    // Round 1 gives 80 percent of the usual power, round 3 all of it, round 5 120 percent.
    // Multiplying before dividing keeps the tenths, which whole numbers would lose.
    player.data<PracticeRival>().role = {.playerId = rival.playerId,
                                         .roleName = rival.roleName,
                                         .career = rival.career,
                                         .level = rival.level,
                                         .power = usual * (7 + practiceChampionship(player.server).round) / 10};
}

// In this round, against who hasn't come or has gone.
bool hasWon(Cup& cup, const PlayerId& id) {
    const Cup::Entry* entry = cup.entry(id);
    // A round beyond that of the championship means that he has won this one already. Who has no
    // entry hasn't.
    return entry && entry->round > cup.round;
}

// Whoever goes on later has the lives that are left to him now.
void keepLives(PracticePlayer& player) {
    // At least 1, so who goes just as he loses his last life can still come back. Callers ask
    // isOn() first, as livesOf() needs a fighter.
    if (Cup::Entry* entry = practiceChampionship(player.server).fighter(player.role.playerId))
        entry->lives = std::max(1, livesOf(player).own);
}

// Nothing while he is busy elsewhere. Who fights already, against somebody played by the server, begins anew.
PracticePlayer* opponentWhoComes(PracticeServer& server, const PlayerId& id) {
    PracticePlayer* other = id.empty() ? nullptr : server.player(id);
    if (!other || !practiceChampionship(server).fighter(id)) return nullptr;
    if (!other->data<PracticeScene>().copyId) return other;
    if (!isOn(*other) || fightOf(*other).copyId != Duel) return nullptr;
    // The order matters: the lives are counted on the old fight, and the reset then makes the new
    // one start from the lives just stored.
    keepLives(*other);
    other->data<ChampionshipDuel>() = {};
    return other;
}

// His opponent comes with him when he is a player, too.
void enterDuel(PracticePlayer& player) {
    Cup& cup = practiceChampionship(player.server);
    if (player.data<PracticeScene>().copyId == Duel) return;
    Cup::Entry* own = cup.fighter(player.role.playerId);
    if (!own) return player.error(NoDuel);
    GoldBattlePlayer rival = practiceRivalInRound(player.server, player.role.playerId);
    // The rival has already won this round, so who comes only now has lost it.
    if (hasWon(cup, rival.playerId)) return lose(player, *own), player.error(NoDuel);
    PracticePlayer* other = opponentWhoComes(player.server, rival.playerId);
    // other is null when the rival is played by the server, and both loops pass over it.
    for (PracticePlayer* one : {&player, other})
        if (one) one->setProp(RoleProp::hp, one->prop(RoleProp::maxHp));
    if (other) {
        practiceEnterTogether({{&player, 1}, {other, 2}}, Duel, Duel);
    } else {
        expect(player, rival);
        practiceEnterScene(player, Duel, Duel);
    }
    // Comes after entering, when the new fight is there, and keeps it from outlasting the phase: a
    // fight of 300 seconds gets 120 when the phase has 120 left.
    for (PracticePlayer* one : {&player, other})
        if (one) fightOf(*one).secondsLeft = std::min(fightOf(*one).secondsLeft, clampTo<int>(cup.left()));
}
const PracticeEntrance duel(Duel, enterDuel);

// Who has gone out of it has lost it.
void watch(PracticePlayer& player) {
    // counts remembers that he was in a duel still open. If he is then in no copy at all, he
    // loses. If the fight is over but he still stands in it, the flag is cleared without a loss,
    // so going out afterwards costs nothing.
    ChampionshipDuel& own = player.data<ChampionshipDuel>();
    Cup::Entry* entry = practiceChampionship(player.server).fighter(player.role.playerId);
    if (isOn(player) && fightOf(player).copyId == Duel) own.counts = entry;
    else if (std::exchange(own.counts, false) && entry && !fightOf(player).copyId) lose(player, *entry);
}

} // namespace

void practiceSettleDuel(PracticePlayer& player) {
    if (!isOn(player) || fightOf(player).copyId != Duel) return;
    LivesLeft left = livesOf(player);
    // Equal lives aren't a win for the player.
    practiceEndFight(player, left.own > left.rival);
}

// ---- what players ask

ZK_ANSWER(CGCrossPVPGetGameReq) {
    PracticeServer& server = player.server;
    const PracticeFight& fight = fightOf(player);
    GCCrossPVPGetGameRsp game{.hp = player.prop(RoleProp::hp)};
    if (isOn(player)) {
        game.lifeCount = livesOf(player).own;
        // Goes out without a player, and so before the bets, which need one.
        if (fight.fighters.size() < 2) return player.send(game); // his rival has lost his connection
        const PracticeFighter& foe = fight.fighters[1];
        game.player = {.playerId = foe.playerId,
                       .roleName = foe.roleName,
                       .level = foe.level,
                       .career = foe.career,
                       .lifeCount = livesOf(player).rival};
        const auto& monsters = player.data<PracticeScene>().monsters;
        PracticePlayer* other = server.player(foe.playerId);
        // A rival played by the server is an object in the scene and has his health there; a real
        // one has it in his properties. If he is neither, no health is set.
        if (auto obj = monsters.find(foe.objId); obj != monsters.end())
            game.player->hp = obj->second.hp, game.player->maxHp = obj->second.maxHp;
        else if (other) game.player->hp = other->prop(RoleProp::hp), game.player->maxHp = other->prop(RoleProp::maxHp);
    } else {
        const Cup::Entry* own = practiceChampionship(server).entry(player.role.playerId);
        // Who hasn't signed up, or is out, gets no answer.
        if (!own || own->isOut) return;
        GoldBattlePlayer rival = practiceRivalInRound(server, player.role.playerId);
        const Cup::Entry* his = practiceChampionship(server).entry(rival.playerId);
        game.lifeCount = own->lives;
        game.player = {.playerId = rival.playerId,
                       .roleName = rival.roleName,
                       .level = rival.level,
                       .career = rival.career,
                       .lifeCount = his ? his->lives : Lives};
    }
    // Both ways to this point have set game.player, so it can be written to without a check.
    if (practiceChampionship(server).entry(player.role.playerId)) {
        game.selfBetCount = practiceBetsOn(server, player.role.playerId);
        game.player->betCount = practiceBetsOn(server, game.player->playerId);
    }
    player.send(game);
}

ZK_ANSWER(CGCrossPVPBuyBuffReq) {
    bool isMedicine = request.buffId == MIYAO;
    // Other buffs, and requests from outside such a fight, are passed over in silence before gold
    // is taken.
    if (fightOf(player).copyType != CopyDef::GoldBattle || (!isMedicine && request.buffId != DALIWAN)) return;
    if (!player.pay(RoleProp::gold, isMedicine ? 30 : 20)) return player.error(TooLittleGold);
    practiceGiveBuff(player, request.buffId, BuffTime);
    // For the others he is the rival, so his own id is the target.
    for (const auto& rival : practiceOthersIn(player)) tellBuff(*rival, player.role.playerId, request.buffId);
}

// A lost connection is no surrender: he may come back with the lives that are left.
ZK_ON_ENTER {
    Cup& cup = practiceChampionship(player.server);
    Cup::Entry* own = cup.fighter(player.role.playerId);
    if (!own) return;
    GoldBattlePlayer rival = practiceRivalInRound(player.server, player.role.playerId);
    if (hasWon(cup, rival.playerId)) lose(player, *own);
    else if (player.prop(CopyId) == Duel) expect(player, rival);
}
// Who came with 5 lives and fell twice has 3 in his entry when he comes back.
ZK_ON_LEAVE {
    if (isOn(player) && fightOf(player).copyId == Duel) keepLives(player);
}

// watch() must come first: the reset outside such a fight also clears counts, and a duel that was
// left would go unnoticed. Health is sent when it differs from the second before. The rival's
// buffs are just told here, and just for one who is an object in the scene. When time runs out at
// equal lives, the fight ends as not won.
ZK_ON_SECOND {
    watch(player);
    const PracticeFight& fight = fightOf(player);
    if (fight.copyType != CopyDef::GoldBattle) return void(player.data<ChampionshipDuel>() = {});
    if (fight.isOver || fight.fighters.size() < 2) return;
    Cup& cup = practiceChampionship(player.server);
    if (fight.copyId == Duel && cup.entry(player.role.playerId) && !cup.fighter(player.role.playerId))
        return practiceLeaveSoon(player, 1); // he has come back to a duel that is lost
    LivesLeft left = livesOf(player);
    tellLives(player, left);
    standUp(player);
    if (std::int64_t hp = player.prop(RoleProp::hp); hp != std::exchange(player.data<ChampionshipDuel>().hp, hp))
        player.send(GCPlayerAttrBroadcast{player.role.playerId, {{RoleProp::hp, hp}}});
    const ObjId& rival = fight.fighters[1].objId;
    if (fight.secondsLeft % RivalBuffEvery == 0 && player.data<PracticeScene>().monsters.contains(rival))
        tellBuff(player, rival, fight.secondsLeft % (2 * RivalBuffEvery) ? MIYAO : DALIWAN);
    // Who has more lives in the end has won.
    if (left.own == 0 || left.rival == 0 || fight.secondsLeft <= 1) practiceEndFight(player, left.own > left.rival);
}

} // namespace zk
