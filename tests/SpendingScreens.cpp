/*
 * Taps the buttons of several screens twice while the server's answer is still on its way, and
 * checks that one request goes out and its gain arrives. Each test first gives the player what he
 * needs on the practice server, such as items, hunts or kills, and then opens the screen, so that
 * the button has something to give.
 */
#include "core/Tables.h"
#include "loaddata/Origin.h"
#include "loaddata/OrvathActivity.h"
#include "loaddata/Partner.h"
#include "practice/Activities.h"
#include "practice/World.h"
#include "protocol/Artifacts.h"
#include "protocol/Fashion.h"
#include "protocol/Orvath.h"
#include "protocol/RoleProp.h"
#include "protocol/Skill.h"
#include "protocol/Trade.h"
#include "state/growth/ArtifactsManager.h"
#include "state/growth/ChangeSkinManager.h"
#include "state/shop/ConsignManager.h"
#include "support/PlayerTest.h"
#include "tables/Fashion.h"
#include "tables/Growth.h"

#include <algorithm>

namespace zk {
namespace {

// What the screens give for a tap, they give once for a double tap, also while the answer takes its time.
class SpendingScreens : public PlayerTest {
protected:
    PracticePlayer& player() { return *server().player(); }
    // The features must be set before the game is entered, and the level after it, when the server
    // has the player.
    void enter(std::set<std::string> features) {
        startsWith(std::move(features));
        enterGame();
        player().setProp(RoleProp::level, 90);
        wait(.2);
    }
    // The answer takes .3 seconds and the second tap comes after .15, so it falls into the gap.
    // The longer wait then lets the answer arrive before counting, and the delay is taken back for
    // the steps that follow.
    template <class Request> void tapTwice(std::string_view text) {
        forgetSent();
        server().delay = .3;
        tap(text);
        wait(.15);
        tap(text);
        wait(1);
        EXPECT_EQ(sent<Request>(), 1) << text;
        server().delay = 0;
    }
};

TEST_F(SpendingScreens, ASuitIsActivated) {
    constexpr int Suits = 1000, Suit = 1003;
    enter({"Growth", "Fashion"});
    auto& wardrobe = the<ChangeSkinManager>();
    // A suit needs all its parts. Those he lacks are paid for with exactly their price and
    // converted; those he has are passed over.
    for (auto [part, type] : rowOrNone<VarySuitConfig>(Suit).condition) {
        if (wardrobe.checkSkinState(part).has()) continue;
        const ItemCount& cost = rowOrNone<GrowthvaryConfig>(part).costItem;
        player().addItem(cost.itemId, int(cost.count));
        the<MsgManager>().request(CGConvertVaryItemReq{part});
    }
    wait(.5);
    open(SkinData::key, Data(SkinData{Suits}));
    wait(.3);
    tap("步步生莲");
    wait(.1);
    tapTwice<CGActivateVarySuitReq>("激活套装");
    EXPECT_TRUE(wardrobe.checkSkinState(Suit).has());
    shot("spending-suit");
}

TEST_F(SpendingScreens, AnArtifactIsClaimed) {
    enter({"Artifacts"});
    open("Artifacts");
    wait(.3);
    tap("神农鼎");
    wait(.2);
    tapTwice<CGGetArtifactsReq>("领取");
    EXPECT_TRUE(the<ArtifactsManager>().getOwnArtiMap().contains(2));
    EXPECT_EQ(the<ArtifactsManager>().getCurArtifactsId(), 1) << "the second tap wears nothing";
}

TEST_F(SpendingScreens, GoodsWithoutABuyerAreOfferedAgain) {
    enter({"Bag", "Market"});
    open("Consign");
    wait(1);
    tap("出售");
    wait(1);
    auto expired = [] {
        // An offer without a time left counts as over too.
        auto isOver = [](const ConsignItem& one) { return one.timeLeft.value_or(0) <= 0; };
        return std::ranges::count_if(the<ConsignManager>().getStalls(), isOver);
    };
    ASSERT_EQ(expired(), 1);
    shot("spending-stalls");
    tap("已过期");
    wait(.3);
    tap("重新上架"); // and its window is closed
    wait(.3);
    EXPECT_EQ(sent<CGConsignReBoothReq>(), 1);
    EXPECT_FALSE(isOpen("CellPop"));
    EXPECT_EQ(expired(), 0);
    EXPECT_EQ(the<ConsignManager>().getStalls().size(), 3u);
}

TEST_F(SpendingScreens, TreasureHuntsArePaidFor) {
    enter({"Activities"});
    // Enough hunts for the first prize, whose key the request must name.
    practiceDid(player(), Deed::Hunted, 1000);
    open(OrvathActivityData{.openPage = 528});
    wait(.5);
    tap("寻宝狂欢");
    wait(.5);
    shot("spending-hunts");
    tapTwice<CGTreasureGiftPrizeReq>("领取奖励");
    EXPECT_EQ(last<CGTreasureGiftPrizeReq>().prizeKey, 1);
}

TEST_F(SpendingScreens, AnOriginIsRaised) {
    enter({"Origin"});
    // The kills come before the screen is opened, and they pay for the step from level 1 to 2.
    for (int i = 0; i < 3; ++i) practiceOriginKill(player(), 0x70010001);
    open(OriginLoadData{.openPage = 2, .index = 2, .id = 20001});
    wait(.5);
    tapTwice<CGUpBenSourceReq>("升级");
    EXPECT_TRUE(sees("LV:2"));
}

} // namespace
} // namespace zk
