/*
 * Takes banquets from their booking to the evening on which they are held. The tests tap through
 * the windows as the hero and read what he knows from the booking manager. Other players send
 * their requests to the same server directly, so that two can ask for one time. What the hero
 * knows can lag behind the server until an answer reaches him.
 */
#include "base/Clock.h"
#include "core/Date.h"
#include "loaddata/Booze.h"
#include "module/common/banquet/BanquetDetails.h"
#include "protocol/Copy.h"
#include "protocol/CopyDef.h"
#include "protocol/RoleProp.h"
#include "state/people/BoozeManager.h"
#include "state/world/WorldManager.h"
#include "support/TwoPlayersTest.h"

#include <tuple>

namespace zk {
namespace {

class Banquets : public TwoPlayersTest {
protected:
    BoozeManager& banquets = the<BoozeManager>();
    void SetUp() override {
        startsWith({"Friend", "Mail"});
        enterMainScreen(2);
    }
    // Looks through what the hero knows, not through the server's own list. Times count from 1,
    // and with none free the result is {0, 0}.
    std::pair<int, int> freeSlot(int key, int day) {
        for (int slot = 1; slot <= BoozeManager::Times; ++slot)
            if (banquets.getBookState(key, day, slot).state == BoozeState::Free) return {day, slot};
        return {};
    }
};

TEST_F(Banquets, AreBookedForATimeThatIsStillFree) {
    open("BoozeMain");
    wait(.3);
    shot("banquets");
    tap("预约详情", 2); // of the third grade
    wait(.4);
    shot("banquet");
    ASSERT_TRUE(isOpen("BoozeDetail"));
    std::int64_t gold = hero().prop(RoleProp::gold);
    tap("约", 1);
    wait(.3);
    shot("banquet-question");
    EXPECT_TRUE(sees("888元宝"));
    tap("确定");
    wait(.3);
    CGBoozePrebookReq booked = last<CGBoozePrebookReq>();
    EXPECT_EQ(booked.posIndex, 3);
    EXPECT_EQ(hero().prop(RoleProp::gold), gold - 888);
    EXPECT_TRUE(banquets.getBookState(3, booked.day, booked.timeIndex).isSelf);
    shot("banquet-booked");
    tap("我已约");
    wait(.2);
    shot("banquet-of-somebody");
    EXPECT_TRUE(sees("设宴玩家：" + hero().role.roleName));
    EXPECT_TRUE(sees("金樽美酒"));

    join();
    gold = other->prop(RoleProp::gold);
    // This is the very request that the hero sent, so both ask for the same day and time.
    ask(booked);
    EXPECT_EQ(heard<GCBoozePrebookRsp>(), 0) << "a time belongs to one host";
    EXPECT_EQ(other->prop(RoleProp::gold), gold);

    std::tie(booked.day, booked.timeIndex) = freeSlot(3, 2);
    ask(booked);
    EXPECT_EQ(banquets.getBookState(3, 2, booked.timeIndex).state, BoozeState::Free) << "as he has seen it last";
    // The other player has this time now. The hero's request for it can't succeed, but it brings
    // his own list up to date.
    banquets.requestBook(booked);
    wait(.3);
    EXPECT_EQ(banquets.getBookState(3, 2, booked.timeIndex).state, BoozeState::Booked);
}

TEST_F(Banquets, AskForALevel) {
    // One level short of the 60 that are needed, so the refusal comes before the question about
    // the price.
    hero().setProp(RoleProp::level, 59);
    wait(.1);
    open(BoozeDetailData{1});
    wait(.3);
    tap("约");
    waitFor("达到60级才能预订酒宴");
    EXPECT_FALSE(sees("需要花费"));
}

TEST_F(Banquets, ThatAreHeldLeadTheirGuestsToTheirTables) {
    push(GCCopyActivityStateNotify{{{CopyDef::COPY_BOOZE_ACT_ID, 90}}});
    open("BoozeGoing");
    wait(.2);
    EXPECT_TRUE(sees("剩余时间："));
    EXPECT_TRUE(sees("暂无宴会"));
    push(GCGetBoozeDataRsp{{{2, {{1, 1, BoozeState::Going, "7", "花满楼", "以酒会友"}}}}});
    wait(.2);
    shot("banquets-going");
    EXPECT_TRUE(sees("花满楼"));
    EXPECT_TRUE(sees("以酒会友"));
    EXPECT_TRUE(the<WorldManager>().getObj("banquet_1")) << "its tables stand in the city";
    tap("我要参与", 3);
    EXPECT_FALSE(isOpen("BoozeGoing"));
    const MapPos venue = banquets.getBoozeCfg(2)->venue;
    EXPECT_TRUE(comes(
        [&] {
            return distance(the<WorldManager>().getHero()->getPosition(), {venue.x, venue.y}) < 120;
        },
        20));
    wait(1);
    shot("banquet-in-city");
    push(GCCopyActivityStateNotify{{{CopyDef::COPY_BOOZE_ACT_ID, 0}}});
    open("BoozeGoing");
    wait(.2);
    EXPECT_TRUE(sees("已结束"));
}

TEST_F(Banquets, AreToldAgainToWhoComesBack) {
    Date today;
    // The hour is fixed at 20:40 of today, so the outcome doesn't hang on when the test is run.
    the<Clock>().set(double(Date::at(today.getYear(), today.getMonth(), today.getDay(), 20, 40)));
    // A guest's object ends with its round, so in the second round a player of the same name
    // enters again.
    for (bool isBack : {false, true}) {
        OtherPlayer guest(server(), "赴宴客");
        practiceEnterScene(*guest, CopyDef::RoastID, 0);
        wait(1.2);
        EXPECT_GT(guest.heard<GCGetBoozeDataRsp>(), 0) << isBack;
    }
}

TEST_F(Banquets, HaveThemesOfALengthThatFits) {
    // A Chinese character counts 2 and a Latin letter 1, up to 16 in all. Nine characters make 18
    // and lose the last one; four of them with eight letters make 16 and stay whole.
    struct {
        std::string typed, kept;
    } cases[] = {{"一二三四五六七八九", "一二三四五六七八"},
                 {std::string(17, 'a'), std::string(16, 'a')},
                 {std::string(25, 'b'), std::string(16, 'b')},
                 {"一二三四abcdefgh", "一二三四abcdefgh"},
                 {"", ""}};
    for (const auto& [typed, kept] : cases) EXPECT_EQ(tidyTheme(typed), kept);
}

} // namespace
} // namespace zk
