#pragma once
#include "core/Processable.h"
#include "events/Activity.h"
#include "tables/Benefit.h"

#include <deque>

namespace zk {

// What the player has achieved. He hears of each achievement as he reaches it.
class AchievementManager : public BaseManager {
public:
    using State = AchievementState;
    enum Type { kMain = 1 }; // the overview

    // A category: groups are reached out of those that it has; of the overview it is points.
    struct Category {
        std::string name{};
        int showType = 0;
        int curPro = 0, totalPro = 0;
        std::vector<AchievementGroup> subData{};
    };

    void registerAll(bool isRegister) override;
    void clear() override;

    std::map<int, Category> getAchievementInfo() const;
    const AchievementConfig* getAchievementCfg(int achievementId) const; // nothing for an unknown one
    AchievementRecord getAchievementData(int achievementId) const;
    // Of a group, or the overview: what can be claimed first, what has been last.
    std::vector<AchievementRecord> getAchievementList(int showType, int subType = 1) const;
    bool isCanGetWithShowType(int showType) const { return canGet(showType, 0); }
    bool isCanGetWithSubType(int showType, int subType) const { return canGet(showType, subType); }

private:
    void onGCGetAchievementDataRsp(const GCGetAchievementDataRsp& all);
    void onGCAchievementNotify(const GCAchievementNotify& moved);
    void onGCGetAchievementPrizeRsp(const GCGetAchievementPrizeRsp& claimed);
    void onScreenUnloaded(const std::string& screen);
    void announce();
    void mark();
    bool canGet(int showType, int subType) const; // subType 0 for any

    std::map<int, AchievementRecord> _records;
    std::deque<int> _toAnnounce; // the first one is on show
};

} // namespace zk
