#include "state/people/LoveManager.h"

#include "base/Clock.h"
#include "base/Numbers.h"
#include "core/Notices.h"
#include "core/Spending.h"
#include "core/Tables.h"
#include "events/Friend.h"
#include "loaddata/Love.h"
#include "protocol/GameDef.h"
#include "state/item/BagManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {

ZK_MANAGER(LoveManager)
ZK_SPENDS(CGGrowConjugalTieLevelReq, GCGrowConjugalTieLevelRsp)
ZK_SPENDS(CGGrowLoveFlowerReq, GCGrowLoveFlowerRsp)
ZK_SPENDS(CGLoveFlowerManureReq, GCLoveFlowerManureRsp)
ZK_SPENDS(CGWeddingRingIntinsifyReq, GCWeddingRingIntinsifyRsp)

void LoveManager::registerAll(bool isRegister) {
    registerCmd(&LoveManager::onGCGetWeddingRingDataNotify, isRegister);
    registerCmd(&LoveManager::onGCGetConjugalTieDataRsp, isRegister);
    registerCmd(&LoveManager::onGCGrowConjugalTieLevelRsp, isRegister);
    registerCmd(&LoveManager::onGCGetLoveFlowerDataRsp, isRegister);
    registerCmd(&LoveManager::onGCGrowLoveFlowerRsp, isRegister);
    registerCmd(&LoveManager::onGCLoveFlowerManureRsp, isRegister);
    registerCmd(&LoveManager::onGCProposeMarriageNotify, isRegister);
}

void LoveManager::clear() {
    _ringExp = 0;
    _tie = {};
    _flower = {};
    _red.clear();
    _soughtAt = 0;
}

const MarryConfig& LoveManager::config() { return rowOrNone<MarryConfig>(); }
const LoveItemConfig& LoveManager::items() { return rowOrNone<LoveItemConfig>(); }

// ---- the marriage

bool LoveManager::isMarry() const {
    const PlayerRecord* human = the<RoleManager>().getHumanData();
    return human && !human->getMarryPlayerId().empty();
}

// Who has been married keeps the ring of a divorced one.
bool LoveManager::isDivorece() const {
    if (isMarry()) return false;
    const auto& worn = the<BagManager>().getEquips();
    return std::ranges::any_of(worn, [](const auto& piece) {
        return config().divorceRingItemId && piece.second->getItemId() == config().divorceRingItemId;
    });
}

std::vector<MarryConfig*> LoveManager::getMarryConfig() const { return rowsOf<MarryConfig>(); }
MarryTypeConfig* LoveManager::getProsCfgByType(int type) const { return require<MarryTypeConfig>().find(type); }
std::string LoveManager::getProsNameByType(int type) const { return rowOrNone<MarryTypeConfig>(type).name; }
std::string LoveManager::getTitleImgByType(int type) const { return rowOrNone<MarryTypeConfig>(type).titleImg; }

double LoveManager::canSendSeekingMsg(double wait) const {
    return std::max(0., _soughtAt + wait - the<Clock>().running());
}
void LoveManager::refreshSeekingMsgTimeStamp() { _soughtAt = the<Clock>().running(); }

void LoveManager::onGCProposeMarriageNotify(const GCProposeMarriageNotify& proposal) {
    openScreen(BeMarryData{proposal.playerId, proposal.playerName, proposal.marryType, proposal.oath});
}

// ---- the ring

int LoveManager::getRingLevel() const {
    for (const auto& [slot, worn] : the<BagManager>().getEquips())
        if (worn->getItemId() == config().marryRingItemId) return worn->getEquipLevel();
    return 0;
}

std::vector<ItemAttr> LoveManager::getBuffAttr(int ringLevel) const {
    return rowOrNone<WeddingRingIntensifyConfig>(ringLevel).buffAttrList;
}
std::int64_t LoveManager::getUpdateExpBy(int level) const {
    return rowOrNone<WeddingRingIntensifyConfig>(level).expMax;
}
int LoveManager::getMaxLevel() const { return int(require<WeddingRingIntensifyConfig>().size()); }

void LoveManager::checkRingsWidget() {
    int level = getRingLevel();
    auto stuff = getRingsStuff();
    setRed(Ring, level > 0 && level < getMaxLevel() && std::ranges::any_of(stuff, [](const auto& one) {
                     return the<BagManager>().getItemCount(one.first) > 0;
                 }));
}

// ---- the tie

