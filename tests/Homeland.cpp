#include "protocol/Homeland.h"

#include "protocol/RoleProp.h"
#include "state/people/HomelandManager.h"
#include "state/player/RoleManager.h"
#include "support/PlayerTest.h"

using namespace zk;

class Homeland : public PlayerTest {
protected:
    HomelandManager& homes = the<HomelandManager>();
    void ask(HomeUpgradeType type) {
        the<MsgManager>().request(CGHomeUpgradeReq{type});
        wait(.1);
    }
};

TEST_F(Homeland, IsBuiltAndRisesPartByPart) {
    startsWith({"Homeland"});
    enterMainScreen();
    homes.onRequestListData();
    wait(.1);
    EXPECT_FALSE(homes.getHomeList().empty()) << "of neighbours";
    ASSERT_FALSE(homes.isCreateMyHome());
    the<MsgManager>().request(CGBuildHomeReq{"听雨轩"});
    wait(.1);
    ASSERT_TRUE(homes.isCreateMyHome());

    homes.gotoHomeScene();
    ASSERT_TRUE(comes([&] { return homes.isInMyHomeScene() && homes.getHomeLevel() == 1; }, 20));
    EXPECT_EQ(homes.getHomeName(), "听雨轩");
    EXPECT_FALSE(homes.isEngouhNeedByUpgradeType(int(HomeUpgradeType::Wall))) << "the house comes first";
    ask(HomeUpgradeType::Wall);
    EXPECT_EQ(homes.getHomeGateLevel(), 1);
    std::int64_t money = the<RoleManager>().getProp(RoleProp::homeBi);
    Price cost = homes.getUpgradeCostUpgradeType(int(HomeUpgradeType::Build), 2);
    ask(HomeUpgradeType::Build);
    ask(HomeUpgradeType::Wall);
    EXPECT_EQ(homes.getHomeLevel(), 2);
    EXPECT_EQ(homes.getHomeGateLevel(), 2);
    EXPECT_LT(the<RoleManager>().getProp(RoleProp::homeBi), money - cost.amount);

    int line = homes.getHomeList().front().line;
    homes.gotoHomeScene(line);
    ASSERT_TRUE(comes([&] { return homes.getHomeData().playerId == homes.getHomeList().front().playerId; }, 20));
    EXPECT_FALSE(homes.isInMyHomeScene());
}
