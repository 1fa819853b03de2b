#pragma once

namespace zk {

bool showsResult();     // of a fight, over which nothing else may run
bool isPlayerTalking(); // or he sees such a result
bool isPlayerBusy();    // or he fights in a copy or for a task: prompts wait

} // namespace zk
