#include "practice/Guild.h"

// The warehouse of a guild.
namespace zk {

void practiceTellWarehouse(PracticePlayer& player, const PracticeGuild& guild) {
    GCWarehouseNotify all;
    for (const auto& [pos, item] : guild.warehouse) all.items.push_back(item);
    player.send(all);
}

} // namespace zk
