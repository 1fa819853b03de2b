#include "state/growth/GrowthSystemManager.h"

#include "core/ClassRegistry.h"
#include "core/Notices.h"
#include "core/RedPointManager.h"
#include "core/Tables.h"
#include "events/Growth.h"
#include "loaddata/Partner.h"
#include "protocol/ObjType.h"
#include "state/item/BagManager.h"
#include "state/item/ElevateTipsManager.h"
#include "tables/Module.h"

#include <algorithm>

namespace zk {

ZK_MANAGER(GrowthSystemManager)

namespace {

constexpr int LevelsInStep = 10;
constexpr int GrowthsForQuality = 3; // so often a piece grows for the next quality
constexpr int PartnerIcon = 163;

// The dots of each system's tab, and of its way up.
struct RedEvents {
    int type;
    std::string_view tab, up;
};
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
    registerCmd(&GrowthSystemManager::onGCUseGrowthDanNotify, isRegister);
    registerCmd(&GrowthSystemManager::onGCUseQualityDanNofity, isRegister);
    registerCmd(&GrowthSystemManager::onGCDressGrowthEquipRsp, isRegister);
    registerCmd(&GrowthSystemManager::onGCSetGrowthShowFlagRsp, isRegister);
}

void GrowthSystemManager::clear() {
    _systems.clear();
    _worn.clear();
    _red.clear();
}

// ---- the systems

const GrowthData* GrowthSystemManager::getGrowthData(int type) const {
    auto found = _systems.find(type);
    return found == _systems.end() ? nullptr : &found->second;
}

int GrowthSystemManager::getSystemLevel(int type) const {
    const GrowthData* data = getGrowthData(type);
    return data ? data->level : 0;
}

int GrowthSystemManager::getSystemStep(int type) const {
    return (getSystemLevel(type) + LevelsInStep - 1) / LevelsInStep;
}

int GrowthSystemManager::getSystemWearLevel(int type) const {
    const GrowthData* data = getGrowthData(type);
    return data ? std::max(1, data->wearLevel) : 1;
}

GrowthConfig* GrowthSystemManager::getCfg(int type, int level) const {
    return require<GrowthConfig>().find(growthKey(type, level));
}

double GrowthSystemManager::getCurSystemUpPower(int type) const {
    const GrowthConfig* row = getCfg(type, getSystemLevel(type));
    return row ? BagManager::power(row->prop) : 0;
}

std::vector<GrowthSkillConfig*> GrowthSystemManager::getSkillNewCfg(int type) const {
    std::vector<GrowthSkillConfig*> skills;
    for (int place = 1; GrowthSkillConfig* row = require<GrowthSkillConfig>().find(growthKey(type, place)); ++place)
        skills.push_back(row);
    return skills;
}

bool GrowthSystemManager::isGrowthSystemUpgarde(int type) const {
    int level = getSystemLevel(type);
    const GrowthConfig* first = getCfg(type, 1);
    if (level == 0 || !first || !getCfg(type, level + 1) || first->item2.count <= 0) return false;
    return the<BagManager>().getItemCount(first->item2.itemId) >= first->item2.count;
}

void GrowthSystemManager::onGCGrowthSystemRsp(const GCGrowthSystemRsp& all) {
    for (const GrowthData& data : all.growthDataList) {
        _systems[data.type] = data;
        _worn[data.type].clear();
        for (const auto& [slot, record] : data.equipMap) wear(data.type, record);
    }
}

void GrowthSystemManager::onGCUpgradeGrowthRsp(const GCUpgradeGrowthRsp& tried) {
    GrowthData& data = _systems[tried.growthType];
    data.type = tried.growthType;
    data.level = tried.level;
    if (tried.blessing) data.blessing = *tried.blessing;
    data.surplusTime = tried.surplusTime;
}

void GrowthSystemManager::onGCClearBlessingNotify(const GCClearBlessingNotify& cleared) {
    _systems[cleared.growthType].blessing = 0;
    _systems[cleared.growthType].surplusTime = 0;
}

// Skills are told apart by their ids, of whichever system they are.
void GrowthSystemManager::onGCUpgradeGrowthSkillRsp(const GCUpgradeGrowthSkillRsp& raised) {
    for (auto& [type, data] : _systems)
        if (auto skill = data.skillMap.find(raised.skillId); skill != data.skillMap.end())
            skill->second = raised.skillLevel;
}

void GrowthSystemManager::onGCUseQualityDanNofity(const GCUseQualityDanNofity& used) {
    _systems[used.growthType].qualityDan = used.qualityDan;
    _systems[used.growthType].qualityDan2 = used.qualityDan2;
}

// ---- equipment

void GrowthSystemManager::onGCDressGrowthEquipRsp(const GCDressGrowthEquipRsp& dressed) {
    wear(dressed.growthType, dressed.equip);
}

void GrowthSystemManager::wear(int type, const ItemRecord& record) {
    const GrowthEquipConfig* cfg = getEquipCfgById(record.itemId);
    int slot = cfg ? cfg->dressPos : record.pos;
    _systems[type].equipMap[slot] = record;
    _worn[type][slot] = new ItemData(record);
    _worn[type][slot]->setBagType(GameDef::BAGTYPE_GROWTH);
}

GrowthEquipConfig* GrowthSystemManager::getEquipCfgById(ItemId itemId) const {
    return require<GrowthEquipConfig>().find(itemId);
}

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

int GrowthSystemManager::getEquipQuality(ItemId itemId, int growthCount) {
    return std::clamp(ObjType::qualityOf(itemId) + growthCount / GrowthsForQuality, 1, 8);
}

int GrowthSystemManager::getEquipLimitLevel(ItemId itemId) const {
    const GrowthEquipConfig* cfg = getEquipCfgById(itemId);
    return cfg ? cfg->limitLevel : 0;
}

int GrowthSystemManager::getEquipExtraCount(const ItemData& item) {
    return item.getLevelAttrList().empty() ? item.growthCount : int(item.getLevelAttrList().size());
}

bool GrowthSystemManager::isEquipSmelt(const ItemData& item) const {
    const GrowthEquipConfig* cfg = getEquipCfgById(item.getItemId());
    const ItemData* worn = cfg ? getEquipDataByPos(cfg->growthType, cfg->dressPos) : nullptr;
    return worn && BagManager::equipPower(item) <= BagManager::equipPower(*worn);
}

std::string GrowthSystemManager::getDetailLevel(int level) {
    if (level <= 0) return {};
    return std::to_string((level - 1) / LevelsInStep + 1) + "阶" + std::to_string((level - 1) % LevelsInStep + 1) +
           "星";
}

// ---- pills

static int stillUseful(ItemId itemId, int most, int taken) {
    return std::clamp(most - taken, 0, the<BagManager>().getItemCount(itemId));
}

int GrowthSystemManager::getCanUseGrowthDanNun(ItemId itemId) const {
    for (const auto& [type, data] : _systems)
        if (const GrowthConfig* row = getCfg(type, data.level); row && row->growthDanItemId == itemId)
            return stillUseful(itemId, row->growthDan, data.growthDan);
    return 0;
}

int GrowthSystemManager::getCanUseQualityDanNum(ItemId itemId) const {
    for (const auto& [type, data] : _systems) {
        const GrowthConfig* row = getCfg(type, data.level);
        if (row && row->qualityDanItemId == itemId) return stillUseful(itemId, row->qualityDan, data.qualityDan);
        if (row && row->qualityDan2ItemId == itemId) return stillUseful(itemId, row->qualityDan2, data.qualityDan2);
    }
    return 0;
}

// ---- red dots

// Once, and only when there is a screen to do it on.
void GrowthSystemManager::tellUpgrade(int type) const {
    const GrowthConfig* first = getCfg(type, 1);
    const ItemConfig* pill = first ? the<BagManager>().getCfg(first->item2.itemId) : nullptr;
    bool isRidden = type == GrowthSystemType::E_MOUNT || type == GrowthSystemType::E_PET;
    std::string_view screen = isRidden ? PetData::key : PartnerData::key;
    const ModuleCfg* cfg = require<ModuleCfg>().find(screen);
    if (!pill || !cfg || !ClassRegistry::has(cfg->classPath)) return;
    auto open = [screen, type] { openScreen(screen, LoadFields{{"openPage", std::to_string(type)}}); };
    the<ElevateTipsManager>().pushGrowUpType({.type = type,
                                              .icon = "icon/item/" + pill->icon + ".png",
                                              .text = L("growth_name_" + std::to_string(type)) + "可以进阶了",
                                              .action = {&the<ElevateTipsManager>(), open}});
}

bool GrowthSystemManager::checkRed(int type) {
    const GrowthConfig* row = getCfg(type, getSystemLevel(type));
    bool canUp = isGrowthSystemUpgarde(type);
    bool on = canUp ||
              (row && (getCanUseGrowthDanNun(row->growthDanItemId) || getCanUseQualityDanNum(row->qualityDanItemId) ||
                       getCanUseQualityDanNum(row->qualityDan2ItemId)));
    if (canUp) tellUpgrade(type);
    else the<ElevateTipsManager>().removeGrowUpType(type);
    _red[type] = on;
    for (const RedEvents& red : Reds) {
        if (red.type != type) continue;
        the<EventManager>().dispatchEvent(red.tab, on);
        the<EventManager>().dispatchEvent(red.up);
    }
    the<RedPointManager>().markIcon(
        PartnerIcon, std::any_of(_red.begin(), _red.end(), [](const auto& state) { return state.second; }));
    return on;
}

} // namespace zk
