#include "tables/Main.h"

#include "core/Tables.h"
#include "practice/World.h"
#include "protocol/Player.h"
#include "tables/Role.h"

#include <utility>

// The functions that are open to a player.
namespace zk {
namespace {

struct KnownFunctions {
    int level = 0; // up to which he has been told of them
};

bool ofOrigin(int funcId) {
    for (const auto& [id, origin] : require<OriginConfig>())
        if (origin.funcId == funcId) return true;
    return false;
}

} // namespace

ZK_ON_ENTER {
    player.data<KnownFunctions>().level = player.role.level;
    GCUpdataFuncRsp functions;
    for (auto& [id, row] : require<FuncConfig>())
        functions.funcState.push_back({int(id.number), player.role.level >= row.limit});
    player.send(functions);
}

// Those that he has just reached. Buttons of the skill pad come with their origins.
void practiceOpenFunctions(PracticePlayer& player) {
    int before = std::exchange(player.data<KnownFunctions>().level, player.role.level);
    GCUpdataFuncRsp opened;
    for (auto& [id, row] : require<FuncConfig>())
        if (row.limit > before && row.limit <= player.role.level && !ofOrigin(int(id.number)))
            opened.funcState.push_back({int(id.number), 1});
    if (!opened.funcState.empty()) player.send(opened);
}

ZK_ON_SECOND { practiceOpenFunctions(player); }

} // namespace zk
