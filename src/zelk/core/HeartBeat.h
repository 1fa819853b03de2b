#pragma once
#include "base/Instance.h"

#include <optional>

namespace zk {

// Whether the server still answers. A phone that has lost its network learns of it late, and what the player buys or
// says meanwhile would be lost without a word, or come twice once he has tried again.
class HeartBeat : public Object {
public:
    void onBeat(); // the server has been asked for a sign
    void onSign() { _waitsSince.reset(); }
    // True while no sign comes: then what the player has just tapped isn't to be sent, and he hears so.
    bool refuses();

private:
    std::optional<double> _waitsSince;
};

} // namespace zk
