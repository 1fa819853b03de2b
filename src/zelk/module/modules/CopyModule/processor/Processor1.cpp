/*
 * Chooses the tabs of the side bar by the activities that run. Processor0 counts their seconds and
 * calls updateActTime, which resets the tabs; getExchangeInfo asks Processor0 which panel to
 * offer, with the chests before the bonfire when both run.
 */
#include "core/ClassRegistry.h"
#include "module/modules/CopyModule/processor/Processor0.h"
#include "module/modules/CopyModule/processor/TaskTitles.h"
#include "state/copy/CopyManager.h"
#include "state/task/TaskManager.h"

namespace zk {
namespace {

constexpr int TeamLevel = 51;

// The open world. While chests lie about or a bonfire burns there, their panel takes the place of the tasks.
class Processor1 : public BaseProcessor {
public:
    std::vector<CopyTitle>& getTitleInfoList() override {
        return _titles = TaskTitles::make(TeamLevel, the<TaskManager>().getTaskTitle());
    }
    std::optional<CopyTitle> getExchangeInfo() override {
        auto* global = dynamic_cast<Processor0*>(the<CopyManager>().getProcessor0());
        if (global && global->getActTime(CopyDef::CollectId) > 0) return TaskTitles::title("CollectCopyUI");
        if (global && global->getActTime(CopyDef::RoastID) > 0) return TaskTitles::title("RoastCopyUI");
        return {};
    }
    void updateActTime(int actId, const CopyActConfig& act, int leftTime) override {
        BaseProcessor::updateActTime(actId, act, leftTime);
        // The tabs are reset at the first update of an open activity and at each one with 0 left,
        // not at ticks between, such as 299. At 0 Processor0 has already dropped the time, so the
        // panel is no longer offered.
        if (!isActFuncOpen(act) || (leftTime != 0 && _hasReset)) return;
        _hasReset = true;
        TaskTitles::reset({"RoastCopyUI", "CollectCopyUI", "TaskCopyUI"});
    }

private:
    std::vector<CopyTitle> _titles;
    bool _hasReset = false;
};

} // namespace
ZK_CLASS(Processor1)
} // namespace zk
