/*
 * Keeps three things in step: the tab data, the buttons and the selected name, where the tab at
 * index i owns the button at index i. A tap asks the select callback first and moves the highlight
 * only on a yes; loading marks a tab without asking.
 */
#include "module/common/TabBar.h"

#include "module/common/TabColumn.h"

#include <charconv>

namespace zk {
namespace {

constexpr Point BesideWindow{582, -37};

} // namespace

TabBar::TabBar() : _list(add<TabColumn>()->pos(0, TabColumn::Height / 2)) { pos(BesideWindow); }

TabBar* TabBar::loadTabs(std::vector<Tab> tabs, std::string_view selected) {
    _tabs = std::move(tabs);
    _buttons.clear();
    _selected.clear();
    _list->removeAllRows();
    for (const Tab& tab : _tabs) {
        auto* button = _list->addTab({tab.icons.normal, tab.icons.selected, tab.fonts.normal, tab.fonts.selected});
        button->onTap({this, [this, name = tab.name] { setSelected(name); }});
        _buttons.push_back(button);
    }
    _list->toStart();
    if (find(selected)) mark(selected);
    return this;
}

int TabBar::find(std::string_view name) const {
    for (std::size_t i = 0; i < _tabs.size(); ++i)
        if (_tabs[i].name == name) return int(i) + 1;
    return 0;
}

// The callback may reload the tabs, so the bar holds itself, copies the name and looks it up again
// afterwards.
void TabBar::setSelected(std::string_view name) {
    Ref<TabBar> held = this;
    std::string asked(name);
    if (_onSelect(asked, find(asked)) && find(asked)) mark(asked);
}

void TabBar::mark(std::string_view name) {
    _selected = name;
    for (std::size_t i = 0; i < _tabs.size(); ++i) _buttons[i]->choose(_tabs[i].name == _selected);
    if (int position = find(name)) _list->bringIntoView(position);
}

void TabBar::setRedPointFun(std::string_view tab, bool state) {
    int position = find(tab);
    // An unknown name is read as a position from 1: "2" means the second button, and text without
    // a leading number leaves 0.
    if (!position) std::from_chars(tab.data(), tab.data() + tab.size(), position);
    if (position >= 1 && position <= int(_buttons.size())) _buttons[std::size_t(position) - 1]->red(state);
}

} // namespace zk
