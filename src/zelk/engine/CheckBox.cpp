/*
 * A box that is on or off, and a group of such boxes as tabs. The setters change a flag and let
 * show work out picture and colours again; selected also reports the change. In a group a tap goes
 * to select, which sets every tab, and the tabs' own reports are ignored while they agree with the
 * group's _selected.
 */
#include "engine/CheckBox.h"

namespace zk {
namespace {

constexpr float Gap = 8; // between a small picture and its label
constexpr Color Darker{204, 204, 204, 255};

} // namespace

CheckBox::CheckBox(std::string_view off, std::string_view on, std::string_view text, float fontSize)
    : CheckBox(ButtonImages{off}, ButtonImages{on}, text, fontSize) {}

CheckBox::CheckBox(const ButtonImages& off, const ButtonImages& on, std::string_view text, float fontSize)
    : _off(imagesOf(off)), _on(imagesOf(on)) {
    anchor(.5f, .5f);
    _picture = add<Sprite9>(off.normal)->anchor(0, 0);
    if (!text.empty()) _label = add<Label>(text, fontSize);
    size(_picture->size());
    show();
}

// Copies the names, since show reads them long after the caller's views may have ended. A missing
// pressed name stays empty, because show takes that as the sign to darken the normal picture.
CheckBox::Images CheckBox::imagesOf(const ButtonImages& images) {
    Images own{std::string(images.normal), std::string(images.pressed), std::string(images.disabled)};
    if (own.disabled.empty()) own.disabled = own.pressed.empty() ? own.normal : own.pressed;
    return own;
}

void CheckBox::show() {
    const Images& images = _selected ? _on : _off;
    bool darker = _pressed && images.pressed.empty();
    _picture->picture(!_enabled             ? images.disabled
                      : _pressed && !darker ? images.pressed
                                            : images.normal)
        ->color(darker ? Darker : Color{});
    if (_label) _label->color(_selected ? _onColor : _offColor);
}

// A label that the picture has room for lies on it, any other one beside it.
void CheckBox::resized() {
    if (!_picture) return;
    _picture->size(size());
    if (!_label) return;
    // A box 40 wide with a label of 60 has it outside, starting at 40 + 8 = 48 before the offset.
    bool inside = _label->width() <= width();
    if (inside) _label->anchor(.5f, .5f)->pos(width() / 2 + _labelOffset.x, height() / 2 + _labelOffset.y);
    else _label->anchor(0, .5f)->pos(width() + Gap + _labelOffset.x, height() / 2 + _labelOffset.y);
}

CheckBox* CheckBox::onChange(Callback<void(bool, CheckBox*)> handler) { return _onChange = std::move(handler), this; }
CheckBox* CheckBox::enabled(bool to) { return _enabled = to, show(), this; }
CheckBox* CheckBox::labelColor(Color off, Color on) { return _offColor = off, _onColor = on, show(), this; }
CheckBox* CheckBox::labelOffset(float x, float y) { return _labelOffset = {x, y}, resized(), this; }

CheckBox* CheckBox::selected(bool to) {
    // No change, no report. This also lets TabGroup::select set every tab without repeating
    // itself.
    if (_selected == to) return this;
    _selected = to;
    show();
    Ref<CheckBox> held = this;
    if (_onChange) _onChange(to, this);
    return this;
}

void CheckBox::showPressed(bool to) {
    if (_pressed == to) return;
    _pressed = to;
    show();
}

void CheckBox::exiting() { showPressed(false); }

bool CheckBox::touch(const TouchEvent& event) {
    // Counts on Began and Moved standing before Ended in the enum.
    showPressed(event.phase < TouchEvent::Ended && !event.scrolling && isHit(event.at));
    // The tabs of a group are disabled and get their onTap by way of Node::touch; the touch is
    // taken whatever that returns.
    if (!_enabled) return Node::touch(event) || true;
    if (event.isTap() && !event.scrolling && isHit(event.at)) {
        Button::tapSound();
        selected(!_selected);
    }
    return true;
}

TabGroup::TabGroup(const std::vector<std::string>& labels, const TabGroupLook& look, Callback<void(int)> onSelect)
    : _onSelect(std::move(onSelect)) {
    float at = 0;
    for (std::size_t i = 0; i < labels.size(); ++i) {
        auto* tab = add<CheckBox>(look.off, look.on, labels[i], look.fontSize);
        if (look.upright && tab->label()) tab->label()->upright();
        if (look.tabSize.width > 0) tab->size(look.tabSize);
        tab->labelColor(look.offColor, look.onColor)->labelOffset(0, 0);
        // A tab is placed by its middle. In a row with a margin of 10, tabs 100 wide stand at 50
        // and 160; a column runs downwards, to negative y.
        tab->pos(look.inRow ? Point{at + tab->width() / 2, 0} : Point{0, -at - tab->height() / 2});
        at += (look.inRow ? tab->width() : tab->height()) + look.margin;
        tab->enabled(false); // the group answers in its place
        // For a tab that is switched on directly, not by a tap: the group follows and turns the
        // others off, but _onSelect is not called.
        tab->onChange({this, [this, index = int(i) + 1](bool on) {
                           if (on && _selected != index) select(index);
                       }});
        // Runs for a tap on the tab that is already selected, too, and _onSelect hears of it
        // again.
        tab->onTap({this, [this, index = int(i) + 1] {
                        Ref<TabGroup> held = this;
                        Button::tapSound();
                        select(index);
                        _onSelect(index);
                    }});
        _tabs.push_back(tab);
    }
}

// Tabs count from 1; any index outside gives null.
CheckBox* TabGroup::tab(int index) const {
    return index >= 1 && index <= count() ? _tabs[std::size_t(index) - 1].get() : nullptr;
}

TabGroup* TabGroup::select(int index) {
    // Set before the loop, so that the onChange of the tab that comes on finds its own index here
    // and does not call select again. An index without a tab, such as 0, turns all of them off.
    _selected = index;
    for (int i = 1; i <= count(); ++i) tab(i)->selected(i == index);
    return this;
}

} // namespace zk
