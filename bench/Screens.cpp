#include "Shading.h"
#include "Stage.h"
#include "core/EventManager.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "module/UIModule.h"
#include "module/common/ItemCell.h"
#include "protocol/Player.h"
#include "protocol/RoleProp.h"

#include <benchmark/benchmark.h>
#include <chrono>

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
        if (state.range(0) && frame++ % 180 == 0) the<WorldManager>().walkHero({frame % 360 == 1 ? 1e6f : 0, 700});
        stage.frame();
        stage.draw();
    }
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
    for (const char* key : {"World", "Main"}) the<ModuleManager>().open(key);
    stage.wait(5);
    for (auto _ : state) stage.frame();
}
BENCHMARK(MainScreenStepOnly)->Unit(benchmark::kMicrosecond);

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
    screen->dispose();
    stage.wait(1);
}
BENCHMARK(OpenScreenOf500Nodes)->Unit(benchmark::kMillisecond);

void OpenBagOf200Cells(benchmark::State& state) {
    Stage stage;
    constexpr ItemId Items[] = {0x20010001, 0x10415460, 0x200C0103, 0x20030001,
                                0x10115460, 0x20500101, 0x20600001, 0x20700001};
    for (auto _ : state) {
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
    double worst = 0;
    for (auto _ : state) {
        Ref<BusyScreen> screen = new BusyScreen;
        screen->load();
        screen->unload();
        screen->dispose();
        screen = nullptr;
        for (int i = 0; i < 60; ++i) {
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
    Stage::window();
    for (auto _ : state) {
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
    Bytes frame;
    writeNumber(frame, nameHash(typeName<GCOtherAttrChangeNotify>()));
    encode(GCOtherAttrChangeNotify{{{RoleProp::gangMoney, 120}, {RoleProp::honourMoney, 35}}}, frame);
    for (auto _ : state) messages.dispatchFrame(frame);
    messages.removeAll(taker.get());
}
BENCHMARK(MessageToItsHandler);

} // namespace
} // namespace zk
