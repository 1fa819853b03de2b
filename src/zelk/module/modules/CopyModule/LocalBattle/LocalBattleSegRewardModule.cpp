/*
 * Supplies SeasonRewards with the season of the siege between servers. The base handles the
 * display and the season answer, asks season() for the data and calls claim() for a prize.
 * season() builds its result anew from ServerBattleManager on each call, so nothing here can go
 * stale.
 */
#include "core/Language.h"
#include "module/modules/CopyModule/SeasonRewards.h"
#include "state/battle/ServerBattleManager.h"

#include <algorithm>

namespace zk {
namespace {

// The grades that the player's server reaches in a season of the siege between servers, and their prizes.
class ServerBattleSegReward : public SeasonRewards {
protected:
    void registerAll(bool isRegister) override {
        SeasonRewards::registerAll(isRegister);
        // The handler is a template of the base, used here with this siege's own data answer.
        registerCmd(&ServerBattleSegReward::onSeason<GCGetCrossSiegeDataRsp>, isRegister);
    }
    Season season() const override {
        const GCGetCrossSiegeDataRsp& siege = the<ServerBattleManager>().getDataCenter();
        // A negative score counts as 0 for the grades, while the facts below print it as it is: -5
        // gives a score of 0 and the text "-5".
        Season now{.heading = L("serverbattle_benfuduanwei"),
                   .listTitle = "word/kuafugongchengzhan_zi.png",
                   .score = std::max(0, siege.score),
                   .taken = siege.segRewardState};
        for (const SeasonGrade* grade : the<ServerBattleManager>().getGradingCfg()) now.grades.push_back(grade);
        now.facts = {{L("serverbattle_jifenhuode"), std::to_string(siege.score)},
                     {L("serverbattle_canzhanchangci"), std::to_string(siege.joinCount)},
                     {L("serverbattle_zhanlingweichengchangci"), std::to_string(siege.normalCount)},
                     {L("serverbattle_zhanlingwangchengchangci"), std::to_string(siege.kingCount)},
                     {L("serverbattle_lianzhanwagnchengcishu"), std::to_string(siege.kingContinueCount)},
                     {L("serverbattle_saijijieshushijian"), L("serverbattle_saijijieshushijian1")}};
        return now;
    }
    // Just sends the request; the state of the prizes changes when the manager's data does.
    void claim(int grade) override { request(CGGetCsGradAwardsReq{grade}); }
};

} // namespace
ZK_MODULE(ServerBattleSegReward)
} // namespace zk
