#pragma once
#include "events/Copy.h"
#include "module/modules/CopyModule/ui/BossCopyUI.h"

namespace zk {

// World bosses, which tire the player out: who has hurt the boss most shows by name, and a tap on it leads to him.
class Boss53CopyUI : public BossCopyUI {
public:
    Boss53CopyUI() : BossCopyUI({1, "boss_qiehuandaohepingmoshi", "boss_pilao_tiaoti", "boss_pilao_neirong"}) {}

protected:
    void registerAll(bool isRegister) override;
    void addOwn() override;
    void onUnload() override;
    void showBoss(const GCGetNewBossHurtListRsp& hurts) override;
    void onBossListRsp(const GCGetSceneNewBossHPListRsp& bosses) override;
    static FirstPlace firstOf(const GCGetNewBossHurtListRsp& hurts);

private:
    void onFindFirstClicked(const PlayerId& playerId);
    void onFindPlayerRsp(const GCGetPlayerPosRsp& player);
    void onUpdatePlayerDataRsp(const GCPlayerDataUpdata& change);
    void showPilao(std::int64_t value);
    void onWait(const CopyWaitEvent& wait); // he is back from the dead, and rests before he fights
    void endWait();

    Ref<Node> _wait;
};

} // namespace zk
