#pragma once
#include "core/Processable.h"
#include "protocol/Combat.h"

namespace zk {

// The level that the server's world has reached. Whoever is behind it gains more experience.
class WorldLevelManager : public BaseManager {
public:
    void registerAll(bool isRegister) override { registerCmd(&WorldLevelManager::onLevel, isRegister); }
    void clear() override { _world = {}; }

    int getWorldLevel() const { return _world.worldLevel; }
    int getWorldLevelExpAddition() const { return _world.expAddition; } // percent

private:
    void onLevel(const GCWorldLevelExpBuffRsp& world) { _world = world; }

    GCWorldLevelExpBuffRsp _world;
};

} // namespace zk
