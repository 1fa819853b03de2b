/*
 * Holds the player's state in two records, one for fight attributes and one for the rest, split by
 * key at RoleProp::battleAttrMax. Messages from the server are brought into one map of values and
 * pass through takeIn() to set(), which writes a value and then dispatches its event. Both records
 * must be in place first, through setHumanData() and setBattleData(), as set() drops changes
 * without them. The copy id isn't taken from the scene message but worked out from the scene id.
 */
#include "state/player/RoleManager.h"

#include "base/Log.h"
#include "base/Numbers.h"
#include "core/Date.h"
#include "core/Tables.h"
#include "events/Growth.h"
#include "events/Role.h"
#include "protocol/CopyDef.h"
#include "tables/Copy.h"
#include "tables/Role.h"

#include <algorithm>
#include <charconv>
#include <cmath>

namespace zk {

ZK_MANAGER(RoleManager)

namespace {

constexpr int PercentKeys = 1000; // the percentage of an attribute has its key and this

std::string idText(std::int64_t id) { return id == 0 ? std::string() : std::to_string(id); }

} // namespace

// These keys have fields of their own, the rest are in baseAttr. setProp() must list the same
// keys, or a value would be written to one place and read from another.
std::int64_t PlayerRecord::getProp(int key) const {
    switch (key) {
    case RoleProp::level: return role.level;
    case RoleProp::career: return role.career;
    case RoleProp::power: return role.power;
    case RoleProp::avatarId: return role.looks.avatarId;
    case RoleProp::weaponId: return role.looks.weaponId;
    case RoleProp::wingId: return role.looks.wingId;
    case RoleProp::immYouId: return role.looks.immYouId;
    case RoleProp::immYouFairyId: return role.looks.immYouFairyId;
    default: break;
    }
    // An entry of 0 is returned as it is; a missing one alone falls back on gold.
    if (auto found = role.baseAttr.find(key); found != role.baseAttr.end()) return found->second;
    return key == RoleProp::circulateGold ? getProp(RoleProp::gold) : 0; // of a server that doesn't tell them apart
}

void PlayerRecord::setProp(int key, std::int64_t value) {
    switch (key) {
    case RoleProp::level: role.level = int(value); break;
    case RoleProp::career: role.career = int(value); break;
    case RoleProp::power: role.power = value; break;
    case RoleProp::avatarId: role.looks.avatarId = std::uint32_t(value); break;
    case RoleProp::weaponId: role.looks.weaponId = std::uint32_t(value); break;
    case RoleProp::wingId: role.looks.wingId = std::uint32_t(value); break;
    case RoleProp::immYouId: role.looks.immYouId = std::uint32_t(value); break;
    case RoleProp::immYouFairyId: role.looks.immYouFairyId = std::uint32_t(value); break;
    default: role.baseAttr[key] = value;
    }
}

std::string PlayerRecord::getText(int key) const {
    auto found = role.baseAttrString.find(key);
    return found == role.baseAttrString.end() ? std::string() : found->second;
}

std::string PlayerRecord::getMarryPlayerId() const { return idText(getProp(RoleProp::marryPlayerId)); }
std::string PlayerRecord::getGangId() const { return idText(getProp(RoleProp::gangId)); }

// The id is a decimal number in text, with the server in its upper 32 bits: 30064771077 is 7 *
// 4294967296 + 5 and gives 7. Text that doesn't parse leaves 0.
int PlayerRecord::getCurServerId() const {
    std::uint64_t id = 0;
    std::from_chars(role.playerId.data(), role.playerId.data() + role.playerId.size(), id);
    return int(id >> 32);
}

std::int64_t PlayerRecord::getServerTime() const { return the<SchedulerCaller>().getServerTime(); }

std::int64_t BattleRecord::getProp(int key) const {
    auto found = values.find(key);
    return found == values.end() ? 0 : found->second;
}

// Looks into baseAttrI64 first, the same precedence as in onGCPlayerDataUpdata(), so the answer is
// the value that gets stored.
std::optional<std::int64_t> RoleManager::valueIn(const GCPlayerDataUpdata& update, int key) {
    for (const PropMap* map : {&update.baseAttrI64, &update.baseAttr})
        if (auto found = map->find(key); found != map->end()) return found->second;
    return {};
}

void RoleManager::registerAll(bool isRegister) {
    registerCmd(&RoleManager::onGCPlayerDataUpdata, isRegister);
    registerCmd(&RoleManager::onGCOtherAttrChangeNotify, isRegister);
    registerCmd(&RoleManager::onGCEnterSceneRsp, isRegister, MsgManager::MSG_STATE_LEVEL + 1); // the world builds on it
    registerCmd(&RoleManager::onGCSwitchPKModeRsp, isRegister);
}

// Replaces the whole record without an event. The new one must stand before the copy id is worked
// out, since getSceneId() reads from it.
void RoleManager::setHumanData(const RoleRecord& record) {
    _human = new PlayerRecord(record);
    _human->setProp(RoleProp::copyId, copyOf(getSceneId()));
}

void RoleManager::setBattleData(const PropMap& record) {
    _battle = new BattleRecord;
    _battle->values = record;
}

void RoleManager::clear() {
    _human = nullptr;
    _battle = nullptr;
}

std::int64_t RoleManager::getProp(int key) const {
    if (key < RoleProp::battleAttrMax) return _battle ? _battle->getProp(key) : 0;
    return _human ? _human->getProp(key) : 0;
}

// Tells the change once the new value stands.
void RoleManager::set(int key, std::int64_t value, int reason) {
    if (!_human || !_battle) return;
    // Read before the write, for the comparison and for the event.
    std::int64_t old = getProp(key);
    if (key < RoleProp::battleAttrMax) _battle->values[key] = value;
    else _human->setProp(key, value);
    // Tested after the write, since even an equal value may need its entry: a circulateGold that
    // equals gold gets its own here and no longer follows gold.
    if (old == value) return;
    auto& events = the<EventManager>();
    // One key leads to at most one event here. Hp to maxMp is tested as a range, so it relies on
    // the order of these keys.
    if (key == RoleProp::level)
        events.dispatchEvent(EventName::ROLE_LEVEL_CHANGE_EVENT, RoleValueEvent{old, value, reason});
    else if (key == RoleProp::exp)
        events.dispatchEvent(EventName::ROLE_EXP_CHANGE_EVENT, RoleValueEvent{old, value, reason});
    else if (key == RoleProp::headId)
        events.dispatchEvent(EventName::UPDATA_PLAYER_HEADER, PlayerHeaderEvent{getPlayerId()});
    else if (key >= RoleProp::hp && key <= RoleProp::maxMp) events.dispatchEvent(EventName::SOUL_LIFE_CHANGE);
}

// Events from set() go out during the loop, when later values of the same update are still old.
// Those for soul and money wait for the end and go out once, however many of their keys changed.
void RoleManager::takeIn(const PropMap& values, int reason) {
    bool money = false, soul = false;
    for (const auto& [key, value] : values) {
        // Compared before set(), after which old and new would be equal.
        soul = soul || ((key == RoleProp::soulLevel || key == RoleProp::soulExp) && getProp(key) != value);
        money = money || (RoleProp::isMoney(key) && getProp(key) != value);
        set(key, value, reason);
    }
    if (soul) the<EventManager>().dispatchEvent(EventName::SOUL_ATTR_CHANGE);
    if (!money) return;
    the<EventManager>().dispatchEvent(EventName::ROLE_MONEY_CHANGE_EVENT);
    the<EventManager>().dispatchEvent(EventName::UPDATE_MONEY_SHOW);
}

void RoleManager::onGCPlayerDataUpdata(const GCPlayerDataUpdata& changes) {
    if (!_human || !_battle) return;
    // Texts go in before the values, so that listeners to the events below read the new names. The
    // role's and the gang's name are kept twice, as their getters read the fields and getText()
    // the map.
    for (const auto& [key, text] : changes.baseAttrString) {
        _human->role.baseAttrString[key] = text;
        if (key == RoleProp::roleName) _human->role.roleName = text;
        if (key == RoleProp::gangName) _human->role.gangName = text;
    }
    PropMap values = changes.baseAttr;
    // A key in both maps takes its value from baseAttrI64.
    for (const auto& [key, value] : changes.baseAttrI64) values[key] = value;
    takeIn(values, changes.reason);
    if (changes.baseAttrString.contains(RoleProp::headName))
        the<EventManager>().dispatchEvent(EventName::UPDATA_PLAYER_HEADER, PlayerHeaderEvent{getPlayerId()});
}

void RoleManager::onGCOtherAttrChangeNotify(const GCOtherAttrChangeNotify& changes) {
    PropMap values = changes.baseAttr;
    // These two come as gains and are turned into totals, which takeIn() expects: 300 held and 50
    // brought give 350. The other values are taken as totals already.
    for (int key : {RoleProp::gangExp, RoleProp::gangCurrency})
        if (auto change = values.find(key); change != values.end())
            change->second = addClamped(change->second, getProp(key));
    takeIn(values, 0);
}

void RoleManager::onGCEnterSceneRsp(const GCEnterSceneRsp& scene) {
    set(RoleProp::sceneId, scene.sceneId, 0);
    set(RoleProp::line, scene.line, 0);
    set(RoleProp::copyId, copyOf(scene.sceneId), 0);
}

// Searches the whole table; if several copies list the scene, the first one counts.
int RoleManager::copyOf(int sceneId) {
    for (auto& [id, copy] : require<CopyConfig>())
        if (std::ranges::count(copy.sceneList, sceneId)) return int(id.number);
    return 0;
}

int RoleManager::getCopyType() const {
    const CopyConfig* copy = require<CopyConfig>().find(copyOf(getSceneId()));
    return copy ? copy->copyType : int(CopyDef::MainScene);
}

std::string RoleManager::levelText(int allLevel) {
    return (allLevel >= 10000 ? std::to_string(allLevel / 10000) + "转" : "") + std::to_string(allLevel % 10000) + "级";
}

int RoleManager::getOpenServerDay() const {
    if (getServerOpenTime() <= 0) return 1;
    // Cuts a time down to the start of its day, so that calendar days count and not spans of 24
    // hours: opened at 23:00, the server is in day 2 at 01:00.
    auto dayOf = [](std::int64_t seconds) {
        Date date(seconds);
        return Date::at(date.getYear(), date.getMonth(), date.getDay());
    };
    // Rounding keeps the count right over a day of 23 hours: 82800 / 86400 is 0.96 and still
    // counts as 1. A clock before the opening gives day 1.
    return std::max(
        1,
        int(std::llround(double(dayOf(the<SchedulerCaller>().getServerTime()) - dayOf(getServerOpenTime())) / 86400)) +
            1);
}

// A negative time stands for the player's own. Adding 59 rounds up: 60 seconds give 1 minute, 61
// give 2, and 0 stays 0.
int RoleManager::getPkValue(std::int64_t punishTime) const {
    if (punishTime < 0) punishTime = getProp(RoleProp::punishTime);
    return clampTo<int>(addClamped(punishTime, 59) / 60);
}

void RoleManager::resetPkChangeTime() { _pkChangeTime = the<SchedulerCaller>().getServerTime(); }

// The property holds the time at which the book ends, so what is left is its distance from the
// server's clock, or 0 once it has passed or is unset.
int RoleManager::getWisdomBookLeftTime() const {
    return int(
        std::max<std::int64_t>(0, getProp(RoleProp::wisdomBookLastTime) - the<SchedulerCaller>().getServerTime()));
}

std::string RoleManager::getRealmImg(int realm) const {
    return realm > 0 ? "image/jingjie_" + std::to_string(realm) + ".png" : "image/cm_null.png";
}

std::string RoleManager::getAttrValue(int key, std::int64_t value, bool isPercent) const {
    if (!isPercent && !RoleProp::isPercent(key)) return std::to_string(value);
    char text[32];
    // Writes the shortest form, without trailing zeros: 300 reads "3%". Such a double takes at
    // most 24 characters, so the buffer holds it.
    auto end = std::to_chars(text, text + sizeof text, double(value) / 100).ptr;
    return std::string(text, end) + "%";
}

std::int64_t RoleManager::getAttrValueByAddPercent(int key, double percent, bool worn,
                                                   const BattleRecord* battle) const {
    const BattleRecord* wearer = battle ? battle : getBattleData();
    // A percentage key leads to the attribute it raises: 1004 reads 4. Without a record the result
    // is 0.
    double whole = wearer ? double(wearer->getProp(key > PercentKeys ? key - PercentKeys : key)) : 0;
    // A worn bonus is already in the total, so it is taken back out: 1200 with 0.2 holds 1200 *
    // 0.2 / 1.2 = 200, the same 200 that 0.2 would add to 1000.
    return std::llround(worn ? whole * percent / (1 + percent) : whole * percent);
}

PlayerExpConfig* RoleManager::getPlayerExpCfg(int level) const { return require<PlayerExpConfig>().find(level); }
CareerConfig* RoleManager::getCareerCfg() const { return require<CareerConfig>().find(getProp(RoleProp::career)); }
const TimeZoneConfig& RoleManager::getGlobalconfig() const { return requireRecord<TimeZoneConfig>(); }

} // namespace zk
