#pragma once
#include "tables/Values.h"

namespace zk {

// A category of the market. One whose key is a multiple of 10000 is made up of those that follow it.
struct ConsignTypeConfig {
    static constexpr std::string_view table = "cfg.item.consigntypeconfig";

    std::string name{};
    ItemId from = 0; // items that tell no category of their own: the narrowest range that holds one counts
    ItemId to = 0;
    ZK_FIELDS(name, from, to)
};

// A lot of the auction between servers. It is on sale for some minutes of every hour.
struct TradeLotConfig {
    static constexpr std::string_view table = "cfg.trade.tradelotconfig";

    // What stands beside it: a picture, or a movie for each career.
    struct Animation {
        struct Options {
            std::optional<float> scale{};
            int direction = 0;
            ZK_FIELDS(scale, direction)
        };
        struct Place {
            std::optional<float> x{}, y{};
            ZK_FIELDS(x, y)
        };
        int type = 1; // 1 a picture, 2 a movie
        Place pos{};
        Options options{};
        std::vector<std::string> res{};
        ZK_FIELDS(type, pos, options, res)
    };

    std::string name{};
    Reward item{};
    std::int64_t singlePrice = 0; // least raise
    std::int64_t leastPrice = 0;  // reserve
    int servers = 1;              // who bids: 1 all servers, 2 this one
    int start = 0;                // minute of the hour
    int minutes = 10;
    std::string btnImage{};
    Animation animation{};
    ZK_FIELDS(name, item, singlePrice, leastPrice, servers, start, minutes, btnImage, animation)
};

} // namespace zk
