#pragma once
#include "module/BasePage.h"
#include "protocol/Copy.h"
#include "protocol/Team.h"

namespace zk {

class Button;
class Label;
class ProgressTimer;
class RewardBox;
class RichText;
class Sprite;
struct CopyTeamOtherConfig;
struct TargetEvent;

// The fight for the village: its waves, the tower's life, what has been won, and the skill of the player's identity,
// which his anger charges.
class WerewolfKillInfoCopyUI : public BasePage {
public:
    using BasePage::BasePage;
    void load(const Data& loadData = {}) override;
    void dispose() override;

    void updateUI(const GCGetCopyInfoRsp& copyInfo);
    void updateTowerHp(const ObjId& towerId);

protected:
    void registerAll(bool isRegister) override;

private:
    void initUI();
    void showIdentity();
    void showTowerHp(double rate);
    void setRewardList();
    void updateSkillIcon();
    void onBtnSkill();
    void onGetTeamCopyScoreAndAngerNotify(const GCGetTeamCopyScoreAndAngerNotify& gained);
    void onTeamCopyUseSkillRsp(const GCTeamCopyUseSkillRsp&);
    void onShowTargetHeader(const TargetEvent& event);
    void onCopyResultNotify(const GCCopyResultNotify& result);
    const CopyTeamOtherConfig* identity() const; // nothing before he has one
    bool hasAnger() const;

    int _wave = 0, _anger = 0, _score = 0;
    ObjId _target;
    RichText *_waveLine = nullptr, *_identity = nullptr;
    Sprite *_tower = nullptr, *_icon = nullptr;
    Label* _towerRate = nullptr;
    RewardBox* _rewards = nullptr;
    Button* _skill = nullptr;
    ProgressTimer* _gauge = nullptr;
};

} // namespace zk
