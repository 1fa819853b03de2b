#pragma once
#include "protocol/Chat.h"
#include "tables/Values.h"

namespace zk {

struct EmojiConfig {
    static constexpr std::string_view table = "cfg.talk.emojiconfig";

    int vipLevel = 0;   // from which it may be used
    int where = 0;      // 0 in a text, 1 over the player's head
    std::string file{}; // a picture of the emoji sheet, or with 1 the movie's action
    ZK_FIELDS(vipLevel, where, file)
};

// A red packet that players can give; its key is the item that it takes.
struct RedGiftConfig {
    static constexpr std::string_view table = "cfg.talk.redgiftconfig";

    ItemId itemId = 0; // the same
    std::string name{};
    RedGiftKind openType = RedGiftKind::World; // who may open it
    std::int64_t money = 0;                    // in it
    int moneyType = 107;                       // property key: 107 gold, 108 bound gold
    int itemNum = 0, order = 0;         // where it stands in lists: by the greater number, then the smaller order
    int minCount = 1, maxCount = 1;     // pieces
    std::vector<std::string> anounce{}; // wishes to choose from
    ZK_FIELDS(itemId, name, openType, money, moneyType, itemNum, order, minCount, maxCount, anounce)
};

// What people whom the server plays say, where it fits.
struct GossipConfig {
    static constexpr std::string_view table = "cfg.talk.gossipconfig";
    enum Kind { World, Answer, Trumpet };

    std::string text{};
    Kind kind = World;
    int level = 0, below = 0; // of the player who hears it: from and up to, 0 for whatever he is
    int from = 0, to = 0;     // hours, which may lie around midnight; the same for the whole day
    int actId = 0;            // a timed activity that runs meanwhile
    ZK_FIELDS(text, kind, level, below, from, to, actId)
};

} // namespace zk
