#include "tables/Main.h"

#include "core/Tables.h"
#include "practice/PracticeServer.h"
#include "protocol/Player.h"

// The functions that are open to a player.
namespace zk {

ZK_ON_ENTER {
    GCUpdataFuncRsp functions;
    for (auto& [id, row] : require<FuncConfig>())
        functions.funcState.push_back({int(id.number), player.role.level >= row.limit});
    player.send(functions);
}

} // namespace zk
