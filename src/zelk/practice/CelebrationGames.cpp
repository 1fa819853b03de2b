/*
 * Sells goods for gold, lets a turtle on the map pay gold when it falls, and turns eggs into other
 * items. The two kinds of shop check an order first and then leave it to sells() to take the gold
 * and hand over the goods. What a player has bought and heard lies in his own data, while the time
 * of the turtle's return is common to the server. Once a second watchTurtle() brings the map in
 * line with that time.
 */
#include "base/Clock.h"
#include "base/Geometry.h"
#include "core/Date.h"
#include "core/Tables.h"
#include "practice/Activities.h"
#include "practice/World.h"
#include "protocol/GameEnum.h"
#include "protocol/Growth.h"
#include "protocol/ObjDef.h"
#include "protocol/Orvath.h"
#include "protocol/RoleProp.h"
#include "tables/Celebration.h"
#include "tables/Growth.h"
#include "tables/Shop.h"

#include <algorithm>

// What a celebration sells, the turtle that comes out for it, and its eggs.
namespace zk {

using namespace ENUM::ITEM_ID;

namespace {

constexpr int Reason = 93;
enum Error : int { TooLittleGold = 3, NotNow = NoSuchActivity };

const CelebrationConfig& gameOf(int activityId) { return rowOrNone<CelebrationConfig>(activityId); }

// Whether he has paid for them, and has them now.
bool sells(PracticePlayer& player, const ShopConfig& goods, int count) {
    // Gold goes first, so a failed payment gives nothing. The caller has to check count. An entry
    // of 5 items bought 3 times gives 15, reckoned in 64 bits.
    if (!player.pay(RoleProp::gold, goods.price() * count)) return player.error(TooLittleGold), false;
    practiceGive(player, {{goods.itemId, std::int64_t(goods.count) * count, goods.bind.value_or(0)}},
                 PLAY_CHARGE_NOTIFY_REASON::mallBuy);
    return true;
}

// ---- the mystery shop

struct Shelf {
    std::map<int, OrvathShopSlot> slots{};
    int freeTaken = 0;
    std::string day{};
    ZK_FIELDS(slots, freeTaken, day)
};

struct MysteryShop : PracticeActivity {
    static constexpr int GoodsType = 133, Slots = 6, FreeADay = 3;
    MysteryShop(PracticePlayer& player, int id, const ActivityConfig& cfg)
        : PracticeActivity(player, id, cfg), shelf(player.data<Shelf>()) {
        // The day is turned over whenever the activity is made, so even an order meets the new
        // day's shelf and not the goods drawn the day before.
        if (practiceNewDay(shelf.day)) shelf.freeTaken = 0, fill();
    }
    int freeLeft() const { return std::max(0, FreeADay - shelf.freeTaken); }
    bool beckons() override { return freeLeft() > 0; }
    void hasPlayed() override { shelf.freeTaken = FreeADay; }
    void tell() override { player.send(GCSecretShopDataRsp{shelf.slots, freeLeft(), closeTime()}); }

    // Draws without putting back: what is drawn leaves the list, so no entry lies in two slots.
    // With four fitting goods, slots 1 to 4 are filled; the check for an empty list also keeps
    // randomInt() from a range without numbers.
    void fill() {
        std::vector<int> all;
        for (const auto& [key, goods] : require<ShopConfig>())
            if (goods.type == GoodsType) all.push_back(goods.key);
        shelf.slots.clear();
        for (int slot = 1; slot <= Slots && !all.empty(); ++slot) {
            auto drawn = all.begin() + randomInt(0, int(all.size()) - 1);
            shelf.slots[slot] = {*drawn, 0};
            all.erase(drawn);
        }
    }
    // Free ones are used before gold. When he can't pay, the shelf stays as it was. A new shelf
    // replaces slots already bought, too, so they can be bought from again.
    void refresh() {
        if (freeLeft() > 0) ++shelf.freeTaken;
        else if (!player.pay(RoleProp::gold, gameOf(id).secretShopPrize.costMoney)) return player.error(TooLittleGold);
        fill();
        player.send(GCSecretRefreshRsp{shelf.slots, freeLeft(), closeTime()});
        practiceMarks(player);
    }
    void buy(const CGSecretShopBuyReq& order) {
        auto slot = shelf.slots.find(order.mallIndex);
        const ShopConfig* goods = require<ShopConfig>().find(order.mallId);
        // The slot must still hold the entry that he names, since a refresh may have changed it
        // after he saw it. A slot sells one piece, once, until the shelf is filled anew.
        if (slot == shelf.slots.end() || slot->second.mallId != order.mallId || slot->second.buyNum > 0 || !goods ||
            order.buyNum != 1)
            return player.error(NotNow);
        if (!sells(player, *goods, 1)) return;
        slot->second.buyNum = 1;
        player.send(GCSecretShopBuyRsp{shelf.slots});
    }

