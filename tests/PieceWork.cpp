/*
 * Works the forge pages that change one piece at a time, by enchanting, levels, refining and
 * washing, and the list from which the piece is chosen. SetUp() enters the game and opens the
 * pages' functions; show() then opens a page, often at a given bag and place. Tests prepare a case
 * in the server's item records. The client has its own copy of these, so a change reaches it with
 * changeItem() or another message, or when the connection is made anew. Results are read from the
 * client's bag, the texts on the screen and the requests sent.
 */
#include "events/Forge.h"
#include "loaddata/Forge.h"
#include "loaddata/Main.h"
#include "loaddata/Shop.h"
#include "module/LayerManager.h"
#include "module/modules/ForgeModule/BagPanel.h"
#include "practice/PracticeServer.h"
#include "protocol/Bag.h"
#include "protocol/Forge.h"
#include "protocol/ObjType.h"
#include "state/item/BagManager.h"
#include "state/item/EquipManager.h"
#include "state/item/ForgeManager.h"
#include "state/player/RoleManager.h"
#include "support/PlayerTest.h"

namespace zk {
namespace {

using Forge = ForgeManager;

// The pages that work on one piece, which is chosen in the list at their right, and the one for smelting.
class PieceWork : public PlayerTest {
protected:
    static constexpr ItemId Stone = 0x20030002, FineStone = 0x20E26002;
    static constexpr int Flying = GameDef::BAGTYPE_Fly_EQUIP, FlySword = 0x41, FlyCrown = 0x42, FlyRobe = 0x44;

