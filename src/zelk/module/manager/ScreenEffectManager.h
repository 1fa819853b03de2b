#pragma once
#include "core/Processable.h"
#include "module/manager/effects/ScreenEffectPlayer.h"

namespace zk {

// Rows of the table that others play:
//
//     the<ScreenEffectManager>().playEffectById(ScreenEffect::Petals);
namespace ScreenEffect {
enum : int {
    Petals = 140001, // fall
    Hearts,          // rise
    Coins,           // fall and spin
    Fireworks,
    Fire,
    Bombs,
    Arrows,
    Thunder,
    Wedding = 140101, // petals, hearts and fireworks
    Flowers,          // petals and hearts
    Festival          // fireworks and coins
};
}

// Effects that cover the whole screen for some seconds. They let touches through.
class ScreenEffectManager : public BaseManager {
public:
    void dispose() override;
    void clear() override { stopAll(); }

    void playEffectById(int effectId); // an unknown one is nothing
    void playEffect(const ScreenEffectConfig& options);
    // Fireworks for whoever opens a festival's window for the first time, on this device; `festival` is the activity
    // that begins it.
    void welcome(Node* window, std::string_view name, int festival);
    void endWelcome(); // he goes on
    void stopAll();    // one that still waits for its delay comes nevertheless

private:
    void play(int effectId, int depth);

    ScreenEffectPlayer _player;
    double _welcomesUntil = 0;
};

} // namespace zk
