/*
 * Takes a team into a copy where wolves bite a tower, and runs it second by second. The hook of
 * each second first moves a waiting departure on. During the fight each player then gathers his
 * own kills, anger and wave rewards, while the one for whom practiceLeads holds also drives the
 * wolves and the members for whom the server has no player. That split keeps the common tower from
 * being bitten once for each player. WolfVillage is shared by those who entered together,
 * WolfHunter is each one's own, and endFight settles the result.
 */
#include "tables/Werewolf.h"

#include "base/Geometry.h"
#include "core/Date.h"
#include "core/Tables.h"
#include "practice/Copies.h"
#include "practice/Fight.h"
#include "protocol/Coins.h"
#include "protocol/Combat.h"
#include "protocol/CopyDef.h"
#include "protocol/Move.h"
#include "protocol/ObjDef.h"
#include "protocol/ObjType.h"
#include "protocol/RoleProp.h"
#include "protocol/Team.h"

#include <algorithm>
#include <cmath>

// The werewolf copy: a team goes there, draws identities, and keeps the wolves off a village's tower.
namespace zk {
namespace {

// The copies of this range differ in difficulty, while entries are counted on First for all of
// them.
constexpr int First = CopyDef::COPY_ID_WEREWOLF_FIRST, Last = CopyDef::COPY_ID_WEREWOLF_LAST;
enum Error : int { NoEntries = 7, NoTeam = 117011, NotOpen, NotLeader, MemberBusy, NoWolf };
// The values run without gaps because draws go from Guard to Knight, and those from Hunter on are
// the ones that need a wolf as target.
enum Identity : int { Guard = 4, Healer, Hunter, Prophet, Knight };
constexpr int AnswerTime = 35; // seconds that a team waits for everybody

constexpr const char* Tower = "village_tower"; // as the scenes name it
constexpr MapPos TowerPlace{1000, 650};
constexpr std::int64_t TowerLife = 100'000;
constexpr float RunSpeed = 260, Around = 190; // of the wolves, and how near they come
constexpr float SweepReach = 320;
constexpr int SealTime = 12, CardsAfter = 2; // seconds
constexpr int FirstDraws = 4;                // before it nobody of the people draws
constexpr int DrawFor = 4;                   // so many before the fight who has no identity gets one
constexpr int SkillEvery = 40;               // that people use theirs
constexpr int AngerOfASecond = 4, AngerOfAKill = 8;
constexpr int Reason = 40;

bool isWerewolf(int copyId) { return copyId >= First && copyId <= Last; }

// ---- the way there

// Who of the team still has to agree, and who already has. The player who has asked keeps it.
struct TeamDeparture {
    int copyId = 0; // 0 while nobody is asked
    std::vector<PlayerId> asked{}, going{};
    int secondsLeft = 0;
};

bool isInCopy(PracticePlayer* player) { return player->data<PracticeScene>().copyId != 0; }
bool isInTeam(PracticePlayer& player, const PlayerId& member) {
    return std::ranges::count(player.data<TeamData>().memberList, member, &TeamMember::playerId) > 0;
}

// Those of his team who are players, he too.
std::vector<PracticePlayer*> playersOf(PracticePlayer& player) {
    std::vector<PracticePlayer*> players;
    for (const TeamMember& member : player.data<TeamData>().memberList)
        if (PracticePlayer* one = player.server.player(member.playerId)) players.push_back(one);
    return players;
}

void answer(PracticePlayer& asker, const PlayerId& member, bool agrees) {
    TeamDeparture& way = asker.data<TeamDeparture>();
    // An asked member moves to going whatever he says. One who had agreed may still refuse, which
    // takes him out. Answers that change nothing end here and nobody is told.
    if (std::erase(way.asked, member)) way.going.push_back(member);
    else if (agrees || !std::erase(way.going, member)) return;
    for (PracticePlayer* one : playersOf(asker)) one->send(GCTeamCopyEchoNotify{agrees, member});
    if (!agrees) way = {};
}

void enter(const std::vector<PracticePlayer*>& players, int copyId);

// People agree one after another. Who has gone into another copy meanwhile has changed his mind, and who has joined
// the team since then stays where he is.
void depart(PracticePlayer& player) {
    TeamDeparture& way = player.data<TeamDeparture>();
    if (!way.copyId) return;
    auto hasLeft = [&](const PlayerId& id) { return !isInTeam(player, id); };
    // Done before anything is decided, so that someone who has left the team can neither hold it
    // up nor be taken along.
    std::erase_if(way.asked, hasLeft), std::erase_if(way.going, hasLeft);
    std::vector<PracticePlayer*> players;
    for (const PlayerId& id : way.going)
        if (PracticePlayer* one = player.server.player(id)) players.push_back(one);
    if (auto elsewhere = std::ranges::find_if(players, isInCopy); elsewhere != players.end())
        return answer(player, (*elsewhere)->role.playerId, false);
    // Members without a player agree here, the first of the list each second, so three of them
    // take three seconds.
    auto next = std::ranges::find_if(way.asked, [&](const PlayerId& id) { return !player.server.player(id); });
    // The id is copied, because answer takes a reference and erases that very element of the list.
    if (next != way.asked.end()) answer(player, PlayerId(*next), true);
    if (--way.secondsLeft <= 0 || (way.asked.empty() && players.empty())) way = {};
    // The departure is emptied before the entry, or the next second would enter again.
    if (way.copyId && way.asked.empty()) enter(players, std::exchange(way, {}).copyId);
}

// ---- in the copy

// What all who defend it share.
struct WolfVillage {
    std::int64_t life = TowerLife;
    std::map<int, PlayerId> drawn{}; // identities
    std::map<ObjId, int> sealed{};   // wolves, for so many seconds
    int wave = 0, arriveIn = 0;      // seconds until its wolves are there
};
// What a player has of his own there.
struct WolfHunter {
    int seconds = 0; // since he has come, 0 elsewhere
    // wave and fallen hold what has been counted so far, so the next second brings him just the
    // difference.
    int wave = 0, fallen = 0, anger = 0, score = 0;
    std::vector<Reward> won{}; // by the waves so far
};

// The others of the team walk and fight beside them.
void bringPeople(PracticePlayer& player) {
    GCObjEnterNotify entered;
    MapPos at = practicePosition(player);
    for (const TeamMember& member : player.data<TeamData>().memberList) {
        if (player.server.player(member.playerId)) continue;
        at.x += 60, at.y += entered.playerList.empty() ? 90 : -180;
        entered.playerList.push_back({.objId = member.playerId,
                                      .objName = member.name,
                                      .pos = at,
                                      .speed = int(RunSpeed),
                                      .level = member.level,
                                      .hp = 9000,
                                      .maxHp = 9000,
                                      .career = member.career,
                                      .power = member.power});
        player.data<PracticeScene>().people[member.playerId] = entered.playerList.back();
    }
    practiceTell(player, entered);
}

void enter(const std::vector<PracticePlayer*>& players, int copyId) {
    std::vector<PracticeEntrant> all;
    for (PracticePlayer* one : players) {
        ++practiceCopy(*one, First).times;
        practiceTellCopies(*one, {First});
        // The first player gets a new village and the others join it, so he has to be handled
        // before them, or they would share his old one.
        if (one == players.front()) one->renew<WolfVillage>();
        else one->share<WolfVillage>(*players.front());
        one->data<WolfHunter>() = {};
        all.push_back({one});
    }
    practiceEnterTogether(all, copyId, copyId);
    bringPeople(*players.front());
}

int difficulty(const PracticeFight& fight) { return fight.copyId - First + 1; }

template <class Call> void eachWolf(PracticePlayer& player, Call call) {
    // The ids are collected first, so that a call may hurt or kill wolves without disturbing a
    // walk through the map.
    std::vector<ObjId> alive;
    for (const auto& [id, wolf] : player.data<PracticeScene>().monsters)
        if (wolf.status != ObjStatus::DEAD) alive.push_back(id);
    for (const ObjId& id : alive) call(player.data<PracticeScene>().monsters[id]);
}

int identityOf(const WolfVillage& village, const PlayerId& playerId) {
    for (const auto& [type, owner] : village.drawn)
        if (owner == playerId) return type;
    return 0;
}

void draw(PracticePlayer& player, const PlayerId& playerId, int wanted = 0) {
    WolfVillage& village = player.data<WolfVillage>();
    std::vector<int> free;
    for (int type = Guard; type <= Knight; ++type)
        if (!village.drawn.contains(type)) free.push_back(type);
    if (identityOf(village, playerId) || free.empty()) return;
    // An identity that is wanted but drawn already, or the default 0, leads to a random free one.
    // With 4 alone gone, asking for 4 yields one of 5 to 8.
    int type = std::ranges::count(free, wanted) ? wanted : free[std::size_t(randomInt(0, int(free.size()) - 1))];
    village.drawn[type] = playerId;
    practiceTell(player, GCTeamCopyChoiceHeroNotify{type, playerId});
}

GCPlayerAttrBroadcast towerLife(PracticePlayer& player) {
    return {Tower, {{RoleProp::maxHp, TowerLife}, {RoleProp::hp, player.data<WolfVillage>().life}}};
}

void tellGains(PracticePlayer& player) {
    const WolfHunter& hunter = player.data<WolfHunter>();
    const std::vector<TeamMember>& team = player.data<TeamData>().memberList;
    auto seat = std::ranges::find(team, player.role.playerId, &TeamMember::playerId);
    int number = seat == team.end() ? 1 : int(seat - team.begin()) + 1;
    player.send(GCGetTeamCopyScoreAndAngerNotify{hunter.score, hunter.anger, number});
}

// People draw after a while, and who has nothing at the end gets something.
void choose(PracticePlayer& player, int secondsLeft) {
    // Each member without a player adds 2 to the wait, whether he has drawn or not, so they draw
    // at seconds 6, 8, 10 and so on, and keep their turns. Later calls change nothing for them,
    // since draw passes over whoever has an identity.
    int wait = FirstDraws;
    for (const TeamMember& member : player.data<TeamData>().memberList)
        if (!player.server.player(member.playerId) && player.data<WolfHunter>().seconds >= (wait += 2))
            draw(player, member.playerId);
    if (secondsLeft <= DrawFor) draw(player, player.role.playerId);
}

// The wolves run to the tower from all sides. Tells how many seconds the last one takes.
int sendWolves(PracticePlayer& player) {
    constexpr MapPos Places[] = {{Around, 40}, {Around - 50, -90}, {-Around, 20}, {-60, -130}, {90, 130}};
    std::size_t number = 0;
    float longest = 0;
    eachWolf(player, [&](ObjRecord& wolf) {
        MapPos place = Places[number++ % std::size(Places)];
        // The record jumps to the end of the run at once, while the clients are shown the way from
        // the old place. The seconds returned therefore have to pass before the wolves may bite.
        MapPos from = std::exchange(wolf.pos, {TowerPlace.x + place.x, TowerPlace.y + place.y});
        practiceTell(player, GCObjMoveNotify{wolf.objId, from, wolf.pos, int(RunSpeed), {}});
        longest = std::max(longest, distance({from.x, from.y}, {wolf.pos.x, wolf.pos.y}));
    });
    // Rounded up, so a run of 600 at a speed of 260 takes 3 seconds, not 2. Without wolves it is
    // 0.
    return int(std::ceil(longest / RunSpeed));
}

// What the wolves do in a second of the fight.
void fightOn(PracticePlayer& player, const PracticeFight& fight) {
    WolfVillage& village = player.data<WolfVillage>();
    // A new wave is sent off just once, as the exchange stores it while comparing. With a run of 3
    // seconds, this call and the next two return early, and the fourth bites.
    if (std::exchange(village.wave, fight.wave) != fight.wave) village.arriveIn = sendWolves(player);
    if (village.arriveIn > 0) return void(--village.arriveIn); // whoever bites stands still
    // On the first difficulty a bite takes 100000 * 2 / 1000 = 200, and 600 when a boss bites.
    std::int64_t bite = TowerLife * (1 + difficulty(fight)) / 1000, before = village.life;
    eachWolf(player, [&](ObjRecord& wolf) {
        // A seal is used up by the bites it stops: 12 of them, before the wolf bites again.
        if (auto sealed = village.sealed.find(wolf.objId); sealed != village.sealed.end() && sealed->second-- > 0)
            return;
        village.life -= bite * (ObjType::isBoss(wolf.objType) ? 3 : 1);
        practiceTell(player, GCUseSkillNotify{wolf.objId, 1});
    });
    // Several bites together can go past 0, and the check for the end below asks for exactly 0.
    village.life = std::max<std::int64_t>(0, village.life);
    if (village.life != before) practiceTell(player, towerLife(player));
    if (village.life == 0) practiceEndFight(player, false);
}

void gain(PracticePlayer& player, const std::vector<Reward>& rewards) {
    // Rewards are given as they come. won is the list shown at the end, so what is in it mustn't
    // be given again there.
    practiceAddRewards(player.data<WolfHunter>().won, rewards);
    practiceGive(player, rewards, Reason);
}

void passWave(PracticePlayer& player, int copyId, int wave) {
    const CopyConfig* copy = require<CopyConfig>().find(copyId);
    if (!copy) return;
    auto brought = copy->waveReward.find(wave);
    if (brought != copy->waveReward.end()) gain(player, brought->second);
}

void countKills(PracticePlayer& player, const PracticeFight& fight) {
    WolfHunter& hunter = player.data<WolfHunter>();
    // fight.fallen is a running total. With 5 counted and 7 fallen on difficulty 3, this makes 2
    // kills, a score of 6 and 16 anger.
    int kills = fight.fallen - std::exchange(hunter.fallen, fight.fallen), score = kills * difficulty(fight);
    hunter.score += score;
    hunter.anger += AngerOfAKill * kills;
    if (score) player.addProp(RoleProp::teamCopyScore, score, Reason);
}

// What a second of it brings him.
void gather(PracticePlayer& player, const PracticeFight& fight) {
    WolfHunter& hunter = player.data<WolfHunter>();
    // The wave paid for is the one just left, the old value from the exchange. The last wave has
    // no successor, so endFight pays for it.
    if (hunter.wave != fight.wave) passWave(player, fight.copyId, std::exchange(hunter.wave, fight.wave));
    countKills(player, fight);
    hunter.anger += AngerOfASecond;
    tellGains(player);
    int wolves = 0;
    eachWolf(player, [&](ObjRecord&) { ++wolves; });
    if (wolves) // no wave is announced while they are there
        player.send(GCGetCopyInfoRsp{.copyId = fight.copyId,
                                     .wave = fight.wave,
                                     .monsterCount = wolves,
                                     .time = std::max(0, fight.secondsLeft)});
}

void useSkill(PracticePlayer& player, int identity, const ObjId& target) {
    WolfVillage& village = player.data<WolfVillage>();
    const auto& monsters = player.data<PracticeScene>().monsters;
    auto aim = monsters.find(target);
    if (identity == Guard) {
        // A quarter, 25000, comes back, but not beyond the full life: 90000 becomes 100000.
        village.life = std::min(TowerLife, village.life + TowerLife / 4);
        practiceTell(player, towerLife(player));
    } else if (identity == Healer) {
        player.setProp(RoleProp::hp, player.prop(RoleProp::maxHp));
    } else if (aim != monsters.end() && identity == Hunter) {
        practiceHurt(player, target, aim->second.maxHp / 2);
    } else if (aim != monsters.end() && identity == Prophet) {
        village.sealed[target] = SealTime;
        practiceSlow(player, target);
    } else if (aim != monsters.end()) {
        MapPos at = aim->second.pos;
        eachWolf(player, [&](ObjRecord& wolf) {
            if (distance({wolf.pos.x, wolf.pos.y}, {at.x, at.y}) < SweepReach)
                practiceHurt(player, wolf.objId, wolf.maxHp / 3);
        });
    }
}

// The people of the team have identities as well, and use them now and then.
void helpOut(PracticePlayer& player) {
    // Copied, so that nothing a skill brings about can change the list while it is walked.
    const WolfVillage village = player.data<WolfVillage>();
    ObjId target;
    eachWolf(player, [&](ObjRecord& wolf) { target = wolf.objId; });
    if (target.empty()) return;
    // The identity shifts the turns so that they don't all act at once: Guard (4) at second 12,
    // since 12 + 28 = 40, and Healer (5) at second 5, then again every 40 seconds.
    for (const auto& [identity, owner] : village.drawn)
        if (!player.server.player(owner) && (player.data<WolfHunter>().seconds + 7 * identity) % SkillEvery == 0)
            useSkill(player, identity, target);
}

void endFight(PracticePlayer& player, const PracticeFight& fight, bool isWon) {
    const CopyConfig* copy = require<CopyConfig>().find(fight.copyId);
    if (!copy) return;
    practiceLeaveSoon(player);
    // Kills since the last second have to be in the score before it is shown below.
    countKills(player, fight);
    GCCopyResultNotify result{.copyId = fight.copyId,
                              .result = isWon ? 1 : 2,
                              .param = 1,
                              .exp = fight.exp,
                              .rewardAttrs = {{RoleProp::tael, fight.tael}}};
    if (isWon) {
        // The division drops the rest: full life gives 3 stars, 50000 gives 2 and 49999 gives 1.
        result.star = 1 + int(2 * player.data<WolfVillage>().life / TowerLife); // for what is left of the village
        passWave(player, fight.copyId, fight.wave);
        gain(player, copy->item);
        result.rewardItems = player.data<WolfHunter>().won;
        // Shown among the rewards but not given here, as countKills has added it already.
        practiceAddRewards(result.rewardItems, {{coinOf(RoleProp::teamCopyScore), player.data<WolfHunter>().score}});
        practiceCopy(player, fight.copyId).state = CopyDef::StatePassed;
        int next = std::min(Last, fight.copyId + 1);
        // The larger state is kept, so a next copy that is further than open isn't set back. After
        // Last, next is Last itself.
        practiceCopy(player, next).state = std::max<int>(CopyDef::StateOpen, practiceCopy(player, next).state);
        practiceTellCopies(player, {fight.copyId, next});
        practiceTaskCopy(player, fight.copyId);
        practiceOriginCopy(player, fight.copyId);
    }
    player.send(result);
}

const struct Ends {
    // Built as the program starts, which registers endFight for all copies of the range before a
    // fight can end.
    Ends() {
        for (int copyId = First; copyId <= Last; ++copyId) PracticeFightEnd(copyId, endFight);
    }
} ends;

} // namespace

ZK_ANSWER(CGEnterTeamCopyReq) {
    const TeamData& team = player.data<TeamData>();
    const CopyConfig* shared = require<CopyConfig>().find(First);
    TeamDeparture& way = player.data<TeamDeparture>();
    if (!shared || !isWerewolf(request.copyId) || way.copyId) return;
    if (team.memberList.empty()) return player.error(NoTeam);
    // Where the server has no player for the leader, another member may ask in his stead.
    if (team.leaderId != player.role.playerId && player.server.player(team.leaderId)) return player.error(NotLeader);
    if (practiceCopy(player, request.copyId).state < CopyDef::StateOpen) return player.error(NotOpen);
    std::vector<PracticePlayer*> players = playersOf(player);
    if (std::ranges::any_of(players, [&](auto* one) { return practiceEntriesLeft(*one, *shared) <= 0; }))
        return player.error(NoEntries);
    if (std::ranges::any_of(players, isInCopy)) return player.error(MemberBusy);
    // The leader counts as having agreed and stands first, so if he is a player, the team's
    // village is his.
    way = {request.copyId, {}, {team.leaderId}, AnswerTime};
    for (const TeamMember& member : team.memberList)
        if (member.playerId != team.leaderId) (member.isFollowing ? way.going : way.asked).push_back(member.playerId);
    for (PracticePlayer* one : players) one->send(GCTeamCopyNotify{request.copyId});
}

ZK_ANSWER(CGEnterTeamCopyEchoReq) {
    // Each player keeps his own departure, so the answer is offered to all of them; where this
    // member isn't listed, it is ignored.
    for (PracticePlayer* one : playersOf(player)) answer(*one, player.role.playerId, request.echo == 1);
}

ZK_ANSWER(CGTeamCopyChoiceHeroReq) {
    const PracticeFight& fight = player.data<PracticeFight>();
    if (isWerewolf(fight.copyId) && fight.wave == 0) draw(player, player.role.playerId, request.heroType);
}

ZK_ANSWER(CGGetTeamCopyScoreAndAngerReq) {
    if (isWerewolf(player.data<PracticeFight>().copyId)) tellGains(player);
}

ZK_ANSWER(CGTeamCopyUseSkillReq) {
    const PracticeFight& fight = player.data<PracticeFight>();
    WolfHunter& hunter = player.data<WolfHunter>();
    int identity = identityOf(player.data<WolfVillage>(), player.role.playerId);
    const CopyTeamOtherConfig* cfg = require<CopyTeamOtherConfig>().find(identity);
    if (!isWerewolf(fight.copyId) || fight.isOver || !cfg || hunter.anger < cfg->skillRelieve) return;
    const auto& monsters = player.data<PracticeScene>().monsters;
    auto aim = monsters.find(request.objId);
    bool isWolf = aim != monsters.end() && aim->second.status != ObjStatus::DEAD;
    if (identity >= Hunter && !isWolf) return player.error(NoWolf); // his anger isn't lost on the tower or a friend
    // All anger goes, also what exceeds the need: 130 with a skillRelieve of 100 leaves 0.
    hunter.anger = 0;
    player.send(GCTeamCopyUseSkillRsp{});
    useSkill(player, identity, request.objId);
}

// Who comes back into the copy goes on as he was, and is told anew how it stands.
ZK_ON_LEAVE { player.data<WolfHunter>().seconds = -1; }

ZK_ON_SECOND {
    depart(player);
    const PracticeFight& fight = player.data<PracticeFight>();
    WolfHunter& hunter = player.data<WolfHunter>();
    if (!isWerewolf(fight.copyId)) {
        // Seconds other than 0 are left over from a stay, so he gets a village of his own again,
        // apart from the one the team shared.
        if (std::exchange(hunter, {}).seconds) player.renew<WolfVillage>();
        return;
    }
    if (fight.wave < hunter.wave) // the fight that he has left is long over
        hunter = {.seconds = hunter.seconds}, player.renew<WolfVillage>();
    if (++hunter.seconds == CardsAfter) {
        int left = fight.wave == 0 ? fight.untilWave : 0; // to draw
        player.send(GCGetTeamCopyHeroInfoRsp{player.data<WolfVillage>().drawn, left * 1000});
        player.send(GCCopyTeamTowerIdNotify{Tower});
        player.send(towerLife(player));
    }
    if (fight.isOver) return;
    if (fight.wave == 0) return choose(player, fight.untilWave);
    gather(player, fight);
    if (!practiceLeads(player)) return;
    helpOut(player);
    if (!fight.isOver) fightOn(player, fight);
}

} // namespace zk
