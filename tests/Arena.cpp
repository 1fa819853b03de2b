/*
 * Checks the arena from both ends: the screens and requests of the client, and the ranks, fights,
 * rewards and purchases kept by the practice server. Tests of the screen alone push a made-up
 * GCArenaInfoRsp, while the others let the practice server answer. Time is moved by the clock for
 * rewards, and connections are cut to see that a fight goes on unchanged. The last two tests bring
 * in a second player, since ranks are shared between players.
 */
#include "loaddata/Arena.h"

#include "engine/DeviceStore.h"
#include "events/Role.h"
#include "practice/Activities.h"
#include "practice/Fight.h"
#include "practice/People.h"
#include "protocol/Arena.h"
#include "protocol/CopyDef.h"
#include "protocol/World.h"
#include "state/people/EmailManager.h"
#include "state/player/RoleManager.h"
#include "support/TwoPlayersTest.h"

namespace zk {
namespace {

class Arena : public PlayerTest {
protected:
    void SetUp() override { enterGame(); }
    void showInfo(GCArenaInfoRsp info) {
        // The wait lets the server's own answer arrive first, or it could replace the pushed one.
        // What was sent up to then is forgotten, so a test counts only what its own taps send.
        open("Arena");
        wait(.5);
        push(info);
        wait(.5);
        forgetSent();
    }
    static GCArenaInfoRsp info(int cdTime) {
        return {.rank = 20,
                .times = 3,
                .cdTime = cdTime,
                .leftBuyTimes = 0,
                .historyRank = 20,
                .challengeList = {{"11", "甲", 1, 20, 1}, {"12", "乙", 2, 21, 1}}};
    }
};

TEST_F(Arena, AHigherOneIsFought) {
    enterMainScreen();
    open("Arena");
    wait(1);
    shot("arena");
    EXPECT_TRUE(sees("我的排名："));
    tap("挑战");
    wait(1);
    EXPECT_EQ(last<CGArenaChallengeReq>().firstChallenge, 0);
    EXPECT_FALSE(isOpen("Arena"));
    EXPECT_EQ(the<RoleManager>().getCopyId(), 9001);
}

TEST_F(Arena, WhoeverHasLeftTheListIsChallengedNoMore) {
    open("Arena");
    wait(1);
    // The pushed list claims a rank and a rival that the server doesn't have. The challenge is
    // therefore refused, and the list that comes back no longer holds the pushed name.
    push(GCArenaInfoRsp{.rank = 3, .times = 3, .challengeList = {{practicePersonId(200), "甲", 1, 2, 1}}});
    tap("挑战");
    wait(.5);
    EXPECT_TRUE(sees("对手排名已变化"));
    EXPECT_FALSE(sees("甲")) << "the list is as it is now";
}

TEST_F(Arena, ABrokenConnectionDoesNotChangeTheRival) {
    open("NetState");
    enterMainScreen();
    open("Arena");
    wait(1);
    tap("挑战");
    wait(2);
    // The player is looked up anew at each call, so nothing is held across a cut, after which the
    // server may keep him in another object.
    auto rival = [this] { return server().player()->data<PracticeFight>().everybody().back().roleName; };
    std::string before = rival();
    cut();
    wait(5);
    EXPECT_EQ(the<RoleManager>().getCopyId(), 9001);
    EXPECT_EQ(rival(), before);
    cut();
    server().common = {}; // it has been closed, and knows nothing of the fight
    wait(5);
    EXPECT_EQ(rival(), before);
    // With a single point of life the fight soon ends. The third cut then comes while the result
    // is open, and he must return outside the fight with some life left.
    server().player()->setProp(RoleProp::hp, 1);
    ASSERT_TRUE(comes([this] { return isOpen("ArenaResult"); }, 20));
    cut();
    wait(5);
    EXPECT_EQ(the<RoleManager>().getCopyId(), 0);
    EXPECT_GT(server().player()->prop(RoleProp::hp), 0) << "he has left it alive";
}

TEST_F(Arena, WeakerOnesAreSwept) {
    showInfo(info(0));
    tap("扫荡");
    wait(.5);
    // One request covers the whole sweep, and it counts as one fight among the deeds of the day.
    EXPECT_EQ(sent<CGFinishAllArenaReq>(), 1);
    EXPECT_EQ(practiceEver(*server().player(), Deed::fought(CopyDef::Arena)), 1) << "it counts for the day";
    ASSERT_TRUE(isOpen("ArenaResult"));
    shot("arena-result");
    tap("确定");
    EXPECT_FALSE(isOpen("ArenaResult"));
    wait(1);
    EXPECT_TRUE(isOpen("Arena"));
    close("Arena");
    wait(3);
    EXPECT_FALSE(isOpen("Arena")) << "he has closed it";
}

TEST_F(Arena, VipsBuyMoreChallenges) {
    PracticePlayer& player = *server().player();
    auto buyAll = [&] {
        int bought = 0;
        // Buys until a request leaves the gold as it was, and returns how many before it were paid
        // for. The gold has to outlast the limit, or the count would tell of an empty purse
        // instead.
        for (std::int64_t gold = player.prop(RoleProp::gold);; gold = player.prop(RoleProp::gold), ++bought) {
            the<MsgManager>().request(CGArenaBuyTimesReq{});
            wait(.2);
            if (player.prop(RoleProp::gold) == gold) return bought;
        }
    };
    player.setProp(RoleProp::vipLevel, 0);
    EXPECT_EQ(buyAll(), 5);
    open("Arena");
    wait(.2);
    forgetSent();
    player.setProp(RoleProp::vipLevel, 2);
    wait(.2);
    EXPECT_EQ(sent<CGArenaInfoReq>(), 1) << "the open screen knows it at once";
    // The five bought before still count: level 2 adds only two more, which makes seven in all.
    EXPECT_EQ(buyAll(), 2);
}

TEST_F(Arena, ALongCooldownRefuses) {
    showInfo(info(1530));
    tap("挑战");
    EXPECT_FALSE(sentAny());
    // 1530 seconds are 25 minutes and 30 seconds. The seconds are left out of the expected text
    // because they run on while the test waits.
    EXPECT_TRUE(sees("00:25:"));
}

TEST_F(Arena, RanksHaveTheirRewards) {
    open(ArenaRewardRuleData{15});
    wait(1);
    shot("arena-rule");
    EXPECT_TRUE(sees("第4-10名"));
    auto mails = [] { return the<EmailManager>().getOrderEmailList().size(); };
    EXPECT_EQ(mails(), 0u);
    the<Clock>().advance(86400);
    ASSERT_TRUE(comes([&] { return mails() > 0; }, 3));
    EXPECT_TRUE(the<EmailManager>().isEmailHasAttachment(1));
    wait(2);
    EXPECT_EQ(mails(), 1u) << "once a day";
    // Three nights at once bring a single further mail. Its attachment holds 6, three times the 2
    // of one night, so the counts read 2 and then 6.
    the<Clock>().advance(3 * 86400); // away over a weekend
    ASSERT_TRUE(comes([&] { return mails() > 1; }, 3));
    std::vector<int> counts;
    for (const auto& mail : the<EmailManager>().getOrderEmailList())
        counts.push_back(mail->record.attachment.at(0).count);
    EXPECT_EQ(counts, (std::vector{2, 6})) << "for each of the nights";
}

TEST_F(Arena, ReportsAreKeptAndTheShopSells) {
    // Old reports lie on the device under the player's id, as one string with "http11url" between
    // them; both parts must show up.
    the<DeviceStore>().setStringForKey(the<RoleManager>().getPlayerId() + "arenaReport", "你挑战了甲http11url旧的");
    open("ArenaReport");
    wait(.5);
    shot("arena-report");
    EXPECT_TRUE(sees("你挑战了甲"));
    EXPECT_TRUE(sees("旧的"));
    close("ArenaReport");
    // The notice comes while the report screen is closed, so it must be kept until the screen
    // opens. Relation 1 with result 1 gives the sentence of a challenge he made and won.
    push(GCArenaReportNotify{.relation = 1, .playerId = "77", .playerName = "Curly", .result = 1, .rank = 12});
    open("ArenaReport");
    wait(.2);
    EXPECT_TRUE(sees("您挑战了Curly，挑战成功"));
    close("ArenaReport");
    // Opened straight on the shop page, the screen asks nothing about the ranks; no earlier step
    // of this test has asked either.
    open(ArenaData{.openPage = 2});
    wait(1.5);
    shot("arena-shop");
    EXPECT_TRUE(sees("我的历练值："));
    EXPECT_EQ(sent<CGArenaInfoReq>(), 0);
    server().player()->setProp(RoleProp::arenaMoney, 1000);
    // Each chest costs 120, so 1000 falls to 880 and then to 760.
    for (int left : {880, 760}) {
        tap("青铜宝箱");
        wait(.3);
        tap("购买");
        wait(.3);
        EXPECT_EQ(the<RoleManager>().getProp(RoleProp::arenaMoney), left);
    }
}

class ArenaOfTwo : public TwoPlayersTest {};

TEST_F(ArenaOfTwo, WhoeverComesStandsAmongHisEquals) {
    join();
    hero().role.power = 1300000, other->role.power = 300000;
    // The first request speaks for the hero, the second for the other player. Both need a rank
    // before the ranks can be compared, and the smaller number is the better one.
    the<MsgManager>().request(CGArenaInfoReq{});
    ask(CGArenaInfoReq{});
    wait(.2);
    EXPECT_LT(practiceArenaRank(hero()), practiceArenaRank(*other));
    for (PracticePlayer* one : {&hero(), other}) {
        SCOPED_TRACE(one->role.power);
        CGArenaChallengeReq above{practicePersonId(practiceArenaRank(*one) - 1)};
        if (one == other) ask(above);
        else the<MsgManager>().request(above);
        wait(.2);
        double own = double(one->role.power);
        // The rival one place above may differ by a twentieth: 65000 for a power of 1300000, 15000
        // for 300000.
        EXPECT_NEAR(double(one->data<PracticeFight>().fighters.at(1).power), own, own / 20);
    }
}

TEST_F(ArenaOfTwo, APlaceIsTakenFromWhoHoldsIt) {
    constexpr int Place = 196;
    join();
    hero().role.power = other->role.power = 100000; // so both begin at the end of the list
    ask(CGArenaChallengeReq{practicePersonId(Place)});
    // The fight is ended as won without being fought, and the other player is then put into scene
    // 1001 before his new rank is read.
    practiceEndFight(*other, true);
    practiceEnterScene(*other, 1001, 0);
    ASSERT_EQ(practiceArenaRank(*other), Place);
    open("Arena");
    wait(1);
    EXPECT_TRUE(sees("青衫客"));
    // The result is dropped here; only the second call, after the place has changed hands, is
    // compared.
    heard<GCArenaReportNotify>();
    // The place now belongs to a player, so the challenge names his own id and not that of a
    // practice person.
    the<MsgManager>().request(CGArenaChallengeReq{other->role.playerId});
    wait(.5);
    practiceEndFight(hero(), true);
    EXPECT_EQ(practiceArenaRank(hero()), Place);
    EXPECT_EQ(practiceArenaRank(*other), 200) << "two can't hold it";
    EXPECT_EQ(heard<GCArenaReportNotify>(), 1) << "or he wouldn't know";
}

} // namespace
} // namespace zk
