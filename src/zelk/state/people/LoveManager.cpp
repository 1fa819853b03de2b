/*
 * Keeps what the server last told about the player's marriage: the experience of the ring, the
 * tie, the flower and the time of his last call for a spouse. Answers of the server replace parts
 * of that state and then run the check methods, which compare it with the config tables, the bag
 * and the player's own properties. Each check ends in setRed(), which keeps the lit tabs in one
 * set and tells the screens only when a tab changes. Changes to the player, his items or his
 * copies run the same checks again, because the dots depend on those as well.
 */
#include "state/people/LoveManager.h"

#include "base/Clock.h"
#include "base/Numbers.h"
#include "core/Notices.h"
#include "core/RedPointManager.h"
#include "core/Spending.h"
#include "core/Tables.h"
#include "events/Friend.h"
#include "loaddata/Love.h"
#include "protocol/CopyDef.h"
#include "protocol/GameDef.h"
#include "state/copy/CopySceneManager.h"
#include "state/copy/CopyUtil.h"
#include "state/item/BagManager.h"
#include "state/people/ChildManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {

ZK_MANAGER(LoveManager)
ZK_SPENDS(CGGrowConjugalTieLevelReq, GCGrowConjugalTieLevelRsp)
ZK_SPENDS(CGGrowLoveFlowerReq, GCGrowLoveFlowerRsp)
ZK_SPENDS(CGLoveFlowerManureReq, GCLoveFlowerManureRsp)
ZK_SPENDS(CGWeddingRingIntinsifyReq, GCWeddingRingIntinsifyRsp)
ZK_SPENDS(CGProposeMarriageReq, GCProposeMarriageEchoNotify)
ZK_SPENDS(CGDivorceMarryReq, GCDivorceMarryEchoNotify)
ZK_SPENDS(CGGetMarryActivityRewardReq, GCGetMarryActivityRewardRsp)

void LoveManager::registerAll(bool isRegister) {
    registerCmd(&LoveManager::onGCGetWeddingRingDataNotify, isRegister);
    registerCmd(&LoveManager::onGCGetConjugalTieDataRsp, isRegister);
    registerCmd(&LoveManager::onGCGrowConjugalTieLevelRsp, isRegister);
    registerCmd(&LoveManager::onGCGetLoveFlowerDataRsp, isRegister);
    registerCmd(&LoveManager::onGCGrowLoveFlowerRsp, isRegister);
    registerCmd(&LoveManager::onGCLoveFlowerManureRsp, isRegister);
    registerCmd(&LoveManager::onGCProposeMarriageNotify, isRegister);
    registerCmd(&LoveManager::onGCProposeMarriageEchoNotify, isRegister);
    registerCmd(&LoveManager::onGCDivorceMarryNotify, isRegister);
    registerCmd(&LoveManager::onGCDivorceMarryEchoNotify, isRegister);
    registerCmd(&LoveManager::onGCMarryCopyInviteNotify, isRegister);
    registerCmd(&LoveManager::onGCGetMarryRecordRsp, isRegister);
    registerCmd(&LoveManager::onGCGetMarryActivityRewardRsp, isRegister);
    constexpr int Later = MsgManager::MSG_STATE_LEVEL - 1; // when the player and his bag know it
    registerCmd(&LoveManager::onGCPlayerDataUpdata, isRegister, Later);
    registerCmd(&LoveManager::onGCItemChangeNotify, isRegister, Later);
    registerCmd(&LoveManager::onGCUpdateCopyDataNotify, isRegister, Later);
}

// The tie has to go with the rest: isDivorece() takes any step above 0 without a spouse for a past
// marriage, so a step left over would make the next player look divorced. Setting the time back to
// Never lets him call for a spouse at once.
void LoveManager::clear() {
    _ringExp = 0;
    _tie = {};
    _flower = {};
    _red.clear();
    _soughtAt = Never;
}

