#pragma once
#include "engine/Node.h"

#include <map>
#include <string>

namespace zk {

// The cooldowns that the skill pad shows: sweeps with the seconds that are left, one under each name.
class SkillCooldowns : public Object {
public:
    void start(std::string_view name, Node* button, double cdTime, float progress = 100); // a running one stays
    void clear(std::string_view name);
    void clearAll();
    bool isRunning(std::string_view name) const { return _nodes.contains(name); }

private:
    std::map<std::string, Ref<Node>, std::less<>> _nodes;
};

} // namespace zk
