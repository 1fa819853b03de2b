/*
 * Turns an answer about another player into his records and his worn items by slot.
 */
#include "state/player/OtherPlayerData.h"

namespace zk {

OtherPlayerData otherPlayer(const GCGetPlayerDetailInfoRsp& answer) {
    OtherPlayerData other{new PlayerRecord(answer.humanData), new BattleRecord, {}};
    // Keys from battleAttrMax on are found in humanData alone, the same split as in RoleManager.
    for (const auto& [key, value] : answer.humanData.baseAttr)
        if (key < RoleProp::battleAttrMax) other.battleData->values[key] = value;
    for (const auto& [slot, record] : answer.equips) {
        Ref<ItemData> item = new ItemData(record);
        // A slot without eqstreData still gets its item.
        if (auto made = answer.eqstreData.find(slot); made != answer.eqstreData.end())
            item->setEqstreData(made->second);
        other.equips[slot] = item;
    }
    return other;
}

} // namespace zk
