#pragma once
#include "core/Processable.h"
#include <map>
#include <set>

namespace zk {

// Which guides of the tutorial run, and which are over.
class GuideManager : public Disposable {
public:
    const std::map<int, int>& getGuideMap() const { return _running; } // guide to its step
    bool isGuideDone(int guideId) const { return _done.contains(guideId); }

private:
    std::map<int, int> _running;
    std::set<int> _done;
};

} // namespace zk
