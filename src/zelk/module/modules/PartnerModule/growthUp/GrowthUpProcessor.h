#pragma once
#include "core/Processable.h"
#include "events/Growth.h"
#include "protocol/Growth.h"
#include "protocol/Player.h"

namespace zk {

class BaseConsumePanel;
class BaseUpgradePanel;
class BaseViewPanel;
class GrowthAdvancePanel;
class GrowthPracticePanel;
class Node;

// Raises the growth system that its panels show, once or by itself, and keeps them as the server tells.
class GrowthUpProcessor : public Processable {
public:
    struct Panels {
        BaseViewPanel* mainViewPanel;
        BaseUpgradePanel* reghtPanel;
        BaseConsumePanel* consumePanel;
        Node* popups; // over the whole screen
    };
    explicit GrowthUpProcessor(const Panels& panels) : _panels(panels) {}

    void openUpdate(int type); // shows that system
    void closeScheduler();     // nothing goes on by itself
    void openPractice();

protected:
    void registerAll(bool isRegister) override;
    void onUnload() override {
        closeScheduler();
        closePanels();
    }

private:
    void update();
    void updataConsumePanel();
    void fill(BaseConsumePanel& panel);
    template <class Show> void consumePanels(Show show); // that of the page, and of the panel for advancing
    void updataMainPanel();
    void updatePropAndWar();
    void updatePills();
    void updatePaid();

    void openUpgradePanel(const GrowthPanelEvent& asked);
    void closePanels();

    void commonUpgrade();
    void goOn(); // by itself
    void openSchedulerUpgrade();
    void closeSchedulerUpgrade();

    // What the panels tell.
    void onUpgrade(const GrowthStateEvent& asked);
    void onAutoUpgrade(const GrowthStateEvent&) { _autoState ? closeSchedulerUpgrade() : openSchedulerUpgrade(); }
    void onBuyTips(const GrowthStateEvent& choice);
    void onNextPanel(const ShowEvent& next);
    void onLookChange(const GrowthStateEvent& changed);
    void onSkinRed();
    void onMoney();
    void onHide(const GrowthStateEvent& shown) { request(CGSetSpecialWeaponImageFlagReq{shown.state}); }

    void onGCGrowthSystemRsp(const GCGrowthSystemRsp&); // also after a lost connection
    void onGCUpgradeGrowthRsp(const GCUpgradeGrowthRsp& tried);
    void onGCError(const GCError&) { closeSchedulerUpgrade(); } // one that was refused would be again
    void onGCClearBlessingNotify(const GCClearBlessingNotify& cleared);
    void onGCNewSkillNotify(const GCNewSkillNotify& learned);
    void onGCUpgradeGrowthSkillRsp(const GCUpgradeGrowthSkillRsp&);
    void onGCUseGrowthDanNotify(const GCUseGrowthDanNotify& used);
    void onGCUseQualityDanNofity(const GCUseQualityDanNofity& used);
    void onGCSwitchWearLevelRsp(const GCSwitchWearLevelRsp& worn);
    void onGCDressGrowthEquipRsp(const GCDressGrowthEquipRsp& dressed);
    void onGCUpgradePracticeRsp(const GCUpgradePracticeRsp& raised);
    void onGCMateWelfareNotify(const GCMateWelfareNotify&);
    void onGCItemChangeNotify(const GCItemChangeNotify&);

    Panels _panels;
    Weak<GrowthAdvancePanel> _upgradePanel; // while they are open
    Weak<GrowthPracticePanel> _practicePanel;
    int _type = 1;
    double _nextTry = 0; // taps before it are dropped
    bool _autoState = false;
};

} // namespace zk
