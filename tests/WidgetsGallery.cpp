/*
 * Sets out the plain controls on one page in their different states and takes a picture of it.
 * Buttons, check boxes, progress displays, clipped nodes and a list are placed first; then touches
 * bring about the states that cannot be set by a call. A flick leaves the list moving while two
 * fingers hold a button and a check box. The picture has to be taken before the fingers are lifted
 * and the page is removed.
 */
#include "engine/Button.h"
#include "engine/CheckBox.h"
#include "engine/Clip.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/ProgressBar.h"
#include "engine/ProgressTimer.h"
#include "engine/Shapes.h"
#include "engine/Sprite.h"
#include "module/LayerManager.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "support/PlayerTest.h"

namespace zk {
namespace {

class WidgetsGallery : public PlayerTest {};

// The states of the plain controls side by side: under the finger, on their way, half full, cut.
TEST_F(WidgetsGallery, States) {
    struct Owner : Object {};
    Ref<Owner> owner = new Owner;
    // The page's origin is the centre of the screen, so positions on it count from there, while
    // the touches further down use screen coordinates.
    Ref<Node> page = the<LayerManager>().getLayer(LAYER::FRAME_LAYER)->add<Node>()->pos(the<Scene>().centre());
    page->add<ColorLayer>(Color::rgb(0xcfdbe0));
    auto caption = [&](Point at, std::string_view text) {
        page->add<Label>(text, 16.f, Palette::COLOR_NEW_5)->anchor(0, .5f)->pos(at);
    };

    caption({-620, 335}, "按钮：平常、按下、不可用、灰色、图标");
    constexpr Size ButtonSize{150, 52};
    page->add<Button>(UIUtil::BLUE, "平常")->size(ButtonSize)->pos(-540, 285);
    // Kept in a variable because a finger is put on it later; its second label shows only while it
    // is held.
    auto* held =
        page->add<Button>(UIUtil::BLUE, "按下")->size(ButtonSize)->pos(-370, 285)->stateLabel(Button::Pressed, "松开");
    page->add<Button>(UIUtil::YELLOW, "领取")
        ->size(ButtonSize)
        ->pos(-200, 285)
        ->stateLabel(Button::Disabled, "已领取", Palette::COLOR_NEW_12)
        ->enabled(false);
    page->add<Button>(UIUtil::BLUE, "灰色")->size(ButtonSize)->pos(-30, 285)->grey(true, true);
    page->add<Button>("#common2plist/cm_but_jiahao_normal.png")->pos(100, 285);

    caption({-620, 225}, "勾选：关、开、按下");
    constexpr std::string_view Off = "#common2plist/tongyong_gouxuankuang.png",
                               On = "#common2plist/tongyong_gouxuan.png";
    float x = -590;
    // The boxes stand at x -590, -430 and -270. The last two are both on, and the third is held
    // down for the picture.
    for (bool on : {false, true, true}) {
        page->add<CheckBox>(Off, On, "自动使用")->labelColor(Palette::COLOR_NEW_5)->selected(on)->pos(x, 185);
        x += 160;
    }

    caption({-620, 130}, "进度：从左、从右、从边上、绕中心");
    x = -540;
    for (auto direction : {ProgressBar::ToRight, ProgressBar::ToLeft}) {
        page->add<Sprite9>("#common2plist/tongyong_jindutiaodi.png", Size{160, 16})->pos(x, 95);
        page->add<ProgressBar>("#common2plist/tongyong_jindutiao.png", Size{160, 16}, direction)
            ->percent(65)
            ->pos(x, 95);
        x += 180;
    }
    x = -270;
    for (auto kind : {ProgressTimer::FromLeft, ProgressTimer::FromTop, ProgressTimer::Radial}) {
        // x moves on inside this call, and the timer on the next line uses the new value, so each
        // timer lies exactly on its faint picture. From -270 the pairs come to stand at -180, -90
        // and 0.
        page->add<Sprite>("#main2plist/icon_131.png")->scale(.8f)->opacity(90)->pos(x += 90, 90);
        page->add<ProgressTimer>("#main2plist/icon_131.png", kind)->percent(65)->scale(.8f)->pos(x, 90);
    }
    page->add<Sprite>("#main2plist/icon_134.png")->scale(.8f)->pos(x += 90, 90);
    page->add<ProgressTimer>("image/zhujiemian_jinengcd.png")->reverse(true)->percent(35)->size(72, 72)->pos(x, 90);

    caption({-620, 20}, "裁剪：窗口、圆形、模板、画进图中");
    auto* clip = page->add<ClipNode>(Size{150, 130})->anchor(0, 0)->pos(-610, -130);
    clip->add<Sprite9>("#common2plist/tongyong_baidiban.png", Size{150, 130})->pos(75, 65);
    clip->add<Label>("超出窗口的文字看不见", 26.f, Palette::COLOR_NEW_5)->anchor(0, .5f)->pos(10, 65);
    // The window is smaller than the 150 by 130 node, so both the ground and the long text are cut
    // at its edges.
    clip->window({0, 20, 130, 90});
    page->add<RoundPicture>("#main2plist/icon_131.png", 42)->pos(-390, -65);
    Ref<Node> shape = new Sprite("#main2plist/icon_134.png");
    auto* stencil = page->add<StencilNode>(shape, .5f)->pos(-270, -65);
    // The layer is a plain square of 200, but as a child of the stencil node it shows only within
    // the picture's shape.
    stencil->add<ColorLayer>(Color::rgb(0x35998a))->size(200, 200)->anchor(.5f, .5f)->pos(0, 0);
    auto* render = page->add<RenderNode>(Size{150, 100})->pos(-130, -65);
    // Clearing comes before the painting, as it would wipe out whatever had been painted earlier.
    render->clear({15, 30, 40, 200});
    for (float at : {30.f, 75.f, 120.f})
        render->paint((new Sprite("#main2plist/icon_131.png"))->scale(.5f)->pos(at, 50));

    caption({230, 335}, "列表：在滑动");
    auto* list = page->add<ListView>(Size{360, 600}, 60.f)->gap(6)->anchor(0, 0)->pos(230, -290);
    // The first callback gives the number of rows, the second fills a row whenever the list needs
    // it.
    list->rows({owner.get(), [] { return 60; }},
               {owner.get(), [](ListRow& row) {
                    // A row can come back for another index, so its children are made only once.
                    // Size, positions and text depend on the index and are set on every call, or
                    // the row would keep those of its last use.
                    if (row.isNew()) {
                        row.add<Sprite9>("#common2plist/cm_but_xialahongbai_normal.png")->name("ground");
                        row.add<Label>("", 20.f, Palette::COLOR_NEW_5)->name("text")->anchor(0, .5f);
                    }
                    // Indexes that divide by 4 get the tall row with two lines of text: 8 is 110
                    // high, 9 is 60.
                    float height = row.index() % 4 ? 60 : 110;
                    row.size(360, height);
                    row.child("ground")->size(348, height)->pos(174, height / 2);
                    row.child<Label>("text")
                        ->text("第" + std::to_string(row.index()) + "行" +
                               (row.index() % 4 ? "" : "，有两行文字\n这一行更高"))
                        ->pos(20, height / 2);
                }});
    // The quick drag leaves the list gliding, and the picture follows soon enough to catch it on
    // its way.
    drag({1050, 200}, {1050, 420}, .1);
    press(held->toScreen({50, 20}));
    // A second finger, number 1, so the button stays held at the same time. With the screen's
    // centre at (640, 360), this point is (-270, 185) on the page, the third check box.
    the<Scene>().touch(TouchEvent::Began, {370, 545}, 1);
    // Gives the pressed states time to show before the label is checked and the picture taken.
    wait(.1);
    EXPECT_TRUE(sees("松开"));
    shot("widgets-states");
    // Both fingers are taken off before the page goes, so no touch is left on a removed control.
    // The button's finger goes up far away from it and the other is cancelled, so neither ends as
    // a tap.
    release({0, 0});
    the<Scene>().touch(TouchEvent::Cancelled, {370, 545}, 1);
    page->remove();
}

} // namespace
} // namespace zk
