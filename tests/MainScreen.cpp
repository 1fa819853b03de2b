/*
 * Plays the main screen against a practice server and checks its icon bars, menu, side box, tips
 * and announcements. Input reaches the screen as server messages through push, as client events
 * through tell, as changes to the practice player, or as taps. Config rows, the role's first level
 * and saved state are prepared before the screen is entered, because it is built from them. After
 * each input a wait lets animations and timers run; only then are texts, nodes, requests or
 * manager state compared, so the lengths of the waits are part of what is tested.
 */
#include "base/Clock.h"
#include "core/Date.h"
#include "core/RedPointManager.h"
#include "core/Tables.h"
#include "engine/Sprite.h"
#include "events/Combat.h"
#include "events/Main.h"
#include "events/Shop.h"
#include "loaddata/Addon.h"
#include "module/LayerManager.h"
#include "module/modules/MainModule/HeraldModule.h"
#include "module/modules/MainModule/MainIconModule.h"
#include "module/modules/MainModule/MainMinBoxModule.h"
#include "module/modules/MainModule/MainTopIconModule.h"
#include "practice/PracticeServer.h"
#include "practice/World.h"
#include "protocol/Copy.h"
#include "protocol/CopyDef.h"
#include "protocol/GameEnum.h"
#include "protocol/Guild.h"
#include "protocol/Shop.h"
#include "protocol/World.h"
#include "state/copy/CopyManager.h"
#include "state/copy/CopySceneManager.h"
#include "state/copy/HuntManager.h"
#include "state/item/BagManager.h"
#include "state/item/ElevateTipsManager.h"
#include "state/people/ChatManager.h"
#include "state/player/FuncManager.h"
#include "state/player/RoleManager.h"
#include "state/task/TaskManager.h"
#include "state/world/TargetManager.h"
#include "state/world/WorldManager.h"
#include "state/world/WorldProcessManager.h"
#include "support/PlayerTest.h"
#include "tables/Main.h"

#include <algorithm>
#include <set>

