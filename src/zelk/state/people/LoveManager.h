#pragma once
#include "core/Processable.h"
#include "tables/Love.h"

namespace zk {

// The player's marriage.
class LoveManager : public Disposable {
public:
    std::vector<MarryConfig*> getMarryConfig() const; // the three rings
};

} // namespace zk
