/*
 * Checks the single-line edit box: the order of its calls, what it accepts as input, and when
 * typing begins and ends. Most tests read one log, to which the four handlers set in the
 * constructor append, so a missing, doubled or misplaced call shows as a different string. Input
 * is given directly through insertText, deleteBackward, setComposition and confirm.
 */
#include "engine/EditBox.h"
#include "support/PlayerTest.h"

namespace zk {
namespace {

class TextTyping : public PlayerTest {
protected:
    TextTyping() {
        box = add({640, 360});
        box->onBegin({holder.get(), [this] { log += "began "; }})
            ->onChange({holder.get(), [this] { log += "changed:" + box->text() + " "; }})
            ->onReturn({holder.get(), [this] { log += "return:" + box->text() + " "; }})
            ->onEnd({holder.get(), [this] { log += "ended:" + box->text(); }});
    }
    // Removing a focused box calls onEnd, which writes to the log. It is therefore removed here,
    // while the log and the holder of the handlers still exist.
    void TearDown() override {
        box->remove();
        box = nullptr;
        PlayerTest::TearDown();
    }
    static EditBox* add(Point at) { return the<Scene>().root()->add<EditBox>(Size{200, 40})->pos(at); }

    struct Holder : Object {};
    Ref<Holder> holder = new Holder;
    Ref<EditBox> box;
    std::string log;
};

TEST_F(TextTyping, TellsEachStepInOrder) {
    box->setText("旧");
    tap(box.get());
    EXPECT_EQ(EditBox::focused(), box.get());
    box->deleteBackward();
    box->deleteBackward(); // nothing is left to delete
    box->insertText("云\n中");
    box->confirm();
    // The first deletion empties the box and is told as "changed:" without text, the second
    // changes nothing and is silent. The line break is dropped, and the two signs around it arrive
    // as one change.
    EXPECT_EQ(log, "began changed: changed:云中 return:云中 ended:云中");
    EXPECT_FALSE(EditBox::focused());
}

TEST_F(TextTyping, ItsTextMayBeSetInItsOwnCalls) {
    box->onBegin({holder.get(), [this] { box->setText("满"); }})
        ->onChange({holder.get(), [this] { box->setText(box->text() + "!"); }})
        ->onReturn({holder.get(), [this] { log = box->text(); }})
        ->onEnd({holder.get(), [this] { box->setText(""); }});
    box->focus();
    box->insertText("月");
    box->confirm();
    EXPECT_EQ(log, "满月!");
    EXPECT_EQ(box->text(), "");
}

TEST_F(TextTyping, ChangesMayBeToldOnceAtTheEnd) {
    box->changeOnConfirm();
    box->focus();
    box->insertText("sp 5");
    box->deleteBackward();
    box->insertText("6");
    EXPECT_EQ(log, "began ");
    box->confirm();
    EXPECT_EQ(log, "began changed:sp 6 return:sp 6 ended:sp 6");
}

TEST_F(TextTyping, TakesOnlyWhatFits) {
    // The limit counts signs, not bytes, and 0 means none; broken bytes count one by one. Digits
    // are picked out before the limit applies, so "a1b2c3" with a limit of 2 gives "12". The
    // Arabic digit isn't taken, and neither are control characters.
    struct {
        bool digits;
        int limit;
        std::string_view typed, taken;
    } cases[] = {
        {false, 3, "云中客来", "云中客"}, {false, 0, "一\t二\x7F三", "一二三"}, {true, 0, "1a二2٣", "12"},
        {true, 2, "a1b2c3", "12"},        {false, 3, "a\xE4\xB8", "a\xE4\xB8"},
    };
    for (auto& [digits, limit, typed, taken] : cases) {
        EditBox* other = add({300, 200})->digitsOnly(digits)->limit(limit);
        other->insertText(typed);
        other->insertText("");
        EXPECT_EQ(other->text(), taken);
        other->remove();
    }
}

TEST_F(TextTyping, EndsWithATouchBesideTheBoxOrWithItsScreen) {
    EditBox* other = add({640, 200});
    box->focus();
    box->insertText("a");
    tap(other);
    EXPECT_EQ(log, "began changed:a ended:a") << "one box types at a time";
    EXPECT_EQ(EditBox::focused(), other);
    press(other->toScreen({5, 5}));
    EXPECT_EQ(EditBox::focused(), other);
    release({0, 0});
    tapAt({10, 10});
    EXPECT_FALSE(EditBox::focused());
    log.clear();
    box->focus();
    box->remove();
    EXPECT_EQ(log, "began ended:a");
    EXPECT_FALSE(EditBox::focused());
    box->focus(); // nobody could see it
    EXPECT_FALSE(EditBox::focused());
}

TEST_F(TextTyping, KeysBelongToWhatIsBeingComposed) {
    box->focus();
    box->insertText("云");
    box->setComposition("zhong");
    // While something is being composed, neither deleting nor confirming reaches the box: 云 stays,
    // and so does the focus. The finished sign then replaces the composition.
    box->deleteBackward();
    box->confirm();
    EXPECT_TRUE(sees("zhong"));
    EXPECT_EQ(EditBox::focused(), box.get());
    box->insertText("中");
    EXPECT_FALSE(sees("zhong"));
    EXPECT_EQ(box->text(), "云中");
}

TEST_F(TextTyping, TheCaretBlinksWithoutFramesOfItsOwn) {
    auto caret = [this] { return box->children().back()->visible(); };
    EXPECT_FALSE(caret());
    bool moved = the<Scene>().isMoving();
    box->focus();
    EXPECT_EQ(the<Scene>().isMoving(), moved);
    std::string seen;
    // A quarter of a second puts each look into the middle of a half-second phase: at .25 and 1.25
    // the caret shows, at .75 and 1.75 it doesn't.
    wait(.25);
    for (int i = 0; i < 4; ++i) {
        box->blink();
        seen += caret() ? "|" : ".";
        wait(.5);
    }
    EXPECT_EQ(seen, "|.|.");
    box->blur();
    EXPECT_FALSE(caret());
}

} // namespace
} // namespace zk
