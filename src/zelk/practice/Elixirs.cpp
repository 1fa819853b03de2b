#include "tables/Elixirs.h"

#include "core/Date.h"
#include "core/Tables.h"
#include "practice/World.h"
#include "protocol/Realm.h"

namespace zk {
namespace {

struct ElixirsTaken {
    std::string day{};
    std::map<ItemId, ElixirUse> elixirs{};
    ZK_FIELDS(day, elixirs)
};

ElixirsTaken& takenBy(PracticePlayer& player) {
    auto& taken = player.data<ElixirsTaken>();
    std::string day = Date::now().format("%Y%m%d");
    if (std::exchange(taken.day, day) != day)
        for (auto& [elixir, use] : taken.elixirs) use.dayUseNum = 0;
    return taken;
}

template <ItemId Elixir> void take(PracticePlayer& player, int count) {
    ElixirsTaken& taken = takenBy(player);
    taken.elixirs[Elixir].useNum += count;
    taken.elixirs[Elixir].dayUseNum += count;
    practiceGainAttributes(player, require<DrugConfig>().find(Elixir)->attr, count);
    player.send(GCDrugUseRsp{taken.elixirs});
}
const PracticeItem elixirs[] = {{0x20810001, take<0x20810001>}, {0x20810002, take<0x20810002>}};

} // namespace

ZK_NEW_ROLE {
    player.addItem(0x20810001, 8);
    player.addItem(0x20810002, 8);
}
ZK_ON_ENTER { player.send(GCDrugUseRsp{takenBy(player).elixirs}); }

} // namespace zk
