#pragma once
#include "base/Fields.h"
#include "module/manager/effects/IScreenEffect.h"

#include <map>
#include <vector>

namespace zk {

class IScreenEffectContainer;

// A screen effect. Times are milliseconds.
struct ScreenEffectConfig {
    static constexpr std::string_view table = "cfg.common.screeneffectconfig";

    std::vector<int> group{}; // effects that are played in its place
    int stopOther = 0;        // 1: all others end
    int delay = 0;
    int audioId = 0;
    int containerType = 0; // how it moves: falls fast 1, floats down 2, rises 3, stands here and there 4, at a point 5
    int effectType = 0;    // petals 1, fireworks 2, fire 3, hearts 4, bombs 5, arrows 6, thunder 7, coins 8
    int initPosType = 0; // where it begins: above the screen 1, at its foot 2, well inside 3, all over 4, its middle 5
    int layer = 14;
    int zorder = 0;
    int numPerWave = 1;
    int waveTime = 0;      // from one wave to the next
    int playTime = 0;      // of all waves
    int cleanTime = 20000; // after which nothing of it is left
    ZK_FIELDS(group, stopOther, delay, audioId, containerType, effectType, initPosType, layer, zorder, numPerWave,
              waveTime, playTime, cleanTime)
};

struct StartArea {
    Point at{};
    Size size{};
    int step = 0; // that pieces which don't move stay
};

// Makes effects, and keeps pieces that are no longer seen for the next wave.
class ScreenEffectFactory {
public:
    Ref<IScreenEffectContainer> createEffectContainer(const ScreenEffectConfig& options);
    Ref<IScreenEffect> createEffect(int effectType);
    void returnEffect(const Ref<IScreenEffect>& effect);
    void disposeAllEffects();

private:
    std::map<int, std::vector<Ref<IScreenEffect>>> _idle;
};

} // namespace zk
