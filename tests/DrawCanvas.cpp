/*
 * Draws small scenes and compares single pixels with colours worked out beforehand, for tints,
 * blending, clips, stencils, nine-slices and textures that are drawn into. A test hands paint() a
 * closure that draws on `canvas` and gets the finished pixels back; y grows upwards. Sample points
 * lie a little inside or outside an edge, where rounding can't decide the outcome. Counts of draw
 * calls are checked as well, since looks and clips that differ must still share a batch.
 */
#include "engine/Clip.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "support/Painting.h"

#include <numbers>

namespace zk {
namespace {

using DrawCanvas = Painting;

constexpr Color Black{0, 0, 0, 255}, White{}, Red{255, 0, 0, 255}, Green{0, 255, 0, 255}, Blue{0, 0, 255, 255};
constexpr Rect All{0, 0, 100, 100};

// The right factor applies first: turn about the origin, then move the origin to `around`. A box
// of -20 to 20 therefore ends up centred on that point.
Affine turned(float degrees, Point around) {
    float angle = degrees * std::numbers::pi_v<float> / 180, cos = std::cos(angle), sin = std::sin(angle);
    return Affine{1, 0, 0, 1, around.x, around.y} * Affine{cos, sin, -sin, cos, 0, 0};
}

TEST_F(DrawCanvas, EveryLookGoesOutInOneCall) {
    // Expected colours over a backdrop of 40. Half seen: 200 * .5 + 40 * .5 = 120. Added: 200 + 40
    // = 240, and at half alpha 100 + 40 = 140. Tinted: 200 * 128 / 255 = 100. Grey weighs the
    // channels: .299 * 200 + .587 * 100 + .114 * 50 = 124.
    struct {
        const char* what;
        Color picture;
        Paint paint;
        Color shown;
    } const cases[] = {
        {"as it is", {200, 100, 50, 255}, {}, {200, 100, 50, 255}},
        {"tinted", {200, 100, 50, 255}, {.tint = {128, 255, 0, 255}}, {100, 100, 0, 255}},
        {"half seen", {200, 100, 50, 255}, {.alpha = .5f}, {120, 70, 45, 255}},
        {"half opaque itself", {200, 100, 50, 128}, {}, {120, 70, 45, 255}},
        {"grey", {200, 100, 50, 255}, {.grey = true}, {124, 124, 124, 255}},
        {"grey, then tinted", {200, 100, 50, 255}, {.tint = {255, 0, 0, 255}, .grey = true}, {124, 0, 0, 255}},
        {"as light", {200, 100, 50, 255}, {.blend = Blend::Add}, {240, 140, 90, 255}},
        {"as half the light", {200, 100, 50, 255}, {.alpha = .5f, .blend = Blend::Add}, {140, 90, 65, 255}},
        {"not at all", {200, 100, 50, 255}, {.alpha = 0}, {40, 40, 40, 255}},
    };
    std::vector<Ref<Picture>> pictures;
    for (const auto& one : cases) pictures.push_back(plain(one.picture));
    Pixels seen = paint(
        [&] {
            for (std::size_t i = 0; i < pictures.size(); ++i)
                canvas.picture(*pictures[i], {}, {float(i) * 10, 0, 10, 10}, cases[i].paint);
        },
        {40, 40, 40, 255});
    // Each picture is 10 wide and read in its middle, away from its neighbours.
    for (std::size_t i = 0; i < pictures.size(); ++i)
        EXPECT_TRUE(alike(seen.at(float(i) * 10 + 5, 5), cases[i].shown))
            << cases[i].what << seen.at(float(i) * 10 + 5, 5);
    // Tint, grey and blend differ from picture to picture, yet none may force a call of its own.
    EXPECT_EQ(canvas.drawCalls(), 1);
}

TEST_F(DrawCanvas, ErasingMakesAHoleAndEndsWithItsPicture) {
    Pixels seen = paint([&] {
        canvas.fill({}, All, {.tint = Red});
        // Erasing takes the alpha along with the colour, so the hole ends at 0, 0, 0, 0 instead of
        // black. The green bar drawn across it next must cover it normally.
        canvas.fill({}, {0, 0, 50, 100}, {.blend = Blend::Erase});
        canvas.fill({}, {0, 0, 100, 10}, {.tint = Green});
    });
    EXPECT_EQ(seen.at(25, 50), (Color{0, 0, 0, 0}));
    EXPECT_EQ(seen.at(75, 50), Red);
    EXPECT_EQ(seen.at(25, 5), Green);
}

// More textures than one call can read, and more pictures than it can hold.
TEST_F(DrawCanvas, LargePicturesAndCrowdsKeepTheirColours) {
    std::vector<Ref<Picture>> large;
    std::vector<Color> colors;
    for (int i = 0; i < 7; ++i) {
        // With i up to 6 the red reaches 180 and the green falls to 75, so neither leaves the
        // range of a byte.
        colors.push_back({std::uint8_t(i * 30), std::uint8_t(255 - i * 30), 9, 255});
        large.push_back(plain(colors.back(), 600, 2)); // too long for the atlas
    }
    Pixels seen = paint([&] {
        // 1429 pictures for each texture: 9999 / 1429 is 6, so the index stays within the seven.
        // Every column runs through its 100 rows many times over.
        for (int i = 0; i < 10000; ++i)
            canvas.picture(*large[std::size_t(i / 1429)], {}, {float(i / 1429) * 10, float(i % 100), 10, 1}, {});
    });
    for (std::size_t i = 0; i < large.size(); ++i)
        for (int y : {0, 50, 99}) EXPECT_EQ(seen.at(float(i) * 10 + 5, float(y)), colors[i]) << i;
    EXPECT_EQ(canvas.sprites(), 10000);
    EXPECT_LE(canvas.drawCalls(), int(large.size()) + 2); // one for each, and one more where a batch is full
}

TEST_F(DrawCanvas, ClipsCutWhatReachesOverThem) {
    // `box` is given in the coordinates of `place`. The mirrored one maps x to 100 - x, so 20 to
    // 60 becomes 40 to 80. Turned by 45 degrees, the corners reach 28.3 from the centre: {50, 75}
    // is inside, {32, 32} is not. Slanted, x grows by half of y, so at y = 78 the box runs from 59
    // to 79.
    struct {
        const char* what;
        Affine place;
        Rect box;
        std::vector<Point> in, out;
    } const cases[] = {
        {"upright", {}, {20, 30, 40, 20}, {{21, 31}, {59, 49}}, {{18, 40}, {62, 40}, {40, 28}, {40, 52}}},
        {"mirrored", {-1, 0, 0, 1, 100, 0}, {20, 30, 40, 20}, {{41, 31}, {79, 49}}, {{38, 40}, {82, 40}}},
        {"on its corner",
         turned(45, {50, 50}),
         {-20, -20, 40, 40},
         {{50, 50}, {50, 75}, {26, 50}},
         {{32, 32}, {68, 68}, {32, 68}}},
        {"mirrored, on its corner",
         turned(45, {50, 50}) * Affine{-1, 0, 0, 1, 0, 0},
         {-20, -20, 40, 40},
         {{50, 50}, {50, 75}},
         {{32, 32}, {68, 68}}},
        {"slanted", {1, 0, .5f, 1, 0, 0}, {20, 0, 20, 80}, {{22, 2}, {60, 78}, {45, 40}}, {{22, 40}, {60, 10}}},
    };
    Ref<Picture> white = plain(White);
    for (const auto& one : cases) {
        Pixels seen = paint([&] {
            canvas.pushClip(one.place, one.box);
            canvas.picture(*white, {}, All, {});
            canvas.popClip();
            // The square lies outside every box above and shows only if popClip has worked.
            canvas.fill({}, {0, 0, 4, 4}, {.tint = Green});
        });
        for (Point at : one.in) EXPECT_EQ(seen.at(at.x, at.y), White) << one.what << " " << at.x << " " << at.y;
        for (Point at : one.out) EXPECT_EQ(seen.at(at.x, at.y), Black) << one.what << " " << at.x << " " << at.y;
        EXPECT_EQ(seen.at(1, 1), Green) << one.what << ": the clip has ended";
        // Clipped and unclipped pictures share one call, so a clip must not end the batch.
        EXPECT_EQ(canvas.drawCalls(), 1) << one.what;
    }
}

TEST_F(DrawCanvas, AClipCutsThePictureWithoutSqueezingItAndClipsNest) {
    std::uint8_t redThenBlue[] = {255, 0, 0, 255, 0, 0, 255, 255};
    Ref<Picture> two = the<PictureCache>().make(2, 1, redThenBlue, 1);
    Pixels seen = paint([&] {
        canvas.pushClip({}, {10, 0, 80, 50});
        // Nested clips leave what both allow: x from 10 to 80 and y from 20 to 50.
        canvas.pushClip({}, {0, 20, 80, 80});
        canvas.picture(*two, {}, All, {});
        // The first box overlaps that in the corner from {70, 40} to {80, 50}; the second starts
        // at y = 60, above it.
        EXPECT_TRUE(canvas.sees({}, {70, 40, 50, 50}));
        EXPECT_FALSE(canvas.sees({}, {0, 60, 100, 10}));
        canvas.popClip();
        canvas.popClip();
        // The fractions pick the right half, which stays in its place and isn't stretched: blue
        // from 50 to 100, nothing at 20.
        canvas.part(*two, {}, {0, 80, 100, 20}, {.5f, 0, .5f, 1}, {});
    });
    EXPECT_EQ(seen.at(11, 30), Red);
    EXPECT_EQ(seen.at(78, 30), Blue);
    for (Point out : {Point{8, 30}, Point{82, 30}, Point{40, 18}, Point{40, 52}, Point{20, 90}})
        EXPECT_EQ(seen.at(out.x, out.y), Black) << out.x << " " << out.y;
    EXPECT_EQ(seen.at(90, 90), Blue);
}

TEST_F(DrawCanvas, StencilsShowOnlyTheirShapeAndNest) {
    Ref<Picture> faint = plain({255, 255, 255, 100});
    // The shape is captured by value, as `box` has returned long before the stencil is drawn.
    auto box = [this](Rect shape) { return [this, shape](Canvas&) { canvas.fill({}, shape, {}); }; };
    Pixels seen = paint([&] {
        canvas.pushStencil(
            [&](Canvas&) {
                canvas.fill({}, {10, 10, 50, 80}, {});
                canvas.fill({}, {40, 10, 40, 80}, {}); // where it lies over itself it counts once
                // Its alpha is 100 / 255, about .39, which stays below the threshold of .5, so
                // nothing shows here.
                canvas.picture(*faint, {}, {80, 10, 20, 80}, {});
            },
            .5f);
        canvas.fill({}, All, {.tint = Red});
        // Inverted: blue appears all around this box but not in it, and only where the outer
        // stencil lets it through.
        canvas.pushStencil(box({30, 30, 30, 30}), 0, true);
        canvas.fill({}, {0, 0, 100, 70}, {.tint = Blue});
        canvas.popStencil();
        // Inside the outer shape, which must be in force again after the inner one has ended.
        canvas.fill({}, {10, 10, 5, 5}, {.tint = Green});
        canvas.popStencil();
        canvas.fill({}, {0, 0, 5, 5}, {.tint = Green});
    });
    struct {
        const char* what;
        Point at;
        Color shown;
    } const cases[] = {
        {"outside the shape", {5, 50}, Black},    {"where the shape is too faint", {90, 50}, Black},
        {"outer stencil only", {20, 80}, Red},    {"hole of the inner one", {45, 45}, Red},
        {"around the hole", {20, 50}, Blue},      {"shape over itself", {50, 20}, Blue},
        {"after the inner one", {12, 12}, Green}, {"after both", {2, 2}, Green},
    };
    for (const auto& one : cases) EXPECT_EQ(seen.at(one.at.x, one.at.y), one.shown) << one.what;
}

TEST_F(DrawCanvas, NineSlicesKeepTheirCorners) {
    // Red, green, blue and white corners of 3 by 3 pixels, counted from the upper left one; the rest is grey.
    constexpr int Pixels9 = 9;
    constexpr Color Grey{90, 90, 90, 255};
    std::vector<std::uint8_t> rgba;
    for (int y = 0; y < Pixels9; ++y)
        for (int x = 0; x < Pixels9; ++x) {
            bool left = x < 3, right = x >= 6, up = y < 3, down = y >= 6;
            Color c = up && left ? Red : up && right ? Green : down && left ? Blue : down && right ? White : Grey;
            rgba.insert(rgba.end(), {c.r, c.g, c.b, c.a});
        }
    Ref<Picture> sliced = the<PictureCache>().make(Pixels9, Pixels9, rgba.data(), 1);
    // Three pixels on each side stay unstretched, so at a width of 60 the corner ends at x = 3 and
    // {5, 38} is already grey.
    constexpr Caps Three{3, 3, 3, 3};
    // Two corners need 6, so a width of 4 leaves 2 for each: red up to 2, green up to 4 and
    // nothing at 5. A width of zero or less draws nothing.
    struct {
        const char* what;
        Size size;
        bool flipX;
        Point at;
        Color shown;
    } const cases[] = {
        {"upper left", {60, 40}, false, {1, 38}, Red},
        {"upper right", {60, 40}, false, {58, 38}, Green},
        {"lower left", {60, 40}, false, {1, 1}, Blue},
        {"lower right", {60, 40}, false, {58, 1}, White},
        {"beside a corner", {60, 40}, false, {5, 38}, Grey},
        {"middle", {60, 40}, false, {30, 20}, Grey},
        {"mirrored", {60, 40}, true, {1, 38}, Green},
        {"squeezed: left half", {4, 40}, false, {0, 39}, Red},
        {"squeezed: right half", {4, 40}, false, {3, 39}, Green},
        {"squeezed: beside it", {4, 40}, false, {5, 20}, Black},
        {"no width", {0, 40}, false, {0, 20}, Black},
        {"less than none", {-5, 40}, false, {0, 20}, Black},
    };
    for (const auto& one : cases) {
        Pixels seen = paint([&] { canvas.nineSlice(*sliced, {}, one.size, Three, {}, one.flipX); });
        EXPECT_TRUE(alike(seen.at(one.at.x, one.at.y), one.shown)) << one.what << seen.at(one.at.x, one.at.y);
    }
}

TEST_F(DrawCanvas, ATextureIsDrawnIntoAndThenShownUpright) {
    RenderTexture page({50, 50});
    Pixels seen = paint(
        [&] {
            canvas.pushClip({}, {0, 0, 60, 100});
            canvas.pushStencil([&](Canvas&) { canvas.fill({}, {0, 0, 100, 80}, {}); }, 0);
            // Clip and stencil are still open when the target changes; popTarget has to bring both
            // back for the picture that follows.
            canvas.pushTarget(page);
            canvas.fill({}, {0, 0, 50, 25}, {.tint = Red});
            canvas.fill({}, {0, 25, 50, 25}, {.tint = Blue});
            // Shown at twice its size, this hole covers 0 to 20, and the green backdrop must come
            // through it.
            canvas.fill({}, {0, 0, 10, 10}, {.blend = Blend::Erase});
            canvas.popTarget();
            // Drawn 100 wide, but the clip ends it at x = 60 and the stencil at y = 80.
            canvas.picture(*page.picture(), {}, {0, 0, 100, 100}, {});
            canvas.popStencil();
            canvas.popClip();
        },
        Green);
    struct {
        const char* what;
        Point at;
        Color shown;
    } const cases[] = {
        {"lower half", {50, 30}, Red},         {"upper half", {50, 70}, Blue},           {"erased", {5, 5}, Green},
        {"the clip goes on", {70, 50}, Green}, {"the stencil goes on", {30, 90}, Green},
    };
    for (const auto& one : cases) EXPECT_EQ(seen.at(one.at.x, one.at.y), one.shown) << one.what;
}

// Whoever paints a node into a texture need not keep it, nor its picture.
TEST_F(DrawCanvas, WhatIsPaintedIntoATextureMayGoAtOnce) {
    auto* page = the<Scene>().root()->add<RenderNode>(Size{600, 100});
    page->pos(640, 360);
    // The temporary Ref is the sprite's only holder and the sprite its picture's, so both may be
    // gone before the page is drawn in the next line.
    page->paint(Ref<Node>((new Sprite(plain(Red, 600, 100)))->pos(300, 50)));
    Pixels seen = paint([&] { the<Scene>().draw(canvas); }, Black, {1280, 720});
    EXPECT_EQ(seen.at(640, 360), Red);
    // The page hangs on the scene's root, where nothing else in this test would take it off.
    page->remove();
}

} // namespace
} // namespace zk
