/*
 * Checks the auction through bids, refunds, the end of a lot and mail for those who are away.
 * SetUp fixes the prices of one lot, so that the sums can be foretold, and brings in a second
 * player with 100000 gold to bid against the hero. Gold leaves a bidder with his bid and comes
 * back once it is outdone. Lots end by moving the clock, after which a short wait lets the server
 * and the screen catch up.
 */
#include "base/Clock.h"
#include "core/Tables.h"
#include "practice/Activities.h"
#include "practice/Friends.h"
#include "protocol/RoleProp.h"
#include "protocol/Trade.h"
#include "state/people/EmailManager.h"
#include "state/shop/CrossServiceSaleManager.h"
#include "support/TwoPlayersTest.h"
#include "tables/Trade.h"

#include <filesystem>
#include <unistd.h>

namespace zk {
namespace {

// A lot for which the people of the game don't bid: their limit lies below its first price.
class Auction : public TwoPlayersTest {
protected:
    static constexpr int Lot = 129005, Reserve = 400, Step = 900;
    void SetUp() override {
        // The table is changed before the base SetUp runs, so the new prices already hold when the
        // server and the client start.
        TradeLotConfig& lot = *require<TradeLotConfig>().find(Lot);
        lot.leastPrice = Reserve;
        lot.singlePrice = Step;
        for (int other : {129001, 129002, 129003, 129004}) require<TradeLotConfig>().find(other)->leastPrice = 0;
        TwoPlayersTest::SetUp();
        join();
        other->setProp(RoleProp::gold, 100000);
    }
    std::int64_t gold() const { return the<RoleManager>().getProp(RoleProp::gold); }
};

TEST_F(Auction, GivesBackWhatIsOutdone) {
    open("CrossServiceSale");
    wait(1);
    shot("auction");
    // The lot's row isn't known beforehand, so rows 118 apart are tapped from the top, from 492
    // down to 20, until its name appears. The screen is opened anew for each try.
    for (int i = 1; i <= 5 && !sees("神秘宝箱"); ++i) {
        open("CrossServiceSale");
        tapAt({1012, 610.f - 118 * float(i)});
        wait(.2);
    }
    ASSERT_TRUE(sees("神秘宝箱"));
    std::int64_t before = gold();
    // The dialog offers the lowest bid allowed: 400 and 900 make 1300 at first, and 2200 once 1300
    // stands. The first bid comes back with the second, or 3500 would be gone.
    tap("出价");
    wait(.2);
    shot("auction-bid");
    tap("确定");
    wait(.3);
    EXPECT_EQ(gold(), before - 1300) << "the reserve and a step";
    EXPECT_TRUE(sees("我的出价:1300"));
    tap("出价");
    wait(.2);
    tap("确定");
    wait(.3);
    EXPECT_EQ(gold(), before - 2200) << "his own bid counts";
    shot("auction-leads");

    // After 2200 the next bid must reach 3100, so 3000 changes nothing while 3700 is taken.
    ask(CGOfferPriceReq{Lot, 3000}); // less than a step more
    wait(.2);
    EXPECT_EQ(gold(), before - 2200);
    ask(CGOfferPriceReq{Lot, 3700});
    wait(.2);
    // The hero has all his gold again as soon as he is outdone, and his own bid shows as 0.
    EXPECT_EQ(gold(), before);
    EXPECT_EQ(other->prop(RoleProp::gold), 100000 - 3700);
    EXPECT_TRUE(sees("我的出价:0"));
    EXPECT_TRUE(sees("青衫客"));

    other->leave();
    the<MsgManager>().request(CGOfferPriceReq{Lot, 5000});
    wait(.2);
    // He has left, so his gold is read from the role the server keeps. It is whole again: the 3700
    // have come back to him.
    EXPECT_EQ(server().rolesOf("青衫客").front().role.baseAttr[RoleProp::gold], 100000) << "also while he is away";
}

TEST_F(Auction, WhatComesWhileSomebodyIsAwayOutlastsTheServer) {
    // Declared before the servers and therefore destroyed after them, even when an assertion ends
    // the test early. The process number keeps runs side by side out of each other's folder.
    struct Folder {
        std::filesystem::path path;
        ~Folder() { std::filesystem::remove_all(path); } // once no server writes there any more
    } folder{std::filesystem::temp_directory_path() / ("zelk-auction-" + std::to_string(getpid()))};
    std::string file = (folder.path / "accounts").string();
    {
        PracticeServer kept;
        kept.keepIn(file);
        // The player is a temporary and gone by the end of the line, so the mail finds nobody
        // there. The inner block then destroys the first server before the second reads the same
        // file.
        PlayerId away = OtherPlayer(kept).id();
        practiceMail(kept, away, {.title = "竞拍成功", .things = {{0x20700004, 1, 1}}});
    }
    PracticeServer again;
    again.keepIn(file);
    OtherPlayer back(again);
    GCEmailListNotify mails;
    for (const Bytes& frame : back->out) {
        ByteView bytes = frame;
        std::uint64_t number = 0;
        // Reading the number moves the view past it, so that decode begins at the fields of the
        // message.
        readNumber(bytes, number);
        if (number == nameHash("GCEmailListNotify")) decode(bytes, mails);
    }
    EXPECT_TRUE(std::ranges::count(mails.emailList, "竞拍成功", &EmailRecord::title));
}

TEST_F(Auction, ShowsEachLot) {
    open("CrossServiceSale");
    the<Clock>().advance(50 * 60);
    wait(2.5);
    EXPECT_TRUE(sees("已结束")) << "it hears of what opens and ends";
    for (int i = 0; i < 4; ++i) {
        tapAt({1012, 510.f - 118 * float(i)});
        wait(.5);
        shot("auction-lot-" + std::to_string(i + 1));
    }
    EXPECT_TRUE(sees("已结束"));
    tap("出价");
    waitFor("当前非本场竞拍时间");
    cut();
    // With the 50 minutes before, 62 have passed, and the next lots open while the client is cut
    // off. It must learn of them on coming back.
    the<Clock>().advance(12 * 60);
    wait(.1); // others hear that the next ones have opened
    enterGame();
    EXPECT_FALSE(sees("已结束")) << "he sees it once he is back";
}

TEST_F(Auction, GivesTheLotToTheLastBidder) {
    std::int64_t before = gold();
    the<MsgManager>().request(CGOfferPriceReq{Lot, 1900});
    wait(.2);
    ASSERT_EQ(gold(), before - 1900);
    // A bid that may still be given back isn't counted as spent; the 1900 count only when the lot
    // is his.
    EXPECT_EQ(practiceEver(*server().player(), Deed::Spent), 0) << "he may get it back";
    std::size_t mails = the<EmailManager>().getOrderEmailList().size();
    the<Clock>().advance(3600);
    ASSERT_TRUE(comes([&] { return the<EmailManager>().getOrderEmailList().size() > mails; }, 5));
    EXPECT_EQ(gold(), before - 1900);
    EXPECT_EQ(practiceEver(*server().player(), Deed::Spent), 1900);
    wait(1.1);
    EXPECT_EQ(the<CrossServiceSaleManager>().getSelfPriceById(Lot), 0) << "the next one of its kind is on sale";
}

TEST_F(Auction, TellsTheWinnerThatItIsHis) {
    constexpr int Crane = 129001; // for twenty minutes
    the<MsgManager>().request(CGOfferPriceReq{Crane, 500});
    open("CrossServiceSale");
    wait(.5);
    EXPECT_TRUE(sees("流云仙鹤") && sees("您当前出价最高"));
    // One minute past the twenty of this lot; the wait gives the news of its end time to reach the
    // open screen.
    the<Clock>().advance(21 * 60);
    wait(2.5);
    EXPECT_TRUE(sees("流云仙鹤") && sees("您已拍得此件拍品"));
    EXPECT_TRUE(sees("已结束")) << "its button is in sight";
}

} // namespace
} // namespace zk
