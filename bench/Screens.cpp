/*
 * Measures whole screens on a Stage: frames of the main screen with and without drawing, each
 * configured screen opened over it, a made-up screen of 500 nodes, a bag of cells, and the start
 * of the client up to its first picture. Two small benchmarks at the end time an event and a
 * message on their way to one listener. Where the worst frame matters, the code takes its own
 * times and reports them as counters, since the library's figure is an average over rounds.
 */
#include "Shading.h"
#include "Stage.h"
#include "core/EventManager.h"
#include "core/Tables.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "module/UIModule.h"
#include "module/common/item/ItemCell.h"
#include "protocol/Player.h"
#include "protocol/RoleProp.h"
#include "tables/Module.h"

#include <algorithm>
#include <benchmark/benchmark.h>
#include <chrono>
#include <cstdio>
#include <ctime>
#include <thread>

// What screens cost: opening them, a frame of them, taking them apart. Times are the processor's, in the client's
// thread.
namespace zk {
namespace {

void MainScreenFrame(benchmark::State& state) {
    Stage stage;
    stage.showMainScreen();
    for (auto _ : state) {
        stage.frame();
        stage.draw();
    }
    state.counters["draw calls"] = Stage::window().canvas().drawCalls();
    state.counters["sprites"] = Stage::window().canvas().sprites();
}
BENCHMARK(MainScreenFrame)->Unit(benchmark::kMicrosecond);

// The same on a machine without a graphics card: what all cores together spend on a frame, while the hero stands (0)
// or walks (1).
void MainScreenShaded(benchmark::State& state) {
    Stage stage;
    stage.showMainScreen();
    shades = true;
    int frame = 0;
    for (auto _ : state) {
        // Sends the hero far to the right at frame 0 and back to the left at frame 180, and so on.
        // frame has already been raised when the goal is chosen, hence the 1: it is 1 at the first
        // turn and 181 at the second. The 720 iterations make four such walks.
        if (state.range(0) && frame++ % 180 == 0) the<WorldManager>().walkHero({frame % 360 == 1 ? 1e6f : 0, 700});
        stage.frame();
        stage.draw();
    }
    // Turned off again, as the flag is shared by all benchmarks.
    shades = false;
    state.counters["draw calls"] = Stage::window().canvas().drawCalls();
}
BENCHMARK(MainScreenShaded)
    ->Arg(0)
    ->Arg(1)
    ->Iterations(720)
    ->Unit(benchmark::kMillisecond)
    ->MeasureProcessCPUTime()
    ->UseRealTime();

void MainScreenStepOnly(benchmark::State& state) {
    Stage stage;
    // Opens the two screens itself and, unlike showMainScreen, closes none afterwards.
    for (const char* key : {"World", "Main"}) the<ModuleManager>().open(key);
    stage.wait(5);
    for (auto _ : state) stage.frame();
}
BENCHMARK(MainScreenStepOnly)->Unit(benchmark::kMicrosecond);

// The clock chosen decides whose time it is: that of the calling thread, or that of all threads of
// the process. 1 s and 500000000 ns give 1500.
double spent(clockid_t clock) { // processor time, in milliseconds
    timespec time{};
    clock_gettime(clock, &time);
    return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
}

// The dearest frame while each screen opens over the main screen, for the first time and again. Those that take more
// than half a frame at sixty a second are told one by one.
void OpenEachScreen(benchmark::State& state) {
    constexpr double Frame = 1000 / 60.;
    Stage stage;
    stage.showMainScreen();
    the<PictureCache>().drawAhead();
    while (the<PictureCache>().drawWordsAhead(1)) {
    }
    for (double last = 0, now = 1; now > last + 20; now = spent(CLOCK_PROCESS_CPUTIME_ID)) { // until shapes are drawn
        last = spent(CLOCK_PROCESS_CPUTIME_ID);
        std::this_thread::sleep_for(std::chrono::seconds(1));
    }
    auto& modules = the<ModuleManager>();
    // Opens the screen, runs ten frames and gives back the dearest. The opening itself falls into
    // the first of them. It closes the screen and waits half a second before it returns, so that
    // the next measurement doesn't carry the closing.
    auto open = [&](const std::string& key) {
        double worst = 0;
        for (int frame = 0; frame < 10; ++frame) {
            // The thread's own clock leaves out what other threads do meanwhile.
            double start = spent(CLOCK_THREAD_CPUTIME_ID);
            if (frame == 0) modules.open(key);
            stage.frame();
            stage.draw();
            worst = std::max(worst, spent(CLOCK_THREAD_CPUTIME_ID) - start);
        }
        modules.close(key);
        stage.wait(.5);
        return worst;
    };
    struct Opened {
        double first, again;
        std::string key;
    };
    std::vector<Opened> screens;
    for (auto _ : state)
        for (const auto& [key, cfg] : require<ModuleCfg>()) {
            // A screen that is already open belongs to the main screen here; measuring it would
            // end with closing it.
            if (!modules.exists(key.text) || modules.isOpen(key.text)) continue;
            // The first opening has to be measured before the second, which finds whatever the
            // first has left loaded.
            double first = open(key.text);
            screens.push_back({first, open(key.text), key.text});
        }
    // The dearest first opening comes first in the printed list.
    std::ranges::sort(screens, std::greater(), &Opened::first);
    for (const Opened& screen : screens)
        if (std::max(screen.first, screen.again) > Frame / 2)
            std::printf("%6.1f ms, again %5.1f ms  %s\n", screen.first, screen.again, screen.key.c_str());
    // Takes the field to look at, so one count serves both times. A screen of 12 ms is printed
    // above but not counted here, since a frame is 16.7 ms.
    auto longer = [&](double Opened::*time) {
        return double(std::ranges::count_if(screens, [&](const Opened& one) { return one.*time > Frame; }));
    };
    state.counters["screens"] = double(screens.size());
    state.counters["over a frame"] = longer(&Opened::first);
    state.counters["again"] = longer(&Opened::again);
}
// One iteration walks through all screens; in a second one no opening would be the first.
BENCHMARK(OpenEachScreen)->Iterations(1)->Unit(benchmark::kMillisecond);

// Stands for a full screen: 250 places with a sprite and a label each, 25 to a row, on both sides
// of the root's origin.
class BusyScreen : public UIModule {
protected:
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        for (int i = 0; i < 250; ++i) {
            Point at{float(i % 25) * 45 - 550, float(i / 25) * 60 - 280};
            _root->add<Sprite>("#common2plist/beibao_pinzhi_bai.png")->pos(at);
            _root->add<Label>("第" + std::to_string(i) + "个", 18.f)->pos(at);
        }
    }
};

void OpenScreenOf500Nodes(benchmark::State& state) {
    Stage stage;
    Ref<BusyScreen> screen = new BusyScreen;
    for (auto _ : state) {
        screen->load();
        screen->unload();
    }
    // Disposed of while the stage still runs, with a second of frames for what is left to do.
    screen->dispose();
    stage.wait(1);
}
BENCHMARK(OpenScreenOf500Nodes)->Unit(benchmark::kMillisecond);

void OpenBagOf200Cells(benchmark::State& state) {
    Stage stage;
    // Eight kinds in turn, each cell with another count, so that the cells don't all show the
    // same.
    constexpr ItemId Items[] = {0x20010001, 0x10415460, 0x200C0103, 0x20030001,
                                0x10115460, 0x20500101, 0x20600001, 0x20700001};
    for (auto _ : state) {
        // The bag is never put on the stage, so only making and freeing the cells is timed.
        Ref<Node> bag = new Node;
        for (int i = 0; i < 200; ++i)
            bag->add<ItemCell>(Items[i % 8], ItemCellParam{.count = i + 1})
                ->pos(float(i % 14) * 80, float(i / 14) * 80);
        benchmark::DoNotOptimize(bag);
    }
}
BENCHMARK(OpenBagOf200Cells)->Unit(benchmark::kMillisecond);

// The dearest frame while a screen goes.
void DisposeScreenWorstFrame(benchmark::State& state) {
    Stage stage;
    // Kept over all iterations, so the result is the worst of 20 times 60 frames.
    double worst = 0;
    for (auto _ : state) {
        Ref<BusyScreen> screen = new BusyScreen;
        screen->load();
        screen->unload();
        screen->dispose();
        // Lets go of the last reference held here before the frames are timed, so that what is
        // freed later falls into them.
        screen = nullptr;
        for (int i = 0; i < 60; ++i) {
            // Elapsed time and not the processor's, so waiting counts too.
            auto start = std::chrono::steady_clock::now();
            stage.frame();
            worst = std::max(
                worst, std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count());
        }
    }
    state.counters["worst ms"] = worst;
}
BENCHMARK(DisposeScreenWorstFrame)->Iterations(20)->Unit(benchmark::kMillisecond);

void StartToFirstFrame(benchmark::State& state) {
    // Makes the shared window beforehand, so that only the client's start is timed.
    Stage::window();
    for (auto _ : state) {
        // Made before the game and, as locals go in reverse order, freed after it.
        Client client;
        the<Scene>().resize({1280, 720});
        Game game(std::make_unique<PracticeTransport>(std::make_shared<PracticeServer>()));
        game.openFirstScreen();
        game.frame(1 / 60.);
        Stage::window().draw(true);
    }
}
BENCHMARK(StartToFirstFrame)->Iterations(5)->Unit(benchmark::kMillisecond);

struct Ear : Object {
    int heard = 0;
    void hear(int by) { heard += by; }
};

void EventWithOneListener(benchmark::State& state) {
    Stage stage;
    Ref<Ear> ear = new Ear;
    auto& events = the<EventManager>();
    events.addEventListener("bench", ear.get(), &Ear::hear);
    for (auto _ : state) events.dispatchEvent("bench", 1);
    // Taken off before ear lets go of the listener.
    events.removeAll(ear.get());
}
BENCHMARK(EventWithOneListener);

struct Taker : Object {
    std::int64_t sum = 0;
    void take(const GCOtherAttrChangeNotify& update) { sum += std::int64_t(update.baseAttr.size()); }
};

void MessageToItsHandler(benchmark::State& state) {
    Stage stage;
    Ref<Taker> taker = new Taker;
    auto& messages = the<MsgManager>();
    messages.registerMsg(taker.get(), &Taker::take);
    // A frame is the hash of the message's type name followed by its encoded body. It is built
    // once, so the loop times finding the handler, decoding and the call, but no encoding.
    Bytes frame;
    writeNumber(frame, nameHash(typeName<GCOtherAttrChangeNotify>()));
    encode(GCOtherAttrChangeNotify{{{RoleProp::gangMoney, 120}, {RoleProp::honourMoney, 35}}}, frame);
    for (auto _ : state) messages.dispatchFrame(frame);
    messages.removeAll(taker.get());
}
BENCHMARK(MessageToItsHandler);

} // namespace
} // namespace zk
