#include "tables/Werewolf.h"

#include "base/Geometry.h"
#include "core/Date.h"
#include "core/Tables.h"
#include "practice/Copies.h"
#include "practice/Fight.h"
#include "practice/People.h"
#include "protocol/Combat.h"
#include "protocol/CopyDef.h"
#include "protocol/Move.h"
#include "protocol/ObjDef.h"
#include "protocol/ObjType.h"
#include "protocol/RoleProp.h"
#include "protocol/Team.h"

#include <algorithm>

// The werewolf copy: a team goes there, draws identities, and keeps the wolves off a village's tower.
namespace zk {
namespace {

constexpr int First = CopyDef::COPY_ID_WEREWOLF_FIRST, Last = CopyDef::COPY_ID_WEREWOLF_LAST;
enum Error : int { NoEntries = 7, NoTeam = 117001, NotOpen = 117002 };
enum Identity : int { Guard = 4, Healer, Hunter, Prophet, Knight };
constexpr int AnswerTime = 35; // seconds that the team waits for everybody

constexpr const char* Tower = "village_tower"; // as the scenes name it
constexpr MapPos TowerPlace{1000, 650};
constexpr std::int64_t TowerLife = 100'000;
constexpr float RunSpeed = 260, Around = 190; // of the wolves, and how near they come
constexpr float SweepReach = 320;
constexpr int SealTime = 12, CardsAfter = 2; // seconds
constexpr int DrawFor = 4;                   // so many before the fight who has no identity gets one
constexpr int AngerOfASecond = 4, AngerOfAKill = 8;
constexpr int Reason = 40;

bool isWerewolf(int copyId) { return copyId >= First && copyId <= Last; }

// ---- the way there

// Who of the team still has to agree.
struct Departure {
    int copyId = 0; // 0 while nobody is asked
    std::vector<PlayerId> asked{};
    int secondsLeft = 0;
};

void answer(PracticePlayer& player, const PlayerId& member, int echo) {
    Departure& way = player.data<Departure>();
    if (!std::erase(way.asked, member)) return;
    player.send(GCTeamCopyEchoNotify{echo, member});
    if (!echo) way = {};
}

void depart(PracticePlayer& player) {
    Departure& way = player.data<Departure>();
    if (!way.copyId) return;
    auto next = std::ranges::find_if(way.asked, [&](const PlayerId& member) { return member != player.role.playerId; });
    if (next != way.asked.end()) answer(player, PlayerId(*next), 1);
    if (--way.secondsLeft <= 0) way = {};
    if (!way.copyId || !way.asked.empty()) return;
    int copyId = std::exchange(way, {}).copyId;
    ++practiceCopy(player, First).times;
    practiceTellCopies(player, {First});
    practiceEnterScene(player, copyId, copyId);
}

// ---- in the copy

struct Village {
    std::int64_t life = TowerLife;
    std::map<int, PlayerId> drawn{}; // identities
    std::map<ObjId, int> sealed{};   // wolves, for so many seconds
    std::vector<Reward> won{};       // by the waves so far
    int wave = 0, seconds = 0, fallen = 0, anger = 0, score = 0;
};

int difficulty(const PracticeFight& fight) { return fight.copyId - First + 1; }

template <class Call> void eachWolf(PracticePlayer& player, Call call) {
    std::vector<ObjId> alive;
    for (const auto& [id, wolf] : player.data<PracticeScene>().monsters)
        if (wolf.status != ObjStatus::DEAD) alive.push_back(id);
    for (const ObjId& id : alive) call(player.data<PracticeScene>().monsters[id]);
}

int identityOf(const Village& village, const PlayerId& playerId) {
    for (const auto& [type, owner] : village.drawn)
        if (owner == playerId) return type;
    return 0;
}

void draw(PracticePlayer& player, const PlayerId& playerId, int wanted = 0) {
    Village& village = player.data<Village>();
    std::vector<int> free;
    for (int type = Guard; type <= Knight; ++type)
        if (!village.drawn.contains(type)) free.push_back(type);
    if (identityOf(village, playerId) || free.empty()) return;
    int type = std::ranges::count(free, wanted) ? wanted : free[std::size_t(randomInt(0, int(free.size()) - 1))];
    village.drawn[type] = playerId;
    player.send(GCTeamCopyChoiceHeroNotify{type, playerId});
}

void tellTower(PracticePlayer& player) {
    std::int64_t life = player.data<Village>().life;
    player.send(GCPlayerAttrBroadcast{Tower, {{RoleProp::maxHp, TowerLife}, {RoleProp::hp, life}}});
}

void tellGains(PracticePlayer& player) {
    const Village& village = player.data<Village>();
    const std::vector<TeamMember>& team = player.data<TeamData>().memberList;
    auto seat = std::ranges::find(team, player.role.playerId, &TeamMember::playerId);
    int number = seat == team.end() ? 1 : int(seat - team.begin()) + 1;
    player.send(GCGetTeamCopyScoreAndAngerNotify{village.score, village.anger, number});
}

// The others draw after a while, and who has nothing at the end gets something.
void choose(PracticePlayer& player, int secondsLeft) {
    Village& village = player.data<Village>();
    int wait = 4;
    for (const TeamMember& member : player.data<TeamData>().memberList)
        if (member.playerId != player.role.playerId && village.seconds >= (wait += 2)) draw(player, member.playerId);
    if (secondsLeft <= DrawFor) draw(player, player.role.playerId);
}

// The wolves run to the tower from all sides.
void sendWolves(PracticePlayer& player) {
    int number = 0;
    eachWolf(player, [&](ObjRecord& wolf) {
        constexpr MapPos Places[] = {{Around, 40}, {Around - 50, -90}, {-Around, 20}, {-60, -130}, {90, 130}};
        MapPos place = Places[std::size_t(number++) % std::size(Places)];
        MapPos from = std::exchange(wolf.pos, {TowerPlace.x + place.x, TowerPlace.y + place.y});
        player.send(GCObjMoveNotify{wolf.objId, from, wolf.pos, int(RunSpeed), {}});
    });
}

void gain(PracticePlayer& player, const std::vector<Reward>& rewards) {
    practiceAddRewards(player.data<Village>().won, rewards);
    practiceGive(player, rewards, Reason);
}

void passWave(PracticePlayer& player, int copyId, int wave) {
    const CopyConfig* copy = require<CopyConfig>().find(copyId);
    if (!copy) return;
    auto brought = copy->waveReward.find(wave);
    if (brought != copy->waveReward.end()) gain(player, brought->second);
}

void defend(PracticePlayer& player, const PracticeFight& fight) {
    Village& village = player.data<Village>();
    if (fight.wave != village.wave) {
        passWave(player, fight.copyId, std::exchange(village.wave, fight.wave));
        sendWolves(player);
    }
    int kills = fight.fallen - std::exchange(village.fallen, fight.fallen), wolves = 0;
    village.score += kills * difficulty(fight);
    player.addProp(RoleProp::teamCopyScore, kills * difficulty(fight), Reason);
    village.anger += AngerOfASecond + AngerOfAKill * kills;
    std::int64_t bite = TowerLife * (1 + difficulty(fight)) / 1000, life = village.life;
    std::size_t helpers = std::max<std::size_t>(1, player.data<TeamData>().memberList.size()) - 1;
    eachWolf(player, [&](ObjRecord& wolf) {
        ++wolves;
        if (auto sealed = village.sealed.find(wolf.objId); sealed != village.sealed.end() && --sealed->second > 0)
            return;
        village.life -= bite * (ObjType::isBoss(wolf.objType) ? 3 : 1);
        player.send(GCUseSkillNotify{wolf.objId, 1});
    });
    // The rest of the team fights, too, and leaves him the last blow.
    eachWolf(player, [&](ObjRecord& wolf) {
        std::int64_t hurt = std::min(wolf.hp - 1, wolf.maxHp * std::int64_t(helpers) / 40);
        if (hurt <= 0) return;
        wolf.hp -= hurt;
        player.send(GCPlayerAttrBroadcast{wolf.objId, {{RoleProp::hp, wolf.hp}}});
    });
    village.life = std::max<std::int64_t>(0, village.life);
    if (village.life != life) tellTower(player);
    tellGains(player);
    // While wolves are there, no wave is announced.
    if (wolves)
        player.send(GCGetCopyInfoRsp{.copyId = fight.copyId,
                                     .wave = fight.wave,
                                     .monsterCount = wolves,
                                     .time = std::max(0, fight.secondsLeft)});
    if (village.life == 0) practiceEndFight(player, false);
}

void useSkill(PracticePlayer& player, int identity, const ObjId& target) {
    Village& village = player.data<Village>();
    const auto& monsters = player.data<PracticeScene>().monsters;
    auto aim = monsters.find(target);
    if (identity == Guard) {
        village.life = std::min(TowerLife, village.life + TowerLife / 4);
        tellTower(player);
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

void endFight(PracticePlayer& player, const PracticeFight& fight, bool isWon) {
    const CopyConfig* copy = require<CopyConfig>().find(fight.copyId);
    if (!copy) return;
    Village& village = player.data<Village>();
    GCCopyResultNotify result{.copyId = fight.copyId, .result = isWon ? 1 : 2, .param = 1};
    if (isWon) {
        passWave(player, fight.copyId, fight.wave);
        gain(player, copy->item);
        result.rewardItems = village.won;
        practiceCopy(player, fight.copyId).state = CopyDef::StatePassed;
        int next = std::min(Last, fight.copyId + 1);
        practiceCopy(player, next).state = std::max<int>(CopyDef::StateOpen, practiceCopy(player, next).state);
        practiceTellCopies(player, {fight.copyId, next});
        practiceTaskCopy(player, fight.copyId);
        practiceOriginCopy(player, fight.copyId);
    }
    player.send(result);
}

const struct Ends {
    Ends() {
        for (int copyId = First; copyId <= Last; ++copyId) PracticeFightEnd(copyId, endFight);
    }
} ends;

} // namespace

ZK_ANSWER(CGEnterTeamCopyReq) {
    const TeamData& team = player.data<TeamData>();
    const CopyConfig* shared = require<CopyConfig>().find(First);
    Departure& way = player.data<Departure>();
    if (!shared || !isWerewolf(request.copyId) || way.copyId || player.data<PracticeScene>().copyId) return;
    if (team.memberList.empty()) return player.error(NoTeam);
    if (practiceCopy(player, request.copyId).state < CopyDef::StateOpen) return player.error(NotOpen);
    if (practiceEntriesLeft(player, *shared) <= 0) return player.error(NoEntries);
    way = {request.copyId, {}, AnswerTime};
    for (const TeamMember& member : team.memberList)
        if (member.playerId != team.leaderId) way.asked.push_back(member.playerId);
    player.send(GCTeamCopyNotify{request.copyId});
}

ZK_ANSWER(CGEnterTeamCopyEchoReq) { answer(player, player.role.playerId, request.echo == 1); }

ZK_ANSWER(CGTeamCopyChoiceHeroReq) {
    const PracticeFight& fight = player.data<PracticeFight>();
    if (isWerewolf(fight.copyId) && fight.wave == 0) draw(player, player.role.playerId, request.heroType);
}

ZK_ANSWER(CGGetTeamCopyScoreAndAngerReq) {
    if (isWerewolf(player.data<PracticeFight>().copyId)) tellGains(player);
}

ZK_ANSWER(CGTeamCopyUseSkillReq) {
    const PracticeFight& fight = player.data<PracticeFight>();
    Village& village = player.data<Village>();
    int identity = identityOf(village, player.role.playerId);
    const CopyTeamOtherConfig* cfg = require<CopyTeamOtherConfig>().find(identity);
    if (!isWerewolf(fight.copyId) || fight.isOver || !cfg || village.anger < cfg->skillRelieve) return;
    village.anger = 0;
    player.send(GCTeamCopyUseSkillRsp{});
    useSkill(player, identity, request.objId);
}

ZK_ON_ENTER { player.data<Village>() = {}; }

ZK_ON_SECOND {
    depart(player);
    const PracticeFight& fight = player.data<PracticeFight>();
    Village& village = player.data<Village>();
    if (!isWerewolf(fight.copyId) || !player.data<PracticeScene>().copyId) {
        village = {};
        return;
    }
    if (++village.seconds == CardsAfter) {
        player.send(GCGetTeamCopyHeroInfoRsp{village.drawn, fight.untilWave * 1000});
        player.send(GCCopyTeamTowerIdNotify{Tower});
        tellTower(player);
    }
    if (fight.isOver) return;
    if (fight.wave == 0) choose(player, fight.untilWave);
    else defend(player, fight);
}

} // namespace zk
