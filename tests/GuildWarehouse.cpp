/*
 * Checks the guild's warehouse: saving things for tribute, taking them out, filters, pages,
 * batches and the cleaning rule. Contents and tribute exist on both sides, in the server's guild
 * record and in GangManager on the client. lay() changes only what the client believes, so tests
 * that go through to the server set both sides alike, and others let them differ on purpose.
 * Batches follow one path: a button starts them, taps tick cells, and a second button asks for
 * confirmation before a request goes out.
 */
#include "core/Date.h"
#include "core/Language.h"
#include "loaddata/Gang.h"
#include "module/common/item/ItemCell.h"
#include "practice/Guild.h"
#include "protocol/Growth.h"
#include "state/people/GangManager.h"
#include "support/PlayerTest.h"

#include <algorithm>

namespace zk {
namespace {

// One Gem brings 20 tribute when saved and costs 40 when taken out, and the sums in the tests
// below rest on these two values. Weapon and Saddle are equipment, which has power and asks
// something of its wearer.
constexpr ItemId Gem = 0x200C0103, Weapon = 0x10115460, Saddle = 0x16405320;

class GuildWarehouse : public PlayerTest {
protected:
    void SetUp() override {
        startsWith({"Guild"});
        enterGame();
        wait(.1);
    }
    PracticePlayer& player() { return *server().player(); }
    PracticeGuild& guild() { return *practiceGuild(player()); }
    GangMember& own() { return *guild().member(player().role.playerId); }
    void openRoom() {
        open(GangMainData{GangDef::GANG_PAGE_ROOM});
        wait(.5);
    }
    // Places count from 0 but the cells' tags from 1, so place 0 is the child with tag 1. The grid
    // itself must be on the screen.
    Node* cell(std::string_view grid, int place) { return findNamed(grid)->childByTag(place + 1); }

