/*
 * Plays through the hall of copies against a practice server: it opens the hall on a page, taps by
 * the words on screen and checks the texts, windows and requests that follow. Progress comes in by
 * a pushed notify and page changes by an event, so a test changes state, lets a frame or a wait
 * pass where needed, and then looks.
 */
#include "loaddata/CopyHall.h"

#include "events/Copy.h"
#include "loaddata/Boss.h"
#include "practice/PracticeServer.h"
#include "state/copy/CopyManager.h"
#include "state/player/FuncManager.h"
#include "state/player/RoleManager.h"
#include "support/PlayerTest.h"

namespace zk {
namespace {

constexpr int PetPage = 10, Second = 2502;

class CopyHall : public PlayerTest {
protected:
    void SetUp() override { enterGame(); }
    void pass(int copyId, int star) {
        push(GCUpdateCopyDataNotify{{{copyId, {.times = 1, .state = CopyDef::StatePassed, .star = star}}}});
    }
};

TEST_F(CopyHall, CardsOfASeries) {
    the<FuncManager>().setFuncState(480, true); // the sweep's button stands before it can be used
    open(CopyData{.openPage = PetPage});
    wait(.4);
    EXPECT_TRUE(sees("等级限制：80级以上")) << "the last one that is open";
    EXPECT_TRUE(sees("100级开启"));
    EXPECT_TRUE(sees("刷本次数：2/2"));
    pass(Second, 2);
    frame();
    shot("copy-pet");
    tap("扫荡副本");
    EXPECT_TRUE(sees("通关该副本后才可扫荡"));
    tap("灵宠幽谷");
    EXPECT_TRUE(sees("等级限制：60级以上"));
    wait(2);
    tap("扫荡副本");
    EXPECT_TRUE(sees("人物达到300级后才可扫荡"));
    // The level changes on the server's player, so a frame has to pass before the tap is judged by
    // the new one.
    server().player()->setProp(RoleProp::level, 300);
    frame();
    standIn({BossItemTipsData::key});
    tap("扫荡副本");
    EXPECT_EQ(openedWith<BossItemTipsData>().count, 3);
    // The test calls the callback itself in place of the player's consent; the request must then
    // name the copy of the chosen card.
    openedWith<BossItemTipsData>().callback();
    EXPECT_EQ(last<CGAccomplishCopyReq>().copyId, Second);
    EXPECT_FALSE(isOpen(BossItemTipsData::key));
}

TEST_F(CopyHall, TabsAndWhatIsAskedFor) {
    EXPECT_FALSE(open(CopyData{.openPage = 3})) << "it has no place in the hall";
    open(CopyData{.openPage = 8});
    wait(.3);
    EXPECT_TRUE(sees("灵渺幻境") && sees("乾坤神殿"));
    EXPECT_FALSE(sees("龙皇宝殿"));
    the<EventManager>().dispatchEvent(EventName::COPY_MODULE_SELECT_PAGE, IndexEvent{PetPage});
    EXPECT_TRUE(sees("龙皇宝殿"));
    // None of these may move the hall: the card of page 10 must still be seen afterwards.
    for (int wrong : {0, 6, 13, -1})
        the<EventManager>().dispatchEvent(EventName::COPY_MODULE_SELECT_PAGE, IndexEvent{wrong});
    EXPECT_TRUE(sees("龙皇宝殿"));
}

TEST_F(CopyHall, TheDoorToACopy) {
    open(CopyData{});
    wait(.4);
    tap("龙皇宝殿");
    wait(.4);
    shot("copy-money");
    tap("开始挑战");
    wait(.2);
    EXPECT_EQ(the<RoleManager>().getCopyId(), 110012);
    EXPECT_FALSE(isOpen("Copy"));
    // He may enter the series as often as its first copy tells, whichever he chooses.
    open(CopyData{.openPage = 11});
    EXPECT_TRUE(sees("刷本次数：1/2"));
    // One of two entries was used above, so buying one lifts what is left from 1 to 2, while the
    // second number stays 2.
    the<MsgManager>().request(CGBuyCopyTimesReq{110012});
    wait(.2);
    EXPECT_TRUE(sees("刷本次数：2/2"));
}

} // namespace
} // namespace zk
