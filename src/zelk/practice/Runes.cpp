#include "practice/World.h"
#include "protocol/Rubbles.h"

#include <iterator>

// The player's runes.
namespace zk {
namespace {

constexpr ItemId Fire = 0x20500101, Water = 0x20500202, Earth = 0x20500303;
constexpr int OwnSet = 1001;

} // namespace

void practiceGainRunes(PracticePlayer& player, int count) {
    constexpr ItemId Kinds[] = {Fire, Water, Earth};
    auto& bag = player.data<GCRubbleDataRsp>().rubbleList;
    GCRubbleObtainNotify gained;
    for (int i = 0; i < count; ++i) {
        int pos = int(bag.size()) + 1;
        bag.push_back({.itemId = Kinds[std::size_t(pos) % std::size(Kinds)],
                       .sId = player.server.newSerial(),
                       .pos = pos,
                       .count = 1,
                       .level = 1});
        gained.newRubbleList.push_back(bag.back());
    }
    player.send(gained);
}

ZK_NEW_ROLE {
    player.data<GCRubbleDataRsp>() = {{{.itemId = Water, .sId = 2, .pos = 1, .count = 1, .level = 1}},
                                      {{OwnSet, {{.itemId = Fire, .sId = 1, .pos = 1, .count = 1, .level = 2}}}}};
}
ZK_ON_ENTER { player.send(player.data<GCRubbleDataRsp>()); }

} // namespace zk
