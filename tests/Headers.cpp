/*
 * Plays the main screen against a practice server and checks what its head panels show: the
 * player's own, the selected target's, the buff list, the PK modes and the stores that refill him.
 * State changes come by two roads: a pushed notify reaches the client directly, while a change to
 * the server's player needs some waiting before the client shows it. The checks then look for
 * texts on the screen, for values in the managers or for the last request sent. An object has to
 * be added before it is selected, and enterMainScreen comes before either.
 */
#include "core/Tables.h"
#include "events/Combat.h"
#include "events/Guide.h"
#include "events/World.h"
#include "module/common/fight/HeaderUI.h"
#include "module/modules/MainModule/ui/BuffCell.h"
#include "module/modules/MainModule/ui/HeaderPage.h"
#include "practice/People.h"
#include "practice/PracticeServer.h"
#include "practice/World.h"
#include "protocol/Chat.h"
#include "protocol/CopyDef.h"
#include "protocol/Guild.h"
#include "protocol/Move.h"
#include "state/copy/CopyManager.h"
#include "state/copy/CopySceneManager.h"
#include "state/item/BagManager.h"
#include "state/player/RoleManager.h"
#include "state/world/SkillManager.h"
#include "state/world/TargetManager.h"
#include "state/world/WorldManager.h"
#include "support/PlayerTest.h"
#include "tables/Love.h"

