#include "core/Tables.h"
#include "loaddata/Main.h"
#include "protocol/Player.h"
#include "protocol/RoleProp.h"
#include "support/PlayerTest.h"
#include "tables/Launcher.h"

namespace zk {
namespace {

class Vip : public PlayerTest {
protected:
    void SetUp() override { enterGame(); }
};

TEST_F(Vip, PagesOpenByTheirNumber) {
    open("Vip");
    EXPECT_TRUE(sees("¥648"));
    shot("vip-recharge");
    requireRecord<LauncherConfig>().payment.clear();
    tap("¥6");
    wait(1);
    EXPECT_TRUE(sees("当前版本暂不支持充值"));
    open(VipData{.openPage = 2});
    shot("vip-privileges");
    EXPECT_TRUE(sees("经验副本每日可多进入"));
    open(VipData{.openPage = 4, .openSubIndex = 2});
    shot("vip-investment");
    EXPECT_FALSE(sees("¥648"));
    close("Vip");
    open(VipData{.openPage = 77});
    EXPECT_TRUE(sees("¥648"));
}

TEST_F(Vip, ARechargeIsSeenAtOnce) {
    open("Vip");
    push(GCPlayerDataUpdata{.baseAttr = {{RoleProp::vipLevel, 2}}, .baseAttrI64 = {{RoleProp::vipExp, 400}}});
    EXPECT_TRUE(sees("当前等级：VIP2"));
    EXPECT_TRUE(sees("再充值600元宝，即可成为VIP3"));
}

} // namespace
} // namespace zk
