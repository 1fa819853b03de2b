#include "Stage.h"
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
    Canvas& canvas;
};

void CanvasSprites(benchmark::State& state) {
    Easel easel;
    Ref<Picture> picture = the<PictureCache>().get("#main2plist/icon_131.png");
    float move = 0;
    for (auto _ : state) {
        move = std::fmod(move + 1, 17.f);
        easel.frame([&] {
            for (int i = 0; i < state.range(0); ++i)
                easel.canvas.picture(*picture, {1, 0, 0, 1, float(i % 61) * 20 + move, float(i / 61 % 33) * 20},
                                     {0, 0, 48, 48}, {});
        });
    }
    state.counters["draw calls"] = easel.canvas.drawCalls();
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
                easel.canvas.pushClip({}, {100, 100, 500, 400});
                easel.canvas.picture(*picture, {1, 0, 0, 1, 80, float(i % 300) + 110}, {0, 0, 48, 48}, {});
                easel.canvas.popClip();
            }
        });
    }
    state.counters["draw calls"] = easel.canvas.drawCalls();
}
BENCHMARK(CanvasCutSprites)->Unit(benchmark::kMicrosecond);

} // namespace
} // namespace zk
