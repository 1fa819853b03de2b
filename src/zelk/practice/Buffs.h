#pragma once
#include "practice/PracticeServer.h"

namespace zk {

int practiceBuffShare(PracticePlayer& player, int attribute); // percent that his buffs add to it
bool practiceHasBuff(PracticePlayer& player, int buff);
void practicePileBuff(PracticePlayer& player, int buff, int layers); // one that lasts until it has no layers
double practiceFightShare(PracticePlayer& player, int attribute);    // that such a one and his buffs add, 0 for nothing

} // namespace zk
