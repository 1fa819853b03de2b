/*
 * Holds what the client knows of the player's copies: progress, timed activities, towers, the
 * sweep and what one copy screen leaves for the next. Server messages land in the onGC handlers,
 * which write the members that the getters read; several of them end in checkAllRedState, which
 * works the red dots out again. The rules of a type sit in a CopyProcessor; these are built
 * together, on the first scene or the first lookup, and onEnterWorld switches the current one with
 * the scene. Many getters hand out pointers into live maps and table rows, which clear() or a
 * later message may change.
 */
#include "state/copy/CopyManager.h"

#include "base/Numbers.h"
#include "core/ClassRegistry.h"
#include "core/Date.h"
#include "core/InGame.h"
#include "core/Language.h"
#include "core/LoadingManager.h"
#include "core/RedPointManager.h"
#include "core/Spending.h"
#include "core/Tables.h"
#include "events/Copy.h"
#include "protocol/GameEnum.h"
#include "state/battle/GangBattleManager.h"
#include "state/copy/CopyRuneTowerManager.h"
#include "state/copy/CopySceneManager.h"
#include "state/copy/CopyUtil.h"
#include "state/player/FuncManager.h"
#include "state/player/RoleManager.h"
#include "state/world/WorldCfgManager.h"
#include "state/world/WorldManager.h"
#include "tables/CopyChapter.h"

#include <algorithm>
#include <set>

