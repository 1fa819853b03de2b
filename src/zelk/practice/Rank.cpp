/*
 * Ranks computed people and the roles from practiceRoles against each other, and guilds by their
 * power. Both kinds of contestants are gathered into one list, which is then sorted anew for each
 * entry of a table that pairs a ranking with the number it goes by. The request sends the
 * resulting rows, and the daily check mails awards by rows made in the same way. Standings are
 * computed at each use and not stored; a player keeps just the day of his last check.
 */
#include "protocol/Rank.h"

#include "base/Format.h"
#include "core/Tables.h"
#include "practice/Activities.h"
#include "practice/Forge.h"
#include "practice/Forms.h"
#include "practice/Friends.h"
#include "practice/Guild.h"
#include "practice/People.h"
#include "practice/World.h"
#include "protocol/Growth.h"
#include "protocol/RoleProp.h"
#include "tables/Growth.h"
#include "tables/Rank.h"

#include <algorithm>
#include <cmath>

// Rankings: the people of the practice game and whoever plays.
namespace zk {
namespace {

// Places caps the rows sent for a ranking; Around is how many neighbours a player sees on either
// side of himself.
constexpr std::size_t Places = 100, Around = 5;

// The player part goes to the client as it is. The numbers beside it are there to sort by and
// reach the client just as values of ranking rows.
struct Entrant {
    RankPlayer player;
    int level = 0;
    std::int64_t charm = 0, money = 0, affinity = 0, floor = 0, offline = 0, achieved = 0, petWeapon = 0;
};

// What a growth system gives, with its pills, skills and equipment, as its own page tells it.
std::int64_t powerOf(const GrowthData& system) {
    // A type and level without a row give no power of their own, but the equipment below still
    // counts.
    const GrowthConfig* row = require<GrowthConfig>().find(growthKey(system.type, system.level));
    double power = row ? practicePower(row->propOf(system)) : 0;
    // An itemId of zero is an empty slot.
    for (const auto& [slot, piece] : system.equipMap)
        if (piece.itemId) power += practicePower(practicePieceAttributes(piece));
    // The parts are added up as fractions and rounded once, so that small ones are not lost piece
    // by piece.
    return std::llround(power);
}

// Copies level and power into the pair of fields for the system's type. The power of type 5 goes
// to the entrant itself and not to the player part, and a type outside 1 to 9 changes nothing.
void grow(Entrant& entrant, const GrowthData& system) {
    std::int64_t power = powerOf(system);
    int type = system.type, level = system.level;
    RankPlayer& player = entrant.player;
    if (type == 1) player.mountLevel = level, player.mountPower = power;
    if (type == 2) player.featherLevel = level, player.featherPower = power;
    if (type == 3) player.castWeaponLevel = level, player.castWeaponPower = power;
    if (type == 4) player.petLevel = level, player.petPower = power;
    if (type == 5) player.petWeaponLevel = level, entrant.petWeapon = power;
    if (type == 6) player.petMountLevel = level, player.petMountPower = power;
    if (type == 7) player.petFeatherLevel = level, player.petFeatherPower = power;
    if (type == 9) player.childLevel = level, player.childPower = power;
    if (type == 8) player.specialWeaponLevel = level, player.specialWeaponPower = power;
}

// Fills in what the role record can tell. Growth systems, floor, offline and achieved stay zero
// here, and entrants adds them.
Entrant entrantOf(const RoleRecord& role) {
    Entrant entrant{.player = {.playerId = role.playerId,
                               .roleName = role.roleName,
                               .gangName = role.gangName,
                               .career = role.career,
                               .power = role.power,
                               .looks = role.looks},
                    .level = role.level};
    entrant.player.vipLevel = int(practiceProp(role, RoleProp::vipLevel));
    entrant.player.realm = int(practiceProp(role, RoleProp::realm));
    // The name is looked up with find because the record is const; without an entry it stays
    // empty.
    if (auto child = role.baseAttrString.find(RoleProp::childName); child != role.baseAttrString.end())
        entrant.player.childName = child->second;
    // Level 70 gives 70 / 20 = 3; levels below 40 stay at 1, and from 100 on it is 5.
    entrant.player.capeLevel = std::clamp(role.level / 20, 1, 5); // with his own level: it has none to raise
    // Whole division: a power of 1999 gives 49, and one below 40 gives 0, which keeps him out of
    // the cape ranking.
    entrant.player.capePower = role.power / 40;
    for (const GrowthAwake& form : practiceForms(role.level)) entrant.player.awakeLevelSum += practiceFormLevels(form);
    // The first form is the one shown; front needs a list that is not empty, hence the test.
    if (auto forms = practiceForms(role.level); !forms.empty()) entrant.player.awakeLevelId = forms.front().awakeId;
    entrant.charm = practiceProp(role, RoleProp::glamourValue);
    entrant.money = practiceProp(role, RoleProp::tael);
    entrant.affinity = practiceProp(role, RoleProp::xianYuanLevel);
    return entrant;
}

// People come first and players after them. That order matters where value and power are both
// equal, because the sort is stable.
std::vector<Entrant> entrants(PracticeServer& server) {
    std::vector<Entrant> all;
    for (int number = 1; number <= PracticePeople; ++number) {
        // This reference points into the vector and holds just until the next emplace_back, so
        // each round takes a new one.
        Entrant& one = all.emplace_back(entrantOf(practicePerson(number)));
        for (int type = 1; type <= 9; ++type)
            grow(one, {.type = type, .level = practiceGrowthLevel(number, one.level, type)});
        // The numbers from here on are derived from the person's number, so they come out alike at
        // each call while his level stays the same. Number 30 has a charm of 1110 % 900 = 210.
        // They replace what entrantOf read from the record.
        one.charm = number * 37 % 900;
        // Widened before the multiplication. Number 200 gives 1583800 % 900000 = 683800.
        one.money = std::int64_t(number) * 7919 % 900000;
        // Needs a level of at least 5, since level / 5 is the divisor. At level 50, number 13
        // gives 65 % 10 = 5.
        one.affinity = number * 5 % (one.level / 5);
        one.floor = number * 17 % one.level;
        // At level 50, number 13 gives 2500 * (20 + 4) = 60000.
        one.offline = std::int64_t(one.level) * one.level * (20 + number % 9);
        one.achieved = number * 131 % (one.level * 12);
    }
    for (PracticeRole* role : practiceRoles(server)) {
        Entrant& own = all.emplace_back(entrantOf(practiceRole(server, role->role.playerId)));
        // Players bring their stored growth systems, where people get computed levels.
        for (const GrowthData& system : role->data<GCGrowthSystemRsp>().growthDataList) grow(own, system);
        own.floor = practiceRuneFloor(*role);
        own.achieved = practiceAchievementPoints(*role);
        // The same constant for each player, so that among players power alone decides this
        // ranking.
        own.offline = PracticeOfflineExp;
    }
    // A name from the practice guilds replaces the one in the record, for people and players
    // alike; an empty answer leaves the record's name.
    for (Entrant& one : all)
        if (std::string name = practiceGuildName(server, one.player.playerId); !name.empty())
            one.player.gangName = name;
    return all;
}

// The midnight noted at the last check; zero means there has been none yet.
struct PaidRanks {
    std::int64_t day = 0;
    ZK_FIELDS(day)
};

using Value = std::int64_t (*)(const Entrant&);
// The lambdas capture nothing and so become plain function pointers. The order of entries has an
// effect: each sort starts from the order the one before has left, which settles full ties.
constexpr std::pair<RankType, Value> rankings[] = {
    {RankType::powerType, [](const Entrant& one) { return one.player.power; }},
    {RankType::levelType, [](const Entrant& one) { return std::int64_t(one.level); }},
    {RankType::xianyuanType, [](const Entrant& one) { return one.affinity; }},
    {RankType::runeTowerType, [](const Entrant& one) { return one.floor; }},
    {RankType::offlineEfficientType, [](const Entrant& one) { return one.offline; }},
    {RankType::achievementScoreType, [](const Entrant& one) { return one.achieved; }},
    {RankType::popularityType, [](const Entrant& one) { return one.charm; }},
    {RankType::taxType, [](const Entrant& one) { return one.money; }},
    {RankType::mountType, [](const Entrant& one) { return std::int64_t(one.player.mountLevel); }},
    {RankType::petType, [](const Entrant& one) { return std::int64_t(one.player.petLevel); }},
    {RankType::wingType, [](const Entrant& one) { return one.player.featherPower; }},
    {RankType::superWpType, [](const Entrant& one) { return one.player.specialWeaponPower; }},
    {RankType::magicWpType, [](const Entrant& one) { return one.player.castWeaponPower; }},
    {RankType::pet_mountType, [](const Entrant& one) { return std::int64_t(one.player.petMountLevel); }},
    {RankType::pet_wingType, [](const Entrant& one) { return one.player.petFeatherPower; }},
    {RankType::pet_magicWpType, [](const Entrant& one) { return one.petWeapon; }},
    {RankType::kidType, [](const Entrant& one) { return std::int64_t(one.player.childLevel); }},
    {RankType::capeType, [](const Entrant& one) { return one.player.capePower; }},
    {RankType::transbodyType, [](const Entrant& one) { return std::int64_t(one.player.awakeLevelSum); }},
};

// Reorders the caller's list. Equal values go by power: of two at level 60, the one with 900 power
// stands before the one with 700.
std::vector<RankRow> rankingOf(std::vector<Entrant>& all, Value value) {
    std::ranges::stable_sort(all, std::greater(),
                             [value](const Entrant& one) { return std::pair(value(one), one.player.power); });
    std::vector<RankRow> rows;
    // Values of zero or less get no row. The list is already in descending order, so the count of
    // rows so far plus one is the rank, and equal values still get different ranks.
    for (const Entrant& one : all)
        if (value(one) > 0)
            rows.push_back({int(rows.size()) + 1, one.player.playerId, one.player.roleName, value(one)});
    return rows;
}

} // namespace

// The first places of yesterday are paid by mail.
ZK_ON_SECOND {
    constexpr int Paid = 10;
    auto& day = player.data<PaidRanks>().day;
    std::int64_t before = std::exchange(day, practiceMidnight());
    if (!before || before == day) return;
    std::vector<Entrant> all = entrants(player.server);
    for (const auto& [type, value] : rankings) {
        // A ranking without a row or without an award pays nothing, which is decided below.
        const RankTypeConfig* cfg = require<RankTypeConfig>().find(type);
        // The standings are those of this moment. However many days lie since the noted one, this
        // round of mails is sent once, because the new day was stored before.
        auto rows = rankingOf(all, value);
        auto own = std::ranges::find(rows, player.role.playerId, &RankRow::playerId);
        // The test for end must come before the rank is read, as a player without a value has no
        // row.
        if (!cfg || cfg->award.empty() || own == rows.end() || own->rank > Paid) continue;
        practiceMail(player.server, player.role.playerId,
                     {.title = "排行榜每日奖励",
                      .content = format("恭喜您位列%s榜第%d名，奖励已随信附上。", cfg->name, own->rank),
                      .things = cfg->award});
    }
}

ZK_ANSWER(CGGetPlayerRankingInfoReq) {
    // One list serves all the rankings of this answer, so it is gathered once and sorted again for
    // each.
    std::vector<Entrant> all = entrants(player.server);
    GCGetPlayerRankingInfRsp answer;
    for (const auto& [type, value] : rankings) {
        std::vector<RankRow> rows = rankingOf(all, value);
        // Counted from zero; equal to the number of rows if he is not among them.
        auto own = std::size_t(std::ranges::find(rows, player.role.playerId, &RankRow::playerId) - rows.begin());
        // Cut out before the rows are shortened, since he may stand far below the hundredth place.
        // With 40 rows and index 2 it takes indexes 0 to 7: the two above him, himself and five
        // below.
        if (own < rows.size())
            answer.selfRankMap[type] = {rows.begin() + std::ptrdiff_t(own - std::min(own, Around)),
                                        rows.begin() + std::ptrdiff_t(std::min(own + Around + 1, rows.size()))};
        // The smaller of both sizes, because resize would fill a short ranking up with empty rows.
        rows.resize(std::min(rows.size(), Places));
        answer.rankMap[type] = std::move(rows);
    }
    // Rows carry just rank, id, name and value; the other things to show about a contestant are in
    // this list, which is not cut to the first places.
    for (const Entrant& one : all) answer.playerList.push_back(one.player);
    player.send(answer);

    GCGetGangRankingInfRsp gangs;
    for (auto& [id, guild] : practiceGuilds(player.server)) {
        const GangRecord& record = guild.record();
        // A guild in which nobody has the leader's post is still listed, with an empty name for
        // its leader.
        auto leader = std::ranges::find_if(record.memberList,
                                           [](const auto& entry) { return entry.second.post == GangPost::Leader; });
        std::string name = leader == record.memberList.end() ? "" : leader->second.memberName;
        gangs.gangList.push_back({id, record.name, name, record.gangPower});
    }
    // Guilds of equal power keep the order in which practiceGuilds gave them.
    std::ranges::stable_sort(gangs.gangList, std::greater(), &RankGang::gangPower);
    player.send(gangs);
}

} // namespace zk
