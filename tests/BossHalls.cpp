#include "loaddata/Boss.h"
#include "practice/PracticeServer.h"
#include "protocol/Boss.h"
#include "protocol/FieldBoss.h"
#include "protocol/Player.h"
#include "protocol/RoleProp.h"
#include "state/player/RoleManager.h"
#include "support/PlayerTest.h"

namespace zk {
namespace {

class BossHalls : public PlayerTest {
protected:
    void SetUp() override {
        enterGame();
        push(GCUpdataFuncRsp{
            {{378, 1}, {379, 1}, {384, 1}, {393, 1}, {410, 1}, {415, 1}, {429, 1}, {460, 1}, {461, 1}, {462, 1}}});
        wait(.1);
    }
    void openHall(int page) {
        ASSERT_TRUE(open(CopyHall2Data{.openPage = page}));
        wait(.5);
    }
};

TEST_F(BossHalls, EveryPageShows) {
    openHall(1);
    EXPECT_TRUE(sees("每天12:30-13:00"));
    shot("hall-activities");
    for (int page = 2; page <= 7; ++page) {
        openHall(page);
        EXPECT_FALSE(sees("该功能尚未开放")) << page;
        shot("hall-page-" + std::to_string(page));
    }
}

TEST_F(BossHalls, AWorldBossIsReached) {
    openHall(2);
    EXPECT_TRUE(sees("已刷新"));
    tap("前往击杀");
    wait(2);
    EXPECT_FALSE(isOpen(CopyHall2Data::key));
    EXPECT_EQ(the<RoleManager>().getSceneId(), 105133);
}

TEST_F(BossHalls, ADeadBossTellsWhenItIsBack) {
    openHall(3);
    const std::pair<int, const char*> cases[] = {{59, "不足1分钟"}, {60, "1分钟"}, {3599, "59分钟"}, {7199, "1小时"}};
    for (auto [seconds, text] : cases) {
        push(GCGetNewBossInfoRsp{{{0x70110002, seconds}}});
        wait(.1);
        EXPECT_TRUE(sees(text)) << seconds;
    }
    tap("前往击杀");
    wait(.2);
    EXPECT_TRUE(isOpen(CopyHall2Data::key)) << "he has not ascended yet";
    EXPECT_TRUE(sees("飞升阶数不足"));
}

TEST_F(BossHalls, AFieldBossIsFollowedAndReached) {
    ASSERT_TRUE(open("BossBattle"));
    wait(.3);
    EXPECT_TRUE(sees("山魈王"));
    shot("field-bosses");
    tap("关注");
    wait(.3);
    EXPECT_EQ(last<CGNewBossReliveCareReq>().state, 1);
    EXPECT_TRUE(sees("关注成功"));
    tap("确定");
    wait(.3);
    tap("BOSS信息");
    shot("field-boss-values");
    push(GCGetNewBossKillRecordRsp{{{1600000000, "云中子"}}});
    wait(.3);
    EXPECT_TRUE(sees("被云中子击杀"));
    close("RecordList");
    wait(.3);
    tap("挑战");
    wait(2);
    EXPECT_FALSE(isOpen("BossBattle"));
    EXPECT_EQ(the<RoleManager>().getSceneId(), 105053);
}

TEST_F(BossHalls, TellsWhatAFallenBossHasDropped) {
    ASSERT_TRUE(open(FlyBossBeKilledAlertData{.name = "山魈王", .itemList = {0x20040002, 0x20040003}}));
    wait(.5);
    EXPECT_TRUE(sees("山魈王"));
    shot("boss-killed");
    tap("确定");
    wait(.5);
    EXPECT_FALSE(isOpen(FlyBossBeKilledAlertData::key));
}

} // namespace
} // namespace zk
