#include "core/Tables.h"
#include "practice/Guild.h"
#include "practice/World.h"
#include "protocol/RoleProp.h"
#include "protocol/Siege.h"
#include "protocol/Territory.h"
#include "tables/Battle.h"

#include <algorithm>

// What guilds fight for outside of their fights: who holds a territory, the chests of the day, who may go to the siege.
namespace zk {
namespace {

constexpr int Territories = 10, WithoutTerritory = 11;
constexpr int TimesError = 7, LeaderType = 2;

struct HeldTerritories {
    std::map<int, GangId> holders{};
    ZK_FIELDS(holders)
};
// The older guilds hold them from the start.
std::map<int, GangId>& holdersOf(PracticeServer& server) {
    auto& holders = server.common.data<HeldTerritories>().holders;
    if (holders.empty())
        for (const auto& [id, guild] : practiceGuilds(server))
            if (int next = int(holders.size()) + 1; next <= Territories) holders[next] = id;
    return holders;
}
int territoryOf(PracticeServer& server, const GangId& id) {
    for (const auto& [territory, holder] : holdersOf(server))
        if (holder == id) return territory;
    return WithoutTerritory;
}

std::vector<PracticeGuild*> strongestFirst(PracticeServer& server) {
    std::vector<PracticeGuild*> guilds;
    for (auto& [id, guild] : practiceGuilds(server)) guilds.push_back(&guild);
    std::ranges::stable_sort(guilds, std::greater(), [](PracticeGuild* guild) { return guild->record().gangPower; });
    return guilds;
}

std::string leaderOf(PracticeGuild& guild) {
    for (const auto& [id, member] : guild.record().memberList)
        if (member.post == GangPost::Leader) return member.memberName;
    return "";
}

struct TerritoryChests {
    std::int64_t day = 0;
    int merit = 0; // so many have been opened, from the first
    bool leader = false;
    ZK_FIELDS(day, merit, leader)
};
TerritoryChests& chestsOf(PracticePlayer& player) {
    auto& own = player.data<TerritoryChests>();
    if (own.day != practiceDay()) own = {.day = practiceDay()};
    return own;
}
void tellChests(PracticePlayer& player) {
    const TerritoryChests& own = chestsOf(player);
    player.send(GCGetLigeanceAwardsRsp{own.merit + (own.leader ? 10 : 0)});
}

} // namespace

// ---- the territories

ZK_ANSWER(CGGetLiegeanceDataReq) {
    GCGetLiegeanceDataRsp answer;
    auto& guilds = practiceGuilds(player.server);
    for (const auto& [territory, id] : holdersOf(player.server))
        if (auto holder = guilds.find(id); holder != guilds.end())
            answer.ligeanceToGangData[territory] = {id, holder->second.record().name, leaderOf(holder->second)};
    for (PracticeGuild* guild : strongestFirst(player.server))
        if (int slot = int(answer.ligeanceList.size()) + 1; slot <= Territories)
            answer.ligeanceList[slot] = {guild->id, guild->record().name, guild->record().gangPower};
    player.send(answer);
}

ZK_ANSWER(CGGetLigeanceAwardsInfoReq) { tellChests(player); }

// A chest brings those before it along.
ZK_ANSWER(CGGetLigeanceAwardsReq) {
    PracticeGuild* guild = practiceGuildAs(player, request.type == LeaderType ? GangPost::Leader : GangPost::Member);
    if (!guild) return;
    int territory = territoryOf(player.server, guild->id);
    const LigeanceWelfareConfig* cfg = require<LigeanceWelfareConfig>().find(territory);
    TerritoryChests& own = chestsOf(player);
    if (!cfg) return;
    if (request.type == LeaderType) {
        if (own.leader || territory == WithoutTerritory) return player.error(TimesError);
        own.leader = true;
        practiceGive(player, cfg->masterAwards);
        return tellChests(player);
    }
    if (request.level <= own.merit || request.level > int(cfg->welfare.size())) return player.error(TimesError);
    if (player.prop(RoleProp::dayGangMoney) < cfg->welfare[std::size_t(request.level) - 1].threshold)
        return player.error(TooLittleMerit);
    while (own.merit < request.level) practiceGive(player, cfg->welfare[std::size_t(own.merit++)].items);
    tellChests(player);
}

ZK_ANSWER(CGGetLigeanceRedStateReq) {}

// ---- the siege. The strongest guilds have qualified for the upper zones, four for each.

ZK_ANSWER(CGGetNewSiegeDataReq) {
    constexpr int GuildsOfZone = 4, Zones = 4;
    GCGetNewSiegeDataRsp answer{.battleId = 1, .cityList = std::vector<SiegeCity>(4)};
    int number = 0;
    for (PracticeGuild* guild : strongestFirst(player.server)) {
        if (number < int(answer.cityList.size())) {
            SiegeCity& city = answer.cityList[answer.cityList.size() - 1 - std::size_t(number)]; // the royal city last
            city.gangId = guild->id, city.gangName = guild->record().name;
        }
        if (number == 0) {
            answer.winGangId = guild->id;
            answer.winGangName = guild->record().name;
            answer.winStreakCount = 1;
        }
        if (int zone = number++ / GuildsOfZone + 1; zone <= Zones)
            answer.newSiegeAttendMap[zone].gangNameList.push_back(guild->record().name);
    }
    player.send(answer);
}

} // namespace zk
