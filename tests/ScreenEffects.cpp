/*
 * Plays screen effects and counts the nodes they leave on the plot layer, at once and after a
 * while. The tests of single rules write their own effect into row 1 of the config table and play
 * it, while the others play effects that the game already has. The layer is shared by all effects,
 * so an exact count holds only if earlier ones have ended or were stopped.
 */
#include "core/Tables.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "module/LayerManager.h"
#include "module/manager/ScreenEffectManager.h"
#include "support/PlayerTest.h"

#include <algorithm>

namespace zk {
namespace {

class ScreenEffects : public PlayerTest {
protected:
    Node* layer() { return the<LayerManager>().getLayer(LAYER::PLOT_LAYER); }
    // Counts direct children of the layer that are visible; hidden sprites are left out, even if
    // they stay on the layer.
    int shown(std::string_view picture) {
        return int(std::ranges::count_if(layer()->children(), [&](const Ref<Node>& node) {
            auto* sprite = dynamic_cast<Sprite*>(node.get());
            return sprite && sprite->visible() && sprite->pictureName() == picture;
        }));
    }
    int petals() { return shown("image/huaban.png"); }
    void play(const ScreenEffectConfig& options) {
        // Row 1 is overwritten by each call, so a group that names 1 plays whatever was put there
        // last.
        require<ScreenEffectConfig>().add({1, ""}) = options;
        the<ScreenEffectManager>().playEffectById(1);
    }
    static ScreenEffectConfig Petal() {
        return {.containerType = 2, .effectType = 1, .initPosType = 1, .numPerWave = 3, .waveTime = 500};
    }
};

TEST_F(ScreenEffects, EachComesAndGoes) {
    enterGame();
    std::size_t before = layer()->children().size();
    constexpr std::string_view Names[] = {"petals", "hearts", "coins",  "fireworks",
                                          "fire",   "bombs",  "arrows", "thunder"};
    // The ids follow each other in the order of Names, so both must change together.
    for (int i = 0; i < int(std::size(Names)); ++i) {
        the<ScreenEffectManager>().playEffectById(ScreenEffect::Petals + i);
        wait(2.2);
        EXPECT_GT(layer()->children().size(), before) << Names[i];
        shot("effect-" + std::string(Names[i]));
        EXPECT_TRUE(comes([&] { return layer()->children().size() == before; }, 20)) << Names[i];
    }
    the<ScreenEffectManager>().playEffectById(ScreenEffect::Wedding);
    wait(3);
    shot("effect-wedding");
    the<ScreenEffectManager>().stopAll();
    EXPECT_EQ(layer()->children().size(), before);
}

TEST_F(ScreenEffects, TouchesReachWhatLiesBehind) {
    int taps = 0;
    Node* below = the<LayerManager>().getLayer(LAYER::FRAME_LAYER)->add<Node>()->size(the<Scene>().size());
    below->onTap({below, [&taps] { ++taps; }});
    play({.containerType = 5, .effectType = 4, .initPosType = 5, .playTime = 1000}); // a heart in the middle
    ASSERT_EQ(shown("image/jishou_shoucangjindu.png"), 1);
    tapAt(the<Scene>().centre());
    EXPECT_EQ(taps, 1);
    // The tap handler refers to taps, which ends with this test.
    below->remove();
}

TEST_F(ScreenEffects, WavesFollowEachOtherAndPiecesAreUsedAgain) {
    ScreenEffectConfig petal = Petal();
    // Waves begin at 0, 500 and 1000 ms, and the next would come at 1500, after the 1200 are over:
    // 3 * 3 = 9 petals.
    petal.playTime = 1200;
    play(petal);
    EXPECT_EQ(petals(), 3);
    wait(.6);
    EXPECT_EQ(petals(), 6);
    wait(2);
    EXPECT_EQ(petals(), 9) << "the last wave began before its time was over";
    EXPECT_TRUE(comes([&] { return petals() == 0; }, 10));

    petal.playTime = 0;
    petal.cleanTime = 300;
    play(petal);
    EXPECT_EQ(petals(), 3);
    wait(.5);
    EXPECT_EQ(petals(), 0) << "whatever it still shows goes";
}

TEST_F(ScreenEffects, AGroupPlaysItsMembersAndOneMayEndTheOthers) {
    auto& manager = the<ScreenEffectManager>();
    play(Petal());
    require<ScreenEffectConfig>().add({2, ""}) = {.group = {1, 2, 99}}; // itself, and one that there isn't
    manager.playEffectById(2);
    // The first petals are still there, so more than 3 means that member 1 has played although its
    // group names odd members.
    EXPECT_GT(petals(), 3);
    ScreenEffectConfig alone = Petal();
    alone.stopOther = 1;
    play(alone);
    EXPECT_EQ(petals(), 3);
    manager.stopAll();

    ScreenEffectConfig late = Petal();
    late.delay = 500;
    play(late);
    EXPECT_EQ(petals(), 0);
    wait(.6);
    EXPECT_EQ(petals(), 3);
    manager.stopAll();
    // The layer is clear at this point, and each of these options must leave it so.
    for (ScreenEffectConfig odd : {ScreenEffectConfig{.containerType = 6, .effectType = 1, .initPosType = 1},
                                   ScreenEffectConfig{.containerType = 1, .effectType = 9, .initPosType = 1},
                                   ScreenEffectConfig{.containerType = 1, .effectType = 1, .initPosType = -1}}) {
        play(odd);
        wait(.2);
        EXPECT_EQ(petals(), 0);
    }
}

TEST_F(ScreenEffects, AFestivalBeginsWithFireworksOnce) {
    startsWith({"Activities"});
    enterGame();
    wait(1.5);
    // An effect counts as playing as long as its update is registered with the scheduler.
    auto plays = [] { return the<SchedulerCaller>().hasCaller("ScreenEffectPlayer.onUpdate"); };
    // Each window has a first time of its own: the second one still plays after the first has.
    for (auto window : {"MagpieFestival", "HolidayActivity"}) {
        SCOPED_TRACE(window);
        ASSERT_TRUE(open(window));
        wait(1);
        EXPECT_TRUE(plays());
        shot("effect-festival");
        close(window);
        EXPECT_TRUE(comes([&] { return !plays(); }, 30));
        open(window);
        wait(.5);
        EXPECT_FALSE(plays());
        close(window);
    }
}

} // namespace
} // namespace zk
