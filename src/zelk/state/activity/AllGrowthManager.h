#pragma once
#include "core/Processable.h"
#include "protocol/AllGrowth.h"
#include "tables/Growing.h"

#include <vector>

namespace zk {

// The growth tasks of seven days, of which one opens each day.
class AllGrowthManager : public BaseManager {
public:
    void registerAll(bool isRegister) override;
    void clear() override { _known = {}; }

    void reqTaskData() { request(CGGrowthTaskDataReq{}); }
    void reqGetReward(int taskId) { request(CGGrowthTaskPrizeReq{taskId}); }
    void reqGetDayReward(int day) { request(CGGrowthExtraPrizeReq{day}); }

    const GrowthTaskConfig* getCfg(int taskId) const; // nothing for an unknown one
    const GrowthDayConfig* getDayCfg(int day) const;
    bool isOpen(int day) const { return day <= _known.openDay; }
    std::vector<ActivityGrowthTask> growthTaskPrize(int day) const; // those that were not done when they were asked for
    int taskCount(int day) const;                                   // all of that day
    int doneCount(int day) const;
    AMState isGrowthDayRewardGeted(int day) const; // its extra prize
    bool hasRed(int day) const;                    // something can be claimed

    static std::string valueText(int taskType, std::int64_t value); // as players read it: "3阶2星"

private:
    void onGCGrowthTaskDataRsp(const GCGrowthTaskDataRsp& told) { _known = told; }
    void onGCGrowthTaskPrizeRsp(const GCGrowthTaskPrizeRsp& claimed);
    void onGCGrowthExtraPrizeRsp(const GCGrowthExtraPrizeRsp& claimed);
    bool isDone(const ActivityGrowthTask& task) const; // its last prize has been claimed

    GCGrowthTaskDataRsp _known;
};

} // namespace zk
