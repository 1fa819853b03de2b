/*
 * Lists the bosses read from Boss3Config and gets their states straight from the server. askStates
 * sends the current scene's id, and the boss list in the reply goes to showStates.
 */
#include "core/ClassRegistry.h"
#include "core/Language.h"
#include "module/modules/CopyModule/ui/BossSceneCopyUI.h"
#include "state/player/RoleManager.h"

namespace zk {
namespace {

// The bosses of the temple.
class FlyTempleCopyUI : public BossSceneCopyUI {
public:
    FlyTempleCopyUI() : BossSceneCopyUI({.rule = "copyRuleBOSS2Rule"}) {}

protected:
    void initUI() override {
        readBosses<Boss3Config>();
        showExit();
    }
    void registerAll(bool isRegister) override {
        BossSceneCopyUI::registerAll(isRegister);
        registerGifts(isRegister);
        // The reply to askStates arrives here, so without this line the states would not be shown.
        registerCmd(&FlyTempleCopyUI::onThridBossInfoRsp, isRegister);
    }
    std::string listTitle() const override { return L("copy_kuafufeishengshouling"); }
    void askStates() override { request(CGGetThirdBossInfoReq{{the<RoleManager>().getSceneId()}}); }

private:
    void onThridBossInfoRsp(const GCGetThirdBossInfoRsp& states) { showStates(states.bossList); }
};

} // namespace
ZK_CLASS(FlyTempleCopyUI)
} // namespace zk
