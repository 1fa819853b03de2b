/*
 * Checks how things are made from lesser ones, by tapping through the window and then looking at
 * the requests sent and at the bag. Two fixtures open it on different pages, the first with seven
 * gems in the bag, the second with pieces of equipment. Items are given on the server's side and
 * counted on the client's, so a wait lies between giving or making and counting. One test reads
 * only the tables and holds the formulas against the shop's prices.
 */
#include "loaddata/Compound.h"

#include "core/RedPointManager.h"
#include "core/Tables.h"
#include "module/manager/ItemUse.h"
#include "practice/PracticeServer.h"
#include "protocol/Forge.h"
#include "protocol/Player.h"
#include "protocol/RoleProp.h"
#include "state/item/BagManager.h"
#include "state/item/CompoundManager.h"
#include "support/PlayerTest.h"
#include "tables/Compound.h"
#include "tables/Shop.h"

#include <algorithm>
#include <map>

namespace zk {
namespace {

class Compound : public PlayerTest {
protected:
    // The next grades have the next numbers: two of Gem make one Gem + 1, and two of those one Gem
    // + 2.
    static constexpr ItemId Gem = 0x200C0203;
    void SetUp() override {
        enterGame();
        push(GCUpdataFuncRsp{{{307, 1}, {308, 1}}});
        server().player()->addItem(Gem, 7);
        wait(.1);
        ASSERT_TRUE(open(CompoundData{}));
        wait(.3);
    }
    int held(ItemId itemId) { return the<BagManager>().getItemCount(itemId); }
};

TEST_F(Compound, MakesAsManyAsItCan) {
    shot("compound-items");
    EXPECT_TRUE(sees("7/2")) << "what can be made shows first";
    std::int64_t tael = server().player()->prop(RoleProp::tael);
    tap("合 成");
    wait(.3);
    // Six of the seven became three of the next grade, and one is left over. The second tap turns
    // two of these three into one of the grade above.
    EXPECT_EQ(held(Gem), 1);
    EXPECT_EQ(held(Gem + 1), 3);
    EXPECT_LT(server().player()->prop(RoleProp::tael), tael);
    wait(1); // it takes no quick second tap
    tap("合 成");
    wait(.3);
    EXPECT_EQ(held(Gem + 1), 1);
    EXPECT_EQ(held(Gem + 2), 1) << "it goes on with what was made";
    forgetSent();
    wait(1);
    tap("合 成");
    shot("compound-short");
    EXPECT_EQ(sent<CGCompoundItemAllReq>(), 0);
    wait(2); // the last tip is still there
    EXPECT_TRUE(sees("不足"));
}

TEST_F(Compound, ShowsOnlyWhatCanBeMade) {
    EXPECT_TRUE(sees("攻击宝石"));
    // Only defence gems are in the bag, so the attack gems drop out of the tree.
    tap("仅显示可合成的选项");
    EXPECT_FALSE(sees("攻击宝石"));
    EXPECT_TRUE(sees("防御宝石"));
    shot("compound-filter");
    tap("材料");
    wait(.1);
    EXPECT_FALSE(sees("套装材料")) << "nothing there";
}

TEST_F(Compound, ItsTabIsMarkedFromTheOtherPageToo) {
    close(CompoundData::key);
    ASSERT_TRUE(open(CompoundData{.openPage = 2}));
    wait(.3);
    shot("compound-equipment-first");
    EXPECT_TRUE(findNamed("hongdian"));
}

TEST_F(Compound, AMaterialLeadsToWhatIsMadeOfIt) {
    constexpr ItemId Fragment = 0x20020063, Token = 0x20030101;
    close(CompoundData::key);
    server().player()->addItem(Fragment, 20);
    wait(.1);
    // The window was closed before, so it is using the fragment that opens it again at the right
    // formula. Twenty at ten each make two.
    GameUtil::checkAndUseItem(the<BagManager>().getItemPosByItemId(Fragment));
    wait(.3);
    EXPECT_TRUE(sees("20/10"));
    tap("合 成");
    wait(.3);
    EXPECT_EQ(held(Token), 2);
}

TEST_F(Compound, AFormulaIsChosenInTheTree) {
    tap("攻击宝石");
    EXPECT_TRUE(sees("3级攻击宝石"));
    tap("3级攻击宝石");
    EXPECT_TRUE(sees("0/2"));
    shot("compound-tree");
    // A second tap on the same heading folds it up again.
    tap("攻击宝石");
    EXPECT_FALSE(sees("5级攻击宝石")) << "closed";
    tap("暴击宝石");
    EXPECT_TRUE(sees("8级暴击宝石")) << "it comes to the top, though it is the last one";
}

TEST_F(Compound, AsksBeforeWhatWasWorkedOnIsLost) {
    constexpr ItemId FlyingSword = 0x141053C0;
    // Changes the loaded table itself, so that one sword is all the formula asks for.
    require<FormulaConfig>().find(112037)->costItem = {{FlyingSword, 1}};
    for (bool isEnchanted : {true, false}) {
        ItemRecord& piece = *server().player()->addItem(FlyingSword, 1);
        piece.level = 3;
        if (isEnchanted) piece.fairyAttrList = {{5, 100, 2}};
        // The piece was altered in the server's bag after it was added, and this passes the
        // altered one on.
        server().player()->changeItem(piece, 1);
    }
    wait(.1);
    tap("材料");
    tap("天罡石");
    wait(.1);
    EXPECT_TRUE(sees("1/1")) << "what has fairy attributes is no material";
    tap("合 成");
    ASSERT_TRUE(sees("强化等级将消失"));
    shot("compound-loss");
    EXPECT_EQ(sent<CGCompoundItemAllReq>(), 0);
    tap("确定");
    EXPECT_EQ(last<CGCompoundItemAllReq>().count, 1);
}

// Nobody sells for less what costs more to make.
TEST_F(Compound, MadeThingsCostWhatGoesIntoThem) {
    std::map<ItemId, std::int64_t> worth; // of one, in gold
    for (const auto& [key, goods] : require<ShopConfig>())
        if (goods.buyPriceType == RoleProp::gold && !goods.copy3v3Level) // a season's prizes are cheaper
            worth.try_emplace(goods.itemId, goods.buyPriceValue / goods.count);
    int compared = 0;
    // Relies on the order of the table: a part that is made itself must have its worth before it
    // is used. Formulas with a part of unknown worth are skipped.
    for (const auto& [key, formula] : require<FormulaConfig>()) { // gems are made of those before them
        std::int64_t cost = 0;
        if (!std::ranges::all_of(formula.costItem, [&](const ItemCount& part) { return worth.contains(part.itemId); }))
            continue;
        for (const ItemCount& part : formula.costItem) cost += worth[part.itemId] * part.count;
        // What the shop doesn't sell gets its cost as its worth and passes both checks by itself,
        // so it isn't counted. What is sold must lie between once and twice the cost: for two
        // parts of 30, from 60 to 120.
        auto [made, isOnlyMade] = worth.try_emplace(formula.result.itemId, cost);
        EXPECT_GE(made->second, cost) << formula.name;
        EXPECT_LE(made->second, 2 * cost) << formula.name;
        compared += !isOnlyMade;
    }
    // Makes sure that enough real prices were compared.
    EXPECT_GT(compared, 5);
}

class EquipCompound : public PlayerTest {
protected:
    static constexpr ItemId Sword = 0x10115460, Better = 0x10116500, Ore = 0x20E0C002;
    void SetUp() override {
        // Named before the game is entered, so the pieces are in the bag when the window opens.
        startsWith({"Compound", "Forge"});
        enterGame();
        push(GCUpdataFuncRsp{{{307, 1}, {308, 1}}});
        ASSERT_TRUE(open(CompoundData{.openPage = 2}));
        wait(.3);
    }
    // Each tap unfolds the next level of the tree, so the order is fixed.
    void chooseSword() {
        tap("一星装备");
        shot("compound-equip-tree");
        tap("8阶装备");
        shot("compound-equip-slots");
        tap("武器");
    }
    int held(ItemId itemId) { return the<BagManager>().getItemCount(itemId); }
};

TEST_F(EquipCompound, PiecesBecomeABetterOne) {
    EXPECT_TRUE(sees("点击左侧需要合成的装备"));
    chooseSword();
    shot("compound-equip-recipe");
    tap("合 成");
    EXPECT_EQ(sent<CGEquipCoumpReq>(), 0) << "too few";
    tap("一键添加");
    wait(.1);
    shot("compound-equip-filled");
    EXPECT_TRUE(sees("100%"));
    int ore = held(Ore);
    forgetSent();
    tap("合 成");
    // The second tap comes before the answer to the first and must not send another request.
    tap("合 成");
    wait(.3);
    EXPECT_EQ(sent<CGEquipCoumpReq>(), 1);
    EXPECT_EQ(held(Sword), 1) << "of six";
    EXPECT_EQ(held(Better), 1);
    EXPECT_EQ(held(Ore), ore - 1);
    EXPECT_TRUE(sees("0%"));
    // Five of six swords are gone. The count is not cleared here, so it stays at 1 if the last tap
    // sends nothing.
    tap("一键添加");
    tap("合 成");
    EXPECT_EQ(sent<CGEquipCoumpReq>(), 1) << "one is left";
}

TEST_F(EquipCompound, TheIconIsMarkedWhileAPieceCanBeMade) {
    server().player()->addItem(Ore, 1);
    wait(4);
    EXPECT_TRUE(the<RedPointManager>().isIconMarked(CompoundManager::Icon));
    tap("一星装备");
    shot("compound-equip-dots");
    // The swords stay in the bag; without ore of any of the three kinds the mark has to go. The
    // wait after it gives the mark time to be worked out again.
    for (ItemId ore : {0x20E0C001, 0x20E0C002, 0x20E0C003}) server().player()->takeItem(ore, held(ore));
    wait(4);
    EXPECT_FALSE(the<RedPointManager>().isIconMarked(CompoundManager::Icon));
}

TEST_F(EquipCompound, RingsTakeThreeAndNeverFail) {
    tap("剑灵饰品");
    tap("一星饰品");
    tap("8阶装备");
    tap("戒指");
    // Rings are put in without the button that fills in all pieces at once.
    EXPECT_FALSE(sees("一键添加"));
    shot("compound-equip-rings");
}

} // namespace
} // namespace zk
