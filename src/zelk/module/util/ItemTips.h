#pragma once
#include "state/item/ItemData.h"

namespace zk::GameUtil {

struct ItemTipsOptions {
    bool hideBtn = false;     // no buttons
    bool noCompaire = false;  // no comparison with what is worn
    bool compaireAll = false; // with the piece that it would replace
};

// Opens the tips that suit the item; an unknown one opens nothing.
void clickItemDataHandler(const Ref<ItemData>& item, const ItemTipsOptions& options = {});

} // namespace zk::GameUtil
