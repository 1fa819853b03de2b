#pragma once
#include "core/Processable.h"
#include "events/Growth.h"
#include "protocol/Growth.h"
#include "protocol/Player.h"

namespace zk {

class BaseConsumePanel;
class BaseUpgradePanel;
class BaseViewPanel;

// Raises the growth system that its panels show, once or by itself, and keeps them as the server tells.
class GrowthUpProcessor : public Processable {
public:
    struct Panels {
        BaseViewPanel* mainViewPanel;
        BaseUpgradePanel* reghtPanel;
        BaseConsumePanel* consumePanel;
    };
    explicit GrowthUpProcessor(const Panels& panels) : _panels(panels) {}

    void openUpdate(int type); // shows that system
    void closeScheduler();     // nothing goes on by itself

protected:
    void registerAll(bool isRegister) override;
    void onUnload() override { closeScheduler(); }

private:
    void updataConsumePanel();
    void updataMainPanel();
    void updatePropAndWar();

    void commonUpgrade();
    void openSchedulerUpgrade();
    void closeSchedulerUpgrade();
    void offerMaterial();

    // What the panels tell.
    void onUpgrade(const GrowthStateEvent& asked);
    void onAutoUpgrade(const GrowthStateEvent&) { _autoState ? closeSchedulerUpgrade() : openSchedulerUpgrade(); }
    void onBuyTips(const GrowthStateEvent& choice);
    void onNextPanel(const ShowEvent& next);
    void onHide(const GrowthStateEvent& shown) { request(CGSetSpecialWeaponImageFlagReq{shown.state}); }

    void onGCUpgradeGrowthRsp(const GCUpgradeGrowthRsp& tried);
    void onGCError(const GCError&) { closeSchedulerUpgrade(); } // one that was refused would be again
    void onGCClearBlessingNotify(const GCClearBlessingNotify& cleared);
    void onGCNewSkillNotify(const GCNewSkillNotify& learned);
    void onGCUpgradeGrowthSkillRsp(const GCUpgradeGrowthSkillRsp&);
    void onGCUseGrowthDanNotify(const GCUseGrowthDanNotify& used);
    void onGCUseQualityDanNofity(const GCUseQualityDanNofity& used);
    void onGCSwitchWearLevelRsp(const GCSwitchWearLevelRsp& worn);
    void onGCDressGrowthEquipRsp(const GCDressGrowthEquipRsp& dressed);
    void onGCMateWelfareNotify(const GCMateWelfareNotify&);
    void onGCItemChangeNotify(const GCItemChangeNotify&);

    Panels _panels;
    int _type = 1;
    double _nextTry = 0; // taps before it are dropped
    bool _autoState = false;
};

} // namespace zk
