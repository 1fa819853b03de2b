/*
 * Plays one logged-in character against a practice server and checks what the windows about him,
 * his equipment and his purchases show. The fixture enters the game before each test, and show
 * brings up the role window at a page. A test then acts from one of three sides: it taps like the
 * player, changes the server's player, or pushes a message straight to the client. Answers and
 * redrawing take time, so a wait often stands between an action and the texts, windows or manager
 * values that are checked.
 */
#include "loaddata/Role.h"

#include "base/Clock.h"
#include "events/Role.h"
#include "loaddata/Bag.h"
#include "loaddata/CheckRole.h"
#include "loaddata/Equip.h"
#include "loaddata/Friend.h"
#include "loaddata/Main.h"
#include "practice/People.h"
#include "practice/PracticeServer.h"
#include "protocol/Forge.h"
#include "protocol/Shop.h"
#include "state/item/BagManager.h"
#include "state/item/EquipManager.h"
#include "state/people/FriendManager.h"
#include "state/player/RoleManager.h"
#include "support/PlayerTest.h"

namespace zk {
namespace {

class RoleScreen : public PlayerTest {
protected:
    void SetUp() override {
        startsWith({"Forge"});
        enterGame();
    }
    // A failed ASSERT leaves only this helper, and the test that called it goes on.
    void show(int page) {
        ASSERT_TRUE(open(RoleData{.openPage = page}));
        wait(.6);
    }
    PlayerId own() { return the<RoleManager>().getPlayerId(); }
};

TEST_F(RoleScreen, ShowsThePlayerAsHeIs) {
    show(GameDef::ROLE_PAGE_ROLE);
    shot("role");
    EXPECT_TRUE(sees("Lv.86 云中客"));
    EXPECT_TRUE(sees("1260")) << "his attack";
    server().player()->setProp(RoleProp::attack, 7777);
    wait(.2);
    EXPECT_TRUE(sees("7777"));
    standIn({"SettingHead"});
    tap("头像");
    EXPECT_TRUE(isOpen("SettingHead"));
    close("SettingHead");
    tapAt(the<Scene>().centre() + Point{436, 180}); // beside his experience
    wait(.2);
    EXPECT_TRUE(sees("经验加成"));
    shot("world-level");
}

// He is level 86 and the page opens at 90, so the window has to open all the same and show both
// the level it waits for and his basic attributes.
TEST_F(RoleScreen, InPlaceOfAPageThatIsStillClosedHeSeesHimself) {
    show(GameDef::ROLE_PAGE_SOUL);
    EXPECT_TRUE(sees("90级开启"));
    EXPECT_TRUE(sees("基础属性"));
}

TEST_F(RoleScreen, ANewElixirMarksItsTab) {
    show(GameDef::ROLE_PAGE_BAG);
    // The mark must not be there beforehand, or finding it later would prove nothing about the new
    // item.
    EXPECT_FALSE(findNamed("hongdian"));
    server().player()->addItem(0x20810001, 1);
    wait(.2);
    EXPECT_TRUE(findNamed("hongdian"));
    shot("role-elixir");
}

TEST_F(RoleScreen, HisEquipmentStandsAroundHim) {
    standIn({EquipTipsData::key});
    show(GameDef::ROLE_PAGE_BAG);
    shot("role-bag");
    // Turns an offset within the window into a point of the screen, so at(-232, 200) is 640 - 304
    // - 232 = 104 across and 360 - 24 + 200 = 536 along the other axis.
    auto at = [](float x, float y) { return Point{640 - 304 + x, 360 - 24 + y}; };
    tapAt(at(-232, 200));
    EXPECT_EQ(openedWith<EquipTipsData>().itemData->getPos(), GameDef::WEAPON);
    close(EquipTipsData::key);
    // The record names a bag and a place but no item, which empties the weapon's slot; the same
    // tap then leads to the ways of getting a weapon.
    push(GCItemChangeNotify{{{.bagType = GameDef::BAGTYPE_EQUIP, .pos = GameDef::WEAPON}}});
    wait(.2);
    tapAt(at(-232, 200));
    wait(.2);
    EXPECT_TRUE(sees("武器获取途径"));
    shot("role-empty-slot");
}

TEST_F(RoleScreen, FlyingPiecesHavePlacesOfTheirOwn) {
    constexpr ItemId Sword = 0x141053C0;
    standIn({EquipTipsData::key, EquipTipsPopData::key, LinkGotoData::key});
    show(GameDef::ROLE_PAGE_BAG);
    auto at = [](float x, float y) { return Point{640 - 304 + x, 360 - 24 + y}; };
    ItemRecord sword{.itemId = Sword, .sId = 7, .bagType = GameDef::BAGTYPE_Fly_EQUIP, .pos = 65, .count = 1};
    // The answer alone makes the window turn to the flying set: the tap below hits the point of
    // the normal weapon and finds the sword.
    push(GCDressEquipRsp{.equip = sword, .bag = {.bagType = GameDef::BAGTYPE_BAG, .pos = 3}});
    wait(.2);
    shot("role-flying");
    tapAt(at(-232, 200));
    EXPECT_EQ(openedWith<EquipTipsPopData>().itemData->getItemId(), Sword);
    EXPECT_EQ(openedWith<EquipTipsPopData>().mode, GameDef::BAGTYPE_Fly_EQUIP) << "where it can be taken off";
    close(EquipTipsPopData::key);
    tapAt(at(232, 200));
    EXPECT_EQ(openedWith<LinkGotoData>().title, "仙冠获取途径");
    close(LinkGotoData::key);
    the<EventManager>().dispatchEvent(EventName::EQUIP_TYPE_CHANGE_EQUIPT, int(GameDef::EQUIP_NORMAL));
    tapAt(at(-232, 200));
    EXPECT_EQ(openedWith<EquipTipsData>().itemData->getPos(), GameDef::WEAPON);
}

TEST_F(RoleScreen, WornFlyingPiecesCanBeTakenOff) {
    constexpr int Flying = GameDef::BAGTYPE_Fly_EQUIP, Slot = 65;
    ItemRecord sword{.itemId = 0x141053C0, .sId = 7, .bagType = Flying, .pos = Slot, .count = 1};
    // The server's player gets the sword directly, which is no message to the client, so the push
    // below tells the client the same. Both must hold it, or one side would know nothing of what
    // is taken off.
    server().player()->items[Flying][Slot] = sword;
    push(GCItemChangeNotify{{sword}});
    show(GameDef::ROLE_PAGE_BAG);
    the<EventManager>().dispatchEvent(EventName::EQUIP_TYPE_CHANGE_EQUIPT, int(GameDef::EQUIP_FLY));
    tapAt(Point{640 - 304 - 232, 360 - 24 + 200});
    wait(.6);
    shot("role-flying-tips");
    tap("卸下");
    wait(.6);
    EXPECT_FALSE(the<BagManager>().getEquipData(Flying, Slot));
    EXPECT_EQ(the<BagManager>().getItemCount(sword.itemId), 1);
}

TEST_F(RoleScreen, AnotherPlayerShowsWhatHeWears) {
    standIn({EquipTipsData::key});
    open("NewCheckRole", Data(CheckRoleData{own()}));
    wait(.5);
    shot("role-other");
    EXPECT_TRUE(sees("云中客"));
    // An answer about player 77 comes while the window shows the player himself; it must not
    // replace the name.
    push(GCGetPlayerDetailInfoRsp{.humanData = {.playerId = practicePersonId(77), .roleName = "清风"}});
    EXPECT_TRUE(sees("云中客")) << "another window has asked for that one";
}

TEST_F(RoleScreen, TheMenuOffersWhatSuitsHim) {
    PlayerMenuData data;
    PlayerId other = practicePersonId(77);
    data.playerInfo = {.playerId = other, .name = "清风"};
    data.isFriend = 0;
    data.pos = ScreenPos{1250, 20};
    standIn({"NewCheckRole"});
    open(data);
    shot("player-menu");
    EXPECT_FALSE(sees("仙盟邀请")) << "he has no guild";
    tap("加为仇人");
    EXPECT_FALSE(the<FriendManager>().isFriendHatredList(other)) << "asked first";
    tap("确定");
    wait(.3);
    EXPECT_TRUE(the<FriendManager>().isFriendHatredList(other));
    EXPECT_FALSE(isOpen(PlayerMenuData::key));
    // The same data opens the menu again, so the changed entry comes from FriendManager and not
    // from what the caller passed.
    open(data);
    EXPECT_TRUE(sees("删除仇人"));
    tap("查看资料");
    EXPECT_TRUE(isOpen("NewCheckRole"));
}

TEST_F(RoleScreen, GoldBuysTaels) {
    open(BuyPopData{.moneyCount = 3, .initMoney = 10});
    wait(.3);
    shot("buy-taels");
    tap("购买", 2); // the first one is the amount's caption
    wait(.2);
    EXPECT_EQ(last<CGAddTaelReq>().count, 4);
    EXPECT_FALSE(isOpen(BuyPopData::key));
}

TEST_F(RoleScreen, TotalsOfHisEquipmentTellTheirTiers) {
    open(EquipAATipsData{.gemType = 1, .level = 1, .detailLevel = 60});
    wait(.3);
    shot("equip-totals");
    EXPECT_TRUE(sees("(已激活)"));
    EXPECT_TRUE(sees("(60/100)"));
    close(EquipAATipsData::key);
    open(EquipAATipsData{.gemType = 9, .level = 70});
    EXPECT_TRUE(sees("未获得"));
}

TEST_F(RoleScreen, GuardiansAreRenewed) {
    auto end = [] { return the<BagManager>().getEquipByPos(GameDef::SHOUHU)->getVanishTime(); };
    std::int64_t before = end();
    EXPECT_FALSE(open(ShouhuTipsData{}));
    the<EquipManager>().checkGuardian();
    EXPECT_FALSE(isOpen(ShouhuStateTipsData::key)) << "it stays for two more days";
    ItemRecord guardian = the<BagManager>().getEquipByPos(GameDef::SHOUHU)->record();
    // Only the client is told of the time 0. The server keeps the old one, which is why the
    // renewal at the end adds 7 * 86400 = 604800 seconds to before.
    guardian.vanishTime = 0;
    push(GCItemChangeNotify{{guardian}});
    show(GameDef::ROLE_PAGE_BAG);
    EXPECT_TRUE(sees("过期"));
    close("Role");
    the<EquipManager>().checkGuardian();
    wait(1.2);
    EXPECT_TRUE(sees("守护过期"));
    shot("guardian-notice");
    tap("续费");
    wait(.2);
    shot("guardian");
    tap("200"); // bound gold
    wait(.5);
    EXPECT_EQ(end(), before + 7 * 86400);
}

TEST_F(RoleScreen, TheWisdomBookIsBoughtAndCountsDown) {
    auto attack = [] { return the<RoleManager>().getProp(RoleProp::attack); };
    std::int64_t before = attack();
    open("WisdomBookStateTips");
    wait(.2);
    shot("wisdom-over");
    tap("328元宝");
    tap("确定");
    wait(.5);
    EXPECT_FALSE(isOpen("WisdomBookStateTips"));
    ASSERT_TRUE(isOpen(WisdomBookTipsData::key));
    EXPECT_TRUE(sees("7天0时0分"));
    shot("wisdom-book");
    wait(1);
    EXPECT_EQ(attack(), before + 300) << "as it tells";
    // Moves the clock by 604800 seconds, the seven days that the window has just shown; the wait
    // after it leaves time for the bonus of 300 to be taken back.
    the<Clock>().advance(7 * 86400);
    wait(1.5);
    EXPECT_EQ(attack(), before);
}

TEST_F(RoleScreen, TipsOfTitlesAndSuits) {
    open(TitleTipsData{1});
    wait(.2);
    shot("title-tips");
    close(TitleTipsData::key);
    // No text is expected for this id; opening and closing the window without trouble is all that
    // is asked.
    open(TitleTipsData{-5});
    close(TitleTipsData::key);
    SuitTipsPopData suit;
    suit.curTitle = "二阶";
    suit.curAttrList = {{RoleProp::attack, 400}, {RoleProp::defense, 90}};
    suit.nextTitle = "三阶";
    suit.nextAttrList = {{RoleProp::attack, 700}};
    suit.avatarId = 1;
    open(suit);
    wait(.8);
    shot("suit-tips");
    EXPECT_TRUE(sees("400"));
}

} // namespace
} // namespace zk
