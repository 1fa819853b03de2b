#pragma once
#include "practice/PracticeServer.h"
#include "protocol/Growth.h"

namespace zk {

// What somebody can change into. Each form comes with a level of his and rises with him.
std::vector<GrowthAwake> practiceForms(int roleLevel);        // the best first
int practiceFormLevels(const GrowthAwake& form);              // in all
void practiceChangeForm(PracticePlayer& player, int awakeId); // 0 back into himself
void practiceShowClothes(PracticePlayer& player);             // what he wears, after he was something else
bool practiceHeroFollows(PracticePlayer& player);             // he has fallen in the rune tower, and isn't alone there
int practiceTowerHero(PracticePlayer& player);                // who fights for him there, 0 himself

} // namespace zk
