/*
 * Times the node tree on a Stage: sprites that move in each frame, labels that stay as they are,
 * rich text being laid out, and long lists being opened and scrolled. Each benchmark owns its
 * Stage, and so a client of its own, while the window behind them is shared. The lists take their
 * rows from a Filler, which they ask for the count and for the content of a row.
 */
#include "Stage.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "engine/draw/Canvas.h"

#include <benchmark/benchmark.h>
#include <random>

namespace zk {
namespace {

void MovingSprites(benchmark::State& state) {
    Stage stage;
    std::mt19937 random(1);
    std::vector<Sprite*> sprites;
    for (int i = 0; i < state.range(0); ++i)
        sprites.push_back(stage.root()->add<Sprite>(i % 2 ? "#main2plist/icon_131.png" : "#main2plist/icon_134.png"));
    float move = 0;
    for (auto _ : state) {
        // Grows without end here and is folded into 0 to 16 where the places are set.
        move += 1;
        for (std::size_t i = 0; i < sprites.size(); ++i)
            sprites[i]->pos(float(i % 61) * 20 + 30 + std::fmod(move, 17.f), float(i / 61 % 33) * 20 + 30);
        stage.frame();
        stage.draw();
    }
    state.counters["draw calls"] = Stage::window().canvas().drawCalls();
}
BENCHMARK(MovingSprites)->Arg(2000)->Arg(10000)->Unit(benchmark::kMillisecond);

void LayOutRichLines(benchmark::State& state) {
    Stage stage;
    int round = 0;
    for (auto _ : state) {
        ++round;
        for (int i = 0; i < 500; ++i) {
            // The number keeps texts from repeating soon: round 1 has 1, 8, 15 and so on, and 8
            // comes back only in round 8.
            RichText line("#ffe08a[世界]#ffffff 云中客" + std::to_string(i * 7 + round) +
                              "：#7fdcff求组古墓疑云，<fs18>来个会治疗的花姬，等级#ff8a6b八十以上！",
                          18.f);
            line.wrap(420);
            benchmark::DoNotOptimize(line.height());
        }
    }
}
BENCHMARK(LayOutRichLines)->Unit(benchmark::kMillisecond);

constexpr Size View{600, 480};
constexpr float Row = 60;

// Must outlive the list that calls it, so the benchmarks hold it in a Ref made before the list.
struct Filler : Object {
    int rows = 0;
    int count() { return rows; }
    void fill(ListRow& row) {
        // A row gets its label once; later fills find it by the name "text" and change only its
        // words. The cast below relies on that name belonging to a Label.
        if (row.isNew()) row.add<Label>("", 18.f)->name("text")->pos(100, Row / 2);
        static_cast<Label*>(row.child("text"))->text("第" + std::to_string(row.index()) + "行");
    }
};

void OpenLongList(benchmark::State& state) {
    Stage stage;
    Ref<Filler> filler = new Filler;
    filler->rows = int(state.range(0));
    for (auto _ : state) {
        auto* list = stage.root()->add<ListView>(View, Row);
        list->rows({filler.get(), &Filler::count}, {filler.get(), &Filler::fill});
        list->remove();
    }
}
BENCHMARK(OpenLongList)->Arg(100)->Arg(100000)->Unit(benchmark::kMillisecond);

void ScrollLongList(benchmark::State& state) {
    Stage stage;
    Ref<Filler> filler = new Filler;
    filler->rows = int(state.range(0));
    auto* list = stage.root()->add<ListView>(View, Row);
    list->rows({filler.get(), &Filler::count}, {filler.get(), &Filler::fill});
    float at = 0;
    for (auto _ : state) {
        // For 100 rows the divisor is 6000 - 480 = 5520, the last full view. It needs more than 8
        // rows, since 8 * 60 - 480 is zero.
        at = std::fmod(at + 37, Row * float(state.range(0)) - View.height);
        list->scroll({0, at});
        stage.frame();
        stage.draw();
    }
}
BENCHMARK(ScrollLongList)->Arg(100)->Arg(100000)->Unit(benchmark::kMicrosecond);

void DrawKnownText(benchmark::State& state) {
    Stage stage;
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

} // namespace
} // namespace zk
