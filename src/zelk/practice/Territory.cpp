/*
 * Runs a guild battle over a territory for each player in it. Every second the tick settles who
 * holds the totem and wears down his own guild's flag; every third second it also sends him the
 * scores and writes the leading guild into the server's PracticeWar. The end of the fight marks
 * the leader once more and gives the rewards. TerritoryWar keeps what is reckoned per player, the
 * totem's holder and his spent resources, and is reached through warOf, which drops the leftovers
 * of an earlier fight. Chariots are buffs that he buys, and his look follows them.
 */
#include "protocol/Territory.h"

#include "base/Clock.h"
#include "core/Date.h"
#include "core/Tables.h"
#include "practice/Battles.h"
#include "practice/Buffs.h"
#include "practice/Forms.h"
#include "practice/Guild.h"
#include "practice/Territories.h"
#include "protocol/Combat.h"
#include "protocol/CopyDef.h"
#include "protocol/RoleProp.h"
#include "tables/Battle.h"
#include "tables/Gang.h"

#include <algorithm>
#include <cmath>

// The war of two guilds over a territory: their flags, the totem, resources, and chariots for them.
namespace zk {
namespace {

// The flags take the numbers after the totem's, 0x70113402 and 0x70113403, so the order of these
// names matters.
enum Boss : std::uint32_t { Totem = 0x70113401, OwnFlag, RivalFlag };
enum : int { Ballista = 71, Catapult = 72, ByResources = 1, ByGold = 2, ByBoundGold = 3 };
constexpr int Reason = 42, TellEvery = 3, ChariotTime = 600, ResourcesOfOne = 10, TooLittle = 3;
constexpr int DefendingCamp = 12;
constexpr double LeastOfFlag = .1, HurtOfFlag = 240; // life that a foe takes from a guild's banner in a second

struct TerritoryWar {
    TerritorySide holder = TerritorySide::Nobody; // of the totem
    int spent = 0;                                // resources
    double endsAt = 0;
};

// Of the war that he is in, also after he has been away.
TerritoryWar& warOf(PracticePlayer& player) {
    constexpr double Leeway = 30;
    TerritoryWar& war = player.data<TerritoryWar>();
    const PracticeFight& fight = player.data<PracticeFight>();
    if (fight.copyType != CopyDef::Ligeance) return war;
    // Within one fight this moment hardly moves: 300 seconds left at 700 and 200 left at 800 both
    // give 1000. A jump of more than Leeway means another fight, so holder and spent start anew.
    double endsAt = the<Clock>().now() + fight.secondsLeft;
    if (std::abs(std::exchange(war.endsAt, endsAt) - endsAt) > Leeway) war = {.endsAt = endsAt};
    return war;
}

// No balance is stored: with 7 fallen and 50 spent, he has 7 * 10 - 50 = 20.
int resourcesOf(PracticePlayer& player) {
    return player.data<PracticeFight>().fallen * ResourcesOfOne - warOf(player).spent;
}

GangId guildOf(const PracticePlayer& player) {
    std::int64_t id = player.prop(RoleProp::gangId);
    return id ? std::to_string(id) : "";
}
// The flags are named from the attackers' side: the own flag of camp 12 is RivalFlag, that of
// another camp is OwnFlag.
std::uint32_t flagOf(PracticePlayer& player, bool isOwn) {
    return (player.prop(RoleProp::camp) == DefendingCamp) == isOwn ? RivalFlag : OwnFlag;
}

// 0 stands for a boss who is still to come back as well as for one who isn't listed.
double lifeOf(PracticePlayer& player, std::uint32_t kind) {
    for (const PracticeBoss& boss : practiceBosses(player))
        if (boss.monsterId == kind) return boss.backIn ? 0 : boss.hpRate;
    return 0;
}

void tell(PracticePlayer& player) {
    const PracticeFight& fight = player.data<PracticeFight>();
    GCLigeanceGangScoreNotify war{.totemHpRate = lifeOf(player, Totem)};
    GangId rival = practiceWarRival(player.server, guildOf(player));
    auto& guilds = practiceGuilds(player.server);
    for (const PracticeFighter& fighter : fight.everybody()) {
        bool isMate = practiceIsMate(player, fighter);
        // Without a known rival the word "rival" is the key, so that all foes still share one
        // entry.
        GangId id = isMate ? guildOf(player) : rival.empty() ? "rival" : rival;
        // The entry appears with the first fighter of a side. Further ones write name and flag
        // life again, and only the score adds up.
        TerritoryScore& guild = war.gangScoreMap[id];
        guild.gangName =
            !isMate && guilds.contains(rival) ? guilds.at(rival).record().name : practiceGuildOf(player, fighter);
        guild.hpRate = lifeOf(player, flagOf(player, isMate));
        guild.gangScore += fighter.score;
    }
    player.send(war);
}

// The side that has hurt the totem most holds it once it has fallen.
void watchTotem(PracticePlayer& player) {
    TerritoryWar& war = warOf(player);
    // The holder is settled once; later damage can't change him.
    if (lifeOf(player, Totem) > 0 || war.holder != TerritorySide::Nobody) return;
    std::int64_t defended = 0, attacked = 0;
    PracticeFight& fight = player.data<PracticeFight>();
    for (const PracticeFighter& fighter : fight.everybody())
        if (auto hurt = fight.hurts[Totem].find(fighter.playerId); hurt != fight.hurts[Totem].end())
            (fighter.camp == DefendingCamp ? defended : attacked) += hurt->second;
    // Equal damage, such as 500 and 500, gives the totem to the attackers.
    war.holder = defended > attacked ? TerritorySide::Defenders : TerritorySide::Attackers;
    player.send(GCLigeanceTotemAffiliationRsp{war.holder});
}

// Who holds the totem wins the war, or while it stands, who has the higher score.
void tellWhoLeads(PracticePlayer& player) {
    GangId own = guildOf(player), rival = practiceWarRival(player.server, own);
    PracticeWar& war = practiceWar(player.server);
    if (rival.empty() || !war.runs) return;
    int scores[2]{};
    for (const PracticeFighter& fighter : player.data<PracticeFight>().everybody())
        scores[practiceIsMate(player, fighter)] += fighter.score;
    TerritorySide holder = warOf(player).holder;
    bool defends = player.prop(RoleProp::camp) == DefendingCamp;
    // scores[1] is that of his mates, and a draw counts for them. If the attackers hold the totem,
    // a defender gets false == true, so his rival leads.
    bool leads =
        holder == TerritorySide::Nobody ? scores[1] >= scores[0] : (holder == TerritorySide::Defenders) == defends;
    // One guild goes out as the other comes in, because end() asks whether a guild is in the map
    // and not for its value.
    war.ahead.erase(leads ? rival : own);
    war.ahead[leads ? own : rival] = true;
}

// His guild's own flag is nothing that he can strike. It stands the longer, the better the guild's banner is.
void hurtOwnFlag(PracticePlayer& player) {
    const PracticeGuild* guild = practiceGuild(player);
    // A player without a guild is reckoned with a banner of level 1.
    double life = double(rowOrNone<GangBannerConfig>(guild ? guild->info.bannerLevel : 1).maxHp);
    for (auto& [id, monster] : player.data<PracticeScene>().monsters) {
        if (monster.objType != flagOf(player, true)) continue;
        if (!monster.camp) monster.camp = int(player.prop(RoleProp::camp)), practiceShow(player, monster);
        // This is checked before the blow, so the last one may take the flag below a tenth. From
        // then on it is left alone here.
        if (double(monster.hp) < LeastOfFlag * double(monster.maxHp)) continue;
        // The loss is scaled from banner to flag: with a banner of 24000 and a flag of 1000000,
        // one share is 240 / 24000 * 1000000 = 10000. The random factor may be 0.
        monster.hp -= std::int64_t(HurtOfFlag / life * double(monster.maxHp) * randomInt(0, 3));
        player.send(GCPlayerAttrBroadcast{id, {{RoleProp::hp, monster.hp}}});
    }
}

void end(PracticePlayer& player, const PracticeFight& fight, bool) {
    // This has to come first, since isLost below reads the map that it brings up to date.
    tellWhoLeads(player);
    // The loser has the next one, which the two held before or change for it.
    int territory = std::max(1, practiceWarTerritory(player.server, guildOf(player)));
    bool isLost = practiceWar(player.server).ahead.contains(practiceWarRival(player.server, guildOf(player)));
    // With territory 3 the winner is told 3 and the loser 4; a loser at 10 stays at 10.
    GCLigeanceResultNotify result{.ligeance = std::min(10, territory + isLost), .myScore = fight.ownScore()};
    if (const CopyConfig* copy = require<CopyConfig>().find(fight.copyId)) // as the map tells
        practiceAddRewards(result.awards, copy->rewardDescList);
    // The awards of all steps that his score reaches add up, not just the highest one.
    for (const LigeanceLeveAwardsConfig* award : rowsOf<LigeanceLeveAwardsConfig>())
        if (award->point <= result.myScore) practiceAddRewards(result.awards, award->autoAwards);
    practiceGive(player, result.awards, Reason);
    player.send(result);
    practiceLeaveSoon(player, 15);
}
const PracticeFightEnd warEnd(CopyDef::Ligeance, end);

void leaveChariot(PracticePlayer& player) {
    for (int buff : {Ballista, Catapult}) practiceTakeBuff(player, buff);
}

// Whoever is a chariot looks like one.
void showChariot(PracticePlayer& player) {
    constexpr std::pair<int, std::int64_t> Looks[] = {{Ballista, 0x60250071}, {Catapult, 0x60250072}};
    // The look is read once, before the loop. When Catapult replaces Ballista, the first round
    // puts his clothes back on and the second still sees a different look and shows the new one.
    std::int64_t shown = player.prop(RoleProp::avatarId);
    for (auto [buff, look] : Looks) {
        bool isOne = practiceHasBuff(player, buff);
        if (isOne && shown != look) return practiceShowLook(player, RoleProp::avatarId, look);
        if (!isOne && shown == look) practiceShowClothes(player);
    }
}

// An unknown way to pay, or too few resources, gives false and takes nothing.
bool payChariot(PracticePlayer& player, const LigeanceConfig::ChariotCost& cost, int way) {
    if (way == ByGold) return player.pay(RoleProp::gold, cost.gold);
    if (way == ByBoundGold) return player.pay(RoleProp::bindGold, cost.bindGold);
    if (way != ByResources || resourcesOf(player) < cost.res) return false;
    // Only the count of spent resources rises: of 120 earned, a cost of 50 leaves 70.
    warOf(player).spent += int(cost.res);
    return true;
}

} // namespace

ZK_ANSWER(CGligeanceGangScoreReq) { tell(player); }
ZK_ANSWER(CGLigeanceTotemAffiliationReq) { player.send(GCLigeanceTotemAffiliationRsp{warOf(player).holder}); }
ZK_ANSWER(CGLigeanceSelfResDataReq) {
    player.send(GCLigeanceSelfResDataRsp{request.from, resourcesOf(player), player.data<PracticeFight>().ownScore()});
}
ZK_ANSWER(CGBuyChariotReq) {
    const LigeanceConfig* cfg = require<LigeanceConfig>().find(1);
    if (!cfg || player.data<PracticeFight>().copyType != CopyDef::Ligeance) return;
    // The price is looked up before anything is paid, so a buff that isn't for sale costs nothing.
    auto cost = cfg->chariotCost.find(request.buffId);
    if (cost == cfg->chariotCost.end()) return;
    if (!payChariot(player, cost->second, request.type)) return player.error(TooLittle);
    player.send(GCBuyChariotRsp{});
    practiceGiveBuff(player, request.buffId, ChariotTime);
    practiceTakeBuff(player, request.buffId == Ballista ? Catapult : Ballista); // he is one at a time
    // The look depends on which buffs remain, so it comes after both changes.
    showChariot(player);
}
// Giving up a chariot returns neither gold nor resources.
ZK_ANSWER(CGCancelChariotReq) {
    leaveChariot(player);
    showChariot(player);
}

// Outside the war the chariot buffs are taken away each second, so none outlasts it for long. The
// totem is watched before the leader is told, so that a new holder counts in the same second. Once
// the fight is over, flag, totem and leader are no longer touched from here.
ZK_ON_SECOND {
    const PracticeFight& fight = player.data<PracticeFight>();
    if (fight.copyType != CopyDef::Ligeance) leaveChariot(player);
    showChariot(player);
    if (fight.copyType != CopyDef::Ligeance || fight.isOver) return;
    practiceWar(player.server).fighters[player.role.playerId] = true;
    watchTotem(player);
    hurtOwnFlag(player);
    if (fight.secondsLeft % TellEvery == 0) tell(player), tellWhoLeads(player);
}

} // namespace zk