const ConjugalTieConfig::Level* LoveManager::getConjugaltieData(int step, int level) const {
    const ConjugalTieConfig* row = require<ConjugalTieConfig>().find(step);
    return row && level >= 1 && level <= int(row->levels.size()) ? &row->levels[std::size_t(level) - 1] : nullptr;
}

std::optional<double> LoveManager::getConjugalTieAttrAddRate(int step) const {
    const ConjugalTieConfig* row = require<ConjugalTieConfig>().find(step);
    return row ? std::optional(row->addRate) : std::nullopt;
}

bool LoveManager::isMaxLoveStepAndLevel() const {
    int levels = int(rowOrNone<ConjugalTieConfig>(_tie.conjugalTieStep).levels.size());
    return _tie.conjugalTieLevel >= levels && !getConjugaltieData(addClamped(_tie.conjugalTieStep, 1), 1);
}

void LoveManager::onGCGetConjugalTieDataRsp(const GCGetConjugalTieDataRsp& tie) {
    _tie = tie;
    checkLoveWidget();
}
void LoveManager::onGCGrowConjugalTieLevelRsp(const GCGrowConjugalTieLevelRsp& tie) {
    _tie.conjugalTieStep = tie.conjugalTieStep;
    _tie.conjugalTieLevel = tie.conjugalTieLevel;
    checkLoveWidget();
}

void LoveManager::checkLoveWidget() {
    const auto* now = getConjugaltieData(_tie.conjugalTieStep, _tie.conjugalTieLevel);
    setRed(Tie, now && now->costValue > 0 && the<RoleManager>().getProp(RoleProp::honeyValue) >= now->costValue);
}

// ---- the flower

LoveFlowerConfig* LoveManager::getLoveFlowerData(int level) const { return require<LoveFlowerConfig>().find(level); }
std::vector<LoveFlowerConfig*> LoveManager::getLoveFlowerData() const { return rowsOf<LoveFlowerConfig>(); }
int LoveManager::getMaxCountGrowByLevel(int level) const { return rowOrNone<LoveFlowerConfig>(level).maxGrowth; }
int LoveManager::getMaxCountQualityByLevel(int level) const { return rowOrNone<LoveFlowerConfig>(level).maxQuality; }

std::vector<ItemAttr> LoveManager::getAddAttrByGrowth(int count) const {
    std::vector<ItemAttr> added = items().growAttrList;
    for (ItemAttr& attr : added) attr.value = mulClamped(attr.value, count);
    return added;
}

static LoveManager::ItemUse useOf(ItemId item, int most, int used) {
    int count = std::clamp(subClamped(most, used), 0, the<BagManager>().getItemCount(item));
    return {count > 0, count, item && most > 0};
}
LoveManager::ItemUse LoveManager::isCanUseTongXinJie() const {
    return useOf(getGrowItemId(), getMaxCountGrowByLevel(_flower.loveFlowerLevel), _flower.loveFlowerGrowth);
}
LoveManager::ItemUse LoveManager::isCanUseYuanYangSuo() const {
    return useOf(getQualityItemId(), getMaxCountQualityByLevel(_flower.loveFlowerLevel), _flower.loveFlowerQuality);
}

void LoveManager::onGCGetLoveFlowerDataRsp(const GCGetLoveFlowerDataRsp& flower) {
    _flower = flower;
    checkLoveFlowerWidget();
}
void LoveManager::onGCGrowLoveFlowerRsp(const GCGrowLoveFlowerRsp& flower) {
    _flower.loveFlowerLevel = flower.loveFlowerLevel;
    _flower.loveFlowerExp = flower.loveFlowerExp;
    checkLoveFlowerWidget();
}
void LoveManager::onGCLoveFlowerManureRsp(const GCLoveFlowerManureRsp& flower) {
    _flower.loveFlowerGrowth = flower.loveFlowerGrowth;
    _flower.loveFlowerQuality = flower.loveFlowerQuality;
    checkLoveFlowerWidget();
}

void LoveManager::checkLoveFlowerWidget() {
    const LoveFlowerConfig* now = getLoveFlowerData(_flower.loveFlowerLevel);
    bool grows = now && now->costValue > 0 && the<BagManager>().getItemCount(getLoveFlowerItemId()) > 0;
    setRed(Flower, isMarry() && (grows || isCanUseTongXinJie().isRed || isCanUseYuanYangSuo().isRed));
}

void LoveManager::setRed(int type, bool on) {
    if (on == _red.contains(type)) return;
    if (on) _red.insert(type);
    else _red.erase(type);
    the<EventManager>().dispatchEvent(EventName::LOVE_MODULE_CHECK_RED_WIDGET);
}

} // namespace zk
