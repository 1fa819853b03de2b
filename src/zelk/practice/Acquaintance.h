#pragma once
#include "practice/PracticeServer.h"

// What others know of a player, and whether they want to hear of him.
namespace zk {

void practiceShowAnew(PracticePlayer& player);                      // to those around him
void practiceTellFriends(PracticePlayer& player);                   // to all who have him in a list
bool practiceIsShutOut(PracticePlayer& player, const PlayerId& by); // who is on his blacklist; he is told so

} // namespace zk