    Shelf& shelf;
};
ZK_PRACTICE_ACTIVITY(MysteryShop, 80)

// ---- a shop for each growth system, in the order of their numbers

struct GrowthPurchases {
    std::map<int, std::map<int, int>> all{}; // by activity and mall entry
    ZK_FIELDS(all)
};

struct GrowthShop : PracticeActivity {
    static constexpr int BeforeTheFirst = 60;
    using PracticeActivity::PracticeActivity;
    // Counted by activity id, so the limits of one shop don't touch another. The first call for an
    // id makes an empty count.
    std::map<int, int>& bought() { return player.data<GrowthPurchases>().all[id]; }
    // Types 61 to 69 lead to the growth systems 1 to 9: type 64 gives 64 - 60 = 4.
    int stage() { return growthStep(practiceGrowth(player, cfg.activityType - BeforeTheFirst)); }
    void tell() override { player.send(GCGrowthShopDataRsp{stage(), bought(), stage() == 0, closeTime()}); }
    void buy(int mallId, int count) {
        const auto& rows = gameOf(id).growthShopPrize;
        // Stages from 1 up to LeastStage share the row of LeastStage; above it, a stage without a
        // row of its own sells nothing. Stage 0 is refused below, although it finds a row here.
        auto row = rows.find(std::max(stage(), CelebrationConfig::LeastStage));
        const ShopConfig* goods = require<ShopConfig>().find(mallId);
        if (stage() == 0 || row == rows.end() || !row->second.contains(mallId) || !goods || count < 1)
            return player.error(NotNow);
        int limit = row->second.at(mallId);
        // A negative limit means none. With a limit of 5 and 3 bought, 2 more pass and 3 don't.
        // Subtracting from the limit, instead of adding to count, keeps a huge count from
        // overflowing.
        if (limit >= 0 && count > limit - bought()[mallId]) return player.error(NotNow);
        if (!sells(player, *goods, count)) return;
        bought()[mallId] += count;
        player.send(GCGrowthShopBuyRsp{bought()});
    }
};
ZK_PRACTICE_ACTIVITY(GrowthShop, 61, 62, 63, 64, 65, 66, 67, 68, 69)

// ---- the golden turtle, which comes out again some minutes after it has fallen

constexpr std::uint32_t TurtleId = 0x70114100;
constexpr double ComesBackAfter = 300;
constexpr std::int64_t TurtleGold = 200;
constexpr float Near = 900, Beside = 130; // of where players are sent, so that they see it

struct TurtleOfAll {
    // At 0 the turtle is out from the start, as the clock is already past it.
    double backAt = 0;
};
// activity is 0 until tell() has run once for the player; up to then watchTurtle() sends him no
// changes.
struct TurtleTold {
    int activity = 0, state = 0;
};

struct Turtle : PracticeActivity {
    static constexpr int Activity = 730001;
    using PracticeActivity::PracticeActivity;
    bool isOut() { return the<Clock>().now() >= player.server.common.data<TurtleOfAll>().backAt; }
    void tell() override {
        player.data<TurtleTold>() = {id, isOut()};
        player.send(GCTortoiseDataRsp{isOut(), closeTime()});
    }
};
ZK_PRACTICE_ACTIVITY(Turtle, 73)

// All who are there share what it leaves.
void turtleFalls(PracticePlayer& player, const ObjRecord& turtle) {
    // Makes isOut() false for 300 seconds, so the next second doesn't pay for the same fall again.
    player.server.common.data<TurtleOfAll>().backAt = the<Clock>().now() + ComesBackAfter;
    auto pay = [&turtle](PracticePlayer& one) {
        MapPos at = practicePosition(one);
        // Measured from the record of the fallen turtle, which must still exist here. The player
        // for whom this runs has to be near as well.
        if (distance({at.x, at.y}, {turtle.pos.x, turtle.pos.y}) < Near)
            one.addProp(RoleProp::gold, TurtleGold, Reason);
    };
    pay(player);
    for (const auto& other : practiceOthersIn(player)) pay(*other);
}

void watchTurtle(PracticePlayer& player) {
    auto turtle = practiceActivity<Turtle>(player, Turtle::Activity);
    // Without a running activity it counts as not out, so a turtle that still stands when the
    // celebration ends is taken away below.
    bool isOut = turtle && turtle->isOut();
    // Comes before the checks of the scene, so that players elsewhere hear of the change, too.
    if (TurtleTold& told = player.data<TurtleTold>(); turtle && told.activity && told.state != isOut) turtle->tell();
    const CelebrationConfig::Tortoise& place = gameOf(Turtle::Activity).tortoiseOther;
    PracticeScene& scene = player.data<PracticeScene>();
    if (scene.copyId || !place.sceneId || scene.sceneId != place.sceneId || !practiceLeads(player)) return;
    constexpr int Number = 999;
    // Made from the scene alone, so the same turtle is found again in the next second: scene 1001
    // gives "1001999".
    ObjId id = std::to_string(place.sceneId * 1000 + Number);
    auto found = scene.monsters.find(id);
    bool stands = found != scene.monsters.end() && found->second.status != ObjStatus::DEAD;
    // Not standing has two meanings. When it lies there, it has just been beaten and is paid for;
    // otherwise it has yet to be placed, for the first time or again.
    if (isOut && !stands && scene.lying.contains(id)) {
        turtleFalls(player, found->second);
        scene.away.erase(id);
    } else if (isOut && !stands) {
        practiceShow(player, practicePlace(player, id, TurtleId, {place.pos.x + Beside, place.pos.y}));
    } else if (!isOut && stands) { // it has fallen elsewhere
        practiceTell(player, GCObjLeaveNotify{{id}});
        scene.angry.erase(id);
        scene.monsters.erase(found);
    }
}

// ---- eggs

constexpr std::int64_t EyePrice = 10000;
constexpr int OneOf = 5; // eggs with the best prize

const PracticeItem eggs[] = {{ORVATH_ITEMID_1,
                              [](PracticePlayer& player, int count) {
                                  // Drawn for each egg by itself, so ten eggs opened at once bring
                                  // two of the better kind on average.
                                  for (int egg = 0; egg < count; ++egg)
                                      player.giveItem(randomInt(1, OneOf) == 1 ? ORVATH_ITEMID_OPEN_2
                                                                               : ORVATH_ITEMID_OPEN_1,
                                                      1, 0, PLAY_CHARGE_NOTIFY_REASON::openGift);
                              }},
                             {ORVATH_ITEMID_2,
                              [](PracticePlayer& player, int count) {
                                  // The upgraded egg skips the draw and gives the better kind for
                                  // certain, which is what EyePrice pays for.
                                  player.giveItem(ORVATH_ITEMID_OPEN_2, count, 0, PLAY_CHARGE_NOTIFY_REASON::openGift);
                              }},
                             {ORVATH_ITEMID_OPEN_1,
                              [](PracticePlayer& player, int count) {
                                  // The amounts are for one and grow with count: 3 opened at once
                                  // give 60 of each.
                                  practiceGive(player, {{0x20050001, 20 * count, 0}, {0x20050002, 20 * count, 0}},
                                               PLAY_CHARGE_NOTIFY_REASON::openGift);
                              }},
                             {ORVATH_ITEMID_OPEN_2, [](PracticePlayer& player, int count) {
                                  practiceGive(player, {{0x20030118, count, 0}, {0x200C0106, 2 * count, 0}},
                                               PLAY_CHARGE_NOTIFY_REASON::openGift);
                              }}};

// Whoever wins over somebody strong may find one, as long as the celebration lasts.
const PracticeVictory found([](PracticePlayer& player) {
    // The level is the winner's own. The turtle's activity stands for the whole celebration here,
    // and when both hold, about one win in four brings an egg.
    constexpr int FromLevel = 45, Chance = 4;
    if (player.role.level >= FromLevel && practiceActivity(player, Turtle::Activity) && randomInt(1, Chance) == 1)
        practiceGive(player, {{ORVATH_ITEMID_1, 1, 0}}, Reason);
});

} // namespace

// A question about a shop that can't be found gets no answer, whereas a refresh or an order gets
// an error.
ZK_ANSWER(CGSecretShopDataReq) {
    if (auto shop = practiceActivity<MysteryShop>(player, request.activityId)) shop->tell();
}
ZK_ANSWER(CGSecretRefreshReq) {
    if (auto shop = practiceActivity<MysteryShop>(player, request.activityId)) shop->refresh();
    else player.error(NotNow);
}
ZK_ANSWER(CGSecretShopBuyReq) {
    if (auto shop = practiceActivity<MysteryShop>(player, request.activityId)) shop->buy(request);
    else player.error(NotNow);
}

ZK_ANSWER(CGGrowthShopDataReq) {
    if (auto shop = practiceActivity<GrowthShop>(player, request.activityId)) shop->tell();
}
ZK_ANSWER(CGGrowthShopBuyReq) {
    if (auto shop = practiceActivity<GrowthShop>(player, request.activityId)) shop->buy(request.mallId, request.buyNum);
    else player.error(NotNow);
}

ZK_ANSWER(CGTortoiseDataReq) {
    if (auto turtle = practiceActivity<Turtle>(player, request.activityId)) turtle->tell();
}
ZK_ON_SECOND { watchTurtle(player); }

ZK_ANSWER(CGUpgradeImmortallChestReq) {
    constexpr int Upgraded = PLAY_CHARGE_NOTIFY_REASON::upgradeImmortallChest;
    // The egg is looked for before gold is taken, so nobody pays without having one to upgrade.
    if (!player.itemCount(ORVATH_ITEMID_1)) return player.error(NotNow);
    if (!player.pay(RoleProp::gold, EyePrice)) return player.error(TooLittleGold);
    player.takeItem(ORVATH_ITEMID_1, 1, Upgraded);
    player.giveItem(ORVATH_ITEMID_2, 1, 0, Upgraded);
    player.send(GCUpgradeImmortallChestRsp{});
}

ZK_NEW_ROLE { player.addItem(ORVATH_ITEMID_1, 2); }

} // namespace zk
