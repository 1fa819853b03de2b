/*
 * A line of text that the player edits. At most one box has the focus, kept in holder(); focus()
 * and blur() move it and switch SDL's text input with it. Typed text comes in through
 * insertText(), unfinished text through setComposition(), and confirm() ends the editing. Whatever
 * alters the text or its look ends in showText(), which lays out the label, the composition and
 * the caret anew.
 */
#include "engine/EditBox.h"

#include "base/Clock.h"
#include "base/Utf8.h"
#include "engine/Scene.h"
#include "engine/Shapes.h"

#include <SDL.h>
#include <cmath>

namespace zk {
namespace {

constexpr float Margin = 8;
constexpr double BlinkTime = .5;
constexpr Color HintColor{140, 146, 150, 255};

// The reference is weak, so having the focus keeps no box alive.
Weak<EditBox>& holder() {
    static Weak<EditBox> box;
    return box;
}

std::string dots(const std::string& text) {
    std::string shown;
    // One dot for each character, not for each byte.
    for (std::size_t count = utf8::count(text); count--;) shown += "●";
    return shown;
}

} // namespace

EditBox::EditBox(Size own, std::string_view background) {
    anchor(.5f, .5f);
    _background = add<Sprite9>(background, own)->anchor(0, 0);
    _label = add<Label>("", 20)->anchor(0, .5f);
    _composing = add<Label>("", 20)->underline()->anchor(0, .5f);
    _caret = add<ColorLayer>(_textColor, Size{2, 0})->anchor(0, .5f)->visible(false);
    // The size comes last because resized() lays out the children, which must exist by then.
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

// The program's own text passes by the limit and the digit filter and calls no handler, so
// onChange may call this without starting a loop.
EditBox* EditBox::setText(std::string_view text) {
    _text = text;
    showText();
    return this;
}

EditBox* EditBox::hint(std::string_view text) { return _hint = text, showText(), this; }
EditBox* EditBox::fontSize(float to) { return _label->fontSize(to), _composing->fontSize(to), showText(), this; }
EditBox* EditBox::textColor(Color to) { return _textColor = to, showText(), this; }
EditBox* EditBox::align(Align to) { return _align = to, showText(), this; }
EditBox* EditBox::limit(int characters) { return _limit = characters, this; }
EditBox* EditBox::digitsOnly(bool to) { return _digitsOnly = to, this; }
EditBox* EditBox::secret(bool to) { return _secret = to, showText(), this; }

EditBox* EditBox::changeOnConfirm(bool to) { return _changeOnConfirm = to, this; }

void EditBox::focus() {
    // Handlers called from here may let go of the last other reference to this box.
    Ref<EditBox> held = this;
    if (focused() == this) return SDL_StartTextInput(); // the player may have put the keyboard away
    if (EditBox* other = focused()) other->blur();
    // Asked after the other box's blur(), whose onEnd handler may have taken this one out of the
    // tree.
    if (!isRunning()) return;
    holder() = this;
    placeKeyboard();
    SDL_StartTextInput();
    if (_onBegin) _onBegin();
    showText();
}

void EditBox::blur() {
    if (focused() != this) return;
    Ref<EditBox> held = this;
    // Given up before the handler runs, so a blur() from within onEnd returns at once and
    // showText() already sees a box without focus.
    holder() = {};
    _composition.clear();
    SDL_StopTextInput();
    showText();
    if (_onEnd) _onEnd();
}

void EditBox::touchBegins(Point screen) {
    if (EditBox* box = focused(); box && !box->isHit(screen)) box->blur();
}

void EditBox::blink() {
    // The caret is on for the first half of each period since the last showText(): .7 later it is
    // off, 1.2 later on again.
    bool shown = focused() == this && std::fmod(the<Clock>().running() - _caretShown, 2 * BlinkTime) < BlinkTime;
    _caret->visible(shown);
}

// The software keyboard and the list of characters to choose from keep clear of the box.
void EditBox::placeKeyboard() const {
    SDL_Window* window = SDL_GetKeyboardFocus();
    if (!window) return;
    int width = 0, height = 0;
    SDL_GetWindowSize(window, &width, &height);
    Rect box = toScreen().apply(Rect{0, 0, size().width, size().height});
    float scale = float(height) / the<Scene>().size().height;
    // SDL counts y down from the top of the window, the scene up from the bottom. With a scale of
    // 2 and a window 720 high, a box whose top is at 100 starts at 720 - 200 = 520.
    SDL_Rect place{int(box.x * scale), height - int(box.top() * scale), int(box.width * scale),
                   int(box.height * scale)};
    SDL_SetTextInputRect(&place);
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
        // Control characters, line breaks among them, are left out; digitsOnly lets just the ASCII
        // digits through.
        if (code < 0x20 || code == 0x7F || (_digitsOnly && (code < U'0' || code > U'9'))) continue;
        added += text.substr(at, utf8::length(text, at));
    }
    _composition.clear();
    // The limit counts characters: with 6 allowed and 4 there, "abc" adds "ab". A text set by the
    // program may already be longer, hence the floor of 0.
    if (_limit > 0) added = utf8::cutCharacters(added, std::size_t(std::max(0, _limit - int(utf8::count(_text)))));
    // Nothing was added, but the composition is gone and must vanish from the screen; onChange
    // stays silent.
    if (added.empty()) return showText();
    _text += added;
    changed();
}

// While something is being composed the keys belong to the composition.
void EditBox::deleteBackward() {
    if (_text.empty() || !_composition.empty()) return;
    // Cuts one whole character, however many bytes it has: "a你" goes from 4 bytes to 1.
    _text.resize(utf8::cutCharacters(_text, utf8::count(_text) - 1).size());
    changed();
}

void EditBox::changed() {
    showText();
    if (_onChange && !_changeOnConfirm) _onChange();
}

void EditBox::confirm() {
    // The key that confirms belongs to the composition while there is one.
    if (!_composition.empty()) return;
    Ref<EditBox> held = this;
    if (_onChange && _changeOnConfirm) _onChange();
    if (_onReturn) _onReturn();
    // The handlers run first, so onEnd comes last; if one of them has moved the focus elsewhere,
    // this does nothing.
    blur();
}

void EditBox::setComposition(std::string_view text) {
    _composition = text;
    showText();
}

std::string EditBox::shownText() const { return _secret ? std::string() : _text; }

// A text that is wider than the box shows its end.
void EditBox::showText() {
    bool typing = focused() == this, isHint = !typing && _text.empty();
    std::string shown = isHint ? _hint : _secret ? dots(_text) : _text;
    float room = std::max(0.f, size().width - 2 * Margin);
    _composing->text(_composition)->color(_textColor)->visible(!_composition.empty());
    float composed = _composition.empty() ? 0 : _composing->width();
    float over = textWidth(shown, _label->fontSize()) + composed - room;
    std::size_t hidden = 0;
    // Whole characters go from the front until the rest fits beside the composition. With 100 of
    // room and twelve characters 10 wide, over starts at 20 and two are hidden. The small
    // tolerance keeps rounding from hiding one more.
    while (over > .01f && hidden < shown.size()) {
        std::size_t length = utf8::length(shown, hidden);
        over -= textWidth(std::string_view(shown).substr(hidden, length), _label->fontSize());
        hidden += length;
    }
    _label->text(std::string_view(shown).substr(hidden))->color(isHint ? HintColor : _textColor);

    float free = room - _label->width() - composed, middle = size().height / 2;
    float x = Margin + (_align == Align::Left ? 0 : _align == Align::Centre ? free / 2 : free);
    _label->pos(x, middle);
    _composing->pos(x + _label->width(), middle);
    _caret->fill(_textColor)->size(2, _label->fontSize() * 1.1f)->pos(x + _label->width() + composed + 1, middle);
    // Starting the blink period anew keeps the caret visible while the player types.
    _caretShown = the<Clock>().running();
    blink();
}

bool EditBox::touch(const TouchEvent& event) {
    // The end of a scroll doesn't open the keyboard.
    if (event.isTap() && !event.scrolling && isHit(event.at)) focus();
    return true;
}

} // namespace zk
