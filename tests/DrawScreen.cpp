/*
 * Checks that a screen which repaints only what has changed looks the same as one painted from
 * nothing. The fixture's frame draws one screen, and wrongAfter compares its pixels with a fresh
 * painting. The node test draws the scene twice instead, once with what was kept and once after
 * redraw. The last test leaves the canvas out and asks Changes itself for its boxes. The random
 * numbers have fixed seeds, so a failing round can be run again.
 */
#include "engine/Clip.h"
#include "engine/Label.h"
#include "engine/Scene.h"
#include "engine/ScrollView.h"
#include "engine/Shapes.h"
#include "engine/draw/Changes.h"
#include "support/Painting.h"

#include <random>

namespace zk {
namespace {

constexpr Color Black{0, 0, 0, 255}, Red{255, 0, 0, 255}, Green{0, 255, 0, 255}, Blue{0, 0, 255, 255};

// Frames of one screen, which keeps what stays as it is.
class DrawScreen : public Painting {
protected:
    // Clearing belongs to each frame, so whatever draw leaves out shows black. The result is that
    // of endScreen: true if something was painted, which always forces even for an unchanged
    // frame.
    template <class Paint> bool frame(Paint draw, Size points = {200, 200}, bool always = false) {
        canvas.beginScreen(int(points.width), int(points.height), points);
        canvas.clear(Black);
        draw();
        return canvas.endScreen(always);
    }
    Pixels seen(Size points = {200, 200}) { return {canvas.readPixels(), int(points.width), int(points.height)}; }
    // Pixels that show something else than if all were drawn anew.
    template <class Paint> int wrongAfter(Paint draw) {
        frame(draw);
        // The declarators run from left to right, so the kept pixels are read before paint draws
        // anything.
        Pixels kept = seen(), anew = paint(draw, Black, {200, 200});
        int wrong = 0;
        for (int y = 0; y < 200; ++y)
            for (int x = 0; x < 200; ++x) wrong += !alike(kept.at(float(x), float(y)), anew.at(float(x), float(y)));
        return wrong;
    }
};

// Things of all kinds stand and move over and under one another: the kept screen always shows the same as one that is
// drawn anew.
TEST_F(DrawScreen, KeepsNothingThatHasChanged) {
    std::mt19937 random(7);
    auto any = [&](int most) { return float(random() % unsigned(most)); };
    struct Thing {
        Ref<Picture> picture;
        Rect box;
        float turn;
        int kind;
        Paint paint;
    };
    std::vector<Thing> things;
    for (int i = 0; i < 24; ++i) {
        Color color{std::uint8_t(any(256)), std::uint8_t(any(256)), std::uint8_t(any(256)), 255};
        // The remainders mix the looks: thing 15 is half transparent (15 % 3 is 0), adds its
        // colour (15 % 5 is 0), isn't grey and, as 15 % 4 is 3, is drawn through a stencil.
        Paint look{.alpha = i % 3 ? 1.f : .5f, .grey = i % 7 == 0, .blend = i % 5 ? Blend::Normal : Blend::Add};
        things.push_back({plain(color), {any(180), any(180), any(60) + 4, any(60) + 4}, any(6), i % 4, look});
    }
    auto draw = [&] {
        for (const Thing& thing : things) {
            float cos = std::cos(thing.turn), sin = std::sin(thing.turn);
            Affine place = thing.kind == 1 ? Affine{cos, sin, -sin, cos, 60, 60} : Affine{};
            if (thing.kind == 2) canvas.pushClip({}, {30, 30, 100, 120});
            if (thing.kind == 3)
                canvas.pushStencil([&](Canvas& in) { in.fill({}, {20, 40, 90, 90}, {}); }, 0, thing.turn > 3);
            canvas.picture(*thing.picture, place, thing.box, thing.paint);
            if (thing.kind == 3) canvas.popStencil();
            if (thing.kind == 2) canvas.popClip();
        }
    };
    for (int round = 0; round < 60; ++round) {
        ASSERT_EQ(wrongAfter(draw), 0) << "in frame " << round;
        Thing& moved = things[random() % things.size()];
        // Each tenth round swaps two things, which changes nothing but their order. Of the others,
        // rounds 1 and 2 move a thing and round 3 gives it an alpha from 0 to .9, and so on by
        // threes.
        if (round % 10 == 9) std::swap(moved, things[random() % things.size()]);
        else if (round % 3) moved.box.x = any(180), moved.box.y = any(180);
        else moved.paint.alpha = any(10) / 10;
    }
}

// What lies lowest and has the screen's own pixels is copied there, also where only a part of it is drawn anew.
TEST_F(DrawScreen, ShowsTheGroundAsItIs) {
    std::vector<std::uint8_t> rgba;
    // Red counts columns and green rows, up to 235, so a tile copied one pixel off would show.
    // Pixel 50 is column 2 of row 1 and gets 10, 5 and 350 - 256 = 94.
    for (int i = 0; i < 48 * 48; ++i)
        rgba.insert(rgba.end(), {std::uint8_t(i % 48 * 5), std::uint8_t(i / 48 * 5), std::uint8_t(i * 7), 255});
    Ref<Picture> tile = the<PictureCache>().make(48, 48, rgba.data(), 1);
    // Whole steps let the tile's pixels fall on the screen's own; 3.5 puts them half a pixel off,
    // where they can't be copied one to one.
    for (Point step : {Point{0, 0}, {1, 0}, {3, -7}, {3.5f, -7}, {12, 20}}) {
        Rect thing{60 + 5 * step.x, 90, 30, 30};
        auto draw = [&] {
            for (float x = step.x - 48; x < 200; x += 48)
                for (float y = step.y - 48; y < 200; y += 48) canvas.picture(*tile, {}, {x, y, 48, 48}, {});
            canvas.fill({}, thing, {.tint = Red, .alpha = .5f});
        };
        for (float moved : {0.f, 40.f}) {
            // The first turn adds nothing and leaves the thing at 90, the second moves it to 130,
            // so the ground has to come back where it stood.
            thing.y += moved;
            EXPECT_EQ(wrongAfter(draw), 0) << "after a step of " << step.x << ", " << step.y;
        }
    }
}

TEST_F(DrawScreen, DrawsNothingWhileNothingChanges) {
    auto draw = [&] { canvas.fill({}, {10, 10, 50, 50}, {.tint = Red}); };
    EXPECT_TRUE(frame(draw));
    EXPECT_FALSE(frame(draw));
    EXPECT_EQ(canvas.drawCalls(), 0);
    EXPECT_TRUE(frame(draw, {200, 200}, true)) << "a window that was covered";
    EXPECT_EQ(seen().at(20, 20), Red);
    EXPECT_TRUE(frame(draw, {300, 240})) << "a window of another size";
    EXPECT_EQ(seen({300, 240}).at(20, 20), Red);
    EXPECT_EQ(seen({300, 240}).at(290, 230), Black);
}

// The place of a picture in its texture goes to the next one, and what a texture shows is painted over.
TEST_F(DrawScreen, SeesPicturesThatTakeTheFormerOnesPlace) {
    Ref<Picture> picture = plain(Red);
    auto draw = [&] { canvas.picture(*picture, {}, {0, 0, 100, 100}, {}); };
    frame(draw);
    const float place = picture->u0;
    // The old picture is let go before the new one is made. In a single assignment plain(Green)
    // would run while the red one still holds its place.
    picture = {};
    picture = plain(Green);
    ASSERT_EQ(picture->u0, place) << "the trap isn't set";
    EXPECT_TRUE(frame(draw));
    EXPECT_EQ(seen().at(50, 50), Green);

    RenderTexture painted({50, 50});
    picture = painted.picture();
    for (Color color : {Red, Blue}) {
        // The texture is painted outside of the screen's frames. In the second turn picture and
        // box are the same as before and only the texture's pixels differ, so comparing what is
        // drawn where wouldn't be enough.
        canvas.begin(200, 200, {200, 200});
        canvas.pushTarget(painted);
        canvas.clear(color);
        canvas.popTarget();
        canvas.end();
        frame(draw);
        EXPECT_EQ(seen().at(50, 50), color);
    }
}

// Nodes of all kinds change, come, go and change their places in the tree: those that aren't asked again look as if
// they were.
TEST_F(DrawScreen, RepeatsOnlyWhatNodesWouldDrawAgain) {
    std::mt19937 random(11);
    auto any = [&](int most) { return int(random() % unsigned(most)); };
    Node* root = the<Scene>().root();
    std::vector<Ref<Node>> nodes;
    auto colour = [&] { return Color{std::uint8_t(any(256)), std::uint8_t(any(256)), std::uint8_t(any(256)), 255}; };
    auto make = [&]() -> Ref<Node> {
        switch (any(7)) {
        case 0: return new Label("字" + std::to_string(any(1000)), 18.f, colour());
        case 1: return new ClipNode({80, 60});
        case 2: return new StencilNode(new ColorLayer(colour(), {any(90) + 9.f, 50}), 0, any(2));
        case 3: return new ScrollView({70, 70});
        case 4: return new Node;
        default: return new ColorLayer(colour(), {any(60) + 4.f, any(60) + 4.f});
        }
    };
    auto anyNode = [&] { return nodes[std::size_t(any(int(nodes.size())))].get(); };
    auto put = [&](Node* node) {
        // Two of three picks go under another node, the rest under the root. The pick can be the
        // node itself or one below it, so addChild meets these as well.
        Node* into = any(3) ? anyNode() : root;
        if (auto* view = dynamic_cast<ScrollView*>(into)) into = view->content();
        into->addChild(node);
    };
    for (int i = 0; i < 40; ++i) {
        nodes.push_back(make());
        nodes.back()->pos(float(any(120)), float(any(120)));
        put(nodes.back().get());
    }
    auto change = [&](Node* node) {
        // The numbers 9 to 13 fall to the default, a plain move. The casts to void give the
        // branches one return type. A node that case 6 detaches lives on in nodes, and case 7 can
        // bring it back.
        switch (any(14)) {
        case 0: return void(node->visible(!node->visible()));
        case 1: return void(node->z(any(5) - 2));
        case 2: return void(node->opacity(float(any(256)))->cascadeOpacity(any(2)));
        case 3: return void(node->grey(any(2), any(2)));
        case 4: return void(node->scale(.5f + float(any(10)) / 10));
        case 5: return void(node->rotation(float(any(4) * 30)));
        case 6: return node->detach();
        case 7: return put(node);
        case 8:
            if (auto* label = dynamic_cast<Label*>(node)) label->text("数" + std::to_string(any(1000)));
            if (auto* view = dynamic_cast<ScrollView*>(node)) view->scroll({0, float(any(50))});
            if (auto* clip = dynamic_cast<ClipNode*>(node)) clip->window({0, 0, float(any(80)), 50});
            return;
        default: return void(node->pos(float(any(120)), float(any(120))));
        }
    };
    auto draw = [&] { the<Scene>().draw(canvas); };
    for (int round = 0; round < 300; ++round) {
        for (int changes = any(4); changes >= 0; --changes) change(anyNode());
        frame(draw);
        // Read before the second frame paints over it; the two are compared byte for byte.
        std::vector<std::uint8_t> repeated = canvas.readPixels();
        the<Scene>().redraw(); // every node draws
        frame(draw);
        ASSERT_TRUE(repeated == canvas.readPixels()) << "in round " << round;
    }
    // The scene is shared, so nodes left in it would show in later tests.
    for (const Ref<Node>& node : nodes) node->remove();
}

TEST(Changes, AreCoveredByBoxesThatNeverOverlap) {
    std::mt19937 random(3);
    Changes changes;
    std::vector<Rect> things(20);
    auto place = [&](Rect& thing) {
        thing = {float(random() % 700) - 50, float(random() % 500) - 50, float(random() % 60), float(random() % 60)};
    };
    for (Rect& thing : things) place(thing);
    std::vector<Rect> shown;
    auto next = [&] {
        auto content = [](const Rect& thing) {
            // The content depends on the place alone; adding 50 keeps the numbers from being
            // negative before they become unsigned.
            return Changes::mixed(std::uint64_t(thing.x + 50), std::uint64_t(thing.y + 50));
        };
        changes.begin(600, 400);
        // What the last frame showed is told as gone, what is there now as come. A thing told both
        // ways with the same box and content is no change.
        for (const Rect& thing : shown) changes.gone(thing, content(thing));
        for (const Rect& thing : things) changes.come(thing, content(thing));
        shown = things;
        return changes.end();
    };
    for (int round = 0; round < 200; ++round) {
        std::vector<Rect> boxes = next();
        for (std::size_t i = 0; i < boxes.size(); ++i)
            for (std::size_t k = 0; k < i; ++k) ASSERT_FALSE(boxes[i].intersects(boxes[k]));
        ASSERT_TRUE(next().empty());

        Rect& moved = things[random() % things.size()];
        Rect before = moved;
        place(moved);
        boxes = next();
        for (const Rect& thing : {before, moved}) {
            Rect inside = thing.intersected({0, 0, 600, 400});
            // The areas are added up, so the sum fits only if the boxes cover the thing fully and
            // no spot twice. A thing at x 590 that is 30 wide counts with the 10 that lie inside.
            float covered = 0;
            for (const Rect& box : boxes) {
                Rect part = box.intersected(inside);
                if (!part.empty()) covered += part.width * part.height;
            }
            if (!inside.empty() && before != moved)
                ASSERT_FLOAT_EQ(covered, inside.width * inside.height) << "in round " << round;
        }
    }
}

} // namespace
} // namespace zk
