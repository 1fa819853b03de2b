/*
 * Holds the rankings of players and guilds, which come in two separate answers but are read
 * through the same maps. The player answer brings finished rows, while the guild answer brings
 * guilds from which the rows and the places around the own guild are built here. Rows carry little
 * more than an id, a name and a number, so packRankValueList looks up the rest in the stored
 * players and guilds. References and pointers handed out lead into this state and should not be
 * held across a new answer.
 */
#include "state/activity/RankManager.h"

#include "core/Tables.h"
#include "state/player/FuncManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {

ZK_MANAGER(RankManager)

void RankManager::registerAll(bool isRegister) {
    registerCmd(&RankManager::onGCGetPlayerRankingInfRsp, isRegister);
    registerCmd(&RankManager::onGCGetGangRankingInfRsp, isRegister);
}

void RankManager::clear() {
    _ranks.clear();
    _own.clear();
    _players.clear();
    _gangs.clear();
    _isKnown = false;
}

void RankManager::onGCGetPlayerRankingInfRsp(const GCGetPlayerRankingInfRsp& all) {
    // The whole map is replaced below, so the guild rows, which come from the other answer, are
    // set aside first and put back after.
    auto gangs = std::move(_ranks[RankType::gangType]);
    _ranks = all.rankMap;
    _ranks[RankType::gangType] = std::move(gangs);
    _own = all.selfRankMap;
    _players.clear();
    for (const RankPlayer& player : all.playerList) _players[player.playerId] = player;
    _isKnown = true;
}

static GangId ownGuild() { return std::to_string(the<RoleManager>().getProp(RoleProp::gangId)); }

void RankManager::onGCGetGangRankingInfRsp(const GCGetGangRankingInfRsp& all) {
    _gangs = all.gangList;
    auto& rows = _ranks[RankType::gangType];
    rows.clear();
    // The rank follows from the order of the guilds: the size before the insertion plus one, so
    // the first gets 1.
    for (const RankGang& gang : _gangs)
        rows.push_back({int(rows.size()) + 1, gang.gangId, gang.gangName, gang.gangPower});

    constexpr std::ptrdiff_t Around = 5;
    auto own = std::ranges::find(rows, ownGuild(), &RankRow::playerId);
    _own[RankType::gangType].clear();
    // Up to five rows on either side of the own guild, cut off at the ends. At index 7 of 20 this
    // copies indexes 2 to 12; at index 2 it copies 0 to 7.
    if (own != rows.end())
        _own[RankType::gangType] = {own - std::min(Around, own - rows.begin()),
                                    own + std::min(Around + 1, rows.end() - own)};
}

std::vector<RankManager::Group> RankManager::rankBtnType() const {
    std::vector<Group> groups;
    for (const auto& [key, row] : require<RankTypeConfig>()) {
        bool isOpen = the<FuncManager>().getFuncState(row.funcId);
        auto group = std::ranges::find(groups, row.group, &Group::typeName);
        if (group == groups.end()) group = groups.insert(groups.end(), {row.group, {}, row.funcId});
        // The first visible ranking throws out the locked one that stood in for the group; the
        // exchange returns 0 from then on, so later ones are added. Locked A, open B and open C
        // give B and C, while a group with all locked keeps A and its funcId.
        if (isOpen && std::exchange(group->funcId, 0)) group->openType.clear();
        if (isOpen || group->openType.empty()) group->openType.push_back(RankType(key.number));
    }
    return groups;
}

const RankTypeConfig* RankManager::getTypeList(RankType type) const { return require<RankTypeConfig>().find(type); }

static const std::vector<RankRow>& rowsIn(const std::map<RankType, std::vector<RankRow>>& ranks, RankType type) {
    // Static, because callers receive a reference that must outlive this call.
    static const std::vector<RankRow> none;
    auto found = ranks.find(type);
    return found == ranks.end() ? none : found->second;
}
const std::vector<RankRow>& RankManager::getRankingData(RankType type) const { return rowsIn(_ranks, type); }
const std::vector<RankRow>& RankManager::getSelfRankList(RankType type) const { return rowsIn(_own, type); }

const RankPlayer* RankManager::getPlayerRankData(const PlayerId& playerId) const {
    if (auto found = _players.find(playerId); found != _players.end()) return &found->second;
    const RankGang* gang = getGangRankData(playerId);
    if (!gang) return nullptr;
    // The guild names its leader only by role name, so the players, which are keyed by id, have to
    // be searched one by one.
    auto leader =
        std::ranges::find(_players, gang->gangMaster, [](const auto& entry) { return entry.second.roleName; });
    return leader == _players.end() ? nullptr : &leader->second;
}
const RankGang* RankManager::getGangRankData(const GangId& gangId) const {
    auto found = std::ranges::find(_gangs, gangId, &RankGang::gangId);
    return found == _gangs.end() ? nullptr : &*found;
}

int RankManager::getRankByRankLink(RankType type, const PlayerId& playerId) const {
    // In the guild ranking the player's own id stands for his guild, since the rows there hold
    // guild ids.
    bool isOwnGuild = type == RankType::gangType && playerId == the<RoleManager>().getPlayerId();
    const PlayerId& link = isOwnGuild ? ownGuild() : playerId;
    for (const auto* rows : {&getRankingData(type), &getSelfRankList(type)})
        for (const RankRow& row : *rows)
            if (row.playerId == link) return row.rank;
    return 0;
}

RankManager::Values RankManager::packRankValueList(RankType type, const RankRow& row) const {
    if (type == RankType::gangType) {
        const RankGang* gang = getGangRankData(row.playerId);
        // A guild shows its leader's name in place of a guild name, and the ranking number serves
        // as both powers.
        return {.name = row.roleName,
                .gangName = gang ? gang->gangMaster : "",
                .power = row.number,
                .truePower = row.number};
    }
    const RankPlayer* player = getPlayerRankData(row.playerId);
    if (!player) return {.name = row.roleName, .power = row.number};
    return {player->roleName, player->gangName, row.number, player->power, player->realm, player->vipLevel};
}

} // namespace zk
