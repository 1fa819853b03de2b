#pragma once
#include "protocol/Records.h"
#include "protocol/RoleProp.h"

// Money lies in no bag: it is a property of the player. In rewards, prices and tips an item stands for it.
namespace zk {

inline constexpr struct {
    int key;
    ItemId itemId;
} Coins[] = {
    // of several with one item the first counts
    {RoleProp::gold, 0xA0100001},
    {RoleProp::bindGold, 0x20000001},
    {RoleProp::tael, 0xA0300001},
    {RoleProp::bindTael, 0xA0300001},
    {RoleProp::exp, 0xA0400001},
    {RoleProp::gangContribute, 0xA0500001},
    {RoleProp::gangMoney, 0xA0600001},
    {RoleProp::honourMoney, 0xA0700001},
    {RoleProp::rubbleEssence, 0xA0800001},
    {RoleProp::dayGangContribute, 0xA0900001},
    {RoleProp::nimbus, 0xA0B00001},
    {RoleProp::cult, 0xA0C00001},
    {RoleProp::exploit, 0xA0D00001},
    {RoleProp::rubbleFragment, 0xA0E00001},
    {RoleProp::energy, 0xA0F00001},
    {RoleProp::gangCurrency, 0xA1000001},
    {RoleProp::honeyValue, 0xA1200001},
    {RoleProp::homeBi, 0xA1300001},
    {RoleProp::arenaMoney, 0xA1400001},
    {RoleProp::treasureScore, 0xA1500001},
    {RoleProp::teamCopyScore, 0xA1600001},
    {RoleProp::bossScore, 0xA1700001},
    {RoleProp::clothesFashionMoney, 0xA1900001},
    {RoleProp::weaponFashionMoney, 0xA1A00001},
    {RoleProp::glamourValue, 0xA1B00001},
};

constexpr ItemId coinOf(int currency) { // 0 for none
    for (const auto& coin : Coins)
        if (coin.key == currency) return coin.itemId;
    return 0;
}
constexpr int currencyOf(ItemId coin) { // 0 for what is no money
    for (const auto& one : Coins)
        if (one.itemId == coin) return one.key;
    return 0;
}

} // namespace zk
