#pragma once
#include "practice/PracticeServer.h"

// Things that change hands as they are, with all that has been made of them.
namespace zk {

using PracticeBag = std::map<int, ItemRecord>; // by place

// The player's bag once some things have gone and others have come. Nothing when he doesn't have those any more, as
// they were told, or when the bag has no room for these.
std::optional<PracticeBag> practiceBagAfter(PracticePlayer& player, const std::vector<ItemRecord>& gone,
                                            const std::vector<ItemRecord>& come);
void practiceSetBag(PracticePlayer& player, PracticeBag bag); // and tells him what has changed

void practicePay(PracticeServer& server, const PlayerId& to, int currency, std::int64_t amount); // wherever he is

std::int64_t practiceFairPrice(ItemId item); // what the people of the practice game give for one, in gold

} // namespace zk
