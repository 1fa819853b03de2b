#pragma once
#include "core/Processable.h"
#include "protocol/PeakBattle.h"
#include "tables/Contests.h"

namespace zk {

struct PeakBattleConfig;

// The peak battle of three against three.
class PeakBattleManager : public BaseManager {
public:
    // All that is known of it: its phase, the player's season and his team.
    struct Data : GCCross3v3StateRsp, GCGetCross3v3PlayerDataRsp {
        PeakPlayerMap gangMap{}, friendMap{}; // who could be invited
        PeakPlayerMap playerMap{};            // his team, himself included
        int season = 0;
        int playerCount() const { return int(playerMap.size()); }
        int leftEnterCount = 0, leftBuyCount = 0; // today, as its screen reckons them
        std::int64_t selfResCount = 0;            // resources that he still holds
    };

    void registerAll(bool isRegister) override;
    void clear() override { _data = {}, _nextEnterTime = 0, _invited.clear(); }

    Data& getBattleData() { return _data; } // one record, which changes in place
    const PeakBattleConfig& getBattleCfg() const;
    std::vector<PeakSegmentConfig*> getSegmentCfg() const; // by rising score
    const PeakSegmentConfig* getSegment(int score) const;  // to which a score belongs
    std::int64_t getSelfResCount() const { return _data.selfResCount; }
    // Nobody is invited again at once.
    bool isCdTiming(const PlayerId& playerId) const;
    void addCdTime(const PlayerId& playerId, double seconds);

    void askForIcon(); // whether a prize of the season waits

    std::int64_t getNextEnterTime() const; // when he may go into one again, 0 for at once
    void updateNextEnterTime();            // he has left one

private:
    template <class Change> void onTeam(const Change& change) { _data.playerMap = change.playerDataMap; }
    void onGCCross3v3StateRsp(const GCCross3v3StateRsp& state) { static_cast<GCCross3v3StateRsp&>(_data) = state; }
    void onGCGetCross3v3SignUpDataRsp(const GCGetCross3v3SignUpDataRsp& all);
    void onGCGetCross3v3PlayerDataRsp(const GCGetCross3v3PlayerDataRsp& own) {
        static_cast<GCGetCross3v3PlayerDataRsp&>(_data) = own;
        checkRewards();
    }
    void onGCCross3v3UpdatePlayerNotify(const GCCross3v3UpdatePlayerNotify& change);
    void onGCCross3v3AddPlayerListNotify(const GCCross3v3AddPlayerListNotify& more);
    void onGCCross3v3ChangeAwakeNofity(const GCCross3v3ChangeAwakeNofity& change);
    void onGCCross3v3BattleStartNotify(const GCCross3v3BattleStartNotify& start) {
        _data.matchSuccess = start.matchSuccess;
    }
    void onGCCross3v3TakeRewardRsp(const GCCross3v3TakeRewardRsp& claimed) {
        _data.segRewardState[claimed.rewardIndex] = true;
        checkRewards();
    }
    void onGCCross3v3PlayerResDataRsp(const GCCross3v3PlayerResDataRsp& resources);

    void checkRewards() const; // the red dot for those that can be claimed

    Data _data;
    std::int64_t _nextEnterTime = 0;
    std::map<PlayerId, double> _invited; // until when
};

} // namespace zk
