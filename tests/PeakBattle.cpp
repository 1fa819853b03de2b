/*
 * Plays the three-against-three battle through the client's screens and a practice server that the
 * tests can reach into: signing up, teams, matching, the fight and its result, and the shops,
 * prizes and ranking around it. A test taps what is on the screen, sends a request straight
 * through the MsgManager, or pushes a server message to put the client into a state without
 * waiting for it. The outcome is then read on both sides, from texts and manager data of the
 * client and from the PracticePlayer of the server. A request needs a wait before its answer can
 * be checked, while a pushed message is checked at once.
 */
#include "protocol/PeakBattle.h"

#include "base/Clock.h"
#include "core/Date.h"
#include "core/Tables.h"
#include "engine/Button.h"
#include "events/Combat.h"
#include "events/World.h"
#include "module/UIManager.h"
#include "practice/Fight.h"
#include "practice/People.h"
#include "protocol/Copy.h"
#include "protocol/Friend.h"
#include "protocol/Growth.h"
#include "protocol/ObjType.h"
#include "protocol/RoleProp.h"
#include "protocol/Shop.h"
#include "state/battle/PeakBattleManager.h"
#include "state/player/RoleManager.h"
#include "state/world/WorldManager.h"
#include "support/OtherPlayer.h"
#include "support/PlayerTest.h"
#include "tables/Battle.h"

#include <algorithm>

namespace zk {
namespace {

class PeakBattle : public PlayerTest {
protected:
    // Serves both as the world asked for on entering and as the copy id that the hero has inside.
    static constexpr int Battle = 5062;

