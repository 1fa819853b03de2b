#pragma once
#include "protocol/Siege.h"

#include <algorithm>

namespace zk {

// Completes the four cities of a siege with what the table tells of them. Before the server has told of any they are
// nobody's.
void completeCities(std::vector<SiegeCity>& cities, bool isCross);

// He can inspire, once while a siege goes on.
template <class Siege> bool canInspire(const Siege& siege) {
    return siege.state != SiegeState::None && siege.state != SiegeState::Auction && !siege.isInspire;
}
// A prize of the day waits for a city that his side holds.
template <class Siege, class IsOwn> bool hasCityReward(const Siege& siege, IsOwn isOwn) {
    return siege.state != SiegeState::Battle &&
           std::ranges::any_of(siege.cityList, [&](const SiegeCity& city) { return isOwn(city) && !city.rewardState; });
}

// Who rides the divine beast of the royal city, nobody for an empty one. The hero hears of it when that is himself.
void setBeastRider(const PlayerId& rider);

} // namespace zk
