#pragma once
#include "practice/PracticeServer.h"

namespace zk {

// The guilds' war over the territories. One war is for those of an odd number, the next for the others: who holds one
// defends it against the guild below him, and they change places if that wins.
struct PracticeWar {
    std::map<int, GangId> holders{}, entrants{}; // by territory; by slot, of which 1 and 2 are rivals, 3 and 4, …
    std::map<GangId, bool> winners{};            // of the latest war, until the next one is prepared
    std::map<GangId, bool> ahead{};              // guilds whose players lead in the war that runs
    std::map<PlayerId, bool> fighters{};         // who has taken part in it
    std::map<PlayerId, GangId> guesses{};
    std::int64_t resultsUntil = 0;
    bool isForOdd = true, runs = false;
    ZK_FIELDS(holders, entrants, winners, ahead, fighters, guesses, resultsUntil, isForOdd, runs)
};
PracticeWar& practiceWar(PracticeServer& server);
int practiceWarSlot(PracticeServer& server, const GangId& guild);      // 0 for who doesn't take part
GangId practiceWarRival(PracticeServer& server, const GangId& guild);  // "" for none
int practiceWarTerritory(PracticeServer& server, const GangId& guild); // that the two fight for, 0 none

} // namespace zk
