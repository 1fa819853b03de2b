#pragma once
#include "practice/Copies.h"

// Copies that a team enters out of its room.
namespace zk {

int practiceTeamRefusal(PracticePlayer& player, const CopyConfig& cfg); // why he can't go in now, 0 when he can
// All of them pay, go in together and share the copy with people of the practice game, who fight along.
void practiceStartTeam(const std::vector<PracticePlayer*>& players, const std::vector<PlayerId>& people,
                       const CopyConfig& cfg);

constexpr int PracticeTeamSide = 1;
void practiceBring(const std::vector<PracticePlayer*>& players,
                   const std::vector<PlayerId>& people); // in place of others

} // namespace zk
