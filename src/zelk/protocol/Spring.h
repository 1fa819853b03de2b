#pragma once
#include "protocol/Records.h"

namespace zk {

// The hot spring: its guests gain experience, and guess who wins a swimming contest of several heats.
struct CGSpringDataReq {
    ZK_FIELDS()
};

struct GCSpringDataRsp {
    int round = 0;                // heat, from 1
    int isSwimming = 0;           // 1 they swim, 0 the heat is being prepared
    int leftTime = 0;             // seconds of that
    int guessCount = 0;           // guesses that the player has left
    std::map<int, int> rankMap{}; // place of each swimmer in the last heat
    int guess = 0;                // swimmer who wins this one, as he has guessed; 0 for none
    ZK_FIELDS(round, isSwimming, leftTime, guessCount, rankMap, guess)
};

// He guesses who wins the heat that is being prepared.
struct CGSpringGuessReq {
    int npcId = 0;
    ZK_FIELDS(npcId)
};

// He wants to cultivate together with another guest.
struct CGSpringPracticeReq {
    ZK_FIELDS()
};

struct GCSpringPracticeRsp {
    std::string name{}; // the other guest
    int leftTime = 0;   // seconds that they stay together
    ZK_FIELDS(name, leftTime)
};

} // namespace zk
