/*
 * Tests the way into the fairyland: gathering a team on the entry screen, what its leader and a
 * mere member can do there, when the door opens, and whether the tables pay enough keys. Most
 * steps tap a button or push a server message, and then read the screen's texts.
 */
#include "core/Tables.h"
#include "practice/PracticeServer.h"
#include "protocol/Copy.h"
#include "protocol/CopyDef.h"
#include "protocol/Team.h"
#include "state/people/TeamsManager.h"
#include "state/player/RoleManager.h"
#include "support/PlayerTest.h"
#include "tables/Boss.h"

#include <map>

namespace zk {
namespace {

constexpr std::string_view Screen = "FairylandEnter";

class FairylandEntry : public PlayerTest {
protected:
    void SetUp() override { enterGame(); }
    // Counts texts that are equal as a whole, so that each button of a place in the team counts
    // once.
    int places(std::string_view text) const {
        int count = 0;
        for (const std::string& seen : texts()) count += seen == text;
        return count;
    }
};

TEST_F(FairylandEntry, ATeamComesTogetherAndGoesIn) {
    open(Screen);
    wait(.3);
    EXPECT_EQ(places("邀请队友"), 0);
    EXPECT_TRUE(sees("快速加入"));
    tap("创建队伍");
    wait(.5);
    EXPECT_EQ(places("邀请队友"), 2);
    EXPECT_EQ(places("踢出"), 0);
    wait(9);
    EXPECT_EQ(places("踢出"), 2) << "others have joined";
    shot("fairyland-enter");
    server().player()->role.power += 123;
    wait(1.1);
    EXPECT_TRUE(sees("战力：" + std::to_string(server().player()->role.power))) << "he has grown meanwhile";
    tap("踢出");
    wait(.5);
    EXPECT_EQ(places("踢出"), 1);
    EXPECT_EQ(places("邀请队友"), 1);

    // Without any state, and with -600, the tap leaves him on the screen. Only the positive 600
    // lets him in.
    tap("立即进入");
    wait(.3);
    EXPECT_TRUE(isOpen(Screen));
    push(GCCopyActivityStateNotify{{{CopyDef::COPY_ID_FAIRYLAND, -600}}});
    tap("立即进入");
    EXPECT_TRUE(isOpen(Screen));
    push(GCCopyActivityStateNotify{{{CopyDef::COPY_ID_FAIRYLAND, 600}}});
    tap("立即进入");
    wait(2);
    EXPECT_FALSE(isOpen(Screen));
    EXPECT_EQ(the<RoleManager>().getSceneId(), CopyDef::COPY_ID_FAIRYLAND);
    open(Screen);
    wait(.3);
    EXPECT_FALSE(isOpen(Screen)) << "nor from within";
    EXPECT_TRUE(sees("当前场景无法打开"));
}

TEST_F(FairylandEntry, EachFloorPaysTheKeysForTheNext) {
    const BossOtherConfig& rules = *require<BossOtherConfig>().find(1);
    std::map<ItemId, std::int64_t> paid;
    for (const auto& [level, floor] : require<Boss7TaskConfig>()) {
        // The check comes before the floor's own reward is added, so a floor must be payable from
        // earlier ones. The map starts at 0, hence the first floor may cost nothing.
        EXPECT_GE(paid[rules.bossSevenKey], floor.costKeyNum) << level.number;
        for (const Reward& one : floor.taskRewardList) paid[one.itemId] += one.count;
    }
    for (const Reward& shown : rules.itemShow) EXPECT_GE(paid[shown.itemId], shown.count) << shown.itemId;
}

TEST_F(FairylandEntry, SomebodyElsesTeamHasNoButtonsForHim) {
    open(Screen);
    wait(.3);
    tap("快速加入");
    wait(.5);
    EXPECT_EQ(the<TeamsManager>().getMemberCount(), 2);
    EXPECT_FALSE(the<TeamsManager>().isLeader());
    EXPECT_EQ(places("踢出"), 0);
    EXPECT_EQ(places("邀请队友"), 1);
    // With the leader gone, one free place becomes two.
    push(GCQuitTeamNotify{the<TeamsManager>().getTeamData().leaderId});
    frame();
    EXPECT_EQ(places("邀请队友"), 2);
    // Empty team data means that he has no team, so he may found one again.
    push(GCUpdateTeamDataNotify{TeamData{}});
    frame();
    EXPECT_TRUE(sees("创建队伍"));
}

} // namespace
} // namespace zk
