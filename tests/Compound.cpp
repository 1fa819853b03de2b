#include "loaddata/Compound.h"

#include "practice/PracticeServer.h"
#include "protocol/Forge.h"
#include "protocol/Player.h"
#include "protocol/RoleProp.h"
#include "state/item/BagManager.h"
#include "support/PlayerTest.h"

namespace zk {
namespace {

class Compound : public PlayerTest {
protected:
    static constexpr ItemId Gem = 0x200C0203;
    void SetUp() override {
        enterGame();
        push(GCUpdataFuncRsp{{{307, 1}, {308, 1}}});
        server().player()->addItem(Gem, 7);
        wait(.1);
        ASSERT_TRUE(open(CompoundData{}));
        wait(.3);
    }
    int held(ItemId itemId) { return the<BagManager>().getItemCount(itemId); }
};

TEST_F(Compound, MakesAsManyAsItCan) {
    shot("compound-items");
    EXPECT_TRUE(sees("7/3")) << "what can be made shows first";
    std::int64_t tael = server().player()->prop(RoleProp::tael);
    tap("合 成");
    wait(.3);
    EXPECT_EQ(held(Gem), 1);
    EXPECT_EQ(held(Gem + 1), 2);
    EXPECT_LT(server().player()->prop(RoleProp::tael), tael);
    forgetSent();
    tap("合 成");
    shot("compound-short");
    EXPECT_EQ(sent<CGCompoundItemAllReq>(), 0);
    wait(2); // the last tip is still there
    EXPECT_TRUE(sees("不足"));
}

TEST_F(Compound, ShowsOnlyWhatCanBeMade) {
    EXPECT_TRUE(sees("攻击宝石"));
    tap("仅显示可合成的选项");
    EXPECT_FALSE(sees("攻击宝石"));
    EXPECT_TRUE(sees("防御宝石"));
    shot("compound-filter");
    tap("材料");
    wait(.1);
    EXPECT_FALSE(sees("套装材料")) << "nothing there";
}

} // namespace
} // namespace zk
