/*
 * Puts countdowns, prize buttons, milestone bars, item cells and price labels on the stage and
 * checks the texts they show and the callbacks they run. Each test begins in an entered game,
 * since prices and rewards are judged by the player's own role and bag. Changes come through
 * setters, pushed server messages or passing time, and a frame() or wait() lets the widgets catch
 * up before sees(), tap() or texts() looks at them.
 */
#include "module/common/BaseUI.h"
#include "module/common/Countdown.h"
#include "module/common/GameUtilNodes.h"
#include "module/common/ZelkUtil.h"
#include "module/common/activity/MilestoneBar.h"
#include "module/common/activity/PrizeButton.h"
#include "module/common/item/PriceLabel.h"
#include "module/common/item/RewardRow.h"
#include "module/util/GameUtil.h"
#include "protocol/Bag.h"
#include "protocol/GameDef.h"
#include "protocol/RoleProp.h"
#include "support/SheetTest.h"

namespace zk {
namespace {

class WidgetsPrizes : public SheetTest {
protected:
    WidgetsPrizes() { enterGame(); }
};

TEST_F(WidgetsPrizes, CountdownTellsTheTimeUntilItsEnd) {
    int done = 0;
    Callback<void()> end{_owner.get(), [&] { ++done; }};
    auto* left = stage()->add<Countdown>(18.f, Palette::COLOR_NEW_5, CountdownOptions{.text = "剩余 #0b8109%s 了"});
    left->lasts(62, end);
    EXPECT_EQ(left->shownText(), "剩余 00时01分02秒 了");
    wait(1.5);
    // 60.5 s remain, and a second that has begun still counts, which makes 61.
    EXPECT_EQ(left->left(), 61);
    left->options({.text = "", .format = GameUtil::getTimerString});
    EXPECT_EQ(left->shownText(), "00:01:01");
    Ref<Node> page = stage();
    left->lasts(2, end);
    wait(1);
    // Keeps the countdown alive while it has no parent.
    Ref<Countdown> held = left;
    left->detach(); // its page is hidden when the end comes
    wait(2);
    EXPECT_EQ(done, 0);
    page->addChild(left);
    wait(.1);
    EXPECT_EQ(done, 1);
    EXPECT_EQ(left->shownText(), "已结束");
    // An end that already lies in the past is shown but doesn't run the callback, so done stays at
    // 1.
    left->until(GameUtil::getTimerS() - 5, end);
    wait(.1);
    EXPECT_EQ(done, 1) << "who learns that it is over has not waited for it";
}

TEST_F(WidgetsPrizes, PrizeIsTakenOnce) {
    int taken = 0;
    auto* prize = stage()->add<PrizeButton>()->progress(3280, 80000)->onTake({_owner.get(), [&] { ++taken; }});
    frame();
    EXPECT_TRUE(sees("3280/8万"));
    tap("领取");
    EXPECT_EQ(taken, 0);
    prize->state(AMState::kCanGet);
    frame();
    tap("领取");
    // The first tap blocks further ones until a new state is set, so taken stays at 1.
    tap("领取"); // while the answer is under way
    EXPECT_EQ(taken, 1);
    prize->state(AMState::kGot);
    frame();
    EXPECT_EQ(texts(), std::vector<std::string>{"已领取"});
}

TEST_F(WidgetsPrizes, AWayIsFilledUpToWhatIsReached) {
    const Prize prize{{0x20030001, 5, 0}};
    const std::vector<Milestone> way{{100, prize, true}, {500, prize}, {1000, prize}};
    auto* bar = stage()->add<MilestoneBar>(500.f, 30.f);
    // The first milestone sits at 6 percent and the other two share the remaining 94, 47 each. 300
    // is halfway from 100 to 500: 6 + 47 / 2 = 29.5. Values below 0 or beyond the last milestone
    // stop at the ends.
    const std::pair<std::int64_t, float> Cases[] = {{-5, 0}, {50, 3}, {100, 6}, {300, 29.5f}, {500, 53}, {2000, 100}};
    for (auto [process, percent] : Cases) EXPECT_NEAR(bar->show(way, process)->percent(), percent, .01) << process;
    bar->show(way, 300);
    shot("milestones");
    EXPECT_EQ(bar->show({}, 5)->percent(), 0);
}

TEST_F(WidgetsPrizes, CellsKeepWhatAPrizeTells) {
    constexpr ItemId Potion = 0x20010001, Sword = 0x10115460;
    // Two seconds ahead, so the cell has to change its mark by itself during the wait, with no
    // second update of the list.
    std::int64_t soon = std::int64_t(GameUtil::getTimerS()) + 2;
    std::vector<Prize> prizes{{{Potion, 1, 1}, soon, 0}, {{Sword, 1, 1}, 0, 3}};
    std::vector<Ref<ItemCell>> cells;
    GameUtil::updateItemList(stage(), cells, prizes);
    frame();
    EXPECT_TRUE(sees("限时"));
    EXPECT_EQ(cells[1]->getItemData()->growthCount, 3);
    wait(2.1);
    EXPECT_TRUE(sees("过期"));
    EXPECT_FALSE(sees("限时"));
}

TEST_F(WidgetsPrizes, RowShowsWhatThePlayerCanUse) {
    constexpr ItemId Potion = 0x20010001, Sword = 0x10115460, OthersSword = 0x10125460;
    auto* row = stage()->add<RewardRow>(RewardRowOptions{.most = 3, .mine = true});
    // The sword of others is dropped before the limit of three applies. That leaves 5, the own
    // sword and 7, while 9 would be the fourth. Cells count from 1, so the sword is cell 2.
    row->show({{Potion, 5, 1}, {OthersSword, 1, 1}, {Sword, 1, 1}, {Potion, 7, 1}, {Potion, 9, 1}});
    frame();
    EXPECT_TRUE(sees("5") && sees("7"));
    EXPECT_FALSE(sees("9"));
    EXPECT_EQ(row->cell(2)->getItemData()->getItemId(), Sword);
    // Three cells of 77 at steps of 87, with no gap after the last.
    EXPECT_FLOAT_EQ(row->width(), 2 * 87 + 77);
    row->show({{Potion, 3, 1}});
    frame();
    EXPECT_EQ(texts(), std::vector<std::string>{"3"});
}

TEST_F(WidgetsPrizes, PriceFollowsWhatThePlayerHolds) {
    constexpr ItemId Potion = 0x20010001;
    auto* gold = stage()->add<PriceLabel>()->money(RoleProp::gold, GameUtil::getGoldCount() + 1);
    auto* potions = stage()->add<PriceLabel>()->before("消耗")->item(Potion, 5)->pos(0, 60);
    frame();
    EXPECT_TRUE(sees("0/5"));
    EXPECT_FALSE(gold->isEnough() || potions->isEnough());
    // The label isn't told of this; it has to notice the change of the bag.
    push(GCItemChangeNotify{{{.itemId = Potion, .bagType = GameDef::BAGTYPE_BAG, .pos = 90, .count = 12}}, 0});
    wait(.5);
    EXPECT_TRUE(sees("12/5"));
    EXPECT_TRUE(potions->isEnough());
}

TEST_F(WidgetsPrizes, EmptyAndLockedCellsTellOfTaps) {
    int taps = 0;
    auto* cell = stage()->add<ItemCell>()->size(120, 120)->onEmptyTap({_owner.get(), [&] { ++taps; }});
    // The last case clears the cell first, because the lock symbol of the case before is still on
    // it.
    for (auto& show : std::vector<std::function<void()>>{[&] { cell->clear(); }, [&] { cell->showLockSymbol(); },
                                                         [&] { cell->clear()->setNotOpen(); }}) {
        show();
        frame();
        tapAt(cell->toScreen({110, 110})); // where a cell of the usual size would end
    }
    EXPECT_EQ(taps, 3);
    cell->initForIcon(0x20010001)->setClickFunction({_owner.get(), [] {}});
    frame();
    tap(cell);
    EXPECT_EQ(taps, 3);
    shot("cell-large");
}

TEST_F(WidgetsPrizes, PanelKeepsItsPartsByName) {
    Ref<BaseUI> panel = (new BaseUI)->init(stage());
    Ref<MoviePlayer> first = ZelkUtil::playMovie({.movieName = 0x94100011, .parent = panel.get(), .loopTime = -1});
    Ref<MoviePlayer> second = ZelkUtil::playMovie({.movieName = 0x94100011, .parent = panel.get(), .loopTime = -1});
    // The first movie keeps the name. The second isn't adopted, so delMv() doesn't reach it and
    // the test disposes of it below.
    panel->addMv("glow", first)->addMv("glow", second);
    EXPECT_EQ(panel->getMv("glow"), first.get());
    panel->delMv("glow")->delMv("unknown");
    EXPECT_TRUE(first->isDisposed());
    second->dispose();
    int calls = 0;
    // The handler is looked up at the call and not here, so the same callback works once one is
    // set.
    auto tapped = panel->callback("ShowPk", Data(5));
    tapped(); // before anybody wants to know
    panel->setCallback("ShowPk", {_owner.get(), [&](const Data& data) { calls += data.as<int>(); }});
    tapped();
    EXPECT_EQ(calls, 5);
    panel->remove();
}

} // namespace
} // namespace zk
