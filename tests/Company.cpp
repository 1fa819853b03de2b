/*
 * Puts two players on one practice server: the hero, who plays through the client under test, and
 * the other, who has no client and acts by bare requests. ask speaks for the other, while the
 * managers and MsgManager speak for the hero. Results are read on both sides, from the client's
 * managers and from the server's own records. heard counts the messages that reached the other
 * since it was last called, so a call whose result is dropped clears the count before the step
 * that matters. The waits give the client time to receive what the server sent.
 */
#include "practice/Company.h"

#include "loaddata/Chat.h"
#include "practice/People.h"
#include "practice/World.h"
#include "protocol/Bag.h"
#include "protocol/Chat.h"
#include "protocol/Combat.h"
#include "protocol/CopyDef.h"
#include "protocol/Friend.h"
#include "protocol/GameEnum.h"
#include "protocol/Growth.h"
#include "protocol/Guild.h"
#include "protocol/Login.h"
#include "protocol/Move.h"
#include "protocol/ObjDef.h"
#include "protocol/Player.h"
#include "protocol/RoleProp.h"
#include "protocol/Team.h"
#include "state/people/ChatManager.h"
#include "state/people/FriendManager.h"
#include "state/people/GangManager.h"
#include "state/people/LuckyMoneyManager.h"
#include "state/people/TeamsManager.h"
#include "state/player/RoleManager.h"
#include "state/world/CompanyManager.h"
#include "state/world/WorldManager.h"
#include "support/TwoPlayersTest.h"

