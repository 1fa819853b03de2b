/*
 * Times how sprites, cut sprites and text become draw calls. Two benchmarks go straight to the
 * Canvas through an Easel, which puts begin and end around their calls; those with a Stage run the
 * client as well, so stepping the node tree is in their time. What they show is made before the
 * timed loop, save the rich lines, whose making is the thing timed. The draw calls are read from
 * the one shared window's canvas once the loop is over.
 */
#include "Stage.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "engine/draw/Canvas.h"

#include <benchmark/benchmark.h>

namespace zk {
namespace {

struct Easel {
    Easel() : canvas(Stage::window().canvas()) {}
    // A screen of a few pixels: what is measured is the canvas and the calls to the driver, not a driver that paints
    // without a graphics card.
    template <class Paint> void frame(Paint draw) {
        canvas.begin(16, 9, {1280, 720});
        draw();
        canvas.end();
    }
    Client client;
    // Declared after client, so that a client exists before Stage::window() is asked for its
    // canvas.
    Canvas& canvas;
};

void CanvasSprites(benchmark::State& state) {
    Easel easel;
    Ref<Picture> picture = the<PictureCache>().get("#main2plist/icon_131.png");
    float move = 0;
    for (auto _ : state) {
        // Runs through 0 to 16 and starts over, so the furthest sprite is put at 60 * 20 + 16 =
        // 1216, still within the 1280 of the view.
        move = std::fmod(move + 1, 17.f);
        easel.frame([&] {
            // 61 columns by 33 rows give 2013 places; of 10000 sprites the later ones lie on the
            // earlier.
            for (int i = 0; i < state.range(0); ++i)
                easel.canvas.picture(*picture, {1, 0, 0, 1, float(i % 61) * 20 + move, float(i / 61 % 33) * 20},
                                     {0, 0, 48, 48}, {});
        });
    }
    state.counters["draw calls"] = easel.canvas.drawCalls();
    // Sprites times iterations over time, turned upside down, is the time for one: 2000 sprites in
    // 4 ms make 2 µs each.
    state.counters["a sprite"] = benchmark::Counter(
        double(state.range(0)), benchmark::Counter::kIsIterationInvariantRate | benchmark::Counter::kInvert);
}
BENCHMARK(CanvasSprites)->Arg(2000)->Arg(10000)->Unit(benchmark::kMicrosecond);

// Lists whose rows reach over their edges.
void CanvasCutSprites(benchmark::State& state) {
    Easel easel;
    Ref<Picture> picture = the<PictureCache>().get("#main2plist/icon_131.png");
    for (auto _ : state) {
        easel.frame([&] {
            for (int i = 0; i < 1000; ++i) {
                // The sprite begins at x 80 and is 48 wide, so it crosses the clip's left edge at
                // 100.
                easel.canvas.pushClip({}, {100, 100, 500, 400});
                easel.canvas.picture(*picture, {1, 0, 0, 1, 80, float(i % 300) + 110}, {0, 0, 48, 48}, {});
                easel.canvas.popClip();
            }
        });
    }
    state.counters["draw calls"] = easel.canvas.drawCalls();
}
BENCHMARK(CanvasCutSprites)->Unit(benchmark::kMicrosecond);

// ---- with the node tree

void MovingSprites(benchmark::State& state) {
    Stage stage;
    std::vector<Sprite*> sprites;
    for (int i = 0; i < state.range(0); ++i)
        sprites.push_back(stage.root()->add<Sprite>(i % 2 ? "#main2plist/icon_131.png" : "#main2plist/icon_134.png"));
    float move = 0;
    for (auto _ : state) {
        move += 1;
        for (std::size_t i = 0; i < sprites.size(); ++i)
            sprites[i]->pos(float(i % 61) * 20 + 30 + std::fmod(move, 17.f), float(i / 61 % 33) * 20 + 30);
        stage.frame();
        stage.draw();
    }
    state.counters["draw calls"] = Stage::window().canvas().drawCalls();
}
BENCHMARK(MovingSprites)->Arg(2000)->Arg(10000)->Unit(benchmark::kMillisecond);

void DrawKnownText(benchmark::State& state) {
    Stage stage;
    // 500 labels share 50 texts, and none changes in the loop.
    for (int i = 0; i < 500; ++i)
        stage.root()
            ->add<Label>("云中客第" + std::to_string(i % 50) + "次出战", 18.f)
            ->pos(float(i % 8) * 150 + 70, float(i / 8) * 11 + 10);
    for (auto _ : state) {
        stage.frame();
        stage.draw();
    }
    state.counters["draw calls"] = Stage::window().canvas().drawCalls();
}
BENCHMARK(DrawKnownText)->Unit(benchmark::kMicrosecond);

void LayOutRichLines(benchmark::State& state) {
    Stage stage;
    int round = 0;
    for (auto _ : state) {
        ++round;
        for (int i = 0; i < 500; ++i) {
            RichText line("#ffe08a[世界]#ffffff 云中客" + std::to_string(i * 7 + round) +
                              "：#7fdcff求组古墓疑云，<fs18>来个会治疗的花姬，等级#ff8a6b八十以上！",
                          18.f);
            line.wrap(420);
            benchmark::DoNotOptimize(line.height());
        }
    }
}
BENCHMARK(LayOutRichLines)->Unit(benchmark::kMillisecond);

} // namespace
} // namespace zk
