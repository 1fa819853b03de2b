#pragma once
#include "core/Tables.h"
#include "events/World.h"
#include "protocol/Arena.h"
#include "protocol/Copy.h"
#include "protocol/CopyDef.h"
#include "protocol/Tower.h"
#include "state/copy/CopyProcessor.h"
#include "tables/Battle.h"
#include "tables/Boss.h"
#include "tables/Copy.h"
#include "tables/Link.h"
#include "tables/Monster.h"

#include <optional>

namespace zk {

// How far the player is in the experience tower.
struct ExpTempData {
    struct Row {
        int wave = 0;
        std::string image{};
        std::string title{};
        std::vector<Reward> firstReward{};
    };
    int expCopyMaxWaveDaily = 0, expCopyMaxWaveHistory = 0, expCopyFirstRewardFlag = 0;
    int expCurFirstWave = 0; // next wave that pays for the first time
    int maxWave = 0;
    std::vector<Row> showList{};
};
using MiJingData = GCGetMiJingInfoRsp; // in the secret realm
// What the panels inside a copy keep about its course.
struct SomeCopyInfo {
    std::vector<Reward> rewardItems{};
    int curWave = 0, oldWave = 0, curStorey = 0, cantoId = 0, nextCopyId = 0;
};
struct CopyBossRelive {
    struct Boss {
        int sceneId = 0;
        std::uint32_t monsterId = 0;
        std::int64_t reliveTime = 0;
    };
    std::int64_t startTime = 0;
    std::vector<Boss> bossReliveDataList{};
};

// Copies: what they are, how far the player is with them, and which timed activities run. Wherever a copy's id is asked
// for, a scene's id means the copy that owns it. Records are live: callers write into them.
class CopyManager : public BaseManager {
public:
    void registerAll(bool isRegister) override;
    void onUnload() override;
    void clear() override;

    // The rules of the types of copies.
    CopyProcessor* getCurProcessor() { return _current.get(); } // of the player's scene; nothing before the first
    CopyProcessor* getProcessor0() { return _global.get(); }    // told of every scene
    CopyProcessor* getProcessorByType(int copyType);            // nothing for a type without one

    // What the tables tell.
    CopyConfig* getCopyCfg(int copyId) const;
    int getCopyId(int sceneId) const; // that owns a scene, 0 for none
    int getCopyType(int copyId) const;
    int getCopyType() const; // of the player's scene
    int getCopyTypeBySceneId(int sceneId) const { return getCopyType(sceneId); }
    CopyTypeConfig* getCopyTypeCfg(int copyType) const;
    std::vector<CopySingleConfig*> getCopySingleConfig() const;
    std::vector<CopyPlotConfig*> getCopyPlotConfig() const;
    std::vector<CopyVipConfig*> getCopyVipConfig() const;
    std::vector<FlyBossConfig*> getFlyBossConfig() const;
    std::vector<CopyPetConfig*> getPetCfg() const;
    std::vector<CopyGoldConfig*> getGoldCfg() const;
    std::vector<CopyClimbConfig*> getCopyClimbCfg() const; // the place is the floor
    std::vector<MiJingConfig*> getMiJingCfg() const;       // and here the storey
    std::vector<CopyTeamConfig*> getCopyTeamconfig() const;
    std::vector<CopyConfig*> getEquipCopy() const { return teamCopies(CopyDef::sec_equip); }
    std::vector<CopyConfig*> getExpCopy() const { return teamCopies(CopyDef::sec_exp); }
    std::vector<CopyConfig*> getMoneyCopy() const { return teamCopies(CopyDef::sec_money); }
    int getEquipCopyTotalTime() const;                        // runs a day that drop equipment
    std::vector<int> getSingleCopyList(int secondType) const; // a family's copies, easiest first
    CopySingleConfig* getCopySingleCfg(int copyId) const;
    CopyTeamConfig* getCopyTeamCfg(int copyId) const;
    MonsterConfig* getMonsterCfg(std::uint32_t monsterId) const;
    ObjConfig* getObjCfg(std::uint32_t monsterId) const;
    BossNewOtherConfig& getBossOtherCfg() const;
    const BossOtherConfig& getBossSceneOtherCfg() const; // fatigue, buffs and keys of boss scenes

    // How far the player is.
    CopyProgress* getCopyItem(int copyId); // nothing is as good as not open
    // 0 not open, 0.5 open without entries left, 1 open, then as CopyDef::State.
    double getSingleCopyState(int copyId);
    std::string getRankHeader(int copyId) const; // the best record, empty for none

