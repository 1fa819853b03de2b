#pragma once
#include "core/Processable.h"

namespace zk {

// The player's soul, which grows with experience of its own.
class SoulManager : public Disposable {
public:
    struct Rise {
        bool rises = false;
        int level = 0;
    };                                                  // and the level reached
    Rise getCanUpdateSoulLevel(std::int64_t exp) const; // with so much more of it
    bool getRedState() const { return getCanUpdateSoulLevel(0).rises; }
};

} // namespace zk
