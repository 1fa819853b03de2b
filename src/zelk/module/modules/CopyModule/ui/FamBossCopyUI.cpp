/*
 * Lists the bosses read from Boss6Config and adds what sets this scene apart from the base panel:
 * a fatigue count and boss states that come through a processor. doLoad creates the processor,
 * askStates asks it about the current copy, and its callback passes the current layer's states to
 * showStates. dispose lets go of the processor before the base cleans up.
 */
#include "core/ClassRegistry.h"
#include "core/Language.h"
#include "loaddata/CopyHall.h"
#include "module/ModuleManager.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/CopyModule/processor/OpenBossProcessor.h"
#include "module/modules/CopyModule/ui/BossSceneCopyUI.h"
#include "protocol/RoleProp.h"
#include "state/copy/CopyManager.h"
#include "state/player/RoleManager.h"

namespace zk {
namespace {

// The secret realm, where a boss belongs to who has hurt it most. Its first layer tires the player out.
class FamBossCopyUI : public BossSceneCopyUI {
public:
    FamBossCopyUI() : BossSceneCopyUI({.firstTab = {}, .marksOwner = true, .byLife = false}) {}
    void dispose() override {
        // The field is emptied before the processor is disposed of, so a second dispose finds
        // nothing left to release.
        if (auto states = std::exchange(_states, {})) states->dispose();
        BossSceneCopyUI::dispose();
    }

protected:
    void initUI() override {
        readBosses<Boss6Config>();
        showExit();
    }
    void registerAll(bool isRegister) override {
        BossSceneCopyUI::registerAll(isRegister);
        registerCmd(&FamBossCopyUI::onPlayerDead, isRegister, MsgManager::MSG_MAX_LEVEL);
    }
    void doLoad(const Data& loadData) override {
        // Must stand before the base's doLoad: askStates uses _states without a null check.
        _states = new OpenBossProcessor;
        _states->load();
        BossSceneCopyUI::doLoad(loadData);
    }

    std::string listTitle() const override { return L("copy_tab_mijing"); }
    std::optional<int> fatigue() const override {
        const auto* scene = require<BossSceneConfig>().find(the<RoleManager>().getSceneId());
        const PlayerRecord* human = the<RoleManager>().getHumanData();
        // Fatigue applies where the scene's maxLevel is 1. Another level, a scene without a row or
        // a missing player record gives an empty result, which differs from a fatigue of 0.
        if (!scene || scene->maxLevel != 1 || !human) return {};
        return int(human->getFatigueSecondValue());
    }
    int fatigueKey() const override { return RoleProp::fatigueSecondValue; }
    int mostFatigue() const override { return the<CopyManager>().getBossOtherCfg().fatigue2MaxValue; }
    void askStates() override {
        _states->askBossStatus(the<RoleManager>().getCopyId(), {this, [this](OpenBossProcessor& states) {
                                                                    showStates(states.getCurrentLayerBossStatus());
                                                                }});
    }
    void showRules() override {
        the<ModuleManager>().openOrTell(
            CopyRuleData{.title = L("rule_title_mijing"), .rule = L("rule_content_mijing")});
    }

private:
    void onPlayerDead(const GCPlayerDeadNotify&) { the<TipsWordManager>().showKey("copy_tips_kill_mijing"); }

    Ref<OpenBossProcessor> _states;
};

} // namespace
ZK_CLASS(FamBossCopyUI)
} // namespace zk
