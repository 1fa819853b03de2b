/*
 * Draws a window frame with an optional title and close button, all placed from the window's
 * centre. What differs between the types is kept in lookOf, roomOf and titlePlace, and the type is
 * fixed once the window is made. setBg sets the size and options, from which the places of title
 * and button follow, so it moves them along. setTitle and onClose replace what was there before,
 * and given nothing they just take it away.
 */
#include "module/common/window/Window.h"

#include "core/Language.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "engine/text/WordPicture.h"

#include <algorithm>

namespace zk {
namespace {

constexpr std::string_view Cross = "#common2plist/cm_but_guanbi_normal.png";
constexpr std::string_view SmallCross = "#common2plist/cm_but_xiaoguanbi_normal.png";
constexpr std::string_view ContentPanel = "#common2plist/tongyong_toudi1.png";
constexpr std::string_view TitleBacking = "image/tongyong_dibantaitou1.png";
constexpr float LowBand = 34; // room for words in the band of a SecondLevel window
constexpr Color TitleColor = Color::rgb(0x3a4c6d);

// What the kinds of frames differ in.
struct Look {
    std::string_view frame;
    Point offset;
    Rect stretched;
    std::string_view close;
    Point closePlace; // from the upper right corner
};

// WindowType counts from 1, so the rows must stand in the order of the enum: SpecialLevel is 3 and
// takes the third row. A value outside the table gets the plain frame with the small cross.
const Look& lookOf(WindowType type) {
    static const Look looks[] = {
        {"#common2plist/tongyong_erjidiban.png", {-20, 10}, {550, 140, 1, 1}, Cross, {-30, -52}},
        {"#common2plist/tongyong_sanjidiban.png", {0, 0}, {160, 90, 1, 1}, Cross, {-15, -10}},
        {"#common2plist/tongyong_teshudiban.png", {0, 0}, {20, 24, 1, 1}, Cross, {-5, -10}},
        {"image/lingchong_beijing.png", {0, 0}, {}, "#common2plist/cm_but_fanhui_normal.png", {-30, -30}},
        {"image/tongyong_diban_a.png", {0, -8}, {155, 87, 1, 1}, "image/cm_but_guanbi_normal1.png", {-30, -27}},
        {"#common2plist/lixianguaji_tanchuangdi.png", {0, 0}, {160, 90, 1, 1}, SmallCross, {-5, -10}},
    };
    static const Look other{"#common2plist/tongyong_teshudiban.png", {0, 0}, {20, 24, 1, 1}, SmallCross, {-5, -10}};
    int index = int(type) - 1;
    return index >= 0 && index < int(std::size(looks)) ? looks[index] : other;
}

// The middle of the room for content, and what frame, title and margins take of the window's size.
struct Room {
    Point middle;
    Size taken;
};

// Used by area(). A new type needs its own case here if its content mustn't get the default
// margins of 20 on each side.
Room roomOf(WindowType type) {
    switch (type) {
    case WindowType::FirstLevel: return {{-20, -23}, {44, 112}};
    case WindowType::SecondLevel: return {{0, -20}, {48, 92}};
    case WindowType::BgLevel: return {{0, -40}, {80, 120}};
    case WindowType::PlatformType:
    case WindowType::SecondLevelNew: return {{0, -27}, {48, 106}};
    default: return {{0, 0}, {40, 40}};
    }
}

bool isPicture(std::string_view title) { return title.starts_with('#') || title.ends_with(".png"); }

} // namespace

// The title's place depends on the size and options, so setBg has to run first.
Window::Window(Size size, std::string_view title, WindowType type, const WindowOptions& options) : _type(type) {
    setBg(size, options);
    setTitle(title);
}

Window* Window::setBg(Size size, const WindowOptions& options) {
    _options = options;
    // A BgLevel window takes the size of the screen, whatever size was passed.
    _winSize = _type == WindowType::BgLevel ? the<Scene>().size() : size;
    const Look& look = lookOf(_type);
    // The frame picture is made once; later calls change its size.
    if (!_bg) {
        _bg = add<Sprite9>(look.frame, _winSize, look.stretched)->pos(look.offset);
        _bg->onTouch({this, [](const TouchEvent&) {}}); // nothing below the window is touched through it
    }
    // Takes away the content panel of an earlier call, which would otherwise stay under the new
    // one. Whatever else was added to the background goes with it.
    _bg->size(_winSize)->removeChildren();
    if (_type == WindowType::SpecialLevel && options.showContentBg) {
        // A 480 x 350 window with the default offsets and an offHeight of 78 gets a panel of 464 x
        // 264, since 350 - 8 - 78 = 264.
        float below = options.offHeight >= 0 ? options.offHeight : options.offy;
        Size panel{_winSize.width - 2 * options.offx, _winSize.height - options.offy - below};
        // Children of the background are placed from its lower left corner, not from the window's
        // centre; the panel hangs by its top edge.
        _bg->add<Sprite9>(ContentPanel, panel)->anchor(.5f, 1)->pos(_winSize.width / 2, _winSize.height - options.offy);
    }
    // Neither exists yet when the constructor calls this.
    if (_title) _title->pos(titlePlace());
    if (_closeBtn) _closeBtn->pos(closePlace());
    return this;
}

// A SecondLevel window of 490 x 365 leaves 442 x 273 around the point (0, -20), so the rectangle
// starts at (-221, -156.5).
Rect Window::area() const {
    auto [middle, taken] = roomOf(_type);
    Size room{_winSize.width - taken.width, _winSize.height - taken.height};
    return {middle.x - room.width / 2, middle.y - room.height / 2, room.width, room.height};
}

Point Window::closePlace() const { return Point{_winSize.width / 2, _winSize.height / 2} + lookOf(_type).closePlace; }

Point Window::titlePlace() const {
    float top = _winSize.height / 2;
    switch (_type) {
    case WindowType::FirstLevel: return {_options.titleX, top - 35};
    case WindowType::SecondLevel: return {0, top - 25};
    case WindowType::BgLevel: return {-_winSize.width / 2 + 80, top - 19};
    case WindowType::PlatformType: return {0, top - 19};
    default: return {0, top - 32};
    }
}

Window* Window::setTitle(std::string_view title) {
    if (_title) _title->remove();
    _title = nullptr;
    // A title for a type without a place for it is dropped silently, and an earlier one is gone by
    // then.
    bool hasPlace =
        _type >= WindowType::FirstLevel && _type <= WindowType::SecondLevelNew && _type != WindowType::SpecialLevel;
    if (title.empty() || !hasPlace) return this;
    // "a.png|b.png" gives the title "a.png" and the icon "b.png". Without a bar the whole text is
    // the title and the icon is empty.
    std::string_view shown = title.substr(0, title.find('|'));
    std::string_view icon = shown.size() < title.size() ? title.substr(shown.size() + 1) : std::string_view();
    _title = add<Node>()->pos(titlePlace())->z(20);
    if (_type == WindowType::PlatformType) _title->add<Sprite>(TitleBacking)->pos(0, -4);
    auto* words = isPicture(shown) ? _title->add<Sprite>(shown) : nullptr;
    bool isLight = _type == WindowType::SecondLevel || _type == WindowType::SecondLevelNew;
    // A picture is kept on a dark band, or on a light one if its words aren't known. Otherwise a
    // light band gets the words as a plain label.
    if (words && (!isLight || words->picture()->words.empty())) {
        // Shrinks a tall picture to the band but doesn't enlarge a low one: a height of 68 gives a
        // scale of .5. The inner limit avoids dividing by a height of 0.
        if (_type == WindowType::SecondLevel) words->scale(std::min(1.f, LowBand / std::max(1.f, words->height())));
        if (!icon.empty()) _title->add<Sprite>(icon)->scale(.7f)->pos(-words->width() / 2 - 28, 0);
    } else if (isLight) { // drawn words are made for dark bands
        // The words are copied before the picture that holds them is removed.
        std::string text = words ? words->picture()->words : textOrKey(shown);
        if (words) words->remove();
        _title->add<Label>(text, 26)->color(TitleColor);
    } else { // on a dark band
        _title->add<Sprite>(drawWords(textOrKey(shown), "title", 30));
    }
    return this;
}

Window* Window::onClose(Callback<void()> handler) {
    if (_closeBtn) _closeBtn->remove();
    _closeBtn = nullptr;
    if (!handler) return this;
    _closeBtn = add<Button>(lookOf(_type).close)->pos(closePlace())->z(1000);
    // Tapping runs the handler and nothing else, so the window stays unless the handler closes it.
    _closeBtn->onTap({this, [handler] { handler(); }});
    return this;
}

} // namespace zk