namespace zk {
namespace {

class Company : public TwoPlayersTest {
protected:
    void SetUp() override {
        // The hero's world is open before the other joins and enters the same map, so his coming
        // has to reach a client that is already there.
        TwoPlayersTest::SetUp();
        open("World");
        wait(.2);
        join();
        ask(CGEnterSceneReq{.worldId = 1001});
        wait(.1);
    }
    // Null when the client doesn't have him in its world. He is looked up anew each time, because
    // changing the map or leaving takes the object away.
    WorldObj* seen() { return the<WorldManager>().getObj(other->role.playerId); }
};

TEST_F(Company, SeesTheOtherComeWalkAndLeave) {
    ASSERT_TRUE(seen());
    EXPECT_TRUE(sees("青衫客"));
    EXPECT_GT(distance(seen()->getPosition(), the<WorldManager>().getHero()->getPosition()), 90)
        << "nobody arrives where another one stands";
    // A copy, since the object moves on. He makes 300 in a second: after half of one he is near
    // 150, and after one and a half he has arrived.
    Point start = seen()->getPosition();
    ask(CGMoveReq{{start.x, start.y}, {start.x + 300, start.y}});
    wait(.5);
    EXPECT_NEAR(seen()->getPosition().x, start.x + 150, 25);
    wait(1);
    EXPECT_NEAR(seen()->getPosition().x, start.x + 300, 5);
    heard<GCObjMoveNotify>();
    the<WorldManager>().walkHero(start);
    wait(.1);
    EXPECT_EQ(heard<GCObjMoveNotify>(), 1);
    shot("company");
    Point scholar = start + Point{900, 0};
    the<WorldManager>().walkHero(scholar);
    wait(.5);
    // Clears what the walk itself has sent. The way of 900 is not finished yet, so the one message
    // counted next is that of the stop.
    heard<GCObjMoveNotify>();
    the<CompanyManager>().stopHero();
    wait(.1);
    EXPECT_EQ(heard<GCObjMoveNotify>(), 1) << "the other doesn't see him walk on";
    ask(CGEnterSceneReq{.worldId = 1002});
    frame();
    EXPECT_FALSE(seen());
}

TEST_F(Company, FightsTheSameMonsters) {
    the<WorldManager>().enterWorld({.worldId = 1002});
    ask(CGEnterSceneReq{.worldId = 1002});
    wait(.2);
    WorldObj* fox = the<WorldManager>().getQuarnel().nearestMonster(the<WorldManager>().getHero()->getPosition());
    ASSERT_TRUE(fox && seen());
    // Number and health are kept from before the blow, and the monster is looked up again after
    // it, as the old pointer need not outlive the frame.
    ObjId id = fox->getObjId();
    std::int64_t before = fox->getHp();
    strike(id);
    frame();
    EXPECT_EQ(seen()->getAction(), ObjAction::ATTACK);
    ASSERT_TRUE(the<WorldManager>().getObj(id));
    EXPECT_LT(the<WorldManager>().getObj(id)->getHp(), before);
}

TEST_F(Company, NobodyStrikesFromAfarTooSoonOrLeapsAcrossTheMap) {
    ask(CGEnterSceneReq{.worldId = 1002});
    auto& [id, fox] = *other->data<PracticeScene>().monsters.begin();
    // With this much health no blow kills it, so the reference into the server's map stays good
    // through the whole test.
    fox.hp = fox.maxHp = 1000000000;
    // Compares the server's own record right after the act, with no frame between: the server
    // deals with a request of the other at once.
    auto hurts = [&fox](auto act) {
        std::int64_t before = fox.hp;
        act();
        return fox.hp < before;
    };
    constexpr int FlameCharm = 2002; // cools down for 6 seconds
    EXPECT_TRUE(hurts([&] { strike(id, FlameCharm); }));
    EXPECT_FALSE(hurts([&] { strike(id, FlameCharm); }));
    EXPECT_TRUE(hurts([&] { strike(id); })) << "his other skills are ready";
    wait(6);
    EXPECT_TRUE(hurts([&] { strike(id, FlameCharm); }));

    MapPos at = practicePosition(*other), far{at.x + 1500, at.y};
    fox.pos = far;
    // Whether he aims at his own feet or at the monster's place, the distance is taken from where
    // the server has him.
    for (MapPos told : {at, far})
        EXPECT_FALSE(hurts([&] { ask(CGUseSkillReq{.skillType = 2001, .destPos = told, .targetId = id}); }));
    heard<GCSetPosNotify>();
    // The move claims to begin where he isn't. The server keeps its own position and sends him
    // that one.
    ask(CGMoveReq{far, far});
    EXPECT_EQ(practicePosition(*other), at);
    EXPECT_EQ(heard<GCSetPosNotify>(), 1) << "he is put back";
}

TEST_F(Company, RevivalTakesBothKindsOfGold) {
    hero().setProp(RoleProp::bindGold, 15);
    hero().setProp(RoleProp::gold, 15);
    hero().setProp(RoleProp::hp, 0);
    frame();
    the<MsgManager>().request(CGPlayerReliveReq{ReliveWay::Here});
    wait(.1);
    EXPECT_GT(hero().prop(RoleProp::hp), 0);
    // Revival costs 20 here: the 15 bound ones go first, and the other 5 are taken from the 15 of
    // plain gold.
    EXPECT_EQ(hero().prop(RoleProp::bindGold), 0);
    EXPECT_EQ(hero().prop(RoleProp::gold), 10);
}

TEST_F(Company, MeetsHimWhereManyGo) {
    constexpr int Mountain = 105053, WorldBoss = 105133, HotSpring = 5012;
    // Sends both in anew each time, so a change of guild counts from the next call on.
    auto meets = [this](int copyId) {
        for (PracticePlayer* one : {&hero(), other}) practiceEnterScene(*one, copyId, copyId);
        wait(1.2);
        return seen() != nullptr;
    };
    for (int copyId : {Mountain, WorldBoss, HotSpring}) EXPECT_TRUE(meets(copyId)) << copyId;
    for (int copyId : {int(CopyDef::COPY_ID_GRAB_BOSS), int(CopyDef::COPY_ID_SIEGE)}) { // guilds fight there
        for (PracticePlayer* one : {&hero(), other}) one->setProp(RoleProp::gangId, 5);
        EXPECT_TRUE(meets(copyId)) << copyId;
        // The same scene is kept apart by guild: 5 and 5 meet, 5 and 6 don't.
        other->setProp(RoleProp::gangId, 6);
        EXPECT_FALSE(meets(copyId)) << copyId;
    }
}

TEST_F(Company, KnowsTheOtherByHisNewName) {
    const PlayerId &own = hero().role.playerId, &his = other->role.playerId;
    ask(CGAddFriendReq{own});
    the<MsgManager>().request(CGAnswerFriendApplyReq{.answer = FriendAnswer::Accept, .playerId = his});
    wait(.2);
    ASSERT_TRUE(the<FriendManager>().isFriendList(his));
    // The client holds the name in two places, on the object in the world and in the list of
    // friends, and both have to follow.
    ask(CGChangeNameReq{.newName = "凌波客"});
    wait(.2);
    EXPECT_EQ(seen()->getObjName(), "凌波客") << "above his head";
    EXPECT_EQ(FriendManager::find(the<FriendManager>().getFriendList(), his)->playerName, "凌波客");
}

TEST_F(Company, SeesTheOtherOnHisMountAgainOnceHeIsRevived) {
    other->data<GCGrowthSystemRsp>().growthDataList = {{.type = 1, .level = 12, .wearLevel = 12}};
    // He enters once more so that the client gets him with the mount that was just put into his
    // data.
    ask(CGEnterSceneReq{.worldId = 1001});
    wait(.1);
    std::int64_t mount = seen()->getFiled("mountId");
    // Without a mount at first, the comparison at the end would hold for 0 and 0.
    ASSERT_NE(mount, 0);
    other->setProp(RoleProp::hp, 0);
    ask(CGPlayerReliveReq{.flag = ReliveWay::Here});
    wait(.1);
    EXPECT_EQ(seen()->getFiled("mountId"), mount);
}

TEST_F(Company, LeavesWhoHasBlacklistedHimAlone) {
    the<FriendManager>().onAddBlacklistReq(other->role.playerId);
    wait(.1);
    const PlayerId& own = hero().role.playerId;
    heard<GCError>();
    ask(CGChatWordReq{.channel = ENUM::CHAT_CHANNEL::PM, .toPlayerId = own, .message = "在吗"});
    ask(CGCreateTeamReq{});
    ask(CGInviteTeamReq{own});
    // Three requests, two refusals: founding his own team concerns nobody else and is only there
    // to make the invitation possible.
    EXPECT_EQ(heard<GCError>(), 2) << "he is told so";
    wait(.2);
    EXPECT_TRUE(the<FriendManager>().getPmList().empty());
}

TEST_F(Company, LeadsTheTeamThatTheOtherLeaves) {
    PlayerId own = the<RoleManager>().getPlayerId();
    server().player(own)->data<TeamData>() = {};
    ask(CGCreateTeamReq{});
    // One of the server's people joins before the hero does, so the lead could go to the wrong one
    // when the other quits.
    ask(CGInviteTeamReq{practicePerson(1).playerId});
    wait(1.5);
    ASSERT_EQ(other->data<TeamData>().memberList.size(), 2u);
    ask(CGInviteTeamReq{own});
    the<MsgManager>().request(CGApplyJoinReq{});
    wait(.1);
    ASSERT_EQ(the<TeamsManager>().getLeaderId(), other->role.playerId);
    ask(CGQuitTeamReq{});
    wait(.1);
    EXPECT_EQ(the<TeamsManager>().getLeaderId(), own) << "not one of the people";
}

TEST_F(Company, HearsWhatTheOtherSays) {
    open("Main");
    wait(.3);
    ask(CGChatWordReq{.channel = ENUM::CHAT_CHANNEL::WORLD, .message = "一起去打狐狸吗"});
    wait(.3);
    // The chat is opened after the message has come, so it has to show what was kept and not only
    // what arrives while it is open.
    open(ChatLoadData{});
    wait(.4);
    EXPECT_TRUE(sees("一起去打狐狸吗"));
}

TEST_F(Company, HearsOnlyWhatIsForHim) {
    // Sends as the hero and returns how many chat messages the other got from it: 1 when it was
    // for him, 0 when it wasn't or was refused.
    auto say = [&](int channel, const PlayerId& to = {}) {
        heard<GCChatWordNotify>();
        the<ChatManager>().sendWordMsg({.channel = channel, .toPlayerId = to, .message = "在吗"});
        wait(.1);
        return heard<GCChatWordNotify>();
    };
    using namespace ENUM::CHAT_CHANNEL;
    EXPECT_EQ(say(WORLD), 1);
    EXPECT_EQ(say(PM, other->role.playerId), 1);
    EXPECT_EQ(say(PM, "practice-1"), 0);
    ask(CGSystemSettingsReq{{1}});
    EXPECT_EQ(say(PM, other->role.playerId), 0);
    EXPECT_TRUE(sees("对方拒绝私聊"));
    ask(CGSystemSettingsReq{{0}});
    EXPECT_EQ(say(GUILD), 0);
    hero().setProp(RoleProp::gangId, 5);
    other->setProp(RoleProp::gangId, 6);
    EXPECT_EQ(say(GUILD), 0);
    other->setProp(RoleProp::gangId, 5);
    EXPECT_EQ(say(GUILD), 1);
    ask(CGChatVoiceReq{.channel = PM, .toPlayerId = hero().role.playerId, .voiceMessage = {3, "voice"}});
    wait(.1);
    // He wrote to him twice, but the refused message is not kept. With the voice message that
    // makes two.
    EXPECT_EQ(the<ChatManager>().getPmList(other->role.playerId).size(), 2u) << "what he wrote and what he heard";
}

TEST_F(Company, OpensTheOthersRedPackets) {
    constexpr ItemId packet = 0x20E0F011;
    auto& service = the<LuckyMoneyManager>();
    open(ChatLoadData{});
    wait(.4);
    other->addItem(packet, 1);
    ask(CGSendRedGiftReq{.itemId = packet, .count = 5, .message = "大家发财"});
    // The one item went into the first packet, so this request must not make a second.
    ask(CGSendRedGiftReq{.itemId = packet, .count = 5, .message = "没有了"});
    wait(.2);
    ASSERT_EQ(service.getRedPacketList().size(), 1u) << "each takes an item";
    EXPECT_TRUE(sees("大家发财"));
    std::int64_t id = service.getRedPacketList().front().redBagId;
    EXPECT_TRUE(service.isCanOpen(id));
    the<ChatManager>().chatInfoLinkto("<r>" + std::to_string(id)); // what a tap on it does
    wait(2);
    EXPECT_TRUE(sees("青衫客的红包"));
    EXPECT_GT(service.getMoneyFromPacket(id), 0);
    shot("company-packet");
    std::int64_t before = other->prop(RoleProp::bindGold);
    ask(CGOpenRedGiftReq{id});
    ask(CGOpenRedGiftReq{id});
    service.RedGiftDataReq();
    wait(.1);
    // Taken only after the list was asked for again, so that it shows the latest openings.
    const RedGiftRecord& record = service.getRedPacketList().front();
    EXPECT_GT(other->prop(RoleProp::bindGold), before) << "he opens his own, too";
    // However often somebody tries, the shares taken and the rest must add up to the whole.
    std::int64_t taken = 0;
    for (const RedGiftTaker& taker : record.openPlayerList) taken += taker.number;
    EXPECT_EQ(taken + record.lastMoney, record.realMoney);
}

// One founds a guild, the other joins it.
TEST_F(Company, MeetsInAGuild) {
    constexpr ItemId Token = 0x20030101, GuildPacket = 0x20E0F021;
    hero().addItem(Token, 1);
    wait(.1);
    open("GangMain");
    wait(.3);
    tap("创建仙盟");
    wait(.1);
    type("云外青山");
    tap("创建仙盟", 2);
    wait(.3);
    ASSERT_TRUE(the<GangManager>().isGangBangZhu());
    ask(CGApplyJoinGangReq{the<RoleManager>().getHumanData()->getGangId()});
    wait(.1);
    EXPECT_FALSE(isSameGuild(hero(), *other)) << "somebody has to let him in";
    open("GangApply");
    wait(.1);
    EXPECT_TRUE(sees("青衫客"));
    shot("company-guild-applies");
    tap("全部同意");
    wait(.2);
    ASSERT_TRUE(isSameGuild(hero(), *other));
    close("GangApply");
    tap("仙盟成员");
    wait(.2);
    EXPECT_TRUE(sees("青衫客"));
    shot("company-guild-members");
    close("GangMain");
    other->addProp(RoleProp::gold, 5);
    ask(CGGangDonateReq{GangDonation::Gold, 5});
    wait(.1);
    // The hero's client shows what the other gave: ten for each gold, so 5 make 50.
    EXPECT_EQ(the<GangManager>().getDayDonateList().front()->dayGangContribute, 50) << "all see who gives";

    heard<GCChatWordNotify>();
    the<ChatManager>().sendWordMsg({.channel = ENUM::CHAT_CHANNEL::GUILD, .message = "欢迎"});
    wait(.1);
    EXPECT_EQ(heard<GCChatWordNotify>(), 1);
    other->addItem(GuildPacket, 1);
    ask(CGChatWordReq{.channel = ENUM::CHAT_CHANNEL::GUILD, .message = "多谢盟主"});
    ask(CGSendRedGiftReq{.itemId = GuildPacket, .count = 5, .message = "见面礼"});
    open(ChatLoadData{.channel = ENUM::CHAT_CHANNEL::GUILD});
    wait(.5);
    EXPECT_TRUE(sees("欢迎") && sees("多谢盟主") && sees("见面礼"));
    shot("company-guild-talks");
    auto& packets = the<LuckyMoneyManager>();
    ASSERT_FALSE(packets.getRedPacketList().empty());
    std::int64_t id = packets.getRedPacketList().front().redBagId;
    the<ChatManager>().chatInfoLinkto("<r>" + std::to_string(id));
    wait(2);
    EXPECT_GT(packets.getMoneyFromPacket(id), 0);

    close("Chat");
    the<GangManager>().enterGangCity();
    wait(.2);
    // The scene's number is read from the server's record of the hero, for the other has to enter
    // that very scene.
    ask(CGEnterSceneReq{.worldId = hero().data<PracticeScene>().sceneId});
    the<MsgManager>().request(CGCallBossReq{});
    wait(1.5);
    ASSERT_TRUE(seen()) << "they share the guild's city";
    ASSERT_EQ(hero().data<PracticeScene>().monsters.size(), 1u);
    auto& [boss, record] = *hero().data<PracticeScene>().monsters.begin();
    // One blow is now enough, and the other deals it, so what the hero earns comes from sharing
    // the city. The boss is the only monster there, as checked above, so the first record is his.
    record.hp = 1;
    heard<GCGangActResultNotify>();
    std::int64_t merit = hero().prop(RoleProp::gangMoney);
    strike(boss);
    wait(1.2);
    EXPECT_EQ(heard<GCGangActResultNotify>(), 1);
    EXPECT_GT(hero().prop(RoleProp::gangMoney), merit) << "it pays for both";
    close("LuckyMoneyGain");
    wait(.1);
    shot("company-guild-city");

    ask(CGExitGangReq{});
    wait(1.2);
    EXPECT_FALSE(isSameGuild(hero(), *other));
    EXPECT_FALSE(seen()) << "the city is the guild's";
    // Sent when he is no longer a member: it must not reach the guild's talk, while what was said
    // before stays in it.
    ask(CGChatWordReq{.channel = ENUM::CHAT_CHANNEL::GUILD, .message = "还在吗"});
    open(ChatLoadData{.channel = ENUM::CHAT_CHANNEL::GUILD});
    wait(.5);
    EXPECT_TRUE(sees("欢迎"));
    EXPECT_FALSE(sees("还在吗"));

    the<MsgManager>().request(CGSetVipAutoAddReq{1});
    wait(.1);
    other->setProp(RoleProp::vipLevel, 3);
    heard<GCApplyJoinGangEchoRsp>();
    // With the setting on and a VIP level of 3 he is let in without being asked about, and still
    // gets the answer that an accepted player gets.
    ask(CGApplyJoinGangReq{the<RoleManager>().getHumanData()->getGangId()});
    EXPECT_TRUE(isSameGuild(hero(), *other));
    EXPECT_EQ(heard<GCApplyJoinGangEchoRsp>(), 1) << "or he goes on looking for one";

    ask(CGExitGangReq{});
    the<MsgManager>().request(CGSetVipAutoAddReq{0});
    wait(.1);
    ask(CGApplyJoinGangReq{the<RoleManager>().getHumanData()->getGangId()});
    // A copy, because it is needed after he has left the game. His application outlives his
    // leaving and is accepted while he is away.
    PlayerId his = other->role.playerId;
    other->leave();
    the<MsgManager>().request(CGApplyJoinGangEchoReq{his, 1});
    wait(.1);
    ASSERT_TRUE(the<GangManager>().getMember(his));
    EXPECT_NE(the<GangManager>().getMember(his)->lastTime, 0) << "he is away";
}

// He comes back by himself.
class LostConnection : public TwoPlayersTest {
protected:
    void SetUp() override {
        open("NetState");
        TwoPlayersTest::SetUp();
        join();
    }
};

TEST_F(LostConnection, ComesBackIntoHisTeamWhileItLasts) {
    const auto& teams = the<TeamsManager>();
    PlayerId host = other->role.playerId, own = the<RoleManager>().getPlayerId();
    // Looks at the team as the server has it for the other, so it doesn't depend on what the
    // cut-off client still believes.
    auto isWithHim = [&] {
        return std::ranges::count(other->data<TeamData>().memberList, own, &TeamMember::playerId) > 0;
    };
    ask(CGCreateTeamReq{});
    ask(CGInviteTeamReq{own});
    the<MsgManager>().request(CGApplyJoinReq{});
    wait(.1);
    ASSERT_EQ(teams.getLeaderId(), host);
    cut();
    // Long enough for the server to drop him, too short for him to be back.
    wait(.05);
    EXPECT_FALSE(isWithHim());
    EXPECT_TRUE(comes(isWithHim, 20));
    wait(.1);
    EXPECT_TRUE(teams.getMemberInfo(own));
    EXPECT_EQ(teams.getLeaderId(), host);

    cut();
    wait(.05);
    // The team ends while he is cut off, so no message about it can reach him. He has to learn it
    // on coming back.
    ask(CGQuitTeamReq{});
    EXPECT_TRUE(comes([&] { return !teams.hasTeam(); }, 20)) << "it has ended meanwhile";
}

} // namespace
} // namespace zk
