#pragma once
#include "practice/PracticeServer.h"

namespace zk {

int practiceBuffShare(PracticePlayer& player, int attribute); // percent that his buffs add to it

} // namespace zk
