/*
 * Works out what a bag looks like after an exchange, then puts the result in place and pays out
 * money. The first step changes a copy and can refuse, so the player's own bag stays untouched
 * until a caller hands over the finished one. The second compares that with the held bag and sends
 * the player the differences.
 */
#include "practice/Trade.h"

#include "protocol/GameDef.h"
#include "protocol/ObjType.h"
#include "protocol/RoleProp.h"

#include <algorithm>

namespace zk {
namespace {

constexpr int LargestPile = 999;
constexpr std::int64_t LeastCells = 25;

// Whatever tells it from other pieces, but not where it lies.
Bytes natureOf(ItemRecord item) {
    // Serial, place and count differ between piles of the same thing, so they are zeroed in this
    // copy before its bytes are compared.
    item.sId = 0;
    item.bagType = item.pos = item.count = 0;
    Bytes bytes;
    encode(item, bytes);
    return bytes;
}

ItemRecord* pileFor(PracticeBag& bag, const ItemRecord& item) {
    if (ObjType::isEquip(item.itemId) || ObjType::isGrowthEquip(item.itemId)) return nullptr;
    // The first pile by place that can take the whole count gets it; nothing is split. With 990
    // held, 20 more would make 1010, over 999, so they need another pile or a place of their own.
    for (auto& [pos, held] : bag)
        if (held.itemId == item.itemId && held.count + item.count <= LargestPile && natureOf(held) == natureOf(item))
            return &held;
    return nullptr;
}

} // namespace

std::optional<PracticeBag> practiceBagAfter(PracticePlayer& player, const std::vector<ItemRecord>& gone,
                                            const std::vector<ItemRecord>& come) {
    PracticeBag bag = player.items[GameDef::BAGTYPE_BAG];
    for (const ItemRecord& item : gone) {
        auto held = bag.find(item.pos);
        if (held == bag.end() || held->second.sId != item.sId || held->second.count < item.count) return {};
        if (natureOf(held->second) != natureOf(item)) return {};
        if ((held->second.count -= item.count) == 0) bag.erase(held);
    }
    for (ItemRecord item : come) {
        if (ItemRecord* pile = pileFor(bag, item)) {
            pile->count += item.count;
            continue;
        }
        item.pos = 1;
        while (bag.contains(item.pos)) ++item.pos;
        // Places count from 1, and a player with fewer than 25 cells still has places 1 to 25.
        if (item.pos > std::max(LeastCells, player.prop(RoleProp::cellNum))) return {};
        item.bagType = GameDef::BAGTYPE_BAG;
        item.sId = player.server.newSerial();
        bag[item.pos] = item;
    }
    return bag;
}

void practiceSetBag(PracticePlayer& player, PracticeBag bag) {
    PracticeBag& held = player.items[GameDef::BAGTYPE_BAG];
    GCItemChangeNotify told;
    for (const auto& [pos, item] : held) {
        if (bag.contains(pos)) continue;
        told.changeItemList.push_back(item);
        // Things gone are sent as their old record with a count of 0.
        told.changeItemList.back().count = 0;
    }
    for (const auto& [pos, item] : bag) {
        auto old = held.find(pos);
        if (old == held.end() || old->second.sId != item.sId || old->second.count != item.count)
            told.changeItemList.push_back(item);
    }
    held = std::move(bag);
    if (!told.changeItemList.empty()) player.send(told);
}

void practicePay(PracticeServer& server, const PlayerId& to, int currency, std::int64_t amount) {
    if (to.empty()) return;
    // Whoever is away has his stored role changed directly.
    if (PracticePlayer* there = server.player(to)) there->addProp(currency, amount);
    else if (PracticeRole* away = server.roleOf(to)) away->role.baseAttr[currency] += amount;
}

} // namespace zk
