#pragma once
#include "base/Object.h"

namespace zk {

// Sells further entries of the day to copies.
class EntrySale : public Object {
public:
    int left(int copyId) const; // entries that the player can still buy today
    void ask(int copyId);       // what it costs, and buys one with his consent; or tells that he can't
    void buy(int copyId);
};

} // namespace zk
