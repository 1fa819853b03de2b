#include "state/people/GangManager.h"

#include "core/Notices.h"
#include "loaddata/Gang.h"
#include "state/player/RoleManager.h"

namespace zk {

ZK_MANAGER(GangManager)

void GangManager::registerAll(bool isRegister) { registerCmd(&GangManager::onGCGangInfoRsp, isRegister); }

bool GangManager::isGangMember() const {
    const PlayerRecord* human = the<RoleManager>().getHumanData();
    return human && (!human->getGangId().empty() || !human->getGangName().empty());
}

bool GangManager::isGangBangZhu() const {
    return isGangMember() && GangPost(the<RoleManager>().getProp(RoleProp::gangPost)) == GangPost::Leader;
}

// Who has no guild sees the list of them there.
void GangManager::openGangModule() { openScreen(GangMainData{}); }

} // namespace zk
