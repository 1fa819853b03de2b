/*
 * Turns an invitation into a guild into a question to the player and sends his answer to the
 * server. The module draws nothing of its own: it hands the question to AlertManager and stays
 * loaded until the answer comes, then closes itself. If the player is already in a guild, it
 * replies at once and no question appears.
 */
#include "core/Language.h"
#include "loaddata/Gang.h"
#include "module/UIModule.h"
#include "module/manager/AlertManager.h"
#include "module/manager/AlertType.h"
#include "module/manager/ByItself.h"
#include "state/people/GangManager.h"

namespace zk {

// Somebody invites the player into his guild. Whatever is no yes refuses.
class GangInviteModule : public UIModule {
protected:
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        const auto& data = loadData.as<GangInviteData>();
        if (the<GangManager>().isGangMember()) { // he has joined one while this waited for its turn
            request(CGGangInviteEchoReq{data.gangId});
            return closeSelf();
        }
        the<AlertManager>().showAlert(
            {.alertType = AlertType::GANG_SHOW_INVITE_INFO,
             .content = "#0b8109 " + data.playerName + " #44403d" + L("GangInviteModule_yaoQingJiaRu") + "[" +
                        data.gangName + "]" + L("GangInviteModule_bang_pai"),
             .finishHandler = Callback<void(AlertMode)>{this,
                                                        [this, id = data.gangId](AlertMode answer) {
                                                            // Just YES becomes true; every other mode is sent as
                                                            // a refusal. The guild id is captured by value, so
                                                            // the callback doesn't depend on the load data.
                                                            request(CGGangInviteEchoReq{id, answer == AlertMode::YES});
                                                            closeSelf();
                                                        }},
             .yesLabel = L("GangInviteModule_jiaRu"),
             .noLabel = L("GangInviteModule_juJue"),
             .size = {440, 240},
             .btnConY = -80});
    }
};
ZK_MODULE(GangInviteModule)
ZK_COMES_AS(Question)

} // namespace zk
