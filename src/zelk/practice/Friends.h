#pragma once
#include "practice/PracticeServer.h"
#include "protocol/Friend.h"
#include "tables/Values.h"

namespace zk {

// What other features of the practice server tell about players who know each other.

// Deeds that the rankings by flowers count.
constexpr std::string_view FlowersGot = "flowersGot", FlowersGiven = "flowersGiven";
void practiceContact(PracticePlayer& player, const PlayerId& other); // they have written to each other
// Blows between players, and the people of the practice game, make enemies in the open world; copies only count them.
void practiceKilled(PracticePlayer& player, const PlayerId& victim);
void practiceKilledBy(PracticePlayer& victim, const PlayerId& killer);

// A mail, also for who is away.
struct PracticeMail {
    std::string title{}, content{};
    std::vector<Reward> things{};
    std::string from = "系统";
    bool isLetter = false; // a player has written it
};
void practiceMail(PracticeServer& server, const PlayerId& to, const PracticeMail& mail);
// His friends and his guild get that mail; told are those of the practice game, who read none.
std::vector<PlayerId> practiceInvite(PracticePlayer& player, bool friends, bool guild, const PracticeMail& mail);

} // namespace zk
