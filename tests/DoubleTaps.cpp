/*
 * Taps buttons in quick succession and checks which taps count: one that follows at once must not
 * press what the tap before it has just changed or uncovered. Each button appends its text to
 * `pressed`, so one string tells who was pressed and in which order. Through onPressed a case
 * changes the stage from within the first tap, before the second arrives.
 */
#include "engine/Button.h"
#include "engine/ListView.h"
#include "engine/Scene.h"
#include "module/util/UIUtil.h"
#include "support/PlayerTest.h"

namespace zk {
namespace {

// A second tap, sooner than anybody can have seen what the first one has changed.
class DoubleTaps : public PlayerTest {
protected:
    void TearDown() override {
        // A Ref keeps its node alive, so it is let go before the base class tidies up.
        _stage = nullptr;
        PlayerTest::TearDown();
    }
    Node* stage() {
        if (!_stage) _stage = the<Scene>().root()->add<Node>()->pos(640, 360);
        return _stage.get();
    }
    Button* add(std::string_view text, Point at = {}) {
        auto* button = stage()->add<Button>(UIUtil::BLUE, text)->pos(at);
        // The name is copied, since `text` is only a view and the tap comes later.
        return button->onTap({button, [this, name = std::string(text)](Button* target) {
                                  pressed += name;
                                  if (onPressed) onPressed(target);
                              }});
    }
    // `at` counts from the stage, not from the screen's corner.
    void tapFast(Point at = {}) {
        press(stage()->toScreen(at));
        frame();
        release(stage()->toScreen(at));
        wait(.1);
    }
    std::string pressed;
    std::function<void(Button*)> onPressed;

private:
    Ref<Node> _stage;
};

TEST_F(DoubleTaps, PressOnlyWhatHasBeenSeen) {
    Button* other = nullptr;
    // Each case gets two fast taps and, after a pause, a third. "AB" means that the second was
    // dropped, and the third pressed B, by then long in sight.
    struct {
        const char* when;
        std::function<void(Button*)> changes;
        const char* pressed;
    } cases[] = {{"nothing changes", {}, "AAA"},
                 {"another one comes above it", [&](Button*) { add("B"); }, "AB"},
                 {"it goes, and another one lay below", [](Button* target) { target->remove(); }, "A0"},
                 {"it is hidden", [](Button* target) { target->visible(false); }, "A0"},
                 {"it takes no more touches", [](Button* target) { target->touchable(false); }, "A0"},
                 {"the next one moves up",
                  [&](Button* target) {
                      // Taps land at 0: A goes from 0 to 100 and C from -100 to 0, right under the
                      // finger.
                      target->y(target->y() + 100);
                      other->y(other->y() + 100);
                  },
                  "AC"},
                 {"it means something else now", [](Button*) { the<Scene>().swallowSecondTap(); }, "AA"}};
    for (auto& [when, changes, expected] : cases) {
        stage()->removeChildren();
        pressed.clear();
        onPressed = {};
        // Later children lie on top, so "0" is reached only once A is out of the way.
        add("0");
        other = add("C", {0, -100});
        add("A");
        onPressed = [&, change = changes](Button* target) {
            // True after the first press only, so the change happens once in a case.
            if (pressed == "A" && change) change(target);
        };
        tapFast();
        tapFast();
        wait(.2);
        tapFast();
        EXPECT_EQ(pressed, expected) << when;
        wait(.4);
    }
}

TEST_F(DoubleTaps, PressNothingThatComesWithTheAnswer) {
    add("A");
    tapFast();
    // Added by the test and not by A's own callback, as when an answer arrives between two taps.
    add("B");
    tapFast();
    EXPECT_EQ(pressed, "A");
    wait(.2);
    tapFast();
    EXPECT_EQ(pressed, "AB");
}

TEST_F(DoubleTaps, LeaveQuickTapsAlone) {
    add("A");
    auto* small = add("B", {0, 30})->size(100, 20);
    auto* watcher = stage()->add<Node>()->size(2000, 2000)->anchor(.5f, .5f);
    // It covers both buttons but returns false, so the touches go on to them.
    watcher->onTouch({watcher, [](const TouchEvent&) { return false; }});
    tapFast({0, 5});
    tapFast({0, 30});
    tapFast({0, 5});
    EXPECT_EQ(pressed, "ABA") << "one after another, close together";
    watcher->remove();
    tapFast({0, 5});
    EXPECT_EQ(pressed, "ABAA") << "what only watched has gone";
    small->remove();
    tapFast({0, 5});
    EXPECT_EQ(pressed, "ABAAA") << "and what lay beside it";
}

TEST_F(DoubleTaps, LetAListBeFlickedOnAndOn) {
    auto* list = stage()->add<ListView>(Size{400, 300}, 60)->anchor(.5f, .5f);
    list->rows({list, [] { return 200; }},
               {list, [](ListRow& row) {
                    // Rows are used again, so the button is added only to a new one. As it doesn't
                    // swallow, a drag that starts on it still moves the list.
                    if (row.isNew()) row.add<Button>(UIUtil::BLUE)->size(300, 50)->swallow(false)->pos(200, 30);
                }});
    frame();
    // From -100 the finger goes up to 50, inside a list that reaches from -150 to 150.
    Point from = stage()->toScreen({0, -100});
    for (int times = 0; times < 4; ++times) {
        float before = list->scroll().y;
        drag(from, from + Point{0, 150}, .1);
        EXPECT_GT(list->scroll().y, before + 100) << times;
    }
}

} // namespace
} // namespace zk
