#pragma once
#include "loaddata/Values.h"
#include "protocol/Trade.h"

#include <optional>

namespace zk {

// The market. Without load data: Consign, ConsignRecordPop.

// One trade: the player says how many he buys, or for how much he sells.
struct CellPopData {
    // What he has chosen, for the button that he presses.
    struct Choice {
        int count = 1;
        int pos = 0;     // of the item in the bag
        ItemSId sId = 0; // of it, or of what is on sale
        std::int64_t price = 0;
    };
    static constexpr std::string_view key = "CellPop";

    int mode = 1; // 1 he buys, 2 he sells
    Ref<ItemData> itemData;
    std::optional<ConsignItem> consignItem{}; // what is on sale already
    std::int64_t initPrice = 1;
    std::string rBtnName{}, lBtnName{};
    Callback<void(const Choice&choice)> rBtnCallback{}, lBtnCallback{}; // without the second there is one button
    ZK_FIELDS(mode, initPrice)
};

// The player chooses which of his stalls all others are to hear of.
struct AdvertisePopData {
    static constexpr std::string_view key = "AdvertisePop";

    Callback<void(const ConsignItem& item)> callback{};
    ZK_FIELDS()
};

} // namespace zk