    // What lies in the warehouse, as the client is told.
    void lay(const std::vector<ItemRecord>& items) {
        // First comes an entry with nothing but its place for each item the client knows, which
        // empties it, then the new items. The order matters: where both name the same place, the
        // later entry wins. The server's warehouse is left alone.
        GCWarehouseNotify told;
        for (const auto& [pos, item] : the<GangManager>().getWareHouseItemCellData())
            told.items.push_back({.pos = pos});
        told.items.insert(told.items.end(), items.begin(), items.end());
        push(told);
    }
    // Lowers the post on both sides, since the window goes by the client's and the server checks
    // its own.
    void becomeMember() {
        own().post = GangPost::Member;
        the<GangManager>().setPlayerPost(GangPost::Member);
    }
};

// The sId follows from the place, 105 for place 5, so items in different places never share one.
ItemRecord at(int pos, ItemId itemId, int count = 1) {
    return {.itemId = itemId, .sId = 100 + pos, .pos = pos, .count = count, .bind = 1};
}

TEST_F(GuildWarehouse, SavesForTributeAndTakesOut) {
    player().addItem(Gem, 3);
    openRoom();
    std::int64_t tribute = own().gangTicket;
    std::size_t places = guild().warehouse.size();
    EXPECT_GT(places, 10u);
    shot("guild-warehouse");
    tap(cell("bag", 0));
    tap("最大");
    shot("guild-save-in");
    tap("存入");
    wait(.1);
    EXPECT_FALSE(isOpen("GangSaveIn"));
    // Three gems at 20 each make 60. Taking one back costs 40, which leaves 20 more than at the
    // start.
    EXPECT_EQ(own().gangTicket, tribute + 60);
    EXPECT_TRUE(sees("剩余贡金:" + std::to_string(tribute + 60)));
    ASSERT_EQ(guild().warehouse.size(), places + 1);
    EXPECT_EQ(player().itemCount(Gem), 0);
    // The count from before the saving is also the number of the first place behind the filled
    // ones, where the gems now lie.
    tap(cell("room", int(places)));
    shot("guild-take-out");
    tap("取出");
    wait(.1);
    EXPECT_EQ(player().itemCount(Gem), 1);
    EXPECT_EQ(own().gangTicket, tribute + 20);
    open("GangSaveRecord");
    wait(.1);
    shot("guild-moves");
    EXPECT_TRUE(sees("存入") && sees("3级攻击宝石*3") && sees("3级攻击宝石*1"));
}

TEST_F(GuildWarehouse, KeepsWhatHasBeenMadeOfAPiece) {
    const auto& [pos, piece] =
        *std::ranges::find_if(guild().warehouse, [](const auto& place) { return !place.second.extraAttrList.empty(); });
    // A copy, because taking the piece out removes the entry that the reference points into.
    ItemRecord before = piece;
    // Written on both sides, as the record doesn't report the change: the client decides whether
    // to ask, the server whether to give.
    own().gangTicket = 1000;
    the<GangManager>().setRoomMoneyValue(1000);
    open(GangTakeOutData{the<GangManager>().getWareHouseItemCellData().at(pos)});
    tap("取出");
    wait(.1);
    ItemRecord* taken = player().itemAt(1, 1);
    ASSERT_TRUE(taken);
    EXPECT_EQ(taken->sId, before.sId);
    EXPECT_EQ(taken->extraAttrList.size(), before.extraAttrList.size());
}

TEST_F(GuildWarehouse, TakesNothingElseThanItShows) {
    lay({at(5, Gem)});
    open(GangTakeOutData{the<GangManager>().getWareHouseItemCellData().at(5)});
    ItemRecord other = at(5, Gem + 1);
    // at() would give the same sId for the same place. With another one, the window can tell that
    // its item is gone, and it must close instead of taking what lies there now.
    other.sId = 900;
    lay({other});
    tap("取出");
    EXPECT_FALSE(sent<CGWarehouseBuyReq>());
    EXPECT_FALSE(isOpen("GangTakeOut"));
}

TEST_F(GuildWarehouse, IsToldAnewAfterALostConnection) {
    open("NetState");
    enterMainScreen();
    openRoom();
    tap("批量取出");
    tap(cell("room", 1));
    int taken = guild().warehouse.rbegin()->first;
    // Fetched before the connection is cut, as guild() goes through the connected player.
    PracticeGuild& own = guild();
    cut();
    // Nobody can tell the client of this while it is cut off. Both sides agree again only if the
    // whole content is sent after the return, and the ticked cell must survive that.
    own.warehouse.erase(taken);
    wait(9);
    EXPECT_EQ(the<GangManager>().getWareHouseItemCellData().size(), own.warehouse.size());
    tap("取出选中");
    EXPECT_TRUE(sees("本次批量取出将消耗")) << "what he had ticked";
}

TEST_F(GuildWarehouse, TurnsPages) {
    openRoom();
    // A page has 25 places, so 24 is the last on the first page and 25 the first on the second.
    // When the item at 25 goes, the window has to come back to page one, where cell 24 can be
    // tapped.
    lay({at(24, Gem)});
    EXPECT_FALSE(sees("1/2"));
    tap(findNamed("next"));
    wait(.3);
    EXPECT_TRUE(sees(L("GangRoomPanel_MaxPage")));
    lay({at(24, Gem), at(25, Weapon)});
    tap(findNamed("next"));
    EXPECT_TRUE(sees("2/2"));
    lay({at(24, Gem)});
    EXPECT_FALSE(sees("2/2"));
    tap(cell("room", 24));
    EXPECT_TRUE(isOpen("GangTakeOut"));
}

TEST_F(GuildWarehouse, ShowsOnlyWhatAFilterLetsThrough) {
    openRoom();
    lay({at(3, Gem), at(7, Weapon), at(30, 0x200C0106)});
    auto first = [this] {
        // Reads the first cell on the screen. Without a filter it stands for place 0, which is
        // empty here and gives 0. With a filter the matches move up to fill the gaps.
        const Ref<ItemData>& item = dynamic_cast<ItemCell&>(*cell("room", 0)).getItemData();
        return item ? item->getItemId() : 0;
    };
    EXPECT_EQ(first(), 0u);
    tap("只显示装备");
    EXPECT_EQ(first(), Weapon);
    tap("只显示道具");
    EXPECT_EQ(first(), Gem);
    // Arrives while the filter is on and lies before the gem, but must not slip in as a weapon.
    push(GCWarehouseNotify{{at(1, Weapon)}});
    EXPECT_EQ(first(), Gem);
    // A second tap takes the filter off. Place 30 then counts again and needs a second page.
    tap("只显示道具");
    EXPECT_TRUE(sees("1/2"));
    tap("只显示可兑换");
    // 50 pays for a gem at 40. The items at places 1 and 2 come before it but must not be offered.
    the<GangManager>().setRoomMoneyValue(50);
    push(GCWarehouseNotify{{at(2, 0x200C0106)}});
    EXPECT_EQ(first(), Gem);
}

TEST_F(GuildWarehouse, TicksWhatTributePaysForAndTakesOneOfEach) {
    openRoom();
    // Place 0 stays as it was, and the client is then told the same four. Of the 120 tribute the
    // gem takes 40 and the next item 80, so nothing is left for the third, whose tick is refused.
    guild().warehouse = {{0, guild().warehouse[0]}, {1, at(1, Gem, 5)}, {2, at(2, Gem + 1)}, {3, at(3, 0x200C0106)}};
    lay({guild().warehouse[0], guild().warehouse[1], guild().warehouse[2], guild().warehouse[3]});
    own().gangTicket = 120;
    the<GangManager>().setRoomMoneyValue(120);
    tap("批量取出");
    tap("取出选中");
    wait(.2);
    EXPECT_TRUE(sees(L("GangRoomPanel_Thing_noSelect")));
    // The attempt with nothing ticked has ended the batch, so it is started again.
    tap("批量取出");
    for (int pos : {1, 2, 3}) tap(cell("room", pos));
    wait(1);
    EXPECT_TRUE(sees("贡金不足"));
    shot("guild-batch");
    tap("取出选中");
    EXPECT_TRUE(sees("本次批量取出将消耗120仙盟贡金"));
    tap("确定");
    wait(.1);
    EXPECT_EQ(last<CGWarehouseBuyReq>().pos, (std::vector{1, 2}));
    // A tick stands for one piece and not for the whole pile: 5 become 4.
    EXPECT_EQ(guild().warehouse[1].count, 4);
    EXPECT_EQ(own().gangTicket, 0);
}

TEST_F(GuildWarehouse, TellsWhenOthersWereFaster) {
    openRoom();
    lay({at(1, Gem), at(2, Gem + 1)});
    the<GangManager>().setRoomMoneyValue(1000);
    tap("批量取出");
    tap(cell("room", 1));
    tap("取出选中");
    // The item vanishes between the question and the answer. Agreeing must then report it and send
    // nothing, since what was ticked is no longer there.
    lay({at(2, Gem + 1)});
    tap("确定");
    wait(.2);
    EXPECT_TRUE(sees("有物品已被取走"));
    EXPECT_FALSE(sent<CGWarehouseBuyReq>());
}

TEST_F(GuildWarehouse, SavesOneOfEachTickedItem) {
    player().addItem(Gem, 3);
    player().addItem(Weapon, 1);
    openRoom();
    tap("批量存入");
    tap(cell("bag", 0));
    tap(cell("bag", 1));
    // The second tap on the same cell takes the tick away again.
    tap(cell("bag", 1));
    tap("存入选中");
    tap("取消");
    EXPECT_FALSE(sent<CGWarehouseSellReq>());
    // Cancelling has ended the batch and its ticks. This time only the gem is chosen, so 3 become
    // 2 and the weapon stays.
    tap("批量存入");
    tap(cell("bag", 0));
    tap("存入选中");
    tap("确定");
    wait(.1);
    EXPECT_EQ(player().itemCount(Gem), 2);
    EXPECT_EQ(player().itemCount(Weapon), 1);
}

TEST_F(GuildWarehouse, OfficersThrowThingsAway) {
    openRoom();
    std::size_t places = guild().warehouse.size();
    doubleTap("批量清理"); // begins as well as a single one
    // Place 0 can't be cleaned and says so when tapped. It doesn't count among the ticks, hence
    // two fewer places at the end and not three.
    tap(cell("room", 0));
    wait(.2);
    EXPECT_TRUE(sees("此物品无法清理"));
    tap(cell("room", 1));
    tap(cell("room", 2));
    tap("清理选中");
    tap("确定");
    wait(.1);
    EXPECT_EQ(guild().warehouse.size(), places - 2);
    EXPECT_EQ(the<GangManager>().getWareHouseItemCellData().size(), places - 2);
}

TEST_F(GuildWarehouse, RefusesWhatAPostDoesNotAllow) {
    becomeMember();
    openRoom();
    tap("批量清理");
    wait(.2);
    EXPECT_TRUE(sees("只有盟主或副盟主可使用批量清理") && !sees("清理选中"));
    std::size_t places = guild().warehouse.size();
    GuildWarehouseRule before = guild().rule;
    // Sent without the window, which wouldn't let a member get this far. So it is the server that
    // has to refuse, and its contents and rule must stay as they were.
    the<MsgManager>().request(CGCleanGangWareHouseReq{{1}});
    the<MsgManager>().request(CGSetWarehouseSetReq{{{9, 9, 9}}});
    wait(1);
    EXPECT_EQ(guild().warehouse.size(), places);
    EXPECT_EQ(guild().rule.cleanStep, before.cleanStep);
    EXPECT_TRUE(sees("您的职位没有这项权限"));
    tap("清理设置");
    wait(.1);
    EXPECT_FALSE(sees("保存设置"));
    // For a member the choice must not unfold, so the other steps never appear.
    tap("4阶及以下");
    EXPECT_FALSE(sees("5阶及以下"));
}

TEST_F(GuildWarehouse, TellsWhatAnItemTakesAndHowStrongItIs) {
    ItemRecord saddle = at(1, Saddle);
    // Each entry counts as one level, so three of them make the +3 in the saddle's name.
    saddle.levelAttrList = {{.key = 5, .value = 10}, {.key = 5, .value = 10}, {.key = 5, .value = 10}};
    push(GCGrowthSystemRsp{{{.type = 1, .level = 12}}}); // his mount is on its second step
    EXPECT_FALSE(the<GangManager>().isCanUseRoomItem(Saddle));
    struct Case {
        ItemRecord item;
        std::string takes;
        bool hasPower;
    };
    const Case cases[] = {{at(1, Weapon), "要求：70级", true},
                          {at(1, 0x141053C0), "要求：飞升1阶(阶数不足)", true},
                          {saddle, "要求：5阶(阶数不足)", true},
                          {at(1, Gem, 150), "要求：1级", false}};
    for (const Case& each : cases) {
        SCOPED_TRACE(each.takes);
        open(GangTakeOutData{new ItemData(each.item)});
        EXPECT_TRUE(sees(each.takes));
        EXPECT_EQ(sees("战力："), each.hasPower);
        if (each.item.itemId == Saddle) {
            EXPECT_TRUE(sees("五阶马鞍(5阶)+3"));
            shot("guild-take-out-saddle");
        }
        close("GangTakeOut");
    }
    open(GangSaveInData{new ItemData(at(1, Gem, 150))});
    tap("最大");
    // Of 150 gems only 99 can go at once: 99 times 20 are 1980, where the whole pile would bring
    // 3000.
    EXPECT_TRUE(sees("获得贡金:1980"));
}

TEST_F(GuildWarehouse, OffersAsMuchAsTributePaysFor) {
    lay({at(0, Gem, 3), at(4, Gem, 5)});
    // 90 pays for two gems at 40, which makes 80. With 15, one gem lacks 25, and nothing is sent.
    // With 1000 the pile itself is the limit, so all 3 are asked for.
    the<GangManager>().setRoomMoneyValue(90);
    open(GangTakeOutData{new ItemData(at(4, Gem, 5))});
    tap("最大");
    EXPECT_TRUE(sees("消耗贡金:80"));
    close("GangTakeOut");
    the<GangManager>().setRoomMoneyValue(15);
    open(GangTakeOutData{new ItemData(at(4, Gem, 5))});
    tap("取出");
    wait(.2);
    EXPECT_TRUE(sees("取出失败，还差25贡金"));
    EXPECT_FALSE(sent<CGWarehouseBuyReq>());
    close("GangTakeOut");
    the<GangManager>().setRoomMoneyValue(1000);
    open(GangTakeOutData{new ItemData(at(0, Gem, 3))});
    tap("最大");
    tap("取出");
    EXPECT_TRUE(last<CGWarehouseBuyReq>().pos.empty());
    EXPECT_EQ(last<CGWarehouseBuyReq>().warehouseItemCount, 3);
}

TEST_F(GuildWarehouse, TheLeaderSetsTheRuleAndMidnightCleans) {
    open("GangRoomSetClean");
    wait(.1);
    EXPECT_TRUE(sees("4阶及以下"));
    tap("4阶及以下");
    shot("guild-clean-rule");
    tap("蓝色及以下");
    EXPECT_FALSE(sees("5阶及以下")); // one list at a time
    tap("紫色及以下");
    tap("保存设置");
    wait(.2);
    EXPECT_TRUE(sees("保存成功"));
    EXPECT_EQ(guild().rule.cleanStep, 4);
    EXPECT_EQ(guild().rule.cleanQuality, 4);

    // Added to the server's record along with a rule that covers it.
    guild().warehouse[90] = at(90, 0x10414320);
    guild().rule = {.cleanStep = 5, .cleanQuality = 4, .cleanStar = 9};
    // With no cleaning on record the server does the day's cleaning within the next second, so the
    // clock needn't be moved to midnight. The client has to hear of it as well.
    guild().cleanings.clear();
    wait(1.1);
    EXPECT_FALSE(guild().warehouse.contains(90));
    EXPECT_TRUE(std::ranges::none_of(the<GangManager>().getWareHouseItemCellData(),
                                     [](const auto& place) { return place.first == 90; }));
    ASSERT_EQ(guild().cleanings.size(), 1u);
    EXPECT_GT(guild().cleanings.begin()->second.list.size(), 0u);
}

TEST_F(GuildWarehouse, ListsWhatHasBeenCleaned) {
    open("GangCleanRecord");
    wait(.1);
    shot("guild-cleanings");
    GuildWarehouseCleaning twelve;
    // Eleven weapons and then the saddle, which is tapped at the end, so a long cleaning must be
    // listed down to its last piece.
    for (int i = 0; i < 12; ++i) twelve.list.push_back({.item = at(0, i == 11 ? Saddle : Weapon)});
    // Sent with the oldest first. The newest is empty and gets no heading, so the first one on the
    // screen belongs to 2000000.
    push(GCGetWarehouseCleanRecordRsp{{{1000000, {{{.item = at(0, Gem)}}}}, {2000000, twelve}, {3000000, {}}}});
    auto lines = texts();
    auto first = std::ranges::find_if(lines, [](const std::string& text) { return text.ends_with("清理:"); });
    ASSERT_NE(first, lines.end());
    EXPECT_EQ(*first, Date(2000000).format("%Y.%m.%d ") + "清理:");
    tap("【3级攻击宝石】*1");
    EXPECT_TRUE(isOpen("PropTips"));
    close("PropTips");
    tap("至尊·五阶马鞍(5阶)");
    shot("guild-cleaned-saddle");
    EXPECT_TRUE(isOpen("EquipTipsPop"));
}

} // namespace
} // namespace zk
