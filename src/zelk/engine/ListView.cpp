/*
 * Shows rows in a scrolling view, either appended ones, which all stay in _loaded, or rows from a
 * source, of which only those near the view exist. For a source, load() finds the lines around the
 * scroll position, moves rows that left to _spare and fills those that came. Lengths are guesses
 * until a row is measured, so load() repeats and corrects the scroll position until nothing
 * changes. Rows count from 1, lines from 0, and a line holds _columns rows. Code that changes the
 * number of rows must set _count to -1 and resize _lengths.
 */
#include "engine/ListView.h"

#include <algorithm>
#include <cmath>

namespace zk {
namespace {

constexpr int MostRounds = 12; // of loading, while rows turn out other than thought

} // namespace

// At least 1, because lines without length would never reach the end of the view, and loading
// would make every row.
ListView::ListView(Size view, float rowLength, Direction direction)
    : NodeOf(view, direction), _lengths(std::max(1.f, rowLength)) {}

ListView* ListView::rows(Callback<int()> count, Callback<void(ListRow&)> fill) {
    forget(); // what another source has filled doesn't fit this one
    _countRows = std::move(count);
    _fill = std::move(fill);
    return reload();
}

// These setters only store their value; rows already placed don't move until the next layout.
ListView* ListView::columns(int count) { return _columns = std::max(1, count), this; }
ListView* ListView::gap(float between) { return _gap = between, this; }
ListView* ListView::margins(float before, float after) { return _before = before, _after = after, this; }
ListView* ListView::preload(float length) { return _preload = length, this; }
ListView* ListView::align(float x, float y) { return _align = {x, y}, this; }
ListView* ListView::delayCreate(bool to) { return _delayed = to, this; }
ListView* ListView::onRowTap(Callback<void(ListRow&, Point)> handler) { return _onRowTap = std::move(handler), this; }

// ---- where rows stand

int ListView::count() const {
    // -1 means not asked yet. The answer is kept, as loading needs it for every row it looks at.
    if (_count < 0) _count = _countRows ? std::max(0, _countRows()) : int(_loaded.size());
    return _count;
}

float ListView::startOf(int line) const { return _before + _lengths.before(line) + float(line) * _gap; }

int ListView::lineAt(float place) const {
    // Searches for the last line that starts at or before the place; a place before all lines
    // gives 0. The middle is rounded up because low = middle must advance: between 3 and 4,
    // rounding down would try 3 forever.
    int low = 0, high = std::max(0, lines() - 1);
    while (low < high) {
        int middle = (low + high + 1) / 2;
        if (startOf(middle) <= place) low = middle;
        else high = middle - 1;
    }
    return low;
}

Size ListView::rowSize() const {
    return isVertical() ? Size{width() / float(_columns), _lengths.usual()}
                        : Size{_lengths.usual(), height() / float(_columns)};
}

Size ListView::contentExtent() const {
    // startOf(lines()) counts a gap after the last line too, which is taken off again.
    float length = lines() ? startOf(lines()) - _gap + _after : 0;
    return isVertical() ? Size{width(), length} : Size{length, height()};
}

// The first row of a line tells the length of the whole line.
void ListView::measure(ListRow& row) {
    float length = isVertical() ? row.height() : row.width();
    if (length > 0 && (row._index - 1) % _columns == 0) _lengths.set((row._index - 1) / _columns, length);
}

void ListView::placeRow(ListRow& row) {
    int line = (row._index - 1) / _columns, column = (row._index - 1) % _columns;
    float across = (isVertical() ? width() : height()) / float(_columns), start = startOf(line);
    // The content runs downward from 0, so y is negative: a row of height 60 whose line starts at
    // 140 gets y -200.
    if (isVertical()) row.pos(across * float(column), -start - (row.height() > 0 ? row.height() : _lengths.usual()));
    else row.pos(start, -across * float(column + 1));
}

// ---- rows that are made when they come into view

void ListView::forget() {
    // _loaded is emptied before the first row is removed, so nothing that this sets off can
    // disturb the loop.
    for (auto& [index, row] : std::exchange(_loaded, {})) row->remove();
    _spare.clear();
    _toFill.clear();
    _lengths.clear();
    _count = -1;
}

void ListView::resized() {
    // Remembered for the next reload(), which then drops the rows made for the old size.
    _resized = true;
    _count = -1; // the page may have other rows already
    _lengths.resize(lines());
    ScrollView::resized();
    load();
}

ListView* ListView::reload(int startRow) {
    stopScrolling();
    if (std::exchange(_resized, false) && _fill) forget();
    _count = -1;
    _lengths.resize(lines());
    for (auto& [index, row] : _loaded) {
        row->_isStale = bool(_fill);
        if (!_fill) measure(*row);
    }
    // A second pass, since a place depends on the lengths of all lines before it.
    if (!_fill)
        for (auto& [index, row] : _loaded) placeRow(*row);
    return toRow(startRow);
}

ListView* ListView::refresh() {
    _count = -1;
    _lengths.resize(lines());
    for (auto& [index, row] : _loaded) row->_isStale = bool(_fill);
    clampScroll();
    return this;
}

Point ListView::pointOf(int index) const {
    // Row 1 goes to 0 and not behind the margin, so that the margin is seen. The last rows stop at
    // the end of the range, even if they can't stand first.
    float start = count() ? startOf((index - 1) / _columns) - (index == 1 ? _before : 0) : 0;
    return pointAt(std::min(start, along(range())));
}

// Rows that are made on the way may turn out other than thought, and move the goal.
ListView* ListView::toRow(int index, float time) {
    index = std::clamp(index, 1, std::max(1, count()));
    scrollTo(pointOf(index), time);
    // While it glides, load() aims anew at this row each time lengths change.
    _goalRow = isGliding() ? index : 0;
    // A jump may load rows whose real lengths move the goal, so it is repeated until both agree.
    for (int i = 0; i < MostRounds && time <= 0 && scroll() != pointOf(index); ++i) scroll(pointOf(index));
    return this;
}

ListRow* ListView::row(int index) const {
    auto found = _loaded.find(index);
    return found == _loaded.end() ? nullptr : found->second.get();
}

std::vector<ListRow*> ListView::loadedRows() const {
    std::vector<ListRow*> rows;
    for (const auto& [index, row] : _loaded) rows.push_back(row.get());
    return rows;
}

void ListView::recycle(int index) {
    auto found = _loaded.find(index);
    if (found == _loaded.end()) return;
    // Holds the row while the map lets go of it. It is detached with its parts intact, so a filled
    // row needs no building when it is reused.
    Ref<ListRow> row = found->second;
    _loaded.erase(found);
    row->detach();
    _spare.push_back(row);
}

void ListView::scrolled() { load(); }

// What is seen stays where it is while rows before it turn out longer or shorter than thought.
void ListView::load() {
    // Filling and shifting below may lead back here through scrolled(); such inner calls are
    // turned away.
    if (!_fill || _loading) return;
    Ref<ListView> held = references() ? this : nullptr; // one that is still being set up has no holder yet
    _loading = true;
    for (int round = 0; round < MostRounds; ++round) {
        float from = along(scroll()), most = along(range());
        // The first line in view is the fixed point. If it starts at 600 and two preloaded lines
        // above turn out 80 long, not 60, it moves to 640 and the view is shifted by 40.
        int first = lineAt(from);
        float start = startOf(first);
        bool changed = loadAround(from);
        if (float moved = startOf(first) - start; moved != 0 && from > 0) shift(pointAt(moved));
        // If the content became shorter, the view is brought back to its end, unless it was
        // already pulled beyond the end before.
        if (float now = along(range()); from <= most && along(scroll()) > now) shift(pointAt(now - along(scroll())));
        if (!changed) break;
    }
    for (auto& [index, row] : _loaded) placeRow(*row);
    if (_goalRow && isGliding()) glideOnTo(pointOf(_goalRow));
    else _goalRow = 0;
    _loading = false;
}

// Rows that have left the view go to the spare ones before those that come into it are taken from there.
bool ListView::loadAround(float place) {
    float from = place - _preload, to = place + (isVertical() ? height() : width()) + _preload;
    int first = lineAt(from) * _columns + 1;
    auto isBeyond = [&](int index) {
        return index > count() || (index > first && startOf((index - 1) / _columns) > to);
    };
    while (!_loaded.empty() && _loaded.begin()->first < first) recycle(_loaded.begin()->first);
    while (!_loaded.empty() && isBeyond(_loaded.rbegin()->first)) recycle(_loaded.rbegin()->first);
    for (auto& [index, row] : _loaded) measure(*row);
    bool changed = false;
    // The end is checked anew for each row, as every row shown may change where the next lines
    // start.
    for (int index = first; !isBeyond(index); ++index) {
        ListRow* known = row(index);
        if (known && !known->_isStale) continue;
        showRow(index);
        changed = true;
    }
    return changed;
}

void ListView::showRow(int index) {
    Ref<ListRow> row = this->row(index);
    if (!row) {
        if (_spare.empty()) {
            row = new ListRow;
            row->size(rowSize());
        } else {
            row = _spare.back();
            _spare.pop_back();
        }
        // Set before filling, because the handler reads index() to know its entry.
        row->_index = index;
        _loaded[index] = row;
        content()->addChild(row.get());
    }
    row->_isStale = false;
    // Only rows not yet built are put off; a reused one is filled at once. A row may still be
    // waiting from an earlier place and must not be queued twice.
    if (_delayed && row->isNew()) {
        if (std::find(_toFill.begin(), _toFill.end(), row) == _toFill.end()) _toFill.push_back(row);
        needsUpdate(true);
    } else {
        fillRow(*row);
    }
    measure(*row);
}

void ListView::fillRow(ListRow& row) {
    // Keeps the row alive while the handler runs. isNew() turns false only afterwards, so the
    // handler can build its parts the first time.
    Ref<ListRow> held = &row;
    std::erase(_toFill, held);
    _fill(row);
    row._isNew = false;
}

void ListView::update(float dt) {
    ScrollView::update(dt);
    if (_toFill.empty()) return;
    needsUpdate(true);
    fillNext();
}

// One every second frame; a row that has left the list meanwhile is passed over.
void ListView::fillNext() {
    while (!_toFill.empty() && row(_toFill.front()->_index) != _toFill.front().get()) _toFill.pop_front();
    // _armed flips at each call with rows waiting: the first only sets it, the second clears it
    // and fills.
    if (_toFill.empty() || (_armed = !_armed)) return;
    Ref<ListRow> next = _toFill.front();
    fillRow(*next);
    load(); // it may be longer than thought
}

// ---- rows that are appended one by one

ListRow* ListView::append(Node* node, Size own) {
    Ref<ListRow> row = new ListRow;
    // Without a size of its own the row takes the node's, and if that has no width, the usual row
    // size.
    Size size = own == Size{} ? node->size() : own;
    row->size(size.width > 0 ? size : rowSize());
    row->addChild(node);
    Point corner{_align.x * (row->width() - node->width()), _align.y * (row->height() - node->height())};
    // Without align() the anchor sits at its own fraction of the row: .5 in a row of 300 gives
    // 150. With x = 1 a node 100 wide has its corner at 200 and its anchor at 250.
    if (_align.x < 0) node->pos(node->anchor().x * row->width(), node->anchor().y * row->height());
    else node->pos(corner.x + node->anchor().x * node->width(), corner.y + node->anchor().y * node->height());
    return append(row.get());
}

ListRow* ListView::append(ListRow* row) {
    row->_index = int(_loaded.size()) + 1;
    _loaded[row->_index] = row;
    content()->addChild(row);
    number(row->_index);
    return row;
}

// Numbers and places the rows from one on, after some have come or gone.
void ListView::number(int first) {
    _count = -1;
    _lengths.resize(lines());
    // The rows leave the map before they get new numbers, so none overwrites another. Taking out
    // row 3 of 5 turns 4 and 5 into 3 and 4.
    std::vector<Ref<ListRow>> rows;
    for (auto row = _loaded.lower_bound(first); row != _loaded.end(); row = _loaded.erase(row))
        rows.push_back(row->second);
    for (const Ref<ListRow>& row : rows) {
        row->_index = first;
        _loaded[first++] = row;
        measure(*row);
        placeRow(*row);
    }
}

Ref<ListRow> ListView::takeOut(int index) {
    Ref<ListRow> row = this->row(index);
    // Rows from a source can't be taken out; there the source decides what exists.
    if (!row || _fill) return nullptr;
    row->detach();
    _loaded.erase(index);
    number(index);
    clampScroll();
    return row;
}

ListView* ListView::removeRow(int index) {
    if (Ref<ListRow> row = takeOut(index)) row->remove();
    return this;
}

ListView* ListView::removeAllRows() {
    forget();
    return this;
}

void ListView::clicked(Point screen) {
    if (!_onRowTap) return;
    // The point is turned into each row's own coordinates, and the first hit ends the search. The
    // extra Ref keeps the row alive if the handler removes it.
    for (auto& [index, row] : _loaded)
        if (Rect{0, 0, row->width(), row->height()}.contains(row->fromScreen(screen)))
            return _onRowTap(*Ref<ListRow>(row), screen);
}

} // namespace zk
