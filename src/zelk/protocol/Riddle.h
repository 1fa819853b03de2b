#pragma once
#include "protocol/Records.h"

namespace zk {

// The spring outing: a poem means a place, and there something lies buried.

// Asks for the player's poem. Who has none gets one, as often as the day allows.
struct CGRiddleReq {
    ZK_FIELDS()
};

struct GCRiddleRsp {
    int riddleId = 0;      // 0 while he has none
    MapPos pos{};          // where to dig, in the scene that the poem means
    bool isSolved = false; // he has been in that scene
    int digCount = 0;      // outings that he has made
    int left = 0;          // poems that he can still get today
    ZK_FIELDS(riddleId, pos, isSolved, digCount, left)
};

// Digs where he stands.
struct CGRiddleDigReq {
    ZK_FIELDS()
};

// What he has found. His next poem follows by itself.
struct GCRiddleDigRsp {
    std::vector<Reward> prize{};
    bool isRare = false;
    ZK_FIELDS(prize, isRare)
};

// Gives his poem up.
struct CGRiddleClearReq {
    ZK_FIELDS()
};

} // namespace zk
