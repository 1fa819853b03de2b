#pragma once
#include "core/Processable.h"

namespace zk {

// The war of guilds over territories.
class GangBattleManager : public Disposable {
public:
    bool isOpenDay() const; // it is held today
};

} // namespace zk
