/*
 * Checks how buttons, check boxes, tab groups, clipped areas and progress timers answer to taps
 * and to calls from code. The fixture puts its own stage node at a fixed screen point, and the
 * tests hang their widgets there and touch that point or one beside it. Callbacks count or append
 * letters to a string, so both the number and the order of events can be compared. Several checks
 * separate what a finger causes from what code sets, as the two are not always told alike.
 */
#include "engine/Button.h"
#include "engine/CheckBox.h"
#include "engine/Clip.h"
#include "engine/ProgressTimer.h"
#include "engine/ScrollView.h"
#include "support/PlayerTest.h"

namespace zk {
namespace {

constexpr std::string_view Picture = "#common2plist/cm_but_lanse_normal.png";
// Screen point of the stage's origin: a button added without a position lies under a tap here.
constexpr Point Middle{640, 360};

class WidgetsButtons : public PlayerTest {
protected:
    WidgetsButtons() { stage->pos(Middle), the<Scene>().root()->addChild(stage.get()); }
    // The stage is taken out of the scene and released before the base class tears down; owner
    // stays until the fixture itself is destroyed.
    void TearDown() override {
        stage->remove();
        stage = nullptr;
        PlayerTest::TearDown();
    }
    struct Owner : Object {};
    Ref<Owner> owner = new Owner;
    Ref<Node> stage = new Node;
};

TEST_F(WidgetsButtons, WhoGetsATap) {
    // clicks counts taps that reach the button, below those that reach the node under it. Both are
    // 0 when the button swallows a tap without acting on it: a disabled button does so, one with
    // touch switched off lets the tap through.
    struct Case {
        const char* what;
        void (*set)(Button&);
        int clicks, below;
    } cases[] = {
        {"plain", [](Button&) {}, 1, 0},
        {"grey is only a look", [](Button& button) { button.grey(true); }, 1, 0},
        {"grey locks", [](Button& button) { button.greyLocks()->grey(true); }, 0, 0},
        {"disabled", [](Button& button) { button.enabled(false); }, 0, 0},
        {"touch switched off", [](Button& button) { button.touchable(false); }, 0, 1},
        {"swallows nothing", [](Button& button) { button.swallow(false); }, 1, 1},
        {"invisible", [](Button& button) { button.visible(false); }, 0, 1},
        {"transparent", [](Button& button) { button.opacity(0); }, 1, 0},
        {"beside its circle", [](Button& button) { button.hitCircle(10)->x(30); }, 0, 1},
        {"on its icon",
         [](Button& button) {
             // The touch area is now the child, not the button. Moving the button 30 to the left
             // puts the tap 30 further right inside it, on the icon; the next case leaves out the
             // move and misses.
             button.hitChild(button.add<Node>()->size(20, 20)->pos(90, 20));
             button.x(-30);
         },
         1, 0},
        {"beside its icon", [](Button& button) { button.hitChild(button.add<Node>()->size(20, 20)->pos(90, 20)); }, 0,
         1},
    };
    for (const Case& c : cases) {
        int clicks = 0, below = 0;
        // Added before the button, so it lies beneath, and larger than it, so a tap let through
        // always has something to hit.
        auto* under = stage->add<Node>()->size(300, 200)->anchor(.5f, .5f)->onTap({owner.get(), [&] { ++below; }});
        auto* button = stage->add<Button>(Picture, "确定")->size(140, 56)->onTap({owner.get(), [&] { ++clicks; }});
        c.set(*button);
        tapAt(Middle);
        EXPECT_EQ(clicks, c.clicks) << c.what;
        EXPECT_EQ(below, c.below) << c.what;
        // Both nodes go after each case; otherwise the next tap could land on widgets left from
        // this one.
        button->remove();
        under->remove();
    }
}

TEST_F(WidgetsButtons, ClicksKeepTheirIntervalAndEndOnTheButton) {
    int clicks = 0;
    std::string phases;
    auto* button =
        stage->add<Button>(Picture)->size(140, 56)->clickInterval(500)->onTap({owner.get(), [&] { ++clicks; }});
    button->onPress({owner.get(), [&] { phases += "p"; }})->onRelease({owner.get(), [&] { phases += "r"; }});
    // Taps come at about 0, .2, .4, .6 and .8 seconds. With an interval of .5 the first and the
    // fourth count; if dropped taps restarted the interval, only the first would.
    for (int i = 0; i < 5; ++i) {
        tap(button);
        wait(.2);
    }
    EXPECT_EQ(clicks, 2) << "a dropped click doesn't start the interval again";
    wait(.5);
    button->click();
    EXPECT_EQ(clicks, 3);
    wait(.5);
    phases.clear();
    // The finger goes up 200 to the right, outside the 140 wide button: press and release are both
    // told, but no click.
    drag(Middle, Middle + Point{200, 0});
    EXPECT_EQ(clicks, 3);
    EXPECT_EQ(phases, "pr");
    button->enabled(false);
    // The button is enabled again before the finger goes up, yet the release is not told either,
    // because the press never took hold.
    press(Middle);
    button->enabled(true);
    release(Middle);
    EXPECT_EQ(clicks, 3) << "a press on a disabled button is none";
    EXPECT_EQ(phases, "pr");
}

TEST_F(WidgetsButtons, LabelsFollowTheState) {
    auto* button = stage->add<Button>(Picture, "领取")->size(140, 56)->stateLabel(Button::Pressed, "松开");
    press(Middle);
    EXPECT_TRUE(sees("松开") && !sees("领取"));
    release(Middle);
    EXPECT_TRUE(sees("领取") && !sees("松开"));
    button->enabled(false);
    EXPECT_TRUE(sees("松开")) << "a disabled button looks pressed until told otherwise";
    button->stateLabel(Button::Disabled, "已领取");
    EXPECT_TRUE(sees("已领取") && !sees("松开"));
    button->enabled(true);
    press(Middle);
    // The button leaves the stage while pressed and no release follows, so the pressed state has
    // to be dropped by the time it is back.
    button->detach();
    stage->addChild(button);
    EXPECT_TRUE(sees("领取")) << "whoever comes back is not held any more";
}

TEST_F(WidgetsButtons, CheckBoxesTellEveryChange) {
    std::string told;
    // Declared ahead of its creation because the first box's callback uses it; it is set before
    // any tap can run that callback.
    CheckBox* second = nullptr;
    auto* first = stage
                      ->add<CheckBox>(ButtonImages{"#common2plist/tongyong_gouxuankuang.png"},
                                      ButtonImages{"#common2plist/tongyong_gouxuan.png"}, "自动使用")
                      ->pos(-100, 0);
    second =
        stage
            ->add<CheckBox>("#common2plist/tongyong_gouxuankuang.png", "#common2plist/tongyong_gouxuan.png", "不再提示")
            ->pos(100, 0);
    // Each box switches the other to its opposite. This ends because setting a value that a box
    // already has tells nothing.
    first->onChange({owner.get(), [&](bool on) {
                         told += on ? "A" : "a";
                         second->selected(!on);
                     }});
    second->onChange({owner.get(), [&](bool on) {
                          told += on ? "B" : "b";
                          first->selected(!on);
                      }});
    // The first tap tells A only. The second tells B and turns the first box off, which tells a;
    // that callback sets the second to on, which it already is.
    tap("自动使用");
    tap("不再提示");
    EXPECT_EQ(told, "ABa") << "the second was off when the first one was chosen";
    second->selected(true);
    EXPECT_EQ(told, "ABa");
    first->enabled(false);
    tap(first);
    EXPECT_FALSE(first->selected());
}

TEST_F(WidgetsButtons, GroupsTellTapsOnly) {
    std::vector<int> told;
    auto* tabs = stage->add<TabGroup>(std::vector<std::string>{"全部", "装备", "材料"},
                                      TabGroupLook{.off = Picture, .on = Picture, .inRow = true, .tabSize = {110, 46}},
                                      Callback<void(int)>(owner.get(), [&](int index) { told.push_back(index); }));
    // A choice made by code is not told, while tapping the chosen tab again is, so only the two
    // taps are in the list. Tabs count from 1.
    tabs->select(2);
    tap("材料");
    tap("材料");
    EXPECT_EQ(told, (std::vector{3, 3}));
    EXPECT_TRUE(tabs->tab(3)->selected());
    EXPECT_FALSE(tabs->tab(2)->selected());
    // Switching a single tab on moves the whole group: the tab chosen before goes off, and again
    // nothing is told.
    tabs->tab(1)->selected(true);
    EXPECT_EQ(tabs->selected(), 1);
    EXPECT_FALSE(tabs->tab(3)->selected());
    EXPECT_EQ(told.size(), 2u);
}

TEST_F(WidgetsButtons, WindowsLetInOnlyWhatTheyShow) {
    int clicks = 0;
    auto* clip = stage->add<ClipNode>(Size{200, 100});
    clip->add<Button>(Picture)->size(100, 50)->pos(150, 50)->onTap({owner.get(), [&] { ++clicks; }});
    tapAt(Middle + Point{150, 50});
    // The button reaches across the new right edge at 120: the tap at 150 is now cut off, the one
    // at 110 still counts. With the tap before the cut that makes two.
    clip->window({0, 0, 120, 100});
    tapAt(Middle + Point{150, 50});
    tapAt(Middle + Point{110, 50});
    EXPECT_EQ(clicks, 2);

    // What a scroll view inside another one holds doesn't make the outer one longer.
    auto* outer = stage->add<ScrollView>(Size{300, 200});
    auto* inner = outer->content()->add<ScrollView>(Size{300, 150})->anchor(0, 1);
    inner->content()->add<Node>()->size(300, 5000)->anchor(0, 1);
    // The inner view is 150 high and fits into 200, so the outer one has nowhere to go. The inner
    // one can move by 5000 - 150 = 4850.
    EXPECT_EQ(outer->range().y, 0);
    EXPECT_EQ(inner->range().y, 4850);
}

TEST_F(WidgetsButtons, OfTwoRunsTheLaterDecides) {
    std::string ended;
    auto* timer = stage->add<ProgressTimer>("image/zhujiemian_jinengcd.png");
    timer->run(1, 100, 0, {owner.get(), [&] { ended += "a"; }});
    wait(.5);
    EXPECT_NEAR(timer->percent(), 50, 3);
    // Starts halfway through the first run, from 20 to 80 in .3 seconds. The first run must
    // neither pull the value on to 0 nor call its end callback.
    timer->run(.3f, 20, 80, {owner.get(), [&] { ended += "b"; }});
    wait(1);
    EXPECT_EQ(timer->percent(), 80);
    EXPECT_EQ(ended, "b");
    // Values above 100 are capped.
    EXPECT_EQ(timer->percent(10000)->percent(), 100);
}

} // namespace
} // namespace zk
