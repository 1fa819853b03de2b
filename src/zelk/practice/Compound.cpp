#include "tables/Compound.h"

#include "core/Tables.h"
#include "practice/PracticeServer.h"
#include "protocol/Forge.h"
#include "protocol/RoleProp.h"

#include <algorithm>

// Making items out of others: as often as the player can pay for it.
namespace zk {

ZK_ANSWER(CGCompoundItemAllReq) {
    const FormulaConfig* formula = require<FormulaConfig>().find(request.formulaId);
    int made = 0;
    auto hasAll = [&] {
        return std::ranges::all_of(formula->costItem,
                                   [&](const ItemCount& cost) { return player.itemCount(cost.itemId) >= cost.count; });
    };
    while (formula && made < std::min(request.count, 999) && hasAll() &&
           player.pay(RoleProp::tael, formula->costTael)) {
        for (const ItemCount& cost : formula->costItem) player.takeItem(cost.itemId, int(cost.count));
        player.addItem(formula->result.itemId, int(formula->result.count));
        ++made;
    }
    player.send(GCCompoundItemAllRsp{made});
}

} // namespace zk