    // Timed activities, in seconds: above 0 one stays open, below 0 until it opens, 0 closed.
    int getCopyActivityTime(int id) const;
    std::map<int, int> getCopyActTimeMap() const;
    Table<CopyActConfig>& getCopyActCfg() const;
    struct NextAct {
        int copyId = 0;
        CopyActConfig::Hour time;
    };
    std::optional<NextAct> getNextActInfo() const;                        // the next one of the day
    std::optional<NextAct> getNextAct2Info() const;                       // another that starts with it
    void addCopyActFunc(std::string_view key, Callback<void()> function); // called when their times change
    void delCopyActFunc(std::string_view key);

    // Towers.
    ExpTempData& getExpTempData() { return _expTower; }
    int getExpCopyNextFirstRewardWave(int wave) const; // that or a later one, 0 for none
    std::vector<Reward> getExpCopyNextFirstReward(int wave) const;
    std::vector<Reward> getExpCopyRewardItems(int from, int to) const; // of the waves after `from`
    MiJingData& getMiJingData() { return _miJing; }
    GCGetPlotTowerInfoRsp& getPlotTowerData() { return _climb; }
    std::pair<ItemId, int> getClimbNextTitleInfo(int num) const; // the next title and its floor, 0 for none
    TowerConfig* getTowerconfig(int floor) const;
    int getTowerMaxFloor() const;
    int getTowerFloor() const { return _towerFloor; } // the best one, 0 before the first
    void setTowerFloor(int floor) { _towerFloor = std::max(_towerFloor, floor); }
    int getCurTowerFloor() const { return _curTowerFloor; }
    void setCurTowerFloor(int floor) { _curTowerFloor = floor; }
    bool isTowerCopy() const { return _towerCopy; }
    void setTowerCopy(bool on) { _towerCopy = on; }

    // The one sweep that runs or waits to be claimed.
    int getAccomplishCopyId() const { return _sweep.copyId; }
    std::int64_t getAccomplishCopyEndTime() const { return _sweep.endTime; }
    void onUpdateAccomplishCopyNotify() { _sweep = {}; }
    bool getCopyAdvanceState() const { return _advance; }
    void setCopyAdvanceState(bool on) { _advance = on; }
    template <class Message> void request(const Message& message) { the<MsgManager>().request(message); }

    // Battles.
    int getArenaTimes() const { return _arenaTimes; }
    int getHistoryRank() const { return _historyRank; }
    void setHistoryRank(int rank) { _historyRank = rank; }
    std::vector<PvpAwardConfig*> getPVPAutoRewardCfg() const;
    std::vector<BattleAwardConfig*> getBallteAutoRewardCfg() const;
    std::vector<SiegeGradeAwardsConfig*> getSiegeAutoRewardCfg() const;
    Pvp2v4Config* getPvp2v4Cfg() const;
    std::vector<Pvp2v4AwardConfig*> getPvp2v4AwardCfg() const;
    std::map<PlayerId, int>& getPrioTitle() { return _prioTitles; } // camp titles of the battlefield
    void setPrioTitle(std::map<PlayerId, int> titles = {}) { _prioTitles = std::move(titles); }
    int getPriorityTitle(const PlayerId& playerId) const;
    double getLeavePVPTowerSceneTime() const { return _leftPvpTower; }
    void setLeavePVPTowerSceneTime(double seconds) { _leftPvpTower = seconds; }
    bool isGangBattleFirstShowStrategy() const { return _showStrategy; }
    void setGangBattleFirstShowStrategy(bool on) { _showStrategy = on; }
    int getEscortPrizeKey() const { return 40; }
    EscortPrizeConfig* getEscortprizeconfig(int key) const;

