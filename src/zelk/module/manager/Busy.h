#pragma once

namespace zk {

inline int drawsOnShow = 0; // draws whose prize hasn't been shown yet

bool showsResult();     // of a fight or a draw, over which nothing else may run
bool isPlayerTalking(); // or he sees such a result
bool isPlayerBusy();    // or he fights in a copy or for a task: prompts wait

} // namespace zk
