/*
 * Turns an effect's id into a row of the table and starts it on the one player that the manager
 * holds. A row with a group stands for its members and plays nothing of its own. A delayed row
 * waits in the scheduler under a timer name that dispose removes before it stops the player.
 */
#include "module/manager/ScreenEffectManager.h"

#include "base/Clock.h"
#include "core/Tables.h"
#include "engine/Action.h"
#include "engine/AudioManager.h"
#include "engine/DeviceStore.h"

namespace zk {

ZK_MANAGER(ScreenEffectManager)

namespace {

constexpr std::string_view DelayTimer = "ScreenEffectManager:playEffect";
constexpr int DeepestGroup = 4; // one that names itself comes to an end

} // namespace

void ScreenEffectManager::dispose() {
    the<SchedulerCaller>().removeCaller(DelayTimer);
    stopAll();
    BaseManager::dispose();
}

void ScreenEffectManager::playEffectById(int effectId) { play(effectId, 0); }

void ScreenEffectManager::play(int effectId, int depth) {
    const ScreenEffectConfig* cfg = require<ScreenEffectConfig>().find(effectId);
    if (!cfg || depth > DeepestGroup) return;
    // A row that names itself is entered at depths 0 to 4 and turned away at 5.
    for (int each : cfg->group) play(each, depth + 1);
    if (!cfg->group.empty()) return;
    if (cfg->stopOther == 1) stopAll();
    playEffect(*cfg);
}

void ScreenEffectManager::playEffect(const ScreenEffectConfig& options) {
    auto start = [this, options] {
        if (!_player.start(options)) return;
        if (options.audioId) the<AudioManager>().playAudio(options.audioId);
    };
    if (options.delay <= 0) return start();
    the<SchedulerCaller>().addCaller(DelayTimer, {this, start}, 1, options.delay / 1000.);
}

void ScreenEffectManager::welcome(Node* window, std::string_view name, int festival) {
    std::string key = "festivalSeen_" + std::string(name);
    if (!festival || the<DeviceStore>().getIntegerForKey(key) == festival) return;
    the<DeviceStore>().setIntegerForKey(key, festival);
    auto begin = [this] {
        constexpr double Longest = 8;
        playEffectById(ScreenEffect::Festival);
        _welcomesUntil = the<Clock>().running() + Longest;
    };
    window->run(call({this, begin}));
}

void ScreenEffectManager::endWelcome() {
    // The exchange spends the time: a second call compares with 0 and stops nothing, as does one
    // that comes 8 seconds or more after the start.
    if (the<Clock>().running() < std::exchange(_welcomesUntil, 0)) stopAll();
}

void ScreenEffectManager::stopAll() { _player.stopAll(); }

} // namespace zk