    // What one copy screen leaves for another.
    struct Result {
        GCCopyResultNotify record;
        int copyType = 0, secondType = 0;
    };
    void setCopyResultData(std::optional<GCCopyResultNotify> record = {}, int copyType = 0);
    const std::optional<Result>& getCopyResultData() const { return _result; }
    void setCopyCurrRewards(std::vector<Reward> rewards = {}) { _currRewards = std::move(rewards); }
    std::vector<Reward>& getCopyCurrRewards() { return _currRewards; }
    SomeCopyInfo* getSomeCopyInfo(int copyType);
    SomeCopyInfo* setSomeCopyInfo(int copyType, std::optional<SomeCopyInfo> info = {});
    int getReliveState() const { return _reliveState; } // 3: the totem revives in place
    void setReliveState(int state) { _reliveState = state; }
    const std::string& getDeadExtraTxt() const { return _deadTips; }
    void setDeadTips(std::string text) { _deadTips = std::move(text); }
    std::vector<StrongerWay> getBeStrongInfo() const; // two, for who has lost
    CopyBossRelive& getBossReliveData() { return _bossRelive; }
    void setMultiCopyGuideScene(int copyId) { _multiGuide = copyId; }
    int getMultiCopyGuideScene() const { return _multiGuide; }
    void setWorldBossGuideScene(int copyId) { _bossGuide = copyId; }
    int getWorldBossGuideScene() const { return _bossGuide; }

    // Entering and leaving. The buttons themselves belong to the screens, which hear COPY_EXIT_BTN and the like.
    void setExitBtnState(bool show, std::string label = {}, Callback<void()> onClick = {});
    void showExitBtn(bool show, int seconds = 0);
    void showActLeftTime(bool show);
    void setExitFunc(Callback<void()> function = {}) { _exit = std::move(function); } // another way out
    void leave();
    std::string getTitleBtnImg() const { return "#main2plist/zhujiemian_zi_renwubai.png"; }
    bool canJoinTeamCopy() const;
    void checkAllRedState();

private:
    void onGCUpdateCopyDataNotify(const GCUpdateCopyDataNotify& notify);
    void onGCCopyActivityStateNotify(const GCCopyActivityStateNotify& notify);
    void onGCGetExpTowerInfoRsp(const GCGetExpTowerInfoRsp& answer);
    void onGCGetExpTowerFirstRewardRsp(const GCGetExpTowerFirstRewardRsp& answer);
    void onGCGetPlotTowerInfoRsp(const GCGetPlotTowerInfoRsp& answer);
    void onGCGetMiJingInfoRsp(const GCGetMiJingInfoRsp& answer) { _miJing = answer; }
    void onGCAccomplishTowerCopyRsp(const GCAccomplishTowerCopyRsp& answer);
    void onGCUpdateAccomplishCopyNotify(const GCUpdateAccomplishCopyNotify& notify) { _sweep = notify; }
    void onGCGetAccomplishRewardRsp(const GCGetAccomplishRewardRsp& answer) {
        if (answer.copyId == _sweep.copyId) _sweep = {};
    }
    void onGCCopyRankRsp(const GCCopyRankRsp& answer);
    void onGCCopyResultNotify(const GCCopyResultNotify& result);
    void onGCArenaInfoRsp(const GCArenaInfoRsp& answer) {
        _arenaTimes = answer.times, _historyRank = answer.historyRank;
    }
    void onGCArenaTimesRsp(const GCArenaTimesRsp& answer) { _arenaTimes = answer.times; }
    void onGCArenaBuyTimesRsp(const GCArenaBuyTimesRsp& answer) { _arenaTimes = answer.times; }
    void onEnterWorld();
    void makeProcessors();
    void dropProcessors();
    void updateExpTower();
    std::vector<CopyConfig*> teamCopies(int secondType) const;
    std::vector<NextAct> actsFromNow() const;

    std::map<int, Ref<CopyProcessor>> _processors; // by copy type
    Ref<CopyProcessor> _current, _global;
    std::map<int, CopyProgress> _progress;
    std::map<int, std::int64_t> _actChanges; // the second at which an activity closes, below 0 at which it opens
    std::map<std::string, Callback<void()>, std::less<>> _actFuncs;
    std::map<int, CopyRankRow> _records;
    std::map<int, SomeCopyInfo> _someInfo;
    std::map<PlayerId, int> _prioTitles;
    ExpTempData _expTower;
    MiJingData _miJing;
    GCGetPlotTowerInfoRsp _climb;
    GCUpdateAccomplishCopyNotify _sweep;
    std::optional<Result> _result;
    std::vector<Reward> _currRewards;
    CopyBossRelive _bossRelive;
    Callback<void()> _exit;
    std::string _deadTips;
    double _leftPvpTower = 0;
    int _towerFloor = 0, _curTowerFloor = 0, _arenaTimes = 0, _historyRank = 0, _reliveState = 0, _multiGuide = 0,
        _bossGuide = 0;
    bool _towerCopy = false, _advance = false, _showStrategy = true;
};

} // namespace zk
