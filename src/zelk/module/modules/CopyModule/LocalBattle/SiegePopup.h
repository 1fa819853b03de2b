#pragma once
#include "module/UIModule.h"

namespace zk {

// A popup that both sieges have, each under a key of its own.
class SiegePopup : public UIModule {
protected:
    bool isCross() const { return _moduleName.starts_with("ServerBattle"); }
};

} // namespace zk
