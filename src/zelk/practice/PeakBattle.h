#pragma once
#include "practice/Fight.h"
#include "protocol/PeakBattle.h"

namespace zk {

// The peak battle's seasons on this server: who has signed up, his team, and what he has reached.
int practicePeakScore(PracticePlayer& player);
int practicePeakForm(PracticeServer& server, const PlayerId& playerId); // that he fights in, 0 for none
int practicePeakTime(PracticeServer& server);                           // seconds that a battle still lasts, 0 for none
bool practicePeakMates(PracticePlayer& player, PracticePlayer& other);  // they are in one team
bool practicePeakMeets(PracticePlayer& player, PracticePlayer& other);  // or in two that fight each other
void practicePeakEnd(PracticePlayer& player, const PracticeFight& fight, bool isWon); // for him
std::int64_t practicePeakSpent(PracticePlayer& player); // resources of this battle that the merchant has got

inline constexpr int PeakWinScore = 3, PeakLoseScore = 1, PeakResources = 5; // the last for each point of a fighter

} // namespace zk
