/*
 * Answers requests to raise the realm and the soul and to turn experience into energy, and gives a
 * new role what it needs to begin. Each request first looks up its table row, then tests the
 * conditions, and takes the price last, so that a refusal costs nothing. The soul's life passes
 * through one helper, which opening the page and levelling share.
 */
#include "tables/Realm.h"

#include "core/Tables.h"
#include "practice/Days.h"
#include "practice/World.h"
#include "protocol/Realm.h"
#include "protocol/RoleProp.h"
#include "tables/Role.h"

#include <algorithm>

// What raises a player beside his level: his realm and his soul; and experience that becomes energy.
namespace zk {
namespace {

// LevelTooLow also answers for too little power when raising the realm.
enum Error : int { TooLittleMaterial = 5, LevelTooLow = 6, NoTimesLeft = 7, NotUsable = 8 };
constexpr ItemId RealmPill = 0x20E17001;

struct EnergyDay {
    std::string day{};
    int exchanges = 0;
    ZK_FIELDS(day, exchanges)
};
// Returns the stored counter itself, set back to zero on a new day, so that the caller can raise
// it in place.
int& exchangesToday(PracticePlayer& player) {
    auto& own = player.data<EnergyDay>();
    if (practiceNewDay(own.day)) own.exchanges = 0;
    return own.exchanges;
}

// The soul's life is a bar of its own on the player.
void fillSoul(PracticePlayer& player, std::int64_t life) {
    // Only the difference is added: with 1000 now and a life of 1200 it gains 200 and fills the
    // bar. If nothing is missing, the current value is left alone, so reopening the page refills
    // nothing.
    std::int64_t more = life - player.prop(RoleProp::maxMp);
    if (more <= 0) return;
    practiceGainAttributes(player, {{.key = RoleProp::maxMp, .value = more}});
    player.setProp(RoleProp::mp, life);
}

} // namespace

ZK_NEW_ROLE {
    player.setProp(RoleProp::realm, 5);
    player.addItem(RealmPill, 20);
    player.addProp(RoleProp::soulExp, 180000);
    player.addProp(RoleProp::energy, 400);
}

ZK_ANSWER(CGRealmUpgradeReq) {
    // A negative realm counts as 0.
    int realm = int(std::max<std::int64_t>(0, player.prop(RoleProp::realm)));
    const RealmConfig* next = require<RealmConfig>().find(realm + 1);
    if (!next) return player.error(NotUsable);
    if (player.role.power < next->power) return player.error(LevelTooLow);
    // Last of the tests, since it takes the item.
    if (next->item.itemId && !player.takeItem(next->item.itemId, int(next->item.count)))
        return player.error(TooLittleMaterial);
    // The attributes of the old realm are exchanged for those of the next, not added on top.
    practiceChangeAttributes(player, rowOrNone<RealmConfig>(realm).prop, next->prop);
    practiceShowLook(player, RoleProp::realm, realm + 1);
}

ZK_ANSWER(CGOpenSoulPageReq) {
    int level = int(player.prop(RoleProp::soulLevel));
    fillSoul(player, rowOrNone<SoulLevelConfig>(level).hp);
    player.send(GCOpenSoulPageRsp{level, player.prop(RoleProp::soulExp)});
}

ZK_ANSWER(CGSoulLevelUpReq) {
    int level = int(player.prop(RoleProp::soulLevel)), start = level;
    std::int64_t exp = player.prop(RoleProp::soulExp);
    // Climbs as many levels as the experience pays for. With 250 at level 3, and 100 and 120
    // needed for the next two steps, he reaches level 5 and keeps 30. A missing row or an expMax
    // of zero ends the climb.
    for (const SoulLevelConfig* row;
         (row = require<SoulLevelConfig>().find(level)) && row->expMax > 0 && exp >= row->expMax; ++level)
        exp -= row->expMax;
    if (level == start) return player.error(TooLittleMaterial);
    fillSoul(player, rowOrNone<SoulLevelConfig>(level).hp);
    player.setProp(RoleProp::soulExp, exp);
    player.setProp(RoleProp::soulLevel, level);
}

ZK_ANSWER(CGGetEnergyCoutReq) { player.send(GCGetEnergyCountRsp{exchangesToday(player)}); }

ZK_ANSWER(CGExpToEnergyReq) {
    const EnergyConfig* row = require<EnergyConfig>().find(player.role.level);
    // A reference, so the increment in the answer below is what gets stored.
    int& exchanges = exchangesToday(player);
    if (!row) return player.error(LevelTooLow);
    if (exchanges >= EnergyExchangesADay) return player.error(NoTimesLeft);
    if (!practiceLoseExp(player, row->costExp)) return player.error(TooLittleMaterial);
    player.addProp(RoleProp::energy, row->addEnergy);
    player.send(GCGetEnergyCountRsp{++exchanges});
}

} // namespace zk
