/*
 * Turns elixirs into lasting attribute gains and counts uses per elixir, in total and for the day.
 * The item handler gets its record through takenBy, which clears the day counts first, grants what
 * the limits leave and sends the client the whole map.
 */
#include "tables/Elixirs.h"

#include "core/Tables.h"
#include "practice/Days.h"
#include "practice/World.h"
#include "protocol/GameDef.h"
#include "protocol/ObjType.h"
#include "protocol/Realm.h"

#include <algorithm>

namespace zk {
namespace {

enum Error : int { NoTimesLeft = 7 };

struct ElixirsTaken {
    std::string day{};
    std::map<ItemId, ElixirUse> elixirs{};
    ZK_FIELDS(day, elixirs)
};

ElixirsTaken& takenBy(PracticePlayer& player) {
    auto& taken = player.data<ElixirsTaken>();
    if (practiceNewDay(taken.day))
        for (auto& [elixir, use] : taken.elixirs) use.dayUseNum = 0;
    return taken;
}

const PracticeItemKind elixirs(ObjType::isDanDrug, [](PracticePlayer& player, ItemId elixir, int count) {
    ElixirsTaken& taken = takenBy(player);
    const DrugConfig* cfg = require<DrugConfig>().find(elixir);
    int today = 0;
    for (const auto& [other, use] : taken.elixirs) today += use.dayUseNum;
    ElixirUse& own = taken.elixirs[elixir];
    // The tightest limit wins: with 2 left of useMaxNum, 5 of dayMaxNum and 3 of ElixirsADay, a
    // stack of 10 gives 2. The lower bound 0 covers counts already past a limit.
    int takes =
        cfg ? std::clamp(std::min({cfg->useMaxNum - own.useNum, cfg->dayMaxNum - own.dayUseNum, ElixirsADay - today}),
                         0, count)
            : 0;
    // An elixir without a row ends here as well, so cfg is not null below.
    if (!takes) return player.error(NoTimesLeft), 0;
    own.useNum += takes, own.dayUseNum += takes;
    practiceGainAttributes(player, cfg->attr, takes);
    player.send(GCDrugUseRsp{taken.elixirs});
    return takes;
});

} // namespace

ZK_NEW_ROLE {
    constexpr ItemId First = 0x20810001;
    for (ItemId elixir : {First, First + 1, First + 3, First + 4, First + 6}) player.addItem(elixir, 8);
}
// Walks a copy of the bag, since takeItem changes the bag during the loop.
ZK_HAS_PLAYED { // those of the day
    for (const auto& [pos, item] : std::map(player.items[GameDef::BAGTYPE_BAG]))
        if (ObjType::isDanDrug(item.itemId))
            player.takeItem(item.itemId, PracticeItemKind::of(item.itemId)(player, item.itemId, item.count));
}
ZK_ON_ENTER { player.send(GCDrugUseRsp{takenBy(player).elixirs}); }

// A new day lets him take some again.
ZK_ON_SECOND {
    std::string day = player.data<ElixirsTaken>().day;
    if (!day.empty() && practiceNewDay(day)) player.send(GCDrugUseRsp{takenBy(player).elixirs});
}

} // namespace zk
