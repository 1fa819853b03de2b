/*
 * Joins the career tables with live data from RoleManager and TaskManager to tell what a transfer
 * asks for and brings. Its own state is one map of steps by transfer, filled by a server message;
 * a second message opens the level-up screen. Getters look their row up and give an empty value
 * when there is none, and lists kept by career go through ownOf.
 */
#include "state/growth/ChangeCareerManager.h"

#include "base/Numbers.h"
#include "core/Notices.h"
#include "core/Tables.h"
#include "loaddata/ChangeCareer.h"
#include "protocol/GameEnum.h"
#include "state/player/RoleManager.h"
#include "state/task/TaskManager.h"

#include <algorithm>

namespace zk {

ZK_MANAGER(ChangeCareerManager)

static int career() { return std::clamp(int(the<RoleManager>().getProp(RoleProp::career)), 1, 2); }
// Careers count from 1 and list entries from 0, so career 2 reads entry 1. With a single list in
// the table, 2 <= 1 fails and career 2 gets an empty one.
template <class List> static List ownOf(const std::vector<List>& byCareer) {
    return career() <= int(byCareer.size()) ? byCareer[std::size_t(career()) - 1] : List();
}

void ChangeCareerManager::registerAll(bool isRegister) {
    registerCmd(&ChangeCareerManager::onGCGetTransCareerStepRsp, isRegister);
    registerCmd(&ChangeCareerManager::onGCPlayerDataUpdata, isRegister, MsgManager::MSG_MAX_LEVEL); // before it counts
}

// Compares the incoming transfer level with the one RoleManager still holds. It must run before
// the new value is stored, or both would be equal and the screen would stay shut.
void ChangeCareerManager::onGCPlayerDataUpdata(const GCPlayerDataUpdata& update) {
    auto transfers = RoleManager::valueIn(update, RoleProp::transLevel);
    if (transfers && *transfers > the<RoleManager>().getTransLevel())
        openScreen(ChangeCareerLevelUpData{clampTo<int>(*transfers)});
}

ChangeCareerManager::Task ChangeCareerManager::getChangeCareerTaskId() const {
    auto tasks = the<TaskManager>().getTaskListByType(ENUM::TASK_TYPE::CHANGECAREER);
    if (tasks.empty()) return {};
    // The first task of the type stands for the transfer; further ones are not looked at.
    const TaskData& task = *tasks.begin()->second;
    return {task.getId(), task.record.condition, task.getState()};
}

int ChangeCareerManager::getDoneSteps(int transfer) const {
    auto found = _steps.find(transfer);
    return found == _steps.end() ? 0 : found->second;
}

TransCareerConfig* ChangeCareerManager::getCfg(int transfer) const {
    return require<TransCareerConfig>().find(transfer);
}

std::vector<ItemId> ChangeCareerManager::getGainEquipListByCount(int transfer) const {
    return getCfg(transfer) ? ownOf(getCfg(transfer)->equips) : std::vector<ItemId>();
}
std::vector<TransCareerConfig::Skill> ChangeCareerManager::getUnLockSkillListByCount(int transfer) const {
    return getCfg(transfer) ? ownOf(getCfg(transfer)->skills) : std::vector<TransCareerConfig::Skill>();
}
std::vector<TransCareerConfig::Skill> ChangeCareerManager::getStrengSkillListByCount(int transfer) const {
    return getCfg(transfer) ? ownOf(getCfg(transfer)->attacks) : std::vector<TransCareerConfig::Skill>();
}

std::vector<ItemAttr> ChangeCareerManager::getDoneChangeAddAttr(int transfer) const {
    return getCfg(transfer) ? getCfg(transfer)->attr : std::vector<ItemAttr>();
}
std::string ChangeCareerManager::getActivityStrByCount(int transfer) const {
    return getCfg(transfer) ? getCfg(transfer)->activity : std::string();
}
int ChangeCareerManager::getMaxLevelLimitByCount(int transfer) const {
    return getCfg(transfer) ? getCfg(transfer)->levelLimit : 0;
}
std::vector<TransCareerConfig::Goal> ChangeCareerManager::getLevelGoalCfgByCount(int transfer) const {
    return getCfg(transfer) ? getCfg(transfer)->goals : std::vector<TransCareerConfig::Goal>();
}

ChangeCareerManager::LevelUp ChangeCareerManager::getTransCareerLevelUpCfg(int transfers) const {
    const auto* cfg = require<TransCareerLevelUpConfig>().find(transfers);
    std::size_t own = std::size_t(career()) - 1;
    // Without a title there is no result at all, while a missing movie just leaves a default
    // Figure, as for career 2 with two titles and one movie.
    if (!cfg || own >= cfg->titleImg.size()) return {};
    return {cfg->titleImg[own], own < cfg->movie.size() ? cfg->movie[own] : TransCareerLevelUpConfig::Figure(),
            ownOf(cfg->descImg)};
}

// Clamping the count lets callers ask for neighbours: the old title of transfer 1 needs image 0,
// and a count of 5 gives image 4.
std::string ChangeCareerManager::careerNameImage(int career, int transfers) {
    return "word/zhuanzhi_career_" + std::to_string(career) + "_" + std::to_string(std::clamp(transfers, 0, 4)) +
           ".png";
}
std::string ChangeCareerManager::nameImage(int transfers) const { return careerNameImage(career(), transfers); }
std::string ChangeCareerManager::getCareerNameImage() const { return nameImage(the<RoleManager>().getTransLevel()); }

std::string ChangeCareerManager::getStepDescByCount(int transfer, int step) const {
    const TransCareerConfig* cfg = getCfg(transfer);
    if (!cfg || cfg->goals.empty()) return {};
    // A step out of range shows the nearest goal: step 5 of 3 goals gives index 3 and the text
    // "3/3".
    int index = std::clamp(step, 1, int(cfg->goals.size()));
    const TransCareerConfig::Goal& goal = cfg->goals[std::size_t(index) - 1];
    std::string text = "#994e17" + goal.name + "（" + std::to_string(index) + "/" + std::to_string(cfg->goals.size()) +
                       "）#4e6070  " + goal.content;
    const TaskData* task = the<TaskManager>().getTaskById(getChangeCareerTaskId().taskId);
    // A task that is still to be accepted adds no line about its condition.
    if (task && task->getState() != TaskState::ACCEPTABLE)
        text += "\n" + the<TaskManager>().getTaskCdtDesc(*task, "#0b8109");
    return text;
}

// Sets the values of a stage beside those of the one before. Before the third transfer is done,
// step 3 takes now from steps[1] and next from steps[2]. Step 1 makes done 0, so now stays 0 and
// no earlier row is read.
std::vector<ChangeCareerManager::StepAttr> ChangeCareerManager::getMergeAttrByStep(int step) const {
    const TransCareerConfig* cfg = getCfg(THREECHANGE);
    if (!cfg || step < 1 || step > int(cfg->steps.size())) return {};
    std::vector<StepAttr> attrs;
    const auto& next = cfg->steps[std::size_t(step) - 1];
    int done = the<RoleManager>().getTransLevel() >= THREECHANGE ? step : step - 1; // nothing comes after the last one
    for (std::size_t i = 0; i < next.size(); ++i) {
        std::int64_t now = 0;
        // Attributes are matched by position, not by key, so neighbouring stages must list them in
        // the same order. Where the earlier row is shorter, now is 0.
        if (done && i < cfg->steps[std::size_t(done) - 1].size()) now = cfg->steps[std::size_t(done) - 1][i].value;
        attrs.push_back({next[i].key, now, next[i].value});
    }
    return attrs;
}

TransCareerFourConfig* ChangeCareerManager::getTransCareerFourCfgByStep(int cell) const {
    return require<TransCareerFourConfig>().find(cell);
}

std::vector<std::string> ChangeCareerManager::getAllFourStepName() const {
    std::vector<std::string> names;
    for (const auto& [cell, cfg] : require<TransCareerFourConfig>()) names.push_back(cfg.name);
    return names;
}

} // namespace zk
