#include "protocol/Homeland.h"

#include "base/Clock.h"
#include "base/Instance.h"
#include "base/PlayerText.h"
#include "core/Tables.h"
#include "practice/Activities.h"
#include "practice/Copies.h"
#include "practice/Fight.h"
#include "practice/Friends.h"
#include "practice/Leisure.h"
#include "practice/People.h"
#include "protocol/CopyDef.h"
#include "protocol/ObjDef.h"
#include "protocol/RoleProp.h"
#include "tables/Homeland.h"
#include "tables/Role.h"

#include <algorithm>
#include <cmath>
#include <optional>

// Homes: each is a line of one scene, whose parts rise with money. Some of the people of the practice game have one.
namespace zk {
namespace {

enum Error : int { TooLittleGold = 3, TooLittleMaterial = 5, LevelTooLow = 6, NoCallsLeft = 7, NotUsable = 8 };
enum ClosedError : int {
    HomeIsClosed = 128001,
    NoCloseTime,
    BeastStands,
    HasBanquet,
    BedTaken,
    HomeCloses,
    NoIncome,
    TooFewCoins
};
enum Log : int { Visited = 1, Bathed, Feasted, Fought };
constexpr int Owners[] = {3, 18, 24, 36, 41, 54, 63, 72, 81, 90, 99, 108}; // of the first homes, by their line
// The gap between the neighbours' last line and 100 keeps the two ranges apart.
constexpr int Neighbours = std::size(Owners), FirstLine = 100;             // of the players' own homes
// Times are in seconds: one card is good for four hours, and a banquet lasts ten minutes.
constexpr int CloseCardTime = 4 * 3600, BanquetTime = 600, MostLogs = 30;
constexpr std::size_t MostInvited = 6;
constexpr float WaterReach = 150, TableReach = 330;
constexpr std::int64_t BanquetExp = 3000; // every ten seconds at its tables
constexpr ItemId CloseCard = 0x20E1C002, Seed = 0x20E1C011, FirstDeed = 0x20E1C021, LastDeed = 0x20E1C03F;

std::int64_t now() { return std::int64_t(the<Clock>().now()); }

// A banquet that its host has ordered.
struct Banquet {
    // Type 0 means that none is ordered. The type is set as soon as he orders, long before it may
    // begin.
    int boozeType = 0, timeType = 0;
    std::int64_t begins = 0;
    std::string theme{};
    std::vector<PlayerId> invited{}, guests{}; // those of the practice game who will come; who was there
    ZK_FIELDS(boozeType, timeType, begins, theme, invited, guests)
    bool isOver() const { return now() >= begins + BanquetTime; }
    // It goes on from its first second up to, but not including, the one 600 seconds later.
    bool isGoing() const { return boozeType && now() >= begins && !isOver(); }
};

// What a player has of his own home, and what he has used up today in any home. spaLeft, gain and
// hosts hold for one day, so they are to be read after today() has been called.
struct OwnHome {
    HomeData home{};
    int spaLeft = 0;
    std::string day{};
    std::vector<HomeLog> logs{}; // the latest one first
    int gain = 0;                // today's home coins from springs
    // closesUntil is the moment at which a closed home opens. The seconds still in store are in
    // home.closeTime, which is worked out from it while the home is closed.
    std::int64_t closesUntil = 0, treeTime = 0;
    Banquet banquet{};
    std::vector<PlayerId> hosts{}; // people of the practice game who have given him something today
    ZK_FIELDS(home, spaLeft, day, logs, gain, closesUntil, treeTime, banquet, hosts)
};
// The lines of the players' homes, for as long as the server keeps its accounts.
struct HomeLines {
    // The index is the line, less 100. Names may be added at the end, but taking one out or
    // sorting them would move people into other homes.
    std::vector<PlayerId> owners{};
    ZK_FIELDS(owners)
};
// The beasts that have been called, by the line of their home.
struct CalledBeasts {
    // Shared by all players, so that a beast outlives the visit of the one who called it.
    std::map<int, ObjId> all{};
    ZK_FIELDS(all)
};
// Belongs to one stay: it starts anew when he comes to another line or leaves the homes.
struct HomeShown {
    int line = 0, boozeType = 0; // as he has been told last
    int feasts = 0;              // seconds
    bool hasBathed = false;
};

const HomeSteadConfig& stead() { return requireRecord<HomeSteadConfig>(); }
// Nothing past the last level, which is how raise finds the end.
const HomeUpgradeConfig* rowOf(int part, int level) { return require<HomeUpgradeConfig>().find(homeKey(part, level)); }

// The line must be between 1 and 12, as it is not checked here.
RoleRecord neighbourAt(int line) { return practicePerson(Owners[line - 1]); }
HomeData neighbour(int line) {
    constexpr std::string_view Names[] = {"听雨轩", "竹里馆", "桃源居", "清风苑", "浣花堂", "望月楼"};
    RoleRecord owner = neighbourAt(line);
    int level = line % 10 + 1;
    return {.playerId = owner.playerId,
            .hostName = owner.roleName,
            .homeName = std::string(Names[line % int(std::size(Names))]),
            .state = line % 5 ? HomeState::Open : HomeState::Close,
            .homeLevel = level,
            .gateLevel = level,
            .wenLevel = std::max(1, level - 1),
            .bossGardenLevel = std::max(1, level - 1),
            .bossLevel = level * 2 - 1,
            .seeDoorDogKey = 301 + line % 4,
            .treeLevel = (level + 1) / 2,
            .beds = std::vector<HomeBed>(std::size_t(2 + level / 2), HomeBed{Seed, now() + line % 3 * 60}),
            .boozeType = line % 4 == 1 ? line / 4 % 4 + 1 : 0};
}

HomeRow rowFor(const HomeData& home, std::int64_t power, int line) {
    return {home.playerId, home.hostName, home.homeLevel, power, line, home.state};
}

// 0 when he has no home, which many requests use as their test for that.
int lineOf(PracticePlayer& player) {
    auto& owners = player.server.common.data<HomeLines>().owners;
    auto found = std::ranges::find(owners, player.role.playerId);
    return found == owners.end() ? 0 : FirstLine + int(found - owners.begin());
}
// The player who owns the home of a line, also while he is away.
PracticeRole* ownerOf(PracticeServer& server, int line) {
    // Null for the neighbours' lines as well, so that callers tell by it whether a home belongs to
    // a player.
    const auto& owners = server.common.data<HomeLines>().owners;
    bool isOwned = line >= FirstLine && line < FirstLine + int(owners.size());
    return isOwned ? server.roleOf(owners[std::size_t(line - FirstLine)]) : nullptr;
}
int lineHere(PracticePlayer& player) {
    // 0 when he is in any other scene.
    const PracticeScene& here = player.data<PracticeScene>();
    return here.sceneId == stead().sceneId ? here.line : 0;
}

// As it is now: a closed home opens when its time is over, and who holds a banquet shows it.
const HomeData& current(OwnHome& own) {
    // It writes into the stored home. There is no timer: a home whose time is over opens when
    // somebody next looks at it here. The seconds left have to be worked out before the test for
    // 0.
    HomeData& home = own.home;
    if (home.state == HomeState::Close) home.closeTime = int(std::max<std::int64_t>(0, own.closesUntil - now()));
    if (home.state == HomeState::Close && home.closeTime == 0) home.state = HomeState::Open;
    home.boozeType = own.banquet.isGoing() ? own.banquet.boozeType : 0;
    home.boozeName = own.banquet.theme;
    // The tree has half the level of the house, rounded up: house level 3 gives 2.
    home.treeLevel = home.homeLevel ? (home.homeLevel + 1) / 2 : 0;
    // House level 3 gives 2 + 3 / 2 = 3 beds, as long as the scene has that many. Growing the list
    // leaves the beds that are sown as they are.
    home.beds.resize(home.homeLevel ? std::min<std::size_t>(std::size_t(2 + home.homeLevel / 2), stead().beds.size())
                                    : 0);
    return home;
}

OwnHome& today(PracticePlayer& player) {
    OwnHome& own = player.data<OwnHome>();
    // The first call of a day gives him back his time in the springs and clears coins, hosts and
    // calls for the beast; later calls just return his home.
    if (!practiceNewDay(own.day)) return own;
    own.spaLeft = stead().spaTime;
    own.gain = 0;
    own.hosts.clear();
    if (player.prop(RoleProp::homeCallBoss)) player.setProp(RoleProp::homeCallBoss, 0);
    return own;
}

// Under the name that he has now.
HomeData homeOf(PracticeRole& owner) {
    // Works on a copy, so the name that was stored when he built stays as it is.
    HomeData home = current(owner.data<OwnHome>());
    home.hostName = owner.role.roleName;
    return home;
}

// The home behind a line, as it is for this player.
std::optional<HomeData> homeAt(PracticePlayer& player, int line) {
    // Time in the springs and coins are those of the player who looks, not of the owner, so the
    // result must not be passed on to somebody else. Empty when no home lies behind the line.
    OwnHome& own = today(player);
    std::optional<HomeData> home;
    if (line >= 1 && line <= Neighbours) home = neighbour(line);
    else if (PracticeRole* owner = ownerOf(player.server, line)) home = homeOf(*owner);
    if (home) home->spaTime = own.spaLeft, home->gainHomeBi = own.gain;
    return home;
}

std::vector<std::shared_ptr<PracticePlayer>> peopleAt(PracticeServer& server, int line) {
    std::vector<std::shared_ptr<PracticePlayer>> all;
    for (const auto& each : server.players())
        if (auto one = each.lock(); one && one->inGame && line && lineHere(*one) == line) all.push_back(one);
    return all;
}

// The owner gets the answer, and whoever is in his home sees what has changed.
template <class Answer> void tell(PracticePlayer& player) {
    // He must have a home; otherwise homeAt is empty and must not be read. Callers test that
    // first.
    int line = lineOf(player);
    player.send(Answer{*homeAt(player, line)});
    // Each guest gets a home made for him, because it holds his own time and coins.
    for (const auto& guest : peopleAt(player.server, line))
        if (guest.get() != &player) guest->send(GCGetHomeDataRsp{*homeAt(*guest, line)});
}

void note(PracticeRole& owner, int kind, const RoleRecord& who, const std::vector<std::string>& more = {}) {
    // The texts have a fixed order: who, when, his name, and then what belongs to the kind of
    // entry.
    HomeLog log{kind, {who.playerId, std::to_string(now()), who.roleName}};
    log.param.insert(log.param.end(), more.begin(), more.end());
    auto& logs = owner.data<OwnHome>().logs;
    logs.insert(logs.begin(), log);
    // The newest stands in front, so the one that drops out at the end is the oldest.
    if (logs.size() > MostLogs) logs.pop_back();
}

// Raises a part of his home for what its next level costs; false, and told why, when that can't be.
bool raise(PracticePlayer& player, int part, int& level) {
    // The level is a reference into his home and rises after all tests and the payment, so a
    // refusal changes nothing.
    const HomeData& home = player.data<OwnHome>().home;
    // Without a home there is no row either, and both cases end in the same refusal.
    const HomeUpgradeConfig* next = lineOf(player) ? rowOf(part, level + 1) : nullptr;
    if (!next) return player.error(NotUsable), false;
    // A row can ask for levels of all four parts: one that needs house level 3 is refused at 2,
    // even for the wall.
    if (home.homeLevel < next->houseLevel || home.gateLevel < next->wallLevel ||
        home.bossGardenLevel < next->gardenLevel || home.wenLevel < next->spaLevel)
        return player.error(LevelTooLow), false;
    if (!player.pay(next->cost.currency, next->cost.amount))
        return player.error(next->cost.currency == RoleProp::gold ? int(TooLittleGold) : int(TooFewCoins)), false;
    ++level;
    return true;
}

void build(PracticePlayer& player, const std::string& name) {
    // This gives him his line. It has to be done before lineOf or tell can find his home.
    player.server.common.data<HomeLines>().owners.push_back(player.role.playerId);
    OwnHome& own = player.data<OwnHome>();
    // The whole home is replaced, but the closing time and the looks are carried over, since cards
    // and deeds can be used before he has a home.
    own.home = {.playerId = player.role.playerId,
                .hostName = player.role.roleName,
                .homeName = name,
                .closeTime = own.home.closeTime + stead().closeTime, // he may have used a card before
                .homeLevel = 1,
                .gateLevel = 1,
                .skinList = own.home.skinList};
    // The tree counts from here on. Its level is 1, as (1 + 1) / 2 for a house of level 1.
    own.treeTime = now();
    player.setProp(RoleProp::homeTreeLevel, 1);
}

bool giveLook(PracticePlayer& player, int skinType) { // false where he has it
    auto& looks = player.data<OwnHome>().home.skinList;
    if (std::ranges::count(looks, skinType)) return false;
    looks.push_back(skinType);
    return true;
}

// Whether he has that look; the deed to it is used up when he first puts it on.
bool hasLook(PracticePlayer& player, int skinType, const HomeSkinConfig& look) {
    const HomeData& home = player.data<OwnHome>().home;
    // A look with a level comes with the building and uses up nothing; his house or wall must have
    // reached that level.
    if (look.level) return look.level <= (look.setType == 1 ? home.homeLevel : home.gateLevel);
    // The deed is taken just when the look is not in his list yet, so changing back to it later is
    // free.
    if (!std::ranges::count(home.skinList, skinType) && player.takeItem(look.itemId, 1)) giveLook(player, skinType);
    return std::ranges::count(home.skinList, skinType) > 0;
}

// Whether it is the look of the building's level, which changes when that rises.
bool isNewest(const HomeSkinConfig& look, const HomeData& home) {
    // With looks for levels 1, 5 and 10 and a house of level 7, the one for 5 is the newest. A
    // look without a level never is.
    int level = look.setType == 1 ? home.homeLevel : home.gateLevel;
    return look.level && std::ranges::none_of(require<HomeSkinConfig>(), [&](const auto& row) {
               const HomeSkinConfig& other = row.second;
               return other.setType == look.setType && other.level > look.level && other.level <= level;
           });
}

// ---- what goes on in a home

// Its tree gathers, whether he is there or not.
void growTree(PracticePlayer& player, OwnHome& own) {
    // Whole minutes since the last count, so the time he was away is made up at his next tick.
    std::int64_t minutes = (now() - own.treeTime) / 60, level = current(own).treeLevel;
    if (!own.treeTime) own.treeTime = now();
    if (minutes < 1 || !level) return;
    // Moves on by whole minutes and not to now: after 150 seconds it goes on by 120, and the other
    // 30 count next time.
    own.treeTime += minutes * 60;
    // Those who have recharged get three times as much, and their tree also holds three times as
    // much.
    std::int64_t share = level * (practiceHasRecharged(player) ? 3 : 1);
    for (auto [key, each] :
         {std::pair{RoleProp::homeTreeTeal, stead().treeTael}, {RoleProp::homeTreeExp, stead().treeExp}}) {
        // The store is full after treeMinutes of growth. With 10 a minute, a share of 2 and 5
        // minutes he gains 100, or as much as still fits. If he holds more than the limit already,
        // that stays.
        std::int64_t most = each * share * stead().treeMinutes, held = player.prop(key);
        if (held < most) player.setProp(key, std::min(most, held + each * share * minutes));
    }
}

void bathe(PracticePlayer& player, int line, const HomeData& home) {
    OwnHome& own = today(player);
    MapPos at = practicePosition(player), water = stead().water;
    // The water is a square of 150 to each side of its middle, and a home without a spring has
    // none.
    bool bathes = home.wenLevel > 0 && std::abs(at.x - water.x) < WaterReach && std::abs(at.y - water.y) < WaterReach;
    if (!bathes || own.spaLeft <= 0) return;
    PracticeRole* owner = ownerOf(player.server, line);
    // A guest is written down once a stay. The mark is set inside the condition, so it is left
    // alone in his own home and with neighbours.
    if (owner && owner->role.playerId != player.role.playerId &&
        !std::exchange(player.data<HomeShown>().hasBathed, true))
        note(*owner, Bathed, player.role);
    // His time runs just while he bathes, and he is paid when what is left is a multiple of 60:
    // from 3600 the first time at 3540.
    if (--own.spaLeft % 60) return;
    if (const HomeUpgradeConfig* spring = rowOf(int(HomeUpgradeType::Spa), home.wenLevel)) {
        // The level of this home's spring decides, so a better one elsewhere earns more.
        player.addProp(RoleProp::homeBi, spring->homeBi);
        own.gain += int(spring->homeBi);
    }
    player.send(GCGetHomeDataRsp{*homeAt(player, line)});
}

// Whoever sits at the tables gains experience, and a guest a present: one for a banquet, and one a day where it never
// ends.
void feast(PracticePlayer& player, int line, const HomeData& home) {
    HomeShown& shown = player.data<HomeShown>();
    const HomeBoozeConfig* grade = require<HomeBoozeConfig>().find(home.boozeType);
    MapPos at = practicePosition(player), tables = stead().booze;
    // No type has no row, so without a banquet nothing happens here. The tables are a circle,
    // unlike the water.
    if (!grade || std::hypot(at.x - tables.x, at.y - tables.y) > TableReach) return;
    // Every tenth second at the tables counts, even if he went away in between, until he leaves
    // the home.
    if (++shown.feasts % 10 == 0)
        practiceGainExp(player, practiceLeisureExp(player, BanquetExp * home.boozeType),
                        PLAY_CHARGE_NOTIFY_REASON::springExpPrize);
    if (home.playerId == player.role.playerId) return;
    PracticeRole* owner = ownerOf(player.server, line);
    // At a player's banquet its list of guests remembers who has had the present, and it goes with
    // the banquet. With a neighbour the visitor's own list remembers the host, and that is cleared
    // every day.
    auto& had = owner ? owner->data<OwnHome>().banquet.guests : today(player).hosts;
    const PlayerId& with = owner ? player.role.playerId : home.playerId;
    if (std::ranges::count(had, with)) return;
    // Entered before the present is given, so the next tick finds it and gives no second one.
    had.push_back(with);
    practiceGive(player, {grade->partakeReward.begin(), grade->partakeReward.end()});
    // Neighbours keep no log.
    if (owner) note(*owner, Feasted, player.role, {grade->name});
}

// Those of the practice game who are there: the owner in his own home, and the guests of a banquet.
void seatPeople(PracticePlayer& player, int line, const HomeData& home) {
    // Works out who should be there, sends the others away and then brings in those who are
    // missing, so it can be called again at any time.
    std::vector<PlayerId> wanted;
    PracticeRole* owner = ownerOf(player.server, line);
    if (!owner) wanted.push_back(home.playerId);
    if (owner && home.boozeType) wanted = owner->data<OwnHome>().banquet.invited;
    for (int i = 1; !owner && home.boozeType && i <= 3; ++i) wanted.push_back(practicePersonId(Owners[line - 1] + i));
    auto& people = player.data<PracticeScene>().people;
    // It goes through a copy, because erasing from the map in use would break the loop.
    for (const auto& [id, person] : std::map(people))
        if (!std::ranges::count(wanted, id)) people.erase(id), practiceTell(player, GCObjLeaveNotify{{id}});
    const HomeBoozeConfig* grade = require<HomeBoozeConfig>().find(home.boozeType);
    for (std::size_t i = 0; i < wanted.size(); ++i) {
        // Those who stand there already keep their seat.
        if (people.contains(wanted[i])) continue;
        const auto& tables = stead().tables;
        bool isHost = wanted[i] == home.playerId;
        // The host stands by his house. Guests are spread over the tables in turn, on one side in
        // the first round and on the other in the next, each a little further down so that they
        // don't stand in one another.
        MapPos at = isHost ? MapPos{stead().house.x - 170, stead().house.y - 60} : tables[i % tables.size()];
        if (!isHost) at.x += i / tables.size() % 2 ? -95.f : 95.f, at.y += 12 * float(i);
        RoleRecord role = practicePerson(practicePersonNumber(wanted[i]));
        people[wanted[i]] = practiceFigure(role, at);
        practiceTell(player, GCObjEnterNotify{{people[wanted[i]]}, {}, {}});
        // Invited people count as guests of a player's banquet once, even if they are seated anew
        // for another visitor. The host is paid by this list.
        if (!owner || !grade || std::ranges::count(owner->data<OwnHome>().banquet.guests, wanted[i])) continue;
        owner->data<OwnHome>().banquet.guests.push_back(wanted[i]);
        note(*owner, Feasted, role, {grade->name});
    }
}

// Once it is over the host has his share for each guest.
void endBanquet(PracticePlayer& player, OwnHome& own) {
    // If it ended while he was away, this is made up at his first tick.
    if (!own.banquet.boozeType || !own.banquet.isOver()) return;
    // Taken out before anything is paid, so it can't be paid twice and he can order the next one.
    Banquet over = std::exchange(own.banquet, {});
    player.send(GChomeBoozeNotify{});
    const HomeBoozeConfig* grade = require<HomeBoozeConfig>().find(over.boozeType);
    if (!grade) return;
    Reward share = grade->doneReward;
    // At least one share, and no more than there are seats: with 4 tables of 6, 30 guests count as
    // 24. The mail still names all 30.
    share.count *=
        std::int64_t(std::clamp<std::size_t>(over.guests.size(), 1, std::size_t(grade->tableNum * grade->containNum)));
    practiceMail(player.server, player.role.playerId,
                 {.title = "酒宴收益",
                  .content = "您在家园举办的" + grade->name + "共有" + std::to_string(over.guests.size()) +
                             "位宾客赴宴，这是您的收益。",
                  .things = {share}});
}

// ---- the beast

// All who are there fight it.
void gather(PracticePlayer& player) {
    auto& fighters = player.data<PracticeFight>().fighters;
    // Just the first entry is kept and the rest is entered anew, so repeated calls neither double
    // anybody nor keep those who have left.
    fighters.resize(std::min<std::size_t>(1, fighters.size()));
    for (const auto& other : practiceOthersIn(player)) fighters.push_back({other->role.playerId, other->role.roleName});
    for (const auto& [id, person] : player.data<PracticeScene>().people) fighters.push_back({id, person.objName});
}

GCGetHomeBossHurtListRsp hurtsOf(PracticePlayer& player) {
    GCGetHomeBossHurtListRsp hurts;
    const auto& all = player.server.common.data<CalledBeasts>().all;
    // Outside the homes, without a called beast, or when it isn't in his scene, the list stays
    // empty.
    auto called = all.find(lineHere(player));
    const auto& monsters = player.data<PracticeScene>().monsters;
    auto beast = called == all.end() ? monsters.end() : monsters.find(called->second);
    if (beast == monsters.end()) return hurts;
    // Must come before the list is made, which is drawn from the fighters.
    gather(player);
    // A maximum of 0 would divide by zero, so at least 1 is used.
    hurts.hpRate = double(beast->second.hp) / double(std::max<std::int64_t>(1, beast->second.maxHp));
    hurts.hurtList = player.data<PracticeFight>().hurtList(beast->second.objType);
    for (const HurtRow& row : hurts.hurtList)
        if (row.playerId == player.role.playerId) hurts.hurt = row.hurt;
    return hurts;
}

void rewardFight(PracticePlayer& player, int line, const HomeData& home) {
    // What he gets goes by the level of the beast in this home, not by that of his own.
    const HomeBossRipenConfig* beast = require<HomeBossRipenConfig>().find(home.bossLevel);
    if (!beast) return;
    practiceGive(player, beast->rewards);
    PracticeRole* owner = ownerOf(player.server, line);
    if (owner && owner->role.playerId != player.role.playerId) note(*owner, Fought, player.role);
}

void placeBeast(PracticePlayer& player, int line, const HomeBossRipenConfig& kind) {
    const ObjRecord& beast = practicePlace(player, "", kind.monsterId, stead().boss);
    // The object's id is what ties the beast to the line; placing it anew replaces the old id.
    player.server.common.data<CalledBeasts>().all[line] = beast.objId;
    practiceShow(player, beast);
}

void watchBeast(PracticePlayer& player, int line, const HomeData& home) {
    auto& all = player.server.common.data<CalledBeasts>().all;
    auto called = all.find(line);
    if (called == all.end()) return;
    player.send(hurtsOf(player));
    // All who are there get the list every second, but one of them settles the death. Otherwise
    // each would hand out the rewards to all.
    if (!practiceLeads(player)) return;
    const auto& monsters = player.data<PracticeScene>().monsters;
    auto beast = monsters.find(called->second);
    const HomeBossRipenConfig* kind = require<HomeBossRipenConfig>().find(home.bossLevel);
    if (beast == monsters.end() && kind) return placeBeast(player, line, *kind); // all had left it alone
    if (beast != monsters.end() && beast->second.status != ObjStatus::DEAD) return;
    for (const auto& one : peopleAt(player.server, line)) {
        // hurtsOf finds the beast through its entry, so the entry may go just after this loop.
        GCGetHomeBossHurtListRsp hurts = hurtsOf(*one);
        one->send(hurts);
        // Being there is not enough: he must have hurt it.
        if (hurts.hurt > 0) rewardFight(*one, line, home);
    }
    // From here on the owner can call another one.
    all.erase(line);
    for (const auto& one : peopleAt(player.server, line)) {
        // Cleared in a loop of its own, once all lists are out, so that the next beast starts from
        // nothing.
        one->data<PracticeFight>().hurts.clear();
        one->send(GCHomeBoseDieRsp{});
    }
}

// The answer is the line that he may enter, or 0 if he may not. The owner gets into his home even
// while it is closed.
int enterHome(PracticePlayer& player, int line) {
    if (!line) line = int(player.prop(RoleProp::line)); // where he was before he lost his connection
    auto home = homeAt(player, line);
    if (home && (home->state == HomeState::Open || home->playerId == player.role.playerId)) return line;
    player.error(home ? int(HomeIsClosed) : int(NotUsable));
    // Somebody who comes back to the game has no scene to stay in, so he is put into another one.
    if (!player.data<PracticeScene>().sceneId) practiceEnterScene(player, CopyDef::RoastID, 0);
    return 0;
}
const PracticeDoor door(105049, &enterHome);

const PracticeItem closeCards(CloseCard, [](PracticePlayer& player, int count) {
    OwnHome& own = player.data<OwnHome>();
    // Both have to grow: the first counts while the home is closed, and the second is what the
    // next closing starts from. Two cards add 28800 seconds to each.
    own.closesUntil += CloseCardTime * count;
    own.home.closeTime += CloseCardTime * count;
    if (lineOf(player)) tell<GCHomeCloseRsp>(player);
});
const PracticeItemKind deeds([](ItemId item) { return item >= FirstDeed && item <= LastDeed; },
                             [](PracticePlayer& player, ItemId item, int) {
                                 int used = 0;
                                 // One deed may stand for several looks, and he gets all that he
                                 // lacks.
                                 for (auto& [key, look] : require<HomeSkinConfig>())
                                     if (look.itemId == item && giveLook(player, int(key.number))) used = 1;
                                 if (!used) player.error(NotUsable);
                                 else if (lineOf(player)) tell<GCHomeImageNotify>(player);
                                 // The answer is how many are used up: one at most, however many
                                 // he wanted to use, and none if he has those looks already.
                                 return used;
                             });

} // namespace

// The hero to try the game with has lived there for a while.
ZK_NEW_ROLE {
    player.addProp(RoleProp::homeBi, 3000);
    player.addItem(stead().comWei.itemId, 30);
    player.addItem(Seed, 6);
    if (player.account != "practice") return;
    player.addProp(RoleProp::homeBi, 6000);
    player.addItem(Seed + 1, 3);
    player.addItem(Seed + 2, 1);
    build(player, "云水居");
    OwnHome& own = player.data<OwnHome>();
    HomeData& home = own.home;
    home.homeLevel = home.gateLevel = 5;
    home.wenLevel = home.bossGardenLevel = 3;
    home.bossLevel = 5, home.bossExp = 120;
    home.skinList = {301}, home.seeDoorDogKey = 301, home.seeDoorDogState = 2;
    home.beds = {{Seed, now()}, {Seed, now() + 90}, {}, {}};
    player.setProp(RoleProp::homeTreeLevel, 3);
    own.treeTime = now() - 5 * 3600;
    for (int person : {24, 41, 3}) note(player, person == 41 ? Bathed : Visited, practicePerson(person));
}

ZK_ANSWER(CGGetHomeListReq) {
    GCGetHomeListRsp all;
    for (int line = 1; line <= Neighbours; ++line)
        all.homeList.push_back(rowFor(neighbour(line), neighbourAt(line).power, line));
    std::size_t owners = player.server.common.data<HomeLines>().owners.size();
    for (int line = FirstLine; line < FirstLine + int(owners); ++line)
        if (PracticeRole* owner = ownerOf(player.server, line))
            all.homeList.push_back(rowFor(homeOf(*owner), owner->role.power, line));
    player.send(all);
}

ZK_ANSWER(CGBuildHomeReq) {
    const HomeUpgradeConfig* first = rowOf(int(HomeUpgradeType::Build), 1);
    // A line already means that he has a home, and a second one is refused.
    if (!first || lineOf(player) || request.name.empty()) return player.error(NotUsable);
    if (player.role.level < stead().openLevel) return player.error(LevelTooLow);
    if (!player.pay(first->cost.currency, first->cost.amount)) return player.error(TooLittleGold);
    build(player, request.name);
    player.addProp(RoleProp::homeBi, 700); // to begin with
    player.giveItem(Seed, 6);
    // Made after build, when his line can be found.
    player.send(GCBuildHomeNotify{rowFor(player.data<OwnHome>().home, player.role.power, lineOf(player))});
}

ZK_ANSWER(CGGetHomeDataReq) {
    int line = lineHere(player);
    auto home = homeAt(player, line);
    if (!home) return;
    HomeShown& shown = player.data<HomeShown>();
    PracticeRole* owner = ownerOf(player.server, line);
    // The first request after he arrives begins the stay: the counts start at 0, and the owner
    // gets one entry in his log, not one for each request.
    bool isNew = shown.line != line;
    if (isNew) shown = {.line = line};
    // Remembered here so that the next tick does not send the same home again.
    shown.boozeType = home->boozeType;
    if (isNew && owner && owner->role.playerId != player.role.playerId) note(*owner, Visited, player.role);
    // He gets the home before the people who are seated in it.
    player.send(GCGetHomeDataRsp{*home});
    seatPeople(player, line, *home);
}

// Whether the home was closed is read first, because growing the tree already refreshes it and
// would hide the change. Tree and banquet go on wherever the owner is; the rest needs him to be in
// a home. Leaving clears what was shown, so the next visit counts as a new one.
ZK_ON_SECOND {
    OwnHome& own = today(player);
    bool wasClosed = own.home.state == HomeState::Close;
    if (lineOf(player)) growTree(player, own), endBanquet(player, own);
    if (wasClosed && current(own).state == HomeState::Open) tell<GCHomeCloseRsp>(player); // its time is over
    int line = lineHere(player);
    if (!line) return void(player.data<HomeShown>() = {});
    auto home = homeAt(player, line);
    if (!home) return;
    if (std::exchange(player.data<HomeShown>().boozeType, home->boozeType) != home->boozeType)
        player.send(GCGetHomeDataRsp{*home});
    if (practiceLeads(player)) seatPeople(player, line, *home);
    bathe(player, line, *home);
    feast(player, line, *home);
    watchBeast(player, line, *home);
}

ZK_ANSWER(CGHomeOpenReq) {
    HomeState& state = player.data<OwnHome>().home.state;
    // This payment is for a home in the state TempClose; a home that he has closed himself opens
    // through the request to close.
    if (!lineOf(player) || state != HomeState::TempClose) return player.error(NotUsable);
    if (!player.pay(stead().unLockCost.currency, stead().unLockCost.amount)) return player.error(TooLittleGold);
    state = HomeState::Open;
    player.send(GCHomeOpenRsp{lineOf(player)});
}

ZK_ANSWER(CGHomeReNameReq) {
    if (!lineOf(player) || request.name.empty()) return player.error(NotUsable);
    player.data<OwnHome>().home.homeName = request.name;
    tell<GCHomeReNameRsp>(player);
}

// Visitors have to leave a home that is closed.
ZK_ANSWER(CGHomeCloseReq) {
    if (!lineOf(player) || (request.open != HomeState::Open && request.open != HomeState::Close)) return;
    OwnHome& own = player.data<OwnHome>();
    HomeData& home = own.home;
    // Brings state and seconds up to date first: a closing that is already over counts as open,
    // and opening early keeps the rest. After one of four hours, three stay for the next time.
    current(own);
    if (request.open == HomeState::Close && home.closeTime <= 0) return player.error(NoCloseTime);
    // The end is fixed when the home goes from open to closed, and not moved by asking again.
    if (request.open == HomeState::Close && home.state != HomeState::Close) own.closesUntil = now() + home.closeTime;
    home.state = request.open;
    tell<GCHomeCloseRsp>(player);
    if (home.state != HomeState::Close) return;
    // The list was made beforehand, so sending guests away does not disturb the loop. The owner
    // stays.
    for (const auto& guest : peopleAt(player.server, lineOf(player)))
        if (guest.get() != &player) guest->error(HomeCloses), practiceEnterScene(*guest, CopyDef::RoastID, 0);
}
ZK_ANSWER(CGHomeSetDogReq) {
    HomeData& home = player.data<OwnHome>().home;
    // Without a dog there is no state to set.
    if (!lineOf(player) || !home.seeDoorDogKey || request.state < 1 || request.state > 2) return;
    home.seeDoorDogState = request.state;
    tell<GCHomeUpDogStateNotify>(player);
}

ZK_ANSWER(CGHomeChangeSkinReq) {
    HomeData& home = player.data<OwnHome>().home;
    bool isDog = false, isBuilding = false;
    for (const HomeSkin& wanted : request.setMap) {
        const HomeSkinConfig* look = require<HomeSkinConfig>().find(wanted.param);
        // The types of the request differ from those of the table: 4 is a dog, 1 and 2 are looks
        // that come with the level of house and wall, and 3 is a look that needs a deed.
        int type = !look ? 0 : look->setType == 3 ? 4 : look->level ? look->setType : 3;
        // hasLook comes last, because it may use up a deed, which must not happen for a request
        // that is refused anyway.
        if (!lineOf(player) || !look || type != wanted.type || !hasLook(player, wanted.param, *look)) {
            player.error(NotUsable);
            break; // what he has put on before that he wears
        }
        (look->setType == 1   ? home.houseImage
         : look->setType == 2 ? home.wallImage
                              : home.seeDoorDogKey) = isNewest(*look, home) ? 0 : wanted.param;
        (look->setType == 3 ? isDog : isBuilding) = true;
        // The first dog he puts there gets a state, since 0 stands for none.
        if (look->setType == 3 && !home.seeDoorDogState) home.seeDoorDogState = 1;
    }
    // One message for each sort, however many looks have changed, and also when the loop has
    // stopped halfway.
    if (isDog) tell<GCHomeUpDogStateNotify>(player);
    if (isBuilding) tell<GCHomeImageNotify>(player);
}

ZK_ANSWER(CGHomeUpgradeReq) {
    if (request.type < HomeUpgradeType::Build || request.type > HomeUpgradeType::Spa) return player.error(NotUsable);
    HomeData& home = player.data<OwnHome>().home;
    // A reference, so that raise changes the part that was asked for.
    int& level = request.type == HomeUpgradeType::Build  ? home.homeLevel
                 : request.type == HomeUpgradeType::Wall ? home.gateLevel
                                                         : home.wenLevel;
    if (!raise(player, int(request.type), level)) return;
    // The first garden costs nothing once the house is high enough; max leaves one that is higher
    // as it is.
    if (const auto* garden = rowOf(HomeGarden, 1); garden && home.homeLevel >= garden->houseLevel)
        home.bossGardenLevel = std::max(1, home.bossGardenLevel);
    // The tree follows the house, so its level is told anew after each upgrade.
    player.setProp(RoleProp::homeTreeLevel, current(player.data<OwnHome>()).treeLevel);
    tell<GCHomeUpgradeRsp>(player);
}
ZK_ANSWER(CGHomeBuildWenReq) {
    int& level = player.data<OwnHome>().home.wenLevel;
    // This is for the first level alone; later ones go through the general upgrade.
    if (level) return player.error(NotUsable);
    if (raise(player, int(HomeUpgradeType::Spa), level)) tell<GCHomeBuildWenRsp>(player);
}

ZK_ANSWER(CGHomeUpBossReq) {
    HomeData& home = player.data<OwnHome>().home;
    if (request.type == HomeBossUpgrade::Garden) {
        if (!home.bossGardenLevel) return player.error(LevelTooLow); // the first comes with the house
        if (raise(player, HomeGarden, home.bossGardenLevel)) tell<GCHomeUpBossRsp>(player);
        return;
    }
    const HomeBossRipenConfig* next = require<HomeBossRipenConfig>().find(home.bossLevel + 1);
    // The level of the garden limits how far the beast can be fed.
    if (!lineOf(player) || !next || next->bossLevel > home.bossGardenLevel) return player.error(NotUsable);
    const auto& gold = stead().moneyWei;
    bool isGold = request.type == HomeBossUpgrade::GoldFeed;
    if (isGold ? !player.pay(gold.price.currency, gold.price.amount)
               : !player.takeItem(stead().comWei.itemId, int(stead().comWei.count)))
        return player.error(isGold ? TooLittleGold : TooLittleMaterial);
    home.bossExp += isGold ? gold.exp : stead().comExp;
    // The need stands in the row of the next level, and the rest is kept: 120 and 50 more with a
    // need of 150 leave 20. One feeding raises it by one level at most.
    if (home.bossExp >= next->killExp) home.bossExp -= next->killExp, ++home.bossLevel;
    tell<GCHomeUpBossRsp>(player);
}

ZK_ANSWER(CGHomeCallBossReq) {
    int line = lineOf(player);
    // today() has to come before the calls are compared below, as it sets them back on a new day.
    const HomeData& home = today(player).home;
    const HomeBossRipenConfig* kind = require<HomeBossRipenConfig>().find(home.bossLevel);
    const auto& called = player.server.common.data<CalledBeasts>().all;
    if (!line || lineHere(player) != line || !kind) return player.error(NotUsable);
    // One beast for each home: the entry stays until its death is settled.
    if (called.contains(line)) return player.error(BeastStands);
    if (player.prop(RoleProp::homeCallBoss) >= stead().callHomeBossCount) return player.error(NoCallsLeft);
    player.addProp(RoleProp::homeCallBoss, 1);
    placeBeast(player, line, *kind);
    player.send(GCHomeCallBossRsp{});
    // 1 says that a beast stands there, as in the answer to the next request. After its death the
    // message goes out without it.
    player.send(GCHomeBoseDieRsp{1});
}
ZK_ANSWER(CGHomeBoseDieReq) {
    // This is about his own home, wherever he is.
    player.send(GCHomeBoseDieRsp{player.server.common.data<CalledBeasts>().all.contains(lineOf(player))});
}
ZK_ANSWER(CGGetHomeBossHurtListReq) {
    if (lineHere(player)) player.send(hurtsOf(player));
}

ZK_ANSWER(CGHomeFieldReq) {
    OwnHome& own = player.data<OwnHome>();
    int line = lineOf(player), wanted = request.bed;
    auto& beds = own.home.beds;
    // Gives the list the number of beds that his house has now, before the request is checked
    // against it.
    current(own);
    // Beds are counted from 1 in the request, and 0 means all of them.
    if (!line || wanted < 0 || wanted > int(beds.size())) return player.error(NotUsable);
    if (request.type == HomeFieldWork::Sow) {
        const HomeSeedConfig* seed = require<HomeSeedConfig>().find(request.seed);
        // Sowing needs a certain bed, so 0 is refused here.
        if (!seed || !wanted) return player.error(NotUsable);
        HomeBed& bed = beds[std::size_t(wanted) - 1];
        if (bed.seed) return player.error(BedTaken);
        // Taken once the bed is known to be free, so that no seed is lost.
        if (!player.takeItem(request.seed, 1)) return player.error(TooLittleMaterial);
        bed = {request.seed, now() + seed->minutes * 60};
        return tell<GCHomeFieldRsp>(player);
    }
    if (request.type == HomeFieldWork::Ripen) {
        auto grows = [](const HomeBed& bed) { return bed.seed && bed.ripeTime > now(); };
        // He pays for each bed that still grows, whichever bed he named. The count and the loop
        // below use the same test, so he gets what he pays for.
        if (!player.pay(RoleProp::gold, stead().ripenCost * std::ranges::count_if(beds, grows)))
            return player.error(TooLittleGold);
        for (HomeBed& bed : beds)
            if (grows(bed)) bed.ripeTime = now();
        return tell<GCHomeFieldRsp>(player);
    }
    for (std::size_t i = 0; i < beds.size(); ++i) {
        HomeBed& bed = beds[i];
        bool isRipe = bed.ripeTime <= now();
        if (!bed.seed || (wanted && int(i) + 1 != wanted)) continue;
        // Watering halves the time left: 40 minutes become 20. It works once for each sowing, and
        // the mark is not set on a bed that is ripe.
        if (request.type == HomeFieldWork::Water && !isRipe && !std::exchange(bed.isWatered, true)) {
            bed.ripeTime = now() + (bed.ripeTime - now()) / 2;
        } else if (request.type == HomeFieldWork::Harvest && isRipe) {
            if (const HomeSeedConfig* seed = require<HomeSeedConfig>().find(bed.seed))
                practiceGive(player, seed->rewards);
            // Emptying the bed also clears the mark for watering, so the next seed can be watered
            // again.
            bed = {};
        }
    }
    tell<GCHomeFieldRsp>(player);
}

ZK_ANSWER(CGHomeGetLogReq) { player.send(GCHomeGetLogRsp{player.data<OwnHome>().logs}); }

ZK_ANSWER(CGGetHomeTreeAwardsReq) {
    std::int64_t tael = player.prop(RoleProp::homeTreeTeal), exp = player.prop(RoleProp::homeTreeExp);
    if (tael <= 0 && exp <= 0) return player.error(NoIncome);
    // Both are set to 0 before he gets anything; their values were read above.
    player.setProp(RoleProp::homeTreeTeal, 0);
    player.setProp(RoleProp::homeTreeExp, 0);
    std::int64_t percent = 100 + practiceOriginBonus(player, OriginConfig::Bonus::Homeland);
    // With a bonus of 10 percent, 1000 become 1100; fractions are dropped.
    player.addProp(RoleProp::tael, tael * percent / 100);
    practiceGainExp(player, exp * percent / 100, PLAY_CHARGE_NOTIFY_REASON::springExpPrize);
}

// Friends and the guild are invited by mail; those of the practice game who are in the game come.
ZK_ANSWER(CGOrderHomeBoozeReq) {
    OwnHome& own = player.data<OwnHome>();
    const HomeBoozeConfig* grade = require<HomeBoozeConfig>().find(request.boozeType);
    // The time is chosen by its number in the list of the grade, counted from 1.
    if (!lineOf(player) || !grade || request.timeType < 1 || request.timeType > int(grade->bookTime.size()))
        return player.error(NotUsable);
    // An ordered banquet blocks the next one until endBanquet has cleared it, also while it has
    // not begun.
    if (own.banquet.boozeType) return player.error(HasBanquet);
    if (!player.pay(grade->costMoney.currency, grade->costMoney.amount)) return player.error(TooLittleGold);
    // The table holds the minutes as text. One that isn't a number gives 0, and the banquet begins
    // at once.
    int minutes = std::atoi(grade->bookTime[std::size_t(request.timeType) - 1].c_str());
    own.banquet = {.boozeType = request.boozeType,
                   .timeType = request.timeType,
                   .begins = now() + minutes * 60,
                   .theme = request.boozeString.empty() ? grade->desc : request.boozeString};
    // This must happen before the invitation is put together, which copies the theme.
    makePlainName(own.banquet.theme); // it stands in the mail of others
    PracticeMail invitation{.title = "酒宴请柬",
                            .content = player.role.roleName + "将在" + std::to_string(minutes) + "分钟后于家园“" +
                                       own.home.homeName + "”举办" + grade->name + "，主题：" + own.banquet.theme +
                                       "。期待您的光临！"};
    // Of all who are invited, just the people of the practice game who are here now are noted to
    // be seated later, six at most.
    for (const PlayerId& id : practiceInvite(player, request.inviteFriendFlag, request.inviteGangFlag, invitation))
        if (practiceIsPersonHere(practicePersonNumber(id)) && own.banquet.invited.size() < MostInvited)
            own.banquet.invited.push_back(id);
    practiceGive(player, {grade->reserveReward});
    player.send(GCOrderHomeBoozeRsp{request.boozeType, request.timeType});
}

// He is told again when he comes back, also when it is over by then; the next tick then ends it.
ZK_ON_ENTER {
    const Banquet& banquet = player.data<OwnHome>().banquet;
    if (banquet.boozeType) player.send(GChomeBoozeNotify{banquet.boozeType, banquet.timeType});
}

} // namespace zk
