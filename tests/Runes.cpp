#include "protocol/RoleProp.h"
#include "protocol/Rubbles.h"
#include "state/growth/RubblesManager.h"
#include "state/player/RoleManager.h"
#include "support/PlayerTest.h"

using namespace zk;

class Runes : public PlayerTest {
protected:
    RubblesManager& runes = the<RubblesManager>();
    template <class Request> void ask(const Request& request) {
        the<MsgManager>().request(request);
        wait(.1);
    }
    std::int64_t essence() const { return the<RoleManager>().getProp(RoleProp::rubbleEssence); }
};

TEST_F(Runes, GiveBackWhatTheyHaveTaken) {
    startsWith({"Runes"});
    enterGame();
    ItemId worn = runes.getAwakeRubbles().at(1)->getItemId();
    std::int64_t before = essence(), price = runes.getUpgradeEssence(*runes.getAwakeRubbles().at(1));
    ASSERT_GT(price, 0);
    ask(CGUpgradeRubbleReq{.dstPos = 1});
    EXPECT_EQ(essence(), before - price);
    ask(CGWearRubbleReq{.srcPos = 1, .dstPos = 1}); // they change places
    ASSERT_EQ(runes.getBagRubbleList().at(1)->getItemId(), worn);
    std::int64_t back = runes.getRubbleSoule(*runes.getBagRubbleList().at(1));
    EXPECT_GE(back, price);
    ask(CGRubbleResolveReq{{1}});
    EXPECT_EQ(essence(), before - price + back);
    EXPECT_EQ(runes.getBagRubbelsCount(), 0);

    ask(CGRubbleBoxDataReq{});
    ASSERT_EQ(runes.getRubbleBoxData().rubbleBoxState.count(1), 1u);
    ask(CGOpenRubbleBoxReq{2});
    EXPECT_EQ(runes.getBagRubbelsCount(), 0) << "it isn't that one's turn";
    ask(CGOpenRubbleBoxReq{1});
    EXPECT_EQ(runes.getBagRubbelsCount(), 1);
}
