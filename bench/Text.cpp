#include "Stage.h"
#include "engine/Label.h"
#include "engine/text/GlyphCache.h"

#include <benchmark/benchmark.h>

namespace zk {
namespace {

// A screen full of countdowns, at the turn of a second.
void ChangeLabels(benchmark::State& state) {
    Stage stage;
    std::vector<Label*> labels;
    for (int i = 0; i < 100; ++i) labels.push_back(stage.root()->add<Label>("", 18.f)->outline({0, 0, 0, 255}));
    int seconds = 0;
    for (auto _ : state) {
        ++seconds;
        for (Label* label : labels) label->text("剩余" + std::to_string(seconds % 60) + "秒");
    }
}
BENCHMARK(ChangeLabels)->Unit(benchmark::kMicrosecond);

// What a character costs that is seen for the first time.
void DrawNewSigns(benchmark::State& state) {
    Stage stage;
    char32_t code = 0;
    Ref<GlyphCache> glyphs;
    for (auto _ : state) {
        if (code++ % 2000 == 0) glyphs = new GlyphCache;
        benchmark::DoNotOptimize(glyphs->get(0x4E00 + code % 2000, {18}).advance);
    }
}
BENCHMARK(DrawNewSigns)->Unit(benchmark::kMicrosecond);

} // namespace
} // namespace zk
