#include "base/Clock.h"
#include "base/Geometry.h"
#include "base/Instance.h"
#include "core/Date.h"
#include "core/Tables.h"
#include "practice/Activities.h"
#include "practice/Guild.h"
#include "practice/Leisure.h"
#include "practice/World.h"
#include "protocol/CopyDef.h"
#include "protocol/Hangup.h"
#include "protocol/RoleProp.h"
#include "tables/CityCollect.h"
#include "tables/Gang.h"

#include <algorithm>

// Chests and the bonfire in the city: while they are there, whoever walks up to a chest gets it, and whoever is in the
// city gains experience every few seconds.
namespace zk {
namespace {

constexpr int City = 1001, Every = 5, Reason = 41; // seconds
constexpr Reward ChestItem{0x20120001, 1, 0};
constexpr std::int64_t FireExp = 2600;
constexpr int Chests = 8; // that lie there at a time
constexpr float Reach = 140;
constexpr MapPos Square{2150, 1640};
constexpr std::uint32_t Bonfire = 0x60200301;

struct CityDay {
    std::string date{};
    int chests = 0;
    std::int64_t fireExp = 0;
    ZK_FIELDS(date, chests, fireExp)
};

void tell(PracticePlayer& player, const CityDay& day) {
    player.send(GCGetCityCollectCountRsp{day.chests});
    player.send(GCRoastDataNotify{day.fireExp});
}

// Whoever is in the game at midnight is told that he begins anew.
CityDay& dayOf(PracticePlayer& player) {
    CityDay& day = player.data<CityDay>();
    Date now;
    std::string date = std::to_string(now.getMonth()) + "-" + std::to_string(now.getDay());
    if (day.date != date) tell(player, day = {date});
    return day;
}

// What lies there for him, and where he was a second ago.
struct CityThings {
    std::map<ObjId, ObjRecord> all{};
    int laid = 0;
    MapPos place{};
    bool comeSoon = false; // he has been told of the chests
};

void lay(PracticePlayer& player, std::uint32_t type, std::string name, MapPos pos) {
    CityThings& things = player.data<CityThings>();
    ObjId id = "city_" + std::to_string(++things.laid);
    things.all[id] = {.objId = id, .objType = type, .objName = std::move(name), .pos = pos};
    player.send(GCObjEnterNotify{{}, {}, {things.all[id]}});
}

void clear(PracticePlayer& player, std::uint32_t type) {
    std::vector<ObjId> gone;
    for (const auto& [id, thing] : player.data<CityThings>().all)
        if (thing.objType == type) gone.push_back(id);
    for (const ObjId& id : gone) player.data<CityThings>().all.erase(id);
    if (!gone.empty()) player.send(GCObjLeaveNotify{gone});
}

int count(PracticePlayer& player, std::uint32_t type) {
    return int(std::ranges::count_if(player.data<CityThings>().all,
                                     [type](const auto& entry) { return entry.second.objType == type; }));
}

// On the open ground before the houses.
void layChests(PracticePlayer& player) {
    while (count(player, ChestItem.itemId) < Chests)
        lay(player, ChestItem.itemId, "宝箱", {float(randomInt(2640, 3460)), float(randomInt(3040, 3130))});
}

// He takes one when he stands before it.
void findChest(PracticePlayer& player, CityDay& day, int most) {
    CityThings& things = player.data<CityThings>();
    MapPos at = practicePosition(player);
    if (std::exchange(things.place, at) != at) return;
    auto chest = std::ranges::find_if(things.all, [&](const auto& entry) {
        const MapPos& pos = entry.second.pos;
        return entry.second.objType == ChestItem.itemId && distance({pos.x, pos.y}, {at.x, at.y}) <= Reach;
    });
    if (chest == things.all.end()) return;
    player.send(GCPickItemRsp{});
    player.send(GCObjLeaveNotify{{chest->first}});
    things.all.erase(chest);
    practiceDid(player, "city chest");
    player.send(GCCityCollectCountNotify{++day.chests});
    if (day.chests == most) practiceGive(player, {ChestItem}, Reason);
}

} // namespace

ZK_ON_ENTER {
    player.data<CityThings>() = {};
    tell(player, dayOf(player));
}

ZK_ON_SECOND {
    CityDay& day = dayOf(player);
    if (day.fireExp && practiceActTime(CopyDef::RoastID) <= 0)
        player.send(GCRoastDataNotify{day.fireExp = 0}); // the next fire begins from nothing
    if (player.data<PracticeScene>().sceneId != City) return void(player.data<CityThings>() = {});
    const auto* cfg = require<CityCollectConfig>().find(1);
    int time = cfg && day.chests < cfg->collectCount ? practiceActTime(CopyDef::CollectId) : 0;
    bool comeSoon = time < 0 && time >= -10;
    if (!std::exchange(player.data<CityThings>().comeSoon, comeSoon) && comeSoon) player.send(GCBrushBoxNotify{});
    if (time > 0) {
        findChest(player, day, cfg->collectCount);
        layChests(player);
    } else {
        clear(player, ChestItem.itemId);
    }
    if (practiceActTime(CopyDef::RoastID) <= 0) return clear(player, Bonfire);
    if (!count(player, Bonfire)) lay(player, Bonfire, "篝火", Square);
    if (std::int64_t(the<Clock>().now()) % Every) return;
    practiceDid(player, "bonfire");
    PracticeGuild* guild = practiceGuild(player);
    int more = player.prop(RoleProp::vipLevel) > 0 ? 2000 : 0; // in hundredths of a percent
    if (guild) more += rowOrNone<GangBannerConfig>(guild->info.bannerLevel).actExp;
    std::int64_t exp = practiceLeisureExp(player, FireExp * (10000 + more) / 10000);
    practiceGainExp(player, exp, Reason);
    player.send(GCRoastDataNotify{day.fireExp += exp});
}

} // namespace zk
