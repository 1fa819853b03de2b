/*
 * Times lists of 100 and of 100000 rows, to show whether the cost grows with the rows that exist
 * or only with those in view. Filler gives rows of one height and Uneven gives rows whose height
 * is set as they are filled; each is asked by the list for a count and for a row's content. The
 * opening benchmarks make and remove a list in each round, while the scrolling ones keep one list
 * and move it by 37 a frame.
 */
#include "Stage.h"
#include "engine/Label.h"
#include "engine/ListView.h"

#include <benchmark/benchmark.h>

namespace zk {
namespace {

constexpr Size View{600, 480};
constexpr float Row = 60;

struct Filler : Object {
    int rows = 0;
    int count() { return rows; }
    // Has to serve new and used rows alike: the label is added once, the text is set each time.
    void fill(ListRow& row) {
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
        // Takes the list off the root again, so that lists don't pile up over the rounds; this is
        // timed too.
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
        // Starts over before the list runs past its last full view: with 100 rows, 5513 + 37
        // becomes 30.
        at = std::fmod(at + 37, Row * float(state.range(0)) - View.height);
        list->scroll({0, at});
        stage.frame();
        stage.draw();
    }
}
BENCHMARK(ScrollLongList)->Arg(100)->Arg(100000)->Unit(benchmark::kMicrosecond);

// Rows of many lengths, which the list learns only when it makes them.
struct Uneven : Object {
    int rows = 0, filled = 0;
    int count() { return rows; }
    void fill(ListRow& row) {
        ++filled;
        if (row.isNew()) row.add<Label>("", 18.f)->name("text")->pos(100, Row / 2);
        // Heights run from 40 to 99: row 1 gets 77 and row 2 gets 54. Set at each fill, since the
        // height belongs to the index and not to the row object.
        row.size(View.width, 40 + float(row.index() * 37 % 60));
        static_cast<Label*>(row.child("text"))->text("第" + std::to_string(row.index()) + "行");
    }
};

void OpenUnevenList(benchmark::State& state) {
    Stage stage;
    Ref<Uneven> source = new Uneven;
    source->rows = int(state.range(0));
    for (auto _ : state) {
        auto* list = stage.root()->add<ListView>(View, Row);
        list->rows({source.get(), &Uneven::count}, {source.get(), &Uneven::fill});
        state.counters["rows made"] = double(list->loadedRows().size());
        list->remove();
    }
}
BENCHMARK(OpenUnevenList)->Arg(100)->Arg(100000)->Unit(benchmark::kMicrosecond);

void ScrollUnevenList(benchmark::State& state) {
    Stage stage;
    Ref<Uneven> source = new Uneven;
    source->rows = int(state.range(0));
    auto* list = stage.root()->add<ListView>(View, Row);
    list->rows({source.get(), &Uneven::count}, {source.get(), &Uneven::fill});
    for (auto _ : state) {
        list->scroll(list->scroll() + Point{0, 37});
        // The length isn't known beforehand, so the list is asked for its range in each frame.
        if (list->scroll().y > list->range().y) list->toStart();
        stage.frame();
    }
    // The fills at opening count as well: 10 of them and 600 more in 1000 frames give 0.61.
    state.counters["rows filled a frame"] = double(source->filled) / double(state.iterations());
}
BENCHMARK(ScrollUnevenList)->Arg(100)->Arg(100000)->Unit(benchmark::kMicrosecond);

} // namespace
} // namespace zk
