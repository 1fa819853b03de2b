#pragma once
#include "practice/PracticeServer.h"
#include "protocol/Siege.h"

namespace zk {

// A siege of the four cities, between the guilds of this server or between servers. It passes from phase to phase by
// itself, in minutes, while somebody plays.
struct PracticeSiege {
    int number = 1; // of the siege, from 1
    SiegeState state = SiegeState::SignUp;
    std::int64_t until = 0;            // end of the phase
    std::map<int, std::string> held{}; // by city: the guild or the server that holds it
    std::map<int, bool> taken{};       // cities that players have fought for in this battle
    std::map<PlayerId, bool> signedUp{}, inspired{}, fought{};
    int streak = 3;           // sieges that the royal city's guild has won in a row
    std::string gainer{};     // who got the prize for them
    int score = 230;          // of this server in its season
    int battles = 4;          // that it has fought in it; after so many it held an outer city, the royal one, and that
    int outer = 3, royal = 2; // in a row
    int inRow = 2;
    int lastScore = 0;                       // of the season before
    std::map<int, std::string> heldBefore{}; // as this battle began
    ZK_FIELDS(number, state, until, held, taken, signedUp, inspired, fought, streak, gainer, score, battles, outer,
              royal, inRow, lastScore, heldBefore)
};
PracticeSiege& practiceSiege(PracticeServer& server, bool isCross);

bool practiceIsCrossCity(int copyId);
// Seconds that a city is still fought for, 0 while no battle runs there.
int practiceSiegeTime(PracticeServer& server, int copyId);
void practiceFoughtCity(PracticePlayer& player, bool isCross); // he is in its battle, which pays when it ends
// His side has won a city or lost it. False when that doesn't count, as no battle runs or he has no part in it.
bool practiceHoldCity(PracticePlayer& player, int city, bool isCross, bool isOwn);
std::vector<SiegeCity> practiceSiegeCities(PracticePlayer& player, bool isCross);
void practiceFillShield(PracticePlayer& player); // of who rides the divine beast

} // namespace zk
