/*
 * Notes for each id when its cooldown began and how long it is, and has CDEffectManager draw
 * sweeps on the cells registered for it. A cast or a used item is noted at once through
 * notifyCD(), while the sweeps begin with startEffects() on the next frame. Skills and items may
 * share a group, whose cooldown lies under an id of its own; longest() decides between the two for
 * the check as well as for the sweep.
 */
#include "module/manager/CDManager.h"

#include "events/Combat.h"
#include "module/manager/CDEffectManager.h"
#include "state/item/BagManager.h"
#include "state/player/RoleManager.h"
#include "state/world/SkillManager.h"

#include <algorithm>

namespace zk {

ZK_MANAGER(CDManager)

namespace {

constexpr std::string_view StartTimer = "CDObjManager_startCD";
constexpr double AfterSkill = 150; // a skill's own cooldown is that much longer than its table says

double now() { return the<Clock>().now() * 1000; }

// What the table of a skill or an item says of its cooldown.
struct Cfg {
    std::int64_t group = 0;
    double time = 0;
    bool isKnown = false;
};
Cfg skillCfg(std::int64_t id) {
    const SkillConfig* cfg = the<SkillManager>().getSkillCfg(int(id));
    return cfg ? Cfg{cfg->commonCDID, double(cfg->cooldownTime), true} : Cfg{};
}
Cfg itemCfg(std::int64_t id) {
    const ItemConfig* cfg = the<BagManager>().getItemCfg(ItemId(id));
    return cfg ? Cfg{cfg->commonCDID, double(cfg->cooldownTime), true} : Cfg{};
}
// The skills are asked first, so an id that both tables know counts as a skill.
Cfg anyCfg(std::int64_t id) {
    Cfg cfg = skillCfg(id);
    return cfg.isKnown ? cfg : itemCfg(id);
}

} // namespace

double CDObjManager::getCommonCd(std::int64_t cdId) {
    static const std::map<std::int64_t, double> lengths{{10000, 500},  {10001, 900},  {10002, 900},
                                                        {1001, 10000}, {1002, 15000}, {1003, 10000}};
    auto found = lengths.find(cdId);
    return found == lengths.end() ? 0 : found->second;
}

void CDObjManager::startCD(std::int64_t skillType) {
    Cfg cfg = skillCfg(skillType);
    if (!cfg.isKnown) return;
    // Group and skill are noted separately: a skill of 3000 in group 10001 gets 900 under the
    // group and 3150 under its own id. The other members of the group wait for the 900 only.
    if (cfg.group > 0) notifyCD(cfg.group, getCommonCd(cfg.group), now(), true);
    notifyCD(skillType, cfg.time + AfterSkill, now(), true);
}

void CDObjManager::startItemCD(std::int64_t itemType) {
    Cfg cfg = itemCfg(itemType);
    if (!cfg.isKnown) return;
    if (cfg.group > 0) notifyCD(cfg.group, getCommonCd(cfg.group), now(), true);
    // An item without a time of its own waits for its group alone.
    if (cfg.time > 0) notifyCD(itemType, cfg.time, now(), true);
}

void CDObjManager::notifyCD(std::int64_t cdId, double cd, double startTime, bool useCDEffect) {
    // Written before anything is scheduled, so checkCDOver() already answers for the new cooldown
    // in this frame.
    _cdInfos[cdId] = {startTime, cd};
    if (!useCDEffect) return;
    _toStart.push_back(cdId);
    the<SchedulerCaller>().addCaller(std::string(StartTimer) + std::to_string(getGuid()),
                                     {this, &CDObjManager::startEffects}, 1, 0);
}

void CDObjManager::startEffects() {
    // The list is emptied before it is worked through, so an id that a cell adds meanwhile waits
    // for the next run. The members are copied because startEffect() calls into cells, which may
    // register or unregister.
    for (std::int64_t cdId : std::exchange(_toStart, {})) {
        startEffect(cdId); // a skill may have the number of a group
        for (const auto& [member, info] : std::map(_members))
            if (info.group == cdId) startEffect(member);
    }
}

void CDObjManager::startEffect(std::int64_t cdId) {
    auto cells = _cells.find(cdId);
    const Info* info = longest(cdId);
    if (cells == _cells.end() || !info) return;
    // A copy again, since a cell that unregisters during the call would change the set under the
    // loop.
    for (CooldownCell* cell : std::set(cells->second)) the<CDEffectManager>().startCD(info->startTime, info->cd, cell);
}

const CDObjManager::Info* CDObjManager::find(std::int64_t cdId) const {
    auto found = _cdInfos.find(cdId);
    return found == _cdInfos.end() ? nullptr : &found->second;
}

const CDObjManager::Info* CDObjManager::longest(std::int64_t cdId) const {
    const Info* own = find(cdId);
    auto member = _members.find(cdId);
    const Info* group = member == _members.end() ? nullptr : find(member->second.group);
    // With only one of the two noted, that one counts, even if it is over already.
    if (!own || !group) return own ? own : group;
    auto left = [time = now()](const Info* info) { return std::max(0.0, info->cd - (time - info->startTime)); };
    // What is left decides, not the full length: an own 3150 begun 3000 ago has 150 left and gives
    // way to a group's 900 begun 100 ago, which has 800. When both have the same left, the own one
    // wins.
    return left(own) < left(group) ? group : own;
}

bool CDObjManager::checkCDOver(std::int64_t cdId) const {
    const Info* info = longest(cdId);
    return !info || now() - info->startTime > info->cd;
}

bool CDObjManager::addSkillToCommonCDMap(std::int64_t cdId) {
    Cfg cfg = anyCfg(cdId);
    if (cfg.group > 0) {
        // The count lets several cells share the entry of one id; unRegisterCDNotify() takes it
        // down again and drops the entry at 0. An id without a group gets no entry.
        Member& member = _members[cdId];
        member.group = cfg.group;
        member.registrations++;
    }
    return cfg.isKnown;
}

void CDObjManager::registerCDNotify(std::int64_t cdId, CooldownCell* cell) {
    if (!addSkillToCommonCDMap(cdId)) return;
    _cells[cdId].insert(cell);
    if (checkCDOver(cdId)) return;
    const Info* info = longest(cdId);
    // A cell that comes in the middle of a cooldown gets the real start time, so 10000 begun 4000
    // ago starts at 60 percent.
    the<CDEffectManager>().startCD(info->startTime, info->cd, cell);
}

void CDObjManager::unRegisterCDNotify(std::int64_t cdId, CooldownCell* cell) {
    // Done before the lookup, so the bare pointer leaves CDEffectManager even if the cell isn't
    // registered under this id.
    the<CDEffectManager>().stopCD(cell, true);
    auto cells = _cells.find(cdId);
    if (cells == _cells.end() || !cells->second.erase(cell)) return;
    if (cells->second.empty()) _cells.erase(cells);
    auto member = _members.find(cdId);
    if (member != _members.end() && --member->second.registrations <= 0) _members.erase(member);
}

void CDObjManager::clearCdList(const std::vector<std::int64_t>& cdList) {
    // The start is moved back by the length and one millisecond more, because checkCDOver() wants
    // more than the length to have passed. Ids without a cooldown are passed over.
    for (std::int64_t cdId : cdList)
        if (auto found = _cdInfos.find(cdId); found != _cdInfos.end())
            found->second.startTime = now() - found->second.cd - 1;
}

void CDManager::registerAll(bool isRegister) {
    addEvent(EventName::SKILL_PAGE_START_CD, &CDManager::onCast, isRegister);
    registerCmd(&CDManager::onItemChange, isRegister, MsgManager::MSG_MAX_LEVEL); // the bag still holds what is used
}

void CDManager::onCast(const SkillIdEvent& skill) { getInstance(the<RoleManager>().getPlayerId()).startCD(skill.id); }

void CDManager::onItemChange(const GCItemChangeNotify& change) {
    if (change.reason != PLAY_CHARGE_NOTIFY_REASON::useItem) return;
    for (const ItemRecord& record : change.changeItemList) {
        bool isInBag = record.bagType == GameDef::BAGTYPE_BAG || !record.bagType; // an emptied place may tell no bag
        ItemData* used = isInBag ? the<BagManager>().getBagDataByPos(record.pos) : nullptr;
        // The record brings the new count while the bag has the old one: 5 held and 4 reported is
        // a use, an equal or higher count is not.
        if (used && record.count < used->getCount())
            getInstance(the<RoleManager>().getPlayerId()).startItemCD(used->getItemId());
    }
}

// Nothing here takes an instance out again, so cooldowns of an object are found again under the
// same id.
CDObjManager& CDManager::getInstance(std::string_view objId) {
    auto found = _instances.find(objId);
    if (found == _instances.end()) found = _instances.emplace(std::string(objId), new CDObjManager).first;
    return *found->second;
}

} // namespace zk
