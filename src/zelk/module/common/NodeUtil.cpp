/*
 * Puts together windows, shields, tabs and buttons from engine nodes and hangs them on the given
 * parent. Backgrounds sit at negative z, so content added later at the usual z lies in front of
 * them. Most callbacks are bound to the node that triggers them, and values they need later are
 * captured by copy.
 */
#include "module/common/NodeUtil.h"

#include "engine/Action.h"
#include "engine/CheckBox.h"
#include "engine/Sprite.h"
#include "module/common/choice/TabRow.h"
#include "module/manager/LinkManager.h"
#include "module/util/Palette.h"

namespace zk::NodeUtil {
namespace {

constexpr Size FirstLevel{1197, 695}, SecondLevel{640, 480}, ThirdLevel{470, 371};
constexpr float TabColumn = 67, FirstTitleX = 105;
constexpr float BandHeight = 300, BandTitleY = 112;
constexpr Size DoubleTab{150, 51};
constexpr float StrongerGap = 130;

Window* newPopup(Node* parent, const BgOptions& options, Size usual) {
    auto* window =
        parent->add<Window>(options.size == Size{} ? usual : options.size, options.title, WindowType::SecondLevel)
            ->onClose(options.closeFunc);
    // The shield is a child of the window, so it goes away with it. It gets the same callback as
    // the close button.
    if (options.shield) newShield(window, options.closeFunc, options.opacity)->z(-1);
    return window;
}

} // namespace

ColorLayer* newShield(Node* parent, Callback<void()> onTap, float opacity) {
    // Clamped before the cast, as a float outside 0 to 255 has no defined value as a byte: 300
    // becomes 255.
    auto* shield = parent->add<ColorLayer>(Color{0, 0, 0, std::uint8_t(std::clamp(opacity, 0.f, 255.f))});
    return shield->onTap({shield, [onTap] { onTap(); }});
}

Node* newBgLevel1(Node* parent, const BgOptions& options) {
    auto* level = parent->add<Node>();
    // The empty callback means that a tap beside a level 1 window doesn't close it, unlike the
    // popups.
    if (options.shield) newShield(level, {}, options.opacity)->z(-1);
    Size size = options.size == Size{} ? FirstLevel : options.size;
    // Turns a distance from the window's left edge into one from its middle. The usual size gives
    // 105 - (1197 - 67) / 2 = -460.
    float titleX = FirstTitleX - (size.width - TabColumn) / 2;
    // The window is narrower by the tab column and moves left by half of it, which leaves the
    // whole column free on the right.
    level
        ->add<Window>(Size{size.width - TabColumn, size.height}, options.title, WindowType::FirstLevel,
                      WindowOptions{.titleX = titleX})
        ->onClose(options.closeFunc)
        ->pos(-TabColumn / 2, 0);
    return level;
}
Window* newBgLevel2(Node* parent, const BgOptions& options) { return newPopup(parent, options, SecondLevel); }
Window* newBgLevel3(Node* parent, const BgOptions& options) { return newPopup(parent, options, ThirdLevel); }

Node* newObtainBBg(Node* parent, std::string_view title, Callback<void()> closeFunc) {
    auto* band = parent->add<Node>();
    // The shield lies one step below the band's pictures, which would be darkened otherwise. Its
    // width also sets that of the band.
    auto* shield = newShield(band, std::move(closeFunc), 150)->z(-2);
    band->add<Sprite9>("image/zhandou_di.png", Size{shield->width(), BandHeight})->z(-1);
    band->add<Sprite>("image/xinshouyindao_faguangdi.png")->z(-1)->scale(1.6f)->pos(0, BandTitleY);
    band->add<Sprite>(title)->pos(0, BandTitleY)->scale(1.4f)->run(scaleTo(.2f, 1)->ease("backOut"));
    return band;
}

ProgressTimer* newSectorCDEffect(Node* parent, const SectorCDOptions& options) {
    // The picture is a square around the circle, so a radius of 50 gives 100 x 100.
    auto* sweep = parent->add<ProgressTimer>("image/zhujiemian_jinengcd.png")
                      ->reverse(true)
                      ->size(options.abduce * 2, options.abduce * 2);
    sweep->run(options.cdTime, options.progress, 0, {sweep, [sweep, done = options.done] {
                                                         // Removing the sweep could destroy it together with
                                                         // this very callback. The reference keeps both until
                                                         // done has run, by which time the sweep is already
                                                         // off its parent.
                                                         Ref<Node> held = sweep;
                                                         sweep->remove();
                                                         done();
                                                     }});
    return sweep;
}

Node* newDoubleBtn(Node* parent, std::string_view image1, std::string_view image2, Callback<void(int)> callback) {
    auto* tabs = parent->add<TabRow>(std::vector<std::string>{"", ""}, DoubleTab, std::move(callback));
    int index = 0;
    for (std::string_view image : {image1, image2}) {
        // Tabs count from 1, hence the increment before the use. The callback gets its index from
        // the TabRow.
        CheckBox* tab = tabs->tab(++index);
        tab->add<Sprite>(image)->z(1)->pos(tab->width() / 2, tab->height() / 2);
    }
    return tabs->select(1);
}

Node* newTwoBeStrongBtn(Node* parent, const std::vector<StrongerWay>& ways, Callback<void()> before) {
    auto* row = parent->add<Node>();
    // Centres the row on its node: three ways stand at -130, 0 and 130. Without any the loop never
    // uses x.
    float x = -StrongerGap * float(ways.size() - 1) / 2;
    for (const StrongerWay& way : ways) {
        auto* button = row->add<Button>(way.image)->grows()->pos(x, 0);
        // before runs first, so a screen that it closes is gone before the link opens the next.
        // The link's id is copied because the list belongs to the caller.
        button->onTap({button, [before, linkId = way.linkId] {
                           before();
                           the<LinkManager>().gotoLink(linkId);
                       }});
        // A tap on the words clicks the button, so both take the same path.
        row->add<Label>(way.text, 20.f, Palette::COLOR_NEW_5)
            ->anchor(.5f, 1)
            ->pos(x, -button->height() / 2 - 2)
            ->onTap({button, &Button::click});
        x += StrongerGap;
    }
    return row;
}

} // namespace zk::NodeUtil
