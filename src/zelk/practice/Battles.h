#pragma once
#include "practice/Fight.h"
#include "protocol/GuildContest.h"

// Guilds in battles: each side of a fight is one, the player's own the first.
namespace zk {

std::string practiceOwnGuild(const PracticePlayer& player);
std::string practiceGuildOf(PracticePlayer& player, const PracticeFighter& fighter);
bool practiceIsMate(PracticePlayer& player, const PracticeFighter& fighter); // of his guild, or himself
std::vector<ContestGangRow> practiceGuildRanking(PracticePlayer& player);    // best first

} // namespace zk
