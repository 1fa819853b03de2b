#include "engine/ListView.h"
#include <algorithm>
#include <cmath>

namespace zk {

ListView::ListView(Size view, float rowLength, Direction direction) : NodeOf(view, direction), _rowLength(std::max(1.f, rowLength)) {}

ListView* ListView::rows(Callback<int()> count, Callback<void(ListRow&)> fill) {
    _countRows = std::move(count);
    _fill = std::move(fill);
    return reload();
}

ListView* ListView::columns(int count) { return _columns = std::max(1, count), this; }
ListView* ListView::gap(float between) { return _gap = between, this; }
ListView* ListView::margins(float before, float after) { return _before = before, _after = after, this; }
ListView* ListView::preload(float length) { return _preload = length, this; }
ListView* ListView::onRowTap(Callback<void(ListRow&, Point)> handler) { return _onRowTap = std::move(handler), this; }

int ListView::count() const {
    if (_count < 0) _count = _countRows ? std::max(0, _countRows()) : int(_loaded.size());
    return _count;
}

int ListView::lines() const { return (count() + _columns - 1) / _columns; }

float ListView::lengthOf(int line) const {
    auto own = _ownLengths.find(line);
    return own == _ownLengths.end() ? _rowLength : own->second;
}

float ListView::startOf(int line) const {
    float start = _before + float(line) * (_rowLength + _gap);
    for (auto own = _ownLengths.begin(); own != _ownLengths.end() && own->first < line; ++own) start += own->second - _rowLength;
    return start;
}

int ListView::lineAt(float place) const {
    int low = 0, high = std::max(0, lines() - 1);
    while (low < high) {
        int middle = (low + high + 1) / 2;
        if (startOf(middle) <= place) low = middle;
        else high = middle - 1;
    }
    return low;
}

Size ListView::contentExtent() const {
    float length = lines() ? startOf(lines()) - _gap + _after : 0;
    return isVertical() ? Size{width(), length} : Size{length, height()};
}

ListView* ListView::reload(int startRow) {
    stopScrolling();
    _count = -1;
    if (_countRows) {
        _ownLengths.clear();
        while (!_loaded.empty()) recycle(_loaded.begin()->first);
    }
    return toRow(startRow);
}

ListView* ListView::refresh() {
    _count = -1;
    if (_fill) {
        while (!_loaded.empty() && _loaded.rbegin()->first > count()) recycle(_loaded.rbegin()->first);
        for (auto& [index, row] : std::map(_loaded)) {
            fillRow(*row);
            placeRow(*row);
        }
    }
    clampScroll();
    return this;
}

ListView* ListView::toRow(int index, float time) {
    index = std::clamp(index, 1, std::max(1, count()));
    float start = count() ? startOf((index - 1) / _columns) - (index == 1 ? _before : 0) : 0;
    Point most = range();
    Point to = isVertical() ? Point{0, std::min(start, most.y)} : Point{std::min(start, most.x), 0};
    scrollTo(to, time);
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
    Ref<ListRow> row = found->second;
    _loaded.erase(found);
    row->detach();
    _spare.push_back(row);
}

Ref<ListRow> ListView::takeRow() {
    if (_spare.empty()) return new ListRow;
    Ref<ListRow> row = _spare.back();
    _spare.pop_back();
    row->_isNew = false;
    return row;
}

void ListView::placeRow(ListRow& row) {
    int line = (row._index - 1) / _columns, column = (row._index - 1) % _columns;
    float across = (isVertical() ? width() : height()) / float(_columns);
    float length = isVertical() ? row.height() : row.width();
    if (length > 0 && std::abs(length - lengthOf(line)) > .01f) _ownLengths[line] = std::max(length, column ? lengthOf(line) : 0);
    float start = startOf(line);
    if (isVertical()) row.pos(across * float(column), -start - (length > 0 ? length : _rowLength));
    else row.pos(start, -across * float(column + 1));
}

// Rows that have left the view go to the spare ones before those that come into it are taken from there.
void ListView::load() {
    if (!_fill || _loading) return;
    _loading = true;
    float from = isVertical() ? scroll().y : scroll().x, length = isVertical() ? height() : width();
    int first = lineAt(from - _preload) * _columns + 1, last = std::min(count(), (lineAt(from + length + _preload) + 1) * _columns);
    while (!_loaded.empty() && _loaded.begin()->first < first) recycle(_loaded.begin()->first);
    while (!_loaded.empty() && _loaded.rbegin()->first > last) recycle(_loaded.rbegin()->first);
    for (int index = first; index <= last; ++index) {
        if (_loaded.contains(index)) continue;
        if (startOf((index - 1) / _columns) > from + length + _preload) break; // the rows were longer than thought
        Ref<ListRow> row = takeRow();
        row->_index = index;
        if (row->isNew()) row->size(isVertical() ? Size{width() / float(_columns), _rowLength} : Size{_rowLength, height() / float(_columns)});
        _loaded[index] = row;
        content()->addChild(row.get());
        if (_delayed && row->isNew()) {
            _toFill.push_back(row);
            onFrame({this, &ListView::fillNext});
        } else {
            fillRow(*row);
        }
        placeRow(*row);
    }
    for (auto& [index, row] : _loaded) placeRow(*row);
    _loading = false;
}

void ListView::fillRow(ListRow& row) {
    std::erase_if(_toFill, [&row](const Ref<ListRow>& other) { return other.get() == &row; });
    _fill(row);
    row._isNew = false;
}

ListView* ListView::delayCreate(bool to) { return _delayed = to, this; }

// One every second frame; a row that has left the list meanwhile is passed over.
void ListView::fillNext() {
    while (!_toFill.empty() && row(_toFill.front()->_index) != _toFill.front().get()) _toFill.pop_front();
    if (_toFill.empty()) {
        _armed = false;
        onFrame({});
        return;
    }
    if (!std::exchange(_armed, true)) return;
    _armed = false;
    Ref<ListRow> next = _toFill.front();
    fillRow(*next);
    placeRow(*next);
}

void ListView::scrolled() { load(); }

ListRow* ListView::append(Node* node, Size own) {
    Ref<ListRow> row = new ListRow;
    Size size = own == Size{} ? node->size() : own;
    row->size(size.width > 0 ? size : Size{width(), _rowLength});
    row->_index = int(_loaded.size()) + 1;
    row->addChild(node);
    node->pos(node->anchor().x * row->width(), node->anchor().y * row->height());
    _loaded[row->_index] = row;
    _count = -1;
    content()->addChild(row.get());
    placeRow(*row);
    return row.get();
}

ListView* ListView::removeRow(int index) {
    auto found = _loaded.find(index);
    if (found == _loaded.end() || _fill) return this;
    std::vector<Ref<ListRow>> rows;
    for (auto& [number, row] : _loaded)
        if (number != index) rows.push_back(row);
    found->second->remove();
    _loaded.clear();
    _ownLengths.clear();
    _count = -1;
    for (const Ref<ListRow>& row : rows) {
        row->_index = int(_loaded.size()) + 1;
        _loaded[row->_index] = row;
        placeRow(*row);
    }
    clampScroll();
    return this;
}

ListView* ListView::removeAllRows() {
    for (auto& [index, row] : _loaded) row->remove();
    _loaded.clear();
    _spare.clear();
    _ownLengths.clear();
    _count = -1;
    toStart();
    return this;
}

void ListView::clicked(Point screen) {
    if (!_onRowTap) return;
    for (auto& [index, row] : std::map(_loaded))
        if (Rect{0, 0, row->width(), row->height()}.contains(row->fromScreen(screen))) return _onRowTap(*row, screen);
}

} // namespace zk
