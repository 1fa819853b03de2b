/*
 * Once a second the bosses of a player's scene are compared with what his BossGifts remember, so
 * that a fall and a return are each handled once. A fall leads through onFallen to rewards,
 * fatigue, points and red packets; a boss at half its life starts a roll for the gift in its
 * shield, which the leading player's tick carries on for those present. The panels are answered
 * from the same fights, or from the times of return where nobody fights. ShieldRoll is shared by
 * those in the scene and FieldKills by the server, while gifts, fatigue and points are each
 * player's own.
 */
#include "base/Clock.h"
#include "base/Instance.h"
#include "core/Date.h"
#include "core/Tables.h"
#include "practice/Company.h"
#include "practice/Days.h"
#include "practice/Fight.h"
#include "practice/Guild.h"
#include "protocol/Boss.h"
#include "protocol/Copy.h"
#include "protocol/CopyDef.h"
#include "protocol/FieldBoss.h"
#include "protocol/Guild.h"
#include "protocol/RoleProp.h"
#include "tables/Boss.h"
#include "tables/Copy.h"
#include "tables/Gang.h"
#include "tables/Monster.h"

#include <algorithm>
#include <array>
#include <set>

// Scenes with bosses: how they stand and who has hurt them. And what they bring beside their drops: the gift in their
// shield, which the players roll for, red packets for the guild, and fatigue.
namespace zk {
namespace {

using namespace CopyDef;

constexpr int ToldBefore = 10;              // seconds until a boss is back
constexpr int RankEvery = 2;                // seconds from one ranking to the next
constexpr int RollTime = 10;                // seconds
constexpr int Packets = 10, PacketGold = 5; // red packets, and bound gold in one
constexpr int RestTime = 600;               // seconds
constexpr int Tired = 10, AngryEvery = 2, Most = 100;
constexpr int FirstLayer = 1901; // of the secret realm, whose other bosses tire nobody
constexpr std::size_t KillsKept = 20;
constexpr ItemId TokenPiece = 0x20020063; // ten make a guild's token
constexpr int PiecesABoss = 5;
constexpr int PointsABoss = 30, PointsADay = 300;
constexpr double ShieldBreaks = .5; // of its life
constexpr const char* Guilds[] = {"云天盟", "破军堂", "逍遥阁"};

bool isField(int copyType) { return copyType == BOSS53 || copyType == BOSS54 || copyType == BOSS55; }

// Elite monsters of the forbidden land have a list of their own, and no ranking.
bool isElite(PracticePlayer& player, std::uint32_t bossId) {
    return player.data<PracticeFight>().copyType == BOSS55 && rowOrNone<Boss55Config>(bossId).monsterType == 2;
}
// An elite counts as no boss at all here, so standing at one brings no ranking; callers take an id
// of 0 for none.
PracticeBoss nearBoss(PracticePlayer& player) {
    PracticeBoss near = practiceBossInView(player);
    return isElite(player, near.monsterId) ? PracticeBoss() : near;
}

struct Followed {
    std::map<std::uint32_t, int> bosses{};
    ZK_FIELDS(bosses)
};

// When he hears that bosses come back that he has seen fall, wherever he is by then. By scene and boss.
struct ComingBack {
    // The moment kept is that of the notice, ToldBefore seconds ahead of the return, and not the
    // return itself.
    std::map<std::pair<int, std::uint32_t>, double> times{};
};

// Bosses of the field that have fallen, the latest first.
struct FieldKill {
    std::uint32_t monsterId = 0;
    FieldBossDrop drop{};
};
struct FieldKills {
    std::vector<FieldKill> kills{};
};

// The two sets turn states that last into events: a boss enters fallen when its fall is handled,
// and broken when its shield's gift is put up, and is then passed over until it comes back. copyId
// tells when he has changed the scene, which clears everything but the packets.
struct BossGifts {
    int copyId = 0;
    std::set<std::uint32_t> broken{}, fallen{}; // bosses whose shield has, and that have
    int packets = 0;                            // that he can still grab
    int seconds = 0;                            // in this scene
};
BossGifts& giftsOf(PracticePlayer& player) { return player.data<BossGifts>(); }

// All who are there roll for the same gift.
struct ShieldRoll {
    std::uint32_t bossId = 0;          // 0 while nobody does
    int time = 0;                      // seconds until it is given
    std::map<PlayerId, int> numbers{}; // below 0 for who has given up
};

// A boss may stand in several of these tables or in none, so callers skip the empty places and
// take the first row that fits.
std::array<const BossConfig*, 6> rowsOf(std::uint32_t bossId) { // some of them nothing
    return {require<BossConfig>().find(bossId),  require<Boss2Config>().find(bossId),
            require<Boss3Config>().find(bossId), require<Boss4Config>().find(bossId),
            require<Boss5Config>().find(bossId), require<Boss7Config>().find(bossId)};
}
// The first table that names a gift decides. 0 means that the shield holds nothing, and then no
// roll is started.
ItemId shieldGift(std::uint32_t bossId) {
    for (const BossConfig* row : rowsOf(bossId))
        if (row && row->shieldGiftId) return row->shieldGiftId;
    return 0;
}

// What its page tells that it may drop where he fights it.
std::vector<Reward> dropsOf(PracticePlayer& player, std::uint32_t bossId) {
    // Tables are tried in turn, and a row counts only if it belongs to the scene he is in, since
    // the same boss may be listed for another.
    int scene = player.data<PracticeScene>().sceneId;
    for (const BossConfig* row : rowsOf(bossId))
        if (row && row->sceneId == scene) return row->showItemList;
    const FieldBossConfig* field[] = {require<Boss53Config>().find(bossId), require<Boss54Config>().find(bossId),
                                      require<Boss55Config>().find(bossId)};
    // Field bosses drop by career; without a list for his, the search goes on.
    for (const FieldBossConfig* row : field)
        if (row && row->sceneId == scene)
            if (auto own = row->showDropItemList.find(player.role.career); own != row->showDropItemList.end())
                return {own->second.begin(), own->second.end()};
    // Days count from 1: on the day the server opened, 0 days have passed and the list of day 1 is
    // taken.
    int day = practiceDaysSince(player.prop(RoleProp::serverOpenTime)) + 1;
    if (const Boss6Config* row = require<Boss6Config>().find(bossId); row && row->sceneId == scene)
        if (auto today = row->showItemList.find(day); today != row->showItemList.end()) return today->second;
    return {};
}

// Players may have none. Who only fights here belongs to one of those above.
std::string guildOf(PracticePlayer& player, const PlayerId& playerId) {
    // A real player without a guild gives an empty name. Anybody else gets a guild by the last
    // character of his id, so it stays the same each time: '2' has the code 50, and 50 % 3 = 2
    // picks the third name. The id must not be empty.
    std::string known = practiceGuildName(player.server, playerId);
    if (!known.empty() || player.server.roleOf(playerId)) return known;
    return Guilds[std::size_t(playerId.back()) % std::size(Guilds)];
}

void startRoll(PracticePlayer& player, std::uint32_t bossId) {
    // The new roll has to exist before the others share it. The broken sets aren't shared, so the
    // boss is marked in each of them; whoever leads next then starts no second roll for it.
    player.renew<ShieldRoll>() = {bossId, RollTime};
    for (const auto& other : practiceOthersIn(player))
        other->share<ShieldRoll>(player), giftsOf(*other).broken.insert(bossId);
    practiceTell(player, GCBossShieldGiftNotify{bossId});
}

void roll(PracticePlayer& player, const PlayerId& playerId, const std::string& name) {
    // A number of 0 means that he hasn't rolled. One from 1 to 100, or the -1 of somebody who gave
    // up, is left alone, so calling this again changes nothing.
    int& number = player.data<ShieldRoll>().numbers[playerId];
    if (!number) practiceTell(player, GCBossRandomShieldGiftNumNotify{name, number = randomInt(1, 100)});
}

void rollOn(PracticePlayer& player) {
    ShieldRoll& rolls = player.data<ShieldRoll>();
    if (!rolls.bossId) return;
    // Fighters who aren't players decide for themselves: in each second each of them rolls with a
    // chance of one in four, as long as he hasn't yet.
    for (const PracticeFighter& other : player.data<PracticeFight>().fighters)
        if (!player.server.player(other.playerId) && randomInt(1, 4) == 1) roll(player, other.playerId, other.roleName);
    // Under the victory nobody can roll any more, and then they leave: it is done for them, at once.
    if (player.data<PracticeFight>().isOver) {
        roll(player, player.role.playerId, player.role.roleName);
        for (const auto& other : practiceOthersIn(player)) roll(player, other->role.playerId, other->role.roleName);
    } else if (--rolls.time > 0) return;
    // Of equal numbers the first in the order of ids wins. If everybody gave up, the best is -1
    // and nobody does; if the best belongs to a fighter who is no player, the gift goes to no one.
    auto best = std::ranges::max_element(rolls.numbers, {}, [](const auto& entry) { return entry.second; });
    bool isWon = best != rolls.numbers.end() && best->second > 0;
    PracticePlayer* winner = isWon ? player.server.player(best->first) : nullptr;
    if (winner) winner->giveItem(shieldGift(rolls.bossId), 1);
    // Clearing the shared roll ends it for all and lets another boss start one. This boss stays
    // marked in broken, so its gift isn't put up twice in one life.
    rolls = {};
}

// Who is too tired rests for a while. In the forbidden land his anger takes the place of his fatigue, which waits.
struct BossFatigueRest {
    double until = 0;       // 0 while he doesn't
    // The fatigue he had before he entered BOSS55. As 0 is a fatigue like any other, -1 marks that
    // nothing is kept.
    std::int64_t kept = -1; // below 0 elsewhere
    std::int64_t day = 0;   // of the bosses that he has had enough of
    ZK_FIELDS(until, kept, day)
};

// fatigueValue holds two things, and so has two limits: that of the anger in BOSS55, and that of
// the table elsewhere. The second fatigue has a limit of its own.
std::int64_t mostOf(PracticePlayer& player, int key) {
    if (key != RoleProp::fatigueValue) return rowOrNone<BossNewOtherConfig>().fatigue2MaxValue;
    bool isAnger = player.data<PracticeFight>().copyType == BOSS55;
    return isAnger ? Most : rowOrNone<BossOtherConfig>().fatigueMaxValue;
}

// Adds up to the limit and no further: with a limit of 100, 95 and 10 make 100.
void addFatigue(PracticePlayer& player, int key, int by) {
    std::int64_t most = mostOf(player, key), before = player.prop(key), now = std::min(most, before + by);
    if (now != before) player.setProp(key, now);
    // Goes on only in the moment when the limit is reached. Somebody who is already at it would
    // otherwise start his rest anew with each further boss.
    if (now != most || before == most) return;
    if (player.data<PracticeFight>().copyType == BOSS55) player.send(GCNewBossFatigueCdNotify{});
    else if (key == RoleProp::fatigueValue) {
        player.data<BossFatigueRest>().until = the<Clock>().now() + RestTime;
        player.send(GCBossFatigueCdNotify{});
    }
}

void restOn(PracticePlayer& player) {
    auto& [until, kept, day] = player.data<BossFatigueRest>();
    // The second fatigue has no rest that ends it; a new day sets it back.
    if (practiceNewDay(day) && player.prop(RoleProp::fatigueSecondValue))
        player.setProp(RoleProp::fatigueSecondValue, 0);
    bool isAngry = player.data<PracticeFight>().copyType == BOSS55;
    // Entering BOSS55 with a fatigue of 40 puts the 40 into kept and starts the anger at 0.
    // Leaving writes the 40 back over the anger and sets kept to -1, which keeps either step from
    // being done twice.
    if (isAngry && kept < 0) {
        kept = player.prop(RoleProp::fatigueValue);
        player.setProp(RoleProp::fatigueValue, 0);
    } else if (!isAngry && kept >= 0) {
        player.setProp(RoleProp::fatigueValue, std::exchange(kept, -1));
    }
    // The end of a rest is looked at after the exchange above, because that decides where the
    // fatigue lies: in kept while he is in BOSS55, else in the property. Clearing the property
    // there would wipe out his anger instead.
    if (!until || the<Clock>().now() < until) return;
    until = 0;
    if (isAngry) kept = 0;
    else player.setProp(RoleProp::fatigueValue, 0);
}

void tellComingBack(PracticePlayer& player) {
    auto& times = player.data<ComingBack>().times;
    // Only here, while he stands in a field scene, are times noted; the part below runs in every
    // scene.
    if (isField(player.data<PracticeFight>().copyType))
        for (const PracticeBoss& boss : practiceBosses(player)) {
            std::pair place{player.data<PracticeScene>().sceneId, boss.monsterId};
            // A boss that is back in 60 seconds is noted for 50 seconds from now, and noted anew
            // each second. In the last ten seconds the entry is left as it is, so that it can come
            // due; once the boss stands there it is dropped.
            if (boss.backIn > ToldBefore) times[place] = the<Clock>().now() + boss.backIn - ToldBefore;
            else if (!boss.backIn) times.erase(place);
        }
    std::erase_if(times, [&](const auto& entry) {
        auto [sceneId, bossId] = entry.first;
        // An entry that is due goes away whether he is told or not. Being 3 seconds late still
        // brings the notice if he follows the boss; 300 seconds late, it is dropped in silence.
        double late = the<Clock>().now() - entry.second; // more than a moment when he was out of the game
        if (late >= 0 && late < ToldBefore && player.data<Followed>().bosses[bossId])
            player.send(GCNewBossRelivePreNotify{bossId, sceneId});
        return late >= 0;
    });
}

// Who has hurt a boss, or the one that he stands at.
void tellHurts(PracticePlayer& player, std::uint32_t monsterId) {
    const PracticeFight& fight = player.data<PracticeFight>();
    if (!monsterId) monsterId = nearBoss(player).monsterId;
    // Stays 0 for a boss that is away or not in this scene.
    double hpRate = 0;
    for (const PracticeBoss& boss : practiceBosses(player))
        if (boss.monsterId == monsterId && !boss.backIn) hpRate = boss.hpRate;
    std::vector<HurtRow> rows = fight.hurtList(monsterId), guilds;
    auto own = std::ranges::find(rows, player.role.playerId, &HurtRow::playerId);
    double share = own == rows.end() ? 0 : own->hurt;
    // The kind of scene decides which answer is sent: field bosses and the guild's scene have
    // their own, and the others add a ranking of guilds.
    if (isField(fight.copyType)) return player.send(GCGetNewBossHurtListRsp{monsterId, hpRate, share, rows});
    if (fight.copyType == GangScene) {
        PracticeGuild* guild = practiceGuild(player);
        // The boss of the guild's scene counts as dead when no life is found for it and the
        // guild's firstBossState is set; no life alone isn't enough.
        GCGangActBossInfoRsp state{.hpRate = hpRate, .deadCount = hpRate == 0 && guild && guild->info.firstBossState};
        for (const HurtRow& row : rows) state.hurtList.push_back({row.playerName, row.hurt});
        return player.send(state);
    }
    // Adds up the damage by guild, with the guild's name in the place of the player's. Rows of .4
    // for A, .35 for B and .25 for A become .65 for A and .35 for B; players without a guild are
    // left out.
    for (const HurtRow& row : rows) {
        std::string guild = guildOf(player, row.playerId);
        if (guild.empty()) continue;
        auto known = std::ranges::find(guilds, guild, &HurtRow::playerName);
        if (known == guilds.end()) guilds.push_back({{}, guild, row.hurt});
        else known->hurt += row.hurt;
    }
    std::ranges::stable_sort(guilds, std::greater(), &HurtRow::hurt);
    player.send(GCGetBossHurtListRsp{hpRate, share, rows, guilds});
}

// Points for the shop of bosses.
struct BossPoints {
    std::int64_t day = 0;
    int gained = 0; // on that day
    ZK_FIELDS(day, gained)
};
// Also begins the new day, so gained has to be read through here and not by itself.
int pointsLeft(PracticePlayer& player) {
    auto& own = player.data<BossPoints>();
    if (practiceNewDay(own.day)) own.gained = 0;
    return PointsADay - own.gained;
}
void givePoints(PracticePlayer& player) {
    // Somebody who has gained 290 today gets 10 for the next boss, then nothing until tomorrow.
    // The call stands before the sum below, since it may first set gained back to 0.
    int points = std::min(PointsABoss, pointsLeft(player));
    player.data<BossPoints>().gained += points;
    if (points > 0) player.addProp(RoleProp::bossScore, points);
}

void noteKill(PracticePlayer& player, const PracticeBoss& boss, const std::string& killer, ItemId drop) {
    const CopyConfig* copy = require<CopyConfig>().find(player.data<PracticeFight>().copyId);
    auto& kills = player.server.common.data<FieldKills>().kills;
    // New kills go to the front, so the one that falls off the end beyond KillsKept is the oldest.
    kills.insert(kills.begin(), {boss.monsterId,
                                 {.killTime = std::int64_t(the<Clock>().now()),
                                  .roleName = killer,
                                  .sceneName = copy ? copy->name : "",
                                  .bossName = boss.name,
                                  .item = {drop, 1, 0}}});
    if (kills.size() > KillsKept) kills.pop_back();
}

// What the bosses that he fights here make him tired by; 0 where they don't.
int fatigueKey(const PracticeFight& fight) {
    // FirstLayer is asked for before the spared kinds, so it tires whatever its type is. BOSS55
    // yields 0: bosses there add nothing, its anger grows with time alone, and practiceIsTired is
    // false.
    if (fight.copyType == BOSS53 || fight.copyId == FirstLayer) return RoleProp::fatigueSecondValue;
    bool isSpared = isField(fight.copyType) || fight.copyType == FamBoss || fight.copyType == GangScene;
    return isSpared ? 0 : int(RoleProp::fatigueValue);
}

// Who has hurt it more gets more; who is too tired gets nothing, nor who is far above the bosses of the field.
void reward(PracticePlayer& player, const PracticeBoss& boss, int rank, std::vector<Reward> drops) {
    const PracticeFight& fight = player.data<PracticeFight>();
    // Read before this boss adds its fatigue, so the one that brings him to the limit still pays
    // and the next doesn't.
    bool isTired = practiceIsTired(player);
    if (int key = fatigueKey(fight)) addFatigue(player, key, key == RoleProp::fatigueValue ? Tired : 1);
    if (isTired) return;
    constexpr int Beneath = 100; // levels, above which he is warned
    // The fatigue has been added by now even if he gets nothing. For a boss of level 200, a player
    // of level 300 is still rewarded and one of 301 isn't.
    if (fight.copyType == BOSS53 && player.role.level > rowOrNone<MonsterConfig>(boss.monsterId).level + Beneath)
        return;
    // First place keeps three drops, second two, and the others one, if there are as many. The
    // list is a copy, so cutting it leaves the caller's whole.
    drops.resize(std::min(drops.size(), std::size_t(std::max(1, 4 - rank))));
    practiceGive(player, drops);
    givePoints(player);
    for (const auto& [key, row] : require<GangTokenConfig>())
        if (row.monsterId == boss.monsterId && row.copyId == fight.copyId) player.giveItem(TokenPiece, PiecesABoss);
}

void onFallen(PracticePlayer& player, const PracticeBoss& boss) {
    const PracticeFight& fight = player.data<PracticeFight>();
    auto hurts = fight.hurtList(boss.monsterId);
    // Nobody has hurt it, as when it was already away when he came in; then there is nothing to
    // give.
    if (hurts.empty()) return;
    tellHurts(player, boss.monsterId);
    int type = fight.copyType;
    std::vector<Reward> drops = dropsOf(player, boss.monsterId);
    // A random turn lets the few drops that reward() keeps differ from fall to fall: a, b, c, d
    // turned by 2 is c, d, a, b. An empty list is left out, as there is no index to draw.
    if (!drops.empty()) std::ranges::rotate(drops, drops.begin() + randomInt(0, int(drops.size()) - 1));
    auto own = std::ranges::find(hurts, player.role.playerId, &HurtRow::playerId);
    if (type != GangScene && own != hurts.end()) reward(player, boss, int(own - hurts.begin()) + 1, drops);
    // One player notes the kill for everybody, or it would stand in the record once for each of
    // them. The drop noted is the first of his own turned list.
    if (isField(type) && !drops.empty() && practiceLeads(player))
        noteKill(player, boss, hurts.front().playerName, drops.front().itemId);
    if (isField(type) || type == FamBoss || type == GangScene) return;
    // Set and not added, so two bosses that fall before he grabs still leave him one packet.
    giftsOf(player).packets = 1;
    player.send(GCBossGangGiftNofity{boss.monsterId, hurts.front().playerName, Packets * PacketGold, Packets});
}

// The bosses of a scene: those before him, or those that others fight where he can join them.
std::vector<PracticeBoss> bossesIn(PracticePlayer& player, int sceneId) {
    if (player.data<PracticeScene>().sceneId == sceneId) return practiceBosses(player);
    std::vector<PracticeBoss> bosses;
    practiceEach(
        player.server,
        [&](PracticePlayer& one) {
            // Only somebody who fights in a copy of that scene where the two would meet can tell
            // its state. If there is nobody like that the list stays empty, and the callers fall
            // back on the times of return.
            const PracticeScene& scene = one.data<PracticeScene>();
            return scene.sceneId == sceneId && scene.copyId && practiceMeets(player, one, scene.copyId);
        },
        [&](PracticePlayer& one) { bosses = practiceBosses(one); });
    return bosses;
}

template <class Answer> Answer states(PracticePlayer& player, const std::vector<int>& scenes = {}) {
    Answer answer;
    // Values are seconds until a boss is back, 0 for one that stands there. Without a list of
    // scenes the one he is in is taken.
    for (int scene : scenes.empty() ? std::vector{player.data<PracticeScene>().sceneId} : scenes)
        for (const PracticeBoss& boss : bossesIn(player, scene)) answer.bossList[boss.monsterId] = boss.backIn;
    // try_emplace leaves the values from running fights as they are and fills in just the bosses
    // that are missing. Without a list of scenes this does nothing, so the answer may stay empty;
    // CGGetNewBossInfoReq relies on that.
    for (int scene : scenes) // nobody is there
        if (const WorldConfig* cfg = require<WorldConfig>().find(scene); cfg && !cfg->monsterpos.empty())
            for (const auto& [id, places] : cfg->monsterpos.front())
                answer.bossList.try_emplace(id, practiceBossBackIn(player.server, scene, id));
    return answer;
}

// Bosses of a scene in which nobody stands are whole, or away.
template <class Answer> Answer lives(PracticePlayer& player, int sceneId) {
    Answer answer;
    for (const PracticeBoss& boss : bossesIn(player, sceneId)) answer.monsterHpMap[boss.monsterId] = boss.hpRate;
    // The table is asked only when no fight gave a life. There is no rate to read then, so a boss
    // is 1 if it stands there and 0 if it has yet to come back.
    if (!answer.monsterHpMap.empty()) return answer;
    if (const WorldConfig* cfg = require<WorldConfig>().find(sceneId); cfg && !cfg->monsterpos.empty())
        for (const auto& [id, places] : cfg->monsterpos.front())
            answer.monsterHpMap[id] = !practiceBossBackIn(player.server, sceneId, id);
    return answer;
}

template <class Row> void addFieldBosses(PracticePlayer& player, GCGetAllNewBossInfoRsp& all) {
    auto& followed = player.data<Followed>().bosses;
    for (const auto& [key, row] : require<Row>()) {
        auto id = std::uint32_t(key.number);
        // The server's time of return is the first guess, and a fight that he can see replaces it
        // below. This answer takes milliseconds, so 30 seconds become 30000.
        all.bossList[id] = practiceBossBackIn(player.server, row.sceneId, id) * 1000;
        all.bossCareMap[id] = followed[id];
        for (const PracticeBoss& boss : bossesIn(player, row.sceneId))
            if (boss.monsterId == id) all.bossList[id] = boss.backIn * 1000;
    }
}

// Foes have a figure of their own, helpers stand at a boss.
MapPos positionOf(PracticePlayer& player, const PlayerId& playerId) {
    // The first that fits is taken: the figure of a foe, a real player in the same scene, and for
    // other fighters the first boss that isn't away. With none of these, and for himself, it is
    // his own position.
    const auto& monsters = player.data<PracticeScene>().monsters;
    if (auto foe = monsters.find("m" + playerId); foe != monsters.end()) return foe->second.pos;
    if (PracticePlayer* other = player.server.player(playerId); other && other->shares<PracticeScene>(player))
        return practicePosition(*other);
    if (playerId != player.role.playerId)
        for (const PracticeBoss& boss : practiceBosses(player))
            if (!boss.backIn) return monsters.at(boss.objId).pos;
    return practicePosition(player);
}

} // namespace

// Scenes that tire nobody have the key 0, and there he is never too tired.
bool practiceIsTired(PracticePlayer& player) {
    int key = fatigueKey(player.data<PracticeFight>());
    return key && player.prop(key) >= mostOf(player, key);
}

// Rest and notices come before the test for scenes with bosses, because fatigue must be given
// back, and returns told, after he has left. The gifts are cleared for a new copy before its
// bosses are looked at, or falls from the last one would count here.
ZK_ON_SECOND {
    PracticeFight& fight = player.data<PracticeFight>();
    BossGifts& gifts = giftsOf(player);
    restOn(player);
    tellComingBack(player);
    if (gifts.copyId != fight.copyId) {
        // Packets not yet grabbed go with him. He takes over which shields are broken from those
        // already there, so that he starts no second roll if he comes to lead. merge takes
        // elements out of the set it is given, so it gets a copy.
        gifts = {.copyId = fight.copyId, .packets = gifts.packets}, player.renew<ShieldRoll>();
        for (const auto& other : practiceOthersIn(player)) gifts.broken.merge(std::set(giftsOf(*other).broken));
    }
    constexpr int Types[] = {BOSS53,    BOSS54,  BOSS55,       CrossBoss, Fairyland, CrossFairyland,
                             GangScene, GoldVip, SuperGoldVip, WorldBoss, FamBoss};
    if (std::ranges::find(Types, fight.copyType) == std::end(Types)) return;
    if (++gifts.seconds % AngryEvery == 0 && fight.copyType == BOSS55) addFatigue(player, RoleProp::fatigueValue, 1);
    bool leads = practiceLeads(player);
    for (const PracticeBoss& boss : practiceBosses(player)) {
        if (boss.backIn || boss.hpRate <= 0) {
            // insert reports true only the first time, so a boss that stays away for minutes is
            // rewarded in one second alone.
            if (gifts.fallen.insert(boss.monsterId).second) onFallen(player, boss);
            // With the mark gone, the shield can break again in the boss's next life.
            gifts.broken.erase(boss.monsterId);
            continue;
        }
        // erase finds it only if its fall was handled before. The damage of its last life goes now
        // and not at the fall, so the ranking can still be seen while it is away.
        if (gifts.fallen.erase(boss.monsterId)) fight.hurts.erase(boss.monsterId); // it is back
        if (fight.isOver || !leads || boss.hpRate > ShieldBreaks || !shieldGift(boss.monsterId)) continue;
        // One roll goes on at a time. A second boss at half its life isn't marked yet, so it is
        // tried again each second until the first gift has been given.
        if (player.data<ShieldRoll>().bossId || !fight.hurts.contains(boss.monsterId)) continue;
        // Marked only after the other tests have passed; done earlier, it would use up the gift
        // without a roll.
        if (gifts.broken.insert(boss.monsterId).second) startRoll(player, boss.monsterId);
    }
    if (leads) rollOn(player);
    if (std::uint32_t near = nearBoss(player).monsterId; near && gifts.seconds % RankEvery == 0)
        tellHurts(player, near);
}

// ---- what panels ask

ZK_ANSWER(CGGetNearBossInfoReq) {
    PracticeBoss boss = nearBoss(player);
    player.send(GCGetNearBossInfoRsp{boss.monsterId, boss.objId});
}
ZK_ANSWER(CGGetNearNewBossInfoReq) {
    PracticeBoss boss = nearBoss(player);
    player.send(GCGetNearNewBossInfoRsp{boss.monsterId, boss.objId});
}
ZK_ANSWER(CGGetBossHurtListReq) { tellHurts(player, request.monsterId); }
ZK_ANSWER(CGGetNewBossHurtListReq) { tellHurts(player, request.monsterId); }
ZK_ANSWER(CGGetSceneBossHPListReq) {
    GCGetSceneBossHPListRsp all{.way = request.way};
    for (const PracticeBoss& boss : practiceBosses(player))
        all.bossInfoMap[boss.monsterId] = {boss.backIn ? 0 : boss.hpRate, boss.name};
    player.send(all);
}
ZK_ANSWER(CGGetSceneNewBossHPListReq) {
    constexpr int Elite = 17; // way of asking for them
    GCGetSceneNewBossHPListRsp all{.way = request.way};
    bool tellsTime = player.data<PracticeFight>().copyType == CopyDef::BOSS55;
    for (const PracticeBoss& boss : practiceBosses(player)) {
        // Elites are listed only when asked for in their own way, and the others only when not.
        if (isElite(player, boss.monsterId) != (request.way == Elite)) continue;
        // A boss that is away sends its return in the place of its life: in BOSS55 the moment in
        // seconds of the clock, elsewhere the milliseconds left, 30000 for half a minute.
        double back = tellsTime ? the<Clock>().now() + boss.backIn : boss.backIn * 1000.;
        all.bossInfoMap[boss.monsterId] = {boss.backIn ? back : boss.hpRate};
    }
    player.send(all);
}
ZK_ANSWER(CGGetThirdBossSceneReq) { player.send(lives<GCGetThirdBossSceneRsp>(player, request.sceneId)); }
ZK_ANSWER(CGGetFourBossSceneReq) { player.send(lives<GCGetFourBossSceneRsp>(player, request.sceneId)); }

ZK_ANSWER(CGNewBossReliveCareReq) { player.data<Followed>().bosses[request.monsterId] = request.state; }

// ---- gifts

ZK_ANSWER(CGBossRandomShieldGiftEchoReq) {
    ShieldRoll& rolls = player.data<ShieldRoll>();
    if (!rolls.bossId) return;
    // Giving up enters -1 only if he has no number yet, so somebody who has rolled keeps what he
    // drew.
    if (request.echo) roll(player, player.role.playerId, player.role.roleName);
    else rolls.numbers.try_emplace(player.role.playerId, -1);
}

ZK_ANSWER(CGGrabBossGangGiftReq) {
    // The exchange takes the packet away with the test, so asking a second time brings nothing.
    if (std::exchange(giftsOf(player).packets, 0)) player.addProp(RoleProp::bindGold, PacketGold);
}

ZK_ANSWER(CGGetBossGangGiftReq) {
    auto hurts = player.data<PracticeFight>().hurtList(request.monsterId);
    // When nobody has hurt the boss, the asker's own id stands in with an empty name, so that
    // guildOf has an id to work with.
    const HurtRow first = hurts.empty() ? HurtRow{player.role.playerId} : hurts.front();
    player.send(GCGetBossGangGiftRsp{Packets * PacketGold, first.playerName, guildOf(player, first.playerId)});
}

ZK_ANSWER(CGGetNewBossInfoReq) {
    auto answer = states<GCGetNewBossInfoRsp>(player);
    if (answer.bossList.empty()) // he asks from outside
        for (const auto& [key, row] : require<Boss2Config>())
            answer.bossList[std::uint32_t(key.number)] =
                practiceBossBackIn(player.server, row.sceneId, std::uint32_t(key.number));
    player.send(answer);
}
ZK_ANSWER(CGGetBossInfoReq) {
    GCGetBossInfoRsp answer;
    // This panel wants 1 for a boss that stands there and 0 for one that is away, not seconds. All
    // start at 1, and only those seen to be away here are changed.
    for (const auto& [key, row] : require<BossConfig>()) answer.bossList[std::uint32_t(key.number)] = 1;
    for (const PracticeBoss& boss : practiceBosses(player))
        if (boss.backIn && answer.bossList.contains(boss.monsterId)) answer.bossList[boss.monsterId] = 0;
    player.send(answer);
}
ZK_ANSWER(CGBossFatigueCdReq) { player.send(GCBossFatigueCdRsp{std::int64_t(player.data<BossFatigueRest>().until)}); }

// ---- bosses of the field

ZK_ANSWER(CGGetNewBossScoreReq) { player.send(GCGetNewBossScoreRsp{pointsLeft(player)}); }
ZK_ANSWER(CGGetAllNewBossInfoReq) {
    GCGetAllNewBossInfoRsp all;
    // Any other type of copy gets an empty list.
    if (request.copyType == BOSS53) addFieldBosses<Boss53Config>(player, all);
    else if (request.copyType == BOSS54) addFieldBosses<Boss54Config>(player, all);
    else if (request.copyType == BOSS55) addFieldBosses<Boss55Config>(player, all);
    player.send(all);
}
ZK_ANSWER(CGGetNewBossKillRecordReq) {
    GCGetNewBossKillRecordRsp record;
    for (const FieldKill& kill : player.server.common.data<FieldKills>().kills)
        if (kill.monsterId == request.monsterId)
            record.killDataList.push_back({kill.drop.killTime, kill.drop.roleName});
    player.send(record);
}
ZK_ANSWER(CGGetNewBossDropRecordReq) {
    GCGetNewBossDropRecordRsp record;
    for (const FieldKill& kill : player.server.common.data<FieldKills>().kills)
        record.bossDropRecordList.push_back(kill.drop);
    player.send(record);
}
ZK_ANSWER(CGGetThirdBossInfoReq) { player.send(states<GCGetThirdBossInfoRsp>(player, request.sceneList)); }
ZK_ANSWER(CGGetOpenBossInfoReq) { player.send(states<GCGetOpenBossInfoRsp>(player, request.sceneList)); }
ZK_ANSWER(CGGetSceneNewBossInfoReq) {
    auto answer = states<GCGetSceneNewBossInfoRsp>(player, request.sceneList);
    // states() counts in seconds, while this answer takes milliseconds, as that of the field
    // bosses does.
    for (auto& [id, backIn] : answer.bossList) backIn *= 1000;
    player.send(answer);
}
ZK_ANSWER(CGGetFourBossInfoReq) {
    auto answer = states<GCGetFourBossInfoRsp>(player, request.sceneList);
    answer.bossType = request.bossType;
    player.send(answer);
}
// 0 stands for no boss in particular: tellHurts then takes the one he is standing at.
ZK_ANSWER(CGGangActBossInfoReq) { tellHurts(player, 0); }
ZK_ANSWER(CGGetPVEChallengeReq) { player.send(GCGetPVEChallengeRsp{}); }
ZK_ANSWER(CGGetPlayerPosReq) {
    const PracticeScene& scene = player.data<PracticeScene>();
    // A fighter played by the server moves as a monster whose id is "m" and his own; if there is
    // no such figure, the plain id is sent back.
    ObjId image = "m" + request.playerId; // where the server plays him
    player.send(GCGetPlayerPosRsp{scene.monsters.contains(image) ? image : request.playerId, scene.sceneId,
                                  positionOf(player, request.playerId)});
}

} // namespace zk
