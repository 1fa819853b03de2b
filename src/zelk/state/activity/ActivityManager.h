#pragma once
#include "core/Processable.h"

#include <set>

namespace zk {

// What the activities of this server change elsewhere.
class ActivityManager : public BaseManager {
public:
    std::set<int> getDoubleCopyList() const; // copies that pay twice just now
};

} // namespace zk
