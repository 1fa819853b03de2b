#pragma once
#include "core/Date.h"

#include <algorithm>

namespace zk {

// Of rows with a weight: the place of the drawn one.
template <class Rows> std::size_t practiceDraw(const Rows& rows) {
    int sum = 0;
    for (const auto& row : rows) sum += std::max(0, row.weight);
    int at = randomInt(1, std::max(1, sum));
    for (std::size_t i = 0; i < rows.size(); ++i)
        if ((at -= rows[i].weight) <= 0) return i;
    return 0;
}

} // namespace zk