namespace zk {
namespace {

// Tests that care about the folded state call enterMainScreen themselves; the others call start,
// which leaves the bars open.
class MainScreen : public PlayerTest {
protected:
    // Unfolding is animated, and the half second lets it finish before a test taps or measures an
    // icon.
    void start() { // with the bars unfolded
        enterMainScreen();
        bars().showIcon();
        wait(.5);
    }
    MainIconModule& bars() { return module<MainIconModule>("MainIcon"); }
    MainTopIconModule& menu() { return module<MainTopIconModule>("MainTopIcon"); }
    // The payload's type is deduced from the argument, so callers must pass exactly what the
    // listeners take: a bare literal would travel as a character array, hence
    // std::string("collect") further down.
    template <class Payload> void tell(std::string_view event, const Payload& payload) {
        the<EventManager>().dispatchEvent(event, payload);
    }
    // Looks in the bars only; icons of the menu are reached through menu().icons().
    IconCell* icon(int id) { return bars().icons().cell(id); }
};

TEST_F(MainScreen, FitsAllScreens) {
    struct Shape {
        const char* name;
        Size size;
    };
    // Each shape goes through the bars, the open menu and the children of one group, with a
    // picture of each for comparison.
    for (const Shape& shape :
         {Shape{"main-16-9", {1280, 720}}, {"main-4-3", {1280, 960}}, {"main-20-9", {1600, 720}}}) {
        resize(shape.size);
        start();
        shot(shape.name);
        menu().showIcon();
        wait(1);
        shot(std::string(shape.name) + "-menu");
        tap("成长");
        wait(.2);
        shot(std::string(shape.name) + "-children");
        // Both the screen and the world behind it are closed, so that the next round builds them
        // anew at its own size.
        close("Main");
        close("World");
        wait(.1);
    }
}

TEST_F(MainScreen, BeginsCalm) {
    enterMainScreen();
    shot("main-calm");
    EXPECT_TRUE(sees("商城"));
    // This label belongs to an icon that shows only while the bars are unfolded, while the shop's
    // stays in both states. Later tests use the pair to tell whether the bars are folded or merely
    // hidden.
    EXPECT_FALSE(sees("护送"));
    EXPECT_TRUE(sees("点击聊天")) << "what the bar is for, until somebody speaks";
    bars().showIcon();
    wait(.5);
    EXPECT_TRUE(sees("护送"));
}

TEST_F(MainScreen, IconsFollowFunctionsAndLevel) {
    constexpr int ShopIcon = 102;
    // Changed before the screen is entered, so that the tap on the shop asks for a screen that
    // does not exist.
    require<MainIconConfig>().find(ShopIcon)->moduleName = "Nowhere";
    start();
    ASSERT_TRUE(sees("商城"));
    tap("商城");
    EXPECT_TRUE(sees("该功能尚未开放")) << "its screen is not there yet";
    push(GCUpdataFuncRsp{{{502, 0}}});
    wait(.6);
    EXPECT_FALSE(sees("商城"));
    push(GCUpdataFuncRsp{{{502, 1}}});
    wait(.6);
    EXPECT_TRUE(sees("商城"));
    // A function that the tutorial opens flies in.
    push(GCUpdataFuncRsp{{{75, 0}}});
    tell(EventName::OPEN_MAIN_ICON_START, int(ENUM::ICON_ID::FANLI));
    wait(1);
    shot("main-new-function");
    EXPECT_FALSE(the<FuncManager>().getFuncState(75));
    wait(3.5);
    EXPECT_TRUE(the<FuncManager>().getFuncState(75));
    EXPECT_TRUE(icon(ENUM::ICON_ID::FANLI)->isRunning());
    // A golden membership comes in the same way.
    server().player()->setProp(RoleProp::goldMember, 3);
    wait(.6);
    EXPECT_TRUE(bars().opening().isRunning());
    // A tap cuts the show short: 0.4 and 0.3 seconds later it has to be over.
    tapAt({100, 100});
    wait(.4);
    shot("main-gold-member");
    wait(.3);
    EXPECT_FALSE(bars().opening().isRunning());
}

// In the evening, when most activities run.
TEST_F(MainScreen, WhatRunsNowComesFirstAndNoIconIsInTheWay) {
    // A Sunday evening, five minutes after eight. The clock is set before the icons are built,
    // since they are ordered by what runs at that time.
    the<Clock>().stopByHand(Date::at(2026, 12, 27, 20, 5, 0));
    // The role is made on entering, so its level has to be arranged beforehand; a high one brings
    // many icons onto the screen.
    server().onNewRole = [](PracticePlayer& player) { player.setProp(RoleProp::level, 92); };
    start();
    shot("main-evening");
    std::vector<Point> taken;
    std::set<std::string> names;
    for (auto& [id, icon] : bars().icons().all()) {
        // Icons without a parent are not on the screen and can stand in nobody's way.
        if (!icon.cell->parent()) continue;
        Point at = icon.cell->toScreen({});
        EXPECT_GT(at.x, 430) << id << " is in the way of the portrait or the tasks";
        // Compares each icon with those already taken, so each pair is measured once; closer than
        // 60 counts as overlapping.
        for (Point other : taken) EXPECT_GT(distance(at, other), 60) << id << " stands over another one";
        taken.push_back(at);
        // A lambda cannot call itself by name, so it is handed to itself to walk down through all
        // the children of an icon.
        auto collect = [&](auto& self, Node* node) -> void {
            std::string text = node->shownText();
            // Countdowns, known by a colon or the sign for days, may be alike on two icons; other
            // labels must differ.
            if (!text.empty() && text.find(':') == text.npos && text.find("天") == text.npos)
                EXPECT_TRUE(names.insert(text).second) << "two icons are called " << text;
            for (const Ref<Node>& child : node->children()) self(self, child.get());
        };
        collect(collect, icon.cell.get());
    }
    ASSERT_TRUE(names.contains("仙盟争霸") && names.contains("攻城战"));
    // The row is filled from the right, so what comes first has the greater x.
    EXPECT_GT(find("仙盟争霸")->toScreen({}).x, find("攻城战")->toScreen({}).x) << "it runs now";
    tap("仙盟争霸");
    EXPECT_TRUE(comes([&] { return isOpen("PVPBoss"); }, 3));
}

TEST_F(MainScreen, AnIconOfARowStaysThereThoughAGroupListsIt) {
    // The shop now stands in its row and in a group's list as well. Opening the group must not
    // take it out of the row.
    require<MainIconConfig>().find(109)->iconList.push_back(102);
    start();
    EXPECT_TRUE(sees("商城"));
    tap("活动");
    wait(.6);
    EXPECT_TRUE(sees("商城"));
}

TEST_F(MainScreen, RedDotsAddUp) {
    start();
    menu().showIcon();
    wait(1);
    IconSet& icons = menu().icons();
    auto red = [&](int id) { return icons.find(id)->red; };
    int child = 181, group = 166;
    // Marks that stand already would spoil the exact counts below, so every configured icon is
    // cleared first.
    for (const auto& [other, cfg] : require<MainIconConfig>())
        the<RedPointManager>().markIcon(int(other.number), false); // what there is to do on his screens
    // The same mark is sent twice and must count once: child 1, group 1. The group's own mark then
    // changes nothing, as it is red through the child, and so deleting the child's takes the group
    // back to 0 and the dot off the menu's button.
    tell(EventName::ICON_FULL_STATE_CHANGE_EVENT, IconStateEvent{"add", child, 0});
    tell(EventName::ICON_FULL_STATE_CHANGE_EVENT, IconStateEvent{"add", child, 0});
    tell(EventName::ICON_FULL_STATE_CHANGE_EVENT, IconStateEvent{"add", group, 0});
    EXPECT_EQ(red(child), 1);
    EXPECT_EQ(red(group), 1) << "it is red already";
    EXPECT_TRUE(findNamed("hongdian")) << "on the menu's button";
    tell(EventName::ICON_FULL_STATE_CHANGE_EVENT, IconStateEvent{"delete", child, 0});
    EXPECT_EQ(red(group), 0);
    EXPECT_FALSE(findNamed("hongdian"));
    // A mark set while the function is closed is kept but not shown: red stays 0 until the
    // function opens, then becomes 1.
    push(GCUpdataFuncRsp{{{453, 0}}});
    the<RedPointManager>().markIcon(child, true);
    EXPECT_EQ(red(child), 0) << "closed functions show none";
    push(GCUpdataFuncRsp{{{453, 1}}});
    EXPECT_EQ(red(child), 1) << "what has waited shows as they open";
    // Here the order is reversed: the function closes while marked and the mark goes afterwards.
    // The group must have given up its share by then, or it would stay red with no child to clear
    // it.
    push(GCUpdataFuncRsp{{{453, 0}}});
    the<RedPointManager>().markIcon(child, false);
    EXPECT_EQ(red(group), 0) << "one that closes meanwhile leaves nothing red";
}

TEST_F(MainScreen, TheBagTakesItemsAndTellsThatItIsFull) {
    start();
    // The test holds its own reference, so it can still ask for the parent after the flight has
    // taken the sprite off the screen.
    Ref<Node> item = new Sprite("#main2plist/icon_201.png");
    item->pos(640, 360);
    tell(EventName::ITEM_MOVE_TO_MAIN_ICON, ItemFlightEvent{ENUM::ICON_ID::BAG, .5, {item}});
    // The flight lasts 0.5 seconds: at 0.45 the item is nearly there, at 0.55 it must be gone.
    wait(.45);
    EXPECT_LT(item->toScreen({}).x, 150) << "to the menu's button, behind which the bag is";
    wait(.1);
    EXPECT_FALSE(item->parent());
    tell(EventName::ICON_FULL_STATE_CHANGE_EVENT, IconStateEvent{"add", IconStateEvent::Bag, 0});
    EXPECT_TRUE(findNamed("hongdian"));
}

TEST_F(MainScreen, TheMenuFoldsWhileItemsFlyIntoTheBag) {
    start();
    menu().showIcon();
    wait(1);
    Ref<Node> item = new Sprite("#main2plist/icon_201.png");
    item->pos(640, 360);
    tell(EventName::ITEM_MOVE_TO_MAIN_ICON, ItemFlightEvent{ENUM::ICON_ID::BAG, .5, {item}});
    // One frame lets the flight begin while the menu is open; only then is its target folded away.
    frame();
    menu().hideIcon(true);
    wait(1);
    // The flight has to end and drop the item even though the icon it was heading for has moved.
    EXPECT_FALSE(item->parent());
    EXPECT_FALSE(menu().isExpanded());
}

TEST_F(MainScreen, MenuMakesRoomAndComesBack) {
    start();
    EXPECT_FALSE(sees("角色"));
    // The menu's button is the last child of its root, so adding a node behind it would make this
    // tap miss.
    tap(menu().getRoot()->children().back().get());
    wait(1);
    EXPECT_TRUE(sees("角色"));
    EXPECT_TRUE(menu().isExpanded());
    tapAt({700, 300});
    wait(1);
    EXPECT_FALSE(menu().isExpanded()) << "a touch elsewhere folds it";
    shot("main-folded");
    EXPECT_TRUE(sees("商城"));
    EXPECT_FALSE(sees("护送")) << "the bars have folded with it";

    tap(findNamed("menu"));
    // A tenth of a second is far less than the unfolding takes, so the chat opens in the middle of
    // it and the menu must turn round.
    wait(.1);
    open("Chat");
    wait(1.5);
    EXPECT_FALSE(menu().isExpanded()) << "also when the chat opens while it still unfolds";
}

TEST_F(MainScreen, TheBarsComeBackFromACopyAsTheyWere) {
    enterMainScreen();
    // Goes into a copy and back twice, once from folded and once from unfolded bars; the copy
    // hides them and leaving has to restore the state they had.
    for (bool unfolded : {false, true}) {
        if (unfolded) bars().showIcon();
        wait(.5);
        the<CopySceneManager>().checkAndEnterScene({.worldId = 2401});
        wait(1);
        ASSERT_NE(the<RoleManager>().getCopyId(), 0);
        EXPECT_FALSE(sees("商城"));
        the<CopyManager>().leave();
        wait(1);
        EXPECT_TRUE(sees("商城"));
        EXPECT_EQ(sees("护送"), unfolded);
    }
    // Now the menu is open on entering and folds inside the copy. What was remembered on the way
    // in no longer holds, so leaving must not unfold the bars.
    menu().showIcon();
    wait(1);
    the<CopySceneManager>().checkAndEnterScene({.worldId = 2401});
    wait(1);
    menu().hideIcon();
    the<CopyManager>().leave();
    wait(1.5);
    EXPECT_FALSE(sees("护送")) << "the menu has folded meanwhile";
}

TEST_F(MainScreen, TheMenuUnfoldsForANewIconOnly) {
    enterMainScreen();
    // The bag's icon lives in the menu, which therefore opens by itself to receive it: still open
    // after 4 seconds, folded again by the sixth.
    tell(EventName::OPEN_MAIN_ICON_START, int(ENUM::ICON_ID::BAG));
    wait(4);
    EXPECT_TRUE(menu().isExpanded());
    EXPECT_TRUE(sees("背包"));
    wait(2);
    EXPECT_FALSE(menu().isExpanded()) << "and the skill pad is back";
}

TEST_F(MainScreen, AWornPieceThatChangesIsNotTakenForAThingOfTheBag) {
    start();
    // Both messages name place 0x44 but different bags. Compared by place alone, 12 pieces would
    // seem to have turned into 1 and a loss would be told; the bag's type has to be part of the
    // key.
    constexpr int Place = 0x44; // in the bag, and a slot
    push(GCItemChangeNotify{
        {{.itemId = 0x20030003, .sId = 1, .bagType = GameDef::BAGTYPE_BAG, .pos = Place, .count = 12}}});
    push(GCItemChangeNotify{
        {{.itemId = 0x144053C0, .sId = 2, .bagType = GameDef::BAGTYPE_Fly_EQUIP, .pos = Place, .count = 1}}});
    wait(.5);
    EXPECT_TRUE(sees("获得"));
    EXPECT_FALSE(sees("消耗"));
}

TEST_F(MainScreen, GainsAreTold) {
    start();
    PracticePlayer& player = *server().player();
    // Given on the server's side, so the lines appear only if the change travels to the client and
    // is compared there with what he had.
    player.addItem(0x20030003, 7);
    player.addProp(RoleProp::gold, 100);
    player.addProp(RoleProp::exp, 1200);
    wait(.6);
    EXPECT_TRUE(sees("获得"));
    EXPECT_TRUE(sees("e+1200"));
    EXPECT_EQ(the<BagManager>().getItemCount(0x20030003), 7);
    const auto& lines = the<ChatManager>().getSysLines();
    auto told = [&](std::string_view text) {
        return std::ranges::any_of(lines,
                                   [&](const std::string& line) { return line.find(text) != std::string::npos; });
    };
    EXPECT_TRUE(told("飞羽"));
    tell(EventName::GET_NEW_EQUIP_EVENT, ItemIdEvent{0x10115460});
    wait(.3);
    shot("main-new-equipment");
    EXPECT_TRUE(sees("新装备"));
    EXPECT_TRUE(told("100元宝"));
    // The death message brings the bonus and the experience follows separately. The gain of 500
    // matches it and is told with its 20%; the 300 after it is told plainly.
    push(GCMonsterDeadNotify{.exp = 500, .expPercentage = 20});
    for (int gain : {500, 300}) // of the hunt in which it fell, and a further one
        player.addProp(RoleProp::exp, gain, PLAY_CHARGE_NOTIFY_REASON::guaJiPrize);
    wait(.6);
    EXPECT_TRUE(sees("e+500(+20%)"));
    EXPECT_TRUE(sees("e+300"));
    EXPECT_FALSE(find("e+500", 2));
    // Enough to fill the level and go 700 into the next. With 400 of 1000 that makes 600 + 700 =
    // 1300, and the full 1300 must be told and added to the hunt, not the difference between the
    // two bars.
    std::int64_t beyond = player.prop(RoleProp::expMax) - player.prop(RoleProp::exp) + 700;
    int level = player.role.level;
    std::int64_t hunted = the<HuntManager>().exp();
    practiceGainExp(player, beyond, PLAY_CHARGE_NOTIFY_REASON::guaJiPrize);
    wait(.6);
    EXPECT_EQ(player.role.level, level + 1);
    EXPECT_EQ(the<HuntManager>().exp(), hunted + beyond);
    EXPECT_TRUE(sees("e+" + std::to_string(beyond)));
    tell(EventName::SHOP_CLICK_BUY_EVENT, ShopClickBuyEvent{10027, 2});
    EXPECT_EQ(last<CGMallBuyReq>().count, 2);
}

TEST_F(MainScreen, KillsInARow) {
    start();
    auto& world = the<WorldManager>();
    // Brings in a player 50 to the right of the hero, makes him the target, strikes him if asked
    // and lets him die. The second between blow and death gives the attack time to count.
    auto fell = [&](const ObjId& id, bool isStruck) { // a player beside the hero
        Point at = world.getHero()->getPosition();
        push(GCObjEnterNotify{{{.objId = id, .pos = {at.x + 50, at.y}, .hp = 1, .maxHp = 1}}, {}, {}});
        the<TargetManager>().setToAttackObjId(world.getQuarnel().getHeroId(), id);
        if (isStruck) the<WorldProcessManager>().getObjSkillProcessor().attack(1001, 1);
        wait(1);
        push(GCObjStatusNotify{id, ObjStatus::DEAD});
        wait(.1);
    };
    fell("4294968101", true);
    // He was the target but was never struck, so his death adds nothing: the row stands at one and
    // is not shown.
    fell("4294968102", false);
    EXPECT_FALSE(sees("连杀")) << "one kill is no row";
    fell("4294968103", true);
    fell("4294968104", true);
    EXPECT_TRUE(sees("连杀"));
    shot("main-kills");
    // After the hero's death the next kill begins a new row. It is reported by the event alone,
    // and one is too few to show.
    push(GCPlayerDeadNotify{});
    wait(4);
    the<EventManager>().dispatchEvent(EventName::ACTIVE_SCENE_KILL_PEOPLE);
    wait(.1);
    EXPECT_FALSE(sees("连杀")) << "his own death ends it";
}

TEST_F(MainScreen, HeraldAnnouncesTheHighestStep) {
    // The limit is set before the screen is entered; the role starts below it and passes it later
    // with level 95.
    require<HeraldConfig>().find(11)->condition.level = 90;
    start();
    auto& herald = module<HeraldModule>("Herald");
    ASSERT_TRUE(herald.showing());
    EXPECT_EQ(herald.showing()->funcId, 419);
    // The function must be closed to be worth announcing, and the level reached; with both given
    // it takes the place of 419.
    push(GCUpdataFuncRsp{{{113001, 0}}});
    server().player()->setProp(RoleProp::level, 95);
    wait(1);
    ASSERT_TRUE(herald.showing());
    EXPECT_EQ(herald.showing()->funcId, 113001);
    // Once it opens nothing is announced, not even the lower step shown before.
    push(GCUpdataFuncRsp{{{113001, 1}}});
    EXPECT_FALSE(herald.showing());
    herald.showEffect2({.title = "word/xinshouyindao_zi_xianyu.png",
                        .image = "icon_182.png",
                        .desc = "全新的仙羽，等你来穿戴！",
                        .itemList = {{0x20030001, 5, 1}, {0x10115460, 1, 1}}});
    wait(.5);
    shot("herald-gain");
    tapAt({100, 100});
    wait(.1);
    EXPECT_FALSE(sees("点击获得"));
}

TEST_F(MainScreen, SideBoxFollowsTheScene) {
    start();
    EXPECT_TRUE(sees("任务"));
    EXPECT_EQ(module<MainMinBoxModule>("MainMinBox").openChild(), "MainTask");
    tap("队伍");
    EXPECT_EQ(module<MainMinBoxModule>("MainMinBox").openChild(), "TeamInfo");
    // The style is chosen from the scene and the activities that run: with this one reported,
    // scene 1001 gives its own box instead of the tasks.
    push(GCCopyActivityStateNotify{{{CopyDef::RoastID, 600}}});
    EXPECT_EQ(MainMinBoxModule::makeMinBoxStyleData(1001).type, "RoastInfo");
    tell(EventName::GUIDE_SHOW_MIN_BOX_EVENT, std::string("collect"));
    EXPECT_EQ(module<MainMinBoxModule>("MainMinBox").openChild(), "CollectInfo");
}

TEST_F(MainScreen, TheTeamHasItsTabAsSoonAsHisLevelGivesIt) {
    // One level short of the limit: no tab at 50, and at 51 it has to come without entering the
    // screen again.
    server().onNewRole = [](PracticePlayer& player) { player.setProp(RoleProp::level, 50); };
    start();
    EXPECT_FALSE(sees("队伍"));
    server().player()->setProp(RoleProp::level, 51);
    waitFor("队伍", 2);
}

TEST_F(MainScreen, SideBoxCountsDownTheGuildsActivity) {
    start();
    EXPECT_FALSE(sees("切换"));
    // Membership comes first, since the activity belongs to a guild.
    server().player()->setProp(RoleProp::gangId, 5);
    wait(.1);
    // 100 seconds, looked at a little over two seconds later, leave 1:37 or 1:38, so only the part
    // 1:3 is compared.
    push(GCGangActivityStartNotify{1, 100});
    wait(2.1);
    EXPECT_TRUE(sees("队伍")) << "the tasks keep their place";
    tap("切换");
    wait(.1);
    EXPECT_TRUE(sees("活动剩余时间：1:3"));
    shot("main-guild-activity");
    // The activity is showing, so the first switch leads to the team's tab and the second back to
    // the countdown, each made from the folded panel.
    for (const char* now : {"队伍", "活动剩余时间"}) { // also while the panel is folded
        tell(EventName::MAIN_MIN_MENU_EXPAND, false);
        wait(.3);
        tap("切换");
        wait(.3);
        EXPECT_TRUE(sees(now));
    }
    // A second start message replaces the time that was left: the count drops from over a minute
    // to 5 seconds.
    push(GCGangActivityStartNotify{1, 5});
    wait(.1);
    EXPECT_TRUE(sees("活动剩余时间：0:05"));
    wait(6);
    EXPECT_TRUE(sees("活动已结束"));
    // The notice of the end stays until he switches away; about a second later the switch itself
    // has to go.
    tap("切换");
    EXPECT_FALSE(sees("活动已结束"));
    wait(1.1);
    EXPECT_FALSE(sees("切换"));
}

TEST_F(MainScreen, OthersMarkTheIcons) {
    start();
    int heard = 0;
    // The number in info is handed to the callback on a click, which is how the 7 arrives in
    // heard.
    tell(EventName::MAIN_ICON_UPDATE_ICON_TEXT,
         IconTextEvent{
             .iconId = 112, .timeTxt = "04:59", .callFunc = {&bars(), [&](int link) { heard = link; }}, .info = 7});
    tell(EventName::MAIN_ICON_UPDATE_IMAGE_NUM, IconNumberEvent{113, 5});
    // Three seconds: at 1.2 the clock shows its last digits, and after 4.2 the text has to be
    // gone.
    tell(EventName::MAIN_ICON_UPDATE_LEFT_TIME, IconTimeEvent{.iconId = 114, .time = 3});
    tell(EventName::MAIN_ICON_ADD_FREEBUYOPEN, true);
    tell(EventName::MAIN_ICON_ADD_BAIBEIFANLI, true);
    tell(EventName::MAIN_ICON_BAIBEIFANLI_EFFECT, true);
    tell(EventName::MAIN_ICON_UPDATE_ZUDUI_ICON, true);
    tell(EventName::MAIN_ICON_UPDATE_VIP_RED, true);
    tell(EventName::PASSION_ICON_PERCENT, IconPercentEvent{2});
    tell(EventName::ICON_FULL_STATE_CHANGE_EVENT, IconStateEvent{"add", IconStateEvent::SwordPool, 3});
    tell(EventName::ICON_FULL_STATE_CHANGE_EVENT, IconStateEvent{"add", ENUM::ICON_ID::PASSION, 0});
    for (int id : {101, 102, 121, 131, 143})
        tell(EventName::ICON_FULL_STATE_CHANGE_EVENT, IconStateEvent{"add", id, 0});
    wait(1.2);
    shot("main-marks");
    EXPECT_TRUE(sees("00:00:0"));
    icon(112)->click();
    EXPECT_EQ(heard, 7);
    wait(3);
    EXPECT_FALSE(sees("00:00:0")) << "it is over";
}

TEST_F(MainScreen, TheMarkOfANewIconGoesWithTheFirstTap) {
    constexpr int Invest = 107, Plan = 355, Rebate = 75; // an icon and two functions
    start();
    // Both functions are closed before one opens, so that the icon counts as new while the test is
    // looking.
    push(GCUpdataFuncRsp{{{Plan, 0}, {Rebate, 0}}});
    push(GCUpdataFuncRsp{{{Plan, 1}}});
    wait(.1);
    ASSERT_TRUE(icon(Invest)->child("desc"));
    icon(Invest)->click();
    EXPECT_FALSE(icon(Invest)->child("desc"));
}

TEST_F(MainScreen, TheLatestWayToBecomeStrongerIsToldUntilTheListWasSeen) {
    constexpr int Pets = 163, Forge = 4;                                  // an icon and a function
    // Not a mere look: the comma closes the offer first, and only the result of sees is returned.
    auto shows = [&] { return close("AdTips"), sees("有骑宠可以提升"); }; // the day's offer may lie on it
    start();
    the<RedPointManager>().markIcon(Pets, true);
    wait(.1);
    shot("main-hint");
    EXPECT_TRUE(shows());
    // The hint comes and goes, so the test waits for it to vanish and then to return, up to 25
    // seconds each.
    EXPECT_TRUE(comes([&] { return !shows(); }, 25)) << "the bubble rests";
    EXPECT_TRUE(comes(shows, 25));
    // Opening the list counts as having seen it; the old hint stays away, but a tip set afterwards
    // is told again.
    open("ElevateTips");
    close("ElevateTips");
    EXPECT_FALSE(shows());
    the<ElevateTipsManager>().setTips("gem", true);
    EXPECT_TRUE(sees("宝石可以镶嵌"));
    // A tip whose function closes is withdrawn at once, without waiting for the bubble to rest.
    push(GCUpdataFuncRsp{{{Forge, 0}}});
    EXPECT_FALSE(sees("宝石可以镶嵌"));
}

TEST_F(MainScreen, AnIconTellsWhoWaitsUntilHeHasHisAnswer) {
    // The request has to be there before he enters, so the icon must learn of it on entering and
    // not from a later message.
    startsWith({"Friend"});
    start();
    shot("main-waiting");
    ASSERT_TRUE(findNamed("tip2"));
    tap(findNamed("tip2"));
    wait(.2);
    ASSERT_TRUE(isOpen("FriendApply"));
    tap("全部同意");
    wait(1.5);
    EXPECT_FALSE(findNamed("tip2"));
}

TEST_F(MainScreen, TipsAskForATap) {
    start();
    int tapped = 0;
    for (int index = 1; index <= 3; ++index)
        tell(EventName::MAIN_SHOW_TIPS_ICON,
             TipsIconEvent{.isShow = true, .index = index, .callback = {&bars(), [&](int at) { tapped = at; }}});
    // Takes the second place again, now with a label and no callback, so the tap has no order to
    // carry out and just removes it.
    tell(EventName::MAIN_SHOW_TIPS_ICON,
         TipsIconEvent{.isShow = true, .index = 2, .controlData = TipsIconEvent::Control{.name = "去看看"}});
    // The way and the rate of experience are there for the picture; no check below depends on
    // them.
    tell(EventName::HERO_TASK_AUTO_MOVING, WayTarget{1002, {300, 300}, {}});
    push(GCPlayerOnLineExpRateNotify{.onLineExpRate = 123456});
    wait(.3);
    shot("main-tips");
    tap("去看看");
    wait(.1);
    EXPECT_FALSE(sees("去看看")) << "without an order of its own a tap ends it";
    // Shown for 5 seconds: there at 0.2, gone after 6.2.
    tell(EventName::TIPS_ADD_TEXT_EVENT, CopyTip{.text = "首领即将出现", .time = 5});
    wait(.2);
    shot("main-tips-line");
    EXPECT_TRUE(sees("首领即将出现"));
    wait(6);
    EXPECT_FALSE(sees("首领即将出现"));
}

TEST_F(MainScreen, CopiesShowTheWayOut) {
    start();
    int left = 0;
    // This order only counts, so the tap does not lead out of the copy; the test takes the button
    // away and changes the scene itself.
    the<CopyManager>().setExitBtnState(true, "退出副本", {&bars(), [&left] { ++left; }});
    // Measured from the right edge, so it follows the width of the screen.
    Point exit{the<Scene>().size().width - 70, 648};
    the<WorldManager>().enterWorld({.worldId = 2201});
    wait(1);
    ASSERT_EQ(the<RoleManager>().getSceneId(), 2201);
    server().player()->addProp(RoleProp::exp, the<RoleManager>().getProp(RoleProp::expMax) / 5);
    wait(.05);
    shot("main-copy");
    EXPECT_TRUE(sees("退出副本"));
    tapAt(exit);
    EXPECT_EQ(left, 1);
    the<CopyManager>().setExitBtnState(false);
    menu().showIcon();
    wait(1.2);
    EXPECT_TRUE(sees("护送")) << "the menu brings the bars back";
    menu().hideIcon(true);
    wait(1.2);
    push(GCUpdataFuncRsp{{{536, 1}}});
    the<WorldManager>().enterWorld({.worldId = 1001});
    wait(1);
    shot("main-copy-left");
    EXPECT_FALSE(sees("退出副本"));
    bars().showIcon();
    wait(.5);
    EXPECT_TRUE(sees("护送"));
}

TEST_F(MainScreen, IconsTellWhatComesNext) {
    // A Tuesday, 90 seconds before noon. The clock set here still moves on with wait, which the
    // steps below rely on.
    the<Clock>().stopByHand(Date::at(2026, 12, 22, 11, 58, 30));
    start();
    auto& icons = bars().icons();
    EXPECT_TRUE(icons.isOpen(*icons.find(ENUM::ICON_ID::NEXTACT)));
    EXPECT_TRUE(sees("12:00开启"));
    EXPECT_TRUE(sees("0小时22分钟")) << "to the final of the championship";
    // A negative number means the activity is yet to begin, a positive one how many seconds it has
    // left.
    push(GCCopyActivityStateNotify{{{CopyDef::COPY_BOOZE_ACT_ID, -90}}});
    wait(1.1);
    EXPECT_FALSE(sees("宴会开席")) << "before it begins";
    push(GCCopyActivityStateNotify{{{CopyDef::COPY_BOOZE_ACT_ID, 90}}});
    wait(1.1);
    EXPECT_TRUE(comes([&] { return sees("宴会开席"); }, 10));
    shot("main-activities");
    EXPECT_TRUE(sees("01:29") || sees("01:28"));
    // Carries the time past noon and uses up the activity's 90 seconds, so its icon closes and the
    // next one is announced for 12:30.
    wait(90);
    EXPECT_FALSE(icons.isOpen(*icons.find(ENUM::ICON_ID::BOOZEACT)));
    EXPECT_TRUE(sees("12:30开启"));
    the<Clock>().stopByHand(Date::at(2026, 12, 22, 19, 58, 30));
    wait(1.1);
    EXPECT_TRUE(sees("仙盟领地") && !sees("仙盟争霸")) << "guilds have one battle an evening";
    the<Clock>().stopByHand(Date::at(2026, 12, 22, 20, 58, 30));
    wait(1.1);
    // The second icon of two with the same starting time must open its own activity and not that
    // of the first.
    icon(ENUM::ICON_ID::NEXTACT2)->click();
    EXPECT_TRUE(isOpen("LocalBattle")) << "each of two that start together leads to itself";
}

TEST_F(MainScreen, CollectingEndsATaskUnlessTheHeroLeaves) {
    start();
    constexpr int Herb = 60302, Task = 10005;
    TaskRecord task{.id = Task, .state = TaskState::RECEIVED, .condition = 1};
    push(GCNewTaskRsp{{task}});
    AddonData addon{.func = "showTaskEffect", .npcId = Herb};
    open(addon);
    EXPECT_TRUE(sees("正在采集"));
    wait(1);
    // The hero leaves after one second. Three more would have been enough to finish, so a count of
    // 0 shows that the collecting was broken off.
    tell(EventName::MAP_OBJ_UNSELECTED, ObjUnselectedEvent{});
    wait(3);
    EXPECT_EQ(sent<CGTaskTalkDoneReq>(), 0);
    open(addon);
    // Left alone, it is done within 3.2 seconds: the request names the herb and the addon closes
    // by itself.
    wait(3.2);
    EXPECT_EQ(last<CGTaskTalkDoneReq>().npc, Herb);
    EXPECT_FALSE(the<TaskManager>().isTaskCollecting());
    EXPECT_FALSE(the<ModuleManager>().isOpen("Addon"));
    open(AddonData{.func = "showTaskEffect", .npcId = 1});
    EXPECT_TRUE(sees("当前没有可以在这里采集的任务"));
}

TEST_F(MainScreen, WhatCameWithALostConnectionIsTold) {
    open("NetState");
    startsWith({"Bag"});
    start();
    // Changes the saved bag while the connection is down, so no message reports it. The client can
    // notice only by comparing what it had with what it gets after coming back, within the 2.5
    // seconds.
    auto loseFor = [this](const std::function<void(std::map<int, ItemRecord>&)>& change) {
        cut();
        wait(.05);
        change(server().rolesOf("practice").front().items[GameDef::BAGTYPE_BAG]);
        wait(2.5);
    };
    loseFor([](auto& bag) { // only the first thing has moved
        // Copied before the erase, which ends the iterator's life. The bag must hold at least two
        // things, as the new place is one past the last that remains. Nothing was gained or lost,
        // so nothing may be told.
        ItemRecord first = bag.begin()->second;
        bag.erase(bag.begin());
        first.pos = bag.rbegin()->first + 1;
        bag[first.pos] = first;
    });
    EXPECT_FALSE(sees("获得") || sees("消耗"));
    loseFor([](auto& bag) { bag.begin()->second.count += 5; });
    EXPECT_TRUE(sees("获得"));
}

TEST_F(MainScreen, AttackerCanBeAnswered) {
    start();
    tell(EventName::HOSTILITY_CHANGE_EVENT, 2);
    wait(.1);
    shot("main-hostility");
    // Derives from Object so that a Ref can hold it and its method can be registered as a
    // listener.
    struct Ear : Object {
        int heard = 0;
        void hear() { ++heard; }
    };
    Ref<Ear> ear = new Ear;
    the<EventManager>().addEventListener(EventName::HOSTILITY_ATTACK_EVENT, ear.get(), &Ear::hear);
    tapAt({the<Scene>().size().width - 353, 135});
    EXPECT_EQ(ear->heard, 1);
    // The listener was registered through a bare pointer, so it is taken off before the Ref lets
    // go of it.
    the<EventManager>().removeAll(ear.get());
    tell(EventName::HOSTILITY_CHANGE_EVENT, 0);
}

} // namespace
} // namespace zk
