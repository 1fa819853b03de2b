/*
 * Supplies the side bar titles of the hunting maps and remembers in _running which activities are
 * on. A change in that set makes the side bar ask anew, and getExchangeInfo then offers the
 * hang-up panel while its activity runs.
 */
#include "core/ClassRegistry.h"
#include "module/modules/CopyModule/processor/TaskTitles.h"
#include "protocol/CopyDef.h"

namespace zk {
namespace {

constexpr int TeamLevel = 50;

// Maps where monsters are hunted, at some hours for more experience.
class Processor7 : public BaseProcessor {
public:
    std::vector<CopyTitle>& getTitleInfoList() override {
        _titles = TaskTitles::make(TeamLevel, TaskTitles::Black);
        // Below level 50 the task title comes alone and without a fontImg, so it is set here.
        if (_titles.size() == 1) _titles.front().fontImg = TaskTitles::White;
        return _titles;
    }
    std::optional<CopyTitle> getExchangeInfo() override {
        if (!_running.contains(CopyDef::Hangup)) return {};
        return TaskTitles::title("HangUpCopyInfoUI");
    }
    void updateActTime(int actId, const CopyActConfig& act, int leftTime) override {
        BaseProcessor::updateActTime(actId, act, leftTime);
        // Time updates that change nothing stop here, so the titles are reset only when an
        // activity starts or ends.
        if (!isActFuncOpen(act) || _running.contains(actId) == (leftTime > 0)) return;
        if (leftTime > 0) _running.insert(actId);
        else _running.erase(actId);
        TaskTitles::reset({"HangUpCopyInfoUI", "TaskCopyUI"});
    }

private:
    std::vector<CopyTitle> _titles;
    std::set<int> _running;
};

} // namespace
ZK_CLASS(Processor7)
} // namespace zk
