/*
 * Shows the guilds' points in the siege between guilds. doLoad sets up the window through
 * SiegeScores and then requests the ranking; the answer is turned into sides, in the order
 * received, with the player's own guild marked.
 */
#include "module/modules/CopyModule/LocalBattle/SiegeScores.h"
#include "protocol/Siege.h"
#include "state/player/RoleManager.h"

namespace zk {
namespace {

class LocalBattleScoreRank : public SiegeScores {
protected:
    void registerAll(bool isRegister) override {
        SiegeScores::registerAll(isRegister);
        registerCmd(&LocalBattleScoreRank::onRanking, isRegister);
    }
    void doLoad(const Data& loadData) override {
        SiegeScores::doLoad(loadData);
        addWindow({.title = "localbattle_jifenpaihangbang",
                   .heads = {"new_paihang", "new_xingming", "peakbattle_jifen"},
                   .rank = "localbattle_benbangpaihang",
                   .point = "localbattle_jifen1"});
        request(CGAskNsGangRankReq{});
    }

private:
    void onRanking(const GCAskNsGangRankRsp& answer) {
        const auto* human = the<RoleManager>().getHumanData();
        std::vector<Side> sides;
        // A guild counts as the player's own if the ids are equal and not empty; otherwise a
        // player without a guild would match a guild without an id. Without a player record no
        // side is marked.
        for (const SiegeGangPointRow& gang : answer.gangPointRank)
            sides.push_back(
                {gang.gangName, gang.point, human && !gang.gangId.empty() && gang.gangId == human->getGangId()});
        showSides(std::move(sides));
    }
};

} // namespace
ZK_MODULE(LocalBattleScoreRank)
} // namespace zk
