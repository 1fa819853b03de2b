/*
 * Scrolls, drags, taps and refills ListView widgets and checks where their rows end up on the
 * screen. open() puts a list in the scene and hands it a Filler, whose count() and fill() the list
 * calls back for its rows; tests that need columns, sideways rows, appended cells or delayed
 * filling build the list themselves. Places are compared through topOf() in screen coordinates
 * with y growing upward, so a later row has a smaller y. The fixture holds the list, the Filler
 * and the recorded scroll events, and TearDown() removes the list before the player is torn down.
 */
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "support/PlayerTest.h"

#include <algorithm>

namespace zk {
namespace {

constexpr Size View{400, 300};
constexpr Point Middle{640, 360};
// The view spans y 210 to 510: 360 plus half of 300 is its upper edge, and Top - View.height its
// lower one.
constexpr float Top = Middle.y + View.height / 2;

class WidgetsLists : public PlayerTest {
protected:
    struct Filler : Object {
        // Counts the rows built from nothing, not those filled again, so a test can tell how far
        // the list reuses them.
        int rows = 0, made = 0;
        std::vector<int> tapped;
        bool swallows = true, lengths = false;
        // Gives 30 to 119, from the index alone, so a row measures the same when it is loaded
        // again. Row 1 gets 30 + 37 = 67, row 3 gets 30 + 111 % 90 = 51.
        static float lengthOf(int index) { return 30 + float(index * 37 % 90); }
        int count() { return rows; }
        void fill(ListRow& row) {
            // Children are built once per row object, and a reused row gets just its length and
            // text anew. Hence swallows must be set before the list makes its rows.
            if (row.isNew()) {
                ++made;
                row.add<Label>("", 18.f)->name("text")->anchor(.5f, .5f)->pos(200, 15);
                auto* button = row.add<Button>("#common2plist/cm_but_jiahao_normal.png")
                                   ->size(60, 26)
                                   ->pos(40, 15)
                                   ->swallow(swallows);
                // The index is read when the tap comes, because the same row object may stand for
                // another index by then.
                button->onTap({this, [this, &row] { tapped.push_back(row.index()); }});
            }
            if (lengths) row.size(View.width, lengthOf(row.index()));
            row.child<Label>("text")->text("第" + std::to_string(row.index()) + "行");
        }
    };
    ListView* open(int rows, bool lengths = false) {
        // The count has to be in place before rows() hands over the callbacks, since the list may
        // ask for it at once.
        filler->rows = rows, filler->lengths = lengths;
        list = the<Scene>().root()->add<ListView>(View, 60.f)->pos(Middle);
        list->rows({filler.get(), &Filler::count}, {filler.get(), &Filler::fill});
        list->onScroll({filler.get(), [this](const ScrollView::Event& event) { events.push_back(event.kind); }});
        return list.get();
    }
    // The row must be loaded, as the pointer is used unchecked.
    float topOf(int index) { return list->row(index)->toScreen(Point{0, list->row(index)->height()}).y; }
    int heard(ScrollView::Event::Kind kind) { return int(std::count(events.begin(), events.end(), kind)); }
    // The loaded rows fill the view, one below the other, each with its own text.
    void expectWhole(const char* after) {
        auto rows = list->loadedRows();
        ASSERT_FALSE(rows.empty()) << after;
        // An edge of the view may stay uncovered only beyond row 1 or the last row, so a list
        // shorter than the view passes too.
        EXPECT_TRUE(rows.front()->index() == 1 || topOf(rows.front()->index()) >= Top) << after;
        EXPECT_TRUE(rows.back()->index() == filler->rows ||
                    topOf(rows.back()->index()) - rows.back()->height() <= Top - View.height)
            << after;
        for (std::size_t i = 0; i < rows.size(); ++i) {
            EXPECT_EQ(rows[i]->child<Label>("text")->text(), "第" + std::to_string(rows[i]->index()) + "行") << after;
            if (i == 0) continue;
            EXPECT_EQ(rows[i]->index(), rows[i - 1]->index() + 1) << after;
            EXPECT_NEAR(topOf(rows[i]->index()), topOf(rows[i - 1]->index()) - rows[i - 1]->height(), .1) << after;
        }
    }
    void TearDown() override {
        if (list) list->remove();
        list = nullptr;
        PlayerTest::TearDown();
    }
    Ref<Filler> filler = new Filler;
    Ref<ListView> list;
    std::vector<ScrollView::Event::Kind> events;
    using Taps = std::vector<int>;
};

TEST_F(WidgetsLists, LongListsHoldFewRows) {
    open(100000);
    expectWhole("open");
    list->toRow(50000);
    EXPECT_NEAR(topOf(50000), Top, .5);
    for (int i = 0; i < 40; ++i) {
        drag(Middle, Middle + Point{0, i % 8 ? 200.f : -280.f}, .05);
        expectWhole("a drag");
    }
    list->toEnd();
    ASSERT_TRUE(list->row(100000));
    EXPECT_NEAR(topOf(100000) - 60, Top - View.height, .5);
    // Five rows of 60 fill the view, six when its edges cut them. Twelve allows for spares, but
    // not for new rows at each drag or jump.
    EXPECT_LE(filler->made, 12);
    list->toRow(-3);
    EXPECT_NEAR(topOf(1), Top, .1);
}

TEST_F(WidgetsLists, RowsOfAnyLengthStandStillWhileOthersAreMeasured) {
    open(400, true);
    for (int start : {200, 7, 390, 400, 999, 1}) {
        list->reload(start);
        expectWhole("reload");
        if (start >= 390) continue; // the end comes first
        EXPECT_NEAR(topOf(start), Top, .1) << start;
    }
    EXPECT_NEAR(topOf(1), Top, .1);
    list->reload(300);
    for (int i = 0; i < 120; ++i) { // upward, where no row has been seen yet
        int seen = 0;
        // Picks the first row whose top isn't above the view. 0 can mean "none yet" because rows
        // count from 1.
        for (ListRow* row : list->loadedRows())
            if (!seen && topOf(row->index()) <= Top) seen = row->index();
        float before = topOf(seen);
        // Rows that come in above may be longer or shorter than the 60 given to the list. That
        // must not shift what is already visible: the chosen row goes down by 23 and no more.
        list->scroll(list->scroll() - Point{0, 23});
        ASSERT_TRUE(list->row(seen));
        ASSERT_NEAR(topOf(seen), before - 23, .1) << "row " << seen;
        expectWhole("upward");
    }
    list->toRow(150, .3f);
    wait(.5);
    EXPECT_NEAR(topOf(150), Top, .5);
    float place = list->scroll().y;
    list->reload();
    list->scroll({0, place});
    EXPECT_NEAR(topOf(150), Top, .5) << "the place from before a reload";
    // Rows 1 to 3 measure 67 + 104 + 51 = 222, less than the 300 of the view, so the list has to
    // come back to its start.
    filler->rows = 3;
    list->refresh();
    expectWhole("fewer rows");
    EXPECT_NEAR(topOf(1), Top, .1);
}

TEST_F(WidgetsLists, ButtonsInRowsLetDragsThrough) {
    for (bool swallows : {true, false}) {
        filler->tapped.clear();
        filler->swallows = swallows;
        events.clear();
        Taps rows;
        // The callback writes to a local of this pass, so the list is removed before the pass
        // ends.
        open(50)->onRowTap({filler.get(), [&](ListRow& row) { rows.push_back(row.index()); }});
        Point button = list->row(2)->toScreen(Point{40, 15});
        tapAt(button);
        EXPECT_EQ(filler->tapped, (Taps{2}));
        EXPECT_EQ(rows, swallows ? Taps{} : Taps{2});
        EXPECT_EQ(heard(ScrollView::Event::Clicked), swallows ? 0 : 1);
        // The drag starts on the button, yet it has to move the list and not count as a tap.
        drag(button, button + Point{0, 90}, .3);
        EXPECT_GT(list->scroll().y, 60);
        EXPECT_EQ(heard(ScrollView::Event::ScrollEnd), 0);
        // It is still on its way: a finger only stops it.
        tapAt(list->row(5)->toScreen(Point{40, 15}));
        float caught = list->scroll().y;
        wait(.5);
        EXPECT_EQ(list->scroll().y, caught);
        EXPECT_EQ(filler->tapped, (Taps{2}));
        EXPECT_EQ(heard(ScrollView::Event::ScrollEnd), 1);
        tapAt(list->row(5)->toScreen(Point{200, 15}));
        EXPECT_EQ(rows.back(), 5);
        list->remove();
    }
}

TEST_F(WidgetsLists, ReloadUnderTheFingerKeepsTheTap) {
    open(50);
    Point button = list->row(3)->toScreen(Point{40, 15});
    press(button);
    list->reload();
    frame();
    release(button);
    EXPECT_EQ(filler->tapped, (Taps{3}));
}

TEST_F(WidgetsLists, EndsSpringBackUnlessToldOtherwise) {
    open(20);
    press(Middle);
    the<Scene>().touch(TouchEvent::Moved, Middle - Point{0, 100});
    float pulled = list->scroll().y;
    EXPECT_LT(pulled, -20);
    the<Scene>().touch(TouchEvent::Began, {700, 300}, 2); // another finger changes nothing
    the<Scene>().touch(TouchEvent::Moved, {700, 420}, 2);
    the<Scene>().touch(TouchEvent::Ended, {700, 420}, 2);
    EXPECT_EQ(list->scroll().y, pulled);
    release(Middle - Point{0, 100});
    wait(1);
    EXPECT_EQ(list->scroll().y, 0);
    EXPECT_EQ(heard(ScrollView::Event::ScrollEnd), 1);
    list->bounces(false);
    drag(Middle, Middle - Point{0, 100});
    EXPECT_EQ(list->scroll().y, 0);
    wait(1);
    list->scroll({0, -50});
    wait(.5);
    EXPECT_EQ(list->scroll().y, -50) << "taken as given";
    EXPECT_EQ(list->clampScroll()->scroll().y, 0);

    list->onScroll({filler.get(), [this](const ScrollView::Event& event) {
                        // 20 rows of 60 could scroll to 900, so the stop at 120 comes from here.
                        // Once 120 is set the comparison is false, and a Moved caused by this call
                        // would not set it again.
                        if (event.kind == ScrollView::Event::Moved && list->scroll().y > 120) list->scroll({0, 120});
                    }});
    drag(Middle, Middle + Point{0, 200}, .1);
    wait(1);
    EXPECT_EQ(list->scroll().y, 120) << "a limit that a caller sets holds for the throw too";
}

TEST_F(WidgetsLists, WheelMovesByItsWay) {
    open(50);
    the<Scene>().wheel(Middle, 0, 60);
    wait(1);
    EXPECT_NEAR(list->scroll().y, 60, 1);
}

TEST_F(WidgetsLists, RowsStandInColumnsOrSideBySide) {
    filler->rows = 11;
    list = the<Scene>().root()->add<ListView>(View, 60.f)->pos(Middle);
    list->columns(2)->rows({filler.get(), &Filler::count}, {filler.get(), &Filler::fill});
    // Eleven rows in two columns make six lines. Row 4 is the right one of the second line, hence
    // x = 400 / 2 and y = -2 * 60.
    EXPECT_EQ(list->contentExtent().height, 6 * 60);
    EXPECT_EQ(list->row(4)->pos(), (Point{200, -120}));
    list->remove();
    list = the<Scene>().root()->add<ListView>(View, 150.f, ScrollView::Horizontal)->pos(Middle);
    list->rows({filler.get(), &Filler::count}, {filler.get(), &Filler::fill});
    EXPECT_LT(list->loadedRows().size(), 6u);
    drag(Middle, Middle + Point{-300, 40}, .3);
    wait(2);
    EXPECT_GT(list->scroll().x, 300);
    EXPECT_EQ(list->scroll().y, 0);
    list->toEnd();
    EXPECT_EQ(list->scroll().x, 11 * 150 - View.width);
}

TEST_F(WidgetsLists, RowsAreAppendedTakenOutAndPutBack) {
    list = the<Scene>().root()->add<ListView>(View, 60.f)->pos(Middle);
    list->gap(5)->align(1, .5f);
    auto order = [&] {
        std::string all;
        for (ListRow* row : list->loadedRows()) all += row->children()[0]->name();
        return all;
    };
    for (std::string name : {"a", "b", "c", "d", "e", "f"}) {
        Ref<Node> cell = new Node;
        cell->size(100, 40)->name(name);
        list->append(cell.get(), {View.width, name == "b" ? 120.f : 80.f});
    }
    EXPECT_NEAR(topOf(3), Top - 80 - 120 - 10, .1);
    // Right-aligned and halfway up: 400 - 100 = 300 and (120 - 40) / 2 = 40.
    EXPECT_EQ(list->row(2)->children()[0]->pos(), (Point{300, 40}));
    EXPECT_EQ(list->contentExtent().height, 5 * 80 + 120 + 25);
    Ref<ListRow> kept = list->takeOut(2);
    // Without b the order is a, c, d, e, f, so 4 is e. There is no row 9, and asking for it
    // changes nothing.
    list->removeRow(4)->removeRow(9);
    EXPECT_EQ(order(), "acdf");
    EXPECT_NEAR(topOf(2), Top - 85, .1);
    list->append(kept.get());
    EXPECT_EQ(order(), "acdfb");
    EXPECT_EQ(kept->index(), 5);
    list->row(1)->size(View.width, 30);
    list->reload();
    EXPECT_NEAR(topOf(2), Top - 35, .1);
    list->removeAllRows();
    EXPECT_EQ(list->contentExtent().height, 0);
}

TEST_F(WidgetsLists, RowsMayBeFilledLater) {
    filler->rows = 30, filler->lengths = true;
    list = the<Scene>().root()->add<ListView>(View, 60.f)->pos(Middle);
    // The delay is set before rows(), which would otherwise fill the visible rows at once.
    list->delayCreate()->rows({filler.get(), &Filler::count}, {filler.get(), &Filler::fill});
    for (int made : {0, 1, 1, 2}) {
        frame();
        EXPECT_EQ(filler->made, made) << "one every second frame";
    }
    list->toRow(10);
    wait(.1);
    EXPECT_EQ(filler->made, 5);
    wait(1);
    expectWhole("all frames");
    EXPECT_NEAR(topOf(10), Top, .1);
    // Another source on the same list gets rows of its own.
    int fresh = 0;
    // Without the delay both rows are filled inside this call, so no frame is needed before the
    // check.
    list->delayCreate(false)->rows({filler.get(), [] { return 2; }},
                                   {filler.get(), [&](ListRow& row) { fresh += row.isNew(); }});
    EXPECT_EQ(fresh, 2);
}

} // namespace
} // namespace zk
