#pragma once
#include "base/Object.h"

#include <map>
#include <string>

namespace zk {

// What the platform knows about its player.
class PlatformManager : public Object {
public:
    std::map<std::string, std::string> getBILogData() const { return {}; } // goes with a new role, for statistics
};

} // namespace zk
