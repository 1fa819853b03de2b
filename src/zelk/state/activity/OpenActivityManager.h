#pragma once
#include "core/Processable.h"
#include "tables/Activity.h"

#include <vector>

namespace zk {

// The server's timed activities, and which of them run.
class OpenActivityManager : public BaseManager {
public:
    enum Type : int { kRechargeRank = 8 };

    ActivityConfig* getCfg(int activityId) const; // nothing for an unknown one
    bool isOngoing(int activityId) const;
    int getOpenActIdByType(int type) const;                  // 0 while none runs
    std::vector<int> getOpenPanelList(int windowType) const; // running ones with a page in such a window

    static std::int64_t secondsOf(const OpenTime& time); // -1 for one that is not told
};

} // namespace zk