const MarryConfig& LoveManager::config() { return rowOrNone<MarryConfig>(); }
const LoveItemConfig& LoveManager::items() { return rowOrNone<LoveItemConfig>(); }

// ---- the marriage

bool LoveManager::isMarry() const {
    // The player's data can be null, and then he counts as unmarried, which also keeps the dots of
    // the tie, the flower and the copy dark.
    const PlayerRecord* human = the<RoleManager>().getHumanData();
    return human && !human->getMarryPlayerId().empty();
}

// What the couple has grown stays with both.
bool LoveManager::isDivorece() const { return !isMarry() && _tie.conjugalTieStep > 0; }

std::uint32_t LoveManager::getAnimationNameOfCareer(int career) const {
    constexpr std::uint32_t Groom = 0x10F11001, Bride = 0x10F12001;
    return career == GameDef::BOY ? Groom : Bride;
}

std::vector<MarryConfig*> LoveManager::getMarryConfig() const { return rowsOf<MarryConfig>(); }
MarryTypeConfig* LoveManager::getProsCfgByType(int type) const { return require<MarryTypeConfig>().find(type); }
std::string LoveManager::getProsNameByType(int type) const { return rowOrNone<MarryTypeConfig>(type).name; }
std::string LoveManager::getTitleImgByType(int type) const { return rowOrNone<MarryTypeConfig>(type).titleImg; }

double LoveManager::canSendSeekingMsg(double wait) const {
    // Gives the seconds still to wait, not a yes or no, so 0 means that he may call. Called at 100
    // with a wait of 10, it gives 6 at 104 and 0 from 110 on. Never lies so far back that the
    // first call has no wait.
    return std::max(0., _soughtAt + wait - the<Clock>().running());
}
void LoveManager::refreshSeekingMsgTimeStamp() { _soughtAt = the<Clock>().running(); }

void LoveManager::onGCProposeMarriageNotify(const GCProposeMarriageNotify& proposal) {
    openScreen(BeMarryData{proposal.playerId, proposal.playerName, proposal.marryType, proposal.oath});
}

void LoveManager::onGCProposeMarriageEchoNotify(const GCProposeMarriageEchoNotify& answer) {
    constexpr const char* Texts[] = {"love_propose_refused", "love_propose_accepted", "love_propose_sent"};
    // The cast turns a negative number into a huge one, so the single comparison below keeps both
    // ends within Texts. 0, 1 and 2 pick a text, and an echo of 3 shows nothing.
    std::size_t echo = std::size_t(answer.echo);
    if (echo < std::size(Texts)) tellKey(Texts[echo], answer.playerName);
}

void LoveManager::onGCDivorceMarryNotify(const GCDivorceMarryNotify& wish) {
    // Any answer but YES goes to the server as a refusal, so the spouse who asked gets a reply
    // either way.
    askPlayer("love_divorce_ask", L("love_divorce_ask", wish.playerName),
              {this, [this](AlertMode answer) { request(CGDivorceMarryEchoReq{answer == AlertMode::YES}); }});
}
void LoveManager::onGCDivorceMarryEchoNotify(const GCDivorceMarryEchoNotify& answer) {
    constexpr const char* Texts[] = {"love_divorce_refused", "love_divorce_done", "love_divorce_sent"};
    std::size_t echo = std::size_t(answer.echo);
    if (echo < std::size(Texts)) tellKey(Texts[echo], answer.playerName);
}

// Whoever comes gets ready on the copy's page.
void LoveManager::onGCMarryCopyInviteNotify(const GCMarryCopyInviteNotify& invitation) {
    // The check of the scene runs only after a YES, since it shows the player the reason when he
    // can't go. A YES that fails this check sends the same refusal as a no, so the one who invited
    // isn't left waiting.
    auto onAnswer = [this](AlertMode answer) {
        if (answer == AlertMode::YES && the<CopySceneManager>().checkToSceneAndShowReason(CopyDef::LOVE_ID))
            openScreen(LoveData{.openPage = Copy});
        else request(CGMarryCopyRefuseReq{});
    };
    askPlayer("love_copy_ask", L("love_copy_ask", invitation.playerName), {this, onAnswer});
}

