/*
 * Shows bosses taken from Boss2Config, with states that come from the server. askStates sends the
 * request, and onGetBossInfoRsp hands the answer to the base class, which does the drawing.
 */
#include "core/ClassRegistry.h"
#include "core/Language.h"
#include "module/modules/CopyModule/ui/BossSceneCopyUI.h"

namespace zk {
namespace {

// Bosses that open by ascension, of this server or of all.
class CrossBossCopyUI : public BossSceneCopyUI {
public:
    CrossBossCopyUI() : BossSceneCopyUI({.rule = "copyRuleBOSS2Rule"}) {}

protected:
    void initUI() override {
        readBosses<Boss2Config>();
        showExit();
    }
    void registerAll(bool isRegister) override {
        // The base class keeps its own registrations; the same flag that adds these two sets takes
        // them off again.
        BossSceneCopyUI::registerAll(isRegister);
        registerGifts(isRegister);
        registerCmd(&CrossBossCopyUI::onGetBossInfoRsp, isRegister);
    }
    std::string listTitle() const override {
        return L(_isCross ? "copy_kuafufeishengshouling" : "copy_benfufeishengshouling");
    }
    void askStates() override { request(CGGetNewBossInfoReq{}); }

private:
    void onGetBossInfoRsp(const GCGetNewBossInfoRsp& states) { showStates(states.bossList); }
};

} // namespace
ZK_CLASS(CrossBossCopyUI)
} // namespace zk
