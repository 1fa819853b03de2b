#pragma once
#include "module/common/TabScreen.h"

namespace zk {

// The skills of the player's career: those that he uses, and those that work by themselves.
class SkillModule : public TabScreen {
public:
    SkillModule();

protected:
    int askedPage(const Data&) const override { return 0; }
};

} // namespace zk
