#pragma once
#include "base/Numbers.h"
#include "module/modules/MainModule/InfoPage/BattleInfoPage.h"
#include "tables/Battle.h"

#include <algorithm>

namespace zk {

// Where a score in a battle leads: to the next of its prizes, which rise with the score, or to the last one once he has
// them all.
template <class Award> OwnScore ownScore(std::int64_t score, const std::vector<Award*>& prizes) {
    OwnScore own{.score = clampTo<int>(score)};
    auto next = std::ranges::find_if(prizes, [&](const ScoreAwardConfig* prize) { return prize->point > score; });
    if (next == prizes.end() && !prizes.empty()) --next;
    if (next != prizes.end()) own.nextScore = (*next)->point, own.itemList = (*next)->autoAwards;
    return own;
}

} // namespace zk
