#pragma once
#include "practice/World.h"
#include "protocol/Copy.h"
#include "tables/Copy.h"

namespace zk {

// How far a player is with a copy, and how often he may still go in today.
CopyProgress& practiceCopy(PracticeRole& player, int copyId);
void practiceTellCopies(PracticePlayer& player, const std::vector<int>& copyIds);
int practiceCountedBy(int copyId); // the copy that counts its entries
int practiceFreeEntries(PracticePlayer& player, const CopyConfig& cfg);
int practiceEntriesLeft(PracticePlayer& player, const CopyConfig& cfg); // 1 for copies without a limit
int practiceEntriesToBuy(PracticePlayer& player, const CopyConfig& cfg);
const ItemCount* practiceTicket(PracticePlayer& player, const CopyConfig& cfg); // of his next entry, nothing for none
// Copies of a series share their entries, and so do those of a kind for teams.
std::vector<int> practiceCountedTogether(const CopyConfig& cfg);
void practiceCountEntry(PracticePlayer& player, const CopyConfig& cfg);
// The server has taken him into that copy by itself. What his client asks for then is no entry of its own.
struct PracticeTaken {
    int copyId = 0;
};
// A copy that isn't entered at once, or not alone: what comes of it when a player asks to go in.
struct PracticeEntrance {
    using Enter = void (*)(PracticePlayer& player);
    PracticeEntrance(int copyId, Enter enter);
    static Enter of(int copyId); // nothing for the usual copies
};
// A copy whose lines aren't open to everybody. Tells the line that he enters, or 0 when he may not go in; he has been
// told why then.
struct PracticeDoor {
    using LineFor = int (*)(PracticePlayer& player, int line);
    PracticeDoor(int copyId, LineFor lineFor);
    static LineFor of(int copyId); // nothing for the usual copies
};
// When a timed activity opens, by seconds of the day, and for how long each time.
std::vector<std::pair<std::int64_t, int>> practiceHours(int actId);
void practiceRan(PracticePlayer& player, int copyType, int runs = 1); // for what a day asks of him
void practiceShareEntry(PracticePlayer& player, int copyId); // that he has bought, where it counts for his spouse, too
void practiceTeamRewards(PracticePlayer& player, const CopyConfig& cfg, std::vector<Reward>& rewards);
// What a run brings. One that was bought brings twice as much, but for experience; and so do some copies for a time.
std::vector<Reward> practiceCopyRewards(PracticePlayer& player, const CopyConfig& cfg, bool isBought);
std::vector<Reward> practiceCopyDrops(int copyId); // what monsters leave there; a sweep brings one of each

// What a wave brings by itself, as soon as it is cleared; and what those of this run have brought so far.
void practiceWaveDone(PracticePlayer& player);
int practiceWavesDone(PracticePlayer& player); // today, where he goes on from there
const std::vector<Reward>& practiceWaveGains(PracticePlayer& player);
void practiceGainInRun(PracticePlayer& player, const std::vector<Reward>& rewards); // told with them at its end

// Of whom the rankings tell.
void practiceKeepRecord(PracticePlayer& player, int copyId, int record); // seconds, or in a tower the floor
void practiceFloorDone(PracticePlayer& player); // of the seven-star tower, the one on which he stands

} // namespace zk
