/*
 * Plays the siege screens of a client against a practice server and compares what is shown, what
 * is sent and what the server keeps. Two sieges are covered, one between guilds and one between
 * servers, and siege() hands out the server's state of either. A test logs in, opens a screen,
 * moves the siege on by letting its deadline run out, taps nodes by name or text, and waits so
 * that answers arrive before it looks. A value written into the server's state needs a later
 * message to reach the client, so such writes are followed by a request, a wait or a change of
 * phase.
 */
#include "core/Date.h"
#include "core/RedPointManager.h"
#include "loaddata/Battle.h"
#include "module/util/GameUtil.h"
#include "practice/Buffs.h"
#include "practice/Fight.h"
#include "practice/Guild.h"
#include "practice/SiegeRounds.h"
#include "protocol/Combat.h"
#include "protocol/Fashion.h"
#include "protocol/Friend.h"
#include "protocol/GameEnum.h"
#include "protocol/RoleProp.h"
#include "protocol/Siege.h"
#include "state/battle/LocalBattleManager.h"
#include "state/battle/ServerBattleManager.h"
#include "state/people/EmailManager.h"
#include "state/player/RoleManager.h"
#include "support/OtherPlayer.h"
#include "support/PlayerTest.h"

#include <algorithm>

namespace zk {
namespace {

// Cities count from 1 in held, taken and the names of the nodes, but from 0 in the client's
// cityList: the royal one is held[4] there and cityList[3] here.
constexpr int King = 4;
constexpr std::int64_t Day = 86400;

// The screens of both sieges, with what stands around the battles. The hero leads a guild, and it holds the royal city.
class Sieges : public PlayerTest {
protected:
    void start(std::string_view screen) {
        startsWith({"Guild"});
        enterGame();
        wait(1.1);
        open(screen);
        wait(.3);
    }
    PracticePlayer& player() { return *server().player(); }
    // A reference into the server's own state, so a test can both read it and change the siege
    // under way.
    PracticeSiege& siege(bool isCross) { return practiceSiege(server(), isCross); }
    // A deadline of 1 lies far in the past, so the server moves on by one phase while the loop
    // waits. Nothing happens if the phase is already reached, and five steps are the limit. The
    // ASSERT leaves only this helper, so the calling test runs on after a failure.
    void pass(bool isCross, SiegeState to) { // phase after phase
        for (int i = 0; i < 5 && siege(isCross).state != to; ++i) siege(isCross).until = 1, wait(1.1);
        ASSERT_EQ(siege(isCross).state, to);
        wait(.2);
    }
    // The opening day itself counts as day 1: for day 3 the time sent is now minus 2 * 86400
    // seconds.
    void openSince(int days) {
        push(GCPlayerDataUpdata{
            .baseAttrI64 = {{RoleProp::serverOpenTime, std::int64_t(the<Clock>().now()) - (days - 1) * Day}}});
    }
    std::int64_t gold() { return player().prop(RoleProp::gold); }
};

// ---- between guilds

TEST_F(Sieges, ACitysPrizeOfTheDayIsPaidOnce) {
    start("LocalBattle");
    EXPECT_TRUE(sees("凌霄阁") && sees("连胜次数：3次"));
    shot("siege-local");
    std::int64_t before = player().prop(RoleProp::bindGold);
    // The second tap comes before any answer to the first. Both together may bring 120, not 240.
    tap(findNamed("reward4"));
    tap(findNamed("reward4"));
    wait(.3);
    EXPECT_EQ(player().prop(RoleProp::bindGold), before + 120);
    EXPECT_TRUE(sees("已领取"));
    // With the log emptied, the count of 0 below speaks for these two taps alone: one prize is
    // already taken, the other belongs to a city of another guild.
    forgetSent();
    tap(findNamed("reward4"));
    tap(findNamed("reward1"));
    wait(.3);
    EXPECT_EQ(sent<CGGetNsDailyRewardsReq>(), 0);
    EXPECT_TRUE(sees("当前奖励")) << "of a city that others hold";
    shot("siege-city-prize");
    // A fresh screen has to show the claim from the stored data, not from what the old nodes
    // remembered.
    close("LocalBattle"), open("LocalBattle");
    wait(.3);
    EXPECT_TRUE(sees("已领取"));

    // With the screen closed, nothing but the client's own data can notice the new day. The flag
    // has to fall there by itself within the three seconds after the clock has jumped.
    close("LocalBattle");
    EXPECT_TRUE(the<LocalBattleManager>().getDataCenter().cityList[3].rewardState);
    the<Clock>().advance(Day);
    wait(3);
    EXPECT_FALSE(the<LocalBattleManager>().getDataCenter().cityList[3].rewardState) << "the icon tells of the next one";
}

TEST_F(Sieges, TheWayIntoABattleDependsOnDayPhaseAndCity) {
    start("LocalBattle");
    // The practice server stops answering, so its own data can't replace the phase and the cities
    // that each row pushes.
    server().silent = true;
    GangId own = the<RoleManager>().getHumanData()->getGangId();
    struct Case {
        int day;
        SiegeState state;
        bool isParticipant;
        int held, city; // the city that his guild holds, and that he chooses
        // An empty tip stands for a way that is open.
        const char* tip;
    };
    const SiegeState Battle = SiegeState::Battle, SignUp = SiegeState::SignUp;
    // Each row fails for one reason, or for none. Day 5 is refused though the battle runs; days 3
    // and 9 pass the check of the day but wait for the hour; on day 6 he isn't a participant. The
    // royal city needs an outer one first: with held 0 he is turned away, with held 2 he gets in.
    // City 2 asks for no such thing, as the last row shows.
    for (const Case& one : {Case{5, Battle, true, 1, 1, "攻城战在开服第3天和第6天开启"},
                            {3, SignUp, true, 1, 1, "攻城战21点开启，请准时参加"},
                            {9, SignUp, true, 1, 1, "攻城战21点开启，请准时参加"},
                            {6, Battle, false, 1, 1, "您没有参赛资格，无法进入"},
                            {9, Battle, true, 0, King, "本盟占领卫城后才能进入王城"},
                            {9, Battle, true, 2, King, ""},
                            {3, Battle, true, 0, 2, ""}}) {
        SCOPED_TRACE(testing::Message() << one.day << " " << one.tip);
        // A row that lets him in closes the screen, and a chosen city would stay chosen, so every
        // row begins with a new one.
        close("LocalBattle"), open("LocalBattle");
        openSince(one.day);
        GCGetNewSiegeDataRsp siege{.state = one.state, .isParticipant = one.isParticipant};
        siege.cityList.resize(King);
        // held is 0 when his guild has no city. Without the check, 0 - 1 would wrap round to a
        // huge index.
        if (one.held) siege.cityList[std::size_t(one.held) - 1].gangId = own;
        push(siege);
        tap(findNamed("city" + std::to_string(one.city)));
        tap(findNamed("enter"));
        frame();
        // Whoever is refused stays on the screen, whoever gets in leaves it.
        EXPECT_EQ(isOpen("LocalBattle"), *one.tip != 0);
        if (*one.tip) waitFor(one.tip);
    }
}

// The choice is made before the battle and has to outlive the news that comes in between, both the
// two equal notices and the change to the battle phase. Were it reset on the way, he would land in
// another city's copy.
TEST_F(Sieges, WhoWaitsForTheBattleEntersTheCityThatHeHasChosen) {
    constexpr int Chosen = 2;
    startsWith({"Guild"});
    enterMainScreen();
    openSince(3);
    open("LocalBattle");
    wait(.3);
    pass(false, SiegeState::SignUpOver);
    tap(findNamed("city" + std::to_string(Chosen)));
    for (int i = 0; i < 2; ++i) push(GCAskCrossSiegeStatueRsp{false, SiegeState::SignUpOver}); // at once
    wait(.3);
    pass(false, SiegeState::Battle);
    tap(findNamed("enter"));
    wait(1);
    // City 2 is element 1 of the client's list, hence the - 1.
    EXPECT_EQ(the<RoleManager>().getCopyId(), the<LocalBattleManager>().getDataCenter().cityList[Chosen - 1].copyId);
}

TEST_F(Sieges, InspiringIsDoneOnceAndPaysAtOnce) {
    start("LocalBattle");
    // This prize is kept as a number among the role's properties, so the item's id is first turned
    // into the property that holds it.
    int prize = GameUtil::getItemProp(0xA0700001);
    std::int64_t before = player().prop(prize);
    tap(findNamed("inspire"));
    EXPECT_TRUE(sees("鼓舞人数：36"));
    shot("siege-inspire");
    tap(findNamed("doInspire"));
    wait(.3);
    EXPECT_EQ(player().prop(prize), before + 100);
    // His own voice now counts, 36 + 1 = 37. The dialog still opens, and the refusal comes at its
    // button without a request being sent.
    tap(findNamed("inspire"));
    EXPECT_TRUE(sees("鼓舞人数：37"));
    forgetSent();
    tap(findNamed("doInspire"));
    waitFor("您已经鼓舞过了");
    EXPECT_EQ(sent<CGNewSiegeSupportReq>(), 0);
}

TEST_F(Sieges, OnlyWhoMayInspireIsCalledToIt) {
    startsWith({"Guild"});
    enterMainScreen();
    // Without this, an answer of the server could put his real guild and level back between the
    // push and the check.
    server().silent = true;
    std::int64_t guild = player().prop(RoleProp::gangId);
    // Level 60 within a guild is enough; 59 fails by one level, and guild 0 means that he has
    // none. The first entry is spelled out as a tuple because the braces after it take their type
    // from it.
    for (auto [own, level, isCalled] : {std::tuple{guild, 60, true}, {guild, 59, false}, {0, 60, false}}) {
        push(GCPlayerDataUpdata{.baseAttrI64 = {{RoleProp::gangId, own}, {RoleProp::level, level}}});
        push(GCGetNewSiegeDataRsp{.state = SiegeState::SignUp});
        EXPECT_EQ(the<RedPointManager>().isIconMarked(ENUM::ICON_ID::LOCALBATTLE), isCalled) << own << " " << level;
    }
}

TEST_F(Sieges, ALeaderRewardsOneMemberForAStreak) {
    start("LocalBattle");
    tap("连胜奖励");
    wait(.2);
    shot("siege-streak-prizes");
    tap("分配");
    ASSERT_TRUE(isOpen("LocalBattleGangMember"));
    wait(.2);
    shot("siege-members");
    // Read from the server's role, since he is also the first in the list of members.
    PlayerId first = player().role.playerId;
    tap("分配", 3); // the row of the list, then the members, of whom he is the first
    wait(.3);
    EXPECT_FALSE(siege(false).gainer.empty());
    std::string gainer = siege(false).gainer;
    EXPECT_TRUE(sees("已分配给" + gainer)) << "above the members";
    // The next member's button is pressed after the prize has gone. The name on the server has to
    // stay as it was.
    tap("分配", 4);
    wait(.3);
    EXPECT_EQ(siege(false).gainer, gainer) << "a prize is given once";
    close("LocalBattleGangMember");
    EXPECT_TRUE(sees("已分配给" + gainer));
    // The server's streak is changed behind the client's back, so the request after it fetches the
    // new state before the button is tried again.
    siege(false).streak = 9, siege(false).gainer.clear();
    the<MsgManager>().request(CGGetNewSiegeDataReq{});
    wait(.2);
    tap("分配");
    EXPECT_TRUE(isOpen("LocalBattleGangMember")) << "a longer streak has a prize, too";
    close("LocalBattleGangMember");
    // Now guild 77 is the winner, and the same button has to refuse him, although he leads a guild
    // of his own. The list is closed and opened again so that it is built from this data.
    push(GCGetNewSiegeDataRsp{.winGangId = "77", .winStreakCount = 2});
    close("LocalBattleWinStreak");
    tap("连胜奖励");
    wait(.2);
    tap("分配");
    waitFor("该奖励由占领王城的盟主分配");
    EXPECT_FALSE(isOpen("LocalBattleGangMember"));
}

TEST_F(Sieges, AStreakStrengthensTheGuildOfTheRoyalCityWhileItFights) {
    constexpr int City = 127001;
    startsWith({"Guild"});
    enterMainScreen();
    pass(false, SiegeState::Battle);
    // Enters the scene first and gives the server a second to work out the buffs, then reads the
    // share of attack that they add. Reading at once could still show the share of the scene
    // before.
    auto bonus = [this](int scene, int copy) {
        practiceEnterScene(player(), scene, copy);
        wait(1.1);
        return practiceBuffShare(player(), RoleProp::attack);
    };
    // The same player gets 15 within the siege and 0 outside it, so the bonus also has to go when
    // he leaves.
    EXPECT_EQ(bonus(City, City), 15);
    EXPECT_EQ(bonus(1001, 0), 0);
}

// What he sees of a streak's prizes follows the world's level.
TEST_F(Sieges, PrizesOfAStreakAreThoseOfTheHighestStepReached) {
    start("LocalBattle");
    // Levels on either side of a step are tried: 79 still gives 200 and 80 gives 400, which holds
    // at 119, too. Level 200 gives 600. Each push has to change the prizes without the screen
    // being opened again.
    for (auto [level, merit] : {std::pair{0, 200}, {79, 200}, {80, 400}, {119, 400}, {200, 600}}) {
        push(GCWorldLevelExpBuffRsp{level, 0});
        EXPECT_EQ(the<LocalBattleManager>().getSerialAwards()[1][0].count, merit) << level;
    }
}

// ---- between servers

TEST_F(Sieges, SigningUpFollowsThePhase) {
    start("ServerBattle");
    shot("siege-cross");
    tap("参赛名单");
    waitFor("参赛名单尚未确定");
    tap("我要报名");
    wait(.3);
    EXPECT_TRUE(siege(true).signedUp.contains(player().role.playerId));
    tap("取消报名");
    // The question is left open on purpose, so that the phase changes underneath it.
    ASSERT_TRUE(sees("是否取消报名？"));
    pass(true, SiegeState::SignUpOver);
    EXPECT_FALSE(sees("是否取消报名？")) << "it is too late";
    EXPECT_TRUE(sees("报名已结束"));
    // This request goes past the screen, which no longer offers it. So it is the server itself
    // that has to keep the entry.
    the<MsgManager>().request(CGCrossSiegeApplyReq{2});
    wait(.2);
    EXPECT_TRUE(siege(true).signedUp.contains(player().role.playerId)) << "an entry isn't lost";
    tap("参赛名单");
    wait(.3);
    EXPECT_TRUE(sees("楚长风"));
    shot("siege-players");
    close("ServerBattlePlayer");
    pass(true, SiegeState::Battle);
    EXPECT_TRUE(sees("进入活动"));
    EXPECT_FALSE(findNamed("reward4"));
}

TEST_F(Sieges, AGradesPrizeIsClaimedOnce) {
    open("NetState");
    start("ServerBattle");
    tap("赛季积分");
    wait(.2);
    EXPECT_TRUE(sees("30/100") && sees("还差70积分达到铂金"));
    shot("siege-season");
    // The claim is sent to a server that doesn't answer, and then the line is cut. After it is
    // back, the button has to be there again, or the prize would be out of reach.
    server().silent = true;
    tap(findNamed("take1"));
    cut();
    server().silent = false;
    wait(8);
    ASSERT_TRUE(findNamed("take1")) << "that claim was lost on its way";
    std::int64_t before = player().prop(RoleProp::bindGold);
    // The higher grade is claimed first. The last request still names grade 2 although take1 was
    // tapped after it, and the pay is that of both grades, 240 + 360 = 600.
    tap(findNamed("take2"));
    tap(findNamed("take1"));
    EXPECT_FALSE(findNamed("take1") || findNamed("take2")) << "at once";
    EXPECT_EQ(last<CGGetCsGradAwardsReq>().grade, 2);
    wait(.3);
    EXPECT_EQ(player().prop(RoleProp::bindGold), before + 240 + 360);
    // Asked again past the screen, the server has to refuse by itself.
    the<MsgManager>().request(CGGetCsGradAwardsReq{2});
    wait(.3);
    EXPECT_EQ(player().prop(RoleProp::bindGold), before + 240 + 360);
    auto& data = the<ServerBattleManager>().getDataCenter();
    // The score is written straight into the client's data and read when the screen opens. Each
    // grade takes 100 points and shows what is left over: 99 gives 99/100, 100 starts the next one
    // at 0/100, and 500 has no next grade to count towards.
    for (auto [score, text] : {std::pair{0, "0/100"}, {100, "0/100"}, {99, "99/100"}, {500, "已达到最高段位"}}) {
        data.score = score;
        close("ServerBattleSegReward"), open("ServerBattleSegReward");
        EXPECT_TRUE(sees(text)) << score;
    }
}

TEST_F(Sieges, ABidThatIsOutdoneComesBack) {
    start("ServerBattle");
    OtherPlayer rival(server());
    // Both players sign up, so that both may bid once their server holds the royal city.
    for (const PlayerId& id : {player().role.playerId, rival.id()}) siege(true).signedUp[id] = true;
    siege(true).held[King] = "1", siege(true).taken[King] = true;
    pass(true, SiegeState::Auction);
    // Set once more, as the phases on the way to the auction may have changed the holder.
    siege(true).held[King] = "1";
    // 149 seconds less the waits of 1.4 leave more than 147, which is two full minutes and some
    // seconds, so the screen reads 2 minutes.
    siege(true).until = std::int64_t(the<Clock>().now()) + 149; // nobody else bids for a while
    the<MsgManager>().request(CGGetCrossSiegeDataReq{});
    wait(.2);
    tap(findNamed("topReward"));
    wait(1.2);
    EXPECT_TRUE(sees("0时2分"));
    shot("siege-auction");
    std::int64_t before = gold();
    tap(findNamed("auction"));
    wait(.2);
    shot("siege-bid");
    tap(findNamed("bid"));
    wait(.3);
    // The price is taken from the request itself, so the checks after it hold whatever the first
    // offer costs.
    std::int64_t bid = last<CGAuctionReq>().offer;
    EXPECT_EQ(gold(), before - bid);
    EXPECT_TRUE(sees(player().role.roleName));
    tap(findNamed("auction"));
    EXPECT_TRUE(sees("50元宝")) << "he only pays what is more";
    std::size_t mails = the<EmailManager>().getOrderEmailList().size();
    rival->setProp(RoleProp::gold, 5000);
    // An offer equal to the standing one changes nothing. With 100 more the rival leads and pays
    // his whole offer, as he had none before.
    rival.ask(CGAuctionReq{bid});
    EXPECT_EQ(rival->prop(RoleProp::gold), 5000) << "it has to be higher";
    rival.ask(CGAuctionReq{bid + 100});
    EXPECT_EQ(rival->prop(RoleProp::gold), 5000 - bid - 100);
    wait(.3);
    EXPECT_TRUE(sees("青衫客")) << "the open screen follows";
    EXPECT_EQ(the<EmailManager>().getOrderEmailList().size(), mails + 1);
    // The answer is dropped on purpose: what the rival has heard up to now shouldn't count in the
    // check after the auction's end.
    rival.heard<GCNewEmailNotify>();
    pass(true, SiegeState::None);
    EXPECT_EQ(rival.heard<GCNewEmailNotify>(), 1);
    wait(1.1);
    EXPECT_GT(rival.heard<GCAddFashionNotify>(), 0) << "he can wear the reward";
    EXPECT_FALSE(findNamed("bid"));
    EXPECT_TRUE(sees("竞拍未开始"));
    std::int64_t left = gold();
    // He has gold enough or not, the server may take none of it once the auction has ended.
    the<MsgManager>().request(CGAuctionReq{9000});
    wait(.3);
    EXPECT_EQ(gold(), left) << "it is over";
    pass(true, SiegeState::SignUp);
    EXPECT_FALSE(isOpen(ServerBattleTopRewardData::key)) << "its prices aren't those of the next round";
}

TEST_F(Sieges, TheAuctionOpensOnlyForWhoAsks) {
    start("LocalBattle");
    close("LocalBattle");
    // Page 1 asks for the auction on top of the siege's screen.
    open(ServerBattleData{.openPage = 1});
    wait(.3);
    EXPECT_TRUE(isOpen(ServerBattleTopRewardData::key));
    shot("siege-auction-closed");
    tap(findNamed("auction"));
    waitFor("还没到竞拍时间");
    close(ServerBattleTopRewardData::key);
    // News of a price comes to those who didn't ask as well, and it mustn't bring back a window
    // that was closed.
    push(GCGetAuctionDataRsp{.curAucPrice = 700});
    EXPECT_FALSE(isOpen(ServerBattleTopRewardData::key)) << "somebody else has bid";
    close("ServerBattle");
    // Opened without a page, the screen has to come alone: the earlier wish was good for one time.
    open("ServerBattle");
    wait(.3);
    EXPECT_FALSE(isOpen(ServerBattleTopRewardData::key));
}

TEST_F(Sieges, ZonesRankTheRealPlayers) {
    start("LocalBattle");
    pass(true, SiegeState::SignUpOver);
    for (std::string screen : {"LocalBattle", "ServerBattle"}) {
        open(screen);
        wait(.2);
        tap("战区排行");
        wait(.3);
        ASSERT_TRUE(isOpen(screen + "Rank"));
        EXPECT_TRUE(sees("楚长风"));
        shot("siege-ranking-" + screen);
        tap("第四赛区");
        wait(.2);
        EXPECT_FALSE(sees("楚长风"));
        // In the ranking of ServerBattle the same zone mustn't show the text for an empty one.
        EXPECT_EQ(sees("该赛区暂无参赛玩家"), screen == "LocalBattle") << "twelve guilds fill three zones";
        // A touch beside the window closes the ranking alone and leaves the screen below it open.
        tapAt({20, 20});
        EXPECT_FALSE(isOpen(screen + "Rank"));
        EXPECT_TRUE(isOpen(screen));
        close(screen);
    }
}

TEST_F(Sieges, PlayersAreInvitedOnceADay) {
    startsWith({"SiegeRounds"});
    enterMainScreen(12);
    ASSERT_TRUE(comes([this] { return isOpen("ServerBattleHonour"); }, 20));
    shot("siege-honour");
    tap(findNamed("signUp"));
    EXPECT_TRUE(isOpen("ServerBattle"));
    EXPECT_FALSE(isOpen("ServerBattleHonour"));
    // The login's call is repeated on the same day, after the invitation has been seen, and may
    // not open it again.
    the<ServerBattleManager>().showLoginTips();
    EXPECT_FALSE(isOpen("ServerBattleHonour"));
    open("ServerBattleHonour");
    pass(true, SiegeState::SignUpOver);
    EXPECT_FALSE(isOpen("ServerBattleHonour")) << "it is too late";
}

// ---- the battle

TEST_F(Sieges, ACityThatIsTakenChangesHands) {
    startsWith({"Guild"});
    enterMainScreen();
    openSince(9);
    pass(false, SiegeState::Battle);
    // City 1 goes to another guild first, so that there is something to take.
    siege(false).held[1] = "1001";
    open("LocalBattle");
    wait(.3);
    tap(findNamed("city1"));
    tap(findNamed("enter"));
    wait(2);
    ASSERT_EQ(the<RoleManager>().getCopyId(), 127001);
    EXPECT_LE(player().data<PracticeFight>().secondsLeft, 480) << "as long as the phase";
    // Only monsters of this kind decide the city. Each is struck for exactly the life it has left,
    // so one blow is enough.
    for (auto& [id, monster] : player().data<PracticeScene>().monsters)
        if (monster.objType == 0x70113411) practiceHurt(player(), id, monster.hp);
    wait(2);
    GangId own = the<RoleManager>().getHumanData()->getGangId();
    EXPECT_EQ(siege(false).held[1], own);
    EXPECT_EQ(the<LocalBattleManager>().getDataCenter().cityList[0].gangId, own);
    std::size_t mails = the<EmailManager>().getOrderEmailList().size();
    siege(false).taken[King] = true; // the royal one stays his
    pass(false, SiegeState::None);
    EXPECT_EQ(siege(false).held[1], own);
    EXPECT_EQ(the<EmailManager>().getOrderEmailList().size(), mails + 1) << "what the battle brings";
    // The list grew by one, and the newest mail stands at its end.
    const auto& brought = the<EmailManager>().getOrderEmailList().back()->record.attachment;
    EXPECT_TRUE(std::ranges::count(brought, 0xA0700001u, &ItemRecord::itemId)) << "more for a city that he has taken";
    EXPECT_TRUE(std::ranges::count(brought, 0x20C00002u, &ItemRecord::itemId)) << "the title of its lord";
}

TEST_F(Sieges, WhoeverFightsForTheServerStandsTogether) {
    constexpr int City = 127011;
    startsWith({"Guild"});
    enterMainScreen();
    OtherPlayer mate(server(), "同袍");
    for (const PlayerId& id : {player().role.playerId, mate.id()}) siege(true).signedUp[id] = true;
    // Server 7 holds the city at first, so the 1 at the end can only come from this fight.
    siege(true).held[1] = "7";
    pass(true, SiegeState::Battle);
    for (PracticePlayer* one : {&player(), &*mate}) practiceEnterScene(*one, City, City);
    wait(1);
    EXPECT_TRUE(player().shares<PracticeScene>(*mate));
    EXPECT_EQ(player().prop(RoleProp::camp), mate->prop(RoleProp::camp));
    // The player's list serves for the mate's blows, as both stand in one scene. The mate hears of
    // the conquest once, and the player's client learns the new holder, too.
    for (auto& [id, monster] : player().data<PracticeScene>().monsters)
        if (monster.objType == 0x70113411) practiceHurt(*mate, id, monster.hp);
    wait(2);
    EXPECT_EQ(mate.heard<GCCrossSiegeCityBrushNotify>(), 1);
    EXPECT_EQ(the<ServerBattleManager>().getDataCenter().cityList[0].serverId, 1);
}

// At the hour that the activities tell the battle runs, whatever the phase was.
TEST_F(Sieges, TheBattleKeepsItsHour) {
    startsWith({"SiegeRounds", "Guild"});
    // Ten seconds before 21:00, so the battle has to begin within the twelve that are waited for.
    // The clock is set before the login.
    the<Clock>().stopByHand(Date::at(2026, 12, 22, 20, 59, 50));
    server().onNewRole = [](PracticePlayer& player) { player.setProp(RoleProp::level, 92); };
    enterMainScreen();
    ASSERT_TRUE(comes([this] { return siege(false).state == SiegeState::Battle; }, 12));
    // More than 1700 seconds are left, far beyond the 480 that a fight gets when a phase is passed
    // by hand.
    EXPECT_GT(practiceSiegeTime(server(), 127001), 1700);
    waitFor("攻城战"); // its icon
}

} // namespace
} // namespace zk
