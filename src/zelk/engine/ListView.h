#pragma once
#include "engine/RowLengths.h"
#include "engine/ScrollView.h"

#include <deque>
#include <functional>
#include <map>

namespace zk {

// A row of a list. It is reused for other entries: whoever fills it asks isNew() to build its parts once, and then
// refreshes all that differs.
class ListRow : public NodeOf<ListRow> {
public:
    int index() const { return _index; } // from 1
    bool isNew() const { return _isNew; }

private:
    friend class ListView;
    int _index = 0;
    bool _isNew = true, _isStale = false; // a stale one is filled again where it stands
};

// A list of rows, from above downward or from left to right. Either rows are appended one by one, or they are made only
// when they come into view, and reused:
//
//     _list = add<ListView>(Size{400, 300}, 60)->rows({this, &MailPage::mailCount}, {this, &MailPage::fillRow});
//     _list->show(_folder); // whenever an answer comes or another folder is chosen: fills the rows anew
class ListView : public NodeOf<ListView, ScrollView> {
public:
    // `rowLength` is what a row takes along the list until it says otherwise.
    explicit ListView(Size view, float rowLength = 60, Direction direction = Vertical);

    ListView* rows(Callback<int()> count, Callback<void(ListRow& row)> fill); // and shows the first
    ListView* columns(int count);                                             // so many entries side by side
    ListView* gap(float between);
    ListView* margins(float before, float after);
    ListView* preload(float length); // rows are made that far beyond the view
    ListView*
    delayCreate(bool to = true); // new rows are filled one every second frame, so that a long list opens at once
    // Asks for the number of rows again and fills them anew; the start row stands first. Rows that were appended are
    // laid out by the sizes that they have now. Where the view has another size than before, rows are made anew.
    ListView* reload(int startRow = 1);
    ListView* refresh(); // fills all rows anew where they stand, also when their number has changed
    ListView* toRow(int index, float time = 0);
    int count() const;
    ListRow* row(int index) const; // when it is loaded
    std::vector<ListRow*> loadedRows() const;

    // One by one. A row is as long as its node's size says.
    ListRow* append(Node* node, Size size = {});
    ListRow* append(ListRow* row);   // one that was taken out
    Ref<ListRow> takeOut(int index); // and keeps its content and handlers
    ListView* removeRow(int index);  // for good
    ListView* align(float x,
                    float y);  // of what is appended in a larger row: 0 left or at the bottom, 1 right or at the top
    ListView* removeAllRows(); // show() then tells what has come in their place

    ListView* onRowTap(Callback<void(ListRow& row, Point at)> handler);

    Size contentExtent() const override;

protected:
    void scrolled() override;
    void filled(bool isOther) override { isOther ? reload() : refresh(); }
    void clicked(Point screen) override;

    void resized() override;
    void update(float dt) override;

private:
    float startOf(int line) const; // where a line of rows begins
    int lineAt(float place) const;
    int lines() const { return (count() + _columns - 1) / _columns; }
    bool isVertical() const { return _direction == Vertical; }
    float along(Point way) const { return isVertical() ? way.y : way.x; }
    Point pointAt(float place) const { return isVertical() ? Point{0, place} : Point{place, 0}; }
    Size rowSize() const; // until a row says otherwise
    Point pointOf(int index) const;
    void forget();
    void load();
    bool loadAround(float place);
    void measure(ListRow& row);
    void placeRow(ListRow& row);
    void showRow(int index);
    void fillRow(ListRow& row);
    void fillNext();
    void recycle(int index);
    void number(int first);

    RowLengths _lengths;
    float _gap = 0, _before = 0, _after = 0, _preload = 100;
    int _columns = 1, _goalRow = 0; // that it glides to
    Point _align{-1, -1};           // none told
    mutable int _count = -1;        // asked once a reload
    std::map<int, Ref<ListRow>> _loaded;
    std::vector<Ref<ListRow>> _spare;
    Callback<int()> _countRows;
    Callback<void(ListRow&)> _fill;
    Callback<void(ListRow&, Point)> _onRowTap;
    std::deque<Ref<ListRow>> _toFill;
    bool _loading = false, _delayed = false, _armed = false, _resized = false;
};

} // namespace zk
