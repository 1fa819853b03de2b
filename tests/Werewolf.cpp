/*
 * Plays the werewolf team copy against the practice server, from the hall through the cards and
 * the fight to the result. Some tests let the server answer, others set it silent and push its
 * messages by hand, so that one state of the client can be checked alone. Team data sits on the
 * server and in the client and has to change in both. With a second player, ask() speaks for him
 * and `other` is his record on the server. Taps, waits and what the screen then shows stand for
 * the player, so the lengths of the waits belong to what is tested.
 */
#include "core/Tables.h"
#include "engine/Button.h"
#include "engine/ScrollView.h"
#include "engine/Sprite.h"
#include "events/Combat.h"
#include "loaddata/Copy.h"
#include "loaddata/CopyHall.h"
#include "loaddata/Shop.h"
#include "module/modules/CopyModule/processor/WerewolfKillProcessor.h"
#include "practice/Fight.h"
#include "practice/PracticeServer.h"
#include "protocol/Copy.h"
#include "protocol/Login.h"
#include "protocol/RoleProp.h"
#include "protocol/World.h"
#include "state/copy/CopyManager.h"
#include "state/copy/CopySceneManager.h"
#include "state/people/TeamsManager.h"
#include "state/player/RoleManager.h"
#include "state/world/HangupManager.h"
#include "state/world/WorldManager.h"
#include "support/TwoPlayersTest.h"
#include "tables/Copy.h"
#include "tables/World.h"

