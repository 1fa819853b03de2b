/*
 * Holds the growth systems of the player, such as mounts, wings and pets, as the server reports
 * them, and works out with the tables and the bag what can be raised, put on or taken. Replies
 * change _systems and _worn, and many of them then call checkRed, which sets or removes the
 * upgrade tip and refreshes the red dot through showRed. The outcome for a system stays in _red,
 * because several systems share one main icon. Data of another player is kept apart in _others and
 * dropped when a different player is looked at.
 */
#include "state/growth/GrowthSystemManager.h"

#include "base/Clock.h"
#include "core/ClassRegistry.h"
#include "core/InGame.h"
#include "core/Notices.h"
#include "core/Questions.h"
#include "core/RedPointManager.h"
#include "core/Spending.h"
#include "core/Tables.h"
#include "events/Growth.h"
#include "events/Main.h"
#include "loaddata/Main.h"
#include "loaddata/Partner.h"
#include "protocol/ObjType.h"
#include "state/item/BagManager.h"
#include "state/item/ElevateTipsManager.h"
#include "state/people/ChildManager.h"
#include "state/player/FuncManager.h"
#include "state/player/RoleManager.h"
#include "tables/Link.h"
#include "tables/Module.h"

#include <algorithm>

namespace zk {

ZK_MANAGER(GrowthSystemManager)
ZK_IN_GAME(0, [] { the<GrowthSystemManager>().showAllRed(); })
ZK_SPENDS(CGUpgradeGrowthReq, GCUpgradeGrowthRsp)
ZK_SPENDS(CGUpgradeGrowthSkillReq, GCUpgradeGrowthSkillRsp)
ZK_SPENDS(CGUpgradePracticeReq, GCUpgradePracticeRsp)
ZK_ASKS(CGGrowthSystemReq)

namespace {

// Levels from the server are held within this bound before steps are worked out from them.
constexpr int MostLevels = 999;
constexpr int GrowthsForQuality = 3; // so often a piece grows for the next quality
constexpr int PetIcon = 163, PartnerIcon = 121001, ChildIcon = 187;

// The screens of systems that have a page of their own. All others are raised on the one that all share.
bool isOnPetScreen(int type) { return type == GrowthSystemType::E_MOUNT || type == GrowthSystemType::E_PET; }
bool isOnPartnerScreen(int type) {
    return type == GrowthSystemType::E_ROLE_WING || type == GrowthSystemType::E_FA_QI ||
           type == GrowthSystemType::E_SHEN_BING;
}
// Systems that are reached by way of the pet: whatever can be done in one of them also lights the
// dot of E_PET.
constexpr int PetsOwn[] = {GrowthSystemType::E_PET_EQUIP, GrowthSystemType::E_PET_MOUNT, GrowthSystemType::E_PET_WING};
// The child system has to be told apart first, as anything that is not on the partner screen falls
// through to the pet icon.
int iconOf(int type) {
    if (type == GrowthSystemType::E_CHILD_ADWANCE) return ChildIcon;
    return isOnPartnerScreen(type) ? PartnerIcon : PetIcon;
}

// The dots of each system's tab, and of its way up.
struct RedEvents {
    int type;
    std::string_view tab, up;
};
// A system without a row here still gets its red point and its share of the main icon, but no
// events of its own.
constexpr RedEvents Reds[] = {
    {GrowthSystemType::E_MOUNT, EventName::GROWTH_RED_EVENT_MOUNT, EventName::UP_RED_EVENT_MOUNT},
    {GrowthSystemType::E_ROLE_WING, EventName::GROWTH_RED_EVENT_WING, EventName::UP_RED_EVENT_WING},
    {GrowthSystemType::E_FA_QI, EventName::GROWTH_RED_EVENT_FAQI, EventName::UP_RED_EVENT_FAQI},
    {GrowthSystemType::E_PET, EventName::GROWTH_RED_EVENT_PET, EventName::UP_RED_EVENT_PET},
    {GrowthSystemType::E_SHEN_BING, EventName::GROWTH_RED_EVENT_SHENBING, EventName::UP_RED_EVENT_SHENBING},
};

} // namespace

void GrowthSystemManager::registerAll(bool isRegister) {
    registerCmd(&GrowthSystemManager::onGCGrowthSystemRsp, isRegister);
    registerCmd(&GrowthSystemManager::onGCUpgradeGrowthRsp, isRegister);
    registerCmd(&GrowthSystemManager::onGCClearBlessingNotify, isRegister);
    registerCmd(&GrowthSystemManager::onGCSwitchWearLevelRsp, isRegister);
    registerCmd(&GrowthSystemManager::onGCNewSkillNotify, isRegister);
    registerCmd(&GrowthSystemManager::onGCUpgradeGrowthSkillRsp, isRegister);
    registerCmd(&GrowthSystemManager::onGCUpgradePracticeRsp, isRegister);
    registerCmd(&GrowthSystemManager::onGCUseGrowthDanNotify, isRegister);
    registerCmd(&GrowthSystemManager::onGCUseQualityDanNofity, isRegister);
    registerCmd(&GrowthSystemManager::onGCDressGrowthEquipRsp, isRegister);
    registerCmd(&GrowthSystemManager::onGCSetGrowthShowFlagRsp, isRegister);
    registerCmd(&GrowthSystemManager::onGCGetSpecialWeaponImageFlagRsp, isRegister);
    registerCmd(&GrowthSystemManager::onGCOtherGrowthDataRsp, isRegister);
    registerCmd(&GrowthSystemManager::onGCOtherPlayerWingedLevelRsp, isRegister);
    registerCmd(&GrowthSystemManager::onGCGetPlayerMagicWeaponDataRsp, isRegister);
    // Whether practice counts for a dot depends on its function being open, so a change of
    // functions calls for all dots again.
    addEvent(EventName::UPDATE_FUNC_EVENT, &GrowthSystemManager::showAllRed, isRegister);
}

void GrowthSystemManager::clear() {
    _systems.clear();
    // An empty id stands for nobody, so this also drops the systems of the player who was being
    // looked at.
    lookAt({});
    _worn.clear();
    _toldAt.clear();
    _red.clear();
}

// ---- the systems

const GrowthData* GrowthSystemManager::getGrowthData(int type) const {
    // Null means that nothing is stored for this system. The pointer leads into _systems, so it
    // must not be kept beyond clear().
    auto found = _systems.find(type);
    return found == _systems.end() ? nullptr : &found->second;
}

int GrowthSystemManager::getSystemLevel(int type) const {
    const GrowthData* data = getGrowthData(type);
    // Level 0 stands both for a system that is not known and for one that has not started, so
    // callers need only one check.
    return data ? std::clamp(data->level, 0, MostLevels) : 0;
}

int GrowthSystemManager::getSystemStep(int type) const { return growthStep(getSystemLevel(type)); }

int GrowthSystemManager::getSystemWearLevel(int type) const {
    const GrowthData* data = getGrowthData(type);
    // Unlike the level itself, the worn level starts at 1, also for a system that is not known.
    return data ? std::clamp(data->wearLevel, 1, MostLevels) : 1;
}

GrowthConfig* GrowthSystemManager::getCfg(int type, int level) const {
    return require<GrowthConfig>().find(growthKey(type, level));
}

// Counts up from 1 to the first level without a row, so the rows must follow each other without a
// gap: with rows 1 to 5 and 7 the answer is 5. Without any row it is 0.
int GrowthSystemManager::getSystemMaxLevel(int type) const {
    int level = 0;
    while (getCfg(type, level + 1)) ++level;
    return level;
}

double GrowthSystemManager::getCurSystemUpPower(int type) const {
    const GrowthData* data = getGrowthData(type);
    return data ? powerOf(*data) : 0;
}

// Works on the data that is handed in and not on _systems, so it can rate any player's system. The
// row for the level and the pieces of equipment are added up; a record with item id 0 is an empty
// slot and adds nothing.
double GrowthSystemManager::powerOf(const GrowthData& system) const {
    const GrowthConfig* row = getCfg(system.type, system.level);
    double power = row ? BagManager::power(row->propOf(system)) : 0;
    for (const auto& [slot, record] : system.equipMap)
        if (record.itemId) power += BagManager::equipPower(*Ref<ItemData>(new ItemData(record)));
    constexpr double Most = 1e15; // that screens have room for, whatever a server tells
    return std::clamp(power, 0., Most);
}

std::vector<GrowthSkillConfig*> GrowthSystemManager::getSkillNewCfg(int type) const {
    std::vector<GrowthSkillConfig*> skills;
    // Places count from 1, and the first one without a row ends the list, so a gap in the table
    // would hide the skills after it.
    for (int place = 1; GrowthSkillConfig* row = require<GrowthSkillConfig>().find(growthKey(type, place)); ++place)
        skills.push_back(row);
    return skills;
}

GrowthSystemManager::NextGift GrowthSystemManager::getNextLevelCanGetGift(int type) const {
    // The search begins at the present level itself, or at 1 before the system has started. At
    // level 12, with gifts at 10 and 20, it gives 20; at level 10 it gives 10. If the rows end
    // before a gift is found, the result is empty.
    for (int level = std::max(1, getSystemLevel(type)); const GrowthConfig* row = getCfg(type, level); ++level)
        if (!row->gift.empty()) return {level, row->gift};
    return {};
}

std::vector<ItemId> GrowthSystemManager::getConsumeItemList(int type) const {
    std::vector<ItemId> items;
    // The row of level 1 speaks for the whole system here, whatever its present level. Item ids of
    // 0 are places that are not used.
    if (const GrowthConfig* first = getCfg(type, 1))
        for (ItemId item : {first->item1.itemId, first->item2.itemId, first->item3.itemId})
            if (item) items.push_back(item);
    return items;
}

std::string GrowthSystemManager::getDanYaoSource(int type) const {
    std::string ways;
    const GrowthConfig* first = getCfg(type, 1);
    // The second item of the first level is the one whose sources are listed. tellUpgrade takes
    // its icon from the same item.
    const ItemConfig* cfg = first ? the<BagManager>().getCfg(first->item2.itemId) : nullptr;
    if (!cfg) return ways;
    for (int link : cfg->source)
        if (const LinkConfig* row = require<LinkConfig>().find(link); row && !row->textTable.empty())
            ways += "  <line:" + std::to_string(link) + ">" + row->textTable.front().text + "<line:>";
    return ways.empty() ? ways : L("growth_ways") + ways;
}

bool GrowthSystemManager::isGrowthSystemUpgarde(int type) const {
    int level = getSystemLevel(type);
    // There must be a level to start from and a row to rise to, so neither a system at level 0 nor
    // one at its last level counts.
    if (level == 0 || !getCfg(type, level + 1)) return false;
    auto items = getConsumeItemList(type);
    // One of the items in the bag is enough, in whatever number; the cost of the level is not
    // compared here.
    return std::any_of(items.begin(), items.end(), [](ItemId item) { return the<BagManager>().getItemCount(item); });
}

int GrowthSystemManager::getCurMaxBlessingValue(int type) const {
    const GrowthConfig* row = getCfg(type, getSystemLevel(type));
    // At least 1, also when the level has no row, so that the maximum is never 0.
    return row ? std::max(1, row->maxBlessing) : 1;
}

bool GrowthSystemManager::isPopUpgradeHint(int type) const {
    const GrowthData* data = getGrowthData(type);
    // True from more than half of the maximum: of 100, a blessing of 50 is not enough and 51 is.
    // Doubling the blessing avoids the rounding that halving an odd maximum would bring, and
    // mulClamped keeps a huge value from overflowing.
    return data && mulClamped(data->blessing, 2) > getCurMaxBlessingValue(type);
}

ItemAttr GrowthSystemManager::getTemporaryPropValue(int type) const {
    const GrowthData* data = getGrowthData(type);
    const GrowthConfig* row = data ? getCfg(type, data->level) : nullptr;
    return row ? row->blessingProp(data->blessing) : ItemAttr{};
}

std::int64_t GrowthSystemManager::getTimeStart(int type) const {
    auto told = _toldAt.find(type);
    // The moment at which the last reply with a surplusTime for this system came in, by the
    // client's clock, or 0 if there was none.
    return told == _toldAt.end() ? 0 : told->second;
}

bool GrowthSystemManager::getTemporaryValueLimitTime(int type) const {
    const GrowthData* data = getGrowthData(type);
    return data && data->surplusTime > 0;
}

void GrowthSystemManager::onGCGrowthSystemRsp(const GCGrowthSystemRsp& all) {
    for (const GrowthData& data : all.growthDataList) {
        _systems[data.type] = data;
        _toldAt[data.type] = std::int64_t(the<Clock>().now());
        // Emptied before the pieces are put in again, or one that the server no longer lists would
        // still count as worn. The loop below runs over the message and not over _systems, because
        // wear() writes to the map in there.
        _worn[data.type].clear();
        for (const auto& [slot, record] : data.equipMap) wear(data.type, record);
    }
}

void GrowthSystemManager::onGCUpgradeGrowthRsp(const GCUpgradeGrowthRsp& tried) {
    GrowthData& data = _systems[tried.growthType];
    // This and the step have to be read before the new level is stored through data, which refers
    // to the entry in _systems. Afterwards old and new would be the same and no rise would be
    // seen.
    bool hasRisen = tried.level > data.level;
    int step = getSystemStep(tried.growthType);
    data.type = tried.growthType;
    data.level = tried.level;
    // The reply may come without a blessing, and then the one that is known stays.
    if (tried.blessing) data.blessing = *tried.blessing;
    data.surplusTime = tried.surplusTime;
    _toldAt[tried.growthType] = std::int64_t(the<Clock>().now());
    checkRed(tried.growthType);
    // A system that had no step yet opens no effect screen, and neither does a level gained within
    // the same step.
    if (step && getSystemStep(tried.growthType) > step) { // what covers the page tells of this step, so it stops at it
        the<EventManager>().dispatchEvent(EventName::GROWTH_SYSTEM_MANAGER_STOP_AUTO_UPGRADE_STATE);
        openScreen(UpgradeEffectData{tried.growthType});
    }
    // From here on it is only about showing the gain, so a try that brought no blessing ends here,
    // after the data and the dots are up to date.
    if (tried.addBlessing <= 0) return;
    constexpr int GreatGain = 20;
    the<EventManager>().dispatchEvent(
        EventName::GROWN_SYSTEM_PAGE_SHOW_BLESSING_ADDON,
        BlessingGainEvent{tried.growthType, tried.addBlessing, tried.isLucky ? GreatGain : 0, hasRisen});
}

// ---- skills and practice

static bool canPay(int price) { return price > 0 && the<RoleManager>().getProp(RoleProp::tael) >= price; }

// It follows the step of its system.
int GrowthSystemManager::getSkillPrice(int type, const GrowthSkillConfig& skill) const {
    const GrowthData* data = getGrowthData(type);
    // Without data there is no map to search, and the empty iterator only fills the place. The
    // next line tests data first, so that iterator is never compared.
    auto learned = data ? data->skillMap.find(skill.skillId) : std::map<int, int>::const_iterator();
    // A price of 0 means that there is nothing to buy, and canPay refuses it. At step 3 a skill of
    // level 2 still has a price, while one of level 3 must wait for step 4. A skill that is not in
    // skillMap has none either.
    if (!data || learned == data->skillMap.end() || learned->second >= getSystemStep(type)) return 0;
    return skill.priceAfter(learned->second);
}

int GrowthSystemManager::getPracticePrice(int type) const {
    const GrowthData* data = getGrowthData(type);
    // Practice cannot pass the level of its system: at level 10 it can be raised from 9 to 10 but
    // no further. After the last row of its table the price is 0 as well.
    if (!data || data->practice >= data->level) return 0;
    const GrowthPracticeConfig* next = require<GrowthPracticeConfig>().find(data->practice + 1);
    return next ? next->upTael : 0;
}

bool GrowthSystemManager::isSkillUpgarde(int type, const GrowthSkillConfig& skill) const {
    return canPay(getSkillPrice(type, skill));
}
bool GrowthSystemManager::isPracticeRed(int type) const {
    return the<FuncManager>().getFuncState(growthPracticeFunc(type)) && canPay(getPracticePrice(type));
}

// ---- another player's

void GrowthSystemManager::lookAt(const PlayerId& playerId) {
    // What is held is dropped only when the player changes, so asking for a second system of the
    // same one keeps the first.
    if (std::exchange(_lookedAt, playerId) != playerId) _others.clear();
}

void GrowthSystemManager::askOther(const PlayerId& playerId, int type) {
    // Has to come before the search in _others, or the data of the player looked at before would
    // pass for an answer and no request would go out.
    lookAt(playerId);
    if (!_others.contains(type)) request(CGOtherGrowthDataReq{playerId, type});
}

const GrowthData* GrowthSystemManager::getOtherGrowthData(int type) const {
    auto found = _others.find(type);
    return found == _others.end() ? nullptr : &found->second;
}

void GrowthSystemManager::onGCOtherGrowthDataRsp(const GCOtherGrowthDataRsp& other) {
    // An answer that comes late, when somebody else is already being looked at, is dropped here.
    if (other.otherPlayerId == _lookedAt) _others[other.growthData.type] = other.growthData;
}
void GrowthSystemManager::onGCOtherPlayerWingedLevelRsp(const GCOtherPlayerWingedLevelRsp& other) {
    _others[GrowthSystemType::E_ROLE_WING] = other.growthData;
}
void GrowthSystemManager::onGCGetPlayerMagicWeaponDataRsp(const GCGetPlayerMagicWeaponDataRsp& other) {
    _others[GrowthSystemType::E_FA_QI] = other.growthData;
}

// ---- what the server tells of the player's own

void GrowthSystemManager::onGCClearBlessingNotify(const GCClearBlessingNotify& cleared) {
    // No dot is checked after this, as the conditions for the dots in this class do not read the
    // blessing.
    _systems[cleared.growthType].blessing = 0;
    _systems[cleared.growthType].surplusTime = 0;
}

// Skills are told apart by their ids, of whichever system they are.
void GrowthSystemManager::onGCUpgradeGrowthSkillRsp(const GCUpgradeGrowthSkillRsp& raised) {
    // The reply names no system, so each one is searched. A skill that is in none of the maps
    // changes nothing.
    for (auto& [type, data] : _systems)
        if (auto skill = data.skillMap.find(raised.skillId); skill != data.skillMap.end()) {
            skill->second = raised.skillLevel;
            checkRed(type);
        }
}

void GrowthSystemManager::onGCUseGrowthDanNotify(const GCUseGrowthDanNotify& used) {
    _systems[used.growthType].growthDan = used.growthDan;
    checkRed(used.growthType);
}

void GrowthSystemManager::onGCUseQualityDanNofity(const GCUseQualityDanNofity& used) {
    _systems[used.growthType].qualityDan = used.qualityDan;
    _systems[used.growthType].qualityDan2 = used.qualityDan2;
    checkRed(used.growthType);
}

// ---- equipment

void GrowthSystemManager::onGCDressGrowthEquipRsp(const GCDressGrowthEquipRsp& dressed) {
    wear(dressed.growthType, dressed.equip);
    checkRed(dressed.growthType);
}

void GrowthSystemManager::onGCUpgradePracticeRsp(const GCUpgradePracticeRsp& raised) {
    _systems[raised.growthType].practice = raised.practice;
    checkRed(raised.growthType);
}

// Keeps two forms of a piece in step: the record in equipMap, from which powerOf works, and the
// item in _worn, which the comparisons with the bag use. Changing just one of them would make
// power and dots disagree.
void GrowthSystemManager::wear(int type, const ItemRecord& record) {
    const GrowthEquipConfig* cfg = getEquipCfgById(record.itemId);
    // The table decides on the slot. Only a piece without a row there falls back to the position
    // in its record.
    int slot = cfg ? cfg->dressPos : record.pos;
    _systems[type].equipMap[slot] = record;
    _worn[type][slot] = new ItemData(record);
    _worn[type][slot]->setBagType(GameDef::BAGTYPE_GROWTH);
}

GrowthEquipConfig* GrowthSystemManager::getEquipCfgById(ItemId itemId) const {
    return require<GrowthEquipConfig>().find(itemId);
}

// Null if nothing is stored for the slot. The item belongs to _worn, so the pointer should not be
// kept once another piece may be put there.
ItemData* GrowthSystemManager::getEquipDataByPos(int type, int slot) const {
    auto worn = _worn.find(type);
    if (worn == _worn.end()) return nullptr;
    auto piece = worn->second.find(slot);
    return piece == worn->second.end() ? nullptr : piece->second.get();
}

std::vector<ItemData*> GrowthSystemManager::getAllGrowthUpEquipWear() const {
    std::vector<ItemData*> all;
    for (const auto& [type, pieces] : _worn)
        for (const auto& [slot, piece] : pieces) all.push_back(piece.get());
    return all;
}

std::vector<ItemData*> GrowthSystemManager::getEquipPosList(int type, int slot) const {
    std::vector<ItemData*> pieces;
    for (ItemData* piece : the<BagManager>().getGrowthEquipInBag())
        if (const GrowthEquipConfig* cfg = getEquipCfgById(piece->getItemId());
            cfg && cfg->growthType == type && cfg->dressPos == slot && cfg->limitLevel <= getSystemStep(type))
            pieces.push_back(piece);
    return pieces;
}

bool GrowthSystemManager::wearsEquip(int type) const {
    auto& pieces = require<GrowthEquipConfig>();
    return std::any_of(pieces.begin(), pieces.end(), [type](const auto& row) { return row.second.growthType == type; });
}

bool GrowthSystemManager::checkPartnerRedwidPet(bool, int) {
    // Each of these refreshes the dot of the pet as well, through checkRed. The call at the end
    // still has to be made, for the tip of the pet itself and for the result.
    for (int own : PetsOwn) checkRed(own);
    checkRed(GrowthSystemType::E_CHILD_ADWANCE);
    return checkRed(GrowthSystemType::E_PET);
}

// What equipment, practice and skills offer. It is apart from hasToDo because hasMoreToDo needs it
// without the level and the pills.
bool GrowthSystemManager::canRaiseMore(int type) const {
    return canDress(type) || isPracticeRed(type) ||
           std::ranges::any_of(getSkillNewCfg(type), [&](const auto* skill) { return isSkillUpgarde(type, *skill); });
}

bool GrowthSystemManager::hasToDo(int type) const {
    return isGrowthSystemUpgarde(type) || getGrowthDanNumTab(type).canUse() || getQualityDanNumTab(type).canUse() ||
           canRaiseMore(type) ||
           (type == GrowthSystemType::E_CHILD_ADWANCE && the<ChildManager>().checkMateWelfareRed());
}

bool GrowthSystemManager::hasMoreToDo(int type) const {
    return canRaiseMore(type) ||
           (type == GrowthSystemType::E_PET && std::ranges::any_of(PetsOwn, [this](int own) { return hasToDo(own); }));
}

bool GrowthSystemManager::canDress(int type) const {
    // Slots are numbered from 1, as dressPos is compared with these numbers.
    constexpr int Slots = 3;
    for (int slot = 1; slot <= Slots; ++slot)
        if (isWearEquip(type, slot) || isHeveGoodEquip(type, slot)) return true;
    return false;
}

bool GrowthSystemManager::isWearEquip(int type, int slot) const {
    // Covers the empty slot, while isHeveGoodEquip covers the one in use. For any slot at most one
    // of them can be true.
    return !getEquipDataByPos(type, slot) && !getEquipPosList(type, slot).empty();
}

bool GrowthSystemManager::isHeveGoodEquip(int type, int slot) const {
    const ItemData* worn = getEquipDataByPos(type, slot);
    double power = worn ? BagManager::equipPower(*worn) : 0;
    auto pieces = getEquipPosList(type, slot);
    // Only a piece with more power counts. One of equal power would otherwise keep the dot lit
    // after every exchange.
    return worn && std::any_of(pieces.begin(), pieces.end(),
                               [&](const ItemData* piece) { return BagManager::equipPower(*piece) > power; });
}

int GrowthSystemManager::getEquipQuality(ItemId itemId, int growthCount) {
    // Whole threes count: a piece of quality 4 that has grown 7 times gets 4 + 2 = 6. One of
    // quality 7 with 9 growths would reach 10 and is held at 8.
    return std::clamp(ObjType::qualityOf(itemId) + growthCount / GrowthsForQuality, 1, 8);
}

int GrowthSystemManager::getEquipLimitLevel(ItemId itemId) const {
    const GrowthEquipConfig* cfg = getEquipCfgById(itemId);
    return cfg ? cfg->limitLevel : 0;
}

int GrowthSystemManager::getEquipExtraCount(const ItemData& item) {
    // The list of attributes goes first, with one growth for each entry; the plain count is used
    // only when that list is empty.
    return item.getLevelAttrList().empty() ? item.growthCount : int(item.getLevelAttrList().size());
}

bool GrowthSystemManager::isEquipSmelt(const ItemData& item) const {
    const GrowthEquipConfig* cfg = getEquipCfgById(item.getItemId());
    const ItemData* worn = cfg ? getEquipDataByPos(cfg->growthType, cfg->dressPos) : nullptr;
    // A piece that is equal to the worn one may go too. If nothing is worn in its slot, or the
    // piece has no row, the answer is false, so nothing that might still be put on is offered.
    return worn && BagManager::equipPower(item) <= BagManager::equipPower(*worn);
}

std::string GrowthSystemManager::getDetailLevel(int level) {
    if (level <= 0) return {};
    return std::to_string(growthStep(level)) + "阶" + std::to_string(growthStar(level)) + "星";
}

// ---- pills

GrowthSystemManager::Pills GrowthSystemManager::pills(int type, ItemId GrowthConfig::*itemId, int GrowthConfig::*most,
                                                      int GrowthData::*taken) const {
    // One search serves all three kinds of pills, and the member pointers say which columns and
    // which counter to read. If the level has no row, or the row names no pill, the result is
    // empty with item id 0, which the searches by item rely on.
    const GrowthData* data = getGrowthData(type);
    const GrowthConfig* row = data ? getCfg(type, data->level) : nullptr;
    if (!row || !(row->*itemId)) return {};
    return {row->*itemId, data->*taken, row->*most, the<BagManager>().getItemCount(row->*itemId)};
}

GrowthSystemManager::Pills GrowthSystemManager::getGrowthDanNumTab(int type) const {
    return pills(type, &GrowthConfig::growthDanItemId, &GrowthConfig::growthDan, &GrowthData::growthDan);
}
GrowthSystemManager::Pills GrowthSystemManager::getQualityDanNumTab(int type) const {
    return pills(type, &GrowthConfig::qualityDanItemId, &GrowthConfig::qualityDan, &GrowthData::qualityDan);
}
GrowthSystemManager::Pills GrowthSystemManager::getQualityDan2NumTab(int type) const {
    return pills(type, &GrowthConfig::qualityDan2ItemId, &GrowthConfig::qualityDan2, &GrowthData::qualityDan2);
}

void GrowthSystemManager::use(const Pills& pills) {
    // The check also keeps getItemPosByItemId from being asked about an empty result.
    if (pills.canUse() > 0) the<BagManager>().useItem(the<BagManager>().getItemPosByItemId(pills.itemId));
}

int GrowthSystemManager::getCanUseGrowthDanNun(ItemId itemId) const {
    for (const auto& [type, data] : _systems)
        if (Pills kind = getGrowthDanNumTab(type); kind.itemId && kind.itemId == itemId) return kind.canUse();
    return 0;
}

int GrowthSystemManager::getCanUseQualityDanNum(ItemId itemId) const {
    for (const auto& [type, data] : _systems)
        for (const Pills& kind : {getQualityDanNumTab(type), getQualityDan2NumTab(type)})
            if (kind.itemId && kind.itemId == itemId) return kind.canUse();
    return 0;
}

// ---- red dots

// Once, and only when there is a screen to do it on.
void GrowthSystemManager::tellUpgrade(int type) const {
    const GrowthConfig* first = getCfg(type, 1);
    const ItemConfig* pill = first ? the<BagManager>().getCfg(first->item2.itemId) : nullptr;
    std::string_view screen = isOnPetScreen(type)       ? PetData::key
                              : isOnPartnerScreen(type) ? PartnerData::key
                                                        : GrowthUpData::key;
    const ModuleCfg* cfg = require<ModuleCfg>().find(screen);
    // Without a picture for the tip, a row for the screen or a registered class behind it, no tip
    // is pushed, as a tap on it would lead nowhere.
    if (!pill || !cfg || !ClassRegistry::has(cfg->classPath)) return;
    // Captured by value, because the action runs long after this method has returned.
    auto open = [screen, type] { openScreen(screen, LoadFields{{"openPage", std::to_string(type)}}); };
    the<ElevateTipsManager>().pushGrowUpType({.type = type,
                                              .icon = "icon/item/" + pill->icon + ".png",
                                              .text = L("growth_name_" + std::to_string(type)) + "可以进阶了",
                                              .action = {&the<ElevateTipsManager>(), open}});
}

bool GrowthSystemManager::checkRed(int type) {
    // A system without a first level in the table does not exist for the client, so it gets
    // neither tip nor dot.
    if (!getCfg(type, 1)) return false;
    if (isGrowthSystemUpgarde(type)) tellUpgrade(type);
    else the<ElevateTipsManager>().removeGrowUpType(type);
    // The dot of the pet depends on these systems, so it would stay as it was if only their own
    // were refreshed.
    if (std::ranges::count(PetsOwn, type)) showRed(GrowthSystemType::E_PET); // the way there
    return showRed(type);
}

// Only the systems with a page of their own have a place for the third pill.
bool GrowthSystemManager::showRed(int type) {
    bool hasThirdPill = (isOnPetScreen(type) || isOnPartnerScreen(type)) && getQualityDan2NumTab(type).canUse();
    bool on = hasToDo(type) || hasMoreToDo(type) || hasThirdPill;
    // Stored before the icon is marked, since the search below reads the state of this system from
    // _red too.
    _red[type] = on;
    the<RedPointManager>().setRedState(redId(type), on);
    for (const RedEvents& red : Reds) {
        if (red.type != type) continue;
        the<EventManager>().dispatchEvent(red.tab, on);
        the<EventManager>().dispatchEvent(red.up);
    }
    // The icon stays lit as long as one system behind it has something to do. If the wing goes
    // dark while E_FA_QI is still lit, the partner icon keeps its mark.
    the<RedPointManager>().markIcon(iconOf(type), std::any_of(_red.begin(), _red.end(), [type](const auto& state) {
                                        return state.second && iconOf(state.first) == iconOf(type);
                                    }));
    return on;
}

void GrowthSystemManager::showAllRed() {
    for (const auto& [type, data] : _systems)
        if (getCfg(type, 1)) showRed(type);
}

} // namespace zk
