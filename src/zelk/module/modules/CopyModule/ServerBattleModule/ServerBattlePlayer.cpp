/*
 * Shows the players who have joined: the base class does the drawing, and this class only hands it
 * the list whenever a GCGetJoinListRsp arrives.
 */
#include "module/modules/CopyModule/LocalBattle/SiegePlayers.h"

namespace zk {
namespace {

class ServerBattlePlayer : public SiegePlayers {
public:
    ServerBattlePlayer() : SiegePlayers(true) {}

protected:
    void registerAll(bool isRegister) override {
        SiegePlayers::registerAll(isRegister);
        registerCmd(&ServerBattlePlayer::onJoinListRsp, isRegister);
    }

private:
    void onJoinListRsp(const GCGetJoinListRsp& answer) { showPlayers(answer.joinList); }
};

} // namespace
ZK_MODULE(ServerBattlePlayer)
} // namespace zk
