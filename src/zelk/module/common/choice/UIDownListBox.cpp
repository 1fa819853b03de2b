/*
 * Offers a grid of buttons in a panel that is built only when first needed, by showList() or
 * addButtonRedState(). At each opening placePanel() looks for room on the screen and turns the
 * panel over or shifts it if need be. The panel's origin is the arrow's tip, and the background is
 * laid out from there. It may hang under a foreign host, so positions are converted between nodes
 * and the destructor removes it itself. A tapped button goes to onChoose(), which closes the panel
 * before telling the owner.
 */
#include "module/common/choice/UIDownListBox.h"

#include "base/Log.h"
#include "engine/AudioManager.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/Scene.h"
#include "engine/ScrollView.h"
#include "engine/Shapes.h"
#include "engine/Sprite.h"
#include "module/util/UIUtil.h"

namespace zk {
namespace {

constexpr float Padding = 10;      // around the buttons
constexpr float ScreenMargin = 10; // the panel keeps from the screen's edges
constexpr float Overlap = 6;       // of the arrow and the panel
constexpr int FoldSound = 2003;
constexpr int OnTop = 10000;

} // namespace

UIDownListBox::UIDownListBox(DownListOptions options, Callback<void(int)> onSelect)
    : _options(std::move(options)), _onSelect(std::move(onSelect)), _selected(_options.selected) {
    _field = add<Sprite9>(_options.btnPng, Size{_options.width, _options.listItemHeight})->anchor(0, .5f);
    _field->onTap({this, &UIDownListBox::showList});
    _fold = add<Button>("#main2plist/cm_but_shousuo_normal.png")->pos(_options.width - 23, 0)->rotation(90)->scale(.8f);
    _fold->silent()->onTap({this, &UIDownListBox::showList});
    // {-1, -1} stands for no place given. A field of 176 by 35 opening downwards then gets {88,
    // -17.5}, the middle of its lower edge.
    if (_options.arrowPos == Point{-1, -1})
        _options.arrowPos = {_options.width / 2, (_options.up ? 1 : -1) * _options.listItemHeight / 2};
    _text = add<Label>(textOf(_selected), 20.f, _options.btnTextSelectColor)->anchor(0, .5f)->pos(10, 0);
}

UIDownListBox::~UIDownListBox() {
    if (_panel) _panel->remove();
}

std::string UIDownListBox::textOf(int index) const {
    if (!_options.btnText.empty()) return _options.btnText;
    return index >= 1 && index <= int(_options.texts.size()) ? _options.texts[std::size_t(index) - 1] : "";
}

void UIDownListBox::createList() {
    int count = int(_options.texts.size()), rows = (count + _options.col - 1) / _options.col;
    Size cell{_options.btnSize.width + _options.btnSpace, _options.btnSize.height + _options.btnSpace};
    Size view{cell.width * float(_options.col), cell.height * float(std::min(rows, _options.rowNum))};

    Node* host = _host.get();
    _panel = (host ? host : this)->add<Node>()->z(OnTop)->visible(false);
    if (_options.touchLayer)
        _panel->add<ColorLayer>(Color{0, 0, 0, 0}, Size{10000, 10000})
            ->onTouch({this, [this](const TouchEvent& event) {
                           // A touch on the field is left to showList(): if the panel were closed
                           // here first, the same tap would open it again.
                           bool onField = _field->visible() && _field->isHit(event.at); // which folds it by itself
                           if (event.phase == TouchEvent::Began && !onField) closeList();
                           return false; // it goes on to what lies below
                       }});
    _ground =
        _panel->add<Sprite9>(_options.listBg, Size{view.width + 2 * Padding, view.height + 2 * Padding})->anchor(0, 0);
    _ground->onTouch({this, [](const TouchEvent&) {}});
    _arrow =
        _panel->add<Sprite>("#common2plist/bangpai_jiantou.png")->anchor(.5f, 1)->visible(!_options.isNotShowArrow);
    _scroll = _ground->add<ScrollView>(view)->anchor(0, 0)->pos(Padding, Padding);
    for (int i = 0; i < count; ++i) {
        // The content runs downwards from 0, so with cells of 149 by 55 in 2 columns the fourth
        // button, i = 3, has its middle at (223.5, -82.5).
        Point at{(float(i % _options.col) + .5f) * cell.width, -(float(i / _options.col) + .5f) * cell.height};
        auto* button =
            _scroll->content()->add<Button>(_options.btnImage, _options.texts[std::size_t(i)], _options.btnTextSize);
        button->size(_options.btnSize.width - 5, _options.btnSize.height - 5)->pos(at)->swallow(false)->silent();
        button->labelColor(_options.btnTextColor)->labelOutline({}, 0)->onTap({this, [this, i] { onChoose(i + 1); }});
        _buttons.emplace_back(button);
    }
}

bool UIDownListBox::isOpen() const { return _panel && _panel->visible(); }

void UIDownListBox::showList() {
    if (!_panel) createList();
    bool open = !_panel->visible();
    _panel->visible(open);
    the<Scene>().swallowSecondTap();
    the<AudioManager>().playAudio(FoldSound);
    if (!open) return;
    _scroll->toStart();
    placePanel();
}

void UIDownListBox::placePanel() {
    // This and share below refer into _options, so a changed side, tip or share stays for the next
    // opening.
    Point& tip = _options.arrowPos;
    float half = _options.listItemHeight / 2, arrow = _arrow->height();
    Size panel = _ground->size(), screen = the<Scene>().size();
    // Keeps the tip at or beyond the field's edge on the opening side. This also brings it across
    // after resetArrowPosition() has changed the side.
    tip.y = _options.up ? std::max(tip.y, half) : std::min(tip.y, -half);
    float onScreen = toScreen(tip).y, room = panel.height + arrow + ScreenMargin;
    // A panel 185 high with an arrow of 20 needs 215 in all. Opening downwards from a tip at 200
    // would end at -15, so it opens upwards instead and the tip changes edges.
    bool fits = _options.up ? onScreen + room <= screen.height : onScreen - room >= 0;
    if (!fits) {
        _options.up = !_options.up;
        tip.y = -tip.y;
    }
    float x = toScreen(tip).x, &share = _options.arrowPercent;
    // A panel 318 wide with its tip at x = 100 and a share of .5 would start at -59. The share
    // becomes 90 / 318, which puts the left edge at 10.
    if (x - share * panel.width < ScreenMargin) share = (x - ScreenMargin) / panel.width;
    else if (x + (1 - share) * panel.width > screen.width - ScreenMargin)
        share = 1 - (screen.width - ScreenMargin - x) / panel.width;

    _panel->pos(toNode(tip, *_panel->parent()));
    _arrow->rotation(_options.up ? 180 : 0);
    // Clamped so that the arrow's whole width stays on the panel, even with the tip close to the
    // screen's edge.
    float left = std::clamp(share * panel.width, _arrow->width() / 2, panel.width - _arrow->width() / 2);
    _ground->pos(-left, _options.up ? arrow - Overlap : Overlap - panel.height - arrow);
}

void UIDownListBox::onChoose(int index) {
    _selected = index;
    _text->text(textOf(index));
    closeList();
    _onSelect(index);
}

void UIDownListBox::closeList() {
    if (_panel) _panel->visible(false);
}

UIDownListBox* UIDownListBox::reset() {
    _selected = _options.selected;
    _text->text(textOf(_selected));
    return this;
}

UIDownListBox* UIDownListBox::resetArrowPosition(bool up, float arrowPercent) {
    // Only noted here; placePanel() uses both at the next opening.
    _options.up = up, _options.arrowPercent = arrowPercent;
    return this;
}

UIDownListBox* UIDownListBox::hostPanel(Node* host) {
    // The host is held weakly. A panel that exists already moves over at once, so host must not be
    // null then.
    _host = host;
    if (_panel) host->addChild(_panel.get());
    return this;
}

// The text has the whole field without it.
UIDownListBox* UIDownListBox::setArrowShow(bool to) {
    _fold->visible(to);
    _text->anchor(to ? 0 : .5f, .5f)->pos(to ? 10 : _options.width / 2, 0);
    return this;
}

UIDownListBox* UIDownListBox::setSeletedItemShow(bool to) {
    _fold->visible(to);
    _field->visible(to);
    _text->visible(to);
    return this;
}

UIDownListBox* UIDownListBox::addButtonRedState(int index) {
    // The dot sits on a button, and the buttons exist only after createList().
    if (!_panel) createList();
    if (index >= 1 && index <= int(_buttons.size()))
        UIUtil::updateObjRedWid(_buttons[std::size_t(index) - 1].get(), true);
    else
        WRITE_ERROR("a list of " + std::to_string(_buttons.size()) + " entries has no entry " + std::to_string(index),
                    "UIDownListBox");
    return this;
}

} // namespace zk
