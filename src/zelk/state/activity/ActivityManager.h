#pragma once
#include "core/Processable.h"

#include <map>

namespace zk {

// What the activities of this server change elsewhere.
class ActivityManager : public BaseManager {
public:
    void clear() override { _doubleCopies.clear(); }
    std::map<int, bool>& getDoubleCopyList() { return _doubleCopies; } // copies that pay twice

private:
    std::map<int, bool> _doubleCopies;
};

} // namespace zk
