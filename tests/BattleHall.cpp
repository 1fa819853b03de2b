/*
 * Opens the hall of battle cards and follows cards to the screens they lead to. Which cards
 * appear, and what they say, depends on the player's functions and on the config table, so the
 * second test rewrites that table before opening the hall.
 */
#include "core/Tables.h"
#include "loaddata/Boss.h"
#include "protocol/Player.h"
#include "protocol/RoleProp.h"
#include "state/player/RoleManager.h"
#include "support/PlayerTest.h"
#include "tables/CopyHall.h"

namespace zk {
namespace {

class BattleHall : public PlayerTest {
protected:
    void SetUp() override { enterGame(); }
};

TEST_F(BattleHall, ACardLeadsToItsBattle) {
    push(GCUpdataFuncRsp{{{512, 1}, {362, 1}, {3, 1}}});
    open("CopyHall");
    wait(1);
    EXPECT_TRUE(sees("竞技场"));
    shot("battle-hall");
    drag({900, 360}, {300, 360});
    wait(1);
    shot("battle-hall-end");
    tap("沙场争霸");
    wait(.3);
    EXPECT_TRUE(isOpen(GrabBossEnterData::key));
}

TEST_F(BattleHall, ACardWaitsForItsFunctionAndTellsItsDays) {
    auto& cards = the<Tables>().table<CopyActivityConfig>();
    // No card's function is open now; setting funcId to 0 below brings back just the two under
    // test.
    for (auto& [key, card] : cards) card.funcId = 99999;
    int day = the<RoleManager>().getOpenServerDay();
    CopyActivityConfig& first = *cards.find(2);
    // The first range covers today alone, so its text is the one shown. With no module to open, a
    // tap leaves the hall as it is.
    first.funcId = 0, first.index = 9, first.openModule = {}, first.limit = {{{day, day}, "今日特开"}, {{}, "甲"}};
    CopyActivityConfig& second = *cards.find(4);
    // closeHall makes the hall close when this card is followed.
    second.funcId = 0, second.openModule = {"GrabBossRewardShow"}, second.closeHall = true;
    second.limit = {{{day + 1, day + 7}, "乙"}};
    open("CopyHall");
    wait(1);
    EXPECT_FALSE(sees("决战华山"));
    EXPECT_TRUE(sees("今日特开"));
    EXPECT_TRUE(sees("16:00"));
    tap("查看", 1);
    EXPECT_TRUE(isOpen("CopyHall")) << "leads nowhere";
    tap("查看", 2);
    wait(.3);
    EXPECT_TRUE(isOpen("GrabBossRewardShow"));
    EXPECT_FALSE(isOpen("CopyHall"));
}

} // namespace
} // namespace zk
