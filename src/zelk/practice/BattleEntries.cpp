#include "practice/Guild.h"
#include "practice/People.h"
#include "protocol/Battlefield.h"
#include "protocol/GuildContest.h"

#include <algorithm>

// What players ask before they go into a battle: how the last one has ended.
namespace zk {

ZK_ANSWER(CGAskLastSiegeDataReq) {
    GCAskLastSiegeDataRsp last;
    int point = 0;
    for (auto& [id, guild] : practiceGuilds(player.server))
        last.rankings.push_back({guild.record().name, 1500 - 130 * point++});
    PracticeGuild* own = practiceGuild(player);
    for (std::size_t i = 0; own && i < last.rankings.size(); ++i)
        if (last.rankings[i].name == own->record().name)
            last.myGangRank = int(i) + 1, last.myGangPoint = last.rankings[i].point;
    player.send(last);
}

ZK_ANSWER(CGHuaShanLogDataReq) {
    GCHuaShanLogDataRsp log;
    for (int i = 1; i <= 15; ++i) {
        RoleRecord role = practicePerson(i + 60);
        int floor = std::max(1, 9 - i / 2), kills = 34 - 2 * i;
        log.battleLogList.push_back({role.playerId, role.roleName, floor, kills, kills / 3 + 1, floor * 30 + kills});
    }
    player.send(log);
}

// One line is enough for everybody here.
ZK_ANSWER(CGGetCopyLineReq) {}

} // namespace zk
