/*
 * Follows a party from the list of rooms through joining, getting ready and starting to the fight,
 * its result and the way home. The hero acts through windows or through requests to MsgManager;
 * what comes of it is read from the client's managers and from the practice server's own records.
 * An OtherPlayer asks the same server without any windows and counts the messages he hears, which
 * makes tests with two players possible. The room page joins, gets ready and starts by itself
 * after some seconds, so many waits are a part of what is tested and can't be shortened freely.
 */
#include "events/Main.h"
#include "loaddata/Chat.h"
#include "loaddata/CopyHall.h"
#include "loaddata/TeamCopy.h"
#include "practice/Copies.h"
#include "practice/Fight.h"
#include "practice/People.h"
#include "practice/World.h"
#include "protocol/Combat.h"
#include "protocol/Copy.h"
#include "protocol/CopyDef.h"
#include "protocol/CopyRoom.h"
#include "protocol/Login.h"
#include "protocol/RoleProp.h"
#include "protocol/Team.h"
#include "state/copy/CopyManager.h"
#include "state/copy/CopyTeamManager.h"
#include "state/player/RoleManager.h"
#include "state/world/WorldManager.h"
#include "support/OtherPlayer.h"
#include "support/PlayerTest.h"

namespace zk {
namespace {

// HighestOpen is the copy that the page picks when none is named; the one above it is refused for
// the hero's level.
constexpr int Exp = 2701, Shrine = 2711, HighestOpen = 117103;

class TeamCopies : public PlayerTest {
protected:
    void SetUp() override { startsWith({"TeamCopies"}); }
    // Null while the hero is in no room, which many tests use as the sign that he has left or was
    // refused.
    CopyRoomData* room() { return the<CopyTeamManager>().getRoomData(); }
    // The server's record of the hero, not the client's. It is found by his id because other
    // players may be on the same server, and so it can be asked for only after he has entered.
    PracticePlayer& hero() { return *server().player(the<RoleManager>().getPlayerId()); }
    // What the client believes; 0 outside of copies.
    int copyId() { return the<RoleManager>().getCopyId(); }
};

TEST_F(TeamCopies, RoomsOfTheHighestOpenCopy) {
    enterGame();
    open(CopyData{.openPage = 8});
    wait(1);
    shot("rooms-equip");
    EXPECT_EQ(last<CGCopyRoomListReq>().copyId, HighestOpen);
    EXPECT_TRUE(sees("乾坤神殿·四重(Lv.80)"));
    EXPECT_TRUE(sees("刷本次数：3 (掉装备)"));
    EXPECT_TRUE(sees("(3/3)"));
    int shown = 0;
    // Compares whole texts, so 快速加入 and 自动加入队伍 are not counted.
    for (const std::string& text : texts()) shown += text == "加入";
    EXPECT_EQ(shown, 2) << "the third room is full";
    // A copy above his level must leave the choice as it was and join nothing.
    tap("乾坤神殿·五重");
    EXPECT_TRUE(sees("等级不足"));
    EXPECT_TRUE(sees("乾坤神殿·四重(Lv.80)"));
    EXPECT_EQ(sent<CGCopyRoomQuickJoinReq>(), 0);
    // Nothing had been sent up to the line above, so a join after this wait is the page's own
    // doing.
    wait(10);
    EXPECT_EQ(last<CGCopyRoomQuickJoinReq>().copyId, HighestOpen) << "joins by itself";
    ASSERT_TRUE(room());
    EXPECT_TRUE(the<CopyTeamManager>().getReadyState()) << "and is ready";
    shot("rooms-member");
}

TEST_F(TeamCopies, TheIconTellsThatHeWaitsInARoom) {
    enterMainScreen();
    the<MsgManager>().request(CGCopyRoomCreateReq{Shrine, 0});
    wait(.3);
    the<EventManager>().dispatchEvent(EventName::MAIN_ICON_TOP_ICON_EVENT, TopIconEvent{true});
    wait(.6);
    EXPECT_TRUE(sees("准备中"));
    shot("rooms-icon");
    // Leaving the room has to take the mark off the icon again.
    the<MsgManager>().request(CGCopyRoomExitReq{});
    wait(.3);
    EXPECT_FALSE(sees("准备中"));
}

TEST_F(TeamCopies, ByItselfOnlyWhileTheBoxIsTicked) {
    enterGame();
    open(CopyData{.openPage = 8, .copyId = Shrine});
    wait(1);
    // Both boxes are ticked at first, so these taps turn them off.
    tap("自动加入队伍");
    tap("自动准备");
    // A second more than the ten after which the page joins by itself in the test of the highest
    // open copy.
    wait(11);
    EXPECT_EQ(sent<CGCopyRoomQuickJoinReq>(), 0);
    tap("快速加入");
    wait(.3);
    ASSERT_TRUE(room());
    EXPECT_EQ(room()->copyId, Shrine);
    // He has to do this by hand now, and the button then offers to take it back.
    tap("准 备");
    wait(.3);
    EXPECT_TRUE(sees("取消准备"));
    // The request counted below is then the one that leaving the room causes.
    forgetSent();
    tap("退出队伍");
    wait(.3);
    EXPECT_FALSE(room());
    EXPECT_EQ(sent<CGCopyRoomListReq>(), 1);
    EXPECT_TRUE(sees("创建队伍"));
}

// One player walks from the room to its reward, with people of the practice game at his side.
TEST_F(TeamCopies, FromTheRoomToTheReward) {
    enterMainScreen();
    // Strong enough to win within the time allowed for the fight.
    hero().battle[RoleProp::attack] = 400000;
    open(CopyData{.openPage = 8, .copyId = Shrine});
    wait(1);
    tap("创建队伍");
    wait(.5);
    ASSERT_TRUE(room());
    tap("邀请队友");
    wait(.2);
    ASSERT_TRUE(isOpen(CopyTeamInviteData::key));
    // Holds the answer back for .2 seconds while the window is closed at once. The wait of .4 lets
    // the answer arrive, and it must not open the window again.
    server().delay = .2;
    tap("刷新列表");
    close(CopyTeamInviteData::key);
    wait(.4);
    server().delay = 0;
    EXPECT_FALSE(isOpen(CopyTeamInviteData::key)) << "the newer list comes too late";
    // Unticks the box, so the full room has to stay where it is for the 3 + 4 seconds that follow.
    tap("自动开始");
    // The hero and two people of the practice game make three; they come in one after another.
    EXPECT_TRUE(comes([&] { return room()->memberList.size() == 3; }, 20));
    wait(3);
    shot("rooms-captain");
    wait(4);
    EXPECT_EQ(copyId(), 0) << "he has unticked that it starts by itself";
    // Starting by hand asks once more, hence the second tap.
    tap("开始战斗");
    wait(.3);
    tap("确定");
    wait(2);
    ASSERT_EQ(copyId(), Shrine);
    EXPECT_FALSE(isOpen("Copy"));
    // The run was made in Shrine and is looked up under another copy of the same kind, as both
    // draw on one count.
    EXPECT_EQ(practiceCopy(hero(), HighestOpen).times, 1) << "they share the runs of a day";
    shot("team-equip-panel");
    EXPECT_TRUE(comes([&] { return isOpen("CopyOver"); }, 120));
    shot("team-equip-result");
    // Nothing is tapped: the result leads him home by itself, and the room is gone with the fight.
    EXPECT_TRUE(comes([&] { return copyId() == 0; }, 20));
    EXPECT_FALSE(room());
}

// ---- two players

TEST_F(TeamCopies, TwoPlayersMeetStartAndFight) {
    enterMainScreen();
    OtherPlayer friendly(server());
    // He needs a place in the world before he can open a room and be met there.
    friendly.ask(CGEnterSceneReq{.worldId = 1001});
    friendly.ask(CGCopyRoomCreateReq{Shrine, 0});
    open(CopyData{.openPage = 8, .copyId = Shrine});
    wait(1);
    EXPECT_TRUE(sees("青衫客"));
    tap("快速加入");
    wait(.3);
    ASSERT_TRUE(room());
    // Other rooms are on the list as well, but quick joining has to prefer the one that a player
    // leads.
    EXPECT_EQ(room()->captainId, friendly.id()) << "players come before others";
    EXPECT_EQ(friendly.heard<GCCopyRoomJoinNotify>(), 1);
    EXPECT_EQ(friendly.heard<GCCopyRoomReadyNotify>(), 1) << "he is ready by himself";
    shot("rooms-two-players");
    // The captain's start takes the hero along without a question to him.
    friendly.ask(CGCopyRoomStartReq{});
    wait(2);
    ASSERT_EQ(copyId(), Shrine);
    EXPECT_TRUE(the<WorldManager>().getObj(friendly.id())) << "side by side";

    friendly->battle[RoleProp::attack] = 1000000;
    // Called by comes again and again until the result is open. The hero doesn't strike, so the
    // win has to reach him through his friend's blows.
    auto strikeAll = [&] {
        // Loops over a copy of the map, since a strike may take the monster out of the original.
        for (const auto& [id, monster] : std::map(hero().data<PracticeScene>().monsters)) friendly.strike(id);
        return isOpen("CopyOver");
    };
    EXPECT_TRUE(comes(strikeAll, 30)) << "what one does counts for both";
    EXPECT_EQ(friendly.heard<GCCopyResultNotify>(), 1);
    EXPECT_TRUE(comes([&] { return copyId() == 0; }, 20));
}

TEST_F(TeamCopies, WhoLooksForCompanionsIsHeard) {
    enterMainScreen();
    OtherPlayer friendly(server());
    friendly.ask(CGCopyRoomCreateReq{Shrine, 0});
    friendly.ask(CGCopyRoomBroadcastReq{});
    friendly->data<TeamData>() = {.memberList = {{.playerId = friendly.id()}}}; // led by somebody else
    friendly.ask(CGTeamBroadcastReq{CopyDef::COPY_ID_WEREWOLF_FIRST});
    wait(.1);
    // Chat is opened only after both calls were made, so they have to be kept for whoever looks
    // later.
    open(ChatLoadData{});
    wait(.4);
    EXPECT_TRUE(sees("等你，快来加入队伍"));
    EXPECT_TRUE(sees("缺人，快来加入我的队伍"));
    shot("rooms-calls");
    // Time for somebody to answer the call to the team, which brings it from one member to two.
    wait(5);
    EXPECT_EQ(friendly->data<TeamData>().memberList.size(), 2u);
}

TEST_F(TeamCopies, WhosePartnerLeavesGoesOn) {
    enterMainScreen();
    hero().battle[RoleProp::attack] = 400000;
    OtherPlayer friendly(server());
    friendly.ask(CGEnterSceneReq{.worldId = 1001});
    friendly.ask(CGCopyRoomCreateReq{Shrine, 0});
    // From here on server is the client's MsgManager and hides the fixture's function of that
    // name.
    auto& server = the<MsgManager>();
    server.request(CGCopyRoomQuickJoinReq{0, Shrine});
    wait(.3);
    ASSERT_TRUE(room()) << "players come before others";
    // The captain leaves, and the room must pass to who is left instead of closing.
    friendly.ask(CGCopyRoomExitReq{});
    wait(.3);
    EXPECT_TRUE(the<CopyTeamManager>().isCaptain()) << "the room is his now";
    // Names the room he wants; the 0 in the hero's request above leaves the choice to the server.
    friendly.ask(CGCopyRoomQuickJoinReq{room()->roomId, Shrine});
    friendly.ask(CGCopyRoomReadyReq{1});
    wait(.3);
    server.request(CGCopyRoomStartReq{});
    wait(2);
    ASSERT_EQ(copyId(), Shrine);
    // One leaves in the middle of the fight. The other must stay in the copy, no longer see him,
    // and still reach the result alone.
    friendly.ask(CGExitCopyReq{});
    wait(.3);
    EXPECT_EQ(copyId(), Shrine);
    EXPECT_FALSE(the<WorldManager>().getObj(friendly.id()));
    EXPECT_TRUE(comes([&] { return isOpen("CopyOver"); }, 120));
    EXPECT_TRUE(comes([&] { return copyId() == 0; }, 20));
}

// His companions and what they have done so far are still there.
TEST_F(TeamCopies, ABrokenConnectionDoesNotEndTheFight) {
    // Opened at the start of each test that cuts the connection.
    open("NetState");
    enterMainScreen();
    the<MsgManager>().request(CGCopyRoomCreateReq{Exp, 0});
    EXPECT_TRUE(comes([&] { return room() && room()->memberList.size() == 3; }, 20));
    wait(3);
    the<CopyTeamManager>().startCopyTeamConfirm();
    wait(4);
    ASSERT_EQ(copyId(), Exp);
    EXPECT_TRUE(comes([&] { return hero().data<PracticeFight>().fallen > 2; }, 30));
    // Remembered from before the cut. The fight may go on meanwhile, so the later number may be
    // higher but not lower.
    int fallen = hero().data<PracticeFight>().fallen;
    cut();
    wait(5);
    ASSERT_EQ(copyId(), Exp);
    EXPECT_GE(hero().data<PracticeFight>().fallen, fallen);
    // Holds the two companions without the hero himself.
    const auto& people = hero().data<PracticeScene>().people;
    ASSERT_EQ(people.size(), 2u);
    EXPECT_TRUE(the<WorldManager>().getObj(people.begin()->first));
    EXPECT_TRUE(sees("30%")) << "what they add to his experience";
    shot("team-exp-again");
}

TEST_F(TeamCopies, WhoComesBackFindsHisFriendOrTheTown) {
    open("NetState");
    enterMainScreen();
    OtherPlayer friendly(server());
    friendly.ask(CGEnterSceneReq{.worldId = 1001});
    friendly.ask(CGCopyRoomCreateReq{Shrine, 0});
    the<MsgManager>().request(CGCopyRoomQuickJoinReq{0, Shrine});
    wait(.3);
    the<MsgManager>().request(CGCopyRoomReadyReq{1});
    wait(.3);
    friendly.ask(CGCopyRoomStartReq{});
    wait(2);
    ASSERT_EQ(copyId(), Shrine);
    cut();
    wait(5);
    ASSERT_EQ(copyId(), Shrine);
    EXPECT_TRUE(the<WorldManager>().getObj(friendly.id()));
    // Still two: coming back must not enter him as another fighter.
    EXPECT_EQ(friendly->data<PracticeFight>().fighters.size(), 2u);

    // Keeps him out while his friend ends the fight. Only then is he let in again, and the five
    // seconds give the client time to come back.
    server().refuses = true;
    cut();
    wait(1);
    practiceEndFight(*friendly, true);
    server().refuses = false;
    wait(5);
    EXPECT_EQ(copyId(), 0) << "they have finished without him";
    EXPECT_EQ(the<RoleManager>().getSceneId(), 1001);
}

TEST_F(TeamCopies, WhoComesBackHasLostHisSeat) {
    enterGame();
    OtherPlayer friendly(server());
    friendly.ask(CGCopyRoomQuickJoinReq{0, Shrine});
    ASSERT_EQ(friendly.heard<GCCopyRoomInfoNotify>(), 1);
    // Logging in anew gives up the seat. The request to be ready then finds no room, and so nobody
    // is told of it.
    friendly.ask(CGLoginReq{friendly.id()});
    friendly.ask(CGCopyRoomReadyReq{1});
    wait(2);
    EXPECT_EQ(friendly.heard<GCCopyRoomReadyNotify>(), 0);
}

// Nobody is left in a room that isn't there any more.
TEST_F(TeamCopies, ARoomThatCloses) {
    enterGame();
    open(CopyData{.openPage = 8, .copyId = Shrine});
    wait(1);
    tap("创建队伍");
    wait(.3);
    ASSERT_TRUE(room());
    // The hero himself is put out, though he is the captain and has done nothing.
    push(GCCopyRoomKickNotify{Shrine, the<RoleManager>().getPlayerId()});
    wait(.3);
    EXPECT_FALSE(room());
    EXPECT_TRUE(sees("快速加入")) << "the rooms of others are listed again";
}

TEST_F(TeamCopies, ExperienceTakesATicket) {
    enterMainScreen();
    open(CopyData{.openPage = 12});
    wait(1);
    shot("rooms-exp");
    // He has ten tickets and needs one for a run.
    EXPECT_TRUE(sees("10/1"));
    EXPECT_TRUE(sees("刷本次数：6")) << "two, and four as a VIP";
    // 2 runs a day, 4 as a VIP and 1 bought make 7; less the 2 already made, 5 are left.
    push(GCUpdateCopyDataNotify{{{Exp, {.times = 2, .buyTimes = 1}}}});
    EXPECT_TRUE(sees("刷本次数：5"));
    hero().takeItem(0x20E11001, 10);
    wait(.2);
    EXPECT_TRUE(sees("0/1"));
    tap("创建队伍");
    wait(.3);
    EXPECT_TRUE(comes([&] { return sees("入场券不足"); }, 8));
    // Goes past the page and its own check, so the server has to refuse as well.
    the<MsgManager>().request(CGCopyRoomQuickJoinReq{0, Exp}); // as the page does by itself
    wait(.3);
    EXPECT_FALSE(room());
}

TEST_F(TeamCopies, TheTeamsPanelForExperience) {
    enterMainScreen();
    the<MsgManager>().request(CGCopyRoomCreateReq{Exp, 0});
    EXPECT_TRUE(comes([&] { return room() && room()->memberList.size() == 3; }, 20));
    wait(3);
    the<CopyTeamManager>().startCopyTeamConfirm();
    wait(4);
    ASSERT_EQ(copyId(), Exp);
    shot("team-exp-panel");
    EXPECT_TRUE(sees("组队经验加成："));
    EXPECT_TRUE(sees("30%"));
    EXPECT_FALSE(sees("鼓舞成功")) << "nobody has been inspired yet";
    tap("鼓舞"); // the word below the picture
    wait(.3);
    // The answer takes .3 seconds, so the second tap falls before it and must not send another
    // request.
    server().delay = .3;
    tap("确定");
    tap("确定");
    wait(.6);
    server().delay = 0;
    EXPECT_EQ(sent<CGBuyCopyRoomInspireReq>(), 1) << "a second tap pays nothing";
    EXPECT_TRUE(comes([&] { return sees("当前伤害加成10%"); }, 8));
    tap("取消");
    tap(findNamed("xiaolv"));
    wait(.3);
    EXPECT_TRUE(sees("+100%"));
    EXPECT_FALSE(sees("+400%"));
    shot("team-exp-potions");
}

// The server had been closed meanwhile, and his companions with it.
TEST_F(TeamCopies, WhoComesBackAloneGetsTheBonusThatHeReads) {
    // Replaces the choice made in SetUp, which works because the game has not been entered yet.
    startsWith({"TeamCopies", "Teams"});
    enterMainScreen();
    // Goes straight in without a room, so there are no companions to take the bonus from.
    practiceEnterScene(hero(), Exp, Exp);
    wait(4);
    EXPECT_TRUE(sees("30%"));
    // What the panel shows must be what is paid: 100 and 30% of it make 130.
    EXPECT_EQ(practiceTeamExp(hero(), 100), 130);
}

TEST_F(TeamCopies, EntryOfAKind) {
    enterGame();
    open(TeamCopyEnterData{});
    wait(.5);
    shot("team-enter");
    EXPECT_TRUE(sees("乾坤神殿·四重"));
    // On the last page the button doesn't exist at all, so the name is not found.
    Node* next = findNamed("next");
    EXPECT_FALSE(next) << "it shows the last page";
    tap(findNamed("previous"));
    wait(1);
    EXPECT_TRUE(sees("乾坤神殿·三重"));
    EXPECT_TRUE(findNamed("next"));
    tap("立即挑战");
    wait(.5);
    // One below HighestOpen, as the page was turned back once.
    EXPECT_EQ(last<CGEnterSceneReq>().worldId, 117102);
    close(TeamCopyEnterData::key);

    // Without VIP only the two daily runs count, and both are used up on the next line; the window
    // then offers a trial.
    hero().setProp(RoleProp::vipLevel, 0);
    practiceCopy(hero(), Exp).times = 2;
    // Changing the record on the server is not enough; the client has to be told.
    practiceTellCopies(hero(), {Exp});
    wait(.2);
    open(TeamCopyEnterData{.secondType = CopyDef::sec_exp});
    wait(.5);
    shot("team-enter-vip");
    EXPECT_TRUE(sees("是否马上成为VIP体验"));
    tap("取消");
    EXPECT_TRUE(sees("10/1"));
    // The open window has to follow: 10 + 3 = 13.
    hero().addItem(0x20E11001, 3);
    wait(.1);
    EXPECT_TRUE(sees("13/1"));
}

TEST_F(TeamCopies, TheStartIsConfirmed) {
    enterGame();
    open("TeamCopyComfirm");
    wait(.5);
    shot("team-confirm");
    EXPECT_TRUE(sees("10秒"));
    // Agreeing doesn't close the window, which stays until its ten seconds are over.
    tap("进入");
    EXPECT_TRUE(isOpen("TeamCopyComfirm"));
    wait(10);
    EXPECT_FALSE(isOpen("TeamCopyComfirm"));
}

TEST_F(TeamCopies, AllOfThemInOneWindow) {
    enterGame();
    open("CopyMulti");
    wait(1);
    shot("rooms-multi");
    EXPECT_EQ(last<CGCopyRoomListReq>().copyId, Exp);
    // This window counts the runs made against those allowed, while the room page shows those
    // left.
    EXPECT_TRUE(sees("刷本次数：0/6")) << "two, and four as a VIP";
    // Counted on the server while the window is open, and it has to reach the page of Shrine as 1
    // of 3.
    practiceCountEntry(hero(), *the<CopyManager>().getCopyCfg(Shrine));
    wait(.2);
    tap("乾坤神殿");
    wait(.3);
    EXPECT_TRUE(sees("刷本次数：1/3"));
}

} // namespace
} // namespace zk