    void SetUp() override {
        startsWith({"Forge", "FlyEquip", "Smelt"});
        open("NetState"); // a lost connection comes back
        enterGame();
        GCUpdataFuncRsp functions;
        // Takes every number between the two pages, so the page numbers have to follow one another
        // without a gap.
        for (int page = Forge::type_intensify; page <= Forge::type_equiplevel; ++page)
            functions.funcState.push_back({Forge::openFunction(Forge::typeList(page)), 1});
        push(functions);
    }
    void show(ForgeData data) {
        ASSERT_TRUE(open(data));
        wait(.6);
    }
    // The server's side of the hero, whereas at() below reads the client's. After a change here
    // the client shows the old state until it is told.
    PracticePlayer& me() { return *server().player(); }
    std::int64_t power() { return the<RoleManager>().getHumanData()->getPower(); }
    // The result is dereferenced at once, so the place must hold a piece.
    const ItemData& at(int bagType, int pos) { return *the<BagManager>().getEquipData(bagType, pos); }
};

// ---- enchanting

TEST_F(PieceWork, AFlyingPieceIsEnchantedWithOthersOfItsKind) {
    show({.openPage = Forge::type_enchant});
    shot("forge-enchant");
    EXPECT_TRUE(sees("魔化属性预览"));
    EXPECT_TRUE(sees("1级套装"));
    std::int64_t before = power();
    tap("魔化", 2); // the first one is the tab
    waitFor("魔化成功！");
    // No place was given to show(), so the page chose the piece itself. That is why all flying
    // pieces are looked through, and one of them must have special attributes now.
    int enchanted = 0;
    for (const ItemData* piece : the<Forge>().getFlyEquipList()) enchanted += !piece->getSpecialAttrList().empty();
    EXPECT_EQ(enchanted, 1);
    EXPECT_GT(power(), before);
    shot("forge-enchant-done");
}

TEST_F(PieceWork, EnchantingSpendsNoWashedPieceWhileThereAreOthers) {
    // The sword he wears gives the item id by which its likes are found in the bag.
    ItemId sword = at(Flying, FlySword).getItemId();
    auto& bag = me().items[GameDef::BAGTYPE_BAG];
    auto washed = std::ranges::find(bag, sword, [](const auto& entry) { return entry.second.itemId; });
    ASSERT_NE(washed, bag.end());
    // The first match is made the washed one, so that taking pieces simply in their order would
    // spend it.
    washed->second.levelAttrList = {{.key = 1, .value = 212}};
    me().changeItem(washed->second, 1);
    int pos = washed->first;
    wait(.1);
    show({.openPage = Forge::type_enchant, .bagType = Flying, .bagPos = FlySword});
    tap("魔化", 2);
    waitFor("魔化成功！");
    EXPECT_TRUE(the<BagManager>().getBagDataByPos(pos)) << "the first of three, two of which were needed";
    EXPECT_EQ(the<BagManager>().getItemCount(sword), 1);
}

TEST_F(PieceWork, APieceThatHasAdvancedIsNotSaidToBeEnchanted) {
    show({.openPage = Forge::type_enchant});
    // The same kind of answer that enchanting gets, but for the bracelet he wears. The page must
    // look at the piece in it before it speaks of success.
    push(GCEquipAdvanceRsp{*me().itemAt(GameDef::BAGTYPE_EQUIP, GameDef::SHOUZHUO)}); // from the page before
    wait(.1);
    EXPECT_FALSE(sees("魔化成功！"));
}

TEST_F(PieceWork, WithTooFewPiecesTheWaysToThemAreShown) {
    // Takes the place of the popup, so that openedWith() can read what it was to show.
    standIn({SourcePopData::key});
    show({.openPage = Forge::type_enchant, .bagType = Flying, .bagPos = FlyRobe});
    EXPECT_TRUE(sees("0/1")) << "one of two lies in the bag";
    forgetSent();
    tap("魔化", 2);
    EXPECT_EQ(openedWith<SourcePopData>().itemId, at(Flying, FlyRobe).getItemId());
    EXPECT_EQ(sent<CGEquipAdvanceReq>(), 0);
    me().addItem(at(Flying, FlyRobe).getItemId(), 1);
    wait(.1);
    EXPECT_FALSE(sees("0/1")) << "he has got another one";
}

TEST_F(PieceWork, ABoundMaterialBindsThePieceAndAsksFirst) {
    for (auto& [pos, item] : me().items[GameDef::BAGTYPE_BAG])
        if (item.itemId == at(Flying, FlyCrown).getItemId()) {
            // 0 stands for bound: with it the page asks about bound material, and the enchanted
            // piece ends up with 0 too.
            item.bind = 0;
            me().changeItem(item, 1);
        }
    wait(.1);
    show({.openPage = Forge::type_enchant, .bagType = Flying, .bagPos = FlyCrown});
    tap("魔化", 2);
    EXPECT_TRUE(sees("进阶材料含有绑定仙器"));
    // Nothing may be sent before he has agreed.
    EXPECT_EQ(sent<CGEquipAdvanceReq>(), 0);
    tap("确定");
    waitFor("魔化成功！");
    EXPECT_EQ(at(Flying, FlyCrown).getBind(), 0);
}

TEST_F(PieceWork, WhatIsMadeOfAPieceGoesToAnotherOne) {
    me().itemAt(GameDef::BAGTYPE_EQUIP, GameDef::SHOUZHUO)->burnishMap = {{1, 2}};
    ItemId bracelet = me().itemAt(GameDef::BAGTYPE_EQUIP, GameDef::SHOUZHUO)->itemId;
    // 0 means that none was found, which the ASSERT below relies on. If several match, the last
    // one is taken.
    int pos = 0;
    for (const auto& [place, item] : me().items[GameDef::BAGTYPE_BAG])
        if (item.itemId == bracelet) pos = place;
    ASSERT_TRUE(pos);
    std::int64_t before = power();
    // Moves the refinement from the worn bracelet to the one in the bag.
    auto give = [&] {
        the<MsgManager>().request(
            CGTransEquipIntensifyReq{GameDef::BAGTYPE_EQUIP, GameDef::SHOUZHUO, GameDef::BAGTYPE_BAG, pos});
        wait(.2);
    };
    give();
    EXPECT_EQ(at(GameDef::BAGTYPE_BAG, pos).getBurnishMap(), (std::map<int, int>{{1, 2}}));
    EXPECT_TRUE(at(GameDef::BAGTYPE_EQUIP, GameDef::SHOUZHUO).getBurnishMap().empty());
    EXPECT_EQ(at(GameDef::BAGTYPE_BAG, pos).getBind(), 0);
    EXPECT_LT(power(), before) << "he no longer wears it";
    // The worn one is empty by now; a second transfer must not overwrite what the other has with
    // nothing.
    give();
    EXPECT_EQ(at(GameDef::BAGTYPE_BAG, pos).getBurnishMap(), (std::map<int, int>{{1, 2}})) << "nothing to give";
}

// ---- equipment levels

TEST_F(PieceWork, LevelsRiseUntilTheMoneyEnds) {
    // Enough for two rises and 10 over, which doesn't pay for a third. So the weapon stops at
    // level 2 after two requests.
    std::int64_t price = the<Forge>().getEquipLevelCost(1) + the<Forge>().getEquipLevelCost(2);
    me().setProp(RoleProp::tael, price + 10);
    wait(.1);
    show({.openPage = Forge::type_equiplevel});
    shot("forge-equip-level");
    std::int64_t before = power();
    tap("一键升级");
    // The button changes its words while the raising runs, so the words tell whether it does.
    EXPECT_TRUE(sees("停止升级"));
    EXPECT_TRUE(comes([&] { return sees("一键升级"); }, 10)) << "it stops by itself";
    EXPECT_EQ(at(GameDef::BAGTYPE_EQUIP, GameDef::WEAPON).getEquipLevel(), 2);
    EXPECT_EQ(sent<CGGrowLevelEquipReq>(), 2);
    EXPECT_GT(power(), before);
}

TEST_F(PieceWork, ARefusalEndsTheRaising) {
    show({.openPage = Forge::type_equiplevel});
    // Without answers the raising hangs after its first request. The pushed error then plays the
    // refusal, and the button must change back at once.
    server().silent = true;
    tap("一键升级");
    EXPECT_TRUE(sees("停止升级"));
    push(GCError{3});
    EXPECT_FALSE(sees("停止升级"));
}

TEST_F(PieceWork, NoPieceRisesAboveItsWearer) {
    // A piece at its wearer's level is at the limit. With plenty of money the level is the one
    // reason left to refuse, and the client does so without a request.
    me().itemAt(GameDef::BAGTYPE_EQUIP, GameDef::WEAPON)->equipLevel = me().role.level;
    me().changeItem(*me().itemAt(GameDef::BAGTYPE_EQUIP, GameDef::WEAPON), 1);
    me().setProp(RoleProp::tael, 10'000'000);
    wait(.1);
    show({.openPage = Forge::type_equiplevel});
    tap("升级", 2);
    EXPECT_TRUE(sees("装备等级不能超过角色等级"));
    EXPECT_EQ(sent<CGGrowLevelEquipReq>(), 0);
}

// ---- refining

TEST_F(PieceWork, RefiningTakesTheMaterialOfEachAttribute) {
    standIn({SourcePopData::key});
    ItemId ofLife = the<Forge>().getRefineMaterialItemId(3);
    int held = the<BagManager>().getItemCount(ofLife);
    show({.openPage = Forge::type_equipRefine});
    shot("forge-refine");
    // The button is tapped by its position, so a change in the page's layout needs a new point
    // here.
    Point life{640 - 54 - 167 + 200, 360 - 24 + 40};
    tapAt(life);
    wait(.3);
    EXPECT_EQ(the<BagManager>().getItemCount(ofLife), held - 1);
    EXPECT_TRUE(sees("生命: 800"));
    // One was used above, so held - 1 are what is left. The next tap then finds none and shows the
    // ways to get more.
    me().takeItem(ofLife, held - 1);
    wait(.1);
    tapAt(life);
    EXPECT_EQ(openedWith<SourcePopData>().itemId, ofLife);
}

TEST_F(PieceWork, MaterialsAreCountedAnewAfterALostConnection) {
    show({.openPage = Forge::type_equipRefine});
    ASSERT_TRUE(sees("15"));
    for (auto& [pos, item] : me().items[GameDef::BAGTYPE_BAG])
        if (item.count == 15) item.count = 17; // he hasn't heard of them
    // The new count can reach the client only when it gets the bag again after the cut; 17 on the
    // page shows that the page was redrawn as well.
    cut();
    wait(3);
    EXPECT_TRUE(sees("17"));
}

TEST_F(PieceWork, WhatCanNeverBeRefinedSaysSo) {
    ItemRecord& helmet = *me().itemAt(GameDef::BAGTYPE_EQUIP, GameDef::HELMET);
    // Guards the test's premise: if he started with a helmet of another quality, the refusal below
    // would prove nothing.
    ASSERT_EQ(ObjType::qualityOf(helmet.itemId), 3);
    show({.openPage = Forge::type_equipRefine, .bagType = GameDef::BAGTYPE_EQUIP, .bagPos = GameDef::HELMET});
    tap("立即精炼");
    EXPECT_TRUE(sees("该品质装备不可以精练"));
}

TEST_F(PieceWork, AutomaticRefiningEndsWithTheMaterial) {
    standIn({SourcePopData::key});
    for (int kind : {1, 2, 3}) {
        ItemId material = the<Forge>().getRefineMaterialItemId(kind);
        // Leaves three of the first kind and none of the others: with 15 held, 12 are taken. So
        // three requests go out before the ways to the material are shown.
        me().takeItem(material, the<BagManager>().getItemCount(material) - (kind == 1 ? 3 : 0));
    }
    wait(.1);
    show({.openPage = Forge::type_equipRefine});
    tap("自动精炼");
    wait(.2);
    EXPECT_TRUE(sees("停止"));
    EXPECT_TRUE(comes([&] { return sees("自动精炼"); }, 10));
    EXPECT_EQ(sent<CGEquipBurnishReq>(), 3);
    EXPECT_EQ(openedWith<SourcePopData>().itemName, "精炼石");
    shot("forge-refine-done");
}

TEST_F(PieceWork, AutomaticRefiningEndsWithItsPiece) {
    std::vector<const ItemData*> pieces;
    // Just pieces that can be refined more than once, as otherwise the run could end by itself
    // before he looks at another one.
    for (const ItemData* worn : the<Forge>().getNormalEquipList(the<BagManager>().getEquips()))
        if (the<Forge>().getEquipRefineMax(*worn) > 1) pieces.push_back(worn);
    ASSERT_GT(pieces.size(), 1u);
    show({.openPage = Forge::type_equipRefine, .bagType = GameDef::BAGTYPE_EQUIP, .bagPos = pieces[0]->getPos()});
    tap("自动精炼");
    wait(.1);
    // Chooses another piece in the midst of the run. The run must stop, and the last request must
    // still be for the first piece.
    tap(the<EquipManager>().getEquipName(*pieces[1]));
    wait(2);
    EXPECT_TRUE(sees("自动精炼"));
    EXPECT_EQ(last<CGEquipBurnishReq>().equipPos, pieces[0]->getPos()) << "nothing is spent on one that he looks at";
}

// ---- washing

TEST_F(PieceWork, WhatWashingBringsIsKeptOrDropped) {
    // Takes fine stones away, so that the wash is paid with plain ones, which are counted below.
    me().takeItem(FineStone, 2);
    show({.openPage = Forge::type_wash, .bagType = Flying, .bagPos = FlyRobe});
    shot("forge-wash");
    std::vector<ItemAttr> had = at(Flying, FlyRobe).getLevelAttrList();
    int stones = the<BagManager>().getItemCount(Stone);
    tap(findNamed("lock1"));
    tap(findNamed("lock3")); // the rare one
    // The third lock is refused, so the first and third attributes stay locked. They are the
    // indexes 0 and 2 below, which must come out of the wash unchanged.
    tap(findNamed("lock2"));
    EXPECT_TRUE(sees("最多只能锁定2条"));
    tap("洗练", 2);
    waitFor("洗练临时属性");
    shot("forge-wash-pending");
    const auto& rolled = at(Flying, FlyRobe).getTmAttrList();
    ASSERT_EQ(rolled.size(), had.size());
    EXPECT_EQ(rolled[0].value, had[0].value);
    EXPECT_EQ(rolled[2].value, had[2].value);
    EXPECT_EQ(the<BagManager>().getItemCount(Stone), stones - 2);
    // Copied now, since saving does away with the list that rolled refers to.
    std::int64_t kept = rolled[1].value;
    // A tap so soon after the result is ignored, and the attributes still wait. After a pause the
    // same tap saves them.
    tap("保存"); // was meant to wash
    wait(1);
    EXPECT_TRUE(sees("洗练临时属性"));
    tap("保存");
    wait(.3);
    EXPECT_EQ(at(Flying, FlyRobe).getLevelAttrList()[1].value, kept);
    EXPECT_FALSE(sees("洗练临时属性"));
}

TEST_F(PieceWork, WhatAWashBringsShowsAfterALostConnection) {
    me().takeItem(FineStone, 2);
    show({.openPage = Forge::type_wash, .bagType = Flying, .bagPos = FlyRobe});
    tap(findNamed("lock3")); // the rare one
    // Holds the answer back until after the cut. The delay is then taken off again, so that the
    // new connection can bring what the wash gave.
    server().delay = 60;
    tap("洗练", 2);
    wait(.3);
    cut();
    server().delay = 0;
    waitFor("洗练临时属性");
}

TEST_F(PieceWork, AWashTellsWhatItTakesFromTheSuit) {
    ItemRecord& robe = *me().itemAt(Flying, FlyRobe);
    // Three attributes of 212 are to be replaced by three of 201, so saving costs power. The page
    // has to say beforehand how much, and the same as really happens.
    robe.levelAttrList.assign(3, {.key = 1, .value = 212});
    robe.tmAttrList.assign(3, {.key = 1, .value = 201});
    me().changeItem(robe, 1);
    wait(1.5);
    std::int64_t power = the<RoleManager>().getHumanData()->getPower();
    show({.openPage = Forge::type_wash, .bagType = Flying, .bagPos = FlyRobe});
    // Collected before saving, as the words about the pending attributes go away with it.
    std::vector<std::string> words = texts();
    tap("保存");
    wait(1.5);
    std::string change = std::to_string(the<RoleManager>().getHumanData()->getPower() - power);
    EXPECT_EQ(std::ranges::count(words, "本次洗练后战力：" + change), 1) << change;
}

TEST_F(PieceWork, LocksEndWithThePieceThatHasThem) {
    show({.openPage = Forge::type_wash, .bagType = Flying, .bagPos = FlyRobe});
    tap(findNamed("lock1"));
    wait(.1);
    EXPECT_TRUE(sees("12/1"));
    ItemRecord& robe = *me().itemAt(Flying, FlyRobe);
    // A new serial makes it another piece in the same place. Locks belong to the piece and not the
    // place, so the text that came with the lock must go.
    robe.sId = server().newSerial();
    push(GCDressEquipRsp{.equip = robe});
    wait(.1);
    EXPECT_FALSE(sees("12/1"));
}

TEST_F(PieceWork, LeavingAWashAsksAndDropsIt) {
    show({.openPage = Forge::type_wash, .bagType = Flying, .bagPos = FlyRobe});
    tap("洗练", 2);
    EXPECT_TRUE(sees("当前有稀有洗炼属性")) << "nothing is locked";
    tap("确定");
    waitFor("洗练临时属性");
    // Another piece in the list and another page are both ways of leaving, and both ask.
    // Cancelling keeps what waits; agreeing drops it and then changes the page.
    tap("天罡剑"); // in the list
    EXPECT_TRUE(sees("确定要离开吗"));
    tap("取消");
    EXPECT_TRUE(sees("洗练临时属性"));
    tap("镶嵌"); // another page
    EXPECT_TRUE(sees("确定要离开吗"));
    tap("确定");
    wait(.5);
    EXPECT_TRUE(at(Flying, FlyRobe).getTmAttrList().empty());
    EXPECT_EQ(the<Forge>().getSelectedIndex(), Forge::type_gemmounting);
    tap("洗练");
    wait(.3);
    tap("镶嵌");
    wait(.3);
    EXPECT_EQ(the<Forge>().getSelectedIndex(), Forge::type_gemmounting) << "nothing waits, so nothing is asked";
}

TEST_F(PieceWork, MissingWashStonesAreOfferedOrBought) {
    standIn({ShopBuyAndSourceData::key});
    me().takeItem(FineStone, 2);
    // One stone is left where the wash needs two, so the purchase is offered for the one that is
    // missing.
    me().takeItem(Stone, the<BagManager>().getItemCount(Stone) - 1);
    wait(.1);
    show({.openPage = Forge::type_wash, .bagType = Flying, .bagPos = FlySword});
    EXPECT_TRUE(sees("首次洗练可激活三条属性"));
    tap("洗练", 2);
    EXPECT_TRUE(sees("洗练后无法存进仙盟仓库"));
    tap("确定");
    EXPECT_EQ(openedWith<ShopBuyAndSourceData>().buyNum, 1);
    EXPECT_EQ(sent<CGImmortallRefineReq>(), 0);
    close(ShopBuyAndSourceData::key);
    tap("自动购买");
    EXPECT_TRUE(sees("勾选自动购买后"));
    tap("确定");
    // Read after automatic buying is switched on and before the wash, so the difference of 15 is
    // the price of the missing stone.
    std::int64_t gold = the<RoleManager>().getProp(RoleProp::bindGold);
    wait(1);
    tap("洗练", 2);
    tap("确定");
    EXPECT_TRUE(comes([&] { return at(Flying, FlySword).getLevelAttrList().size() == 3; }, 5));
    EXPECT_EQ(the<RoleManager>().getProp(RoleProp::bindGold), gold - 15) << "as the shop sells it";
    shot("forge-wash-first");
}

TEST_F(PieceWork, WashExperienceIsBoughtUpToTheTop) {
    show({.openPage = Forge::type_wash});
    tap("提升");
    EXPECT_TRUE(sees("购买10点洗练经验"));
    tap("确定");
    waitFor("10/20");
    // The property counts from 0, so 10 is shown as LV11. That is the top, where the button for
    // raising is gone.
    me().setProp(RoleProp::immRefineLv, 10);
    wait(.1);
    show({.openPage = Forge::type_wash});
    close("Forge");
    show({.openPage = Forge::type_wash});
    EXPECT_TRUE(sees("LV11"));
    EXPECT_FALSE(sees("提升"));
}

// ---- the list

TEST_F(PieceWork, WithoutFlyingPiecesTheListSaysSo) {
    me().items[Flying].clear();
    // Clearing the server's map tells the client nothing, so its own places are emptied by hand.
    for (int slot : {FlySword, FlyCrown, FlyRobe, 0x49}) the<BagManager>().clearPlace(Flying, slot);
    for (int page : {Forge::type_wash, Forge::type_enchant}) {
        show({.openPage = page});
        EXPECT_TRUE(sees("您还没有可以"));
        // Both pages say that there is no piece, but the way to get one is offered just for
        // enchanting.
        EXPECT_EQ(sees("获得仙器"), page == Forge::type_enchant);
        shot(page == Forge::type_wash ? "forge-wash-none" : "forge-enchant-none");
        close("Forge");
    }
}

// It can list what the older pages work on, too.
TEST_F(PieceWork, FlyingPiecesHaveATabOfTheirOwn) {
    push(GCUpdataFuncRsp{{{380, 1}}});
    // A node of the test's own carries the list and owns the listener, as no forge page is open
    // here.
    Node* place = the<LayerManager>().getLayer(LAYER::FRAME_LAYER)->add<Node>()->pos(the<Scene>().centre());
    int told = 0;
    the<EventManager>().addEventListener<EquipKindEvent>(
        EventName::INTENSIFY_RESET, place, [&told](const EquipKindEvent& event) { told = event.selectType; });
    Ref<BagPanel> list = new BagPanel(place, Forge::type_intensify);
    list->load();
    list->setSelectEquipData(GameDef::BAGTYPE_EQUIP, GameDef::WEAPON);
    wait(.3);
    EXPECT_TRUE(sees("观星剑"));
    tap("仙器");
    wait(.3);
    EXPECT_EQ(told, GameDef::EQUIP_FLY);
    EXPECT_TRUE(sees("天罡剑"));
    // The 2 of defStep is the number of steps named in the text. The empty event further down has
    // showTips unset and so takes the figure away.
    SpineTipsEvent figure{.showTips = true, .imageName = "天罡剑", .defStep = 2};
    the<EventManager>().dispatchEvent(EventName::BAG_PANEL_SHOW_SPINE_TIPS, figure);
    wait(.1);
    EXPECT_TRUE(sees("再进阶2阶可获得"));
    shot("forge-list-flying");
    the<EventManager>().dispatchEvent(EventName::BAG_PANEL_SHOW_SPINE_TIPS, SpineTipsEvent{});
    EXPECT_FALSE(sees("再进阶2阶可获得"));
    // The listener writes to a local variable, so it must be gone before the test ends. Then the
    // list is disposed of, and last its place is removed.
    the<EventManager>().removeAll(place);
    list->dispose();
    wait(.5);
    place->remove();
}

} // namespace
} // namespace zk
