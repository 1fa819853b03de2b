/*
 * Breaks the connection right after a tap, before the answer has come, and checks that the screens
 * show the truth once the client is back. The delay or silence of the practice server holds the
 * answer back, cut() breaks the line, and the server is set to normal again before the client asks
 * anew. What was done must neither be lost nor offered a second time.
 */
#include "core/RedPointManager.h"
#include "loaddata/DailyActivity.h"
#include "loaddata/Friend.h"
#include "loaddata/Role.h"
#include "practice/PracticeServer.h"
#include "protocol/GameDef.h"
#include "protocol/Guild.h"
#include "state/activity/DailyActivityManager.h"
#include "state/people/FriendManager.h"
#include "support/PlayerTest.h"

namespace zk {
namespace {

// What he does just before his connection breaks is done, though no answer comes. Once he is back he sees so.
class LostAnswers : public PlayerTest {
protected:
    void begin(std::set<std::string> features) {
        // Opened before the game is entered, so that it is there when the line breaks.
        open("NetState");
        startsWith(std::move(features));
        enterGame();
    }
    void tapInVain(std::string_view text, int which = 1) {
        // A minute is far longer than the wait below: the server does what is asked, but its
        // answer can't arrive before the cut. The delay goes back to 0 afterwards, or the answers
        // after the return would be late, too.
        server().delay = 60;
        tap(text, which);
        wait(.3);
        cut();
        server().delay = 0;
        wait(.1);
    }
};

TEST_F(LostAnswers, AListComesWithTheConnection) {
    begin({});
    server().silent = true;
    open("GangMain");
    wait(.3);
    cut();
    server().silent = false;
    waitFor("天下第一");
}

TEST_F(LostAnswers, WhoHasFoundedAGuildIsInIt) {
    begin({});
    server().player()->addItem(0x20030101, 1);
    open("GangMain");
    wait(.3);
    tap("创建仙盟");
    wait(.1);
    type("青云");
    tapInVain("创建仙盟", 2);
    waitFor("仙盟仓库");
    EXPECT_FALSE(isOpen("GangCreate"));
    tap("仙盟技能");
    wait(.3);
    // Fresh news of the guild must not throw him back to its first page.
    the<MsgManager>().request(CGGangInfoReq{});
    wait(.3);
    EXPECT_TRUE(sees("升级技能")) << "he stays where he is now";
}

TEST_F(LostAnswers, WhatIsBoughtBackIsNotOfferedAgain) {
    begin({"DailyLife"});
    open(DailyActivityData{.openPage = DailyActivityManager::kFindRes});
    wait(.3);
    tap("找回", 4);
    wait(.3);
    ASSERT_TRUE(isOpen("FindResDialog"));
    tapInVain("确定");
    EXPECT_TRUE(comes([this] { return !isOpen("FindResDialog"); }, 10));
}

TEST_F(LostAnswers, AFriendIsAnsweredOnce) {
    begin({"Friend"});
    the<FriendManager>().openFriendModule();
    wait(.1);
    open(FriendApplyData{the<FriendManager>().getApplyFriendList()});
    tapInVain("全部拒绝");
    EXPECT_TRUE(comes([] { return the<FriendManager>().getApplyFriendList().empty(); }, 10));
}

TEST_F(LostAnswers, AThingThatIsLookedAtMeanwhileStaysInSight) {
    begin({"Bag"});
    open(RoleData{.openPage = GameDef::ROLE_PAGE_BAG});
    wait(.6);
    server().delay = 60;
    tap("整理");
    // Opens the tips of a thing while the sorted bag is still awaited. The new bag must not close
    // them.
    tap("320");
    ASSERT_TRUE(isOpen("PropTips"));
    cut();
    server().delay = 0;
    wait(10);
    EXPECT_TRUE(sees("强化石"));
}

// A page stays where he has found it.
TEST_F(LostAnswers, AGuildsSkillIsLearntOnce) {
    begin({"Guild"});
    open("GangMain");
    wait(.3);
    tap("仙盟技能");
    wait(.3);
    tapInVain("升级技能");
    // The level he paid for is shown after the return, and the page still has its button.
    waitFor("1级");
    EXPECT_TRUE(sees("升级技能"));
}

} // namespace
} // namespace zk
