#include "engine/EditBox.h"

#include "base/Utf8.h"
#include "engine/Action.h"
#include "engine/Shapes.h"

#include <SDL.h>

namespace zk {
namespace {

constexpr float Margin = 8;
constexpr Color HintColor{140, 146, 150, 255};

Weak<EditBox>& holder() {
    static Weak<EditBox> box;
    return box;
}

} // namespace

EditBox::EditBox(Size own, std::string_view background) {
    anchor(.5f, .5f);
    _background = add<Sprite9>(background, own)->anchor(0, 0);
    _label = add<Label>("", 20)->anchor(0, .5f);
    _caret = add<ColorLayer>(_textColor, Size{2, 22})->anchor(0, .5f)->visible(false);
    size(own);
}

EditBox::~EditBox() {
    if (focused() == this) holder() = {};
}

EditBox* EditBox::focused() { return holder().get(); }

EditBox* EditBox::onBegin(Callback<void()> handler) { return _onBegin = std::move(handler), this; }
EditBox* EditBox::onChange(Callback<void()> handler) { return _onChange = std::move(handler), this; }
EditBox* EditBox::onReturn(Callback<void()> handler) { return _onReturn = std::move(handler), this; }
EditBox* EditBox::onEnd(Callback<void()> handler) { return _onEnd = std::move(handler), this; }

EditBox* EditBox::setText(std::string_view text) {
    _text = text;
    showText();
    return this;
}

EditBox* EditBox::hint(std::string_view text) { return _hint = text, showText(), this; }
EditBox* EditBox::fontSize(float to) { return _label->fontSize(to), showText(), this; }
EditBox* EditBox::textColor(Color to) { return _textColor = to, showText(), this; }
EditBox* EditBox::align(Align to) { return _align = to, showText(), this; }
EditBox* EditBox::limit(int characters) { return _limit = characters, this; }
EditBox* EditBox::digitsOnly(bool to) { return _digitsOnly = to, this; }
EditBox* EditBox::secret(bool to) { return _secret = to, showText(), this; }

void EditBox::focus() {
    if (focused() == this || !isRunning()) return;
    if (EditBox* other = focused()) other->blur();
    holder() = this;
    _caret->visible(true);
    _caret->stopActions();
    _caret->run(sequence({show(), delay(.5f), hide(), delay(.5f)})->forever());
    SDL_StartTextInput();
    if (_onBegin) _onBegin();
    showText();
}

void EditBox::blur() {
    if (focused() != this) return;
    Ref<EditBox> held = this;
    holder() = {};
    _composition.clear();
    _caret->stopActions();
    _caret->visible(false);
    SDL_StopTextInput();
    showText();
    if (_onEnd) _onEnd();
}

void EditBox::exiting() { blur(); }

void EditBox::resized() {
    if (!_background) return;
    _background->size(size());
    showText();
}

void EditBox::insertText(std::string_view text) {
    std::string added;
    for (std::size_t at = 0; at < text.size(); at += utf8::length(text, at)) {
        char32_t code = utf8::decode(text, at);
        if (code < 0x20 || code == 0x7F || (_digitsOnly && (code < U'0' || code > U'9'))) continue;
        added += text.substr(at, utf8::length(text, at));
    }
    _composition.clear();
    if (_limit > 0) added = utf8::cutCharacters(added, std::size_t(std::max(0, _limit - int(utf8::count(_text)))));
    if (added.empty()) return showText();
    _text += added;
    changed();
}

void EditBox::deleteBackward() {
    if (_text.empty()) return;
    _text.resize(utf8::cutCharacters(_text, utf8::count(_text) - 1).size());
    changed();
}

void EditBox::changed() {
    Ref<EditBox> held = this;
    showText();
    if (_onChange) _onChange();
}

void EditBox::confirm() {
    Ref<EditBox> held = this;
    if (_onReturn) _onReturn();
    blur();
}

void EditBox::setComposition(std::string_view text) {
    _composition = text;
    showText();
}

std::string EditBox::shownText() const { return _secret ? std::string() : _text; }

// A text that is wider than the box shows its end.
void EditBox::showText() {
    std::string shown = _text + _composition;
    if (_secret) {
        std::size_t count = utf8::count(shown);
        shown.clear();
        while (count--) shown += "●";
    }
    bool isHint = shown.empty() && focused() != this;
    _label->color(isHint ? HintColor : _textColor);
    float room = size().width - 2 * Margin;
    if (isHint) shown = _hint;
    while (!shown.empty() && room > 0 && textWidth(shown, _label->fontSize()) > room)
        shown.erase(0, utf8::length(shown, 0));
    _label->text(shown);
    float free = room - _label->width();
    float x = Margin + (_align == Align::Left ? 0 : _align == Align::Centre ? free / 2 : free);
    _label->pos(x, size().height / 2);
    _caret->pos(x + _label->width() + 1, size().height / 2);
}

bool EditBox::touch(const TouchEvent& event) {
    if (event.isTap() && !event.scrolling && isHit(event.at)) focus();
    return true;
}

} // namespace zk
