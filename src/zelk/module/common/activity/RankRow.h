#pragma once
#include "engine/ListView.h"

#include <optional>
#include <string>

namespace zk {

struct RankText {
    float x = 0; // of its middle
    std::string text{};
    std::optional<Color> color{};
};

// A place of a ranking in its row of the list: the first three have a medal in place of their number, the player's own
// one is framed. A rank of 0 is nobody's and shows "--".
//
//     fillRank(row, place.rank, {{180, place.name}, {336, place.gang}, {460, power}}, place.isOwn);
void fillRank(ListRow& row, int rank, const std::vector<RankText>& texts, bool own = false, Size size = {536, 57});
float rankX(Size place); // the middle of its medal or number, which is smaller in a low row

} // namespace zk
