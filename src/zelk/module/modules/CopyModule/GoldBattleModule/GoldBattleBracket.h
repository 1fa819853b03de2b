#pragma once
#include "engine/Label.h"
#include "state/battle/GoldBattleManager.h"

#include <array>

namespace zk {

// The matches of the last sixteen as a tree: slot k is fed by the slots 2k and 2k + 1. The players stand in 16 to 31,
// the champion in 1.
struct GoldBattleSlot {
    enum Action { None, ShowGuess, ShowInfo };
    std::optional<GoldBattlePlayer> data{}; // who has come here, nobody while it is open
    std::vector<GoldBattlePlayer> fightList{};
    bool isLit = false;                       // he has won the match that his line leads to
    Action action = None;                     // what a tap shows
    std::optional<GoldBattleBet> guessInfo{}; // the player's bet on one of the two
};

struct GoldBattleBracket {
    static constexpr int Slots = 32, FirstPlayer = 16;
    std::array<GoldBattleSlot, Slots> zoneList{}; // from 1

    explicit GoldBattleBracket(GoldBattleManager& battle);
    static int indexToRound(int round16, int index);
    static bool isFirstWinner(const GoldBattlePlayer& first, const GoldBattlePlayer& second) {
        return first.round > second.round;
    }
};

} // namespace zk
