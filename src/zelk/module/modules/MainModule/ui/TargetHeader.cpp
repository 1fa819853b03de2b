/*
 * Completes the base header for the selected target with a name and a close button, asks for the
 * player menu when tapped, and places the buffs by the size of the screen.
 */
#include "module/modules/MainModule/ui/TargetHeader.h"

#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "events/Combat.h"
#include "events/Role.h"
#include "module/util/GameUtil.h"
#include "state/player/RoleManager.h"
#include "state/world/TargetManager.h"

namespace zk {

void TargetHeader::showHeader(const ObjInfo& objInfo) {
    BaseHeader::showHeader(objInfo);
    add<Label>(GameUtil::getServerAndName(record().objId, record().objName), 18.f)
        ->outline({20, 30, 38, 255})
        ->anchor(0, .5f)
        ->pos(108, -58);
    add<Button>("#common2plist/cm_but_guanbixiao_normal.png")
        ->pos(300, -74)
        ->z(1)
        ->onTap({this, [] {
                     // Closing passes no target for the player and then has the skill pad drop its
                     // list, so the next search starts from the nearest again.
                     the<TargetManager>().setCurrSelectObjId(the<RoleManager>().getPlayerId());
                     the<EventManager>().dispatchEvent(EventName::SKILL_PANEL_CLEAR_TAB_INFO);
                 }});
}

void TargetHeader::onClickHeader() {
    the<EventManager>().dispatchEvent(EventName::ROLE_SHOW_PLAYER_MENU,
                                      PlayerMenuEvent{.playerId = record().objId, .name = record().objName});
}

Point TargetHeader::buffPlace() const {
    // Computed at each call, so a changed screen size is taken into account.
    Size screen = the<Scene>().size();
    return {screen.width / 2 - 10, screen.height - 202};
}

} // namespace zk
