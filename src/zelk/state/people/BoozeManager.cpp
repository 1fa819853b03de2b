/*
 * Keeps the latest answers about booked and running banquets and reads them together with the
 * table of grades. Both booking answers replace the whole list of one key, while the answer about
 * running banquets replaces the entire map. Pointers to rows therefore hold only until the next
 * such answer or clear().
 */
#include "state/people/BoozeManager.h"

#include "core/Notices.h"
#include "core/Spending.h"
#include "core/Tables.h"
#include "events/World.h"
#include "protocol/CopyDef.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {

ZK_MANAGER(BoozeManager)
ZK_SPENDS(CGBoozePrebookReq, GCBoozePrebookRsp)

void BoozeManager::registerAll(bool isRegister) {
    registerCmd(&BoozeManager::onBooked<GCGetBoozePreBookDataRsp>, isRegister);
    registerCmd(&BoozeManager::onBooked<GCBoozePrebookRsp>, isRegister);
    registerCmd(&BoozeManager::onGCGetBoozeDataRsp, isRegister);
}

void BoozeManager::clear() {
    _booked.clear();
    _going.clear();
}

std::vector<const BoozeGrade*> BoozeManager::getBoozeCfg() const {
    std::vector<const BoozeGrade*> grades;
    for (const BoozeConfig* grade : rowsOf<BoozeConfig>()) grades.push_back(grade);
    return grades;
}
const BoozeGrade* BoozeManager::getBoozeCfg(int index) const { return require<BoozeConfig>().find(index); }
std::string BoozeManager::getBoozeName(int key) const {
    const BoozeGrade* grade = getBoozeCfg(key);
    return grade ? grade->name : "";
}

// A key that was never answered for and a slot without a booking both give nullptr, so
// getBookState shows either as free.
const BoozeRow* BoozeManager::getBoozeData(int key, int day, int slot) const {
    auto grade = _booked.find(key);
    if (grade == _booked.end()) return nullptr;
    auto found = std::ranges::find_if(grade->second,
                                      [&](const BoozeRow& row) { return row.day == day && row.timeIndex == slot; });
    return found == grade->second.end() ? nullptr : &*found;
}

BoozeManager::BookState BoozeManager::getBookState(int key, int day, int slot) const {
    const BoozeRow* row = getBoozeData(key, day, slot);
    if (!row) return {};
    // A row with an empty playerId is never the player's own, even while his own id is empty too.
    return {row->state, !row->playerId.empty() && row->playerId == the<RoleManager>().getPlayerId()};
}

const BoozeRow* BoozeManager::getGoing(int grade) const {
    auto found = _going.find(grade);
    // A grade may be in the map with an empty list, and front() needs at least one row.
    return found == _going.end() || found->second.empty() ? nullptr : &found->second.front();
}

void BoozeManager::onClickHaninBooze(int index) {
    const BoozeGrade* grade = getBoozeCfg(index);
    // Going there depends on the last answer to requestGoingBooz; before one has come, this
    // message is all that happens.
    if (!grade || !getGoing(index)) return tellPlayer("当前没有正在举行的酒宴");
    // The walk ends 70 off the venue in y: a venue at y 500 gives 430.
    FindWayEvent way{.worldId = CopyDef::RoastID, .worldPt = {grade->venue.x, grade->venue.y - 70}};
    the<EventManager>().dispatchEvent(EventName::MAP_FIND_WAY_TO_OBJ, way);
}

} // namespace zk
