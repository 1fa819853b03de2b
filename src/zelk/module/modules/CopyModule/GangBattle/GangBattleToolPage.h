#pragma once
#include "module/BasePage.h"
#include "tables/Battle.h"

namespace zk {

struct GangBattleToolPageData {
    std::vector<LigeanceConfig::ChariotCost> resList{}; // of both chariots
    Callback<void(int kind)> getFunc{};                 // to more resources
    Callback<void(int kind, int way)> exChangeFunc{};   // kind 1 the crossbow cart, 2 the catapult
    Callback<void()> closeFunc{};
};

} // namespace zk
