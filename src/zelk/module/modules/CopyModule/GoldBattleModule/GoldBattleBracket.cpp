/*
 * Fills the tree of the last sixteen from the battle data in one pass: first the players' slots,
 * then each match from the two slots that feed it. A player's round decides who has moved on, and
 * the current battle round decides which matches are settled.
 */
#include "module/modules/CopyModule/GoldBattleModule/GoldBattleBracket.h"

#include "base/Numbers.h"

#include <algorithm>

namespace zk {

// Slots 8 to 15 are the first matches, 4 to 7 one round later, 2 and 3 two, and slot 1 three. With
// round16 = 5, slot 6 gives 6 and slot 1 gives 8.
int GoldBattleBracket::indexToRound(int round16, int index) {
    int later = index >= 8 || index < 1 ? 0 : index >= 4 ? 1 : index >= 2 ? 2 : 3;
    return addClamped(round16, later);
}

GoldBattleBracket::GoldBattleBracket(GoldBattleManager& battle) {
    const GoldBattleData& data = battle.getBattleData();
    const auto& players = data.battleInfo.topList;
    int now = battle.getBattleRound();
    for (std::size_t i = 0; i < std::min<std::size_t>(players.size(), FirstPlayer); ++i) {
        GoldBattleSlot& slot = zoneList[FirstPlayer + i];
        slot.data = players[i];
        slot.isLit = players[i].round > data.round16;
    }
    // Runs downwards so that both feeding slots, which have higher numbers, are settled before
    // they are read.
    for (std::size_t k = FirstPlayer - 1; k >= 1; --k) {
        GoldBattleSlot &slot = zoneList[k], &one = zoneList[2 * k], &other = zoneList[2 * k + 1];
        if (!one.data || !other.data) continue;
        slot.fightList = {*one.data, *other.data};
        auto bet = data.betList.find(indexToRound(data.round16, int(k)));
        if (bet != data.betList.end() &&
            std::ranges::count(slot.fightList, bet->second.playerId, &GoldBattlePlayer::playerId))
            slot.guessInfo = bet->second;
        // The loser's round stops growing, so the lower of the two tells whether the match is
        // decided. With rounds 6 and 5 and now = 6 it is 5, hence over, and the player with 6
        // moves up.
        int judged = std::min(one.data->round, other.data->round);
        if (judged == now) slot.action = GoldBattleSlot::ShowGuess;
        if (judged >= now) continue;
        GoldBattleSlot& winner = isFirstWinner(*one.data, *other.data) ? one : other;
        slot.action = GoldBattleSlot::ShowInfo;
        slot.data = winner.data;
        winner.isLit = true;
    }
}

} // namespace zk
