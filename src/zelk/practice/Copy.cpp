/*
 * Takes players into copies, settles what a run there brings, and works out when timed activities
 * are open. A request to enter a scene is matched to a copy, passes its door and any entrance of
 * its own, and otherwise goes through enterCopy, which checks, charges, counts the entry and moves
 * the player. When a fight ends, practiceCopyResult turns it into stars, state, records and
 * rewards and starts the countdown that leads back to the town. Progress is kept for each player
 * in OwnCopies, from which the entry counts, the tickets and the chapters are read. Once a second
 * the handler near the end renews the day, opens copies, runs that countdown and tells of
 * activities.
 */
#include "protocol/Copy.h"

#include "base/Instance.h"
#include "base/Numbers.h"
#include "core/Date.h"
#include "core/Tables.h"
#include "practice/Activities.h"
#include "practice/Copies.h"
#include "practice/Fight.h"
#include "practice/SiegeRounds.h"
#include "protocol/CopyDef.h"
#include "protocol/RoleProp.h"
#include "tables/Activity.h"
#include "tables/Battle.h"
#include "tables/Boss.h"
#include "tables/Copy.h"
#include "tables/CopyChapter.h"

#include <algorithm>

// Copies: entries, the fight and its result; and the hours of timed activities.
namespace zk {
namespace {

enum : int { CopyReason = 40 };
enum Error : int {
    TooLittleGold = 3,
    NoTicket = 5,
    LevelTooLow = 6,
    NoEntries = 7,
    VipTooLow = 110001,
    NotPassed = 110003
};
// The way out of a copy, and where a request leads that names no world. It shares its id with an
// activity in Extra, so that activity takes place in the town itself.
constexpr int Town = CopyDef::RoastID;

// The countdown before he is brought back to the town. 0 means that none runs, and a new request
// to enter a scene stops it.
struct Way {
    int secondsLeft = 0; // until it takes him out
};

// The activity in which he has left the game. Once it has closed he comes back to the town.
struct LeftActivity {
    // On the scale of Date::now().toSeconds(). It is set when he leaves the game and used up by
    // his next request to enter a scene, whether or not that time has passed.
    std::int64_t endsAt = 0; // 0 for none
    ZK_FIELDS(endsAt)
};

// The keys are copy ids and also chapter ids, since endChapters keeps the state of a chapter in
// the same map. An id from one range must therefore not turn up in the other.
struct OwnCopies {
    std::map<int, CopyProgress> all{};
    std::int64_t day = 0; // of his entries
    ZK_FIELDS(all, day)
};
// Looking up an id with the brackets creates an empty progress for it. References to other entries
// stay valid meanwhile, as std::map doesn't move its elements, and endChapters relies on that.
std::map<int, CopyProgress>& copiesOf(PracticeRole& player) { return player.data<OwnCopies>().all; }

// Each day he can go in anew. Tells whether one has begun.
bool renewEntries(PracticePlayer& player) {
    // The day is stored as its midnight. On the very first call there is no earlier day, so it is
    // only noted and the call tells false. Later a different midnight clears the used and the
    // bought entries, while state and stars stay.
    OwnCopies& own = player.data<OwnCopies>();
    std::int64_t before = std::exchange(own.day, practiceMidnight());
    if (!before || before == own.day) return false;
    for (auto& [id, progress] : own.all) progress.times = progress.buyTimes = 0;
    return true;
}

// Nobody leaves a copy dead. Once it is over he takes along what still lies there for him.
void takeOut(PracticePlayer& player) {
    // The dead get full health before they are moved. Drops are handed over only when the fight is
    // over, and just those that he owns: each is given at the moment it is picked for removal, and
    // those of others stay.
    if (player.prop(RoleProp::hp) <= 0) player.setProp(RoleProp::hp, player.prop(RoleProp::maxHp));
    if (!player.data<PracticeFight>().isOver) return;
    std::erase_if(player.data<PracticeScene>().drops, [&](const auto& entry) {
        bool isHis = entry.second.owner == player.role.playerId;
        if (isHis) player.giveItem(entry.second.itemId, 1, 0, CopyReason);
        return isHis;
    });
}

// What is missing is bought, when he has agreed to that.
bool takeTicket(PracticePlayer& player, const CopyConfig& cfg, int autoBuy) {
    // With a ticket of 3 and 1 in the bag, held is 1 and the other 2 are paid at the table's
    // price. Payment comes before the items are taken, so who can't pay keeps what he holds. With
    // none in the bag there is nothing to take.
    const ItemCount* ticket = practiceTicket(player, cfg);
    if (!ticket) return true;
    int held = std::min(player.itemCount(ticket->itemId), int(ticket->count));
    std::int64_t price = (ticket->count - held) * rowOrNone<BossNewOtherConfig>().price;
    if (price > 0 && !(autoBuy && player.pay(RoleProp::gold, price))) return false;
    return held == 0 || player.takeItem(ticket->itemId, held, CopyReason);
}

// Floors of the temple cost money, the home of bosses does up to a VIP level, and layers of the secret realm do when he
// says that he pays.
bool payWay(PracticePlayer& player, int sceneId, int autoBuy) {
    // The two tables are asked in turn. Below the free VIP level the first one decides alone, and
    // without autoBuy he is refused.
    constexpr int Temple = 2, Pays = 2;
    const BossNewSceneConfig& home = rowOrNone<BossNewSceneConfig>(sceneId);
    if (player.prop(RoleProp::vipLevel) < home.freeVipLevel)
        return autoBuy && player.pay(home.costMoney.currency, home.costMoney.amount);
    const auto* scene = require<BossSceneConfig>().find(sceneId);
    // A scene with no row or no price is free. The temple charges whatever autoBuy says, while
    // elsewhere only the value 2 pays: with 1 he goes in without being charged.
    if (!scene || scene->costMoney.amount <= 0 || (scene->InterService != Temple && autoBuy != Pays)) return true;
    return player.pay(scene->costMoney.currency, scene->costMoney.amount);
}

// The checks that take nothing come first, then ticket and way are charged, and only then is the
// entry counted. The ticket has to be taken before the count, because practiceTicket chooses it by
// the number of entries so far.
void enterCopy(PracticePlayer& player, const CopyConfig& cfg, int sceneId, const CGEnterSceneReq& request) {
    // Only the last four digits are the level that is needed: 20085 asks for level 85. openCopies
    // reads it in the same way, and the two must agree.
    if (player.role.level < cfg.level % 10000) return player.error(LevelTooLow);
    int vip = std::max(cfg.vipLevel, rowOrNone<BossNewSceneConfig>(sceneId).minVipLevel);
    if (player.prop(RoleProp::vipLevel) < vip) return player.error(VipTooLow);
    if (practiceEntriesLeft(player, cfg) <= 0) return player.error(NoEntries);
    // The same refusal has two reasons: who agreed to buy lacks gold, who didn't lacks the ticket.
    if (!takeTicket(player, cfg, request.autoBuy)) return player.error(request.autoBuy ? TooLittleGold : NoTicket);
    if (!payWay(player, sceneId, request.autoBuy)) return player.error(TooLittleGold);
    practiceCountEntry(player, cfg);
    practiceRan(player, cfg.copyType);
    if (player.prop(RoleProp::hp) <= 0) player.setProp(RoleProp::hp, player.prop(RoleProp::maxHp)); // fell in the last
    practiceEnterScene(player, sceneId, cfg.copyId, request.line, request.pos);
}

// The level must be listed exactly. One that is missing from the table gets 0, not the count of
// the next lower level.
template <class Map> int ofVip(PracticePlayer& player, const Map& counts) {
    auto found = counts.find(int(player.prop(RoleProp::vipLevel)));
    return found == counts.end() ? 0 : found->second;
}

} // namespace

// The map lives in a function so that it exists as soon as the first PracticeEntrance is
// constructed, even if that happens before the globals of this file are set up.
static std::map<int, PracticeEntrance::Enter>& entrances() {
    static std::map<int, PracticeEntrance::Enter> all;
    return all;
}
// Constructing the object is what registers the function. A second one for the same copy replaces
// the first.
PracticeEntrance::PracticeEntrance(int copyId, Enter enter) { entrances()[copyId] = enter; }
PracticeEntrance::Enter PracticeEntrance::of(int copyId) {
    auto found = entrances().find(copyId);
    return found == entrances().end() ? nullptr : found->second;
}

// Built on first use for the same reason as the map of entrances.
static std::map<int, PracticeDoor::LineFor>& doors() {
    static std::map<int, PracticeDoor::LineFor> all;
    return all;
}
PracticeDoor::PracticeDoor(int copyId, LineFor lineFor) { doors()[copyId] = lineFor; }
PracticeDoor::LineFor PracticeDoor::of(int copyId) {
    auto found = doors().find(copyId);
    return found == doors().end() ? nullptr : found->second;
}

// Never fails: a copy that he hasn't touched gets an empty progress, which then stays in his data.
CopyProgress& practiceCopy(PracticeRole& player, int copyId) { return copiesOf(player)[copyId]; }

// The first entry of a day may take less than those after it.
const ItemCount* practiceTicket(PracticePlayer& player, const CopyConfig& cfg) {
    // The entries already used today are the index: with none used it is the first ticket, with
    // one used the second. Past the end of the list the first is taken again, so a list of one
    // serves every entry. The result points into cfg and must not outlive it.
    if (cfg.ticket.empty()) return nullptr;
    std::size_t entry = std::size_t(std::max(0, practiceCopy(player, cfg.copyId).times));
    return entry < cfg.ticket.size() ? &cfg.ticket[entry] : &cfg.ticket.front();
}

// Pet and money copies are grouped by their type, team copies by their second type, provided that
// this copy is in the team table itself. The list is never empty, as a copy without a group stands
// alone. An id that is in it twice would be counted twice by practiceCountEntry.
std::vector<int> practiceCountedTogether(const CopyConfig& cfg) {
    std::vector<int> copies;
    if (cfg.copyType == CopyDef::Pet || cfg.copyType == CopyDef::Money)
        for (auto& [id, other] : require<CopyConfig>())
            if (other.copyType == cfg.copyType) copies.push_back(other.copyId);
    auto teams = rowsOf<CopyTeamConfig>();
    bool isOfTeams = std::ranges::count(teams, cfg.copyId, &CopyTeamConfig::copyId) > 0;
    for (const CopyTeamConfig* row : teams) {
        const CopyConfig* other = require<CopyConfig>().find(row->copyId);
        if (isOfTeams && other && other->secondType == cfg.secondType) copies.push_back(row->copyId);
    }
    if (copies.empty()) copies.push_back(cfg.copyId);
    return copies;
}

// Each copy of the group gets the entry in its own progress, so that practiceEntriesLeft need only
// look at the copy it is asked about.
void practiceCountEntry(PracticePlayer& player, const CopyConfig& cfg) {
    std::vector<int> copies = practiceCountedTogether(cfg);
    for (int copyId : copies) ++practiceCopy(player, copyId).times;
    practiceTellCopies(player, copies);
}

void practiceRan(PracticePlayer& player, int copyType, int runs) {
    // These types count as runs alone, the two for experience count for another deed, and the
    // remaining types count for neither.
    constexpr int Alone[] = {CopyDef::Single, CopyDef::Pet, CopyDef::Money, CopyDef::Tower, CopyDef::NewVip};
    if (std::ranges::count(Alone, copyType)) practiceDid(player, Deed::RanAlone, runs);
    if (copyType == CopyDef::ExpTower || copyType == CopyDef::ExpTeam) practiceDid(player, Deed::RanForExp, runs);
}

// Sends the progress of the listed copies as it is now, so changes have to be made before the
// call.
void practiceTellCopies(PracticePlayer& player, const std::vector<int>& copyIds) {
    GCUpdateCopyDataNotify notify;
    for (int copyId : copyIds) notify.copyList[copyId] = practiceCopy(player, copyId);
    player.send(notify);
}

// The difficulties of the werewolf copy share their entries, and each opens the next one.
static bool isHarderWerewolf(int copyId) {
    // The first difficulty is left out on purpose: it is the one that counts for the others and
    // the only one that openCopies may open by level.
    return copyId > CopyDef::COPY_ID_WEREWOLF_FIRST && copyId <= CopyDef::COPY_ID_WEREWOLF_LAST;
}
int practiceCountedBy(int copyId) { return isHarderWerewolf(copyId) ? CopyDef::COPY_ID_WEREWOLF_FIRST : copyId; }

// The whole allowance of a day, with the used entries still in it: 2 from the table, 1 for his VIP
// level and 1 for gold membership make 4.
int practiceFreeEntries(PracticePlayer& player, const CopyConfig& cfg) {
    return cfg.times + ofVip(player, cfg.vipMemberCount) +
           (player.prop(RoleProp::goldMember) > 0 ? cfg.goldMemberCount : 0);
}

// With 3 free, 1 bought and 2 used it tells 2. Copies whose table count is 0 or less have no limit
// and always tell 1, so that number must not be shown as a real remainder.
int practiceEntriesLeft(PracticePlayer& player, const CopyConfig& cfg) {
    const CopyProgress& progress = practiceCopy(player, cfg.copyId);
    return cfg.times <= 0 ? 1 : practiceFreeEntries(player, cfg) + progress.buyTimes - progress.times;
}

// A copy without a currency to buy with sells none. Otherwise what he has bought today is taken
// off the sum of the general and the VIP count.
int practiceEntriesToBuy(PracticePlayer& player, const CopyConfig& cfg) {
    if (!cfg.buyMoney.currency) return 0;
    return cfg.buyCount + ofVip(player, cfg.vipBuyCount) - practiceCopy(player, cfg.copyId).buyTimes;
}

std::vector<Reward> practiceCopyRewards(PracticePlayer& player, const CopyConfig& cfg, bool isBought) {
    constexpr ItemId Experience = 0xA0400001;
    if (cfg.copyType == CopyDef::WorldBoss && practiceIsTired(player)) return {};
    // A copy of the list, since the counts are changed below and the table must keep its own.
    std::vector<Reward> rewards = cfg.item;
    // Doublings add up: two running activities that name this type bring four times the count, and
    // a bought run then eight times, with experience left at four.
    for (const auto& [id, activity] : require<ActivityConfig>())
        if (std::ranges::count(activity.otherParam.copyTypes, cfg.copyType) && practiceRuns(player, activity))
            for (Reward& reward : rewards) reward.count *= 2;
    if (isBought)
        for (Reward& reward : rewards)
            if (reward.itemId != Experience) reward.count *= 2;
    return rewards;
}

// Appends the drops of each row for this copy. Items that several rows name stay separate entries.
template <class Row> static void addDrops(std::vector<Reward>& drops, int copyId) {
    for (const Row* row : rowsOf<Row>())
        if (row->copyId == copyId) drops.insert(drops.end(), row->dropItems.begin(), row->dropItems.end());
}
std::vector<Reward> practiceCopyDrops(int copyId) {
    std::vector<Reward> drops;
    addDrops<CopySingleConfig>(drops, copyId);
    addDrops<CopyPlotConfig>(drops, copyId);
    return drops;
}

// The steps depend on their order, as each may end the request. The first copy in the table that
// fits decides, for every path inside the loop returns.
ZK_ANSWER(CGEnterSceneReq) {
    int worldId = request.worldId ? request.worldId : Town, line = request.line;
    // Otherwise the countdown of the last copy would run on and pull him out of the scene that he
    // enters now.
    player.data<Way>().secondsLeft = 0;
    std::int64_t endsAt = std::exchange(player.data<LeftActivity>().endsAt, 0);
    if (endsAt && endsAt <= Date::now().toSeconds()) return practiceEnterScene(player, Town, 0);
    // The mark serves for one request. If that asks for the copy he was taken into, there is
    // nothing left to do; if it asks for another world, the mark is gone all the same and the
    // request goes on.
    if (std::exchange(player.data<PracticeTaken>().copyId, 0) == worldId) return;
    for (auto& [id, cfg] : require<CopyConfig>()) {
        auto scene = std::find(cfg.sceneList.begin(), cfg.sceneList.end(), worldId);
        if (cfg.copyId != worldId && scene == cfg.sceneList.end()) continue;
        // A scene that was named is kept; the id of the copy leads to its first scene. For a copy
        // 100 with the scenes 101 and 102, asking for 102 gives 102 and asking for 100 gives 101.
        // A copy without scenes uses the id that was asked for.
        int sceneId = scene != cfg.sceneList.end() ? *scene : cfg.sceneList.empty() ? worldId : cfg.sceneList.front();
        if (auto lineFor = PracticeDoor::of(cfg.copyId); lineFor && !(line = lineFor(player, line))) return;
        // A connection that comes back is still inside, and so is who climbs on to the next floor.
        if (player.prop(183) == cfg.copyId &&
            (player.data<PracticeScene>().copyId != cfg.copyId || player.data<PracticeScene>().sceneId != sceneId))
            return practiceEnterScene(player, sceneId, cfg.copyId, line, request.pos);
        // A copy with an entrance leaves everything to it: the level, the ticket, the payment and
        // the count of enterCopy don't apply on this path.
        if (auto enter = PracticeEntrance::of(cfg.copyId)) return enter(player);
        // Who asks again before it is over has paid for it.
        if (player.data<PracticeScene>().copyId == cfg.copyId && !player.data<PracticeFight>().isOver)
            return practiceEnterScene(player, sceneId, cfg.copyId, line, request.pos);
        // The request with the line that the door chose, which may differ from the one he asked
        // for.
        CGEnterSceneReq wanted = request;
        wanted.line = line;
        return enterCopy(player, cfg, sceneId, wanted);
    }
    // No copy fits, so it is an ordinary world: nothing is charged or counted.
    practiceEnterScene(player, worldId, 0, request.line, request.pos);
}

// Remembers until when the activity he was in stays open. With 600 seconds left, a return after
// 700 leads to the town. practiceActTime is negative for one that has yet to open, which counts as
// not open here, and so do copies that are open all day.
ZK_ON_LEAVE {
    const PracticeFight& fight = player.data<PracticeFight>();
    int open = PracticeFightRules::of(fight.copyType).isAllDay
                   ? 0
                   : std::max(practiceActTime(fight.copyId), practiceSiegeTime(player.server, fight.copyId));
    player.data<LeftActivity>().endsAt = open > 0 ? Date::now().toSeconds() + open : 0;
    if (fight.isOver) takeOut(player); // he comes back to the town
}

// The prize for a chapter of story copies waits for who has passed all of them.
static void endChapters(PracticePlayer& player) {
    auto isPassed = [&](int copyId) { return copiesOf(player)[copyId].state >= CopyDef::StatePassed; };
    for (auto& [id, chapter] : require<CopyChapterConfig>()) {
        CopyProgress& progress = copiesOf(player)[int(id.number)];
        // A chapter with any state has been dealt with before, so its prize is offered once. The
        // reference to its progress stays good although isPassed may add entries to the map.
        if (progress.state || !std::ranges::all_of(chapter.copies, isPassed)) continue;
        progress.state = CopyDef::StateReward;
        practiceTellCopies(player, {int(id.number)});
    }
}

ZK_ANSWER(CGPlotCopyRewardReq) {
    const CopyChapterConfig* chapter = require<CopyChapterConfig>().find(request.groupId);
    if (!chapter) return;
    int& state = copiesOf(player)[request.groupId].state;
    if (state != CopyDef::StateReward) return player.error(NotPassed);
    // The state changes before the rewards are given, so a second request finds StatePassed and
    // gets the same refusal as one that comes too early.
    state = CopyDef::StatePassed;
    practiceGive(player, chapter->rewards, CopyReason);
    practiceTellCopies(player, {request.groupId});
}

// The level and VIP level at the last look. While they stay the same, openCopies returns at once,
// which matters because it is called every second.
struct OpenedUpTo {
    int level = 0, vipLevel = 0;
    bool operator==(const OpenedUpTo&) const = default;
};

// What his level and his VIP level have opened since the last time.
static std::vector<int> openCopies(PracticePlayer& player) {
    std::vector<int> opened;
    OpenedUpTo now{player.role.level, int(player.prop(RoleProp::vipLevel))};
    if (std::exchange(player.data<OpenedUpTo>(), now) == now) return opened;
    for (auto& [id, cfg] : require<CopyConfig>()) {
        CopyProgress& progress = copiesOf(player)[cfg.copyId];
        // Copies with a state are open already. The harder werewolf copies are passed over
        // whatever his level is.
        if (progress.state || isHarderWerewolf(cfg.copyId)) continue;
        if (now.level < cfg.level % 10000 || now.vipLevel < cfg.vipLevel) continue;
        progress.state = CopyDef::StateOpen;
        opened.push_back(cfg.copyId);
    }
    return opened;
}

// Entries and opened copies are brought up to date first, so that one message carries the whole
// map and the list from openCopies isn't needed. Chapters come last, since endChapters sends a
// message for each one it completes.
ZK_ON_ENTER {
    renewEntries(player);
    openCopies(player);
    player.send(GCUpdateCopyDataNotify{copiesOf(player)});
    endChapters(player);
}

// The best run of the tower is its highest floor.
void practiceFloorDone(PracticePlayer& player) {
    // The floor comes from the scene in which he stands, so this has to run before he is moved. In
    // a tower the star field holds the highest floor; it never sinks, and the record gets that
    // best floor even after a run on a lower one.
    const PracticeScene& here = player.data<PracticeScene>();
    const WorldConfig* scene = require<WorldConfig>().find(here.sceneId);
    if (!scene) return;
    int& best = practiceCopy(player, here.copyId).star;
    best = std::max(best, scene->floor);
    practiceKeepRecord(player, here.copyId, best);
}

// The handler that runs every second counts this down and takes him out when it reaches 0. A value
// of 0 stops a countdown.
void practiceLeaveSoon(PracticePlayer& player, int after) { player.data<Way>().secondsLeft = after; }

// What is left of the time tells how well he did.
void practiceCopyResult(PracticePlayer& player, const PracticeFight& fight, bool isWon) {
    // The order matters throughout: the first reward depends on the old state, and the client
    // hears of the progress after state and stars are set.
    const CopyConfig* cfg = require<CopyConfig>().find(fight.copyId);
    if (!cfg) return;
    practiceLeaveSoon(player);
    enum { TimeIsOver = 0, Won = 1, Killed = 2 };
    bool lives = player.prop(RoleProp::hp) > 0;
    GCCopyResultNotify result{.copyId = cfg->copyId,
                              .result = lives ? TimeIsOver : Killed,
                              .param = 1,
                              .exp = fight.exp,
                              .rewardAttrs = {{RoleProp::tael, fight.tael}},
                              .rewardItems = practiceWaveGains(player)};
    // A lost run changes neither state nor stars and gives nothing here. The message still lists
    // what the waves have brought.
    if (!isWon) return player.send(result);
    CopyProgress& progress = copiesOf(player)[cfg->copyId];
    // Whole division, at most 3: of 300 seconds, 160 left give 640 / 300 = 2, while 60 left give
    // 0. A copy without a time limit gives 3.
    int stars = cfg->copyTime > 0 ? std::min(3, 4 * fight.secondsLeft / cfg->copyTime) : 3; // one for each quarter left
    result.result = Won;
    // The stars choose a place in the score list, counted from 1 and kept within its length, so 0
    // stars take the first score as 1 does.
    result.star =
        cfg->score.empty() ? stars : cfg->score[std::size_t(std::clamp(stars, 1, int(cfg->score.size()))) - 1];
    // Entries are counted on the way in, so this run is already among them: with 3 free ones the
    // fourth run has times at 4 and counts as bought. Only single copies know this.
    result.rewardItems = practiceCopyRewards(
        player, *cfg, cfg->copyType == CopyDef::Single && progress.times > practiceFreeEntries(player, *cfg));
    practiceTeamRewards(player, *cfg, result.rewardItems);
    // Must come before the next line, which makes every later win a repeated one.
    if (progress.state < CopyDef::StatePassed) result.firstRewardItems = cfg->firstFinishReward;
    progress.state = CopyDef::StatePassed;
    if (cfg->copyType == CopyDef::Tower) {
        practiceFloorDone(player);
    } else {
        progress.star = std::max(progress.star, result.star);
        // The time that he took: 120 of 300 seconds left make 180. It is at least 1, so a win
        // never leaves a record of 0.
        practiceKeepRecord(player, cfg->copyId, std::max(1, cfg->copyTime - fight.secondsLeft));
    }
    practiceTellCopies(player, {cfg->copyId});
    endChapters(player);
    practiceGive(player, result.rewardItems, CopyReason);
    practiceGive(player, result.firstRewardItems, CopyReason);
    // Added after the giving, so that he sees the gains of the waves in the result without getting
    // them a second time here.
    practiceAddRewards(result.rewardItems, practiceWaveGains(player));
    player.send(result);
    practiceDid(player, Deed::Cleared);
    practiceTaskCopy(player, cfg->copyId);
    practiceOriginCopy(player, cfg->copyId);
    practiceLimitedDrop(player);
}

// Nobody is left lying in a copy.
static void leaveCopy(PracticePlayer& player) {
    // Cleared first, so that leaving by hand also ends the countdown. takeOut needs the drops of
    // the scene he is in and therefore comes before the move.
    player.data<Way>().secondsLeft = 0;
    if (!player.data<PracticeScene>().copyId) return;
    takeOut(player);
    practiceEnterScene(player, Town, 0);
}

ZK_ANSWER(CGExitCopyReq) { leaveCopy(player); }

// ---- timed activities

constexpr int ToldAhead = 1800; // seconds before an activity opens

// Beside their hours in the table these come every other hour, so many minutes after it has begun: whoever tries them
// need not wait half a day. Those in the town are short then, since they take the place of the player's tasks, and so
// is what would run into its usual hour: a client is told of each opening.
struct Often {
    // Minutes from the start of an even hour, and they may exceed 60: 70 means 1:10, 3:10 and so
    // on.
    int actId, minutes;
    int time = 0; // seconds, 0 for as long as ever
};
// An activity may stand here several times. The four rows with 14, 44, 74 and 104 minutes open it
// every half hour, for 300 seconds each.
constexpr Often Extra[] = {{CopyDef::COPY_QUESTION, 35},       {CopyDef::CollectId, 50, 300},
                           {CopyDef::RoastID, 70, 300},        {CopyDef::COPY_SPRING, 40, 900},
                           {CopyDef::Copy_ID_LIGEAN, 14, 300}, {CopyDef::Copy_ID_LIGEAN, 44, 300},
                           {CopyDef::Copy_ID_LIGEAN, 74, 300}, {CopyDef::Copy_ID_LIGEAN, 104, 300}};

std::vector<std::pair<std::int64_t, int>> practiceHours(int actId) {
    std::vector<std::pair<std::int64_t, int>> hours;
    const CopyActConfig* act = require<CopyActConfig>().find(actId);
    // An activity needs its row in the table even when Extra lists it, because its usual length
    // comes from there.
    if (!act) return hours;
    // Guilds have one battle an evening.
    bool isWarDay = std::ranges::count(rowOrNone<LigeanceConfig>().day, Date().getDayOfWeek());
    // On a war day the siege loses its hours from the table, on other days the ligean battle does.
    // The hours from Extra are added below in either case.
    if (actId != (isWarDay ? CopyDef::COPY_ID_SIEGE : CopyDef::Copy_ID_LIGEAN))
        for (const auto& hour : act->openTime) hours.emplace_back(hour.hour * 3600LL + hour.minute * 60LL, act->time);
    // Runs over the even hours from 0 to 22. For hour 2 and 70 minutes it adds 7200 + 4200 =
    // 11400, which is 3:10.
    for (const Often& often : Extra)
        for (int hour = 0; hour < 24 && often.actId == actId; hour += 2)
            hours.emplace_back(hour * 3600 + often.minutes * 60, often.time ? often.time : act->time);
    std::ranges::sort(hours);
    return hours;
}

// Positive is the number of seconds it stays open, negative the seconds until it opens, and 0
// means neither. For an activity from 36000 on that lasts 600, second 36100 gives 500 and second
// 35100 gives -900.
int practiceActTime(int actId) {
    Date today;
    int second = today.getHour() * 3600 + today.getMinute() * 60 + today.getSeconds(), next = 0;
    for (auto [opens, time] : practiceHours(actId)) {
        if (second >= opens && second < opens + time) return clampTo<int>(opens + time - second);
        // Of several openings ahead the nearest wins, being the largest negative number. The
        // search starts at -ToldAhead, as the 0 for nothing found would beat them all.
        if (second < opens && opens - second <= ToldAhead)
            next = std::max(next ? next : -ToldAhead, int(second - opens));
    }
    return next;
}

// What a player was last told: 1 it is open, -1 it will be soon.
struct ToldActivities {
    // Stays at -1 until the client has asked for the activities once. Before that the handler that
    // runs every second tells him nothing of them.
    int minute = -1;
    std::map<int, int> states{};
};

static void tellActivities(PracticePlayer& player, bool all) {
    auto& told = player.data<ToldActivities>();
    told.minute = Date().getMinute();
    GCCopyActivityStateNotify notify;
    for (auto& [id, act] : require<CopyActConfig>()) {
        int time = practiceActTime(int(id.number)), state = (time > 0) - (time < 0);
        // The exchange stands first so that the new state is stored even when all is set. What is
        // sent is the time, although only a change of its sign counts as news.
        if (std::exchange(told.states[int(id.number)], state) != state || all) notify.copyList[int(id.number)] = time;
    }
    if (!notify.copyList.empty()) player.send(notify);
}

ZK_ANSWER(CGGetCopyActivityStateReq) { tellActivities(player, true); }

// A new day sends the whole map, newly opened copies send just themselves. The activities are
// looked at only when the minute has changed, so an opening may be told up to a minute late.
ZK_ON_SECOND {
    if (renewEntries(player)) player.send(GCUpdateCopyDataNotify{copiesOf(player)});
    if (std::vector<int> opened = openCopies(player); !opened.empty()) practiceTellCopies(player, opened);
    int& left = player.data<Way>().secondsLeft;
    if (left > 0 && --left == 0) leaveCopy(player);
    if (int told = player.data<ToldActivities>().minute; told >= 0 && told != Date().getMinute())
        tellActivities(player, false);
}

// He knows the first chapter of the story, and has been in some copies today. His next transfers lead into the chapter.
ZK_HAS_PLAYED {
    constexpr int Treasury = 2511, Temple = 2711;
    renewEntries(player);
    openCopies(player);
    std::vector<int> played{Treasury, Temple};
    for (const CopyVipConfig* row : rowsOf<CopyVipConfig>())
        if (practiceCopy(player, row->copyId).state) played.push_back(row->copyId);
    auto& [chapterId, chapter] = *require<CopyChapterConfig>().begin();
    practiceCopy(player, int(chapterId.number)).state = CopyDef::StatePassed;
    for (int copyId : chapter.copies) practiceCopy(player, copyId).state = CopyDef::StatePassed;
    for (int copyId : played)
        if (const CopyConfig* cfg = require<CopyConfig>().find(copyId))
            for (int left = practiceEntriesLeft(player, *cfg); left > 0; --left) practiceCountEntry(player, *cfg);
}

} // namespace zk