namespace zk {
namespace {

// The difficulties follow one another from this id: Copy + 1 to Copy + 4 are used below for the
// harder ones.
constexpr int Copy = CopyDef::COPY_ID_WEREWOLF_FIRST;

// The werewolf copy, from the hall to its end.
class Werewolf : public TwoPlayersTest {
protected:
    void SetUp() override {} // each test enters in its own way
    // Built anew from the server's record at each call, so it needs a player who has already
    // entered.
    TeamMember himself() {
        const RoleRecord& role = server().player()->role;
        return {role.playerId, role.roleName, role.career, role.level, role.power, 1001};
    }
    // Members in name alone: no client plays them, so their answers come from the practice server
    // or from messages that a test pushes.
    const TeamMember first{"4294968002", "洛小溪", 2, 88, 1104200, 1001},
        second{"4294968010", "江听雪", 1, 91, 1530800, 1003};
    // Writes the team to the server's data and then tells the client. With one of the two left
    // out, the server would judge by another team than the hall shows. The second player's data
    // isn't touched, so tests with two players set it themselves.
    void setTeam(TeamData team) {
        server().player()->data<TeamData>() = team;
        push(GCUpdateTeamDataNotify{team});
    }
    // The first field of the team is the leader's id, here his own, which makes him the one who
    // asks the others.
    void lead() { setTeam({himself().playerId, {himself(), first, second}}); }
    void openPage() {
        open(CopyData{.openPage = 9});
        wait(.6);
    }
};

TEST_F(Werewolf, OnePlayerWalksItToItsReward) {
    enterMainScreen();
    // He walks it with two members whom nobody plays, so his attack has to win the waves within
    // the 240 seconds allowed below.
    server().player()->setProp(RoleProp::attack, 9000);
    // Read before the fight, because the reward is checked as the difference and not as the new
    // total.
    std::int64_t before = server().player()->prop(RoleProp::teamCopyScore);
    lead();
    open(CopyData{.openPage = 8});
    wait(.3);
    tap("狼人杀组队副本");
    wait(.6);
    shot("werewolf-hall");
    tap("开始战斗");
    wait(.4);
    EXPECT_TRUE(isOpen(FightWaitData::key)) << "the others are asked";
    shot("werewolf-invite");
    wait(3);
    ASSERT_EQ(the<RoleManager>().getCopyId(), Copy);
    EXPECT_FALSE(isOpen(FightWaitData::key) || isOpen(CopyData::key)) << "nothing lies over the cards";
    wait(1.5);
    ASSERT_TRUE(sees("翻牌抽取身份"));
    shot("werewolf-cards");
    tap(findNamed("card 2"));
    wait(.9);
    shot("werewolf-turning");
    wait(7);
    EXPECT_TRUE(sees("选择"));
    shot("werewolf-drawn");
    int own = the<WerewolfKillManager>().getMyselfHeroType();
    // The identities have the numbers 4 to 8. Which one the card holds isn't known beforehand, so
    // the range is checked.
    EXPECT_TRUE(own >= 4 && own <= 8);
    wait(12);
    EXPECT_TRUE(sees("累计奖励") && !sees("翻牌抽取身份"));
    wait(2);
    shot("werewolf-fight");
    the<HangupManager>().setHangup(true);
    // Looks once a second and stops as soon as the result is open. After 240 seconds it gives up,
    // and the assertion behind the loop tells that apart from an end.
    for (int i = 0; i < 240 && !isOpen(CopyOverData::key); ++i) {
        wait(1);
        if (i == 4) shot("werewolf-wave");
    }
    ASSERT_TRUE(isOpen(CopyOverData::key));
    wait(1);
    shot("werewolf-won");
    EXPECT_EQ(the<CopyManager>().getCopyItem(Copy)->state, CopyDef::StatePassed);
    // Passing one difficulty opens the next.
    EXPECT_EQ(the<CopyManager>().getCopyItem(Copy + 1)->state, CopyDef::StateOpen);
    std::int64_t gained = server().player()->prop(RoleProp::teamCopyScore) - before;
    // The server's gain must also stand on the result page as the same number, which ties the two
    // sides together.
    EXPECT_TRUE(gained > 0 && sees(std::to_string(gained))) << gained << " for waves and wolves";
}

TEST_F(Werewolf, EveryIdentityHasItsSkill) {
    enterMainScreen();
    lead();
    // The loop enters the copy five times, once for each identity, and must not run out of entries
    // on the way.
    require<CopyConfig>().find(Copy)->times = 9;
    PracticePlayer& player = *server().player();
    for (int identity = 4; identity <= 8; ++identity) {
        SCOPED_TRACE(identity);
        the<CopySceneManager>().checkAndEnterScene({.worldId = Copy});
        wait(3);
        // Automatic fighting would hit the wolf whose hp is compared below.
        the<HangupManager>().setHangup(false);
        // Asks for the identity directly instead of tapping a card, since a card doesn't let the
        // test decide which one comes.
        the<MsgManager>().request(CGTeamCopyChoiceHeroReq{identity});
        wait(.2);
        ASSERT_EQ(the<WerewolfKillManager>().getMyselfHeroType(), identity);
        // Long enough for the cards to end, wolves to come and the anger to gather that the skill
        // costs.
        wait(50);
        auto& world = the<WorldManager>();
        WorldObj* wolf = world.getQuarnel().nearestMonster({1000, 650});
        ASSERT_TRUE(wolf);
        ObjId target = wolf->getObjId();
        world.selectObj(target);
        // His hp is lowered and the wolf's filled up, so that healing and damage both have
        // something to show. This is done on the server, where the checks below read them again.
        player.setProp(RoleProp::hp, 1000);
        player.data<PracticeScene>().monsters[target].hp = wolf->getMaxHp();
        // Identities 6, 7 and 8 aim at a wolf. A tap with the tower selected is answered by a
        // hint, after which the right target is chosen again and the sent messages are forgotten,
        // so the count below starts from zero.
        if (identity > 5) { // his anger isn't lost on what is no wolf
            world.selectObj("village_tower");
            tap(findNamed("identity skill"));
            wait(.2);
            EXPECT_TRUE(sees("该技能只能对狼人使用"));
            world.selectObj(target);
            forgetSent();
        }
        std::int64_t tower = world.getObj("village_tower")->getHp();
        wait(.1);
        tap(findNamed("identity skill"));
        wait(.2);
        EXPECT_EQ(sent<CGTeamCopyUseSkillReq>(), 1);
        // 4 heals the tower, 5 fills his own hp, 6 leaves the wolf at most half of its hp and 8
        // takes some of it. For 7 there is no case: the sent request is its whole check.
        switch (identity) {
        case 4: EXPECT_GT(world.getObj("village_tower")->getHp(), tower); break;
        case 5: EXPECT_EQ(player.prop(RoleProp::hp), player.prop(RoleProp::maxHp)); break;
        case 6: EXPECT_LE(player.data<PracticeScene>().monsters[target].hp, wolf->getMaxHp() / 2); break;
        case 8: EXPECT_LT(player.data<PracticeScene>().monsters[target].hp, wolf->getMaxHp()); break;
        }
        forgetSent();
        // He has to be outside before the next round can enter the same copy again.
        the<CopyManager>().leave();
        wait(2);
    }
}

TEST_F(Werewolf, AVillageThatNobodyDefendsIsLost) {
    enterMainScreen();
    the<CopySceneManager>().checkAndEnterScene({.worldId = Copy + 4});
    wait(5);
    // Without automatic fighting he stands idle, and the wolves reach the tower.
    the<HangupManager>().setHangup(false);
    for (int i = 0; i < 100 && !isOpen(CopyOverData::key); ++i) wait(1);
    ASSERT_TRUE(isOpen(CopyOverData::key));
    // Compares both sides wolf by wolf: where the server has it and where the client draws it may
    // differ by less than 5.
    for (const auto& [id, wolf] : server().player()->data<PracticeScene>().monsters)
        EXPECT_LT(distance(the<WorldManager>().getObj(id)->getPosition(), {wolf.pos.x, wolf.pos.y}), 5)
            << "or nobody hits";
    EXPECT_TRUE(sees("挑战失败") && sees("0.00%"));
    wait(15);
    // A copy id of 0 means that he is in no copy. Nothing is tapped: the 15 seconds alone bring
    // him back.
    EXPECT_EQ(the<RoleManager>().getCopyId(), 0) << "he is back in the world";
}

TEST_F(Werewolf, WhoComesBackDrawsAgain) {
    open("NetState");
    enterMainScreen();
    the<CopySceneManager>().checkAndEnterScene({.worldId = Copy});
    wait(5);
    // Five seconds after entering, the cards still lie there, so he comes back to the drawing and
    // not to the fight.
    cut();
    wait(5);
    EXPECT_TRUE(sees("翻牌抽取身份"));
}

TEST_F(Werewolf, WhoComesBackIntoTheFightKeepsHisIdentity) {
    open("NetState");
    enterMainScreen();
    the<CopySceneManager>().checkAndEnterScene({.worldId = Copy});
    // Thirty seconds are past the cards, so by now he has an identity even though he chose none.
    wait(30);
    int own = the<WerewolfKillManager>().getMyselfHeroType();
    // Stops here if he has none, since comparing 0 with 0 after the return would prove nothing.
    ASSERT_TRUE(own && findNamed("identity skill"));
    cut();
    wait(8);
    EXPECT_EQ(the<WerewolfKillManager>().getMyselfHeroType(), own);
    EXPECT_TRUE(findNamed("identity skill"));
    EXPECT_FALSE(sees("翻牌抽取身份"));
}

TEST_F(Werewolf, TwoPlayersDefendOneVillage) {
    enterMainScreen();
    join();
    ask(CGEnterSceneReq{.worldId = 1001});
    TeamData team{himself().playerId, {himself(), {other->role.playerId, "青衫客", 2, 86, 900000, 1001}}};
    setTeam(team);
    // setTeam() reached the first player's side; the friend's data gets the same team here.
    other->data<TeamData>() = team;
    the<MsgManager>().request(CGEnterTeamCopyReq{Copy});
    wait(5);
    EXPECT_EQ(the<RoleManager>().getCopyId(), 0) << "he waits for his friend";
    // An echo of 1 agrees, one of 0 refuses. Until this answer the leader stayed outside, even
    // after five seconds.
    ask(CGEnterTeamCopyEchoReq{1});
    wait(4);
    ASSERT_EQ(the<RoleManager>().getCopyId(), Copy);
    // Both must stand in one and the same scene, not in two copies with the same id.
    EXPECT_TRUE(other->shares<PracticeScene>(*server().player(himself().playerId)));
    ask(CGTeamCopyChoiceHeroReq{7});
    wait(2);
    EXPECT_TRUE(sees("预言家") && sees("青衫客选择"));
    // The map leads from an identity to the player who took it, so the friend's choice has to
    // arrive at the first player's client.
    EXPECT_EQ(the<WerewolfKillManager>().getHeroInfo().at(7), other->role.playerId);
}

TEST_F(Werewolf, FriendsAreInvitedIntoHisTeam) {
    enterMainScreen();
    setTeam({});
    openPage();
    tap("创建队伍");
    wait(.3);
    tap("邀请队友");
    wait(.5);
    shot("werewolf-invite-friends");
    tap("邀请");
    // Which friend the tapped button belongs to depends on the list, so the id is read from the
    // request that went out.
    PlayerId invited = last<CGInviteTeamReq>().playerId;
    wait(2);
    EXPECT_FALSE(isOpen("TeamsAddMembers"));
    EXPECT_TRUE(the<TeamsManager>().getMemberInfo(invited));
}

// Strangers come by themselves, but neither between him and the list nor before a friend who is still on his way.
TEST_F(Werewolf, AFriendFindsTheSeatThatWasOfferedToHim) {
    enterMainScreen();
    join();
    setTeam({});
    openPage();
    tap("创建队伍");
    wait(.3);
    tap("邀请队友");
    wait(5);
    // A team has three places. With two members one is still free while the list is open, and that
    // is the friend's.
    EXPECT_EQ(the<TeamsManager>().getMemberCount(), 2);
    EXPECT_TRUE(isOpen("TeamsAddMembers"));
    the<MsgManager>().request(CGInviteTeamReq{other->role.playerId});
    wait(10);
    // He applies without naming a team and must still land in the one that invited him, ten
    // seconds after the invitation.
    ask(CGApplyJoinReq{});
    wait(.1);
    EXPECT_TRUE(the<TeamsManager>().getMemberInfo(other->role.playerId));
}

// Nobody is pulled out of a copy that he has entered meanwhile, and who has joined since then wasn't asked.
TEST_F(Werewolf, OnlyThoseGoWhoHaveAgreedAndAreStillThere) {
    constexpr int Elsewhere = 2019;
    enterMainScreen();
    join();
    ask(CGEnterSceneReq{.worldId = 1001});
    TeamMember friendly{other->role.playerId, "青衫客", 2, 86, 900000, 1001};
    // Sets the team on both sides and asks, but waits only a tenth of a second, so that a test can
    // change things while the question is still open.
    auto start = [&](TeamData team) {
        setTeam(team);
        other->data<TeamData>() = team;
        the<MsgManager>().request(CGEnterTeamCopyReq{Copy});
        wait(.1);
    };
    start({himself().playerId, {himself(), first, friendly}});
    ask(CGEnterTeamCopyEchoReq{1});
    // The friend has agreed, yet he is in another copy before the start. He stays there, and the
    // leader doesn't go without him.
    practiceEnterScene(*other, Elsewhere, Elsewhere);
    wait(4);
    EXPECT_EQ(other->data<PracticeScene>().copyId, Elsewhere);
    EXPECT_EQ(the<RoleManager>().getCopyId(), 0);
    EXPECT_FALSE(isOpen(FightWaitData::key)) << "nobody waits for him any more";
    // He is still elsewhere, so this time the request is turned down at once, with a message.
    start({himself().playerId, {himself(), friendly}});
    EXPECT_TRUE(sees("有人正在副本中"));

    // Back in the world with copy id 0, so that nothing but the later joining can keep him out
    // this time.
    practiceEnterScene(*other, 1001, 0);
    start({himself().playerId, {himself(), first}});
    TeamData grown{himself().playerId, {himself(), first, friendly}};
    // He joins after the question was put to a team of two. The start takes the leader in and
    // leaves him at 0.
    server().player(himself().playerId)->data<TeamData>() = other->data<TeamData>() = grown;
    wait(4);
    EXPECT_EQ(the<RoleManager>().getCopyId(), Copy);
    EXPECT_EQ(other->data<PracticeScene>().copyId, 0);
}

TEST_F(Werewolf, WhoeverFollowsHisLeaderGoesAlongUnasked) {
    enterMainScreen();
    join();
    ask(CGEnterSceneReq{.worldId = 1001});
    TeamData team{himself().playerId, {himself(), {other->role.playerId, "青衫客", 2, 86, 900000, 1001}}};
    other->data<TeamData>() = team;
    setTeam(team);
    // Once he follows, he gives no echo in this test and still enters with the leader.
    ask(CGLeadingSettingReq{1});
    the<MsgManager>().request(CGEnterTeamCopyReq{Copy});
    wait(3);
    EXPECT_EQ(other->data<PracticeScene>().copyId, Copy);
}

// Whoever joins a team of others agrees like them, or stays where he is.
TEST_F(Werewolf, AMemberGoesAlongIfHeAgrees) {
    enterMainScreen();
    setTeam({});
    openPage();
    tap("快速加入");
    wait(.5);
    ASSERT_TRUE(sees("队长") && !the<TeamsManager>().isLeader());
    // The refusal comes first because after agreeing he is in the copy, and the hall's button is
    // no longer there to tap.
    for (auto said : {"取消", "确定"}) {
        tap("开始战斗");
        wait(.5);
        ASSERT_TRUE(sees("邀请您进入狼人杀·普通"));
        tap(said);
        wait(4);
        EXPECT_FALSE(isOpen(FightWaitData::key));
        // The comparison goes through std::string, as two plain character pointers would be
        // compared by address.
        EXPECT_EQ(the<RoleManager>().getCopyId(), said == std::string("确定") ? Copy : 0);
    }
}

// ---- the way there

TEST_F(Werewolf, DifficultiesShareTheirEntries) {
    enterGame();
    frame();
    CopyConfig& cfg = *require<CopyConfig>().find(Copy);
    // Three entries belong to everyone, one more to a gold member; two can be bought and three
    // more at VIP level 4.
    cfg.times = 3, cfg.goldMemberCount = 1, cfg.buyCount = 2, cfg.vipBuyCount = {{4, 3}};
    push(GCUpdateCopyDataNotify{
        {{Copy, {.times = 1, .state = 2}}, {Copy + 1, {.state = 1}}, {Copy + 2, {.buyTimes = 2, .state = 1}}}});
    Ref<WerewolfKillProcessor> way = new WerewolfKillProcessor;
    // The one used at the first difficulty and the two bought at the third count together: 3 + 2 -
    // 1 = 4. Both purchases are used up, so 2 - 2 = 0 remain.
    EXPECT_EQ(way->getCopySurplusTimes(), 3 + 2 - 1);
    EXPECT_EQ(way->getCanBuyTimes(), 0);
    EXPECT_EQ(way->getCurCanIndex(), 3);
    push(GCPlayerDataUpdata{{{RoleProp::goldMember, 1}, {RoleProp::vipLevel, 4}}});
    // The gold member's entry makes it 3 + 1 + 2 - 1 = 5, and VIP level 4 allows 2 + 3 - 2 = 3
    // more purchases.
    EXPECT_EQ(way->getCopySurplusTimes(), 5);
    EXPECT_EQ(way->getCanBuyTimes(), 3);
    // Six entries are there, 3 + 1 + 2, and now six are used.
    push(GCUpdateCopyDataNotify{{{Copy, {.times = 6, .state = 2}}}});
    way->requestEnterFight(Copy);
    EXPECT_EQ(sent<CGEnterTeamCopyReq>(), 0) << "no entry is left";
    // Who is left of both sides: the second and the first byte.
    for (int more : {0, 1 << 16, 1 << 30}) {
        // With 1 << 16 added the value is 0x10302: the second byte is still 3 and the first still
        // 2, so whatever stands above them has to be cut off.
        EXPECT_EQ(WerewolfKillProcessor::getSurplusWereWolf(0x0302 + more), 3);
        EXPECT_EQ(WerewolfKillProcessor::getSurplusVillager(0x0302 + more), 2);
    }
    way->dispose();
}

TEST_F(Werewolf, MembersAnswerAnInvitation) {
    enterMainScreen();
    // From here the answers of the others come from the pushes below, in the order that the test
    // needs.
    server().silent = true;
    setTeam({first.playerId, {first, himself()}});
    push(GCTeamCopyNotify{Copy + 1});
    wait(.3);
    EXPECT_TRUE(sees("洛小溪邀请您进入狼人杀·困难"));
    shot("werewolf-asked");
    tapAt({20, 20});
    EXPECT_TRUE(sees("洛小溪邀请您进入")) << "a tap beside it does nothing";
    tap("确定");
    EXPECT_EQ(last<CGEnterTeamCopyEchoReq>().echo, 1);
    push(GCTeamCopyEchoNotify{1, himself().playerId});
    EXPECT_TRUE(isOpen(FightWaitData::key)) << "others may still refuse";
    // The refusal carries just an id; the name in the message comes from the team that was set
    // before.
    push(GCTeamCopyEchoNotify{0, first.playerId});
    wait(.2);
    EXPECT_FALSE(isOpen(FightWaitData::key));
    EXPECT_TRUE(sees("洛小溪拒绝进入副本"));

    // Somebody else refuses before he has answered, and then nothing is sent for him.
    forgetSent();
    push(GCTeamCopyNotify{Copy + 1});
    wait(1);
    push(GCTeamCopyEchoNotify{0, first.playerId});
    // Longer than the thirty seconds after which silence counts as a no. A timer left running
    // would send its answer within this wait.
    wait(35);
    EXPECT_EQ(sent<CGEnterTeamCopyEchoReq>(), 0);
    EXPECT_FALSE(sees("邀请您进入"));

    push(GCTeamCopyNotify{Copy + 1});
    wait(30.5);
    EXPECT_EQ(last<CGEnterTeamCopyEchoReq>().echo, 0) << "silence is a no";
    EXPECT_FALSE(isOpen(FightWaitData::key) || sees("邀请您进入"));

    lead();
    push(GCTeamCopyNotify{Copy + 1});
    wait(.3);
    EXPECT_TRUE(isOpen(FightWaitData::key) && !sees("邀请您进入")) << "he has asked them himself";
}

TEST_F(Werewolf, TheHallShowsHisTeamAndTheDifficulties) {
    enterMainScreen();
    server().silent = true;
    setTeam({});
    push(
        GCUpdateCopyDataNotify{{{Copy, {.times = 5, .state = 2}}, {Copy + 1, {.state = 2}}, {Copy + 2, {.state = 1}}}});
    openPage();
    EXPECT_TRUE(sees("创建队伍") && sees("快速加入") && !sees("世界邀请"));
    shot("werewolf-alone");
    tap("创建队伍");
    EXPECT_EQ(sent<CGCreateTeamReq>(), 1);
    tap("快速加入");
    EXPECT_EQ(last<CGApplyJoinReq>().teamId, 0);

    setTeam({first.playerId, {first, himself()}});
    wait(.2);
    EXPECT_TRUE(sees("洛小溪") && sees("1104200") && sees("队长") && !sees("创建队伍"));
    EXPECT_TRUE(sees("世界邀请")) << "one place is free";
    shot("werewolf-two");
    tap("世界邀请");
    tap("世界邀请");
    EXPECT_EQ(sent<CGTeamBroadcastReq>(), 1) << "once a minute";
    // The third has state 1, open but not yet passed, and the later ones weren't reported.
    EXPECT_EQ(last<CGTeamBroadcastReq>().copyId, Copy + 2) << "the hardest one that is open";
    tap(findNamed("next"));
    tap(findNamed("next"));
    tap(findNamed("next"));
    wait(.5);
    shot("werewolf-hardest");
    // Reports fewer used entries first, since without one left no request would go out.
    push(GCUpdateCopyDataNotify{{{Copy, {.times = 1, .state = 2}}}});
    tap("开始战斗");
    EXPECT_EQ(last<CGEnterTeamCopyReq>().copyId, Copy + 4);
    tap("离开队伍");
    EXPECT_EQ(sent<CGQuitTeamReq>(), 1);
    push(GCPlayerDataUpdata{{{RoleProp::teamCopyScore, 4321}}});
    wait(.1);
    EXPECT_TRUE(sees("4321"));
    tap("积分商店");
    EXPECT_TRUE(isOpen(TeamScoreShopData::key));
}

// An entry is paid for once, however often he taps.
TEST_F(Werewolf, EntriesAreBoughtOneAtATime) {
    enterMainScreen();
    push(GCUpdateCopyDataNotify{{{Copy, {.times = 2, .state = 1}}}});
    openPage();
    // The page is loaded by now. With the server silent the purchase stays unanswered, which is
    // the time in which a second tap could pay twice.
    server().silent = true;
    tap("购买次数");
    wait(.2);
    shot("werewolf-buy");
    tap("购买", 1);
    tap("购买次数");
    wait(.2);
    // The question may come again or not; either way a single request may have gone out.
    if (sees("是否花费")) tap("购买", 1);
    EXPECT_EQ(sent<CGBuyCopyTimesReq>(), 1);
    push(GCUpdateCopyDataNotify{{{Copy, {.times = 1, .state = 1}}}});
    forgetSent();
    // Nothing is used any more, so there is nothing to buy back.
    push(GCUpdateCopyDataNotify{{{Copy, {.state = 1}}}});
    tap("购买次数");
    wait(.2);
    EXPECT_TRUE(sees("挑战次数已满，无需购买"));
}

// ---- inside

class WerewolfFight : public Werewolf {
protected:
    void SetUp() override {
        enterMainScreen();
        lead();
        the<CopySceneManager>().checkAndEnterScene({.worldId = Copy});
        wait(.5);
        the<HangupManager>().setHangup(false);
        // Comes last, because entering the copy still needs the server's answers.
        server().silent = true;
        me = himself().playerId;
    }
    // Gives him an identity with 0 milliseconds left on the cards, which leads straight into the
    // fight.
    void fight(int heroType) {
        push(GCGetTeamCopyHeroInfoRsp{{{heroType, me}}, 0});
        wait(.2);
    }
    PlayerId me;
};

TEST_F(WerewolfFight, TheCardsCountDownToTheFight) {
    push(GCGetTeamCopyHeroInfoRsp{{{6, first.playerId}}, 12000});
    wait(.1);
    // The last five of the twelve seconds are kept for the cards: 12 - 5 leaves 7 to show.
    EXPECT_TRUE(sees("7秒后开始战斗"));
    wait(1);
    std::string own = findNamed("card 3") ? "card 3" : "card 4"; // one of them lies face down
    tap(findNamed(own));
    int asked = last<CGTeamCopyChoiceHeroReq>().heroType;
    // 6 is already taken by another member, so he may ask for 4, 5, 7 or 8.
    EXPECT_TRUE(asked >= 4 && asked <= 8 && asked != 6) << asked;
    push(GCTeamCopyChoiceHeroNotify{4, second.playerId});
    wait(2);
    EXPECT_TRUE(sees("猎人") && sees("守卫") && sees("洛小溪选择"));
    EXPECT_TRUE(findNamed(own)) << "his own card waits for him";
    // His card turns on the server's word, and the server's identity counts, whatever he asked
    // for.
    push(GCTeamCopyChoiceHeroNotify{8, me});
    wait(2);
    EXPECT_FALSE(findNamed(own));
    EXPECT_TRUE(sees("骑士"));
    resize({1560, 720});
    frame();
    shot("werewolf-three-cards");
    wait(3.5);
    EXPECT_FALSE(sees("秒后开始战斗")) << "the last seconds belong to the cards";
    wait(4);
    EXPECT_TRUE(sees("累计奖励") && !sees("翻牌抽取身份"));
}

TEST_F(WerewolfFight, WavesTowerAndRewards) {
    the<WorldManager>().walkHero({900, 600});
    wait(3);
    constexpr ItemId Score = 0xA1600001;
    CopyConfig& copy = *require<CopyConfig>().find(Copy);
    copy.waveReward = {{1, {{Score, 10, 0}}}, {2, {{Score, 10, 0}}}, {3, {{Score, 10, 0}}}, {4, {{Score, 99, 0}}}};
    fight(6);
    // Held as a reference, so it shows what each later message makes of the list.
    auto& rewards = the<CopyManager>().getSomeCopyInfo(CopyDef::Multiple)->rewardItems;
    push(GCGetCopyInfoRsp{.copyId = Copy, .wave = 1});
    EXPECT_TRUE(rewards.empty());
    push(GCGetCopyInfoRsp{.copyId = Copy, .wave = 4});
    push(GCGetTeamCopyScoreAndAngerNotify{7, 50, 1});
    wait(.1);
    EXPECT_TRUE(sees("已通过波数：3") && sees("1号 猎人"));
    ASSERT_EQ(rewards.size(), 1u);
    // In wave 4 three waves are passed: 3 * 10, and 7 from the score, make 37. The 99 of the
    // fourth wave don't count yet.
    EXPECT_EQ(rewards[0].count, 37);

    // The tower's id has to come first, so that the attributes that follow are known as the
    // village's: 1250 / 2000 is 62.50%.
    push(GCCopyTeamTowerIdNotify{"village_tower"});
    push(GCPlayerAttrBroadcast{"village_tower", {{RoleProp::maxHp, 2000}, {RoleProp::hp, 1250}}});
    wait(.1);
    EXPECT_TRUE(sees("62.50%"));
    shot("werewolf-panel");
    push(GCCopyResultNotify{.copyId = Copy, .result = 2, .param = 1});
    wait(1);
    // A lost copy shows an empty tower, although the last hp told was 1250.
    EXPECT_TRUE(sees("0.00%"));
    shot("werewolf-lost");
}

TEST_F(WerewolfFight, AngerChargesHisSkill) {
    // Forgets what was sent earlier, so the result is the number of requests from this one tap.
    auto use = [this] {
        forgetSent();
        tap(findNamed("identity skill"));
        return sent<CGTeamCopyUseSkillReq>();
    };
    auto select = [](const ObjId& id) { the<WorldManager>().selectObj(id); };
    push(GCObjEnterNotify{{}, {{.objId = "wolf", .objType = 0x70013101, .hp = 9, .maxHp = 9}}, {}});
    fight(6);
    push(GCGetTeamCopyScoreAndAngerNotify{0, 100, 1});
    wait(1.2);
    EXPECT_EQ(use(), 0) << "a hunter needs somebody to hunt";
    wait(.2);
    EXPECT_TRUE(sees("请先选择目标"));
    select("wolf");
    EXPECT_EQ(use(), 1);
    EXPECT_EQ(last<CGTeamCopyUseSkillReq>().objId, "wolf");
    push(GCTeamCopyUseSkillRsp{});
    // One short of the 100 that were enough before, so the tap sends nothing although the wolf is
    // still selected.
    push(GCGetTeamCopyScoreAndAngerNotify{0, 99, 1});
    EXPECT_EQ(use(), 0);
    wait(1);
    EXPECT_TRUE(sees("怒气不足"));

    push(GCGetTeamCopyHeroInfoRsp{{{4, me}}, 0});
    push(GCGetTeamCopyScoreAndAngerNotify{0, 500, 1});
    select("");
    EXPECT_EQ(use(), 1) << "a guard protects the village";
    EXPECT_EQ(last<CGTeamCopyUseSkillReq>().objId, "");
}

} // namespace
} // namespace zk
