/*
 * Plays a large fight to the client by handing it the messages a server would send, and times the
 * frames. A Crowd opens the main screen, enters the scene, fills it up to the wanted number of
 * objects and then, frame by frame, lets a twentieth of its own people move, strike and lose life.
 * fight() runs it with or without drawing, and the three benchmarks choose between these and the
 * shaded kind. Handling the messages is part of the measured time.
 */
#include "Shading.h"
#include "Stage.h"
#include "protocol/Combat.h"
#include "protocol/Move.h"
#include "protocol/ObjDef.h"
#include "protocol/RoleProp.h"
#include "protocol/World.h"
#include "state/copy/CopySceneManager.h"
#include "state/player/RoleManager.h"
#include "state/world/HangupManager.h"

#include <benchmark/benchmark.h>
#include <cmath>
#include <string>
#include <vector>

// What a frame of a large fight costs the client: everybody walks and strikes, lives go down, and what the main screen
// has beside the fight is open. A budget of 2 ms leaves the rest of the frame to slow phones and to the driver.
namespace zk {
namespace {

constexpr int BossScene = 105053, Frames = 1200;
constexpr std::uint32_t Kinds[] = {0x70010001, 0x70010002, 0x70010003, 0x70010004};

class Crowd {
public:
    Crowd(Stage& stage, int everybody) {
        stage.showMainScreen();
        the<CopySceneManager>().checkAndEnterScene({.worldId = BossScene});
        stage.wait(3);
        the<HangupManager>().setHangup(false);
        GCObjEnterNotify crowd;
        // Counts on from the objects the scene already has, so that everybody is the total and not
        // the number added. At least one must be added, because the last of _ids is selected
        // below.
        for (int i = int(the<WorldManager>().getQuarnel().getObjs().size()); i < everybody; ++i) {
            ObjRecord one{.objId = "crowd" + std::to_string(i),
                          .objName = "青衫客" + std::to_string(i),
                          .pos = placeOf(i, 0),
                          .speed = 200,
                          .level = 80,
                          .hp = 100000,
                          .maxHp = 100000,
                          .career = 1 + i % 2};
            // Odd numbers are monsters and even ones players, which decides both the kind and the
            // list they enter by.
            if (i % 2) one.objType = Kinds[std::size_t(i) % std::size(Kinds)];
            (i % 2 ? crowd.monsterList : crowd.playerList).push_back(one);
            _ids.push_back(one.objId);
        }
        tell(crowd);
        the<WorldManager>().selectObj(_ids.back());
        stage.wait(1);
    }
    std::size_t size() const { return the<WorldManager>().getQuarnel().getObjs().size(); }

    // Each does something three times a second.
    void act() {
        ++_frame;
        // Frame 21 takes entries 1, 21 and 41, frame 22 takes 2, 22 and 42, which spreads the work
        // evenly over the frames.
        for (std::size_t i = _frame % 20; i < _ids.size(); i += 20) {
            int number = int(i);
            // The goal is the place at which this one's next turn begins, 20 frames on, so the
            // walks join without a jump.
            MapPos from = placeOf(number, _frame), to = placeOf(number, _frame + 20);
            tell(GCObjMoveNotify{_ids[i], from, to, 200, {}});
            tell(GCUseSkillNotify{_ids[i], 1});
            // Life falls by one a frame and starts over after 50000, so it stays above 50000 and
            // never comes to zero.
            tell(GCPlayerAttrBroadcast{_ids[i], {{RoleProp::hp, 100000 - std::int64_t(_frame % 50000)}}});
        }
    }

private:
    // Hands over a ready message, so decoding bytes is not in the time.
    template <class Message> static void tell(const Message& message) { the<MsgManager>().dispatchMsg(message); }
    static MapPos placeOf(int number, std::size_t frame) {
        // Each walks an ellipse around its own place in a grid ten wide. Number 23 has its middle
        // at 910, 560, and a full turn takes about 1885 frames.
        double turn = double(frame) / 300 + number;
        return {float(700 + number % 10 * 70 + 60 * std::cos(turn)),
                float(400 + number / 10 * 80 + 40 * std::sin(turn))};
    }

    std::vector<ObjId> _ids;
    std::size_t _frame = 0;
};

void fight(benchmark::State& state, bool draws) {
    Stage stage;
    Crowd crowd(stage, int(state.range(0)));
    for (auto _ : state) {
        crowd.act();
        stage.frame();
        if (draws) stage.draw();
    }
    state.counters["objects"] = double(crowd.size());
    // Without drawing, the canvas has nothing to tell of this run.
    if (!draws) return;
    state.counters["copy"] = the<RoleManager>().getCopyId();
    state.counters["draw calls"] = Stage::window().canvas().drawCalls();
    state.counters["sprites"] = Stage::window().canvas().sprites();
}
void Fight(benchmark::State& state) { fight(state, true); }
BENCHMARK(Fight)->Arg(20)->Arg(60)->Iterations(Frames)->Unit(benchmark::kMicrosecond);

void FightStepOnly(benchmark::State& state) { fight(state, false); } // without what draws it
BENCHMARK(FightStepOnly)->Arg(60)->Iterations(Frames)->Unit(benchmark::kMicrosecond);

void FightShaded(benchmark::State& state) { // on a machine without a graphics card, on all cores together
    // Held only for this run: left on, it would add the driver's work to the benchmarks that come
    // after.
    shades = true;
    fight(state, true);
    shades = false;
}
BENCHMARK(FightShaded)
    ->Arg(20)
    ->Arg(60)
    ->Iterations(Frames / 4)
    ->Unit(benchmark::kMillisecond)
    ->MeasureProcessCPUTime();

} // namespace
} // namespace zk