namespace zk {

ZK_SPENDS(CGBuyCopyTimesReq, GCUpdateCopyDataNotify)
ZK_SPENDS(CGAccomplishCopyReq, GCUpdateCopyDataNotify)
ZK_SPENDS(CGDecAccomplishTimeReq, GCUpdateAccomplishCopyNotify)
ZK_SPENDS(CGGetAccomplishRewardReq, GCGetAccomplishRewardRsp)
ZK_SPENDS(CGAccomplishCopyGroupReq, GCAccomplishCopyGroupRsp)
ZK_SPENDS(CGAccomplishTowerCopyReq, GCAccomplishTowerCopyRsp)
ZK_SPENDS(CGGetExpTowerFirstRewardReq, GCGetExpTowerFirstRewardRsp)

ZK_MANAGER(CopyManager)
ZK_IN_GAME(19, [] { the<CopyManager>().checkAllRedState(); })
ZK_STARTUP(CGGetCopyActivityStateReq, GCCopyActivityStateNotify)

namespace {

constexpr std::string_view ProcessorPath = ".module.modules.CopyModule.processor.Processor",
                           UsualProcessor = ".module.modules.CopyModule.processor.BaseProcessor";
// makeProcessors tries the types from 1 to this one for a class of their own, even those that the
// type table doesn't list.
constexpr int LastType = 160;
constexpr int MostTimes = 1000000;  // that anybody enters or buys
constexpr int BeforeScreens = 1000; // who hears of a new scene first

// The rows of a table that are shown, in their order.
template <class Row> std::vector<Row*> shown() {
    // A row whose index is 0 or less is left out. The sort is stable, so rows with the same index
    // stay in table order.
    std::vector<Row*> rows;
    for (auto& [key, row] : require<Row>())
        if (row.index > 0) rows.push_back(&row);
    std::stable_sort(rows.begin(), rows.end(), [](const Row* a, const Row* b) { return a->index < b->index; });
    return rows;
}
// Walks the table by the copyId column instead of the key. The first match wins, and nullptr means
// that no row names the copy.
template <class Row> Row* rowOfCopy(int copyId) {
    for (auto& [key, row] : require<Row>())
        if (row.copyId == copyId) return &row;
    return nullptr;
}

// Of a type that has no rules of its own.
Ref<CopyProcessor> usualProcessor() {
    // Falls back to the plain CopyProcessor when the registry gives nothing, so callers needn't
    // check for null.
    auto usual = ClassRegistry::newInstance<CopyProcessor>(UsualProcessor);
    return usual ? usual : new CopyProcessor;
}

std::int64_t now() { return the<SchedulerCaller>().getServerTime(); }
// Seconds since midnight: 20:30 gives 20 * 3600 + 30 * 60 = 73800.
std::int64_t secondOfDay(const CopyActConfig::Hour& hour) { return hour.hour * 3600LL + hour.minute * 60LL; }

} // namespace

void CopyManager::registerAll(bool isRegister) {
    registerCmd(&CopyManager::onGCUpdateCopyDataNotify, isRegister);
    registerCmd(&CopyManager::onGCCopyActivityStateNotify, isRegister);
    registerCmd(&CopyManager::onGCGetExpTowerInfoRsp, isRegister);
    registerCmd(&CopyManager::onGCGetExpTowerFirstRewardRsp, isRegister);
    registerCmd(&CopyManager::onGCGetPlotTowerInfoRsp, isRegister);
    registerCmd(&CopyManager::onGCGetMiJingInfoRsp, isRegister);
    registerCmd(&CopyManager::onGCAccomplishTowerCopyRsp, isRegister);
    registerCmd(&CopyManager::onGCUpdateAccomplishCopyNotify, isRegister);
    registerCmd(&CopyManager::onGCGetAccomplishRewardRsp, isRegister);
    registerCmd(&CopyManager::onGCCopyRankRsp, isRegister);
    registerCmd(&CopyManager::onGCCopyResultNotify, isRegister);
    registerCmd(&CopyManager::onGCArenaInfoRsp, isRegister);
    registerCmd(&CopyManager::onGCArenaTimesRsp, isRegister);
    registerCmd(&CopyManager::onGCArenaBuyTimesRsp, isRegister);
    addEvent(EventName::WORLD_ENTER_END, &CopyManager::onEnterWorld, isRegister, BeforeScreens);
}

void CopyManager::onUnload() { dropProcessors(); }

// Back to the state before login. _actFuncs is left as it is: those callbacks belong to whoever
// added them, and go by delCopyActFunc.
void CopyManager::clear() {
    dropProcessors();
    _progress.clear(), _actChanges.clear(), _records.clear(), _someInfo.clear(), _prioTitles.clear(),
        _currRewards.clear();
    _expTower = {}, _miJing = {}, _climb = {}, _sweep = {}, _result = {}, _bossRelive = {}, _exit = {};
    _deadTips.clear();
    _leftPvpTower = 0;
    _towerFloor = _curTowerFloor = _arenaTimes = _historyRank = _reliveState = _multiGuide = _bossGuide = 0;
    _towerCopy = _advance = false;
    _showStrategy = true;
}

// ---- rules

// All of them from the first scene on, since their messages come wherever the player is.
void CopyManager::makeProcessors() {
    // _global doubles as the mark that the processors exist. It must therefore be set on each run,
    // if need be with the usual one, and dropProcessors must reset it, or they would not be built
    // again.
    if (_global) return;
    auto make = [](int type) {
        std::string path = std::string(ProcessorPath) + std::to_string(type);
        return ClassRegistry::has(path) ? ClassRegistry::newInstance<CopyProcessor>(path) : Ref<CopyProcessor>();
    };
    _global = make(0);
    if (!_global) _global = usualProcessor();
    _global->load();
    // The set joins the fixed range with the numbers in the type table, so a type above LastType
    // is found as well and one named by both is built once.
    std::set<int> types;
    for (int type = 1; type <= LastType; ++type) types.insert(type);
    for (auto& [type, cfg] : require<CopyTypeConfig>()) types.insert(int(type.number));
    for (int type : types) {
        Ref<CopyProcessor> processor = make(type);
        // A class of its own is enough, even without a table row; the config is null then. A row
        // without a class gets the usual rules. A type with neither has no entry, and
        // getProcessorByType returns nullptr for it.
        if (!processor && getCopyTypeCfg(type)) processor = usualProcessor();
        if (!processor) continue;
        // Type and config are set before load(), which can then read them.
        processor->setCurCopyType(type);
        processor->setCurTypeCfg(getCopyTypeCfg(type));
        processor->load();
        _processors[type] = processor;
    }
}

void CopyManager::dropProcessors() {
    // The map is emptied before the first dispose(). Since _global is still set at that point, a
    // lookup made from within dispose() finds nothing and doesn't build a new set.
    for (auto& [type, processor] : std::exchange(_processors, {})) processor->dispose();
    if (_current) _current->dispose();
    if (_global) _global->dispose();
    _current = _global = nullptr;
}

CopyProcessor* CopyManager::getProcessorByType(int copyType) {
    // The first caller may come before the first scene, so the processors are built here on
    // demand.
    makeProcessors();
    auto found = _processors.find(copyType);
    return found == _processors.end() ? nullptr : found->second.get();
}

void CopyManager::onEnterWorld() {
    // Must come first: the lines below use _global without a check.
    makeProcessors();
    int sceneId = the<WorldManager>().getQuarnel().getWorldId(), type = getCopyType(sceneId);
    WorldConfig* scene = the<WorldCfgManager>().getWorldCfg(sceneId);
    // The old rules hear of the leaving before _current is replaced. On the first scene there is
    // nothing to leave, so neither is called.
    if (_current) {
        _current->onLeaveWorld();
        _global->onLeaveWorld();
    }
    _current = getProcessorByType(type);
    // A type without an entry gets a fresh usual processor for this visit. It isn't put into
    // _processors, so getProcessorByType goes on returning nullptr for that type.
    if (!_current) _current = usualProcessor();
    _current->setCurCopyType(type);
    _current->setCurTypeCfg(getCopyTypeCfg(type));
    if (type != CopyDef::MainScene) _currRewards.clear(); // what the last copy has brought is told outside
    // The rules of the scene's own type come before the global ones, in entering as in leaving.
    _current->onEnterWorld(sceneId, scene);
    _global->onEnterWorld(sceneId, scene);
}

// ---- tables

int CopyManager::getCopyId(int sceneId) const { return RoleManager::copyOf(sceneId); }

CopyConfig* CopyManager::getCopyCfg(int copyId) const {
    // The id is tried as a copy's own first and as a scene's second, so a number that is both
    // means the copy. The result is null when neither fits.
    CopyConfig* own = require<CopyConfig>().find(copyId);
    return own ? own : require<CopyConfig>().find(getCopyId(copyId));
}

int CopyManager::getCopyType(int copyId) const {
    const CopyConfig* copy = getCopyCfg(copyId);
    // A scene that no copy owns counts as the main scene, so callers get a valid type for an
    // unknown id too.
    return copy ? copy->copyType : int(CopyDef::MainScene);
}

int CopyManager::getCopyType() const { return getCopyType(the<RoleManager>().getSceneId()); }
CopyTypeConfig* CopyManager::getCopyTypeCfg(int copyType) const { return require<CopyTypeConfig>().find(copyType); }

std::vector<CopySingleConfig*> CopyManager::getCopySingleConfig() const { return shown<CopySingleConfig>(); }
std::vector<CopyPlotConfig*> CopyManager::getCopyPlotConfig() const { return shown<CopyPlotConfig>(); }
std::vector<CopyVipConfig*> CopyManager::getCopyVipConfig() const { return rowsOf<CopyVipConfig>(); }
std::vector<FlyBossConfig*> CopyManager::getFlyBossConfig() const { return rowsOf<FlyBossConfig>(); }
std::vector<CopyPetConfig*> CopyManager::getPetCfg() const { return shown<CopyPetConfig>(); }
std::vector<CopyGoldConfig*> CopyManager::getGoldCfg() const { return shown<CopyGoldConfig>(); }
std::vector<CopyClimbConfig*> CopyManager::getCopyClimbCfg() const { return rowsOf<CopyClimbConfig>(); }
std::vector<MiJingConfig*> CopyManager::getMiJingCfg() const { return rowsOf<MiJingConfig>(); }
std::vector<CopyTeamConfig*> CopyManager::getCopyTeamconfig() const { return shown<CopyTeamConfig>(); }
std::vector<PvpAwardConfig*> CopyManager::getPVPAutoRewardCfg() const { return rowsOf<PvpAwardConfig>(); }
std::vector<BattleAwardConfig*> CopyManager::getBallteAutoRewardCfg() const { return rowsOf<BattleAwardConfig>(); }
std::vector<SiegeGradeAwardsConfig*> CopyManager::getSiegeAutoRewardCfg() const {
    return rowsOf<SiegeGradeAwardsConfig>();
}
// The settings are read from row 1; the pointer is null if the table lacks it.
Pvp2v4Config* CopyManager::getPvp2v4Cfg() const { return require<Pvp2v4Config>().find(1); }
std::vector<Pvp2v4AwardConfig*> CopyManager::getPvp2v4AwardCfg() const { return rowsOf<Pvp2v4AwardConfig>(); }
EscortPrizeConfig* CopyManager::getEscortprizeconfig(int key) const { return require<EscortPrizeConfig>().find(key); }
CopySingleConfig* CopyManager::getCopySingleCfg(int copyId) const { return rowOfCopy<CopySingleConfig>(copyId); }
CopyTeamConfig* CopyManager::getCopyTeamCfg(int copyId) const { return rowOfCopy<CopyTeamConfig>(copyId); }
MonsterConfig* CopyManager::getMonsterCfg(std::uint32_t monsterId) const {
    return require<MonsterConfig>().find(monsterId);
}
ObjConfig* CopyManager::getObjCfg(std::uint32_t monsterId) const { return the<WorldCfgManager>().getObjCfg(monsterId); }
TowerConfig* CopyManager::getTowerconfig(int floor) const { return require<TowerConfig>().find(floor); }
// The count of rows serves as the highest floor, which holds as long as the floors are numbered
// from 1 without gaps.
int CopyManager::getTowerMaxFloor() const { return int(require<TowerConfig>().size()); }

const BossOtherConfig& CopyManager::getBossSceneOtherCfg() const { return rowOrNone<BossOtherConfig>(); }

BossNewOtherConfig& CopyManager::getBossOtherCfg() const {
    // Static, so that the reference outlives the call. It is one shared object: what a caller
    // writes into it is seen by the next one that finds no row.
    static BossNewOtherConfig none;
    BossNewOtherConfig* row = require<BossNewOtherConfig>().find(1);
    return row ? *row : none;
}

std::vector<CopyConfig*> CopyManager::teamCopies(int secondType) const {
    std::vector<CopyConfig*> copies;
    // The copies come in the order of the team table's index. A row whose copy has no config is
    // passed over.
    for (const CopyTeamConfig* row : getCopyTeamconfig())
        if (CopyConfig* copy = getCopyCfg(row->copyId); copy && copy->secondType == secondType) copies.push_back(copy);
    return copies;
}

int CopyManager::getEquipCopyTotalTime() const {
    std::vector<CopyConfig*> copies = getEquipCopy();
    // The first equipment copy by index speaks for the whole family; without such a copy the
    // answer is 0.
    return copies.empty() ? 0 : copies.front()->times;
}

std::vector<int> CopyManager::getSingleCopyList(int secondType) const {
    std::vector<const CopyConfig*> family;
    for (auto& [id, copy] : require<CopyConfig>())
        if (copy.secondType == secondType && CopyUtil::isSingleCopy(copy.copyType)) family.push_back(&copy);
    // Lowest level first; copies of the same level stay in table order.
    std::stable_sort(family.begin(), family.end(), [](auto* a, auto* b) { return a->level < b->level; });
    std::vector<int> ids;
    for (const CopyConfig* copy : family) ids.push_back(copy->copyId);
    return ids;
}

// ---- progress

void CopyManager::onGCUpdateCopyDataNotify(const GCUpdateCopyDataNotify& notify) {
    // Copies that the message doesn't name keep their progress, so it can carry just the changed
    // ones.
    for (const auto& [id, progress] : notify.copyList) {
        // The old star has to be read before the next line overwrites the record. With 3 stored
        // and 0 sent, star stays 3.
        int star = std::max(progress.star, _progress[id].star);
        CopyProgress& own = _progress[id] = progress;
        own.star = star; // the server may leave it out
        own.times = std::clamp(own.times, 0, MostTimes);
        own.buyTimes = std::clamp(own.buyTimes, 0, MostTimes);
        // For the rune tower the star field carries the floor. setTowerFloor takes the higher
        // value, so a lower one doesn't set the player back.
        if (id == CopyDef::COPY_ID_TOWER) setTowerFloor(star);
    }
    checkAllRedState();
}

CopyProgress* CopyManager::getCopyItem(int copyId) {
    // The id itself comes first, then the copy that owns it as a scene. The lookup adds no entry,
    // unlike operator[], so asking for an unknown copy leaves _progress as it was.
    auto found = _progress.find(copyId);
    if (found == _progress.end()) found = _progress.find(getCopyId(copyId));
    return found == _progress.end() ? nullptr : &found->second;
}

double CopyManager::getSingleCopyState(int copyId) {
    const CopyProgress* progress = getCopyItem(copyId);
    if (!progress || progress->state == CopyDef::StateNotOpen) return 0;
    // Missing entries matter in the open state alone; a copy in a later state reports that state
    // even with none left. The .5 lies below StateOpen, so a test for \"at least open\" fails on
    // it.
    if (progress->state == CopyDef::StateOpen && CopyUtil::isNoCopyTimes(copyId)) return .5;
    return progress->state;
}

void CopyManager::onGCCopyResultNotify(const GCCopyResultNotify& result) {
    // Other results, and copies without a config, leave progress and records untouched.
    if (result.result != 1 || !getCopyCfg(result.copyId)) return;
    CopyProgress& progress = _progress[result.copyId];
    // max keeps a state beyond StatePassed, so winning the copy again doesn't undo it.
    progress.state = std::max(progress.state, int(CopyDef::StatePassed));
    _records.erase(result.copyId); // it may be his now
    the<EventManager>().dispatchEvent(EventName::GUIDE_LISTEN_COPY_DONE_EVENT, result.copyId);
}

void CopyManager::onGCCopyRankRsp(const GCCopyRankRsp& answer) {
    // The first row of the list is kept as the record. An empty list removes the stored one, and
    // getRankHeader then returns an empty text.
    if (answer.rankList.empty()) _records.erase(answer.copyId);
    else _records[answer.copyId] = answer.rankList.front();
}

std::string CopyManager::getRankHeader(int copyId) const {
    auto found = _records.find(copyId);
    return found == _records.end() ? "" : L("copy_record_header", found->second.playerName, found->second.floor);
}

// ---- timed activities

// What the server tells are seconds from now; they are kept as the moment of the next change.
void CopyManager::onGCCopyActivityStateNotify(const GCCopyActivityStateNotify& notify) {
    // The sign tells the two kinds of moment apart. With now at 1000, left = 300 is stored as
    // 1300, when it closes; left = -60 is stored as -1060, when it opens. A zero erases the entry,
    // which reads as closed. The sums are clamped, so a huge value doesn't wrap round and change
    // its sign.
    for (auto [id, left] : notify.copyList) {
        if (left == 0) _actChanges.erase(id);
        else _actChanges[id] = left > 0 ? addClamped(now(), left) : -subClamped(now(), left);
    }
    // Runs over a copy of the map, since a callback may add or remove functions, itself included,
    // while the loop is under way.
    for (auto& [key, function] : std::map(_actFuncs)) function();
}

int CopyManager::getCopyActivityTime(int id) const {
    auto found = _actChanges.find(id);
    if (found == _actChanges.end()) return 0;
    // A closing moment: stored 1300 gives 200 at second 1100, and 0 from 1300 on.
    if (found->second > 0) return clampTo<int>(std::max<std::int64_t>(0, found->second - now()));
    std::int64_t opens = -found->second;
    // An opening moment: stored -1060 gives -60 at second 1000.
    if (now() < opens) return -clampTo<int>(opens - now());
    // From the opening on, the length in the table takes over, so no new message is needed. With
    // 1060 as the opening and a time of 600, second 1100 gives 1060 + 600 - 1100 = 560. Without a
    // row it counts as closed.
    const CopyActConfig* act = require<CopyActConfig>().find(id); // it has opened since
    return act ? clampTo<int>(std::max<std::int64_t>(0, opens + act->time - now())) : 0;
}

std::map<int, int> CopyManager::getCopyActTimeMap() const {
    std::map<int, int> times;
    // Activities at 0 are left out, so an id in the map is either open or still to open.
    for (const auto& [id, change] : _actChanges)
        if (int time = getCopyActivityTime(id)) times[id] = time;
    return times;
}

Table<CopyActConfig>& CopyManager::getCopyActCfg() const { return require<CopyActConfig>(); }

std::vector<CopyManager::NextAct> CopyManager::actsFromNow() const {
    std::vector<NextAct> acts;
    Date today;
    int second = today.getHour() * 3600 + today.getMinute() * 60 + today.getSeconds();
    // An activity with several opening hours gives one entry for each that is still ahead. The
    // comparison is strict: at 20:00:00 one that starts at 20:00 no longer counts.
    for (auto& [id, act] : require<CopyActConfig>())
        for (const auto& hour : act.openTime)
            if (secondOfDay(hour) > second && the<GangBattleManager>().isHeldToday(int(id.number)))
                acts.push_back({int(id.number), hour});
    // Earliest start first. Those that start together stay in table order, which settles who comes
    // first in getNextActInfo and who second in getNextAct2Info.
    std::stable_sort(acts.begin(), acts.end(),
                     [](const NextAct& a, const NextAct& b) { return secondOfDay(a.time) < secondOfDay(b.time); });
    return acts;
}

std::optional<CopyManager::NextAct> CopyManager::getNextActInfo() const {
    std::vector<NextAct> acts = actsFromNow();
    return acts.empty() ? std::nullopt : std::optional(acts[0]);
}

std::optional<CopyManager::NextAct> CopyManager::getNextAct2Info() const {
    std::vector<NextAct> acts = actsFromNow();
    // With starts at 20:00 and 20:00 the second entry is returned; with 20:00 and 21:30 nothing
    // is. A third at the same time isn't reported.
    return acts.size() > 1 && secondOfDay(acts[0].time) == secondOfDay(acts[1].time) ? std::optional(acts[1])
                                                                                     : std::nullopt;
}

void CopyManager::addCopyActFunc(std::string_view key, Callback<void()> function) {
    // A second function under the same key replaces the first, so a screen that registers again
    // isn't called twice.
    _actFuncs.insert_or_assign(std::string(key), std::move(function));
}
void CopyManager::delCopyActFunc(std::string_view key) {
    // An unknown key is ignored, so removing twice does no harm.
    if (auto found = _actFuncs.find(key); found != _actFuncs.end()) _actFuncs.erase(found);
}

// ---- towers

void CopyManager::onGCGetExpTowerInfoRsp(const GCGetExpTowerInfoRsp& answer) {
    _expTower.expCopyMaxWaveDaily = answer.expCopyMaxWaveDaily;
    _expTower.expCopyMaxWaveHistory = answer.expCopyMaxWaveHistory;
    _expTower.expCopyFirstRewardFlag = answer.expCopyFirstRewardFlag;
    // The message brings three numbers; the rest of _expTower is derived from them and the tables,
    // and must be worked out again after they change.
    updateExpTower();
    checkAllRedState();
}

void CopyManager::onGCGetPlotTowerInfoRsp(const GCGetPlotTowerInfoRsp& answer) {
    _climb = answer;
    checkAllRedState();
}

void CopyManager::onGCGetExpTowerFirstRewardRsp(const GCGetExpTowerFirstRewardRsp& answer) {
    // The flag is the last wave whose first prize has been paid, so the next prize is looked for
    // from the wave after it.
    _expTower.expCopyFirstRewardFlag = answer.wave;
    updateExpTower();
    checkAllRedState();
}

void CopyManager::updateExpTower() {
    const WorldConfig* scene = the<WorldCfgManager>().getWorldCfg(CopyDef::COPY_ID_EXP_TOWER);
    _expTower.maxWave = scene ? scene->maxwave : 0;
    // With rows for waves 10, 20 and 30 and a flag of 10, the search starts at 11 and finds 20.
    // With a flag of 30 it finds none and gives 0.
    _expTower.expCurFirstWave = getExpCopyNextFirstRewardWave(addClamped(_expTower.expCopyFirstRewardFlag, 1));
    // The list is built anew on each update; without the clear its rows would pile up.
    _expTower.showList.clear();
    for (auto& [wave, row] : require<ExpTowerConfig>())
        _expTower.showList.push_back({int(wave.number), row.image, row.title, row.firstReward});
}

int CopyManager::getExpCopyNextFirstRewardWave(int wave) const {
    // Returns the first key that reaches the wave, so it relies on the table being walked in
    // rising order.
    for (auto& [key, row] : require<ExpTowerConfig>())
        if (key.number >= wave) return int(key.number);
    return 0;
}

std::vector<Reward> CopyManager::getExpCopyNextFirstReward(int wave) const {
    const ExpTowerConfig* row = require<ExpTowerConfig>().find(getExpCopyNextFirstRewardWave(wave));
    return row ? row->firstReward : std::vector<Reward>();
}

std::vector<Reward> CopyManager::getExpCopyRewardItems(int from, int to) const {
    std::vector<Reward> rewards;
    const CopyConfig* copy = getCopyCfg(CopyDef::COPY_ID_EXP_TOWER);
    if (!copy) return rewards;
    // `from` is excluded and `to` included: 5 and 8 give the rewards of waves 6, 7 and 8, and
    // equal bounds give none.
    for (const auto& [wave, items] : copy->waveReward)
        if (wave > from && wave <= to) rewards.insert(rewards.end(), items.begin(), items.end());
    return CopyUtil::mergeSortItem(rewards);
}

void CopyManager::onGCAccomplishTowerCopyRsp(const GCAccomplishTowerCopyRsp& answer) {
    // One message serves three towers, and copyType says whose daily number has moved. For another
    // type no number changes.
    if (answer.copyType == CopyDef::PlotBoss) _climb.towerCopyDailyNum = answer.dailyNum;
    else if (answer.copyType == CopyDef::ExpTower) _expTower.expCopyMaxWaveDaily = answer.dailyNum;
    else if (answer.copyType == CopyDef::MiJing) _miJing.nimbusCopyDailyNum = answer.dailyNum;
    checkAllRedState();
}

std::pair<ItemId, int> CopyManager::getClimbNextTitleInfo(int num) const {
    std::vector<CopyClimbConfig*> floors = getCopyClimbCfg();
    // num floors are behind the player and the list counts from 0, so the search begins at floor
    // num + 1. With num = 3 and the next title at index 4, the result is floor 5. A negative num
    // counts as 0; with no title ahead both values are 0.
    for (std::size_t i = std::size_t(std::max(0, num)); i < floors.size(); ++i)
        if (floors[i]->titleReward) return {floors[i]->titleReward, int(i) + 1};
    return {};
}

// ---- between the screens

int CopyManager::getPriorityTitle(const PlayerId& playerId) const {
    auto found = _prioTitles.find(playerId);
    // 0 stands for a player without a title.
    return found == _prioTitles.end() ? 0 : found->second;
}

void CopyManager::setCopyResultData(std::optional<GCCopyResultNotify> record, int copyType) {
    // The old result goes first, so a call without a record just clears it.
    _result.reset();
    if (!record) return;
    // The config is looked up before the record is moved away in the next line. An unknown copy
    // gets secondType 0.
    const CopyConfig* copy = getCopyCfg(record->copyId);
    _result = Result{std::move(*record), copyType, copy ? copy->secondType : 0};
}

SomeCopyInfo* CopyManager::getSomeCopyInfo(int copyType) {
    auto found = _someInfo.find(copyType);
    return found == _someInfo.end() ? nullptr : &found->second;
}

SomeCopyInfo* CopyManager::setSomeCopyInfo(int copyType, std::optional<SomeCopyInfo> info) {
    // Called without info, this only forgets the type. The pointer returned otherwise stays valid
    // until the type is set again or clear() runs, as a std::map doesn't move its entries.
    _someInfo.erase(copyType);
    return info ? &(_someInfo[copyType] = std::move(*info)) : nullptr;
}

std::vector<StrongerWay> CopyManager::getBeStrongInfo() const {
    constexpr int Forge = 9004, ExpCopies = 9005;
    return {{"#main2plist/icon_162.png", L("copy_stronger_forge"), Forge},
            {"#main2plist/icon_8.png", L("copy_stronger_exp"), ExpCopies}};
}

// ---- entering and leaving

void CopyManager::setExitBtnState(bool show, std::string label, Callback<void()> onClick) {
    the<EventManager>().dispatchEvent(EventName::COPY_EXIT_BTN,
                                      CopyExitBtnEvent{show, std::move(label), std::move(onClick)});
}
void CopyManager::showExitBtn(bool show, int seconds) {
    the<EventManager>().dispatchEvent(EventName::COPY_EXIT_TIME, CopyExitTimeEvent{show, seconds});
}
void CopyManager::showActLeftTime(bool show) {
    the<EventManager>().dispatchEvent(EventName::COPY_ACT_LEFT_TIME, ShowEvent{show});
}

void CopyManager::leave() {
    // A function from setExitFunc goes before the other ways out. It isn't dropped after use: it
    // stays until setExitFunc is called again or clear() runs.
    if (_exit) return _exit();
    // Inside a copy its own rules decide where to go; outside one, or before the first scene, the
    // player goes to RoastID.
    if (_current && _current->getCurCopyId()) _current->toNextScene();
    else the<WorldManager>().enterWorld({.worldId = CopyDef::RoastID});
}

bool CopyManager::canJoinTeamCopy() const {
    // Scenes without a copy come out as MainScene, so one can join a team from them as well.
    int type = getCopyType();
    return type == CopyDef::MainScene || type == CopyDef::Hangup || type == CopyDef::GangScene || type == CopyDef::Home;
}

// The dots of the halls' tabs and buttons, and of what leads there.
void CopyManager::checkAllRedState() {
    constexpr int Rune = 124, Solo = 125, Team = 126, Pet = 130, Gold = 131, TeamExp = 132, Equip = 133;
    constexpr int RuneTab = 34, AdvanceTab = 35, ExpTab = 36, PlotTab = 37, ClimbTab = 38, VipTab = 39;
    // True when at least one row's copy is open and ready. The .5 of a copy without entries left
    // fails the first test, so it lights no dot.
    auto canEnter = [this](const auto& rows) {
        return std::any_of(rows.begin(), rows.end(), [this](auto* row) {
            return getSingleCopyState(row->copyId) >= int(CopyDef::StateOpen) && CopyUtil::isReady(row->copyId);
        });
    };
    // The player's record may not be there yet; the dot then stays dark. The index is tested here,
    // as getFlyBossConfig doesn't go through shown().
    const PlayerRecord* human = the<RoleManager>().getHumanData();
    bool flyBoss = human && std::ranges::any_of(getFlyBossConfig(), [human](const FlyBossConfig* row) {
                       return row->index && human->getFlyStep() >= row->flyLevel && human->getLevel() >= row->level &&
                              CopyUtil::getCopyTimes(row->copyId) > 0;
                   });
    const auto& tower = the<CopyRuneTowerManager>().getTowerData();
    bool rune = tower && tower->copyRubbleTowerRewardFloor > 0, pet = canEnter(getPetCfg()),
         gold = canEnter(getGoldCfg()), teamExp = canEnter(getExpCopy()), equip = canEnter(getEquipCopy()),
         advance = canEnter(getCopySingleConfig()), plot = canEnter(getCopyPlotConfig()),
         vip = canEnter(getCopyVipConfig()), climb = _climb.towerCopyHistoryNum > _climb.towerCopyDailyNum;
    // Chapters keep their progress in the same map as copies, under the chapter's number. One with
    // a reward waiting lights the plot dot even if no plot copy can be entered.
    for (auto& [id, chapter] : require<CopyChapterConfig>()) {
        const CopyProgress* progress = getCopyItem(int(id.number));
        plot |= progress && progress->state == CopyDef::StateReward;
    }
    // Lit while today's wave is behind the best one, or while a first prize lies within reach.
    // With rows 10, 20 and 30, best = 25 and flag = 10, the prize wave is 20 and the dot is on; at
    // flag 20 it is 30 and this half goes dark. The test for prize > 0 matters: 0 means none is
    // left, and it would otherwise pass as reached.
    int best = _expTower.expCopyMaxWaveHistory,
        prize = getExpCopyNextFirstRewardWave(addClamped(_expTower.expCopyFirstRewardFlag, 1));
    bool exp = best > _expTower.expCopyMaxWaveDaily || (prize > 0 && prize <= best);
    // Solo and Team gather the dots below them, so a new dot in either group has to be added to
    // its union too. False states are listed as well, which is how a dot goes out.
    const std::pair<int, bool> states[] = {
        {Rune, rune},
        {Pet, pet},
        {Gold, gold},
        {Solo, rune || pet || gold},
        {TeamExp, teamExp},
        {Equip, equip},
        {Team, teamExp || equip},
        {RuneTab, rune},
        {AdvanceTab, advance},
        {ExpTab, exp},
        {PlotTab, plot},
        {ClimbTab, climb},
        {VipTab, vip},
        {ENUM::STATUS_ID::SINGLEFLYBOSS, flyBoss},
    };
    for (auto [redId, state] : states) the<RedPointManager>().setRedState(redId, state);

    // The same states go to the function list under ids of its own, separate from the red point
    // ids above.
    constexpr int PetFunction = 76, ClimbFunction = 78, EquipFunction = 80, TeamExpFunction = 482;
    for (auto [funcId, state] : std::initializer_list<std::pair<int, bool>>{
             {PetFunction, pet}, {ClimbFunction, climb}, {EquipFunction, equip}, {TeamExpFunction, teamExp}})
        the<FuncManager>().setFunRedState(funcId, state);
    constexpr int HallIcon = 8, EquipIcon = 1011, StoryIcon = 116, ActivitiesIcon = 6;
    // One state may mark several icons: equip counts for the hall and for its own icon, rune for
    // the hall and the story.
    the<RedPointManager>().markIcon(HallIcon, rune || pet || gold || teamExp || equip);
    the<RedPointManager>().markIcon(EquipIcon, equip);
    the<RedPointManager>().markIcon(StoryIcon, rune || advance || exp || plot || climb || vip);
    the<RedPointManager>().markIcon(ActivitiesIcon, flyBoss);
}

} // namespace zk
