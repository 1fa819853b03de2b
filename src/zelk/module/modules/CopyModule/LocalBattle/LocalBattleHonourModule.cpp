/*
 * Shows a picture with a sign-up button and a close button for as long as signing up is possible.
 * The sign-up button leads to the module behind ServerBattleData::key, and state answers from the
 * server take the picture away by themselves once that phase has passed. Nothing is stored here:
 * the decision to show it rests with ServerBattleManager, the decision to close it with the
 * message.
 */
#include "engine/Button.h"
#include "engine/Sprite.h"
#include "loaddata/Battle.h"
#include "module/ModuleManager.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/manager/ByItself.h"
#include "module/util/UIUtil.h"
#include "protocol/Siege.h"
#include "state/battle/ServerBattleManager.h"

namespace zk {
namespace {

// Invites the player to the siege between servers.
class ServerBattleHonour : public UIModule {
protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        // The base registers its own handlers first; the same call adds or removes this one,
        // depending on isRegister.
        registerCmd(&ServerBattleHonour::onState, isRegister);
    }
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        the<UIManager>().addUIShowEffect(_root.get(), {this, &ServerBattleHonour::onClose});
        auto* picture = _root->add<Sprite>("word/kuafugongchengzhan_zuigaorongyaodi.png");
        picture->onTouch([](const TouchEvent&) { return true; });
        Size size = picture->size();
        picture->add<Sprite>("word/kuafugongchengzhan_zi_zuigaorongyao.png")->pos(size.width / 2, size.height - 70);
        picture->add<Sprite>("word/kuafugongchengzhan_zi_duojuntianxia.png")->pos(size.width / 2, size.height - 126);
        picture->add<Button>(UIUtil::YELLOW_FLOWER)
            ->face("word/kuafugongchengzhan_zi_woyaobaoming.png")
            ->name("signUp")
            ->size(190, 62)
            ->pos(size.width / 2, 56)
            ->onTap({this, [this](Button*) {
                         the<ModuleManager>().open(ServerBattleData::key);
                         onClose();
                     }});
        picture->add<Button>(UIUtil::CLOSE)
            ->name("close")
            ->pos(size.width - 8, size.height - 8)
            ->onTap({this, &ServerBattleHonour::onClose});
    }

private:
    // An answer about the siege within the server has isCross false and is ignored, and so is one
    // that still says SignUp.
    void onState(const GCAskCrossSiegeStatueRsp& siege) { // it is too late to sign up
        if (siege.isCross && siege.state != SiegeState::SignUp) closeSelf();
    }
};
// As a Greeting it depends on maySignUp(), which is asked when the condition is evaluated and not
// at registration.
ZK_MODULE(ServerBattleHonour)
ZK_COMES_AS(Greeting, [](const Data&) { return the<ServerBattleManager>().maySignUp(); })

} // namespace
} // namespace zk
