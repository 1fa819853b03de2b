/*
 * Puts together a small window from its options: frame, mask, title, cross and up to two answers,
 * all placed from the middle. The cross, the mask and a No without its own callback end in close,
 * which hands over to onExitCallBack. If an entrance effect is wanted, it waits until the node has
 * entered the scene, because it needs the parent to work out positions.
 */
#include "module/common/window/PopWindow.h"

#include "core/Language.h"
#include "engine/Action.h"
#include "engine/Scene.h"
#include "engine/Shapes.h"
#include "engine/Sprite.h"
#include "module/util/UIUtil.h"

namespace zk {
namespace {

constexpr std::string_view Cross = "#common2plist/cm_but_guanbi_normal.png",
                           SmallCross = "#common2plist/cm_but_xiaoguanbi_normal.png";

struct Look {
    std::string_view frame;
    Rect stretched;
    std::string_view close;
    Point closePlace; // from the upper right corner
};
// Indexed by winType; the first row also serves for numbers outside 1 to 4.
constexpr Look Looks[] = {
    {"#common2plist/tongyong_tipsdiban.png", {}, SmallCross, {-10, -10}},
    {"#common2plist/tongyong_diban_a.png", {393, 313, 1, 1}, Cross, {-97, -55}},
    {"#common2plist/tongyong_erjidiban.png", {}, Cross, {-20, -30}},
    {"#common2plist/tongyong_erjidiban.png", {}, SmallCross, {-10, -10}},
    {"#common2plist/tongyong_sanjidiban.png", {}, Cross, {-5, -5}},
};
constexpr float MoveSpeed = 800; // points a second

} // namespace

PopWindow::PopWindow(PopWindowOptions options) : _options(std::move(options)) {
    const Look& look = Looks[_options.winType >= 1 && _options.winType <= 4 ? _options.winType : 0];
    Size half{_options.winSize.width / 2, _options.winSize.height / 2};
    // The mask lies at -2 and the frame at -1, so content added later at the usual 0 shows above
    // both.
    if (_options.isMask)
        add<ColorLayer>(_options.maskLayerColor)->z(-2)->onTouch({this, [this](const TouchEvent& event) {
                                                                      // Only the start of a touch counts, so one touch
                                                                      // doesn't close several times as it moves and ends.
                                                                      if (event.phase == TouchEvent::Began) close();
                                                                  }});
    _window = add<Sprite9>(look.frame, _options.winSize, look.stretched)->z(-1);
    // Does nothing but take the touch, which would otherwise reach the mask below and close the
    // window.
    _window->onTouch({this, [](const TouchEvent&) {}});
    if (!_options.titleRes.empty()) {
        auto* title = add<Sprite>(_options.titleRes);
        if (_options.titleInMiddle) title->anchor(.5f, 1)->pos(0, half.height - 20);
        else title->anchor(0, 1)->pos(20 - half.width, half.height - 20);
    }
    if (_options.isCloseBtn)
        add<Button>(look.close)
            ->z(100)
            ->pos(half.width + look.closePlace.x, half.height + look.closePlace.y)
            ->onTap({this, &PopWindow::close});
    // The modes work as bits: Yes is 1, No is 2 and Both is 3, so each test below also holds for
    // Both. At a width of 600 two answers stand at 100 and -100, a single one at 0.
    bool both = _options.btnMode == PopWindowOptions::Both;
    if (_options.btnMode & PopWindowOptions::Yes) {
        _yes = addAnswer(both ? _options.winSize.width / 6 : 0, _options.btnYesLabel, "popwindow_queding");
        _yes->onTap({this, [this] { _options.btnYesCallBack(); }});
    }
    if (_options.btnMode & PopWindowOptions::No) {
        _no = addAnswer(both ? -_options.winSize.width / 6 : 0, _options.btnNoLabel, "popwindow_quxiao");
        _no->onTap({this, [this] { _options.btnNoCallBack ? _options.btnNoCallBack() : close(); }});
    }
    if (_options.effect != PopWindowOptions::Still) onEnter({this, &PopWindow::enter});
}

Button* PopWindow::addAnswer(float x, const std::string& label, std::string_view usual) {
    // Turns a height above the lower edge into one from the middle: 40 in a window 300 high gives
    // -110.
    return add<Button>(UIUtil::YELLOW, label.empty() ? getLang(usual) : label, 20.f)
        ->pos(x, _options.btnHeight - _options.winSize.height / 2);
}

// Doesn't remove the window; that is left to the callback's owner.
void PopWindow::close() { _options.onExitCallBack(); }

void PopWindow::enter() {
    // Clears the handler so that the entrance plays once, even if the node enters again.
    onEnter({});
    if (_options.effect == PopWindowOptions::Pop) {
        scale(.1f)->run(scaleTo(.15f, 1));
        return;
    }
    Size screen = the<Scene>().size(), own = _options.winSize;
    Point from = _options.effectFrom, way;
    // The first edge that fits decides, so in a corner left or right wins over top or bottom. The
    // window starts with its middle at the given point and moves by its own width or height: 600
    // across takes .75 seconds. A point inside the screen leaves the way at zero, and the window
    // just stands there.
    if (from.x <= 0) way.x = own.width;
    else if (from.x >= screen.width) way.x = -own.width;
    else if (from.y >= screen.height) way.y = -own.height;
    else if (from.y <= 0) way.y = own.height;
    pos(parent()->fromScreen(from));
    if (way != Point{}) run(moveBy((std::abs(way.x) + std::abs(way.y)) / MoveSpeed, way));
}

} // namespace zk
