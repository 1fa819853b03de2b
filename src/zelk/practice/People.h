#pragma once
#include "practice/PracticeServer.h"

// The people of the practice game who are no players: they fill its guilds, rankings and lists of friends.
namespace zk {

constexpr int PracticePeople = 240;
enum PracticeNeighbour : int { Luo = 217, Feng = 218, Jiang = 220, Ting = 221 }; // whom everybody meets in the town

PlayerId practicePersonId(int number);                                   // from 1
int practicePersonNumber(const PlayerId& playerId);                      // 0 for a player, who has an account
RoleRecord practicePerson(int number);                                   // always the same one
int practicePersonVip(int number);                                       // VIP level
inline bool practiceIsPersonHere(int number) { return number % 3 != 0; } // the others are offline
int practiceGrowthLevel(int number, int level, int type); // of his mount, wings and the like at that level of his own
// Whoever has that id, player or not, here or away. Without a name: nobody.
RoleRecord practiceRole(PracticeServer& server, const PlayerId& playerId);
std::int64_t practiceProp(const RoleRecord& role, int key);       // also of who is away
PlayerLooks practiceLooks(const PracticeRole& role);              // what he wears now
std::vector<PracticeRole*> practiceRoles(PracticeServer& server); // of all players, here or away
std::vector<PlayerId> practiceFriends(PracticePlayer& player);
int practiceRelation(PracticePlayer& player, const PlayerId& id); // intimacy with him

} // namespace zk
