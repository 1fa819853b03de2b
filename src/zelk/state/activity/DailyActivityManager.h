#pragma once
#include "core/Processable.h"
#include "protocol/DailyActivity.h"
#include "tables/DailyActivity.h"

namespace zk {

enum class DailyState { kOpen, kComplete, kFinish, kWillOpen, kLock };

// An activity as it stands today.
class ActivityData : public Object {
public:
    DailyActivityConfig cfg;
    DailyActivityRow row; // how far he is with it, and its hours
    DailyState state = DailyState::kLock;

    std::string timeText() const; // "09:30-21:30", or that it runs all day
};

// Missed runs that can be bought back.
class FindResData : public Object {
public:
    std::string typeName;
    DailyRetrieveRow row;
    DailyState state = DailyState::kOpen; // or kComplete
};

// What the player can do today and what he has missed, and the reward boxes for being lively.
class DailyActivityManager : public BaseManager {
public:
    enum Type { kMustDo = 1, kLimit, kFindRes };
    enum ResType { kTale = 1, kGold };
    using State = DailyState;
    enum class LivenessState { kLock, kCanGet, kGot };
    struct LivenessData {
        const LivenessConfig* cfg = nullptr;
        LivenessState state = LivenessState::kLock;
    };

    void registerAll(bool isRegister) override;
    void clear() override;

    std::vector<Ref<ActivityData>> getActivityDataList(int type) const; // what can be done now first
    std::vector<Ref<FindResData>> getFindResDataList(int resType) const;
    void reqFindResData(); // leads to DAILY_ACTIVITY_MANAGER_UPDATE_FIND_RES

    int getCurActiveValue() const { return _info.active; } // today's liveness
    int getMaxActiveValue() const;                         // of the last box
    std::vector<LivenessData> getActiveRewardList() const;

    static std::string clockText(int minutes); // after midnight

private:
    void ask() { request(CGActivityInfoReq{}); }
    void onGCActivityInfoRsp(const GCActivityInfoRsp& info);
    void onGCGetActivityRewardRsp(const GCGetActivityRewardRsp& claimed);
    void onGCRetrieveOldDataRsp(const GCRetrieveOldDataRsp& bought) { _info.retrieveList = bought.retrieveList; }
    void mark();

    GCActivityInfoRsp _info;
};

} // namespace zk
