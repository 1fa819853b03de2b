/*
 * Runs two sieges on one set of functions, the local one between guilds and the cross one between
 * servers, each a PracticeSiege that moves from phase to phase by the clock. A tick, carried by
 * one player for all, calls pass when a phase is due; pass does the work of the phase that ends,
 * such as settling the battle or closing the auction, and tells everybody the new one. In between,
 * request handlers and the battle code note who signed up, cheered, fought or took a city. What a
 * single player has claimed is kept with him and renewed by ownOf when a day or season has
 * changed.
 */
#include "practice/SiegeRounds.h"

#include "base/Clock.h"
#include "base/Format.h"
#include "core/Date.h"
#include "core/Tables.h"
#include "practice/Activities.h"
#include "practice/Company.h"
#include "practice/Friends.h"
#include "practice/Guild.h"
#include "practice/Marriage.h"
#include "practice/People.h"
#include "practice/World.h"
#include "protocol/Copy.h"
#include "protocol/CopyDef.h"
#include "protocol/GameEnum.h"
#include "protocol/Realm.h"
#include "protocol/RoleProp.h"
#include "tables/Contests.h"
#include "tables/Item.h"
#include "tables/Siege.h"

#include <algorithm>

// What goes on around the battles for the four cities: signing up, inspiring, prizes of the day, of a streak and of a
// season, and the auction of the top reward.
namespace zk {
namespace {

// King is the number of the royal city. It must stay the last one, since loops over the outer
// cities run from 1 to below King.
constexpr int Cities = 4, King = 4, Zones = 4, GuildsOfZone = 4, RoundsOfSeason = 4;
constexpr int LeastStreak = 2; // fewer victories count as so many
// Read by the number of the state, so the entries must follow the order of SiegeState. The local
// siege goes from Battle straight back to None and needs no time for an auction.
constexpr int LocalTimes[] = {60, 180, 60, 480, 0}, CrossTimes[] = {30, 240, 60, 480, 240}; // seconds, by phase
constexpr int OtherServers[] = {7, 12, 23};
constexpr int Reason = 44, TooLittleGold = 3, LevelTooLow = 6;
constexpr ItemId Gold = 0xA0100001;
constexpr int LocalBattle = ENUM::COPY_ACT_ID::LOCALBATTLE_START;
// The numbers run on from 127501, so SignUpOver is 127502 and NotReached 127508. An entry put in
// between would shift the codes after it.
enum Error : int {
    NotNow = 127501,
    SignUpOver,
    NoPart,
    AlreadyDone,
    BidTooLow,
    AuctionOver,
    NoStreakPrize,
    NotReached
};

// He hears of the sieges unasked.
struct SiegeNews {
    // Set for new roles and beginners. It decides who is shown the siege on entering and who hears
    // of the local battle.
    bool isOn = false;
    ZK_FIELDS(isOn)
};

// Shared by the whole server. Reach it through practiceSiege, which fills in the first holders.
struct Sieges {
    PracticeSiege local{}, cross{};
    ZK_FIELDS(local, cross)
};

// The auction of a round's top reward.
struct Auction {
    std::int64_t price = 0; // 0 without a bid
    // Empty without a bid, and then no role is found for it.
    PlayerId bidder{};
    std::string name{};
    ZK_FIELDS(price, bidder, name)
};

// Read it through ownOf when prizes of the day or of a season matter, because only that clears
// what has run out.
struct OwnSieges {
    std::int64_t day = 0;
    std::map<int, bool> local{}, cross{}; // cities whose prize of the day he has
    // 0 until ownOf has run once, which keeps a newcomer from being paid for a season before his
    // time.
    int season = 0;
    std::map<int, bool> grades{}; // whose prize he has in it
    std::map<int, int> won{};     // auctions, by what was sold
    std::map<int, int> lent{};    // looks that he has won since, and for how many seconds, 0 for good
    int looksAt = 0;              // the number of the siege whose auction he has seen
    ZK_FIELDS(day, local, cross, season, grades, won, lent, looksAt)
};

std::int64_t now() { return std::int64_t(the<Clock>().now()); }
// The upper 32 bits of a person's id are the server: 30064771073 is 7 * 2^32 + 1 and gives 7.
int ownServer() { return int(std::stoll(practicePersonId(1)) >> 32); }
// Sieges are numbered from 1, four to a season: number 6 is round 2 of season 2.
int seasonOf(const PracticeSiege& siege) { return (siege.number - 1) / RoundsOfSeason + 1; }
int roundOf(const PracticeSiege& siege) { return (siege.number - 1) % RoundsOfSeason + 1; }
// True from signing up to the end of the battle, but not in the auction after it.
bool isOn(const PracticeSiege& siege) { return siege.state != SiegeState::None && siege.state != SiegeState::Auction; }

const CrossSiegeConfig& crossCfg() { return requireRecord<CrossSiegeConfig>(); }
// The lots take turns by round. With three of them, round 4 has the first again. An empty table
// gives a lot without items, which prizeOf turns into 0.
const CrossSiegeConfig::Lot& lotOf(const PracticeSiege& siege) {
    static const CrossSiegeConfig::Lot none;
    const auto& lots = crossCfg().aucItems;
    return lots.empty() ? none : lots[std::size_t(roundOf(siege) - 1) % lots.size()];
}
int prizeOf(const PracticeSiege& siege) { return lotOf(siege).items.empty() ? 0 : int(lotOf(siege).items[0].itemId); }
// Counts the rows whose score is reached: with 0, 100 and 300, a score of 150 is grade 2. Callers
// use grade - 1 as an index into the same rows, so these must rise by score.
int gradeOf(int score) {
    int grade = 0;
    for (const CrossSiegeGradeConfig* row : rowsOf<CrossSiegeGradeConfig>()) grade += row->score <= score;
    return grade;
}

// Guilds of equal power keep their order, so zones do not change from one call to the next without
// a reason.
std::vector<PracticeGuild*> strongestFirst(PracticeServer& server) {
    std::vector<PracticeGuild*> guilds;
    for (auto& [id, guild] : practiceGuilds(server)) guilds.push_back(&guild);
    std::ranges::stable_sort(guilds, std::greater(), [](PracticeGuild* guild) { return guild->record().gangPower; });
    return guilds;
}
// Empty if the guild has no leader.
PlayerId leaderOf(PracticeGuild& guild) {
    for (const auto& [id, member] : guild.record().memberList)
        if (member.post == GangPost::Leader) return id;
    return "";
}
// For the local siege only, where held has guild ids. It is null when nobody holds the city or the
// guild is no longer there.
PracticeGuild* holderOf(PracticeServer& server, int city) {
    auto& guilds = practiceGuilds(server);
    auto held = guilds.find(practiceSiege(server, false).held[city]);
    return held == guilds.end() ? nullptr : &held->second;
}

// A player's guild holds the royal city from the start: its leader has a streak to reward.
void holdFirst(PracticeServer& server, Sieges& sieges) {
    std::vector<PracticeGuild*> guilds = strongestFirst(server);
    // Guilds not led by one of the game's people come first, and both groups stay sorted by
    // strength. This works on the sieges handed in, because practiceSiege would call back here
    // while nothing is held.
    std::ranges::stable_partition(guilds, [](PracticeGuild* guild) { return !practicePersonNumber(leaderOf(*guild)); });
    // From the royal city down, beginning with the first guild and going round if there are too
    // few: with two guilds, cities 4 and 2 go to the first, 3 and 1 to the second.
    for (int city = King; city > 0 && !guilds.empty(); --city)
        sieges.local.held[city] = guilds[std::size_t(King - city) % guilds.size()]->id;
    // The own server starts with cities 1 and 4, server 23 with city 2 and server 7 with city 3.
    for (int city = 1; city <= Cities; ++city)
        sieges.cross.held[city] = std::to_string(city % 3 == 1 ? ownServer() : OtherServers[city % 3]);
}

OwnSieges& ownOf(PracticePlayer& player) {
    OwnSieges& own = player.data<OwnSieges>();
    // A new day opens the prizes of the cities again, for both sieges.
    if (practiceNewDay(own.day)) own.local.clear(), own.cross.clear();
    const PracticeSiege& siege = practiceSiege(player.server, true);
    int season = seasonOf(siege), before = std::exchange(own.season, season);
    if (before == season) return own;
    // Emptied for the new season, but kept here to see what was not claimed.
    std::map<int, bool> had = std::exchange(own.grades, {});
    std::vector<Reward> left; // of a season that he has played to its end
    auto grades = rowsOf<CrossSiegeGradeConfig>();
    // lastScore tells of the season just before this one, so a player who was away for longer gets
    // nothing by mail. If it reached grade 4 and he has claimed grade 2, he is sent 3 and 4.
    for (int grade = 2; before == season - 1 && before > 0 && grade <= gradeOf(siege.lastScore); ++grade)
        if (!had[grade]) practiceAddRewards(left, grades[std::size_t(grade) - 1]->awards);
    if (!left.empty())
        practiceMail(player.server, player.role.playerId,
                     {.title = "跨服攻城战赛季奖励",
                      .content = "上个赛季已经结束，您尚未领取的段位奖励已随信附上。",
                      .things = left});
    return own;
}

// ---- the auction

Auction& auctionOf(PracticeServer& server) { return server.common.data<Auction>(); }

// The price counts as his own offer only while he is the highest bidder; once outdone he is shown
// 0.
void tellAuction(PracticePlayer& player) {
    const Auction& auction = auctionOf(player.server);
    const PracticeSiege& siege = practiceSiege(player.server, true);
    player.send(GCGetAuctionDataRsp{.curAucPrice = auction.price,
                                    .mostName = auction.name,
                                    .lastOffer = auction.bidder == player.role.playerId ? auction.price : 0,
                                    .itemAucCount = ownOf(player).won[prizeOf(siege)]});
}
// Whoever has opened the auction of this siege is kept up to date. The number is compared, so that
// a look at an earlier auction does not count. The bidder himself is left out because his request
// is answered separately.
void tellBidders(PracticeServer& server, const PlayerId& but = {}) {
    int number = practiceSiege(server, true).number;
    practiceEach(
        server,
        [&](PracticePlayer& one) { return one.role.playerId != but && one.data<OwnSieges>().looksAt == number; },
        tellAuction);
}

// What has been outdone comes back.
void bid(PracticeServer& server, const RoleRecord& bidder, std::int64_t price) {
    Auction& auction = auctionOf(server);
    // The gold must have been taken before this call, which only changes who stands highest.
    Auction before = std::exchange(auction, {price, bidder.playerId, bidder.roleName});
    // Someone who raises his own bid has paid just the difference, so a refund would give him gold
    // for nothing.
    if (before.bidder != bidder.playerId && server.roleOf(before.bidder))
        practiceMail(
            server, before.bidder,
            {.title = "竞拍出价退还",
             .content = format("您在巅峰奖励竞拍中的出价已被%s超过，%d元宝已全额退还。", bidder.roleName, before.price),
             .things = {{Gold, before.price, 0}}});
    tellBidders(server, bidder.playerId);
}

// What was sold can be worn for a week, and for good once he has won it so often.
void endAuction(PracticeServer& server, const PracticeSiege& siege) {
    constexpr int Week = 7 * 86400;
    // Emptied at once, so that the next auction begins without a price or a bidder.
    Auction auction = std::exchange(auctionOf(server), {});
    PracticeRole* winner = server.roleOf(auction.bidder);
    // Without a bid, or when one of the game's people has won, there is nobody to hand the prize
    // to.
    if (!winner) return;
    // Noted here and not when bidding, since bids that are outdone come back and are not spent.
    practiceDid(*winner, Deed::Spent, auction.price);
    OwnSieges& own = winner->data<OwnSieges>();
    int prize = prizeOf(siege);
    bool isForGood = ++own.won[prize] >= lotOf(siege).needed;
    // Kept until the winner's own tick hands it over, as he may be away now. Two wins before that
    // add up to 14 days.
    own.lent[prize] = isForGood ? 0 : own.lent[prize] + Week;
    practiceMail(server, auction.bidder,
                 {.title = "巅峰奖励竞拍成功",
                  .content = format("恭喜您以%d元宝拍得%s，%s，请在时装中穿戴。", auction.price,
                                    rowOrNone<ItemConfig>(prize).name, isForGood ? "已永久拥有" : "可穿戴7天")});
}

// ---- phases

std::vector<Reward> first(const std::vector<std::vector<Reward>>& lists, std::size_t place = 0) {
    // A missing row gives an empty list, so callers need not look first.
    return place < lists.size() ? lists[place] : std::vector<Reward>();
}
std::vector<Reward> streakAwards(int streak) {
    std::vector<Reward> awards;
    // Later rows replace earlier ones, so the last that fits the world level counts. Lists are
    // chosen by the streak, within their number: a streak of 1 takes the second list, and with
    // five lists a streak of 9 takes the fifth.
    for (const SiegeStreakConfig* step : rowsOf<SiegeStreakConfig>())
        if (const auto& all = step->serialWinAwards; step->worldLevel <= PracticeWorldLevel && !all.empty())
            awards = all[std::min(std::size_t(std::max(LeastStreak, streak)), all.size()) - 1];
    return awards;
}

// What the lord of the royal city has a right to: titles, each once.
std::vector<Reward> lordsRights(PracticeServer& server, const PlayerId& playerId) {
    std::vector<Reward> rights = requireRecord<LocalSiegeConfig>().kingPowerShow;
    // The effect of the item is the title that it gives, so what he already bears is struck out.
    // For a lord without a role here the list stays whole.
    if (PracticeRole* lord = server.roleOf(playerId))
        std::erase_if(rights, [&titles = lord->data<GCTitleDataRsp>().titleMap](const Reward& right) {
            return titles.contains(rowOrNone<ItemConfig>(right.itemId).effect);
        });
    return rights;
}

// What a player gets for the battle: by the best city that his side holds now, and for each that it has taken.
std::vector<Reward> battleAwards(PracticeServer& server, PracticeSiege& siege, const PlayerId& playerId, bool isCross) {
    GangId guild;
    bool leads = false;
    for (auto& [id, each] : practiceGuilds(server))
        if (const GangMember* member = each.member(playerId)) guild = id, leads = member->post == GangPost::Leader;
    // Holders are stored as text: the server's number in the cross siege, the guild's id in the
    // local one. All comparisons with held rely on that.
    std::string side = isCross ? std::to_string(ownServer()) : guild;
    bool isKing = siege.held[King] == side, holds = false;
    // A player without a guild has an empty side, which must not match a city that nobody holds.
    for (int city = 1; city < King; ++city) holds = holds || (!side.empty() && siege.held[city] == side);
    const CrossSiegeConfig& cross = crossCfg();
    const auto& local = requireRecord<LocalSiegeConfig>();
    std::vector<Reward> joining = isCross ? cross.joinAwards : first(local.noCityAwardsShow), awards;
    if (isCross) {
        // Between servers the prize for a city is added to the one for joining. In the local siege
        // it takes its place. The leader's list comes first in the tables and the members' second.
        awards = joining;
        if (isKing || holds)
            practiceAddRewards(awards, first(isKing ? cross.wangAwardsShow : cross.weiAwardsShow, !leads));
    } else if (isKing && !side.empty()) {
        awards = first(leads ? local.sKingAwardsShow : local.sMemberAwardsShow);
        if (leads) practiceAddRewards(awards, lordsRights(server, playerId));
    } else {
        awards = !holds ? joining : first(leads ? local.wKingAwardsShow : local.wMemberAwardsShow);
    }
    // Compared with the holders at the start of the battle: a side that now has cities 2 and 3,
    // both held by others before, gets the joining prize twice more.
    for (const auto& [city, holder] : siege.heldBefore)
        if (!side.empty() && holder != side && siege.held[city] == side) practiceAddRewards(awards, joining);
    return awards;
}

void payFighters(PracticeServer& server, PracticeSiege& siege, bool isCross, int brokenStreak) {
    // Without a king there is neither the line about the winner nor a prize for a broken streak,
    // so both are left out between servers.
    PracticeGuild* king = isCross ? nullptr : holderOf(server, King);
    std::string winner = king ? "王城由仙盟【" + king->record().name + "】占领，" : "";
    for (const auto& [playerId, has] : siege.fought) {
        std::vector<Reward> awards = battleAwards(server, siege, playerId, isCross);
        // Those who have ended a streak are paid by its length, if they fought and belong to the
        // new holder.
        if (brokenStreak && king && king->member(playerId)) practiceAddRewards(awards, streakAwards(brokenStreak));
        practiceMail(server, playerId,
                     {.title = isCross ? "跨服攻城战奖励" : "攻城战奖励",
                      .content = "本次攻城战已经结束，" + winner + "您的参战奖励已随信附上。",
                      .things = awards});
    }
}

// Cities that no player has fought for go to whoever the people of the game fight for.
void settle(PracticeServer& server, PracticeSiege& siege, bool isCross) {
    // Remembered before the cities are dealt out, to tell below whether the royal city has changed
    // hands.
    std::string king = siege.held[King];
    std::vector<PracticeGuild*> guilds = strongestFirst(server);
    for (int city = 1; city <= Cities; ++city) {
        // What the player's side has taken stays as it is. The royal city is drawn anew only one
        // time in three, so streaks can grow.
        if (siege.taken[city] || (city == King && randomInt(1, 3) != 1)) continue;
        // Between servers 0 to 2 are the others and 3 is the own one. The present holder can be
        // drawn again, and without guilds the local cities stay as they are.
        int any = randomInt(0, isCross ? 3 : std::max(0, int(guilds.size()) - 1));
        if (isCross) siege.held[city] = std::to_string(any == 3 ? ownServer() : OtherServers[any]);
        else if (!guilds.empty()) siege.held[city] = guilds[std::size_t(any)]->id;
    }
    // Keeping the royal city adds one, a new holder starts at 1, and the old length is kept for
    // the next steps. A streak of 3 that ends now is handed on as 3.
    int streak = std::exchange(siege.streak, siege.held[King] == king ? siege.streak + 1 : 1);
    // Lets the leader give away the streak prize once more after this battle.
    siege.gainer.clear();
    // Comes after the cities are settled, because prizes go by who holds them now.
    payFighters(server, siege, isCross, siege.streak == 1 ? streak : 0);
    if (!isCross) return;
    std::string own = std::to_string(ownServer());
    int outer = 0;
    // Each comparison counts as 0 or 1.
    for (int city = 1; city < King; ++city) outer += siege.held[city] == own;
    bool isKing = siege.held[King] == own;
    // outer counts the battles with at least one outer city, not the cities.
    ++siege.battles, siege.outer += outer > 0, siege.royal += isKing;
    siege.inRow = isKing ? siege.inRow + 1 : 0;
    // Two outer cities and the royal one bring 10 + 30 + 40 = 80.
    siege.score += 10 + 15 * outer + (isKing ? 40 : 0);
}

void beginNext(PracticeSiege& siege) {
    int season = seasonOf(siege);
    ++siege.number;
    // held is not cleared: cities stay with their holders from one siege to the next.
    siege.signedUp.clear(), siege.inspired.clear(), siege.taken.clear(), siege.fought.clear();
    if (seasonOf(siege) == season) return;
    // Half of the score is carried over: 150 becomes lastScore and the new season starts at 75.
    // ownOf needs lastScore to mail prizes that were not claimed.
    siege.lastScore = std::exchange(siege.score, siege.score / 2);
    siege.battles = siege.outer = siege.royal = siege.inRow = 0;
}

// The first three steps belong to the phase that ends, so they must run before the state changes.
// One call goes just one phase on.
void pass(PracticeServer& server, PracticeSiege& siege, bool isCross) {
    if (siege.state == SiegeState::None) beginNext(siege);
    if (siege.state == SiegeState::Battle) settle(server, siege, isCross);
    if (siege.state == SiegeState::Auction) endAuction(server, siege);
    SiegeState last = isCross ? SiegeState::Auction : SiegeState::Battle;
    siege.state = siege.state == last ? SiegeState::None : SiegeState(int(siege.state) + 1);
    // Taken when the battle begins, so that battleAwards can tell which cities were won in it.
    if (siege.state == SiegeState::Battle) siege.heldBefore = siege.held;
    practiceTellAll(server, GCAskCrossSiegeStatueRsp{isCross, siege.state});
}

// The guilds' battle is one of the day's activities, with a notice and an icon.
void tellBattle(PracticeServer& server, int seconds) {
    practiceEach(
        server, [](PracticePlayer& one) { return one.data<SiegeNews>().isOn; },
        [&](PracticePlayer& one) {
            // Called with 0 seconds when the battle is over.
            one.send(GCCopyActivityStateNotify{{{LocalBattle, seconds}}});
        });
}

// People bid until they find it too dear.
void bidForPeople(PracticeServer& server, const PracticeSiege& siege) {
    constexpr int Every = 30, Raises = 4;
    const CrossSiegeConfig::Lot& lot = lotOf(siege);
    // The least that a player would have to offer as well. With a base of 100 and steps of 10 they
    // bid 110 to 140 and stop, because 150 is more than four steps above the base.
    std::int64_t next = std::max(auctionOf(server).price, lot.basePrice) + lot.addonPrice;
    if (siege.state != SiegeState::Auction || (siege.until - now()) % Every ||
        next > lot.basePrice + Raises * lot.addonPrice)
        return;
    // Who bids follows from the time left and the number of the siege, so the bidders change. The
    // one who already leads does not bid against himself.
    RoleRecord person = practicePerson(int(((siege.until - now()) / Every + siege.number) % PracticePeople) + 1);
    if (person.playerId != auctionOf(server).bidder) bid(server, person, next);
}

// ---- who takes part

int sceneIn(const PracticeSiege& siege, int number, bool isCross) {
    // The game's people are spread over the cities by their number, so person 5 is in city 2.
    // Outside of the battle they are shown in the scene RoastID.
    const SiegeCityConfig* city = require<SiegeCityConfig>().find(number % Cities + 1);
    if (siege.state != SiegeState::Battle || !city) return CopyDef::RoastID;
    return isCross ? city->crossCopyId : city->copyId;
}

// power serves for sorting and is not sent.
struct Fighter {
    SiegeJoinRow row;
    std::int64_t power = 0;
};
void addFighter(std::vector<Fighter>& all, PracticeServer& server, const PlayerId& id, int zone, bool isCross) {
    RoleRecord role = practiceRole(server, id);
    Fighter one{{.name = role.roleName, .zone = zone}, role.power};
    // A number other than 0 means one of the game's people, whose presence is made up. A player is
    // shown where he really is, and one who is away keeps the empty values of the row.
    if (int number = practicePersonNumber(id)) {
        one.row.online = practiceIsPersonHere(number);
        if (one.row.online) one.row.curSceneId = sceneIn(practiceSiege(server, isCross), number, isCross);
    } else if (PracticePlayer* here = server.player(id)) {
        one.row.online = 1;
        one.row.curSceneId = here->data<PracticeScene>().sceneId;
    }
    all.push_back(std::move(one));
}

// The guilds of a server are parted into war zones by their strength, and so are the players who fight for a server.
std::vector<SiegeJoinRow> fightersOf(PracticeServer& server, bool isCross) {
    constexpr std::size_t Most = 100;
    std::vector<Fighter> all;
    const PracticeSiege& siege = practiceSiege(server, isCross);
    // While signing up is still open there is no list yet.
    if (isCross && siege.state == SiegeState::SignUp) return {};
    // Counts the guilds by strength, four to a zone: the fifth opens zone 2, and from the
    // seventeenth on they are left out.
    int number = 0;
    if (isCross)
        for (int person = 1; person <= 60; ++person) addFighter(all, server, practicePersonId(person * 3 + 1), 0, true);
    else
        for (PracticeGuild* guild : strongestFirst(server))
            if (int zone = number++ / GuildsOfZone + 1; zone <= Zones)
                for (const auto& [id, member] : guild->record().memberList) addFighter(all, server, id, zone, false);
    // Players join the list before sorting, so they find their place among the others by strength.
    if (isCross)
        for (const auto& [id, is] : siege.signedUp) addFighter(all, server, id, 0, true);
    std::ranges::stable_sort(all, std::greater(), &Fighter::power);
    std::vector<SiegeJoinRow> rows;
    for (const Fighter& one : all) {
        rows.push_back(one.row);
        // Zones go by rank here: of 80 fighters the first 20 are in zone 1, and the 21st, with 20
        // * 4 / 80 = 1, is in zone 2.
        if (isCross) rows.back().zone = int((rows.size() - 1) * Zones / all.size()) + 1;
        if (rows.size() == Most) break;
    }
    return rows;
}

// ---- what the screens show

int inspireCount(const PracticeSiege& siege) { return isOn(siege) ? 36 + int(siege.inspired.size()) : 0; }

void tellLocal(PracticePlayer& player) {
    PracticeServer& server = player.server;
    PracticeSiege& siege = practiceSiege(server, false);
    GCGetNewSiegeDataRsp answer{.battleId = siege.number,
                                .state = siege.state,
                                .isParticipant = practiceGuild(player) != nullptr,
                                .isInspire = siege.inspired.contains(player.role.playerId),
                                .inspireCount = inspireCount(siege),
                                .cityList = practiceSiegeCities(player, false),
                                .winStreakCount = siege.streak,
                                .gainerName = siege.gainer};
    int number = 0;
    for (PracticeGuild* guild : strongestFirst(server))
        if (int zone = number++ / GuildsOfZone + 1; zone <= Zones)
            answer.newSiegeAttendMap[zone].gangNameList.push_back(guild->record().name);
    // When the royal city has no guild, the fields about the winner stay empty.
    if (PracticeGuild* king = holderOf(server, King)) {
        answer.winGangId = king->id;
        answer.winGangName = king->record().name;
        answer.winPlayerId = leaderOf(*king);
        RoleRecord lord = practiceRole(server, answer.winPlayerId);
        auto figure = [&](const std::string& name, int career) {
            answer.winPlayers.push_back({answer.winGangName, name, career == 1 ? "10110007" : "10120005"});
        };
        figure(lord.roleName, lord.career);
        PracticeRole* own = server.roleOf(answer.winPlayerId);
        // A leader with a role here is shown with his real spouse, if he has one. For one of the
        // game's people the next person stands in.
        PlayerId spouse = own ? practiceSpouse(*own) : practicePersonId(practicePersonNumber(lord.playerId) + 1);
        // The second figure gets the other career's looks, whatever the spouse's own career is.
        if (!spouse.empty()) figure(practiceRole(server, spouse).roleName, lord.career == 1 ? 2 : 1);
    }
    player.send(answer);
}

void tellCross(PracticePlayer& player) {
    PracticeServer& server = player.server;
    const PracticeSiege& siege = practiceSiege(server, true);
    const OwnSieges& own = ownOf(player);
    bool isIn = siege.signedUp.contains(player.role.playerId);
    // Having signed up counts as taking part only once signing up is over, and an end time is
    // given for the auction alone.
    GCGetCrossSiegeDataRsp answer{.season = seasonOf(siege),
                                  .round = roundOf(siege),
                                  .state = siege.state,
                                  .isApply = isIn,
                                  .isParticipant = isIn && siege.state != SiegeState::SignUp,
                                  .isInspire = siege.inspired.contains(player.role.playerId),
                                  .inspireCount = inspireCount(siege),
                                  .joinList = fightersOf(server, true),
                                  .cityList = practiceSiegeCities(player, true),
                                  .endTime = siege.state == SiegeState::Auction ? siege.until : 0,
                                  .score = siege.score,
                                  .groupIndex = gradeOf(siege.score),
                                  .joinCount = siege.battles,
                                  .normalCount = siege.outer,
                                  .kingCount = siege.royal,
                                  .kingContinueCount = siege.inRow};
    // Grades that are reached are listed with whether their prize was taken; higher ones are left
    // out, and grade 1 has none.
    for (int grade = 2; grade <= answer.groupIndex; ++grade) answer.segRewardState[grade] = own.grades.contains(grade);
    // Worked out from the number of the holding server, so the same pair is shown as long as that
    // server keeps the royal city.
    int lord = std::stoi(siege.held.at(King)) * 5 % PracticePeople + 1;
    for (int number : {lord, lord + 1}) {
        RoleRecord role = practicePerson(number);
        role.looks = {.avatarId = role.career == 1 ? 0x10110007u : 0x10120005u, .weaponId = 0x50400002};
        answer.winPlayers.push_back({"天下第一", role.roleName, role.career, role.looks});
    }
    player.send(answer);
}

void inspire(PracticePlayer& player, bool isCross, const std::vector<Reward>& rewards) {
    PracticeSiege& siege = practiceSiege(player.server, isCross);
    if (player.role.level < ENUM::SERVER_BATTLE_DEFINE::INSPIRE_LEVEL) return player.error(LevelTooLow);
    if (!isOn(siege)) return player.error(NotNow);
    // The entry is made and tested in one step, so the reward is given once per siege. beginNext
    // clears it.
    if (!siege.inspired.emplace(player.role.playerId, true).second) return player.error(AlreadyDone);
    if (isCross) player.send(GCInspireRsp{});
    else player.send(GCNewSiegeSupportRsp{});
    practiceGive(player, rewards, Reason);
}

// The prize of the day for a city; true when he gets it.
bool giveOfCity(PracticePlayer& player, int city, bool isCross) {
    const SiegeCityConfig* cfg = require<SiegeCityConfig>().find(city);
    PracticeSiege& siege = practiceSiege(player.server, isCross);
    PracticeGuild* guild = practiceGuild(player);
    std::string side = isCross ? std::to_string(ownServer()) : guild ? guild->id : "";
    // Looked up without adding, so that a wrong city number leaves no trace in held.
    auto held = siege.held.find(city);
    auto& had = isCross ? ownOf(player).cross : ownOf(player).local;
    if (!cfg || held == siege.held.end() || side.empty() || held->second != side) return player.error(NoPart), false;
    // The holder may still change during the battle.
    if (siege.state == SiegeState::Battle) return player.error(NotNow), false;
    // Must stay behind the other checks, or a refused request would use up the prize of the day.
    if (!had.emplace(city, true).second) return player.error(AlreadyDone), false;
    practiceGive(player, cfg->rewardItems, Reason);
    return true;
}

} // namespace

// The way to both sieges for this file and others. Filling in the holders on first use means that
// no caller ever has to start them.
PracticeSiege& practiceSiege(PracticeServer& server, bool isCross) {
    auto& sieges = server.common.data<Sieges>();
    if (sieges.local.held.empty()) holdFirst(server, sieges);
    return isCross ? sieges.cross : sieges.local;
}

bool practiceIsCrossCity(int copyId) {
    return std::ranges::any_of(require<SiegeCityConfig>(),
                               [copyId](const auto& row) { return row.second.crossCopyId == copyId; });
}

// Seconds left of the battle in a siege city, and 0 for other places or outside of the battle.
int practiceSiegeTime(PracticeServer& server, int copyId) {
    bool isCross = practiceIsCrossCity(copyId);
    if (!isCross && std::ranges::none_of(require<SiegeCityConfig>(),
                                         [copyId](const auto& row) { return row.second.copyId == copyId; }))
        return 0;
    const PracticeSiege& siege = practiceSiege(server, isCross);
    return siege.state == SiegeState::Battle ? int(std::max<std::int64_t>(0, siege.until - now())) : 0;
}

void practiceFoughtCity(PracticePlayer& player, bool isCross) {
    PracticeSiege& siege = practiceSiege(player.server, isCross);
    const PlayerId& id = player.role.playerId;
    // Stored by player, so fighting several times still brings one payment. Between servers only
    // those who signed up count.
    if (siege.state == SiegeState::Battle && (!isCross || siege.signedUp.contains(id))) siege.fought[id] = true;
}

bool practiceHoldCity(PracticePlayer& player, int city, bool isCross, bool isOwn) {
    PracticeSiege& siege = practiceSiege(player.server, isCross);
    PracticeGuild* guild = practiceGuild(player);
    bool hasPart = isCross ? siege.signedUp.contains(player.role.playerId) : guild != nullptr;
    if (siege.state != SiegeState::Battle || !hasPart) return false;
    // False when the city was lost to another side; settle then draws a holder for it, as for a
    // city nobody has fought for.
    siege.taken[city] = isOwn;
    // A guild is there for certain in the local siege, since hasPart has asked for it.
    if (isOwn) siege.held[city] = isCross ? std::to_string(ownServer()) : guild->id;
    return true;
}

std::vector<SiegeCity> practiceSiegeCities(PracticePlayer& player, bool isCross) {
    PracticeSiege& siege = practiceSiege(player.server, isCross);
    const OwnSieges& own = ownOf(player);
    std::vector<SiegeCity> cities(Cities);
    for (int number = 1; number <= Cities; ++number) {
        SiegeCity& city = cities[std::size_t(number) - 1];
        city.rewardState = (isCross ? own.cross : own.local).contains(number);
        if (isCross) {
            // Holders of the cross siege must be numbers written as text, or this throws.
            city.serverId = std::stoi(siege.held[number]);
        } else if (PracticeGuild* guild = holderOf(player.server, number)) {
            city.serverId = ownServer();
            city.gangId = guild->id;
            city.gangName = guild->record().name;
        }
    }
    return cities;
}

// ---- between guilds

ZK_ANSWER(CGGetNewSiegeDataReq) { tellLocal(player); }
ZK_ANSWER(CGAskNsJoinListReq) { player.send(GCAskNsJoinListRsp{fightersOf(player.server, false)}); }
ZK_ANSWER(CGNewSiegeSupportReq) { inspire(player, false, requireRecord<LocalSiegeConfig>().supportAwards); }
ZK_ANSWER(CGGetNsDailyRewardsReq) {
    // Refuses a request made from a screen that still shows an earlier siege.
    if (request.battleId != practiceSiege(player.server, false).number) return player.error(NotNow);
    if (giveOfCity(player, request.cityId, false)) player.send(GCGetNsDailyRewardsRsp{request.cityId});
}

ZK_ANSWER(CGNewSiegeGetSerialAwardsReq) {
    PracticeSiege& siege = practiceSiege(player.server, false);
    PracticeGuild* king = holderOf(player.server, King);
    GangMember* member = king ? king->member(request.toPlayerId) : nullptr;
    // Only the leader of the guild that holds the royal city may give, and only to a member of it.
    // A member found means that king is not null.
    if (!member || leaderOf(*king) != player.role.playerId) return player.error(NoPart);
    if (siege.streak < LeastStreak || !siege.gainer.empty()) return player.error(NoStreakPrize);
    // The name doubles as the mark that the prize is gone, until the next battle is settled.
    siege.gainer = member->memberName;
    practiceMail(player.server, request.toPlayerId,
                 {.title = "攻城战连胜奖励",
                  .content = "盟主将本次王城连胜的奖励分配给了您，奖励已随信附上。",
                  .things = streakAwards(siege.streak)});
    practiceTellGuild(player.server, *king, GCNewSiegeGetSerialAwardsRsp{siege.gainer});
}

// ---- between servers

ZK_ANSWER(CGGetCrossSiegeDataReq) { tellCross(player); }
ZK_ANSWER(CGGetJoinListReq) { player.send(GCGetJoinListRsp{fightersOf(player.server, true)}); }
ZK_ANSWER(CGInspireReq) { inspire(player, true, crossCfg().encoAwards); }
ZK_ANSWER(CGGetCSDailyAwardReq) {
    if (giveOfCity(player, request.cityId, true)) player.send(GCGetCSDailyAwardRsp{request.cityId});
}

ZK_ANSWER(CGCrossSiegeApplyReq) {
    PracticeSiege& siege = practiceSiege(player.server, true);
    if (siege.state != SiegeState::SignUp) {
        player.error(SignUpOver);
    } else if (request.type == 1) {
        // Type 1 signs up and every other value withdraws. The answer tells how it stands even
        // after a refusal.
        siege.signedUp[player.role.playerId] = true;
    } else {
        siege.signedUp.erase(player.role.playerId);
    }
    player.send(GCCrossSiegeApplyRsp{siege.signedUp.contains(player.role.playerId)});
}

ZK_ANSWER(CGGetCsGradAwardsReq) {
    auto grades = rowsOf<CrossSiegeGradeConfig>();
    if (request.grade < 2 || request.grade > gradeOf(practiceSiege(player.server, true).score))
        return player.error(NotReached);
    // The grade was checked against the present score first, so the index below lies within the
    // rows. ownOf may begin a new season here, which clears older claims before this one is
    // entered.
    if (!ownOf(player).grades.emplace(request.grade, true).second) return player.error(AlreadyDone);
    practiceGive(player, grades[std::size_t(request.grade) - 1]->awards, Reason);
    player.send(GCGetCsGradAwardsRsp{request.grade});
}

ZK_ANSWER(CGGetAuctionDataReq) {
    // From now on he is told of new bids in this auction.
    ownOf(player).looksAt = practiceSiege(player.server, true).number;
    tellAuction(player);
}

// Whoever comes too late, or bids too little, sees how it stands and pays nothing.
ZK_ANSWER(CGAuctionReq) {
    const PracticeSiege& siege = practiceSiege(player.server, true);
    const CrossSiegeConfig::Lot& lot = lotOf(siege);
    const Auction& auction = auctionOf(player.server);
    // What he has already paid. With 500 standing, an offer of 600 costs him another 100.
    std::int64_t standing = auction.bidder == player.role.playerId ? auction.price : 0;
    int refusal = 0;
    if (siege.state != SiegeState::Auction) refusal = AuctionOver;
    else if (siege.held.at(King) != std::to_string(ownServer()) || !siege.signedUp.contains(player.role.playerId))
        refusal = NoPart;
    else if (request.offer < std::max(auction.price, lot.basePrice) + lot.addonPrice) refusal = BidTooLow;
    else if (player.prop(RoleProp::gold) < request.offer - standing) refusal = TooLittleGold;
    if (refusal) {
        player.error(refusal);
    } else {
        // Paid before bid records the new price.
        player.addProp(RoleProp::gold, standing - request.offer, Reason);
        bid(player.server, player.role, request.offer);
    }
    tellAuction(player);
}

// The first one in the game lets time pass for all.
ZK_ON_SECOND {
    for (auto [look, seconds] : std::exchange(player.data<OwnSieges>().lent, {}))
        practiceLendFashion(player, ItemId(look), seconds);
    PracticeServer& server = player.server;
    if (server.player() != &player) return;
    for (bool isCross : {false, true}) {
        PracticeSiege& siege = practiceSiege(server, isCross);
        // Despite its name these are seconds, and for the cross siege it stays 0.
        int hour = isCross ? 0 : practiceActTime(LocalBattle); // at which it is announced
        // The announced battle should be running but is not, so the phases before it are hurried
        // through.
        bool isLate = hour > 0 && siege.state != SiegeState::Battle;
        if (hour > 0 && !isLate) siege.until = std::max(siege.until, now() + hour);
        // Nothing is due yet, unless the battle is late.
        if (now() < siege.until && !isLate) continue;
        bool wasBattle = siege.state == SiegeState::Battle;
        // With until still 0 the siege has not started its clock, so the present phase just gets
        // its time.
        if (siege.until) pass(server, siege, isCross);
        // Goes phase by phase instead of setting the state, so that a new siege is begun and the
        // holders are noted on the way.
        for (; isLate && siege.state != SiegeState::Battle;) pass(server, siege, isCross);
        siege.until = now() + (isCross ? CrossTimes : LocalTimes)[int(siege.state)];
        bool isBattle = siege.state == SiegeState::Battle;
        // The battle may outlast its usual time so as not to end before the announced activity
        // does.
        if (isBattle) siege.until = std::max(siege.until, now() + hour);
        // Sent when the battle begins or ends, not on each tick.
        if (!isCross && isBattle != wasBattle) tellBattle(server, isBattle ? int(siege.until - now()) : 0);
    }
    bidForPeople(server, practiceSiege(server, true));
}

// In its first week a server's own siege is open on the third day and the sixth: whoever plays here finds one of them,
// but for the day on which the week's rankings end. That comes once he has had the time for what the week asks.
ZK_NEW_ROLE { player.data<SiegeNews>().isOn = true; }
ZK_BEGINNER { player.data<SiegeNews>().isOn = true; }
ZK_ON_ENTER {
    constexpr int MostDaysAsked = 5;
    if (player.data<SiegeNews>().isOn) tellCross(player); // unasked, so that he is invited
    std::int64_t opened = player.prop(RoleProp::serverOpenTime);
    int days = opened > 0 ? practiceDaysSince(opened) + 1 : 0;
    bool isOver = days == 7 && Date().getDayOfWeek() == 0 && practiceEver(player, Deed::LoggedIn) >= MostDaysAsked;
    if (!player.data<SiegeNews>().isOn || days < 1 || days > 7 || isOver) return;
    player.setProp(RoleProp::serverOpenTime, practiceMidnight(opened, days - (days <= 3 ? 3 : 6)));
}

// He has cheered, signed up, and had his prizes of the day.
ZK_HAS_PLAYED {
    for (bool isCross : {false, true}) {
        // These marks hold for the siege and the day that are current now; the next siege and the
        // next day clear them as usual.
        PracticeSiege& siege = practiceSiege(player.server, isCross);
        siege.inspired[player.role.playerId] = siege.signedUp[player.role.playerId] = true;
        for (int city = 1; city <= Cities; ++city) (isCross ? ownOf(player).cross : ownOf(player).local)[city] = true;
    }
    for (int grade = 2; grade <= gradeOf(practiceSiege(player.server, true).score); ++grade)
        ownOf(player).grades[grade] = true;
}

} // namespace zk
