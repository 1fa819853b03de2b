#pragma once
#include "core/Processable.h"
#include "protocol/Player.h"
#include "protocol/Skill.h"
#include "protocol/Task.h"
#include "tables/ChangeCareer.h"

namespace zk {

// The player's four career transfers.
class ChangeCareerManager : public BaseManager {
public:
    enum Transfer : int { ONECHANGE = 1, TWOCHANGE, THREECHANGE, FOURCHANGE };

    void registerAll(bool isRegister) override;
    void clear() override { _steps.clear(); }

    struct Task {
        int taskId = 0; // of the transfer in progress, 0 for none
        int step = 1;
        TaskState state{};
    };
    Task getChangeCareerTaskId() const;
    int getDoneSteps(int transfer) const; // as the server told it last

    TransCareerConfig* getCfg(int transfer) const; // nothing for an unknown one
    // For the player's own career.
    std::vector<ItemId> getGainEquipListByCount(int transfer) const;
    std::vector<TransCareerConfig::Skill> getUnLockSkillListByCount(int transfer) const;
    std::vector<TransCareerConfig::Skill> getStrengSkillListByCount(int transfer) const;
    std::vector<ItemAttr> getDoneChangeAddAttr(int transfer) const; // that the transfer itself gives
    std::string getActivityStrByCount(int transfer) const;          // rich text about the look that it brings
    int getMaxLevelLimitByCount(int transfer) const;                // level that it lets the player rise above
    std::vector<TransCareerConfig::Goal> getLevelGoalCfgByCount(int transfer) const;
    std::string getCareerNameImage() const; // as it is now
    static std::string careerNameImage(int career, int transfers);
    std::string getOldTitleByCount(int transfer) const { return nameImage(transfer - 1); }
    std::string getNewTitleByCount(int transfer) const { return nameImage(transfer); }
    std::string getStepDescByCount(int transfer, int step) const; // rich text of the stage, and how far it is

    struct LevelUp {
        std::string titleImg{};
        TransCareerLevelUpConfig::Figure movie{};
        std::vector<std::string> descImg{};
    };
    LevelUp getTransCareerLevelUpCfg(int transfers) const;

    struct StepAttr {
        int key = 0;
        std::int64_t value = 0, nextValue = 0; // got so far, and with the next stage
    };
    std::vector<StepAttr> getMergeAttrByStep(int step) const; // of the third transfer
    TransCareerFourConfig* getTransCareerFourCfgByStep(int cell) const;
    std::vector<std::string> getAllFourStepName() const; // of all cells

private:
    void onGCGetTransCareerStepRsp(const GCGetTransCareerStepRsp& answer) {
        _steps[answer.transLevel] = answer.transStep;
    }
    void onGCPlayerDataUpdata(const GCPlayerDataUpdata& update);
    std::string nameImage(int transfers) const;

    std::map<int, int> _steps;
};

} // namespace zk
