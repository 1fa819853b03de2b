#pragma once
#include "core/Processable.h"

namespace zk {

// The war of guilds over territories.
class GangBattleManager : public Disposable {
public:
    static constexpr int Function = 93;

    bool isOpenDay() const; // it is held today
    // The siege makes room for it on its days, and is held on all others; other activities are for every day.
    bool isHeldToday(int activity) const;
};

} // namespace zk
