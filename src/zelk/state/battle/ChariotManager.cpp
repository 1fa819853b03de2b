/*
 * Boils three kinds of buff message down to one yes-or-no state. The messages' contents are not
 * read: each leads to update(), which looks through the SkillManager's list again, so that list
 * has to be current first.
 */
#include "state/battle/ChariotManager.h"

#include "events/Battle.h"
#include "state/world/SkillManager.h"
#include "state/world/WorldManager.h"

namespace zk {

ZK_MANAGER(ChariotManager)

namespace {
enum : int { Ballista = 71, Catapult = 72 }; // buffs
}

// After the buffs have been taken over.
void ChariotManager::registerAll(bool isRegister) {
    registerCmd(&ChariotManager::onGCBuffListNotify, isRegister, MsgManager::MSG_NORMAL_LEVEL);
    registerCmd(&ChariotManager::onGCAddBuffNotify, isRegister, MsgManager::MSG_NORMAL_LEVEL);
    registerCmd(&ChariotManager::onGCRemoveBuffNotify, isRegister, MsgManager::MSG_NORMAL_LEVEL);
}

void ChariotManager::update() {
    const auto& buffs = the<SkillManager>().getBuffList();
    bool isChariot = buffs.contains(Ballista) || buffs.contains(Catapult);
    // Stores the new answer and compares the old one, so swapping one buff for the other tells
    // nobody.
    if (isChariot == std::exchange(_isChariot, isChariot)) return;
    if (Hero* hero = the<WorldManager>().getHero()) hero->bodyShift = isChariot;
    // The flag is inverted: false when he becomes a chariot.
    the<EventManager>().dispatchEvent(EventName::HERO_CHANGE_STATE, !isChariot);
}

} // namespace zk
