/*
 * Shows a ranking of servers by siege points in a window inherited from SiegeScores. Loading adds
 * the window and sends a request; the rows come later, when the answer reaches onRanking, which
 * marks the player's own server.
 */
#include "core/Language.h"
#include "module/modules/CopyModule/LocalBattle/SiegeScores.h"
#include "module/util/GameUtil.h"
#include "protocol/Siege.h"
#include "state/player/RoleManager.h"

namespace zk {
namespace {

class ServerBattleScoreRank : public SiegeScores {
protected:
    void registerAll(bool isRegister) override {
        SiegeScores::registerAll(isRegister);
        registerCmd(&ServerBattleScoreRank::onRanking, isRegister);
    }
    void doLoad(const Data& loadData) override {
        SiegeScores::doLoad(loadData);
        addWindow({.heads = {"serverbattle_paihang", "serverbattle_qufu", "serverbattle_jifen"},
                   .rank = "serverbattle_benbangpaihang",
                   .point = "serverbattle_jifen1",
                   .footnote = L("serverbattle_wodequfu") + GameUtil::getServerPrefix(ownServer())});
        // Asked for only once the window is in place, as the answer is shown there.
        request(CGAskServerRankReq{});
    }

private:
    // Gives 0 while there is no player record; both the footnote and the mark on the own row go
    // through here, so neither follows a null.
    static int ownServer() {
        const auto* human = the<RoleManager>().getHumanData();
        return human ? human->getCurServerId() : 0;
    }
    void onRanking(const GCAskServerRankRsp& answer) {
        std::vector<Side> sides;
        for (const SiegeServerPointRow& server : answer.serverPointRank)
            sides.push_back({GameUtil::getServerPrefix(server.serverId), server.point, server.serverId == ownServer()});
        showSides(std::move(sides));
    }
};

} // namespace
ZK_MODULE(ServerBattleScoreRank)
} // namespace zk
