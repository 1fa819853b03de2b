#pragma once
#include "module/modules/ConsignModule/BuyPanelProcessor.h"

namespace zk {

// What a piece of equipment is to be like.
struct SearchPopData {
    static constexpr std::string_view key = "SearchPop";

    Ref<BuyPanelProcessor> processor; // which keeps the conditions, and finds
    Callback<void()> onSearch{};      // it has found
    ZK_FIELDS()
};

} // namespace zk
