/*
 * Stacks tabs in a scrolling list and scrolls just far enough to show a chosen one.
 */
#include "module/common/TabColumn.h"

#include <algorithm>

namespace zk {
namespace {

constexpr Size Row = TabButton::Row;
constexpr float SeenOfMany = 5.5f; // tabs

} // namespace

TabColumn::TabColumn() : NodeOf(Size{Row.width, Height}, Row.height) { anchor(.5f, 1); }

TabButton* TabColumn::addTab(BgTab tab, bool backsWord) {
    Ref<Node> row = new Node;
    row->size(Row);
    auto* button = row->add<TabButton>(std::move(tab), backsWord);
    button->pos(Row.width / 2, Row.height / 2);
    append(row.get());
    // Once the tabs outgrow Height, the list shrinks to 5.5 rows.
    size(Row.width, Row.height * float(count()) > Height + 1 ? Row.height * SeenOfMany : Height);
    return button;
}

void TabColumn::bringIntoView(int place) {
    float end = Row.height * float(place);
    // Between these bounds the row is wholly in view, so an offset already there stays.
    float to = std::clamp(scroll().y, end - height(), end - Row.height);
    if (to != scroll().y) scrollTo({0, to}, .2f);
}

} // namespace zk
