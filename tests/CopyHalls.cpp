#include "events/Copy.h"
#include "loaddata/Copy.h"
#include "loaddata/CopyHall.h"
#include "practice/PracticeServer.h"
#include "protocol/CopyDef.h"
#include "protocol/RoleProp.h"
#include "state/copy/CopyManager.h"
#include "state/player/RoleManager.h"
#include "support/PlayerTest.h"

namespace zk {
namespace {

// The halls in other frames, and what their pages share.
class CopyHalls : public PlayerTest {
protected:
    void SetUp() override {
        startsWith({"Towers"});
        enterGame();
    }
};

TEST_F(CopyHalls, SevenTabs) {
    open("Copy2", CopyData{.openPage = 4});
    wait(.3);
    for (auto word : {"符石塔", "进阶副本", "经验副本", "剧情闯关", "寻仙问道"}) EXPECT_TRUE(sees(word)) << word;
    shot("halls-seven");
    tap("经验副本");
    wait(.3);
    the<EventManager>().dispatchEvent(EventName::COPY_MODULE_SELECT_PAGE, IndexEvent{7});
    wait(.3);
    close("Copy2");
    server().player()->setProp(RoleProp::level, 25); // the rune tower only
    wait(.1);
    open("Copy2", CopyData{.openPage = 4});
    wait(.3);
    EXPECT_TRUE(sees("符石塔"));
    EXPECT_FALSE(sees("寻仙问道"));
}

TEST_F(CopyHalls, TabsAtTheSide) {
    open("Copy3", CopyData{.openPage = 10});
    wait(.3);
    EXPECT_TRUE(sees("守护灵宠") && sees("符石塔") && sees("刷本次数"));
    shot("halls-side");
    tap("组队副本");
    wait(.2);
    EXPECT_TRUE(sees("灵渺幻境"));
}

// A tower is swept up to the best floor, once a day.
TEST_F(CopyHalls, SweepsOfATower) {
    auto& climb = the<CopyManager>().getPlotTowerData();
    EXPECT_GT(climb.towerCopyHistoryNum, climb.towerCopyDailyNum);
    std::int64_t tael = server().player()->prop(RoleProp::bindTael);
    for (int copyType : {CopyDef::PlotBoss, CopyDef::PlotBoss})
        the<MsgManager>().request(CGAccomplishTowerCopyReq{copyType});
    frame();
    EXPECT_EQ(climb.towerCopyDailyNum, climb.towerCopyHistoryNum);
    EXPECT_EQ(server().player()->prop(RoleProp::bindTael) - tael, 6 * 50000 + 15 * 15000);
}

} // namespace
} // namespace zk
