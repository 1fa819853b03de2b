#include "core/Tables.h"
#include "practice/Guild.h"
#include "protocol/GameDef.h"
#include "tables/Gang.h"

// The warehouse of a guild.
namespace zk {
namespace {

void changeTribute(PracticePlayer& player, PracticeGuild& guild, std::int64_t by) {
    GangMember& own = *guild.member(player.role.playerId);
    own.gangTicket += by;
    practiceTellMember(player.server, guild, own);
}

} // namespace

void practiceTellWarehouse(PracticePlayer& player, const PracticeGuild& guild) {
    GCWarehouseNotify all;
    for (const auto& [pos, item] : guild.warehouse) all.items.push_back(item);
    player.send(all);
}

ZK_ANSWER(CGWarehouseSellReq) {
    PracticeGuild* guild = practiceGuildAs(player, GangPost::Member);
    if (!guild || request.bagPos.size() != request.count.size()) return;
    for (std::size_t i = 0; i < request.bagPos.size(); ++i) {
        ItemRecord* held = player.itemAt(GameDef::BAGTYPE_BAG, request.bagPos[i]);
        const GangWarehouseConfig* cfg = held ? require<GangWarehouseConfig>().find(held->itemId) : nullptr;
        int count = request.count[i];
        if (!cfg || held->bind == 0 || held->vanishTime || count < 1 || count > held->count) continue;
        if (int(guild->warehouse.size()) >= requireRecord<GangOtherConfig>().roomCapacity)
            return player.error(WarehouseFull);
        int pos = 1;
        while (guild->warehouse.contains(pos)) ++pos;
        ItemRecord saved = *held;
        saved.pos = pos;
        saved.count = count;
        saved.bagType = 0;
        guild->warehouse[pos] = saved;
        player.changeItem(*held, held->count - count);
        practiceTellGuild(player.server, *guild, GCWarehouseNotify{{saved}});
        changeTribute(player, *guild, cfg->save * count);
    }
    player.send(GCWarehouseSellRsp{});
}

ZK_ANSWER(CGWarehouseBuyReq) {
    PracticeGuild* guild = practiceGuildAs(player, GangPost::Member);
    if (!guild || request.pos.size() != request.count.size()) return;
    for (std::size_t i = 0; i < request.pos.size(); ++i) {
        auto found = guild->warehouse.find(request.pos[i]);
        int count = request.count[i];
        if (found == guild->warehouse.end() || count < 1 || count > found->second.count) continue;
        ItemRecord item = found->second;
        const GangWarehouseConfig* cfg = require<GangWarehouseConfig>().find(item.itemId);
        std::int64_t price = cfg ? cfg->take * count : 0;
        if (guild->member(player.role.playerId)->gangTicket < price) return player.error(TooLittleTribute);
        if (!player.addItem(item.itemId, count, item.bind)) return player.error(4);
        item.count -= count;
        if (item.count) found->second = item;
        else guild->warehouse.erase(found);
        practiceTellGuild(player.server, *guild, GCWarehouseNotify{{item}});
        changeTribute(player, *guild, -price);
    }
    player.send(GCWarehouseBuyRsp{});
}

} // namespace zk
