#pragma once
#include "practice/PracticeServer.h"
#include "protocol/GoldBattle.h"

namespace zk {

// The championship of this server. It goes from phase to phase by itself; players of other servers are played by this
// one.
struct PracticeChampionship {
    struct Entry { // of a player who has signed up
        int battleId = 0;
        int lives = 5;
        int round = 1; // that he has reached
        bool isOut = false;
        std::vector<Reward> awards{}; // that his duels have brought
        ZK_FIELDS(battleId, lives, round, isOut, awards)
    };

    GoldBattlePhase phase = GoldBattlePhase::SignUp;
    int round = 0;
    double endsAt = 0; // of the phase; 0 before the very first one
    std::map<PlayerId, Entry> entries{};
    std::map<PlayerId, std::map<int, GoldBattleBet>> bets{}; // by round
    std::map<int, std::vector<GoldBattlePlayer>> top{};      // the last sixteen, by war zone
    std::map<int, std::string> champions{};                  // the last ones
    ZK_FIELDS(phase, round, endsAt, entries, bets, top, champions)

    Entry* entry(const PlayerId& playerId);   // nothing for who hasn't signed up
    Entry* fighter(const PlayerId& playerId); // nor for who has no duel in the present round, or has fought it
    double left() const;                      // seconds of the phase
};
PracticeChampionship& practiceChampionship(PracticeServer& server);
void practiceTellChampionship(PracticePlayer& player);
GoldBattlePlayer practiceRivalInRound(PracticeServer& server, const PlayerId& playerId);
std::int64_t practiceBetsOn(PracticeServer& server, const PlayerId& playerId); // in this round
void practiceSettleDuel(PracticePlayer& player); // one that still goes on: who has more lives has won
std::vector<Reward> practicePayDuel(PracticePlayer& player, bool isWon); // tells what he got for it

} // namespace zk
