#pragma once
#include "core/Processable.h"

#include <map>

namespace zk {

// What the activities of this server change elsewhere.
class ActivityManager : public BaseManager {
public:
    std::map<int, bool> getDoubleCopyList() const; // copies that pay twice just now
};

} // namespace zk
