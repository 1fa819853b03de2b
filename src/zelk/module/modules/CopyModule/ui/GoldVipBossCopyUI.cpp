/*
 * One panel serves two kinds of boss realm and tells them apart by the copy type of the scene the
 * player is in. That test picks the boss table, the title and the type sent when asking for the
 * bosses' states. The reply's list goes to the inherited showStates.
 */
#include "core/ClassRegistry.h"
#include "core/Language.h"
#include "module/modules/CopyModule/ui/BossSceneCopyUI.h"
#include "protocol/CopyDef.h"
#include "state/copy/CopyManager.h"
#include "state/player/RoleManager.h"

namespace zk {
namespace {

// The realms of gold members and of super gold members, who may fight in teams.
class GoldVipBossCopyUI : public BossSceneCopyUI {
public:
    GoldVipBossCopyUI()
        : BossSceneCopyUI({.rule = "copyRuleBOSS4Rule", .firstTab = "zuduipaihang", .knowsTeams = true}) {}

protected:
    void initUI() override {
        if (isGold()) readBosses<Boss5Config>();
        else readBosses<Boss4Config>();
        showExit();
    }
    void registerAll(bool isRegister) override {
        BossSceneCopyUI::registerAll(isRegister);
        registerGifts(isRegister);
        registerCmd(&GoldVipBossCopyUI::onGetFourBossInfoRsp, isRegister);
    }
    std::string listTitle() const override {
        return L(isGold() ? "copy_huangjinhuiyuanmijing" : "copy_chaojihuiyuanmijing");
    }
    void askStates() override {
        request(
            CGGetFourBossInfoReq{isGold() ? VipBossType::Gold : VipBossType::Super, {the<RoleManager>().getSceneId()}});
    }

private:
    // Worked out afresh at each call from the current scene, so nothing is stored. Every copy type
    // but GoldVip counts as the super realm.
    static bool isGold() { return the<CopyManager>().getCopyType(the<RoleManager>().getSceneId()) == CopyDef::GoldVip; }
    void onGetFourBossInfoRsp(const GCGetFourBossInfoRsp& states) { showStates(states.bossList); }
};

} // namespace
ZK_CLASS(GoldVipBossCopyUI)
} // namespace zk
