#include "base/Clock.h"
#include "core/Tables.h"
#include "practice/Fight.h"
#include "practice/Guild.h"
#include "practice/People.h"
#include "protocol/Combat.h"
#include "protocol/CopyDef.h"
#include "protocol/ObjDef.h"
#include "protocol/RoleProp.h"
#include "tables/Gang.h"

#include <algorithm>

// The guild's boss: members feed it, call it to their city in the hours of its activity, and fight it there.
namespace zk {
namespace {

constexpr int Cycle = 20 * 60, Break = 60; // seconds from one activity to the next, and between them
constexpr int BossActivity = 1, FeedExp = 10, GoldError = 3, NoItemError = 5;

std::int64_t hour() { return std::int64_t(the<Clock>().now()) / Cycle; }
// As the client is told: how long it still runs, or below 0 until it begins.
int activityTime() {
    int left = Cycle - int(std::int64_t(the<Clock>().now()) % Cycle);
    return left > Break ? left - Break : -left;
}

// The boss that a guild has called.
struct CalledBoss {
    std::int64_t hour = 0; // of the activity
    int stage = 0;         // 0 the super boss
    bool stands = false;
    ObjId objId{}; // in the city, once somebody is there
};
struct CalledBosses {
    std::map<GangId, CalledBoss> all{};
};

// With each activity the guild can call anew.
CalledBoss& bossOf(PracticeServer& server, PracticeGuild& guild) {
    CalledBoss& boss = server.common.data<CalledBosses>().all[guild.id];
    std::int64_t now = hour();
    if (std::exchange(boss.hour, now) != now || activityTime() < 0) {
        boss.stands = false;
        guild.info.firstBossState = guild.info.superBossState = 0;
    }
    return boss;
}

const GangBossConfig& configOf(const CalledBoss& boss) { return rowOrNone<GangBossConfig>(boss.stage); }

struct KnownActivity {
    std::optional<bool> runs{}; // as the player was told last
};

void tellActivity(PracticePlayer& player) {
    bool runs = activityTime() > 0;
    auto& known = player.data<KnownActivity>().runs;
    if (known == runs) return;
    if (known && !runs) player.send(GCGangActivityStopNotify{});
    known = runs;
    player.send(GCGangActivityStartNotify{BossActivity, activityTime()});
}

void reward(PracticePlayer& player, PracticeGuild& guild, const CalledBoss& boss) {
    if (!guild.member(player.role.playerId)) return;
    std::vector<Reward> rewards = configOf(boss).reward;
    practiceAddRewards(rewards, configOf(boss).drop);
    practiceGiveMember(player, rewards);
    player.send(GCGangActResultNotify{rewards});
}

// All members who are there fight it, and some of the people of the guild.
void gather(PracticePlayer& player, PracticeGuild& guild) {
    constexpr std::size_t Most = 5;
    auto& fighters = player.data<PracticeFight>().fighters;
    player.data<PracticeScene>().sides.try_emplace(player.role.playerId, 0);
    fighters.resize(std::min<std::size_t>(1, fighters.size()));
    for (const auto& other : practiceOthersIn(player)) fighters.push_back({other->role.playerId, other->role.roleName});
    for (const auto& [id, member] : guild.record().memberList)
        if (practicePersonNumber(id) && fighters.size() < Most) fighters.push_back({id, member.memberName});
}

void place(PracticePlayer& player, CalledBoss& boss) {
    const WorldConfig* city = require<WorldConfig>().find(player.data<PracticeScene>().sceneId);
    if (!city || city->monsterpos.empty() || city->monsterpos.front().empty()) return;
    const auto& places = city->monsterpos.front().begin()->second;
    const ObjRecord& monster = practicePlace(player, "", configOf(boss).monsterId, places.at(0));
    boss.objId = monster.objId;
    practiceShow(player, monster);
    practiceTell(player, GCGangActBossInfoRsp{.hpRate = 1});
}

// The boss comes into the city, falls there for all, or goes when its time is over.
void visitCity(PracticePlayer& player, PracticeGuild& guild) {
    CalledBoss& boss = bossOf(player.server, guild);
    auto& monsters = player.data<PracticeScene>().monsters;
    gather(player, guild);
    auto there = monsters.find(boss.objId);
    if (there == monsters.end()) {
        if (boss.stands) place(player, boss);
        return;
    }
    bool hasFallen = there->second.status == ObjStatus::DEAD;
    if (boss.stands && !hasFallen) return;
    if (!hasFallen) {
        practiceTell(player, GCObjLeaveNotify{{boss.objId}});
        monsters.erase(there);
    }
    boss.objId.clear();
    if (std::exchange(boss.stands, false) && hasFallen) {
        reward(player, guild, boss);
        for (const auto& other : practiceOthersIn(player)) reward(*other, guild, boss);
    }
    practiceTell(player, GCGangActBossInfoRsp{.deadCount = guild.info.firstBossState});
}

} // namespace

void practiceContribute(PracticePlayer& player, std::int64_t count) {
    PracticeGuild* guild = practiceGuild(player);
    GangMember* member = guild ? guild->member(player.role.playerId) : nullptr;
    if (!member) return;
    member->gangContribute += count;
    member->dayGangContribute += count;
    practiceTellMember(player.server, *guild, *member);
}

void practiceGiveMember(PracticePlayer& player, const std::vector<Reward>& rewards) {
    constexpr ItemId Contribution = 0xA0500001, Merit = 0xA0600001;
    PracticeGuild* guild = practiceGuild(player);
    if (!guild || !guild->member(player.role.playerId)) return practiceGive(player, rewards);
    std::vector<Reward> others;
    for (const Reward& each : rewards) {
        std::int64_t scaled = (each.count * (95 + 5 * guild->record().level) + 99) / 100; // 5 % more for each level
        if (each.itemId == Merit) {
            player.addProp(RoleProp::gangMoney, scaled);
            player.addProp(RoleProp::dayGangMoney, scaled);
        } else if (each.itemId == Contribution) {
            practiceContribute(player, scaled);
        } else {
            others.push_back(each);
        }
    }
    practiceGive(player, others);
}

// The hero to try the game with has something to feed it with.
ZK_NEW_ROLE {
    if (player.account == "practice") player.addItem(requireRecord<GangOtherConfig>().feedPropId, 15);
}

ZK_ON_ENTER {
    player.data<KnownActivity>().runs.reset();
    if (PracticeGuild* guild = practiceGuild(player)) bossOf(player.server, *guild);
}

// Who is no longer in the guild has to leave its city, too.
ZK_ON_SECOND {
    PracticeGuild* guild = practiceGuild(player);
    bool isInCity = player.data<PracticeFight>().copyType == CopyDef::GangScene;
    if (guild) {
        bossOf(player.server, *guild); // also when nobody is in its city
        tellActivity(player);
        if (isInCity) visitCity(player, *guild);
    } else {
        player.data<KnownActivity>().runs.reset();
        if (isInCity) practiceEnterScene(player, CopyDef::RoastID, 0);
    }
}

ZK_ANSWER(CGFeedGangBossReq) {
    PracticeGuild* guild = practiceGuildAs(player, GangPost::Member);
    if (!guild) return;
    auto stageAfter = [](int stage) { return require<GangBossConfig>().find(stage + 1); };
    if (!stageAfter(guild->info.gangBossLevel)) return;
    if (!player.takeItem(requireRecord<GangOtherConfig>().feedPropId, 1)) return player.error(NoItemError);
    guild->info.bossExp += FeedExp;
    std::int64_t need = require<GangBossConfig>().find(guild->info.gangBossLevel)->exp;
    if (guild->info.bossExp >= need) {
        ++guild->info.gangBossLevel;
        guild->info.bossExp = stageAfter(guild->info.gangBossLevel) ? guild->info.bossExp - need : 0;
    }
    practiceTellGuild(player.server, *guild, GCFeedGangBossRsp{guild->info.gangBossLevel, guild->info.bossExp});
}

ZK_ANSWER(CGCallBossReq) {
    bool isSuper = request.bossType == GangBossCall::Super;
    PracticeGuild* guild = practiceGuildAs(player, isSuper ? GangPost::Member : GangPost::ViceLeader);
    if (!guild) return;
    if (activityTime() <= 0) return player.error(NoActivity);
    CalledBoss& boss = bossOf(player.server, *guild);
    int& called = isSuper ? guild->info.superBossState : guild->info.firstBossState;
    if (called || boss.stands) return player.error(BossCalled);
    if (isSuper && !player.pay(RoleProp::gold, requireRecord<GangOtherConfig>().superBossCost))
        return player.error(GoldError);
    called = 1;
    if (isSuper) guild->info.nearPlayer = player.role.roleName;
    boss = {.hour = boss.hour, .stage = isSuper ? 0 : guild->info.gangBossLevel, .stands = true};
    practiceTellGuild(player.server, *guild, GCCallBossRsp{request.bossType});
}

} // namespace zk
