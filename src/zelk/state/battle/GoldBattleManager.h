#pragma once
#include "core/Processable.h"
#include "protocol/GoldBattle.h"
#include "tables/Contests.h"

namespace zk {

struct GoldBattleData : GCCrossPVPGetDataRsp {
    std::int64_t selfBetCount = 0;              // bound gold bet on the player
    std::optional<GoldBattleRival> rivalInfo{}; // whom he fights in this round
};

// The championship, as the server told it last.
class GoldBattleManager : public BaseManager {
public:
    static constexpr int ServersFunction = 388; // closed: this server doesn't take part

    void registerAll(bool isRegister) override;
    void clear() override { _data = {}, _hasTried = false; }

    GoldBattleData& getBattleData() { return _data; } // one record, which changes in place
    void reqBattleData() { request(CGCrossPVPGetDataReq{}); }
    void askForIcon();
    std::vector<CrossPvpBattleConfig*> getBattleListConfig() const; // war zones
    const CrossPvpBattleConfig* getBattleListConfig(int battleId) const;
    const CrossPvpRoundConfig* getBattleRoundConfig(int round) const; // nothing for none
    std::int64_t getChampionRewardByBattleId(int battleId) const;     // gold
    std::string getChampionNameByBattleId(int battleId) const;        // of the last one, "" for none
    static std::int64_t getGoldCount(const std::vector<Reward>& rewards);
    static std::int64_t getHonourScore(const std::vector<Reward>& rewards);
    bool isSelfRoundOver() const { return _data.playerRound > _data.battleInfo.round || isOut(); } // he has fought
    double getPhaseTime() const; // seconds left, as the clock goes
    std::string getTimeDesc() const { return getTimeDesc(getPhaseTime()); }
    static std::string getTimeDesc(double seconds);
    double getFinalTime() const; // seconds until the last round is fought, 0 once it has begun
    double getEndTime() const;   // until it has been fought, and the championship is over

    bool isRoundOn() const;                                       // it is prepared or fought
    bool isOut() const { return _data.roundState == NoOpponent; } // he fights no more in this championship
    bool isInRound() const;                                       // the player has a duel in the present round
    bool knowsRival() const;                                      // who is known from the last sixteen on
    // The round by which the bracket is judged: once all is over it is one past the final.
    int getBattleRound() const;
    int getMaxRound() const;
    void openBattleModule();
    void checkAndEnterBattleScene(); // back into a duel that he has left

private:
    enum { NoOpponent = 2 };
    void forgetRival() { _data.rivalInfo.reset(), _data.selfBetCount = 0; }
    void onGCCrossPVPGetDataRsp(const GCCrossPVPGetDataRsp& answer);
    void onGCCrossPVPGetGameRsp(const GCCrossPVPGetGameRsp& game);
    void onGCCrossPVPUpdateNotify(const GCCrossPVPUpdateNotify& notify);
    void onGCCrossPVPUpdateLifeNotify(const GCCrossPVPUpdateLifeNotify& notify);
    void onGCCrossPVPSignUpRsp(const GCCrossPVPSignUpRsp& signedUp);
    void onGCCrossPVPBuyLifeRsp(const GCCrossPVPBuyLifeRsp& bought) { _data.lifeCount = bought.lifeCount; }
    void onGCCrossPVPBetRsp(const GCCrossPVPBetRsp& bet) { _data.betList[bet.round] = {bet.playerId, bet.betType}; }

    GoldBattleData _data;
    double _toldAt = 0;     // when the time left in the phase came
    bool _hasTried = false; // a duel on trial has been offered
};

} // namespace zk