void LoveManager::onGCPlayerDataUpdata(const GCPlayerDataUpdata& changes) {
    // Honey decides the dot of the tie, and the spouse's id decides all three through isMarry().
    // Other changes of the player touch none of them and stop here. The ring is left out because
    // its dot doesn't ask for a marriage.
    if (!RoleManager::valueIn(changes, RoleProp::honeyValue) && !RoleManager::valueIn(changes, RoleProp::marryPlayerId))
        return;
    checkLoveWidget();
    checkLoveFlowerWidget();
    checkCopyWidget(CopyUtil::getCopyTimes(CopyDef::LOVE_ID));
}
void LoveManager::onGCItemChangeNotify(const GCItemChangeNotify&) {
    // The notice isn't read for which item changed, so every change of the bag checks both tabs
    // that use up materials. This costs little, as setRed() stays silent when the result is the
    // same.
    checkRingsWidget();
    checkLoveFlowerWidget();
}
void LoveManager::onGCUpdateCopyDataNotify(const GCUpdateCopyDataNotify&) {
    checkCopyWidget(CopyUtil::getCopyTimes(CopyDef::LOVE_ID));
}

// ---- the ring

int LoveManager::getRingLevel() const {
    // Goes by the item and not by the slot, so a worn ring of another kind gives 0 here.
    // checkRingsWidget() looks at the slot instead and takes whatever ring is in it.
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
// The number of rows stands for the highest level, so the table needs one row for each level from
// 1 on, without gaps. With 50 rows a ring of level 49 can still light its dot, and one of level 50
// can't.
int LoveManager::getMaxLevel() const { return int(require<WeddingRingIntensifyConfig>().size()); }

void LoveManager::checkRingsWidget() {
    const ItemData* ring = the<BagManager>().getEquipByPos(GameDef::MARRY_RING);
    auto stuff = getRingsStuff();
    // One piece of any material is enough for the dot, whatever experience is still lacking. A
    // ring at the highest level stays dark even with a full bag.
    setRed(Ring, ring && ring->getEquipLevel() < getMaxLevel() && std::ranges::any_of(stuff, [](const auto& one) {
                     return the<BagManager>().getItemCount(one.first) > 0;
                 }));
}

// ---- the tie

const ConjugalTieConfig::Level* LoveManager::getConjugaltieData(int step, int level) const {
    const ConjugalTieConfig* row = require<ConjugalTieConfig>().find(step);
    // Levels count from 1 but are stored from 0. In a step of 10 levels, level 1 reads entry 0 and
    // level 10 reads entry 9, while 0 and 11 give null, as does an unknown step. Callers have to
    // test the pointer.
    return row && level >= 1 && level <= int(row->levels.size()) ? &row->levels[std::size_t(level) - 1] : nullptr;
}

std::optional<double> LoveManager::getConjugalTieAttrAddRate(int step) const {
    const ConjugalTieConfig* row = require<ConjugalTieConfig>().find(step);
    // An empty result tells a step that isn't in the table from one whose rate is 0.
    return row ? std::optional(row->addRate) : std::nullopt;
}

bool LoveManager::isMaxLoveStepAndLevel() const {
    // The end is reached when the last level of this step is full and the next step has no first
    // level. At level 10 of 10 the answer is still false while the table holds a further step.
    // Before the first step both numbers are 0, and the first level of step 1 keeps the answer
    // false.
    int levels = int(rowOrNone<ConjugalTieConfig>(_tie.conjugalTieStep).levels.size());
    return _tie.conjugalTieLevel >= levels && !getConjugaltieData(addClamped(_tie.conjugalTieStep, 1), 1);
}

void LoveManager::onGCGetConjugalTieDataRsp(const GCGetConjugalTieDataRsp& tie) {
    _tie = tie;
    checkLoveWidget();
}
void LoveManager::onGCGrowConjugalTieLevelRsp(const GCGrowConjugalTieLevelRsp& tie) {
    // Growing changes only the step and the level. The other fields of _tie keep what the full
    // answer brought.
    _tie.conjugalTieStep = tie.conjugalTieStep;
    _tie.conjugalTieLevel = tie.conjugalTieLevel;
    checkLoveWidget();
}

void LoveManager::checkLoveWidget() {
    // Null before the first level, so a couple without a tie gets no dot. A level that costs
    // nothing is treated as one that can't be grown.
    const auto* now = getConjugaltieData(_tie.conjugalTieStep, _tie.conjugalTieLevel);
    setRed(Tie, isMarry() && now && now->costValue > 0 &&
                    the<RoleManager>().getProp(RoleProp::honeyValue) >= now->costValue);
}

// ---- the flower

LoveFlowerConfig* LoveManager::getLoveFlowerData(int level) const { return require<LoveFlowerConfig>().find(level); }
std::vector<LoveFlowerConfig*> LoveManager::getLoveFlowerData() const { return rowsOf<LoveFlowerConfig>(); }
int LoveManager::getMaxCountGrowByLevel(int level) const { return rowOrNone<LoveFlowerConfig>(level).maxGrowth; }
int LoveManager::getMaxCountQualityByLevel(int level) const { return rowOrNone<LoveFlowerConfig>(level).maxQuality; }

std::vector<ItemAttr> LoveManager::getAddAttrByGrowth(int count) const {
    // Works on a copy, so the values in the table stay as they were loaded. An attribute of 30
    // with a count of 4 gives 120, and a product too large for its type is held at the limit.
    std::vector<ItemAttr> added = items().growAttrList;
    for (ItemAttr& attr : added) attr.value = mulClamped(attr.value, count);
    return added;
}

static LoveManager::ItemUse useOf(ItemId item, int most, int used) {
    // What the level still allows, but no more than the bag holds. With 10 allowed and 7 used, 3
    // are left: a bag of 5 gives 3, a bag of 2 gives 2. If more was used than the level allows,
    // the difference is negative and becomes 0.
    int count = std::clamp(subClamped(most, used), 0, the<BagManager>().getItemCount(item));
    // The item stays shown once the level's share is used up or the bag is empty, and only the dot
    // goes out. It is hidden when no item is set or the level allows none.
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
    // A new level can raise the limits for growth and quality, so items that had no effect before
    // may have one now. That is why the check below looks at them again.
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
    // One item lights the dot; the cost only tells whether this level can be grown at all.
    bool grows = now && now->costValue > 0 && the<BagManager>().getItemCount(getLoveFlowerItemId()) > 0;
    setRed(Flower, isMarry() && (grows || isCanUseTongXinJie().isRed || isCanUseYuanYangSuo().isRed));
}

// ---- red dots

bool LoveManager::getRedRedState(int type) const {
    // The dot of Birth isn't kept in _red but asked from ChildManager each time, so it can't go
    // stale here.
    return type == Birth ? the<ChildManager>().canAbsorbFree() : _red.contains(type);
}

void LoveManager::setRed(int type, bool on) {
    // Without this return every change of the bag would send an event to the screens, even when no
    // dot changed.
    if (on == _red.contains(type)) return;
    if (on) _red.insert(type);
    else _red.erase(type);
    tellRed();
}

// The icon of the day's weddings.
void LoveManager::markWeddings(int rewards) {
    constexpr int Icon = 126109;
    the<RedPointManager>().markIcon(Icon, rewards > 0);
}

void LoveManager::tellRed() const {
    constexpr int Icon = 186;
    // Birth is asked separately because _red never holds it. A change in ChildManager doesn't pass
    // through setRed(), so it has to be told by calling this method directly.
    the<RedPointManager>().markIcon(Icon, !_red.empty() || getRedRedState(Birth));
    the<EventManager>().dispatchEvent(EventName::LOVE_MODULE_CHECK_RED_WIDGET);
}

} // namespace zk
