/*
 * Drives the announcement screen with pushed server messages and checks which texts it shows as
 * the days go by, where its links lead and what closes it. SetUp enters the game; each test then
 * opens the screen itself. After a change of days the screen is closed and opened again before its
 * texts are looked at.
 */
#include "device/GameLauncher.h"
#include "engine/RichText.h"
#include "protocol/Artifacts.h"
#include "protocol/Player.h"
#include "state/player/RoleManager.h"
#include "support/PlayerTest.h"

namespace zk {
namespace {

class Announce : public PlayerTest {
protected:
    void SetUp() override { enterGame(); }
    bool isOpen() { return the<ModuleManager>().isOpen("Announce"); }
    void daysSinceOpening(int days) {
        // The opening moves back by whole days of 86400 seconds, so 100 puts it 8640000 seconds
        // before the server's present time.
        push(GCPlayerDataUpdata{
            .baseAttrI64 = {{RoleProp::serverOpenTime, the<SchedulerCaller>().getServerTime() - days * 86400}}});
    }
    void openAgain() {
        close("Announce");
        open("Announce");
    }
    // Where a link ends its text, a tap reaches it.
    void tapLinkOf(std::string_view words) {
        Node* text = find(words);
        ASSERT_TRUE(text);
        // Points ten apart are tried column by column, and the first one that hits is tapped. A
        // link narrower than the grid could be missed.
        for (float x = 0; x < text->width(); x += 10)
            for (float y = 5; y < text->height(); y += 10)
                if (Point at = text->toScreen({x, y}); text->isHit(at)) return tapAt(at);
        FAIL() << "no link in " << words;
    }
};

TEST_F(Announce, TextsFollowTheDays) {
    open("Announce");
    EXPECT_TRUE(sees("等级冲榜"));
    EXPECT_TRUE(sees("投资计划"));
    EXPECT_TRUE(sees("首日登录"));
    shot("announce");
    daysSinceOpening(1);
    push(GCGetArtifactsDataRsp{.onlineDays = 2});
    openAgain();
    EXPECT_TRUE(sees("明日结算"));
    EXPECT_TRUE(sees("灵宠灵果"));
    daysSinceOpening(100);
    // The days online still stand at 2 from the push above, so the text for 3 shows only if the
    // larger count wins.
    push(GCPlayerDataUpdata{.baseAttr = {{RoleProp::dailyUpdateTimes, 3}}});
    openAgain();
    EXPECT_TRUE(sees("已经结束"));
    EXPECT_TRUE(sees("经验道具")) << "days of coming count more than those online";
}

TEST_F(Announce, LinksLeadAwayWhenTheirFunctionIsOpen) {
    open("Announce");
    push(GCUpdataFuncRsp{{{55, 0}}});
    tapLinkOf("等级冲榜");
    EXPECT_TRUE(isOpen());
    EXPECT_TRUE(sees("开服活动已结束"));
    push(GCUpdataFuncRsp{{{55, 1}}});
    tapLinkOf("等级冲榜");
    EXPECT_FALSE(isOpen());
}

TEST_F(Announce, ClosesBesideThePageAndWithItsButton) {
    for (Size size : {Size{1280, 960}, Size{1600, 720}}) {
        resize(size);
        open("Announce");
        wait(.5);
        shot("announce-" + std::to_string(int(size.width)) + "x" + std::to_string(int(size.height)));
        tapAt({size.width / 2, size.height / 2});
        EXPECT_TRUE(isOpen());
        tapAt({20, 20});
        EXPECT_FALSE(isOpen());
    }
    open("Announce");
    tap("我知道了");
    EXPECT_FALSE(isOpen());
    // The flag is static and outlives the test, so it must be put back below; EXPECT lets the test
    // go on to that line even when it fails.
    GameLauncher::IS_AUDIT_VERSION = true;
    EXPECT_FALSE(open("Announce"));
    GameLauncher::IS_AUDIT_VERSION = false;
}

} // namespace
} // namespace zk
