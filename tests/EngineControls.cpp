/*
 * Drives page views, pinned nodes, sliders and switches with simulated drags and taps, and checks
 * both where things end up and what their callbacks tell. An Ear collects the calls in one list of
 * floats, so number and order of the calls are compared in a single step.
 */
#include "engine/Action.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/PageView.h"
#include "engine/Shapes.h"
#include "engine/Slider.h"
#include "support/PlayerTest.h"

namespace zk {
namespace {

class Controls : public PlayerTest {
protected:
    // Unlike callbacks share the list: pages as they are, on and off as 1 and 0, a tap as -1,
    // which is no page.
    struct Ear : Object {
        std::vector<float> heard;
        void number(float value) { heard.push_back(value); }
        void page(int page) { heard.push_back(float(page)); }
        void state(bool on) { heard.push_back(on); }
        void tapped(Button*) { heard.push_back(-1); }
    };
    Node* root() { return the<Scene>().root(); }
    Ref<Ear> ear = new Ear;
    using Heard = std::vector<float>;
};

TEST_F(Controls, PagesTurnWhenDraggedFarOrFast) {
    Ref<PageView> pages = root()->add<PageView>(Size{400, 300})->pos(640, 360);
    pages->onPageChange({ear.get(), &Ear::page});
    for (int i = 1; i <= 3; ++i) {
        auto* page = new Node;
        page->add<Label>("第" + std::to_string(i) + "页", 30.f);
        pages->addPage(page);
    }
    auto* button = pages->pageNode(1)
                       ->add<Button>("#common2plist/cm_but_jiahao_normal.png", "按")
                       ->onTap({ear.get(), &Ear::tapped});
    struct Case {
        float by;
        double time;
        int page;
    };
    // Each case starts on the page where the one before ended. 60 points in a second fall back,
    // 150 turn, and 60 in .05 seconds turn by their speed; on page 3, the last, even 300 don't.
    for (auto [by, time, page] : {Case{-60, 1, 1}, {-150, 1, 2}, {-60, .05, 3}, {-300, .3, 3}, {150, 1, 2}}) {
        drag({640, 400}, {640 + by, 400}, time);
        wait(.5);
        EXPECT_EQ(pages->page(), page) << by << " in " << time;
        EXPECT_TRUE(sees("第" + std::to_string(page) + "页"));
    }
    EXPECT_EQ(ear->heard, (Heard{2, 3, 2}));

    ear->heard.clear();
    EXPECT_FALSE(pages->turnTo(4));
    EXPECT_TRUE(pages->turnTo(1));
    EXPECT_FALSE(pages->next()) << "while a turn runs";
    wait(.4);
    EXPECT_FALSE(pages->previous());
    pages->wraps(true);
    EXPECT_TRUE(pages->previous());
    wait(.4);
    // Turning to the page that is shown is accepted and told again, hence the two 3s below;
    // refused turns add nothing to the list.
    EXPECT_TRUE(pages->turnTo(3, false)) << "the page that is shown";
    EXPECT_TRUE(pages->turnTo(1, false));
    tap(button);
    drag(button->toScreen({20, 20}), button->toScreen({-180, 20}), .3);
    wait(.4);
    EXPECT_EQ(ear->heard, (Heard{1, 3, 3, 1, -1, 2})) << "a drag that begins on a button turns the page and is no tap";
    pages->swipes(false);
    drag({640, 400}, {300, 400});
    wait(.4);
    EXPECT_EQ(pages->page(), 2);
    pages->remove();
}

TEST_F(Controls, WhatSlidesToAnEdgeArrivesThereAlsoWhenTheScreenChangesItsShape) {
    auto* pinned = root()->add<Node>()->pos(1280, 720)->pin(1, 1);
    auto* panel = root()->add<Node>()->pos(1400, 360)->pin(1, .5f);
    panel->run(sequence({moveTo(1, {1180, 360})->ease("backOut"), moveBy(1, {-100, 0}), moveXTo(1, 1200)}));
    root()->add<Node>()->name("loose")->run(moveTo(1, {100, 100}));
    wait(.5);
    // Pinned to the right edge, the panel's goals move with it: 1180 becomes 1500 as the width
    // grows by 320, and moveBy then leads to 1400. Back at a width of 1280 the last goal is 1200
    // again, and y is 480, half of 960.
    resize({1600, 720});
    wait(.6);
    EXPECT_NEAR(panel->x(), 1500, 12);
    wait(1);
    EXPECT_NEAR(panel->x(), 1400, 12);
    resize({1280, 960});
    wait(1);
    EXPECT_EQ(panel->pos(), (Point{1200, 480}));
    EXPECT_EQ(pinned->pos(), (Point{1280, 960}));
    EXPECT_EQ(root()->child("loose")->pos(), (Point{100, 100}));
}

TEST_F(Controls, SlidersTellChangesAndTheRelease) {
    Ref<Ear> released = new Ear;
    Ref<Slider> slider = root()
                             ->add<Slider>(210.f, 10.f)
                             ->pos(640, 360)
                             ->onChange({ear.get(), &Ear::number})
                             ->onRelease({released.get(), &Ear::number});
    slider->set(2.5f);
    EXPECT_EQ(slider->get(), 2.5f);
    EXPECT_TRUE(ear->heard.empty()) << "set by the program";
    // left is the thumb's middle at 0 and way what it can travel, the bar less one thumb, so .8 of
    // the way is 8 of 10.
    float left = 640 - 105 + slider->thumbWidth() / 2, way = 210 - slider->thumbWidth();
    drag({left + way * .25f, 360}, {left + way * .8f, 360});
    EXPECT_NEAR(slider->get(), 8, .01);
    EXPECT_GT(ear->heard.size(), 2u);
    EXPECT_EQ(released->heard, (Heard{slider->get()}));
    drag({left, 360}, {1200, 300});
    EXPECT_EQ(slider->get(), 10);
    slider->remove();

    ear->heard.clear();
    Ref<Switch> onOff = root()->add<Switch>()->pos(640, 200)->onChange({ear.get(), &Ear::state});
    tap(onOff.get());
    // The switch is on after the tap, so set(true) changes nothing; set(false) is told, unlike a
    // slider's set.
    onOff->set(true)->set(false);
    EXPECT_EQ(ear->heard, (Heard{1, 0}));
    onOff->remove();
}

} // namespace
} // namespace zk
