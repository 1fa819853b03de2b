/*
 * Opens the recharge and membership windows by name or by page data, taps their labels and reads
 * back the text shown. State reaches the client in two ways: as a message pushed straight to it,
 * or as a change made to the practice player, which then shows in the role's properties.
 */
#include "base/Clock.h"
#include "core/Tables.h"
#include "loaddata/Main.h"
#include "practice/PracticeServer.h"
#include "protocol/Player.h"
#include "protocol/RoleProp.h"
#include "state/player/RoleManager.h"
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
    // With no payment entry left, a tap on a price ends in a message.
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
    // No page has this number, so the window falls back to the one with the prices.
    open(VipData{.openPage = 77});
    EXPECT_TRUE(sees("¥648"));
}

TEST_F(Vip, ARechargeIsSeenAtOnce) {
    open("Vip");
    push(GCPlayerDataUpdata{.baseAttr = {{RoleProp::vipLevel, 2}}, .baseAttrI64 = {{RoleProp::vipExp, 400}}});
    EXPECT_TRUE(sees("当前等级：VIP2"));
    EXPECT_TRUE(sees("再充值600元宝，即可成为VIP3"));
}

TEST_F(Vip, GoldMembersBuyTheirDay) {
    auto prop = [](int key) { return the<RoleManager>().getProp(key); };
    std::int64_t gold = prop(RoleProp::gold);
    open("GoldVip");
    tap("购买一天"); // the dearer one
    wait(.5);
    shot("vip-gold-member");
    tap("使用一天");
    wait(.5);
    EXPECT_EQ(prop(RoleProp::gold), gold - 80);
    EXPECT_EQ(prop(RoleProp::goldMember), 3);
    EXPECT_TRUE(sees("已开通"));
    EXPECT_FALSE(sees("未开通"));
    constexpr ItemId LesserDay = 0x20010003;
    PracticeItem::of(LesserDay)(*server().player(), 2);
    // Two lesser days run beside the dearer one: grade 3 at first, 1 after 86400 seconds, 0 after
    // another 86400.
    for (int grade : {3, 1, 0}) { // the lesser days don't make the other one longer
        wait(1.5);
        EXPECT_EQ(prop(RoleProp::goldMember), grade);
        the<Clock>().advance(86400);
    }
}

} // namespace
} // namespace zk
