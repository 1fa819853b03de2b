/*
 * Builds an icon out of layered sprites and lets its owner add marks, texts, effects and movement
 * to it. The constructor sets up background, picture, name and touch handling from the data; the
 * other parts are made when first asked for and kept in members, so that later calls can change or
 * remove them. A tap goes through click() to the listener. Movements share one action tag and one
 * remembered target, so a new one takes over from the one before.
 */
#include "module/common/item/IconCell.h"

#include "engine/Action.h"
#include "engine/Clip.h"
#include "engine/DigitText.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "module/common/ZelkUtil.h"

#include <algorithm>

namespace zk {
namespace {

constexpr Point IconPlace{0, 18};
constexpr Color DarkEdge{65, 65, 65, 255};
constexpr float OverName = .75f, MostText = 72;
constexpr int MoveTag = 1;
constexpr int FrontOrder = 99;

// A bare name is a frame of the main screen's sheet.
std::string framed(std::string_view file) {
    // "#" or "/" marks a full path: "a.png" becomes "#main2plist/a.png", while "word/a.png" stays
    // as it is.
    return (file.find_first_of("#/") == std::string_view::npos ? "#main2plist/" : "") + std::string(file);
}

} // namespace

IconCell::IconCell(const IconCellData& data, int key, Listener listener)
    : _data(data), _listener(std::move(listener)), _key(key) {
    _bg = add<Sprite9>(_data.bgImg)->pos(IconPlace);
    _icon = add<Sprite>(framed(_data.image))->pos(IconPlace);
    // Both scales at 0 fit the background to the icon, 4 smaller each way; if only one is 0, that
    // axis keeps the scale 1.
    if (_data.bgImgScaleX == 0 && _data.bgImgScaleY == 0) _bg->size(_icon->width() - 4, _icon->height() - 4);
    else _bg->scale(_data.bgImgScaleX ? _data.bgImgScaleX : 1, _data.bgImgScaleY ? _data.bgImgScaleY : 1);
    if (!_data.name.empty()) {
        if (!_data.noWordBg) {
            auto* strip = add<Sprite>(framed("zhujiemian_tubiaoduantiao.png"))->z(1);
            strip->scale((_icon->width() - 4) / strip->width());
        }
        _nameImage = add<Sprite>(framed(_data.name))->z(2);
        _icon->scale(OverName)->pos(IconPlace.x, IconPlace.y + 7); // its picture stands above its name
    }
    if (!_listener) return;
    _bg->onTouch({this, [this](const TouchEvent& event) {
                      // The icon is larger while the finger is down. Any other phase brings it
                      // back to 1, so a cancelled touch does not leave it enlarged.
                      bool held = event.phase == TouchEvent::Began || event.phase == TouchEvent::Moved;
                      scale(held ? 1.1f : 1);
                      if (event.phase == TouchEvent::Ended && _bg->isHit(event.at)) click();
                  }});
}

IconCell::~IconCell() { disposeEffect(); }

IconCell* IconCell::setIconClickFunc(Listener listener) { return _listener = std::move(listener), this; }
// The listener gets a fixed point of the background in screen coordinates, wherever the finger
// was.
void IconCell::click() { _listener(_key, _bg->toScreen({32, 34.5f}), this); }

void IconCell::showState(Ref<Node> badge) {
    // The old badge goes first, so a dot and a number never stand there together.
    removeState();
    _state = std::move(badge);
    addWidget(_state.get());
}

IconCell* IconCell::showDot() { return showState(new Sprite(framed("zhujiemian_hongdian.png"))), this; }

IconCell* IconCell::showNumber(int number) {
    Ref<Node> badge = new Node;
    bool many = number > 9;
    badge->add<Sprite>(framed("zhujiemian_hongdian.png"))->scale(1.1f);
    badge->add<Label>(many ? "9+" : std::to_string(number), many ? 12.f : 14.f)->anchor(.5f, .5f);
    return showState(badge), this;
}

IconCell* IconCell::removeState() {
    if (_state) _state->remove();
    _state = nullptr;
    return this;
}

IconCell* IconCell::addWidget(Node* widget) {
    if (!widget) return this;
    // iconWidth is read at this moment: 72 gives x = 31. Changing it later does not move a widget
    // that is already there.
    widget->pos(iconWidth / 2 - 5, 40);
    addChild(widget, 3);
    return this;
}

IconCell* IconCell::setTopText(std::string_view text, std::optional<Color> color, float fontSize) {
    if (text.empty()) {
        if (_text) _text->remove();
        _text = nullptr;
    } else if (_text) {
        _text->text(text);
        if (color) _text->color(*color);
    } else {
        // The font size counts only here, when the label is made; later calls change the text and,
        // if given, the colour.
        _text = add<Label>(text, fontSize, color.value_or(Color{}))
                    ->anchor(.5f, .5f)
                    ->pos(0, -25)
                    ->outline(DarkEdge)
                    ->letterSpacing(-1);
    }
    // A text wider than 72 is shrunk to fit: 90 gives 72 / 90 = 0.8, while 60 stays at 1. The
    // inner max avoids a division by zero.
    if (_text) _text->scale(std::min(1.f, MostText / std::max(1.f, _text->width()))); // its neighbours have theirs
    return this;
}

IconCell* IconCell::changeIconImage(std::string_view file) {
    if (file.empty()) return this;
    // Remembered as well, since showGoldEffect() cuts its flash from the current picture.
    _data.image = file;
    _icon->picture(framed(file));
    return this;
}

IconCell* IconCell::changeIconFont(std::string_view file) {
    if (!_nameImage || file.empty()) return this;
    _data.name = file;
    _nameImage->picture(framed(file));
    return this;
}

IconCell* IconCell::addActivityTips() {
    if (!_tips) _tips = add<Sprite>("word/zhujiemian_huodongbiaoqian")->anchor(.5f, 0)->pos(0, 50);
    return this;
}

IconCell* IconCell::removeActivityTips() {
    if (_tips) _tips->remove();
    _tips = nullptr;
    return this;
}

IconCell* IconCell::showIconDesc(std::string_view picture, Point at, bool bobs) {
    // A description that is already there stays, even if another picture is asked for;
    // delIconDesc() has to come first.
    if (_desc) return this;
    _desc = add<Sprite>(picture)->pos(at)->z(FrontOrder)->name("desc");
    // Up and down cancel out, so the picture does not drift however long it bobs.
    if (bobs) _desc->run(sequence({moveBy(.8f, {0, 10}), moveBy(.8f, {0, -10})})->forever());
    return z(FrontOrder);
}

IconCell* IconCell::delIconDesc() {
    if (!_desc) return this;
    _desc->remove();
    _desc = nullptr;
    return z(1);
}

IconCell* IconCell::setImageNum(std::string_view number) {
    if (!_number) _number = add<DigitText>("", NumCol::PUTONGGONGJI, -5.f)->z(3);
    _number->set(number);
    // The width depends on the digits, so the centring is done again after each change: 40 wide
    // starts at x = -20.
    _number->anchor(0, 0)->pos(-_number->width() / 2, 0);
    return this;
}

IconCell* IconCell::addBtnText(std::string_view name, std::string_view text, Point at) {
    // A label under this name only gets the new text and keeps its place, so `at` is ignored. A
    // node of another kind is replaced below.
    if (auto* label = dynamic_cast<Label*>(getBtnNode(name))) {
        label->text(text);
        return this;
    }
    Ref<Label> label = new Label(text, 20);
    label->anchor(.5f, .5f);
    return addBtnSprite(name, label.get(), at);
}

IconCell* IconCell::addBtnSprite(std::string_view name, Node* node, Point at) {
    if (name.empty() || !node) return this;
    // The node may be the one already held under this name; this reference keeps it alive while
    // delBtnNode() lets go of it.
    Ref<Node> held = node;
    delBtnNode(name);
    node->pos(at);
    addChild(node, 3);
    _named[std::string(name)] = held;
    return this;
}

IconCell* IconCell::delBtnNode(std::string_view name) {
    auto found = _named.find(name);
    if (found == _named.end()) return this;
    found->second->remove();
    _named.erase(found);
    return this;
}

Node* IconCell::getBtnNode(std::string_view name) const {
    auto found = _named.find(name);
    return found == _named.end() ? nullptr : found->second.get();
}

IconCell* IconCell::createIconImage(std::string_view file) {
    if (file.find("spine") != std::string_view::npos) {
        // One figure at a time: the old one is disposed of before its reference is overwritten.
        if (_figure) _figure->dispose();
        _figure = ZelkUtil::playSpine({.file = file, .parent = this, .y = -10});
    } else {
        _icon = add<Sprite>(framed(file))->pos(0, 20);
    }
    return this;
}

IconCell* IconCell::addEffectMovie(std::uint32_t movie) {
    if (movie && !_movies.contains(movie))
        _movies[movie] = ZelkUtil::playMovie({.movieName = movie, .parent = this, .y = 11, .loopTime = -1});
    return this;
}

IconCell* IconCell::disposeEffect() {
    if (_figure) _figure->dispose();
    _figure = nullptr;
    // The map is emptied before the first movie is disposed of, so a second call finds nothing
    // left to do.
    for (auto& [id, movie] : std::exchange(_movies, {})) movie->dispose();
    return this;
}

void IconCell::showGoldEffect() {
    // The icon's own picture is the stencil, so the flash keeps its outline. It brightens from 100
    // to 220, fades to 1 and then removes itself.
    auto* flash = add<StencilNode>(new Sprite(framed(_data.image)))->pos(IconPlace)->cascadeOpacity(true)->opacity(100);
    flash->add<Sprite9>(framed("zhujiemian_tubiaodi1.png"), Size{iconWidth - 5, 75});
    flash->run(sequence({fadeTo(.3f, 220), fadeTo(.5f, 1), removeSelf()}));
}

void IconCell::startMove(Point to, float time, bool leaves) {
    // Stopping a hide halfway also stops the detachSelf() at its end, so an icon that is shown
    // again stays in its parent.
    stopAction(MoveTag);
    Ref<Action> way = leaves ? sequence({moveTo(time, to), detachSelf()}) : moveTo(time, to);
    run(way->tag(MoveTag));
    // Set at the start, so getTarPos() already gives the destination while the icon is still on
    // its way.
    _target = to, _hasTarget = true;
}

IconCell* IconCell::moveToShow(Point to, float time) { return startMove(to, time, false), this; }
IconCell* IconCell::moveToHide(Point to, float time) { return startMove(to, time, true), this; }
Point IconCell::getTarPos() const { return _hasTarget ? _target : pos(); }

IconCell* IconCell::setTarPos(Point to) {
    // Without this a running move would carry the icon away from the place set here.
    stopAction(MoveTag);
    _target = to, _hasTarget = true;
    return pos(to);
}

} // namespace zk
