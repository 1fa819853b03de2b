/*
 * Lets the player choose one of several texts from a list that opens over or under a button, in
 * two forms. In UIComboBoxEx the button is a check box whose state drives the list: a change comes
 * to onOpen(), which shows or hides it. UIComboBox has no such state, and its showList() just
 * flips the list's visibility. In both, a tapped row goes to onRow(), which shows the text, closes
 * the list and calls the handler. Entries count from 1, so texts are read at index - 1.
 */
#include "module/common/choice/UIComboBox.h"

#include "engine/Button.h"
#include "engine/CheckBox.h"
#include "engine/ListView.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "module/util/Palette.h"

namespace zk {
namespace {

constexpr int OverNeighbours = 100;
constexpr float Frame = 12; // of a list's background

} // namespace

UIComboBoxEx::UIComboBoxEx(ComboBoxOptions options, Callback<void(int)> onSelect)
    : _options(std::move(options)), _onSelect(std::move(onSelect)), _selected(_options.selIndex) {
    _button = add<CheckBox>(_options.off, _options.on, " ", _options.btnTextSize) // a label on it, whatever comes
                  ->labelOffset(_options.btnTextOffset.x, _options.btnTextOffset.y);
    _button->picture()->flip(false, !_options.up);
    _button->labelColor(_options.btnTextColor);
    _button->onChange({this, &UIComboBoxEx::onOpen});
    showText(_selected);

    Size list = _options.listSize;
    // Without a size of their own the rows share the list's height, so 3 texts in 90 get 30 each.
    // The max keeps an empty set of texts from dividing by zero.
    if (_options.listItemSize == Size{})
        _options.listItemSize = {list.width, list.height / float(std::max<std::size_t>(1, _options.texts.size()))};
    float edge = _button->height() / 2;
    // The node's origin is the list's lower left corner. Opening downwards, a list 90 high under a
    // button 30 high gets y = -15 - 90 = -105, so its top meets the button's lower edge.
    _list = add<Node>()
                ->z(OverNeighbours)
                ->pos(_options.listOffset.x - list.width / 2,
                      _options.listOffset.y + (_options.up ? edge : -edge - list.height))
                ->visible(false);
    float frame = _options.listBg.empty() ? 0 : Frame;
    if (frame > 0) _list->add<Sprite9>(_options.listBg, list)->pos(list.width / 2, list.height / 2);
    _rows = _list->add<ListView>(Size{list.width, list.height - 2 * frame}, _options.listItemSize.height);
    _rows->anchor(0, 0)->pos(0, frame);
    _rows->onRowTap({this, &UIComboBoxEx::onRow});
    _rows->rows({this, [this] { return int(_options.texts.size()); }}, {this, &UIComboBoxEx::fillRow});
}

const std::string& UIComboBoxEx::text(int index) const {
    static const std::string none;
    return index >= 1 && index <= int(_options.texts.size()) ? _options.texts[std::size_t(index) - 1] : none;
}

const std::string& UIComboBoxEx::getSelectedValue() const { return text(_selected); }
bool UIComboBoxEx::isOpen() const { return _list->visible(); }

void UIComboBoxEx::showText(int index) {
    const std::string& chosen = text(index);
    // Where the mark does not occur, find() gives npos and the whole text stays. An empty mark
    // needs its own case, as it would be found at 0 and leave nothing.
    _button->label()->text(
        chosen.substr(0, _options.shownUntil.empty() ? chosen.npos : chosen.find(_options.shownUntil)));
    if (auto own = _options.listItemTextColors.find(index); own != _options.listItemTextColors.end())
        _button->labelColor(own->second);
}

void UIComboBoxEx::fillRow(ListRow& row) {
    Size size = _options.listItemSize;
    // Rows are used again for other entries, so the children are made once and the text and colour
    // are set at every call.
    if (row.isNew()) {
        row.add<Sprite9>(_options.btnBg, size)->pos(size.width / 2, size.height / 2);
        row.add<Label>("", _options.btnTextSize)
            ->name("text")
            ->anchor(.5f, .5f)
            ->pos(size.width / 2 + _options.listItemLabelOffset.x, size.height / 2 + _options.listItemLabelOffset.y);
    }
    auto own = _options.listItemTextColors.find(row.index());
    Color color = own != _options.listItemTextColors.end() ? own->second
                  : _options.listItemTextColor.a           ? _options.listItemTextColor
                                                           : _options.btnTextColor;
    row.child<Label>("text")->text(text(row.index()))->color(color);
}

void UIComboBoxEx::onOpen(bool open) {
    if (open) _opening();
    _list->visible(open);
    the<Scene>().swallowSecondTap();
}

void UIComboBoxEx::onRow(ListRow& row) {
    // The new index is stored last: going from 1 to 3, the handler is given 3 while
    // getSelectedIndex() still returns 1. Unselecting the button closes the list by way of
    // onOpen().
    int index = row.index();
    showText(index);
    _button->selected(false);
    _onSelect(index);
    _selected = index;
}

UIComboBoxEx* UIComboBoxEx::setButtonSelectIndex(int index) {
    _selected = index;
    showText(index);
    return this;
}

UIComboBoxEx* UIComboBoxEx::setButtonSelected(bool open) { return _button->selected(open), this; }
UIComboBoxEx* UIComboBoxEx::onOpening(Callback<void()> handler) { return _opening = std::move(handler), this; }

UIComboBoxEx* UIComboBoxEx::setButtonGray(bool to) {
    _button->grey(to, true)->touchable(!to);
    return this;
}

UIComboBoxEx* UIComboBoxEx::setTexts(std::vector<std::string> texts) {
    _options.texts = std::move(texts);
    // The rows ask for the count again but keep the height worked out in the constructor.
    _rows->reload();
    return this;
}

UIComboBox::UIComboBox(PlainComboBoxOptions options, Callback<void(int)> onSelect)
    : _options(std::move(options)), _onSelect(std::move(onSelect)), _selected(_options.selected) {
    float width = _options.width, rowHeight = _options.listItemHeight;
    add<Sprite9>("#common2plist/tongyong_xianshikuang.png", Size{width, rowHeight})
        ->anchor(0, .5f)
        ->onTap({this, &UIComboBox::showList});
    add<Button>("#main2plist/cm_but_shousuo_normal.png")
        ->pos(width - 23, 0)
        ->rotation(90)
        ->scale(.8f)
        ->onTap({this, &UIComboBox::showList});
    // A start index outside the texts leaves the field empty instead of reading past the vector.
    bool known = _selected >= 1 && _selected <= int(_options.texts.size());
    _text = add<Label>(known ? _options.texts[std::size_t(_selected) - 1] : "", 20.f, Palette::COLOR_NEW_5)
                ->anchor(0, .5f)
                ->pos(10, 0);

    // Three rows of 35 give 3 * 45 = 135, while four would give 180 and are held to the default
    // listHeight of 150.
    float height = std::min(_options.listHeight, (rowHeight + 10) * float(_options.texts.size()));
    _list =
        add<Node>()->z(OverNeighbours)->pos(0, _options.up ? rowHeight / 2 : -height - rowHeight / 2)->visible(false);
    _list->add<Sprite9>("#common2plist/tongyong_tipsdiban.png", Size{width, height})->anchor(0, 0);
    auto* rows = _list->add<ListView>(Size{width - 10, height - 10}, rowHeight)->anchor(0, 0)->pos(5, 5);
    rows->onRowTap({this, &UIComboBox::onRow});
    rows->rows({this, [this] { return int(_options.texts.size()); }}, {this, &UIComboBox::fillRow});
}

void UIComboBox::fillRow(ListRow& row) {
    if (row.isNew())
        row.add<Label>("", 20.f, Palette::COLOR_1)->name("text")->anchor(0, .5f)->pos(10, _options.listItemHeight / 2);
    row.child<Label>("text")->text(_options.texts[std::size_t(row.index()) - 1]);
}

void UIComboBox::onRow(ListRow& row) {
    // Here the index is stored before the handler runs, so the handler already sees the new
    // choice, unlike in UIComboBoxEx.
    _selected = row.index();
    _text->text(_options.texts[std::size_t(_selected) - 1]);
    closeList();
    _onSelect(_selected);
}

void UIComboBox::showList() {
    _list->visible(!_list->visible());
    the<Scene>().swallowSecondTap();
}
bool UIComboBox::isOpen() const { return _list->visible(); }

} // namespace zk
