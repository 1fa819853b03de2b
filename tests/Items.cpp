/*
 * Runs the item side of the game state against server messages that the tests make up themselves.
 * A test pushes a response or notification, the managers for bag, equipment, forge, growth
 * systems, skins and runes take it in, and the test then reads their state or the events they have
 * dispatched. The fixture enters the game and empties the bag first, so positions and counts start
 * from nothing. State builds up within a test: a later push works on what the earlier ones left,
 * so the order of the lines matters.
 */
#include "core/RedPointManager.h"
#include "core/Tables.h"
#include "events/Bag.h"
#include "events/Notice.h"
#include "protocol/GameEnum.h"
#include "protocol/ObjType.h"
#include "state/growth/GrowthSystemManager.h"
#include "state/growth/RubblesManager.h"
#include "state/growth/SkinManager.h"
#include "state/item/BagManager.h"
#include "state/item/ElevateTipsManager.h"
#include "state/item/EquipManager.h"
#include "state/item/ForgeManager.h"
#include "state/player/RoleManager.h"
#include "support/PlayerTest.h"
#include "tables/Shop.h"

namespace zk {
namespace {

// The tests lean on how these relate: BetterSword beats Sword but asks for level 50, Staff belongs
// to a career other than the player's, and Stone is no equipment at all. Exchanging one for
// another id can turn a comparison round.
constexpr ItemId Sword = 0x101120A0, BetterSword = 0x10114320, Staff = 0x10124320, Stone = 0x20030001,
                 RedGem = 0x200C0103, BlueGem = 0x200C0204;

class Items : public PlayerTest {
protected:
    // The order counts. Entering may fill the bag and collect hints, so the empty bag is pushed
    // after the wait, and the hints are cleared last. Otherwise leftovers would show up in tests
    // that count piles or hints.
    Items() {
        enterGame();
        wait(.5);
        push(GCBagDataRsp{}); // nothing at all
        the<ElevateTipsManager>().clear();
    }
    // The functions given to hear() capture locals of the test body by reference, and those are
    // gone by now. The owner of the listeners therefore goes before the base class tears down,
    // which may still dispatch events.
    void TearDown() override {
        _ear->dispose();
        PlayerTest::TearDown();
    }
    BagManager& bag() { return the<BagManager>(); }
    // The sId is made from the item id, so two records of the same item share it. A test that
    // needs two distinct pieces of one kind has to set sId itself.
    static ItemRecord item(ItemId itemId, int pos, int count = 1, int bagType = GameDef::BAGTYPE_BAG) {
        return {.itemId = itemId, .sId = ItemSId(itemId), .bagType = bagType, .pos = pos, .count = count};
    }
    void change(std::vector<ItemRecord> records) { push(GCItemChangeNotify{std::move(records), 0}); }
    // Puts the piece straight into the equipment container. Nothing is taken from the bag, unlike
    // with GCDressEquipRsp, which brings the emptied cell along.
    void wear(ItemId itemId, int slot) { change({item(itemId, slot, 1, GameDef::BAGTYPE_EQUIP)}); }
    // Payload stays void for events that carry no data; otherwise it has to be the type that the
    // event is dispatched with. The listener belongs to _ear and lives until that is disposed.
    template <class Payload = void, class F> void hear(std::string_view event, F heard) {
        the<EventManager>().addEventListener<Payload>(event, _ear.get(), heard);
    }

