/*
 * Draws sample pages of text and takes pictures of them, to be judged by eye; apart from a minimum
 * width for the digit fonts nothing is compared in code. Each page is a node added to the frame
 * layer and is removed after its picture, so that it doesn't stay on the layer. The looks run down
 * from the top in rows, and the digit fonts go on in a second column when the first is full.
 */
#include "engine/DigitText.h"
#include "engine/EditBox.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Shapes.h"
#include "engine/Sprite.h"
#include "module/LayerManager.h"
#include "module/util/Palette.h"
#include "support/PlayerTest.h"

namespace zk {
namespace {

class TextGallery : public PlayerTest {};

constexpr Color Ink = Color::rgb(0x172d3a);

// Every look that a text can take, on the light and the dark grounds that it stands on.
TEST_F(TextGallery, Looks) {
    Ref<Node> page = the<LayerManager>().getLayer(LAYER::FRAME_LAYER)->add<Node>();
    page->add<ColorLayer>(Color::rgb(0xf3ebd8), Size{640, 720})->anchor(0, 0);
    page->add<ColorLayer>(Ink, Size{640, 720})->anchor(0, 0)->pos(640, 0);
    float y = 700;
    // Puts the same label on both halves and moves y down for the next row, by the line height and
    // a gap of 6: a size of 18 takes 27.6. The change is applied after the label is placed,
    // because one row reads x to choose its outline.
    auto row = [&](float size, auto change) {
        for (float x : {20.f, 660.f}) {
            auto* label =
                page->add<Label>("战力Agy 12,345级，「云中客」", size, x < 640 ? Palette::COLOR_NEW_5 : Color{});
            label->anchor(0, 1)->pos(x, y);
            change(*label);
        }
        y -= size * 1.2f + 6;
    };
    row(14, [](Label&) {});
    row(18, [](Label&) {});
    row(18, [](Label& l) { l.outline(l.x() < 640 ? Color{255, 255, 255, 255} : Color{0, 0, 0, 255}); });
    row(22, [](Label& l) { l.color({255, 240, 200, 255})->outline(Color::rgb(0x5b2a08), 2); });
    row(22, [](Label& l) { l.shadow({0, 0, 0, 150}, {1, -2}); });
    row(22, [](Label& l) { l.bold(); });
    row(22, [](Label& l) { l.slant()->underline(); });
    row(22, [](Label& l) { l.letterSpacing(8); });
    row(40, [](Label& l) { l.bold()->outline(Color::rgb(0x5b2a08), 2)->color(Color::rgb(0xfcf0cf)); });

    constexpr std::string_view Long = "#e06a00【世界】#4e6070云中客：求组古墓疑云，<line:77>点击加入#4e6070，等级<fs24>"
                                      "#da1a2780<fs18>#4e6070以上！Come with us, level (80).";
    // Columns 190 wide at x 20, 225 and 430 end at 620, so all three alignments stay on the light
    // half.
    float x = 20;
    for (Align align : {Align::Left, Align::Centre, Align::Right}) {
        page->add<RichText>(Long, 18.f)->wrap(190)->align(align)->lineSpacing(2)->anchor(0, 1)->pos(x, y);
        x += 205;
    }
    page->add<Label>("竖排，文字", 20.f)->upright()->anchor(0, 1)->pos(1230, 380);
    page->add<RichText>()
        ->set({{.text = "获得"},
               {.picture = "#main2plist/icon_131.png", .scale = .4f},
               {.text = "古剑×1", .color = Color::rgb(0xf7b71e), .outline = 1}})
        ->anchor(0, 1)
        ->pos(660, y);

    auto* typed = page->add<EditBox>(Size{180, 40}, "image/denglu_fuwuqiditu.png")->setText("云中客gy");
    typed->pos(760, 270);
    page->add<EditBox>(Size{180, 40}, "image/denglu_fuwuqiditu.png")->hint("输入名字")->pos(960, 270);
    // The box is focused before it gets a composition, so the picture shows letters still being
    // composed behind the finished text.
    typed->focus();
    typed->setComposition("lai");
    shot("text-looks");
    page->remove();
}

// All digit fonts with every sign that they have.
TEST_F(TextGallery, Digits) {
    Ref<Node> page = the<LayerManager>().getLayer(LAYER::FRAME_LAYER)->add<Node>();
    page->add<ColorLayer>(Ink, Size{1280, 720})->anchor(0, 0);
    float x = 20, y = 700;
    for (int font = 0; font <= int(NumCol::ZHANLI_SHUXING); ++font) {
        auto* digits = page->add<DigitText>("0123456789+-.%:/()ABCDLabcdefghijklmnopqrstuvwxyz", NumCol(font));
        EXPECT_GT(digits->width(), 100) << font;
        // The height is checked before the font is placed. One that would reach below 0 starts the
        // right column, at x 660 and back at the top.
        if (y - digits->height() < 0) x += 640, y = 700;
        digits->anchor(0, 1)->pos(x, y);
        y -= digits->height();
    }
    shot("text-digits");
    page->remove();
}

} // namespace
} // namespace zk
