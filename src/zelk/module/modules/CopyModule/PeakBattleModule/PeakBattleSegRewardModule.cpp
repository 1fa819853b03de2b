/*
 * Fills the shared season screen with the data of the peak battle. The base class draws and
 * handles the taps; here the player's record and the segment config are turned into what it draws,
 * and a claim into a request. An answer with the player's data makes the base class call season()
 * again and redraw.
 */
#include "core/Language.h"
#include "core/Spending.h"
#include "events/Net.h"
#include "module/modules/CopyModule/SeasonRewards.h"
#include "state/battle/PeakBattleManager.h"

namespace zk {

ZK_SPENDS(CGCross3v3TakeRewardReq, GCCross3v3TakeRewardRsp)

namespace {

// The segments that a player reaches in a season of the peak battle, and their prizes.
class PeakBattleSegReward : public SeasonRewards {
protected:
    void registerAll(bool isRegister) override {
        SeasonRewards::registerAll(isRegister);
        registerCmd(&PeakBattleSegReward::onSeason<GCGetCross3v3PlayerDataRsp>, isRegister);
        // After a reconnect the record is asked for afresh; its answer comes in through onSeason
        // and replaces what the screen shows.
        addEvent(EventName::NET_RECONNECT_SUCCESS, &PeakBattleSegReward::ask, isRegister);
    }
    Season season() const override {
        auto& battle = the<PeakBattleManager>();
        const GCGetCross3v3PlayerDataRsp& own = battle.getBattleData();
        Season now{.heading = L("peakbattle_wodedianfengduanwei"), .score = own.segScore, .taken = own.segRewardState};
        for (const SeasonGrade* segment : battle.getSegmentCfg()) now.grades.push_back(segment);
        // 64 bits keep won * 100 and the sums from overflowing, and a negative count is taken as
        // no battles.
        std::int64_t battles = std::max(0, own.battleCount), won = own.winCount;
        // Averages are rounded up: 7 kills in 3 battles give (7 + 2) / 3 = 3. Without battles the
        // result is 0 and nothing is divided.
        auto average = [battles](std::int64_t sum) {
            return std::to_string(battles ? (sum + battles - 1) / battles : 0);
        };
        // The win rate is rounded up too: 2 of 3 won gives (200 + 2) / 3 = 67, shown with 2 won
        // and 1 lost.
        now.facts = {{L("serverbattle_jifenhuode"), std::to_string(own.segScore)},
                     {L("peakbattle_changjunjisha"), average(own.sumKillCount)},
                     {L("peakbattle_changjunsiwang"), average(own.sumDeadCount)},
                     {L("peakbattle_changjunzhugong"), average(own.sumHelpCount)},
                     {L("peakbattle_dangqianshenglv"),
                      battles ? L("peakbattle_shenglvzhi", (won * 100 + battles - 1) / battles, won, battles - won)
                              : L("peakbattle_shenglvzhi", 0, 0, 0)},
                     {L("serverbattle_saijijieshushijian"), L("peakbattle_saijijieshushijian1")}};
        return now;
    }
    void claim(int grade) override { request(CGCross3v3TakeRewardReq{grade}); }
    void ask() { request(CGGetCross3v3PlayerDataReq{}); }
};

} // namespace
ZK_MODULE(PeakBattleSegReward)
} // namespace zk