    Ref<Processable> _ear = new Processable;
};

TEST_F(Items, TheBagFollowsTheServer) {
    std::vector<std::pair<int, int>> ranges;
    hear<CellRangeEvent>(EventName::BAG_POS_UPDATE_EVENT, [&](const CellRangeEvent& range) {
        ranges.push_back({range.first, range.last});
    });
    change({item(Stone, 7, 30), item(Stone, 3, 5), item(Sword, 4)});
    // One notification gives one round of ranges: cells 7, 3 and 4 arrive unordered, are sorted,
    // and neighbours are joined. 3 and 4 become {3, 4}, while 7 stands alone as {7, 7}.
    EXPECT_EQ(ranges, (std::vector<std::pair<int, int>>{{3, 4}, {7, 7}}));
    EXPECT_EQ(bag().getItemCount(Stone), 35);
    // The lowest cell wins, not the one that came first in the message: 7 was sent before 3.
    EXPECT_EQ(bag().getItemPosByItemId(Stone), 3);
    EXPECT_EQ(bag().getBagIdItems().at(Stone).size(), 2u);
    EXPECT_EQ(bag().find(Stone, -1, [](const ItemData& pile) { return pile.getCount() > 10; }).count, 30);
    EXPECT_EQ(bag().getEquipsInBag().size(), 1u);
    EXPECT_EQ(bag().getFreeCellNum(), the<RoleManager>().getProp(RoleProp::cellNum) - 3);

    Ref<ItemData> pile = bag().getBagDataByPos(7);
    change({item(Stone, 7, 29)});
    EXPECT_EQ(pile->getCount(), 29) << "records are live";
    // A record with item id 0 says that the cell is empty now. The pile is dropped from the bag
    // without its count being touched, so the Ref held here still reads 29.
    change({item(0, 7, 0)});
    EXPECT_EQ(bag().getBagDataByPos(7), nullptr);
    EXPECT_EQ(pile->getCount(), 29) << "whoever holds one keeps it";
}

TEST_F(Items, SortingPutsTheWholeBagInOrder) {
    change({item(Stone, 9, 5), item(Sword, 30)});
    std::string order;
    // The size is read inside the listener to prove that the new order is complete when the event
    // goes out, and not only when the end event follows.
    hear(EventName::BAG_ITEMS_SORT_EVENT, [&] { order += "sorted " + std::to_string(bag().getBagItems().size()); });
    hear(EventName::BAG_ITEMS_SORT_END_EVENT, [&] { order += ", done"; });
    Ref<ItemData> sword = bag().getBagDataByPos(30);
    // The keys are the new cells. The sword moves from 30 to 1 and the stones from 9 to 2; the
    // existing ItemData objects are moved rather than replaced, which the Ref taken before shows.
    push(GCBagSortRsp{{{1, item(Sword, 1)}, {2, item(Stone, 2, 5)}}});
    EXPECT_EQ(order, "sorted 2, done");
    EXPECT_EQ(sword->getPos(), 1) << "a hint that shows it still wears it";
    EXPECT_EQ(bag().getBagDataByPos(30), nullptr);
    push(GCBagSortRsp{});
    EXPECT_EQ(bag().getBagItems().size(), 2u) << "that was the warehouse, which is empty";
}

TEST_F(Items, WearingAndTakingOff) {
    change({item(Sword, 1)});
    ItemId worn = 0;
    hear<ItemId>(EventName::EQUIP_GET_ACTION_MODULE_DRESS_EQUIP, [&](ItemId itemId) { worn = itemId; });
    // The answer holds two records: what is in the slot now, and what the bag cell holds after the
    // exchange. Id 0 at cell 1 means that nothing was worn before, so the cell is left empty.
    push(GCDressEquipRsp{item(Sword, GameDef::WEAPON, 1, GameDef::BAGTYPE_EQUIP), item(0, 1, 0)});
    EXPECT_EQ(worn, Sword);
    EXPECT_EQ(bag().getEquipByPos(GameDef::WEAPON)->getItemId(), Sword);
    EXPECT_TRUE(bag().getBagItems().empty());
    EXPECT_TRUE(bag().getEquipChangeList().contains(GameDef::WEAPON));
    push(GCUndressEquipRsp{GameDef::WEAPON, item(Sword, 5)});
    EXPECT_EQ(bag().getEquipByPos(GameDef::WEAPON), nullptr);
    EXPECT_EQ(bag().getBagDataByPos(5)->getItemId(), Sword);

    constexpr ItemId FlyingSword = 0x141053C0;
    // The slot is computed from the id. The undress answer below names a slot and the returned
    // item but no container, so the manager has to find out by itself that this piece was not in
    // the ordinary equipment.
    int slot = ObjType::slotOf(FlyingSword);
    change({item(FlyingSword, slot, 1, GameDef::BAGTYPE_Fly_EQUIP)});
    push(GCUndressEquipRsp{slot, item(FlyingSword, 6)});
    EXPECT_EQ(bag().getEquipData(GameDef::BAGTYPE_Fly_EQUIP, slot), nullptr);
}

// Intensifying and gems belong to the slot and not to the sword. Both are done with Sword worn,
// then BetterSword takes its place and must show level 12 and the gem in hole 2.
TEST_F(Items, WhatIsMadeOfASlotStaysWithIt) {
    wear(Sword, GameDef::WEAPON);
    ItemRecord sword = item(Sword, GameDef::WEAPON, 1, GameDef::BAGTYPE_EQUIP);
    push(GCIntensifyEquipRsp{.equip = sword, .intensifyLevel = 12, .intensifyExp = 3});
    push(GCAddEquipGemRsp{GameDef::WEAPON, 2, RedGem});
    wear(BetterSword, GameDef::WEAPON);
    const ItemData& worn = *bag().getEquipByPos(GameDef::WEAPON);
    EXPECT_EQ(worn.getEqstreData().intensifyLevel, 12);
    EXPECT_EQ(worn.getEqstreData().gemMap.at(2), RedGem);
    EXPECT_EQ(the<EquipManager>().getEquipNameWithIntenLevel(worn), "落霞剑+12");
    // The single RedGem accounts for the whole sum, so it counts as level 3.
    EXPECT_EQ(the<EquipManager>().getTotalGemLevel(), 3);
    // A tier is looked up by the total reached. Even a total as large as 99999 yields a tier, here
    // 8, and not an error or nothing.
    EXPECT_EQ(the<EquipManager>().getTierByTotal(99, EquipManager::Intensify), 1);
    EXPECT_EQ(the<EquipManager>().getTierByTotal(99999, EquipManager::Gem), 8);
    push(GCDecEquipGemRsp{GameDef::WEAPON, 2});
    EXPECT_TRUE(worn.getEqstreData().gemMap.empty());
}

TEST_F(Items, ComparesWithWhatIsWorn) {
    using State = BagManager::EquipState;
    // These four are never put into the bag. The check needs only the item itself and what is worn
    // in its slot at that moment, which is why the same object changes from Better to Worse below.
    ItemData old(item(Sword, 1)), better(item(BetterSword, 2)), foreign(item(Staff, 3)), stone(item(Stone, 4));
    EXPECT_EQ(bag().checkEquipState(old).state, State::Better) << "than nothing";
    wear(BetterSword, GameDef::WEAPON);
    EXPECT_EQ(bag().checkEquipState(old).state, State::Worse);
    EXPECT_EQ(bag().checkEquipState(better).state, State::Same);
    EXPECT_EQ(bag().checkEquipState(foreign).state, State::NotForMe);
    EXPECT_EQ(bag().checkEquipState(stone).state, State::None);

    wear(Sword, GameDef::WEAPON);
    EXPECT_TRUE(bag().isBetterEquip(better));
    // Lowering the level to 20 is enough to flip the answer, as the sword asks for 50. Being
    // stronger does not suffice; the player must also be able to wear it.
    push(GCPlayerDataUpdata{.baseAttr = {{RoleProp::level, 20}}});
    EXPECT_FALSE(bag().isBetterEquip(better)) << "he can't wear it yet";
    EXPECT_EQ(bag().whyNotUsable(better), "达到50级后才能使用");
}

TEST_F(Items, IdsTellWhatTheyAre) {
    // The answers line up with the hex digits of the id: 06 is the slot, the following 1 the
    // career, 4 the quality, and 1E, thirty in decimal, gives step 3. No table is needed for that.
    EXPECT_EQ(BagManager::getEquipPos(0x106141E0), 6);
    EXPECT_EQ(BagManager::getEquipCareer(0x106141E0), 1);
    EXPECT_EQ(BagManager::getEquipQuality(0x106141E0), 4);
    EXPECT_EQ(BagManager::getEquipLevel(0x106141E0), 3) << "the step is a tenth of the level";
    EXPECT_EQ(BagManager::getEquipPos(Stone), 0);
    struct Case {
        ItemId id;
        bool (*is)(ItemId);
        bool expected;
    };
    // The first id appears twice because a soldier's piece is also equipment in general, whereas
    // an ordinary sword is not a soldier's. Money comes in two id ranges, so there is one case for
    // each.
    for (auto [id, is, expected] : {Case{0x1F300000, ObjType::isSoldierEquip, true},
                                    {0x1F300000, ObjType::isEquip, true},
                                    {Sword, ObjType::isSoldierEquip, false},
                                    {0xA0300001, ObjType::isMoney, true},
                                    {0x20000001, ObjType::isMoney, true},
                                    {0x21000004, ObjType::isSoldier, true},
                                    {RedGem, ObjType::isGem, true},
                                    {0x20A00001, ObjType::isFashion, true}})
        EXPECT_EQ(is(id), expected) << std::hex << id;
    // The ids of growth equipment must stay outside the range of ordinary equipment, or the two
    // kinds would be mixed up. The whole table is checked, so a new row with an id from the wrong
    // range fails here.
    for (auto& [itemId, row] : require<GrowthEquipConfig>()) {
        EXPECT_TRUE(ObjType::isGrowthEquip(ItemId(itemId.number)));
        EXPECT_FALSE(ObjType::isEquip(ItemId(itemId.number)));
    }
}

// What tables refer to must be there.
TEST_F(Items, TheTablesHoldTogether) {
    // Id 0 stands for "no item" in the tables and passes. Everything else needs a row that getCfg
    // can find.
    auto known = [&](ItemId itemId) { return itemId == 0 || bag().getCfg(itemId); };
    for (auto& [itemId, row] : require<ItemConfig>()) {
        EXPECT_FALSE(row.name.empty()) << std::hex << itemId.number;
        EXPECT_TRUE(row.quality >= 1 && row.quality <= 8) << row.name;
    }
    for (auto& [key, row] : require<ShopConfig>()) EXPECT_TRUE(known(row.itemId)) << row.name;
    for (auto& [key, row] : require<GemConfig>()) EXPECT_TRUE(known(ItemId(key.number))) << row.name;
    // Two references hang on one row: its key must be an item, and buyCost must be a key of the
    // shop table.
    for (auto& [key, row] : require<ShouhuConfig>())
        EXPECT_TRUE(known(ItemId(key.number)) && require<ShopConfig>().find(row.buyCost)) << row.type;
    for (auto& [key, row] : require<GrowthvaryConfig>()) EXPECT_TRUE(known(row.costItem.itemId)) << row.name;
    for (auto& [key, row] : require<GrowthEquipConfig>()) EXPECT_TRUE(known(ItemId(key.number))) << key.number;
    for (auto& [key, row] : require<GrowthConfig>())
        for (ItemId pill : {row.growthDanItemId, row.qualityDanItemId, row.item2.itemId})
            EXPECT_TRUE(known(pill)) << key.number;
}

TEST_F(Items, TimeRunsOut) {
    std::int64_t now = the<SchedulerCaller>().getServerTime();
    // One number has three readings: 0 never runs out, a small one is a duration, and a large one
    // is a point in server time. The moment itself already counts as expired, so now is invalid
    // and now + 1 is not.
    EXPECT_FALSE(bag().checkItemInvalid(0));
    EXPECT_FALSE(bag().checkItemInvalid(now + 1));
    EXPECT_TRUE(bag().checkItemInvalid(now));
    EXPECT_FALSE(bag().checkItemInvalid(3600)) << "that is how long it lasts";
    EXPECT_EQ(bag().getItemLeftTimeDesc(0), std::nullopt);
    // 90000 seconds are 86400 for the day and 3600 for the hour.
    EXPECT_EQ(bag().getItemLeftTimeDesc(90000), "1天1时");
    EXPECT_EQ(bag().getItemLeftTimeDesc(now - 5), "已过期");
    EXPECT_EQ(bag().getItemCanUseTimeDesc(now + 65), "1分5秒后可以使用");
}

// Notices come one after another.
TEST_F(Items, NoticesOfRareThingsAndOfThoseThatRunOut) {
    std::vector<std::string> opened;
    hear<OpenScreenEvent>(EventName::OPEN_SCREEN, [&](const OpenScreenEvent& screen) { opened.push_back(screen.key); });
    constexpr ItemId Fox = 0x20700001, Ticket = 0x20020002;
    ItemRecord first = item(Fox, 1), second = item(Fox, 2), ending = item(Ticket, 3);
    first.isGet = second.isGet = true;
    // Without its own sId the second fox would look like the first one, since item() derives the
    // same number for both.
    second.sId = 5;
    ending.vanishTime = the<SchedulerCaller>().getServerTime() + 600;
    change({first, second, ending});
    // The same record once more must not open a second notice for a ticket that has one already.
    change({ending});
    // Two foxes have come but only one notice is open; the other waits. Taking the first away
    // opens the third screen, and after that both queues are empty, so the last two removals open
    // nothing.
    EXPECT_EQ(opened, (std::vector<std::string>{"ItemRareTips", "ItemVanishTips"}));
    bag().removeRareData(bag().getBagDataByPos(1));
    EXPECT_EQ(opened.size(), 3u);
    bag().removeRareData(bag().getBagDataByPos(2));
    bag().removeVanishData(bag().getBagDataByPos(3));
    EXPECT_EQ(opened.size(), 3u);
}

TEST_F(Items, HintsAboutBetterThingsWaitForOneAnother) {
    std::vector<ItemId> opened;
    hear<OpenScreenEvent>(EventName::OPEN_SCREEN, [&](const OpenScreenEvent& screen) {
        if (auto* hint = screen.loadData.find<ItemHintData>()) opened.push_back(hint->itemData->getItemId());
    });
    int outdone = 0;
    hear(EventName::BETTER_EQUIP_GETTED, [&] { ++outdone; });
    constexpr ItemId Helmet = 0x102120A0;
    change({item(Sword, 1), item(BetterSword, 2), item(Helmet, 3)});
    auto& hints = the<ElevateTipsManager>();
    // Cell 1 opens the hint, cell 2 outdoes it, cell 1 again is weaker and changes nothing, and
    // cell 3 is of another type and has to wait. That makes one BETTER_EQUIP_GETTED and two types
    // in store.
    for (int pos : {1, 2, 1, 3})
        hints.pushBetterEequipt(*bag().getBagDataByPos(pos), bag().isGoodThings(*bag().getBagDataByPos(pos)).gain);
    EXPECT_EQ(opened, std::vector<ItemId>{Sword});
    EXPECT_EQ(outdone, 1) << "only the best one counts";
    EXPECT_EQ(hints.getBetterEquipCount(), 2);
    // Sword and BetterSword share a type, so this removes the hint that BetterSword has taken
    // over. The helmet is next in line and opens.
    hints.removeBetterEquip(hints.getBetterThingsType(Sword));
    EXPECT_EQ(opened, (std::vector<ItemId>{Sword, Helmet}));
}

TEST_F(Items, TheForgeSeesWhatCanBeMade) {
    auto& forge = the<ForgeManager>();
    auto& red = the<RedPointManager>();
    constexpr int ForgeIcon = 162;
    EXPECT_FALSE(forge.checkCanForgeWidget());
    wear(Sword, GameDef::WEAPON);
    change({item(BlueGem, 2)});
    EXPECT_TRUE(forge.checkCanForgeWidget());
    EXPECT_EQ(forge.getRedRedState(ForgeManager::type_intensify), std::set<int>{GameDef::WEAPON});
    EXPECT_TRUE(red.isIconMarked(ForgeIcon));
    EXPECT_EQ(the<ElevateTipsManager>().getShowTipsCfgList().size(), 1u);
    // The mark is set by hand, without any rune, because the list of tips follows the marks of the
    // icons.
    red.markIcon(ENUM::ICON_ID::RUBBLES, true);
    EXPECT_EQ(the<ElevateTipsManager>().getShowTipsCfgList().size(), 2u) << "runes can be raised, too";
    red.markIcon(ENUM::ICON_ID::RUBBLES, false);
    EXPECT_EQ(the<ElevateTipsManager>().getShowTipsCfgList().size(), 1u);
    push(GCIntensifyEquipRsp{.equip = item(Sword, GameDef::WEAPON, 1, GameDef::BAGTYPE_EQUIP), .intensifyLevel = 40});
    EXPECT_FALSE(forge.checkCanForgeWidget()) << "as far as its quality allows";
    EXPECT_FALSE(red.isIconMarked(ForgeIcon));

    EXPECT_FALSE(forge.checkCanGemMountWidget()) << "weapons take red gems";
    // Cell 2 is overwritten, so the blue gem is gone and the red one is the only gem in the bag.
    // The same trick brings in the better gem at the end.
    change({item(RedGem, 2)});
    EXPECT_TRUE(forge.checkCanGemMountWidget());
    push(GCPlayerDataUpdata{.baseAttr = {{RoleProp::vipLevel, 0}}});
    // Without VIP level two holes are open. Once both hold a RedGem, another of the same level is
    // no gain; only a further hole or a higher gem brings the mark back.
    for (int hole : {1, 2}) push(GCAddEquipGemRsp{GameDef::WEAPON, hole, RedGem});
    EXPECT_FALSE(forge.checkCanGemMountWidget()) << "all open holes hold as good ones";
    push(GCPlayerDataUpdata{.baseAttr = {{RoleProp::vipLevel, 5}}});
    wait(3); // one kind of red dots a second
    EXPECT_FALSE(forge.getRedRedState(ForgeManager::type_gemmounting).empty())
        << "the sixth one opens with the VIP level";
    push(GCPlayerDataUpdata{.baseAttr = {{RoleProp::vipLevel, 0}}});
    change({item(RedGem + 1, 2)});
    EXPECT_TRUE(forge.checkCanGemMountWidget());
}

TEST_F(Items, GrowthSystems) {
    auto& growth = the<GrowthSystemManager>();
    constexpr int Mount = GrowthSystemType::E_MOUNT;
    constexpr ItemId MountPill = 0x20820002, MountStone = 0x20050001;
    push(GCGrowthSystemRsp{{{.type = Mount, .level = 10, .growthDan = 12, .practice = 10}}});
    EXPECT_EQ(growth.getSystemLevel(Mount), 10);
    EXPECT_EQ(growth.getSystemLevel(GrowthSystemType::E_CAPE), 0);
    EXPECT_EQ(growth.getCfg(Mount, 101), nullptr);
    EXPECT_GE(growth.getSkillNewCfg(Mount).size(), 5u);
    EXPECT_FALSE(growth.checkPartnerRedwidMount());
    change({item(MountPill, 1, 50)});
    // The smaller of two numbers counts: 50 pills lie in the bag, but 15 - 12 = 3 may still be
    // used.
    EXPECT_EQ(growth.getCanUseGrowthDanNun(MountPill), 3) << "of 15 that count, 12 are taken";
    EXPECT_TRUE(growth.checkPartnerRedwidMount());
    // The bag keeps its 50 pills here. The mark goes out only because the limit of 15 is reached.
    push(GCUseGrowthDanNotify{Mount, 15});
    EXPECT_FALSE(growth.checkPartnerRedwidMount());
    change({item(MountStone, 2, 5)});
    EXPECT_TRUE(growth.isGrowthSystemUpgarde(Mount));
    push(GCUpgradeGrowthRsp{.growthType = Mount, .resualt = 1, .level = 100});
    EXPECT_FALSE(growth.isGrowthSystemUpgarde(Mount)) << "it is at the top";

    // The first row of the table serves as the sample, so type and slot are read from it and not
    // written down here. The record for cell 1 empties the place where the pills lay.
    auto& [saddleId, cfg] = *require<GrowthEquipConfig>().begin();
    ItemRecord saddle = item(ItemId(saddleId.number), cfg.dressPos, 1, 0), left = item(0, 1, 0);
    push(GCDressGrowthEquipRsp{cfg.growthType, saddle, left});
    EXPECT_EQ(growth.getEquipDataByPos(cfg.growthType, cfg.dressPos)->getItemId(), saddle.itemId);
    EXPECT_EQ(bag().getBagDataByPos(1), nullptr) << "it has left the bag";
    EXPECT_TRUE(growth.isEquipSmelt(ItemData(saddle)));
    // Ten stars make a tier and tiers count from one: 25 is two full tiers and five stars, hence
    // the third tier.
    EXPECT_EQ(GrowthSystemManager::getDetailLevel(25), "3阶5星");
}

TEST_F(Items, SkinsThatCanBeHad) {
    constexpr int PetSkin = 14, Snowball = 401;
    push(GCGrowthSystemRsp{{{.type = GrowthSystemType::E_PET, .level = 10}}});
    // 49 and 50 lie on both sides of the price. After the activation the 50 are still there, yet
    // the mark goes, because a skin that is owned already is not offered again.
    change({item(0x20600001, 1, 49)});
    EXPECT_FALSE(the<SkinManager>().checkSkinRedWidByRedType(true, PetSkin));
    change({item(0x20600001, 1, 50)});
    EXPECT_TRUE(the<SkinManager>().checkSkinRedWidByRedType(true, PetSkin));
    push(GCActivateVaryNotify{GrowthSystemType::E_PET, Snowball});
    EXPECT_FALSE(the<SkinManager>().checkSkinRedWidByRedType(true, PetSkin));
}

TEST_F(Items, RunesMoveBetweenBagAndSet) {
    auto& runes = the<RubblesManager>();
    constexpr ItemId Fire = 0x20500101, Water = 0x20500202;
    push(GCRubbleDataRsp{{{.itemId = Water, .pos = 4, .level = 1}},
                         {{RubblesManager::OwnSet, {{.itemId = Fire, .pos = 1, .level = 2}}}}});
    // Only the two positions are sent, so the manager itself has to swap: Water goes from cell 4
    // to slot 1, Fire from slot 1 to cell 4.
    push(GCWearRubbleRsp{.srcPos = 4, .dstPos = 1});
    EXPECT_EQ(runes.getAwakeRubbles().at(1)->getItemId(), Water);
    EXPECT_EQ(runes.getBagRubbleList().at(4)->getItemId(), Fire) << "what was in the slot lies there now";
    push(GCUpgradeRubbleRsp{.dstPos = 1, .level = 3});
    EXPECT_EQ(runes.getAwakeRubbles().at(1)->getLevel(), 3);
    push(GCUnloadRubbleRsp{.srcPos = 9, .dstPos = 1});
    EXPECT_TRUE(runes.getAwakeRubbles().empty());
    EXPECT_EQ(runes.getBagRubbelsCount(), 2);
    // The mark needs both an empty socket and a rune in the bag. Losing cells 4 and 9, the last
    // two runes, therefore puts it out although the set is still empty.
    EXPECT_TRUE(runes.checkRubblesRedWid()) << "a socket is empty";
    push(GCRubbleLoseNotify{{4, 9}});
    EXPECT_FALSE(runes.checkRubblesRedWid());
    EXPECT_EQ(RubblesManager::getRubblesAttrDesc(runes.getRuneCfg(Fire)->attr[0]), "攻击 +210");
}

TEST_F(Items, SellsInOneGoWhatMayBeSoldSo) {
    wear(Sword, GameDef::WEAPON);
    change({item(Sword, 1), item(Stone, 2, 5), item(BetterSword, 3)});
    auto sales = bag().getBagOnkeyRecycleMap();
    // Of three things one is left: the second Sword is no better than the worn one. Stone is not
    // included, and BetterSword is kept as an improvement. An ASSERT, because at(1) would throw on
    // an empty map.
    ASSERT_EQ(sales.size(), 1u) << "nothing better than what he wears";
    EXPECT_EQ(sales.at(1).money, 240);
}

} // namespace
} // namespace zk
