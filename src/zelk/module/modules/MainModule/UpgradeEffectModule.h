#pragma once
#include "module/UIModule.h"
#include "module/common/GameUtilNodes.h"

namespace zk {

// A growth system has reached its next step: its figure, its power, and what the step after that will bring.
class UpgradeEffectModule : public UIModule {
protected:
    void resetInfoMap(const Data& loadData) override;
    void createInfoPage() override;
    void releaseInfoPage() override;

private:
    void addPower();
    void addProps();
    void addSkill();

    int _grownType = 1, _level = 0;
    GameUtil::ModelPlayers _model;
};

} // namespace zk
