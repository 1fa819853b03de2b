/*
 * Keeps a scrolling column of tab buttons, with _buttons in the same order as _tabs. A tap or
 * setSelected() asks the handler first and calls mark() only if it agrees; mark() itself just
 * changes the looks and scrolls a newly marked tab into view. Positions count from 1, and 0 means
 * no such tab.
 */
#include "module/common/choice/TabBar.h"

#include "engine/ListView.h"
#include "module/common/choice/TabButton.h"

#include <algorithm>
#include <cmath>

namespace zk {
namespace {

constexpr Point BesideWindow{582, -37};
constexpr Size Row = TabButton::Row;

} // namespace

TabBar::TabBar(float height)
    : _height(height), _list(add<ListView>(Size{Row.width, height}, Row.height)->anchor(.5f, 1)->pos(0, height / 2)) {
    pos(BesideWindow);
}

TabBar* TabBar::loadTabs(std::vector<Tab> tabs, std::string_view selected) {
    _tabs = std::move(tabs);
    _buttons.clear();
    _selected.clear();
    _list->removeAllRows();
    for (const Tab& tab : _tabs) {
        Ref<Node> row = new Node;
        row->size(Row);
        auto* button =
            row->add<TabButton>(BgTab{tab.icons.normal, tab.icons.selected, tab.fonts.normal, tab.fonts.selected});
        button->pos(Row.width / 2, Row.height / 2)->onTap({this, [this, name = tab.name] { setSelected(name); }});
        _buttons.push_back(button);
        _list->append(row.get());
    }
    // If rows were 100 high, 605 would fit six; with seven tabs the list becomes 550 high and cuts
    // the sixth in half. It is anchored at its top, so it shrinks from below.
    float fit = std::floor((_height + 1) / Row.height);
    _list->size(Row.width, float(_tabs.size()) > fit ? Row.height * (fit - .5f) : _height);
    _list->toStart();
    if (find(selected)) mark(selected);
    return this;
}

int TabBar::find(std::string_view name) const {
    for (std::size_t i = 0; i < _tabs.size(); ++i)
        if (_tabs[i].name == name) return int(i) + 1;
    return 0;
}

void TabBar::setSelected(std::string_view name) {
    Ref<TabBar> held = this;
    // The handler may remove the bar or load other tabs, which would destroy the string behind
    // name. For the same reason the tab is looked up again afterward.
    std::string asked(name);
    if (_onSelect(asked, find(asked)) && find(asked)) mark(asked);
}

void TabBar::mark(std::string_view name) {
    bool isOther = _selected != name;
    _selected = name;
    for (std::size_t i = 0; i < _tabs.size(); ++i) _buttons[i]->choose(_tabs[i].name == _selected);
    if (int position = find(name); position && isOther) bringIntoView(position);
}

void TabBar::bringIntoView(int position) {
    float end = Row.height * float(position);
    // Moves no further than needed: with rows of 100 in a list of 550, the sixth ends at 600, so a
    // scroll of 0 becomes 50.
    float to = std::clamp(_list->scroll().y, end - _list->height(), end - Row.height);
    if (to != _list->scroll().y) _list->scrollTo({0, to}, .2f);
}

void TabBar::setRedPointFun(std::string_view tab, bool state, bool pulses) {
    if (int position = find(tab)) _buttons[std::size_t(position) - 1]->red(state, pulses);
}

void TabBar::setRedPointFun(int tab, bool state) {
    std::string name = std::to_string(tab);
    // With tabs named 1 and 3, the number 3 finds the name, while 2 finds none and means the
    // second place.
    if (!find(name) && tab >= 1 && tab <= int(_tabs.size())) name = _tabs[std::size_t(tab) - 1].name;
    setRedPointFun(name, state);
}

} // namespace zk
