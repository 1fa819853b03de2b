#pragma once
#include "state/item/ItemData.h"
#include "state/player/RoleManager.h"

#include <map>

namespace zk {

// Another player whom somebody looks at: his record, what his fights go by, and what he wears, by slot.
struct OtherPlayerData {
    Ref<PlayerRecord> humanData;
    Ref<BattleRecord> battleData;
    std::map<int, Ref<ItemData>> equips;

    explicit operator bool() const { return humanData.get() != nullptr; }
};
OtherPlayerData otherPlayer(const GCGetPlayerDetailInfoRsp& answer);

} // namespace zk
