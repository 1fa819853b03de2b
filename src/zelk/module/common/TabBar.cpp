#include "module/common/TabBar.h"

#include "engine/Button.h"
#include "engine/ListView.h"
#include "engine/Sprite.h"
#include "module/util/UIUtil.h"

#include <algorithm>
#include <charconv>

namespace zk {
namespace {

constexpr ButtonImages TabImages{"#common2plist/tab_but_a_normal.png", "#common2plist/tab_but_a_pressed.png"};
constexpr Size Row{113, 101}, TabSize{98, 94};
constexpr float Height = 605, IconY = 58, IconHeight = 46, WordY = 20, WordWidth = 84;
constexpr Point RedPlace{36, 34}, BesideWindow{582, -37};

} // namespace

TabBar::TabBar() : _list(add<ListView>(Size{Row.width, Height}, Row.height)->anchor(.5f, .5f)) { pos(BesideWindow); }

TabBar* TabBar::loadTabs(std::vector<Tab> tabs, std::string_view selected) {
    _tabs = std::move(tabs);
    _buttons.clear();
    _selected.clear();
    _list->removeAllRows();
    for (const Tab& tab : _tabs) {
        Ref<Node> row = new Node;
        row->size(Row);
        auto* button = row->add<Button>(TabImages)->size(TabSize)->pos(Row.width / 2, Row.height / 2);
        button->onTap({this, [this, name = tab.name] { setSelected(name); }});
        auto* icon = button->add<Sprite>(tab.icons.normal)->name("icon")->z(1)->pos(TabSize.width / 2, IconY);
        icon->scale(std::min(1.f, IconHeight / std::max(1.f, icon->height())));
        auto* word = button->add<Sprite>(tab.fonts.normal)->name("word")->z(1)->pos(TabSize.width / 2, WordY);
        word->scale(std::min(1.f, WordWidth / std::max(1.f, word->width())));
        _buttons.push_back(button);
        _list->append(row.get(), Row);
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

void TabBar::setSelected(std::string_view name) {
    Ref<TabBar> held = this;
    std::string asked(name);
    if (_onSelect(asked, find(asked)) && find(asked)) mark(asked);
}

void TabBar::mark(std::string_view name) {
    _selected = name;
    for (std::size_t i = 0; i < _tabs.size(); ++i) {
        bool chosen = _tabs[i].name == _selected;
        _buttons[i]->images(chosen ? ButtonImages{TabImages.pressed} : TabImages)->size(TabSize);
        _buttons[i]->child<Sprite>("icon")->picture(chosen ? _tabs[i].icons.selected : _tabs[i].icons.normal);
        _buttons[i]->child<Sprite>("word")->picture(chosen ? _tabs[i].fonts.selected : _tabs[i].fonts.normal);
    }
}

void TabBar::setRedPointFun(std::string_view tab, bool state) {
    int position = find(tab);
    if (!position) std::from_chars(tab.data(), tab.data() + tab.size(), position);
    if (position >= 1 && position <= int(_buttons.size()))
        UIUtil::updateObjRedWid(_buttons[std::size_t(position) - 1].get(), state, RedPlace);
}

} // namespace zk
