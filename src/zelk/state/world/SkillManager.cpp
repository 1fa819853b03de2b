/*
 * Holds the learned skills, the pending changes to the skill bar and the player's buffs, and joins
 * them with the skill tables. Server messages fill the skills and buffs. Edits of the bar gather
 * in a separate map of copies, which saveChangeToServer() sends and writes back, so fighting goes
 * by the old bar until then. In the player's records skillType is the skill's id, while in the
 * table rows it is the kind of skill.
 */
#include "state/world/SkillManager.h"

#include "base/Numbers.h"
#include "core/InGame.h"
#include "core/LoadingManager.h"
#include "core/RedPointManager.h"
#include "core/Tables.h"
#include "protocol/GameDef.h"
#include "state/item/BagManager.h"
#include "state/player/RoleManager.h"
#include "state/world/WorldManager.h"
#include "tables/Role.h"

namespace zk {

ZK_MANAGER(SkillManager)
ZK_STARTUP(CGGetSkillDataReq, GCGetSkillDataRsp)
ZK_IN_GAME(0, [] { the<SkillManager>().checkRedWidget(); })

namespace {

constexpr int SkillIcon = 161;
constexpr std::string_view BaseColor = "#3d4f5a";
// Indexed by slot minus 1; the last three slots open with the same function.
constexpr int SlotFuncs[SkillManager::Slots] = {101, 102, 103, 104, 107, 107, 107};

} // namespace

void SkillManager::registerAll(bool isRegister) {
    registerCmd(&SkillManager::onGCGetSkillDataRsp, isRegister);
    registerCmd(&SkillManager::onGCAddNewSkillNotify, isRegister);
    registerCmd(&SkillManager::onGCUpgradeSkillRsp, isRegister);
    registerCmd(&SkillManager::onGCSwitchSkillRsp, isRegister);
    registerCmd(&SkillManager::onGCBuffListNotify, isRegister);
    registerCmd(&SkillManager::onGCAddBuffNotify, isRegister);
    registerCmd(&SkillManager::onGCUpdateBuffNotify, isRegister);
    registerCmd(&SkillManager::onGCRemoveBuffNotify, isRegister);
}

void SkillManager::clear() {
    _skills.clear();
    _changes.clear();
    _buffs.clear();
}

// ---- tables

SkillConfig* SkillManager::getSkillCfg(int skillId) const { return require<SkillConfig>().find(skillId); }
TitleSkillConfig* SkillManager::getTitleSkillCfgByType(int type) const {
    return require<TitleSkillConfig>().find(type);
}
BuffConfig* SkillManager::getBufferCfg(int buffId) const { return require<BuffConfig>().find(buffId); }

std::vector<TitleSkillConfig*> SkillManager::getTitleSkillCfgList() const { return rowsOf<TitleSkillConfig>(); }

// Searches all rows, as the table is keyed by type and not by skill. The result is 0 if no title
// grants the skill.
int SkillManager::getTitleSkillTypeById(int skillId) const {
    for (auto& [type, row] : require<TitleSkillConfig>())
        if (row.skillId == skillId) return int(type.number);
    return 0;
}

// A skill that no title grants is looked up as type 0, so isTitleSkill() relies on the table
// having no such row.
TitleSkillConfig* SkillManager::getTitleSkillCfg(int skillId) const {
    return getTitleSkillCfgByType(getTitleSkillTypeById(skillId));
}

std::vector<SkillConfig*> SkillManager::getCareerSkillCfg() const {
    std::vector<SkillConfig*> skills;
    const PlayerRecord* human = the<RoleManager>().getHumanData();
    const CareerConfig* career = human ? require<CareerConfig>().find(human->getCareer()) : nullptr;
    if (!career) return skills;
    for (int id : career->skillList)
        if (SkillConfig* cfg = getSkillCfg(id)) skills.push_back(cfg);
    return skills;
}

std::map<int, std::vector<SkillConfig*>> SkillManager::getShowSkillCfg() const {
    std::map<int, std::vector<SkillConfig*>> shown;
    for (const auto& [number, group] : require<SkillGroupConfig>()) {
        if (group.type1 != the<RoleManager>().getProp(RoleProp::career)) continue;
        // A chain is shown by its first skill alone, and under the kind that this skill's own row
        // names, not under one of the group.
        for (const std::vector<int>& chain : group.skillList)
            if (SkillConfig* cfg = chain.empty() ? nullptr : getSkillCfg(chain.front()))
                shown[cfg->skillType].push_back(cfg);
    }
    return shown;
}

std::string SkillManager::getSkillIconBySkillId(int skillId) const {
    const SkillConfig* cfg = getSkillCfg(skillId);
    if (!cfg) cfg = getTitleSkillCfg(skillId);
    return cfg ? skillIcon(cfg->icon) : "";
}

std::string SkillManager::skillIcon(std::string_view icon) {
    // A bare number gets a prefix: "12" becomes "icon/skill/skill_12.png", but "fire" becomes
    // "icon/skill/fire.png". The test for empty is needed because a search in an empty text finds
    // no other character either.
    bool isNumber = !icon.empty() && icon.find_first_not_of("0123456789") == std::string_view::npos;
    return "icon/skill/" + std::string(isNumber ? "skill_" : "") + std::string(icon) + ".png";
}

std::pair<std::string, std::vector<ItemAttr>> SkillManager::getSkillDescStr(int skillId, int level) const {
    const SkillConfig* cfg = getSkillCfg(skillId);
    if (!cfg) cfg = getTitleSkillCfg(skillId);
    if (!cfg || level < 1) return {};
    // A copy, so that multiplying leaves the table as it is. An attribute of 30 gives 120 at level
    // 4.
    std::vector<ItemAttr> attrs = cfg->attr;
    for (ItemAttr& attr : attrs) attr.value = mulClamped(attr.value, level);
    return {std::string(BaseColor) + cfg->describe, std::move(attrs)};
}

std::vector<PkModeConfig*> SkillManager::getPkModeDataList() const { return rowsOf<PkModeConfig>(); }

// ---- learned skills

PlayerSkill* SkillManager::getSkill(int skillId) {
    auto found = _skills.find(skillId);
    return found == _skills.end() ? nullptr : &found->second;
}

int SkillManager::getSkillLevel(int skillId) const {
    auto found = _skills.find(skillId);
    return found == _skills.end() ? 0 : found->second.skillLevel;
}

// Ascension raises the limit to all levels that the table has.
int SkillManager::getSkillMaxLevel(int skillId) const {
    const SkillConfig* cfg = getSkillCfg(skillId);
    if (!cfg) return 0;
    bool isAscended = the<RoleManager>().getProp(RoleProp::flyStep) > 0;
    // The last key is the highest level listed. With a limit of 50 and rows up to 80, an ascended
    // player may reach 80, others 50; max() keeps a short table from lowering the limit.
    return isAscended && !cfg->level.empty() ? std::max(cfg->maxLevel, cfg->level.rbegin()->first) : cfg->maxLevel;
}

// Goes by the fixed position in the table, not by the slot on the bar, and passes over skills of
// level 0.
PlayerSkill* SkillManager::skillAt(int position) {
    for (auto& [id, skill] : _skills)
        if (const SkillConfig* cfg = getSkillCfg(id); cfg && cfg->position == position && skill.skillLevel > 0)
            return &skill;
    return nullptr;
}

// The pointers lead into the skill map, so they must not be kept past clear() or a new full list.
// Skills with a slot outside 1 to 7 are off the bar and left out.
std::vector<PlayerSkill*> SkillManager::getBattleSkill() {
    std::vector<PlayerSkill*> slots(Slots);
    for (auto& [id, skill] : _skills)
        if (skill.pos >= 1 && skill.pos <= Slots) slots[std::size_t(skill.pos - 1)] = &skill;
    return slots;
}

int SkillManager::getSkillFunc(int slot) const { return slot >= 1 && slot <= Slots ? SlotFuncs[slot - 1] : 0; }

// A missing hero counts as disabled; HangupManager::fight() relies on this when it uses the hero
// without a check of its own.
bool SkillManager::isSkillDisabled() const {
    const Hero* hero = the<WorldManager>().getHero();
    return !hero || hero->isLock();
}

void SkillManager::onGCGetSkillDataRsp(const GCGetSkillDataRsp& answer) {
    // This answer is the full list, so skills missing from it must go; the other messages only add
    // or overwrite through take().
    _skills.clear();
    take(answer.skillList);
}

void SkillManager::take(const std::vector<PlayerSkill>& skills) {
    for (const PlayerSkill& skill : skills) _skills[skill.skillType] = skill;
}

void SkillManager::onGCUpgradeSkillRsp(const GCUpgradeSkillRsp& answer) {
    // Creates the record if the skill was not known yet, which is why its id is filled in as well.
    PlayerSkill& skill = _skills[answer.skillId];
    skill.skillType = answer.skillId;
    skill.skillLevel = answer.level;
    checkRedWidget();
}

// ---- changes to the bar

void SkillManager::setChangeUseList(int position, int skillId) {
    // Position 6 is the last one allowed, as it becomes slot 7. Slot 1 can't be reached from here,
    // so the plain attack is not replaced.
    if (position < 1 || position >= Slots || !getSkill(skillId)) return;
    int slot = position + 1;
    auto change = [this](const PlayerSkill& skill) -> PlayerSkill& {
        // Copies the skill at its first change only; later calls get the same copy, with earlier
        // edits kept.
        return _changes.try_emplace(skill.skillType, skill).first->second;
    };
    int oldSlot = change(*getSkill(skillId)).pos;
    // The pending slot counts before the saved one, so several moves in a row build on each other.
    // If a skill from slot 3 moves to slot 2, the one there goes to 3. If the mover was off the
    // bar or in slot 1, the other gets 0 and leaves the bar.
    for (const auto& [id, skill] : _skills) // whoever sat there changes places with it
        if (id != skillId && (_changes.contains(id) ? _changes[id].pos : skill.pos) == slot)
            change(skill).pos = oldSlot > 1 ? oldSlot : 0;
    _changes[skillId].pos = slot;
}

void SkillManager::setChangeAutoState(int skillId, int flag) {
    if (const PlayerSkill* skill = getSkill(skillId)) _changes.try_emplace(skillId, *skill).first->second.isAuto = flag;
}

bool SkillManager::castsAlone(int skillId) const {
    // Pending changes come first, so the player sees his latest choice before it is saved.
    for (const auto* skills : {&_changes, &_skills})
        if (auto found = skills->find(skillId); found != skills->end()) return found->second.isAuto == 1;
    return false;
}

void SkillManager::saveChangeToServer() {
    CGSwitchSkillReq changes;
    // Empties the pending map before sending, so a second save without new edits sends nothing.
    for (const auto& [id, change] : std::exchange(_changes, {})) {
        changes.skillList.push_back(change);
        // Further changes, which may come before the answer, begin from here.
        if (PlayerSkill* own = getSkill(id)) own->pos = change.pos, own->isAuto = change.isAuto;
    }
    if (!changes.skillList.empty()) request(changes);
}

// ---- raising them

// Only passive skills are; the others rise with the player or with what they come from.
bool SkillManager::checkSkillIdCanSkillUp(int skillId) const {
    const SkillConfig* cfg = getSkillCfg(skillId);
    int now = getSkillLevel(skillId);
    if (!cfg || cfg->skillType != GameDef::SKILL_UNACT_TYPE || now >= getSkillMaxLevel(skillId)) return false;
    // Both tables are keyed by the level to be reached: from level 3, row 4 counts. A missing row
    // means no demand, and a skill not learned yet is tested for level 1.
    int next = now + 1;
    auto level = cfg->level.find(next);
    if (level != cfg->level.end() && the<RoleManager>().getAllLevel() < level->second) return false;
    auto cost = cfg->item1.find(next);
    return cost == cfg->item1.end() || the<BagManager>().getItemCount(cost->second.itemId) >= cost->second.count;
}

int SkillManager::checkCanSkillUp() const {
    auto shown = getShowSkillCfg();
    for (const SkillConfig* cfg : shown[GameDef::SKILL_UNACT_TYPE])
        if (checkSkillIdCanSkillUp(cfg->skillId)) return cfg->skillId;
    return 0;
}

int SkillManager::getDefaulSkillId() const {
    if (int raisable = checkCanSkillUp()) return raisable;
    std::vector<SkillConfig*> skills = getCareerSkillCfg();
    return skills.empty() ? 0 : skills.front()->skillId;
}

bool SkillManager::checkRedWidget(bool, int) {
    // Both parameters are ignored, and the mark is set or removed by the same call.
    bool can = checkCanSkillUp() != 0;
    the<RedPointManager>().markIcon(SkillIcon, can);
    return can;
}

// ---- buffs

std::map<int, BuffRecord>* SkillManager::buffsOf(const ObjId& id) {
    if (id.empty() || id == the<RoleManager>().getPlayerId()) return &_buffs;
    WorldObj* obj = the<WorldManager>().getObj(id);
    return obj ? &obj->getBuffers() : nullptr;
}

void SkillManager::takeBuffs(const std::vector<BuffRecord>& buffs) {
    for (BuffRecord buff : buffs) {
        // Stamped with this client's clock on arrival, so an update of a running buff starts its
        // time anew.
        buff.startTime = the<Clock>().milliseconds();
        if (auto* all = buffsOf(buff.targetId)) (*all)[buff.buffId] = buff;
    }
}

void SkillManager::onGCBuffListNotify(const GCBuffListNotify& notify) {
    // Only the player's own buffs are emptied; those of others in the list are merged into what
    // they have.
    _buffs.clear();
    takeBuffs(notify.buffList);
}

void SkillManager::onGCRemoveBuffNotify(const GCRemoveBuffNotify& notify) {
    for (const auto& [id, buffId] : notify.buffList)
        if (auto* all = buffsOf(id)) all->erase(buffId);
}

} // namespace zk
