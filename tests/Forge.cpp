/*
 * Checks the strengthening of equipment against a practice server, first through the page and then
 * through bare requests. Tests of Forge tap texts on the open page and read what it shows and
 * sends. Those of ForgeWork open no page: they change the server's player, send requests through
 * the client's MsgManager and compare the server's player with the client's managers. Where the
 * server's player is changed directly, a short wait or a frame comes before the client is relied
 * on.
 */
#include "loaddata/Forge.h"

#include "core/Tables.h"
#include "loaddata/Main.h"
#include "practice/PracticeServer.h"
#include "protocol/ObjType.h"
#include "protocol/Player.h"
#include "state/item/BagManager.h"
#include "state/item/EquipManager.h"
#include "state/item/ForgeManager.h"
#include "state/player/RoleManager.h"
#include "support/PlayerTest.h"
#include "tables/Forge.h"

namespace zk {
namespace {

// Starts each test with the page open. Tests that need another state at its opening close it,
// change the state and open it again.
class Forge : public PlayerTest {
protected:
    void SetUp() override {
        startsWith({"Forge"});
        enterGame();
        open(ForgeData{});
        wait(.7);
    }
    const EqstreData& weapon() { return the<BagManager>().getEqstreData(GameDef::WEAPON); }
};

TEST_F(Forge, EachBlowBringsASlotFurther) {
    ASSERT_TRUE(sees("观星剑"));
    EXPECT_TRUE(sees("0/100"));
    EXPECT_TRUE(sees("强化费用：205"));
    shot("forge-intensify");
    // One blow costs 205 and brings 10 of the 100 that the first level takes.
    tap("强化", 2); // the first one is the tab
    wait(.3);
    EXPECT_EQ(weapon().intensifyExp, 10);
    EXPECT_TRUE(sees("10/100"));
    EXPECT_TRUE(sees("+ 10"));
    shot("forge-blow");
}

TEST_F(Forge, GoesOnByItselfUntilTheMoneyIsGone) {
    standIn({ConsumerGuideData::key});
    // Money for nine blows at the first price. Nine times 10 would be 90 of 100, so level 1 is
    // reached only if some blow brings more than 10.
    server().player()->setProp(RoleProp::tael, 205 * 9);
    // Lets the new sum arrive before the first blow is asked for.
    frame();
    tap("自动强化");
    // The button's text tells the state: it offers to stop while the blows go on, and to start
    // once they have ended.
    EXPECT_TRUE(sees("停止"));
    wait(10);
    EXPECT_TRUE(sees("自动强化"));
    EXPECT_EQ(weapon().intensifyLevel, 1);
    EXPECT_TRUE(isOpen(ConsumerGuideData::key)) << "ways to get more";
    shot("forge-level");
}

TEST_F(Forge, GoesOnByItselfUntilItIsStopped) {
    std::int64_t power = the<RoleManager>().getHumanData()->getPower();
    tap("自动强化");
    wait(10);
    EXPECT_GE(weapon().intensifyLevel, 1);
    EXPECT_GT(the<RoleManager>().getHumanData()->getPower(), power);
    tap("停止");
    // A blow asked for just before the stop may still be under way, so the count of sent requests
    // starts after it.
    wait(.2);
    forgetSent();
    wait(2);
    EXPECT_EQ(sent<CGIntensifyEquipReq>(), 0);
    EXPECT_TRUE(sees("自动强化"));
}

TEST_F(Forge, ARefusalStopsItAndALostAnswerDoesNot) {
    // For three seconds no request is answered. Experience gained afterwards shows that the run
    // asks again and doesn't wait forever for the lost answer.
    server().silent = true;
    tap("自动强化");
    wait(3);
    server().silent = false;
    wait(5);
    EXPECT_GT(weapon().intensifyExp, 0);
    EXPECT_TRUE(sees("停止"));
    // An error from the server, unlike silence, ends the run at once.
    push(GCError{8});
    EXPECT_TRUE(sees("自动强化"));
}

TEST_F(Forge, WhatIsDoneStandsLast) {
    close("Forge");
    // Puts the weapon at the highest level its piece allows, with 7 experience beyond it. This is
    // set in the client only, while the page is closed, so that the list is built with it.
    EqstreData most{.intensifyLevel = the<ForgeManager>().getEquipIntensifyMax(0x10115460), .intensifyExp = 7};
    the<BagManager>().setEqstreData(GameDef::WEAPON, most);
    open(ForgeData{});
    wait(.7);
    EXPECT_FALSE(sees("MAX(超出7)"));
    // Scrolls to the end of the list, where the weapon now stands; another slot was chosen on
    // opening.
    drag({220, 200}, {220, 600});
    wait(1);
    tap("观星剑");
    EXPECT_TRUE(sees("MAX(超出7)"));
    forgetSent();
    // The client itself refuses: it tells why and sends no request.
    tap("强化", 2);
    EXPECT_EQ(sent<CGIntensifyEquipReq>(), 0);
    EXPECT_TRUE(sees("该部位已强化到上限"));
    shot("forge-max");
}

TEST_F(Forge, TellsWhoeverWearsNothing) {
    close("Forge");
    // Goes through a copy, since each message empties a slot of the very map that getEquips gives.
    // A record with no item and a count of zero stands for an empty place.
    for (const auto& [slot, worn] : ItemMap(the<BagManager>().getEquips()))
        push(GCItemChangeNotify{{{.bagType = GameDef::BAGTYPE_EQUIP, .pos = slot}}});
    open(ForgeData{});
    wait(.7);
    EXPECT_TRUE(sees("穿戴装备后才可强化"));
    shot("forge-nothing");
}

// What the forge asks the server for, and what then is made of a slot.
class ForgeWork : public PlayerTest {
protected:
    static constexpr ItemId Ring = 0x109153C0, Sword = 0x10115460, Gem = 0x200C0103;
    void SetUp() override {
        enterGame();
        the<ForgeManager>(); // sees every change from now on
        // With an empty bag, places and counts depend on what the test itself adds.
        player().items[GameDef::BAGTYPE_BAG].clear();
        wear(Sword, 2);
    }
    PracticePlayer& player() { return *server().player(); }
    // A piece has as many stars as extra attributes. The round brackets matter: they make that
    // number of equal entries.
    ItemRecord starred(ItemId itemId, int stars) {
        return {.itemId = itemId, .count = 1, .extraAttrList = std::vector<ItemAttr>(std::size_t(stars), {5, 100, 2})};
    }
    // Writes the piece into the server's player and tells the client, so both agree without a
    // request. What was worn there is overwritten and doesn't return to the bag.
    void wear(ItemId itemId, int stars) {
        ItemRecord piece = starred(itemId, stars);
        piece.bagType = GameDef::BAGTYPE_EQUIP;
        piece.pos = BagManager::getEquipPos(itemId);
        player().items[piece.bagType][piece.pos] = piece;
        push(GCItemChangeNotify{{piece}});
    }
    // Returns the place in the bag, by which the requests name a piece.
    int hold(ItemId itemId, int stars = 0) {
        ItemRecord& piece = *player().addItem(itemId, 1);
        piece.extraAttrList = starred(itemId, stars).extraAttrList;
        return piece.pos;
    }
    // Sends as the client would and leaves time for the answer, so both sides can be read right
    // afterwards.
    template <class Request> void ask(const Request& request) {
        the<MsgManager>().request(request);
        wait(.1);
    }
    const EqstreData& weapon() { return the<BagManager>().getEqstreData(GameDef::WEAPON); }
    // The slot must hold a piece, as the pointer is followed unchecked.
    const ItemData& worn(int slot) { return *the<BagManager>().getEquipByPos(slot); }
};

TEST_F(ForgeWork, GemsGoIntoOpenHoles) {
    std::int64_t power = player().role.power;
    constexpr int Bound = 0;
    player().addItem(Gem, 1, Bound);
    int better = player().addItem(Gem + 1, 1)->pos;
    wait(.1);
    // Wearing the sword again sends a change of equipment, after which the dot must be there at
    // once.
    wear(Sword, 2);
    EXPECT_EQ(the<ForgeManager>().getRedRedState(ForgeManager::type_gemmounting), std::set<int>{GameDef::WEAPON})
        << "as soon as it is worn";
    // The numbers after the slot are the place in the bag and the hole. The first gem lies at
    // place 1, as the bag was empty.
    ask(CGAddEquipGemReq{GameDef::WEAPON, 1, 1});
    EXPECT_EQ(weapon().gemMap.at(1), Gem);
    EXPECT_GT(player().role.power, power);
    auto holes = the<ForgeManager>().getGemHoleCfgbyItem(worn(GameDef::WEAPON));
    EXPECT_EQ(holes.holeMap, (std::map<int, int>{{1, 1}, {2, 2}, {3, 3}, {4, 4}, {5, 5}, {6, 6}}));
    EXPECT_TRUE(holes.canMount);
    // Setting a gem into a filled hole replaces the old one, which returns to the bag with its
    // binding unchanged.
    ask(CGAddEquipGemReq{GameDef::WEAPON, better, 1});
    EXPECT_EQ(weapon().gemMap.at(1), Gem + 1);
    ASSERT_EQ(player().itemCount(Gem), 1) << "the other one is back";
    EXPECT_EQ(player().items[GameDef::BAGTYPE_BAG].begin()->second.bind, Bound);
    ask(CGDecEquipGemReq{GameDef::WEAPON, 1});
    EXPECT_TRUE(weapon().gemMap.empty());
    // Exactly the power from before the first gem, so replacing and taking out leave no remainder.
    EXPECT_EQ(player().role.power, power);
}

TEST_F(ForgeWork, AGemInAClosedHoleGivesNothing) {
    constexpr int LastHole = 5;
    int other = hold(ObjType::equip(GameDef::WEAPON, player().role.career, 1, 10)), gem = hold(Gem);
    // Swaps the two weapons: the piece taken off goes to the place that the other leaves, so the
    // same request also swaps them back.
    auto change = [&] { return ask(CGDressEquipReq{other}), player().role.power; };
    // The order counts: the first call puts the other weapon on, the second returns to the sword.
    std::int64_t withOther = change(), power = change();
    ask(CGAddEquipGemReq{GameDef::WEAPON, gem, LastHole});
    EXPECT_GT(player().role.power, power);
    // The gem stays in the slot but adds nothing while the other weapon is worn; with the sword
    // back it counts again.
    EXPECT_EQ(change(), withOther) << "a lower piece has closed it";
    EXPECT_GT(change(), power);
}

TEST_F(ForgeWork, AGuardianServesForItsTime) {
    std::int64_t power = player().role.power;
    int guardian = hold(0x10C04011);
    ask(CGDressEquipReq{guardian});
    EXPECT_GT(player().role.power, power);
    // The time is cut to whole seconds before one is added, so the end comes within the next
    // second, well before the wait is over.
    player().itemAt(GameDef::BAGTYPE_EQUIP, GameDef::SHOUHU)->vanishTime = std::int64_t(the<Clock>().now()) + 1;
    wait(2.5);
    EXPECT_EQ(player().role.power, power);
    ask(CGUndressEquipReq{GameDef::BAGTYPE_EQUIP, GameDef::SHOUHU});
    EXPECT_EQ(player().role.power, power) << "nothing is taken twice";
}

TEST_F(ForgeWork, WhatAllLevelsReachTogetherCounts) {
    constexpr int First = 50, Gives = 160; // attack, as the tips of the character screen tell
    auto attack = [this] { return player().prop(RoleProp::attack); };
    // The weapon is one experience short of level 50 and the money pays for a single blow, so one
    // request takes it from 49 to 50.
    const IntensifyConfig& way = *require<IntensifyConfig>().find(First - 1);
    player().eqstre[GameDef::WEAPON] = {.intensifyLevel = First - 1, .intensifyExp = way.fullExp - 1};
    player().setProp(RoleProp::tael, way.tael);
    std::int64_t before = attack();
    ask(CGIntensifyEquipReq{.pos = GameDef::WEAPON});
    // More than 160, as the level also raises the weapon's own attack.
    EXPECT_GT(attack(), before + Gives);
    before = attack();
    ask(CGUndressEquipReq{GameDef::BAGTYPE_EQUIP, GameDef::WEAPON});
    EXPECT_LE(attack(), before - Gives) << "worn pieces only";
}

TEST_F(ForgeWork, AClosedPageHasNoDot) {
    player().addItem(Gem, 1);
    wait(.1);
    // The gem and the sword stay the same; only the server's word on the function changes, and the
    // number of dots follows it: none, then one.
    for (int isOpen : {0, 1}) {
        push(GCUpdataFuncRsp{{{ForgeManager::openFunction(ForgeManager::type_gemmounting), isOpen}}});
        EXPECT_EQ(the<ForgeManager>().getRedRedState(ForgeManager::type_gemmounting).size(), std::size_t(isOpen));
    }
}

TEST_F(ForgeWork, WhatIsWonHasStars) {
    std::set<int> stars;
    // Unlike the pieces made by hold, these get their stars from the server. A set is compared, so
    // it doesn't matter which sword has which.
    player().giveItem(Sword, 3);
    wait(.1);
    for (const auto& [pos, piece] : the<BagManager>().getBagItems())
        stars.insert(the<EquipManager>().getEquipStar(*piece));
    EXPECT_EQ(stars, (std::set{1, 2, 3}));
}

TEST_F(ForgeWork, SlotsAreForgedForASuit) {
    auto& forge = the<ForgeManager>();
    // Gives the reason against forging, or 0 if nothing stands in the way.
    auto why = [&](int type) { return forge.checkEquipCanSuitByType(worn(GameDef::WEAPON), type); };
    EXPECT_EQ(why(ForgeManager::Earth), ForgeManager::FewMaterials);
    EXPECT_EQ(why(ForgeManager::Heaven), ForgeManager::NeedsEarth);
    for (ItemId material : {0x20E0C001, 0x20E0C002, 0x20E0C003}) player().addItem(material, 99);
    wait(.1);
    EXPECT_EQ(why(ForgeManager::Earth), 0);
    ask(CGEquipSuiltReq{GameDef::WEAPON, ForgeManager::Earth});
    EXPECT_EQ(weapon().suitType, ForgeManager::Earth);
    EXPECT_LT(player().itemCount(0x20E0C001), 99);
    EXPECT_EQ(why(ForgeManager::Earth), ForgeManager::Forged);
    ask(CGEquipSuiltReq{GameDef::WEAPON, ForgeManager::Heaven});
    EXPECT_EQ(weapon().suitType, ForgeManager::Heaven);

    auto suit = forge.getSuitStepDataByPos(GameDef::WEAPON, 7);
    EXPECT_EQ(suit.suitStep, 7);
    // Of the five slots of this suit only the weapon has been forged, so one counts.
    EXPECT_EQ(suit.actPosStepMap.size(), 1u);
    EXPECT_EQ(suit.posList.size(), 5u);
    EXPECT_EQ(forge.getSuitName(suit.suitStep, suit.suitIndex), "摇光");
    EXPECT_FALSE(forge.getSuitStepDataByPos(GameDef::TREASURE, 7)) << "treasures have no suit";
    // The suit type stays with the slot when the piece changes, but this piece doesn't count for
    // step 7.
    wear(0x101131E0, 2);
    EXPECT_EQ(why(ForgeManager::Heaven), ForgeManager::Forged) << "it belongs to the slot";
    EXPECT_TRUE(forge.getSuitStepDataByPos(GameDef::WEAPON, 7).actPosStepMap.empty())
        << "but needs a piece of its step";
}

TEST_F(ForgeWork, AWholeSuitMakesHimStronger) {
    auto slots = the<ForgeManager>().getSuitStepDataByPos(GameDef::WEAPON, 7).posList;
    for (int slot : slots) wear(ObjType::equip(slot, player().role.career, 5, 70), 2);
    for (ItemId material : {0x20E0C001, 0x20E0C002, 0x20E0C003}) player().addItem(material, 500);
    wait(1.1); // until what they have reached together is counted
    // Tells the power with the first slot empty, then dresses the piece again. It is found at the
    // last place of the bag, behind the materials, so nothing may be added after it.
    auto withoutOne = [&] {
        ask(CGUndressEquipReq{GameDef::BAGTYPE_EQUIP, slots.front()});
        std::int64_t power = player().role.power;
        ask(CGDressEquipReq{player().items[GameDef::BAGTYPE_BAG].rbegin()->first});
        return power;
    };
    // Both are measured before any slot is forged: the full power first, then the power without
    // one piece.
    std::int64_t power = player().role.power, less = withoutOne();
    for (int slot : slots) {
        // Checked before each forging, so with none to four of the five slots done the power must
        // not move.
        EXPECT_EQ(player().role.power, power) << "it isn't whole yet";
        ask(CGEquipSuiltReq{slot, ForgeManager::Earth});
    }
    EXPECT_GT(player().role.power, power);
    EXPECT_EQ(withoutOne(), less) << "nor when a piece is missing again";
    EXPECT_GT(player().role.power, power);
}

TEST_F(ForgeWork, TellsOfALevelThatCanBePaidFor) {
    wear(Ring, 3);
    auto& forge = the<ForgeManager>();
    const IntensifyConfig& first = *forge.getIntensifyCfg(0);
    // The price of a whole level, not of one blow. With the figures of the page, 205 * 100 / 10 =
    // 2050, so 205 and 2049 give no dot. Multiplying first keeps the division from cutting off too
    // early.
    std::int64_t price = first.tael * first.fullExp / first.addExp;
    for (std::int64_t tael : {first.tael, price - 1, price}) {
        player().setProp(RoleProp::tael, tael);
        wait(.1);
        EXPECT_EQ(forge.checkCanForgeWidget(), tael == price) << tael;
    }
}

TEST_F(ForgeWork, AdvancingSpendsPiecesOfTheSameKind) {
    wear(Ring, 3);
    int first = hold(Ring, 1), second = hold(Ring, 2), other = hold(0x109253C0, 3);
    wait(.1);
    auto& forge = the<ForgeManager>();
    EXPECT_TRUE(forge.checkCanForgeWidget());
    EXPECT_EQ(forge.getRedRedState(ForgeManager::type_advance), std::set<int>{GameDef::RING});
    // One piece is too few, the same place twice is still one piece, and another kind doesn't
    // count. Each refusal must leave the ring as it was.
    for (std::vector<int> wrong : {std::vector{first}, {first, first}, {first, other}}) {
        ask(CGEquipAdvanceReq{GameDef::BAGTYPE_EQUIP, GameDef::RING, wrong});
        EXPECT_EQ(worn(GameDef::RING).getItemId(), Ring);
    }
    ask(CGEquipAdvanceReq{GameDef::BAGTYPE_EQUIP, GameDef::RING, {first, second}});
    EXPECT_EQ(worn(GameDef::RING).getItemId(), forge.getAdvanceCfg(Ring)->tarEquip);
    // The ring had 3 stars and the pieces spent 1 and 2, so 1 remains.
    EXPECT_EQ(the<EquipManager>().getEquipStar(worn(GameDef::RING)), 1) << "as few as the least of them";
    EXPECT_EQ(player().itemCount(Ring), 0);
}

} // namespace
} // namespace zk
