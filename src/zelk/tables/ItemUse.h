#pragma once
#include "tables/Values.h"

// What using an item leads to, where it isn't simply used.
namespace zk {

// A gift from which the player chooses. The key is its item id; lists go by the gift's level.
struct GiftSelectConfig {
    static constexpr std::string_view table = "cfg.item.giftselectconfig";

    int maxLevel = 1;
    int choose = 1; // entries that he must choose
    std::vector<std::vector<Reward>> itemList{};
    std::vector<std::int64_t> upgradeCost{}; // gold from that level to the next
    std::vector<std::string> desc{};         // rich text with a place for that cost

    ZK_FIELDS(maxLevel, choose, itemList, upgradeCost, desc)
};

// An item that opens a popup or leads to where it is used, or a box that holds something. An empty row: it is only
// needed for something else, as its description tells. The key is its item id; one that ends in 0000 holds for all
// items of that kind.
struct ItemUseConfig {
    static constexpr std::string_view table = "cfg.item.itemuseconfig";

    int link = 0;         // the way there
    std::string module{}; // PropGoldRichargeTips for vouchers, PropTakeGoldItem for boxes that are paid for
    int effectId = 0;     // of a box: what is in it, a row of the gift table
    Price price{};        // and what one costs

    ZK_FIELDS(link, module, effectId, price)
};

// What a new place costs. One row, 1.
struct BagOpenConfig {
    static constexpr std::string_view table = "cfg.item.bagopenconfig";

    int costNum = 1;      // keys for one of the bag
    int depotCostNum = 1; // and of the warehouse

    ZK_FIELDS(costNum, depotCostNum)
};

// What is in a box that is paid for.
struct GiftListConfig {
    static constexpr std::string_view table = "cfg.item.giftlistconfig";

    std::vector<int> dropItemList{}; // rows of the table of gift items

    ZK_FIELDS(dropItemList)
};

struct GiftItemConfig {
    static constexpr std::string_view table = "cfg.item.giftitemconfig";

    ItemId itemId = 0;
    std::int64_t count = 1;
    int bind = 0; // 0 bound, 1 free to trade

    ZK_FIELDS(itemId, count, bind)
};

} // namespace zk
