#pragma once
#include "protocol/Records.h"
#include "state/copy/CopySceneManager.h"

#include <vector>

// What the pages of the halls of copies have in common. They don't know in which hall they are shown.
namespace zk::CopyHall {

void close();                       // whichever is open
bool enter(const CopyEntry& entry); // and closes it once the player is on his way; a refusal has told its reason
void showSweepResult(const std::vector<Reward>& rewards);

} // namespace zk::CopyHall
