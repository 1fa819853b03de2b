#pragma once
#include "core/Tables.h"

namespace zk {

// For tables whose rows hold from their key on, until the next one: an empty row before the first.
template <class Row> const Row& rowUpTo(std::int64_t number) {
    static const Row none{};
    const Row* found = &none;
    for (const auto& [from, row] : require<Row>())
        if (from.number <= number) found = &row;
    return *found;
}

} // namespace zk
