/*
 * Opens the number entry for a stack in the bag and chooses an amount by tapping, holding or
 * dragging, then checks what the callback receives. An amount is answered on confirmation;
 * cancelling or closing the window answers nothing. The controls are found by their place in the
 * window, so the helpers depend on its layout.
 */
#include "engine/Button.h"
#include "engine/Slider.h"
#include "loaddata/Bag.h"
#include "state/item/BagManager.h"
#include "support/PlayerTest.h"

namespace zk {
namespace {

class NumberEntry : public PlayerTest {
protected:
    static constexpr ItemId Stone = 0x20030001;
    void SetUp() override {
        enterGame();
        // 101 pieces, more than the largest maximum asked for below.
        the<BagManager>().updateItemData({.itemId = Stone, .bagType = GameDef::BAGTYPE_BAG, .pos = 60, .count = 101});
    }
    // Starts a fresh entry: earlier answers are dropped and a window still open is closed first.
    void ask(int most) {
        answers.clear();
        if (isOpen(SetNumbData::key)) close(SetNumbData::key);
        open(SetNumbData{.title = "拆分数量",
                         .itemData = the<BagManager>().getBagDataByPos(60),
                         .maxCount = most,
                         .parentCallBack = {&the<BagManager>(), [this](int count) { answers.push_back(count); }}});
        frame();
    }
    template <class Found> Found* child(Node* in, int which) { // of that kind, in the order in which they were added
        for (const Ref<Node>& each : in->children()) {
            // The counter goes down for matching children only, so 0 gives the first of that kind.
            // With too few of them the result is null.
            if (auto* found = dynamic_cast<Found*>(each.get()); found && !which--) return found;
        }
        return nullptr;
    }
    Node* window() { return find("取消")->parent()->parent(); }
    Point stepButton(bool more) {
        // The step buttons are reached from a point on the slider, 140 to either side.
        Point track = child<Slider>(window(), 0)->toScreen({106, 7});
        return {track.x + (more ? 140 : -140), track.y};
    }
    void hold(bool more, double seconds) {
        press(stepButton(more));
        wait(seconds);
        release(stepButton(more));
    }
    std::vector<int> answers;
};

TEST_F(NumberEntry, TapsHoldsAndTheSliderChoose) {
    ask(6);
    // The entry starts at 1, so three steps give 4.
    for (int i = 0; i < 3; ++i) tapAt(stepButton(true));
    shot("number-entry");
    tap("确定");
    EXPECT_EQ(answers, std::vector{4});
    EXPECT_FALSE(isOpen("SetNumb"));

    struct {
        int most;
        bool more;
        double seconds;
        int count;
    } holds[] = {{100, true, 2.05, 12}, {5, true, 3, 5}, {5, false, 2, 1}, {1, true, .1, 1}};
    for (auto& each : holds) {
        ask(each.most);
        hold(each.more, each.seconds);
        tap("确定");
        EXPECT_EQ(answers, std::vector{each.count}) << each.most;
    }

    for (auto [share, count] : {std::pair{.8f, 8}, {0.f, 1}}) {
        ask(10);
        auto* slider = child<Slider>(window(), 0);
        float half = slider->thumbWidth() / 2;
        // The thumb's centre travels from half its width to the same distance before the far end.
        // A share of .8 over 1 to 10 is 1 + .8 * 9 = 8.2, giving 8.
        Point to = slider->toScreen({half + share * (slider->width() - 2 * half) + .5f, 7});
        drag(slider->toScreen({half, 7}), to);
        EXPECT_TRUE(sees(std::to_string(count)));
        tap("确定");
        EXPECT_EQ(answers, std::vector{count});
    }
}

TEST_F(NumberEntry, NothingIsAnsweredWithoutAConfirmation) {
    ask(9);
    tapAt(stepButton(true));
    tap("取消");
    EXPECT_TRUE(answers.empty());
    ask(9);
    press(stepButton(true));
    wait(1.5);
    close("SetNumb"); // while the button is held
    // Closing must also end the repeated steps of the held button, or they would go on without a
    // window.
    EXPECT_FALSE(the<SchedulerCaller>().hasCaller("setNumb.xxxlongPress"));
    tapAt({20, 20});
}

} // namespace
} // namespace zk
