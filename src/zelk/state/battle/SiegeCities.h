#pragma once
#include "protocol/Siege.h"

namespace zk {

// Completes the four cities of a siege with what the table tells of them. Before the server has told of any they are
// nobody's.
void completeCities(std::vector<SiegeCity>& cities, bool isCross);

// Who rides the divine beast of the royal city, nobody for an empty one. The hero hears of it when that is himself.
void setBeastRider(const PlayerId& rider);

} // namespace zk
