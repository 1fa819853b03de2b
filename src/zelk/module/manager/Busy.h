#pragma once

namespace zk {

inline int drawsOnShow = 0;        // draws whose prize hasn't been shown yet
inline int gamesOnShow = 0;        // pages to draw on
inline bool isNoticeShown = false; // in the strip over the main screen
inline bool isTargetShown = false; // his portrait, above that

bool showsResult();     // of a fight or a draw, over which nothing else may run
bool isPlayerTalking(); // or he sees such a result
bool isPlayerBusy();    // or he fights in a copy or for a task: prompts wait
bool isPlayerLed();     // by a guide
bool isPlayerReading(); // a window lies before him, or something else that wants to be looked at
inline bool isPlayerFree() { return !isPlayerBusy() && !isPlayerReading(); } // for what comes by itself

// Something has been gained for such a reason: a fight that a window lies over. Only the chat tells it.
bool isOfFight(int reason);
inline bool isGainUnseen(int reason) { return isOfFight(reason) && isPlayerReading(); }

} // namespace zk
