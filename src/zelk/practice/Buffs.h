#pragma once
#include "practice/PracticeServer.h"

namespace zk {

int practiceBuffShare(PracticePlayer& player, int attribute);     // percent that his buffs add to it
double practiceFightShare(PracticePlayer& player, int attribute); // part of a blow that it changes, with his buffs
bool practiceHasBuff(PracticePlayer& player, int buff);
void practicePileBuff(PracticePlayer& player, int buff, int layers); // one that lasts until it has no layers

} // namespace zk
