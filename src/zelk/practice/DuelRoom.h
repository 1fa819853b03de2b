#pragma once
#include "practice/Copies.h"
#include "practice/Fight.h"

#include <algorithm>
#include <utility>

namespace zk {

// The waiting room of a duel, for who is in it or fights: when it closes he gets what his place brings. Who fights just
// then gets it once he is out.
struct PracticeDuelRoom {
    int left = 0; // seconds
    bool isOwed = false;

    // Once a second; true when he is to have it now.
    bool isDue(const PracticeFight& fight, int roomType, int fightType) {
        bool fights = fight.copyId && fight.copyType == fightType;
        if (fight.copyId && fight.copyType == roomType) left = fight.secondsLeft;
        else if (!fights) left = 0;
        else if (left > 0 && --left == 0) isOwed = true;
        return !fights && std::exchange(isOwed, false);
    }
};

inline constexpr int PracticeReadsResult = 30; // seconds; whoever closes it sooner goes on to his next duel

// It is announced before it opens, and nobody is let in until then.
template <int Room> int practiceDuelLine(PracticePlayer& player, int line) {
    constexpr int NotYet = 127501;
    if (practiceActTime(Room) >= 0) return std::max(1, line);
    player.error(NotYet);
    return 0;
}

} // namespace zk
