#include "base/Clock.h"
#include "base/Instance.h"
#include "core/Date.h"
#include "core/Tables.h"
#include "practice/World.h"
#include "protocol/CopyDef.h"
#include "protocol/Hangup.h"
#include "tables/CityCollect.h"

// Chests and the bonfire in the city: while they are there, whoever is in it finds a chest or gains experience every
// few seconds.
namespace zk {
namespace {

constexpr int City = 1001, Every = 5, Reason = 41; // seconds
constexpr Reward ChestItem{0x20120001, 1, 0};
constexpr std::int64_t FireExp = 2600;

struct CityDay {
    std::string date{};
    int chests = 0;
    std::int64_t fireExp = 0;
    ZK_FIELDS(date, chests, fireExp)
};

CityDay& dayOf(PracticePlayer& player) {
    CityDay& day = player.data<CityDay>();
    Date now;
    std::string date = std::to_string(now.getMonth()) + "-" + std::to_string(now.getDay());
    if (day.date != date) day = {date};
    return day;
}

void findChest(PracticePlayer& player, CityDay& day) {
    const auto* cfg = require<CityCollectConfig>().find(1);
    if (!cfg || day.chests >= cfg->collectCount) return;
    player.send(GCCityCollectCountNotify{++day.chests});
    if (day.chests == cfg->collectCount) practiceGive(player, {ChestItem}, Reason);
}

} // namespace

ZK_ON_ENTER {
    const CityDay& day = dayOf(player);
    player.send(GCGetCityCollectCountRsp{day.chests});
    player.send(GCRoastDataNotify{day.fireExp});
}

ZK_ON_SECOND {
    if (player.data<PracticeScene>().sceneId != City || std::int64_t(the<Clock>().now()) % Every) return;
    CityDay& day = dayOf(player);
    if (practiceActTime(CopyDef::CollectId) > 0) findChest(player, day);
    if (practiceActTime(CopyDef::RoastID) <= 0) return;
    practiceGainExp(player, FireExp, Reason);
    player.send(GCRoastDataNotify{day.fireExp += FireExp});
}

} // namespace zk
