/*
 * Works out one red dot for the role icon by joining a title flag that is pushed in with the
 * answers of the fashion, fly-up, soul and drug managers. Server messages carry no result here:
 * they only trigger update(), which asks everyone afresh. That is why the handlers have to run
 * after those of the managers that are asked.
 */
#include "state/growth/HeroIcon.h"

#include "core/InGame.h"
#include "core/RedPointManager.h"
#include "protocol/GameEnum.h"
#include "protocol/Growth.h"
#include "protocol/Player.h"
#include "protocol/Realm.h"
#include "protocol/RoleProp.h"
#include "state/growth/DrugManager.h"
#include "state/growth/FashionManager.h"
#include "state/growth/FlyUpManager.h"
#include "state/growth/SoulManager.h"
#include "state/player/FuncManager.h"
#include "state/player/RoleManager.h"

namespace zk {

ZK_MANAGER(HeroIcon)
ZK_IN_GAME(0, [] { the<HeroIcon>().update(); })

static constexpr int Soul = 419, Elixirs = 85; // functions

void HeroIcon::registerAll(bool isRegister) {
    // One below the level of the state handlers; on the same level, update() might still read what
    // held before the message.
    constexpr int AfterTheOthers = MsgManager::MSG_STATE_LEVEL - 1;
    registerCmd(&HeroIcon::onChange<GCItemChangeNotify>, isRegister, AfterTheOthers);
    registerCmd(&HeroIcon::onChange<GCDrugUseRsp>, isRegister, AfterTheOthers);
    registerCmd(&HeroIcon::onChange<GCItemDevourRsp>, isRegister, AfterTheOthers);
    registerCmd(&HeroIcon::onGCPlayerDataUpdata, isRegister, AfterTheOthers);
}

void HeroIcon::onGCPlayerDataUpdata(const GCPlayerDataUpdata& changes) {
    if (RoleManager::valueIn(changes, RoleProp::soulExp) || RoleManager::valueIn(changes, RoleProp::soulLevel))
        update();
}

void HeroIcon::update() {
    auto& functions = the<FuncManager>();
    // Soul and elixirs count only while their function is open, so a locked page can't light the
    // icon. The first true answer ends the questions.
    the<RedPointManager>().markIcon(ENUM::ICON_ID::ROLE,
                                    _hasTitle || the<FashionManager>().checkFashionRedWidget() ||
                                        the<FlyUpManager>().checkRedWidget() ||
                                        (functions.getFuncState(Soul) && the<SoulManager>().getRedState()) ||
                                        (functions.getFuncState(Elixirs) && the<DrugManager>().getRedState()));
}

} // namespace zk
