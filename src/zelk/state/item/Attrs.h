#pragma once
#include "base/Numbers.h"
#include "protocol/Records.h"

#include <algorithm>
#include <vector>

namespace zk {

// Adds up what several things give: each attribute is there once.
inline void addAttrs(std::vector<ItemAttr>& all, const std::vector<ItemAttr>& more) {
    for (const ItemAttr& attr : more) {
        auto same = std::ranges::find(all, attr.key, &ItemAttr::key);
        if (same == all.end()) all.push_back(attr);
        else same->value = addClamped(same->value, attr.value);
    }
}

} // namespace zk