namespace zk {
namespace {

class Headers : public PlayerTest {
protected:
    // Announces a person or a monster by one and the same notify, whose list is picked by
    // category. The position given by the caller is overwritten, so all of them stand at (1200,
    // 700).
    ObjId add(ObjRecord record, int category) {
        // Copied before the record is moved into the notify, since the caller needs the id to
        // select the object later.
        ObjId id = record.objId;
        record.pos = {1200, 700};
        GCObjEnterNotify notify;
        (category == ObjCategory::HUMAN ? notify.playerList : notify.monsterList).push_back(std::move(record));
        push(notify);
        return id;
    }
    // Selects in the name of the own player and runs a frame, so that the panel has followed when
    // this returns. An empty id takes the selection away.
    void select(const ObjId& id) {
        the<TargetManager>().setCurrSelectObjId(the<RoleManager>().getPlayerId(), id);
        frame();
    }
    // Sends hp alone, without maxHp, so a panel must keep the maximum it knows. The id may belong
    // to nobody.
    void hp(const ObjId& id, std::int64_t value) {
        push(GCPlayerAttrBroadcast{id, {{RoleProp::hp, value}}});
        frame();
    }
};

TEST_F(Headers, ThePlayerSeesHimself) {
    startsWith({"Header"});
    enterMainScreen();
    auto& role = the<RoleManager>();
    // Reads the client's values anew at each call, so the panel is compared with what the role
    // holds at that moment and not with numbers from the start.
    auto life = [&] {
        return std::to_string(role.getProp(RoleProp::hp)) + "/" + std::to_string(role.getProp(RoleProp::maxHp));
    };
    EXPECT_TRUE(sees(life()));
    EXPECT_TRUE(sees(std::to_string(role.getProp(RoleProp::power))));
    server().player()->setProp(RoleProp::hp, role.getProp(RoleProp::maxHp) / 2);
    wait(1.2);
    EXPECT_TRUE(sees(life()));
    shot("header-role");

    // A gain is rolled up: after a tenth of a second the old number still stands, and four seconds
    // later the whole 1000 has been added.
    std::int64_t power = role.getProp(RoleProp::power);
    server().player()->setProp(RoleProp::power, power + 1000);
    wait(.1);
    EXPECT_TRUE(sees(std::to_string(power)));
    wait(4);
    EXPECT_TRUE(sees(std::to_string(power + 1000))) << "it has rolled there";
    // From power + 1000 this is a drop of 1005, and the new number must stand there after the same
    // tenth of a second that was too short for the gain.
    server().player()->setProp(RoleProp::power, power - 5);
    wait(.1);
    EXPECT_TRUE(sees(std::to_string(power - 5))) << "a loss shows at once";
}

TEST_F(Headers, APageTakesItsPortraitsAway) {
    enterMainScreen();
    Ref<HeaderPage> page = new HeaderPage;
    page->load();
    Ref<HeaderUI> portrait = page->updateUI();
    portrait->setHeaderName("云中鹤 60级");
    // Given a portrait, updateUI fills that one and hands it back; called without one, as above,
    // it makes a new one.
    EXPECT_EQ(page->updateUI(portrait), portrait);
    EXPECT_TRUE(sees("云中鹤"));
    // The test still holds a reference to the portrait, so its name vanishes because dispose takes
    // it off the screen, not because the last reference is gone.
    page->dispose();
    EXPECT_FALSE(sees("云中鹤"));
}

TEST_F(Headers, OneForEachKindOfTarget) {
    enterMainScreen();
    ObjId wolf = add({.objId = "w1", .objType = 0x70010001, .objName = "山狼", .level = 35, .hp = 750, .maxHp = 1000},
                     ObjCategory::MONSTER);
    ObjId friendId = add({.objId = "4294968000", .objName = "青萝", .level = 42, .hp = 500, .maxHp = 800, .career = 2},
                         ObjCategory::HUMAN);
    select(wolf);
    EXPECT_TRUE(sees("山狼  Lv.35"));
    shot("header-monster");
    // Clears the count, so that the 0 and the 1 below stand for these two taps alone.
    forgetSent();
    tapAt({700, 590});
    EXPECT_EQ(sent<CGMoveReq>(), 0) << "the hero doesn't walk to what lies behind a portrait";
    // Ninety units lower the ground is hit. Without this second tap the first check would also
    // pass if he couldn't walk at all.
    tapAt({700, 500});
    EXPECT_EQ(sent<CGMoveReq>(), 1);
    select(friendId);
    EXPECT_FALSE(sees("山狼  Lv.35"));
    EXPECT_TRUE(sees("500/800"));
    // The broadcast names hp alone; the 800 still comes from the record with which the person
    // entered.
    hp(friendId, 400);
    EXPECT_TRUE(sees("400/800")) << "what else is known stays";
    hp("somebody", 7);
    EXPECT_TRUE(sees("400/800"));
    push(GCAddBuffNotify{{{.buffId = 2, .targetId = friendId, .lastTime = 90}}});
    wait(.2);
    shot("header-human");
    select("");
    EXPECT_FALSE(sees("400/800"));
}

TEST_F(Headers, TrumpetsPassBelowTheTarget) {
    enterMainScreen();
    ObjId other = add({.objId = "4294968000", .objName = "青萝", .level = 42, .hp = 500, .maxHp = 800, .career = 2},
                      ObjCategory::HUMAN);
    push(GCTrumpetNotify{{.playerId = other, .name = "青萝", .career = 2}, "有人组队去打赤焰龙皇吗"});
    wait(4);
    // Looks the text up afresh each time, as it may have moved. On the screen y grows upwards, so
    // a smaller value lies lower.
    auto height = [this] { return find("有人组队")->toScreen({0, 0}).y; };
    float usual = height();
    select(other);
    push(GCAddBuffNotify{{{.buffId = 2, .targetId = other, .lastTime = 90}}});
    wait(.2);
    shot("header-trumpet");
    EXPECT_LT(height(), usual);
    select("");
    // Compared exactly: the trumpet has to return to the very place it had, not just near it.
    EXPECT_EQ(height(), usual);
}

TEST_F(Headers, ABossHasLayersAShieldAndSomebodyToChase) {
    enterMainScreen();
    // Tells the client another scene id without a journey there.
    push(GCPlayerDataUpdata{.baseAttr = {{RoleProp::sceneId, 105053}}});
    ObjId boss =
        add({.objId = "b1", .objType = 0x70110005, .objName = "赤焰龙皇", .level = 90, .hp = 90000, .maxHp = 100000},
            ObjCategory::MONSTER);
    select(boss);
    // Selecting the boss is enough to ask whom it hates; nothing has been tapped for it.
    EXPECT_EQ(last<CGGetHatredReq>().objId, boss);
    // The broadcast carries the shield's present value but not its maximum. Until the server has
    // told that, the present value serves for both, which gives 500/500; the answer of 800 turns
    // it into 500/800.
    push(GCPlayerAttrBroadcast{boss, {{RoleProp::shield, 500}}});
    frame();
    EXPECT_TRUE(sees("500/500"));
    // The maximum is asked for by the kind of monster, objType, and not by the id of this one.
    EXPECT_EQ(last<CGBossGetMaxShieldNumReq>().monsterId, 0x70110005u);
    push(GCBossGetMaxShieldNumRsp{800});
    frame();
    EXPECT_TRUE(sees("500/800"));
    // The hatred falls on the player himself, which is why the tap further down is answered with
    // the text that the boss attacks him.
    push(GCUpdateHatredNotify{boss, the<RoleManager>().getPlayerId()});
    push(GCAddBuffNotify{{{.buffId = 2, .targetId = boss, .lastTime = 90}}});
    wait(1.5);
    shot("header-boss");
    // A shield of 0 takes its numbers away altogether instead of showing 0/800.
    push(GCPlayerAttrBroadcast{boss, {{RoleProp::shield, 0}}});
    frame();
    EXPECT_FALSE(sees("500/800"));
    tap("归属玩家");
    wait(.2);
    EXPECT_TRUE(sees("BOSS正在攻击您"));
    shot("header-boss-without-shield");
    select("");
}

TEST_F(Headers, BuffsRunDownAndCanBeCancelled) {
    enterMainScreen();
    PlayerId own = the<RoleManager>().getPlayerId();
    tap("BUFF");
    wait(.3);
    // If the first tap has brought up a list with cells, it is shut again, so that the later tap
    // on the same button opens it.
    if (findNamed("cell")) tapAt({5, 5});
    // The first buff has 100 seconds left and is stacked three times; the second has a lastTime of
    // 0 and so counts as run out at once.
    push(GCAddBuffNotify{{{.buffId = 2, .targetId = own, .lastTime = 100, .overlayCount = 3},
                          {.buffId = 3, .targetId = own, .lastTime = 0},
                          {.buffId = 9999, .targetId = own, .lastTime = 9}}});
    wait(2);
    tap("BUFF");
    wait(.3);
    EXPECT_TRUE(sees("力量祝福"));
    EXPECT_FALSE(sees("守护祝福")) << "it has run out already";
    // Of 100 seconds about 2.3 have gone by, which leaves 1 minute 37. The text breaks off after
    // the 3, so anything from 1:30 to 1:39 passes and a slow frame does no harm.
    EXPECT_TRUE(sees("剩余1分3"));
    shot("header-buffs");
    // A tap on the buff asks first; the request goes out after the confirmation.
    tap("力量祝福");
    wait(.2);
    tap("确定");
    wait(.3);
    EXPECT_EQ(last<CGRemoveBuffReq>().buffId, 2);
    EXPECT_FALSE(sees("力量祝福"));

    // With 100 seconds to go this buff can't have run out after two. It must vanish because the
    // list that follows replaces what was known, and an empty list leaves nothing.
    push(GCUpdateBuffNotify{{{.buffId = 3, .targetId = own, .lastTime = 100}}});
    wait(2);
    push(GCBuffListNotify{}); // after a lost connection, in which it has ended
    tap("BUFF");
    wait(.3);
    EXPECT_FALSE(sees("守护祝福"));

    // Ends at 0 + 10, long before the present time. What is left would be negative and is shown as
    // 0 seconds.
    BuffRecord over{.buffId = 2, .lastTime = 10, .startTime = 0};
    EXPECT_EQ(getBufferTime(over), "剩余0秒");
}

TEST_F(Headers, MurderersArePunishedForAWhile) {
    enterMainScreen();
    // Opens the list, notes whether the punishment is in it, and taps beside it before returning.
    // Were the list left open, the next call would start from the wrong state.
    auto isPunished = [this] {
        tap("BUFF");
        wait(.4);
        bool told = sees("杀戮惩罚");
        tapAt({1000, 300});
        return told;
    };
    EXPECT_FALSE(isPunished());
    server().player()->setProp(RoleProp::punishTime, 600);
    wait(1.2);
    EXPECT_TRUE(isPunished());
    server().player()->setProp(RoleProp::punishTime, 0);
    wait(.2);
    EXPECT_FALSE(isPunished());
}

TEST_F(Headers, OtherPlayersCanBeMet) {
    enterMainScreen();
    ObjId other =
        add({.objId = practicePersonId(3), .objName = "听雨眠", .level = 60, .hp = 1, .maxHp = 1, .career = 1},
            ObjCategory::HUMAN);
    select(other);
    // Reckoned from the middle of the top edge, so it holds for any width: on a scene of 1280 by
    // 720 it is (518, 586).
    tapAt({the<Scene>().size().width / 2 - 170 + 48, the<Scene>().size().height - 90 - 44}); // his portrait
    wait(.5);
    EXPECT_TRUE(isOpen("PlayerMenu"));
}

TEST_F(Headers, SomeBuffsTellWhatTheyAreWorthNow) {
    enterMainScreen();
    wait(.2);
    // The buffs pushed below carry ids but no worth. That comes from elsewhere: the 45 here
    // becomes 45%, the banner level 7 becomes 7%, and the ring worn at level 3 accounts for the
    // other two numbers.
    push(GCWorldLevelExpBuffRsp{95, 45});
    push(GCGangInfoRsp{.bannerLevel = 7});
    const MarryConfig* rings = require<MarryConfig>().find(1);
    // The ring's item id is taken from the table, and it goes into the equipment at position 13,
    // not into the bag.
    push(GCItemChangeNotify{{{.itemId = rings->marryRingItemId,
                              .bagType = GameDef::BAGTYPE_EQUIP,
                              .pos = 13,
                              .count = 1,
                              .equipLevel = 3}}});
    PlayerId own = the<RoleManager>().getPlayerId();
    GCAddBuffNotify all;
    // With a lastTime of -1 a buff stays in the list, while 0 would mean that it has run out.
    for (int buff : {1000, 5100, 5101}) all.buffList.push_back({.buffId = buff, .targetId = own, .lastTime = -1});
    push(all);
    wait(1.2);
    tap("BUFF");
    wait(.4);
    for (const char* text : {"获得的经验提高45%", "全体属性提高7%", "+1800", "+150"}) EXPECT_TRUE(sees(text)) << text;
    shot("header-special-buffs");
}

TEST_F(Headers, PotionsGiveMoreExperience) {
    enterMainScreen();
    server().player()->addItem(0x20080002, 2);
    wait(.1);
    the<BagManager>().useItem(the<BagManager>().getItemPosByItemId(0x20080002), 2);
    wait(.2);
    // Bound once and read again after each further item, which relies on the manager changing this
    // same list in place.
    const auto& buffs = the<SkillManager>().getBuffList();
    ASSERT_TRUE(buffs.contains(3202));
    // Two used in one go add up their times: 2 * 3600 = 7200 seconds.
    EXPECT_EQ(buffs.at(3202).lastTime, 2 * 3600);
    server().player()->addItem(0x20080001, 1);
    wait(.1);
    the<BagManager>().useItem(the<BagManager>().getItemPosByItemId(0x20080001), 1);
    wait(.2);
    EXPECT_TRUE(buffs.contains(3201) && buffs.contains(3202)) << "a weaker one ends none";
    // The pills are taken one after the other, so the second meets a buff that is already running
    // and has to lengthen it to more than 540 seconds.
    for (int i = 0; i < 2; ++i) {
        server().player()->addItem(0x30000001, 1);
        wait(.1);
        the<BagManager>().useItem(the<BagManager>().getItemPosByItemId(0x30000001), 1);
        wait(.2);
    }
    EXPECT_GT(buffs.at(82).lastTime, 9 * 60) << "of two pills";
    // Both the share and the buff are the server's own, so no waiting is needed between the two
    // readings.
    int share = practiceExpShare(*server().player());
    practiceTakeBuff(*server().player(), 1);
    EXPECT_EQ(practiceExpShare(*server().player()), share - 20) << "as the blessing says that he comes with";
}

TEST_F(Headers, ThePkModeIsChosen) {
    enterMainScreen();
    auto mode = [] { return int(the<RoleManager>().getHumanData()->getPkMode()); };
    tap("和平");
    wait(.3);
    shot("header-pk-modes");
    // Kept before the first tap, because that one closes the list and the row could no longer be
    // found for the second.
    Point row = find("可攻击非队友玩家")->toScreen({5, 5});
    tapAt(row);
    wait(.1);
    tapAt(row);
    wait(.2);
    EXPECT_EQ(sent<CGMoveReq>(), 0) << "a double tap doesn't reach what lies below";
    EXPECT_EQ(last<CGSwitchPKModeReq>().newPKMode, 2);
    EXPECT_EQ(mode(), 2);
    EXPECT_FALSE(isOpen("pkselect"));
    auto& events = the<EventManager>();
    // The true locks the mode at 4. An event without values, which would otherwise set the mode
    // back, is ignored while the lock holds.
    events.dispatchEvent(EventName::CHANGE_FIGHT_MODE, FightModeEvent{4, true});
    EXPECT_EQ(mode(), 4);
    events.dispatchEvent(EventName::CHANGE_FIGHT_MODE, FightModeEvent{});
    EXPECT_EQ(mode(), 4) << "it is locked";
    // After an event with false the empty ones count again: the first leaves the mode at 4, the
    // second ends at 1 and not at the 2 that was tapped before.
    events.dispatchEvent(EventName::CHANGE_FIGHT_MODE, FightModeEvent{3, false});
    events.dispatchEvent(EventName::CHANGE_FIGHT_MODE, FightModeEvent{});
    EXPECT_EQ(mode(), 4);
    events.dispatchEvent(EventName::CHANGE_FIGHT_MODE, FightModeEvent{});
    EXPECT_EQ(mode(), 1);
    server().player()->setProp(RoleProp::pkMode, 4);
    wait(1);
    EXPECT_TRUE(sees("全体")) << "as the server has it";
}

TEST_F(Headers, SomePkModesAreRefused) {
    enterMainScreen();
    auto mode = [] { return int(the<RoleManager>().getHumanData()->getPkMode()); };
    // Opens the list if it isn't there, since an accepted choice closes it and a refused one
    // leaves it open.
    auto choose = [&](std::string_view text) {
        if (!isOpen("pkselect")) open("pkselect");
        wait(.3);
        tap(text);
        wait(1); // until earlier tips have gone by
    };
    choose("不能攻击其他玩家");
    EXPECT_TRUE(sees("您已处于该战斗模式"));
    EXPECT_TRUE(isOpen("pkselect"));
    // Goes to mode 4 and back, so that the next wish for 4 comes too soon. It is refused on the
    // client: no request leaves after forgetSent.
    choose("可攻击所有玩家");
    choose("不能攻击其他玩家");
    forgetSent();
    choose("可攻击所有玩家");
    EXPECT_TRUE(sees("秒才能切换到该战斗模式")) << "it takes a while until he may again";
    EXPECT_EQ(sent<CGSwitchPKModeReq>(), 0);
    wait(30);
    choose("可攻击所有玩家");
    EXPECT_EQ(mode(), 4);

    constexpr int PeacefulBosses = 105053, Battlefield = 5004;
    the<CopySceneManager>().checkAndEnterScene({.worldId = PeacefulBosses});
    wait(1);
    ASSERT_EQ(mode(), 1) << "nobody fights another player there";
    choose("可攻击所有玩家");
    EXPECT_EQ(mode(), 1);
    EXPECT_TRUE(sees("此处玩家不能互相攻击"));
    // The same scene that has just refused a choice by hand accepts mode 2 from the guide's event,
    // and the list closes.
    the<EventManager>().dispatchEvent(EventName::GUIDE_SELECT_MODE_EVENT, GuidePkModeEvent{2});
    EXPECT_EQ(mode(), 2) << "a lesson knows what it does";
    EXPECT_FALSE(isOpen("pkselect"));
    the<CopyManager>().leave();
    wait(2);
    the<CopySceneManager>().checkAndEnterScene({.worldId = Battlefield});
    wait(2);
    // The mode is 2 at the end, so neither the 3 of this event nor the 4 of the tap has come
    // through.
    the<EventManager>().dispatchEvent(EventName::CHANGE_FIGHT_MODE, FightModeEvent{3});
    choose("可攻击所有玩家");
    EXPECT_TRUE(sees("当前场景不能切换战斗模式"));
    EXPECT_EQ(mode(), 2);
}

TEST_F(Headers, StoresRefillThePlayer) {
    startsWith({"Header"});
    enterMainScreen();
    open("RoleHpMpPop");
    wait(.5);
    EXPECT_TRUE(sees("249800")) << "he wasn't whole when he came";
    shot("header-pools");
    auto& role = the<RoleManager>();
    std::int64_t half = role.getProp(RoleProp::maxHp) / 2;
    server().player()->setProp(RoleProp::hp, half);
    // Long enough for the store to give something: hp has risen above half, and the number in the
    // open window is no longer the one seen before.
    wait(5.5);
    EXPECT_GT(role.getProp(RoleProp::hp), half);
    EXPECT_FALSE(sees("249800")) << "he sees what it takes";
    tapAt({1000, 400});
    EXPECT_FALSE(isOpen("RoleHpMpPop"));
}

TEST_F(Headers, PotionsForTheStoresAreSoldRightThere) {
    constexpr ItemId LifePill = 0x20010001;
    startsWith({"Header"});
    enterMainScreen();
    // Lets the store first fill up what he lacked on arrival. Otherwise that would be taken during
    // the test and the sum at the end would be another.
    wait(6);
    open("RoleHpMpPop");
    wait(.3);
    tap(findNamed("more1"));
    wait(.4);
    ASSERT_TRUE(isOpen("SourcePop"));
    shot("header-potions");
    tap("前往购买");
    wait(.4);
    shot("header-potions-bought");
    tap("购买");
    wait(.3);
    ASSERT_EQ(the<BagManager>().getItemCount(LifePill), 10);
    // Ten pills bring the store from 249800 to 299800, which is 5000 each.
    the<BagManager>().useItem(the<BagManager>().getItemPosByItemId(LifePill), 10);
    wait(.3);
    EXPECT_TRUE(sees("299800")) << "he was whole already";
}

} // namespace
} // namespace zk
