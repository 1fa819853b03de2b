/*
 * Shows the players who have joined the siege between guilds: SiegePlayers does the display, and
 * this class passes it the list from each join-list answer.
 */
#include "module/modules/CopyModule/LocalBattle/SiegePlayers.h"

namespace zk {
namespace {

class LocalBattlePlayer : public SiegePlayers {
public:
    LocalBattlePlayer() : SiegePlayers(false) {}

protected:
    void registerAll(bool isRegister) override {
        SiegePlayers::registerAll(isRegister);
        registerCmd(&LocalBattlePlayer::onJoinListRsp, isRegister);
    }

private:
    void onJoinListRsp(const GCAskNsJoinListRsp& answer) { showPlayers(answer.joinList); }
};

} // namespace
ZK_MODULE(LocalBattlePlayer)
} // namespace zk