    void begin() {
        startsWith({"PeakSeason", "Friend", "Guild", "Shop"});
        enterMainScreen();
        open("PeakBattle");
        wait(.5);
    }
    PracticePlayer& player() { return *server().player(); }
    PeakBattleManager::Data& data() { return the<PeakBattleManager>().getBattleData(); }
    // The server moves on by its own timetable, hence the long limit. A failed ASSERT leaves just
    // this helper, and the test goes on behind the call.
    void waitForState(PeakBattleState state) {
        ASSERT_TRUE(comes([&] { return data().state == state; }, 400));
    }
    // The first tap brings up the forms, the second signs up with the one that is already selected
    // there.
    void signUp() {
        tap("我要报名");
        wait(.3);
        tap(findNamed("useForm"));
        wait(.3);
        ASSERT_TRUE(data().isApply);
    }
    // Gives the first friend in the map whose leaderFlag is 1, or an empty id if there is none.
    // The caller doesn't check for the empty one, so the practice server has to supply such a
    // friend.
    PlayerId freeFriend() {
        for (const auto& [id, player] : data().friendMap)
            if (player.leaderFlag == 1) return id;
        return {};
    }
};

TEST_F(PeakBattle, ATeamIsFormedMatchedAndLedIntoTheBattle) {
    // Has to be set before begin() enters the game, since the role is made there and a later hook
    // would miss it.
    server().onNewRole = [](PracticePlayer& player) { player.setProp(RoleProp::level, 79); }; // his forms rise with it
    begin();
    EXPECT_TRUE(sees("巅峰之战第3赛季"));
    EXPECT_TRUE(sees("剩余参战次数：5"));
    shot("peak-sign-up");
    tap("我要报名");
    wait(.3);
    EXPECT_TRUE(sees("3阶5级"));
    tap(findNamed("form1002"));
    shot("peak-forms");
    tap(findNamed("useForm"));
    wait(.3);
    EXPECT_EQ(last<CGCross3v3SignUpReq>().awakeId, 1002);
    EXPECT_TRUE(sees("剩余参战次数：4"));
    EXPECT_FALSE(findNamed("Enter")) << "alone there is no team to leave";

    tap(findNamed("FriendList"));
    PlayerId guest = freeFriend();
    std::string name = data().friendMap[guest].roleName;
    tap(findNamed(guest));
    tap(findNamed(guest));
    EXPECT_EQ(sent<CGCross3v3InviteReq>(), 1) << "not at once again";
    wait(2);
    // The map counts the hero himself: 2 is a team with one guest, 1 is the hero alone.
    EXPECT_EQ(data().playerMap.size(), 2u);
    EXPECT_TRUE(sees("匹配中"));
    EXPECT_TRUE(sees("退出阵容"));
    shot("peak-team");
    tap(findNamed("Teamer2")->child("op"));
    wait(.3);
    EXPECT_EQ(data().playerMap.size(), 1u);
    // An invitation right after another isn't sent, as the two taps above show, so some time
    // passes before the same friend is asked again.
    wait(5);
    tap(findNamed(guest));
    wait(2);
    ASSERT_EQ(data().playerMap.size(), 2u);

    waitForState(PeakBattleState::Matching);
    EXPECT_TRUE(sees("正在匹配对手"));
    EXPECT_FALSE(sees("退出阵容"));
    waitForState(PeakBattleState::Battle);
    wait(.3);
    shot("peak-matched");
    // Queued before the hero enters, so that it would open at the first free moment; the checks
    // below show that the battle isn't one.
    the<UIManager>().pushWaitingOpenModule("PeakBattleReward");
    tap("进入战场");
    wait(2);
    EXPECT_FALSE(isOpen("PeakBattle"));
    EXPECT_FALSE(isOpen("PeakBattleReward")) << "what waits until he is free doesn't come over the battle";
    ASSERT_EQ(the<RoleManager>().getCopyId(), Battle);
    EXPECT_TRUE(comes([&] { return sees(name); }, 5)) << "his friend fights beside him";
    shot("peak-fight");

    // Read before the end of the fight, because a victory adds 3 to it.
    int score = data().segScore;
    practiceEndFight(player(), true);
    wait(1.5);
    EXPECT_EQ(data().segScore, score + 3);
    EXPECT_TRUE(data().isOver);
    the<MsgManager>().request(CGExitCopyReq{});
    wait(1);
    // The fight is over and left, so this request must be refused, and the copy id stays 0.
    the<MsgManager>().request(CGEnterSceneReq{.worldId = Battle});
    wait(.5);
    EXPECT_EQ(the<RoleManager>().getCopyId(), 0) << "once";
}

TEST_F(PeakBattle, FriendsOfThisServerFightSideBySide) {
    begin();
    signUp();
    // A second player on the same server, without a screen: ask() sends his requests, and heard()
    // counts the messages of a kind that reached him.
    OtherPlayer mate(server());
    // Gives the size of the team once the answer has had time to come: 1 means that the invitation
    // was refused, 2 that the mate has joined.
    auto invite = [&] {
        the<MsgManager>().request(CGCross3v3InviteReq{mate.id()});
        wait(1.2);
        return data().playerMap.size();
    };
    EXPECT_EQ(invite(), 1u) << "a stranger";
    // Friendship takes his application and the hero's acceptance. That alone isn't enough for the
    // next invitation, which fails until he has signed up as well.
    mate.ask(CGAddFriendReq{player().role.playerId});
    wait(.2);
    the<MsgManager>().request(CGAnswerFriendApplyReq{.answer = FriendAnswer::Accept, .playerId = mate.id()});
    wait(.2);
    EXPECT_EQ(invite(), 1u) << "who takes part has signed up himself";
    mate.ask(CGCross3v3SignUpReq{0, 1003});
    EXPECT_EQ(invite(), 2u);
    EXPECT_GT(mate.heard<GCCross3v3JoinNotify>(), 0);
    mate.ask(CGCross3v3KickReq{player().role.playerId});
    wait(.2);
    EXPECT_EQ(data().playerMap.size(), 2u) << "only the owner may";

    waitForState(PeakBattleState::Battle);
    the<MsgManager>().request(CGEnterSceneReq{.worldId = Battle});
    wait(1);
    ASSERT_EQ(the<RoleManager>().getCopyId(), Battle);
    mate.ask(CGEnterSceneReq{.worldId = Battle});
    EXPECT_TRUE(mate->shares<PracticeScene>(player()));
    EXPECT_EQ(mate->prop(RoleProp::camp), player().prop(RoleProp::camp));
    // Two of the six are people; the server fills the other four places.
    EXPECT_EQ(player().data<PracticeFight>().fighters.size(), 6u) << "three against three";

    // Written straight into the server's record, so that his share is known without a fight. The
    // checks ask for at least 90, as the others on his side may add points of their own.
    for (auto& fighter : mate->data<PracticeFight>().fighters)
        if (fighter.playerId == mate.id()) fighter.score = 90, fighter.kills = 7;
    auto ownSide = [&] { return player().data<PracticeFight>().campScores()[int(player().prop(RoleProp::camp))]; };
    mate.ask(CGExitCopyReq{});
    wait(1);
    EXPECT_GE(ownSide(), 90) << "his points count for his side";
    // Now both have left, and nobody of the team is in the scene; the fight and its points must
    // last until one of them returns.
    the<MsgManager>().request(CGExitCopyReq{});
    wait(1);
    the<MsgManager>().request(CGEnterSceneReq{.worldId = Battle});
    wait(1);
    EXPECT_GE(ownSide(), 90) << "also when both have been away";
    EXPECT_EQ(player().data<PracticeFight>().fighters.size(), 6u) << "the server plays him meanwhile";
    mate.ask(CGEnterSceneReq{.worldId = Battle});
    ASSERT_TRUE(mate->shares<PracticeScene>(player()));
    // Both must find the same fight. Six fighters and not seven, with his 7 kills kept, show that
    // the mate took up his old entry and got no new one.
    for (PracticePlayer* one : {&player(), &*mate}) {
        const auto& all = one->data<PracticeFight>().fighters;
        EXPECT_EQ(all.size(), 6u);
        EXPECT_GE(std::ranges::find(all, mate.id(), &PracticeFighter::playerId)->kills, 7) << "who comes back";
    }
}

TEST_F(PeakBattle, TeamsOfThisServerFightEachOther) {
    begin();
    signUp();
    OtherPlayer foe(server());
    // He signs up without an invitation, so he has a team of his own and can be matched against
    // the hero's.
    foe.ask(CGCross3v3SignUpReq{0, 1001});
    waitForState(PeakBattleState::Battle);
    tap("进入战场");
    wait(1);
    foe.ask(CGEnterSceneReq{.worldId = Battle});
    wait(2.2);
    ASSERT_TRUE(foe->shares<PracticeScene>(player()));
    EXPECT_NE(foe->prop(RoleProp::camp), player().prop(RoleProp::camp));
    EXPECT_EQ(player().data<PracticeFight>().fighters.size(), 6u);
    EXPECT_TRUE(sees(foe->role.roleName));
    // His id stands in the list once: he takes one of the six places and isn't listed again beside
    // it.
    EXPECT_EQ(std::ranges::count(player().data<PracticeFight>().fighters, foe.id(), &PracticeFighter::playerId), 1);
    shot("peak-players");
    practiceEndFight(player(), true);
    // The fight was ended for the hero, yet the foe must get his result too, and just one.
    EXPECT_EQ(foe.heard<GCCross3v3ResultNotify>(), 1);
}

TEST_F(PeakBattle, AnOpenScreenFollowsThePhase) {
    begin();
    tap(findNamed("FriendList"));
    EXPECT_TRUE(sees("邀请"));
    // The messages are pushed with the screen open and checked without a wait, so the screen has
    // to redraw itself as soon as the state arrives.
    push(GCCross3v3StateRsp{.state = PeakBattleState::Over});
    EXPECT_FALSE(sees("邀请"));
    EXPECT_TRUE(sees("下一场开始时间"));
    EXPECT_FALSE(findNamed("Enter"));
    shot("peak-over");
    // isApply is left unset: the battle runs without him, so he sees that it is under way and when
    // the next one starts.
    push(GCCross3v3StateRsp{.state = PeakBattleState::Battle});
    EXPECT_TRUE(sees("活动进行中"));
    EXPECT_TRUE(sees("下一场开始时间")) << "in which he can take part";
    // Starts the time in which he may not enter again. After the 31 waited below it is over, and
    // the button loses its grey without a further message.
    the<PeakBattleManager>().updateNextEnterTime();
    push(GCCross3v3StateRsp{.state = PeakBattleState::Battle, .isApply = true, .matchSuccess = true});
    EXPECT_TRUE(findNamed("Enter")->isGrey());
    EXPECT_TRUE(sees("后可进入"));
    wait(31);
    EXPECT_FALSE(findNamed("Enter")->isGrey());
    EXPECT_FALSE(sees("后可进入"));
}

TEST_F(PeakBattle, NobodyIsCalledOutOfACopy) {
    begin();
    close("PeakBattle");
    // Puts him into another copy on the server while the screen is closed. When he then taps to
    // enter, he must be told to leave the copy first, and the screen stays open.
    practiceEnterScene(player(), 2401, 2401);
    wait(1);
    open("PeakBattle");
    push(GCCross3v3StateRsp{.state = PeakBattleState::Battle, .isApply = true, .matchSuccess = true});
    tap("进入战场");
    wait(.4);
    EXPECT_TRUE(sees("请先离开当前副本"));
    EXPECT_TRUE(isOpen("PeakBattle"));
}

TEST_F(PeakBattle, TheNextStartIsReadFromTheWeek) {
    begin();
    auto& cfg = *require<PeakBattleConfig>().find(1);
    // Key 7 is Saturday, with starts at 12:00 and 20:00, and key 1 is Sunday, with 8:05. Monday
    // would be key 2, which is missing, and gets the 8:05 of key 1.
    cfg.actTime = {{1, {{8, 5}}}, {7, {{12, 0}, {20, 0}}}};
    struct Case {
        int day, hour, minute, second;
        const char* start;
    };
    constexpr int Saturday = 26, Monday = 28;
    // A start counts until its minute is over: at 12:00:30 the next one is still 12:00, at
    // 12:01:00 it is 20:00. At 20:01 Saturday has none left, and Sunday's follows.
    for (const Case& c : {Case{Saturday, 12, 0, 30, "12:00"}, // still in its minute
                          {Saturday, 12, 1, 0, "20:00"},
                          {Saturday, 20, 1, 0, "08:05"}, // on Sunday
                          {Monday, 7, 0, 0, "08:05"}}) { // which has no list of its own
        // The clock goes first, because the start is worked out when the message arrives.
        the<Clock>().set(double(Date::at(2026, 12, c.day, c.hour, c.minute, c.second)));
        push(GCCross3v3StateRsp{.state = PeakBattleState::Over});
        EXPECT_TRUE(sees(std::string("下一场开始时间：") + c.start)) << c.day << " " << c.hour << ":" << c.minute;
    }
    // The clock still stands at Monday 7:00, for which the table gives 8:05; the endTime in the
    // message goes before it.
    push(GCCross3v3StateRsp{.state = PeakBattleState::Over, .endTime = Date::at(2026, 12, Monday, 9, 20, 0)});
    EXPECT_TRUE(sees("下一场开始时间：09:20")) << "the server knows better";
}

TEST_F(PeakBattle, FurtherEntriesAreBought) {
    begin();
    // Six entries used are the five free ones and the one bought, so nothing is left, and the next
    // has to be paid for.
    push(GCCross3V3CopyTimesRsp{.cross3v3CopyTimes = 6, .cross3v3CopyBuyTimes = 1});
    tap("我要报名");
    tap(findNamed("useForm"));
    wait(.3);
    EXPECT_TRUE(sees("花费40元宝")) << "the second one";
    tap("取消");
    // Again all is used up, five free and three bought, but now no further one is on sale. The
    // client refuses by itself, so after forgetSent() no request may be counted.
    push(GCCross3V3CopyTimesRsp{.cross3v3CopyTimes = 8, .cross3v3CopyBuyTimes = 3});
    forgetSent();
    tap("我要报名");
    tap(findNamed("useForm"));
    wait(.9);
    EXPECT_TRUE(sees("参战次数不足"));
    EXPECT_EQ(sent<CGCross3v3SignUpReq>(), 0);
}

TEST_F(PeakBattle, PaysWhatIsTold) {
    constexpr ItemId ForVictory = 0x20040002, ForTheBoss = 0x20040003;
    begin();
    // Goes straight into the battle, without signing up or matching; the wait gives the boss time
    // to be there.
    practiceEnterScene(player(), 5062, 5062);
    wait(8);
    auto& monsters = player().data<PracticeScene>().monsters;
    auto boss = std::ranges::find_if(monsters, [](auto& one) { return ObjType::isBoss(one.second.objType); });
    ASSERT_NE(boss, monsters.end());
    std::size_t drops = player().data<PracticeScene>().drops.size();
    // His whole hp in one blow kills him. One prize goes to the bag, and at least five things more
    // than before lie on the field.
    practiceHurt(player(), boss->first, boss->second.hp);
    EXPECT_EQ(player().itemCount(ForTheBoss), 1);
    EXPECT_GE(player().data<PracticeScene>().drops.size(), drops + 5);
    practiceEndFight(player(), true);
    EXPECT_EQ(player().itemCount(ForVictory), 1);
}

TEST_F(PeakBattle, SegmentsOpenGoodsAndPrizes) {
    begin();
    tap("段位商店");
    wait(.6);
    EXPECT_TRUE(sees("达到钻石可解锁3件商品"));
    shot("peak-shop");
    tap(findNamed("band6"));
    wait(.3);
    EXPECT_TRUE(sees("达到王者可购买"));
    tap(findNamed("buy127916"));
    wait(.3);
    ASSERT_TRUE(isOpen("ShopBuyPop"));
    tap("购买");
    wait(1);
    // The client sends the purchase, and the server refuses it: one request went out, and the item
    // count stays 0.
    EXPECT_EQ(sent<CGMallBuyReq>(), 1);
    EXPECT_EQ(player().itemCount(0x20030118), 0) << "the server decides";
    for (const char* key : {"ShopBuyPop", "PeakBattlePhase", "PeakBattle"}) close(key);

    open("PeakBattleSegReward");
    wait(.5);
    EXPECT_TRUE(sees("8/40"));
    // 16 of 26 battles are 61.5 percent, shown as 62.
    EXPECT_TRUE(sees("62%（16胜10负）"));
    shot("peak-season");
    std::int64_t bound = player().prop(RoleProp::bindGold);
    tap(findNamed("take2"));
    wait(.3);
    EXPECT_FALSE(findNamed("take2"));
    EXPECT_EQ(player().prop(RoleProp::bindGold), bound + 300);
    push(GCError{1});
    EXPECT_FALSE(findNamed("take2")) << "that was about something else";
    close("PeakBattleSegReward");

    open("PeakBattleReward");
    EXPECT_TRUE(sees("击败九尾天狐获得"));
    shot("peak-rewards");
    tap(findNamed("SegReward"));
    EXPECT_TRUE(isOpen("PeakBattleSegReward"));
}

TEST_F(PeakBattle, TheRankingShowsASegmentAtATime) {
    // Needed for the cut at the end, as it brings a lost connection back.
    open("NetState");
    begin();
    // Joins and leaves at once, so that the ranking has someone to name who is no longer there.
    OtherPlayer(server(), "远行客")->leave();
    // Hears the ranking's message beside the screen, so that the rows themselves can be counted.
    // It must be registered before the tap that asks for them.
    struct Ear : Object {
        std::vector<PeakRankRow> rows;
        void hear(const GCCross3v3RankRsp& told) { rows = told.rankList; }
    };
    Ref<Ear> ear = new Ear;
    the<MsgManager>().registerMsg(ear.get(), &Ear::hear);
    tap("全服排名");
    wait(.5);
    the<MsgManager>().removeAll(ear.get());
    EXPECT_EQ(std::ranges::count(ear->rows, "远行客", &PeakRankRow::roleName), 1) << "also who isn't here";
    ASSERT_TRUE(isOpen("PeakBattleRank"));
    EXPECT_TRUE(sees("268"));
    shot("peak-ranking");
    // A tap chooses the segment, and a later tap on the same one drops the choice. If the double
    // tap counted as two, 268 would be back at once.
    doubleTap(findNamed("tier3")); // chooses as well as a single one
    EXPECT_FALSE(sees("268"));
    tap(findNamed("tier3"));
    EXPECT_TRUE(sees("268")) << "all again";
    close("PeakBattleRank");
    // The request goes to a server that doesn't answer, and then the connection is cut. The server
    // speaks again before the connection returns, so 268 appears only if the ranking is asked for
    // anew.
    server().silent = true;
    tap("全服排名");
    cut();
    server().silent = false;
    waitFor("268", 8); // which was asked for while the connection was lost
}

TEST_F(PeakBattle, TheMerchantTakesResources) {
    startsWith({"PeakSeason"});
    enterMainScreen();
    practiceEnterScene(player(), Battle, Battle);
    wait(1);
    // The first fighter is the hero. Each point is worth five resources, so 30 points give 150,
    // and after one exchange less than that must be left.
    player().data<PracticeFight>().fighters[0].score = 30;
    the<EventManager>().dispatchEvent(EventName::MAP_FIND_WAY_TO_OBJ, FindWayEvent{.toObjId = "5062_merchant_1"});
    ASSERT_TRUE(comes([&] { return isOpen("PeakBattleShop"); }, 20)) << "he is tapped, and the hero walks there";
    wait(2.2);
    EXPECT_TRUE(sees("玄武战旗"));
    EXPECT_FALSE(sees("朱雀战旗")) << "for the other side";
    shot("peak-merchant");
    // The goods have buttons of the same name, so the button is looked up below the node of its
    // own goods.
    auto exchange = [this](const char* goods) { tap(findNamed(goods)->child("exchange")); };
    exchange("goods2");
    wait(.2);
    exchange("goods2");
    wait(.3);
    EXPECT_TRUE(sees("可兑换次数：2")) << "a double tap exchanges once";
    std::int64_t left = the<PeakBattleManager>().getSelfResCount();
    EXPECT_LT(left, player().data<PracticeFight>().fighters[0].score * 5);
    forgetSent();
    // Too dear for what is left; the client sees this itself and sends nothing.
    exchange("goods4");
    wait(.9);
    EXPECT_TRUE(sees("资源不足"));
    EXPECT_EQ(sent<CGCross3v3BuyReq>(), 0);
    the<MsgManager>().request(CGExitCopyReq{});
    wait(1);
    EXPECT_FALSE(isOpen("PeakBattleShop")) << "he stays on the field";
}

} // namespace
} // namespace zk
