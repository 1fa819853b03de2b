#pragma once
#include "module/modules/CopyModule/ui/BossCopyUI.h"

namespace zk {

// The home of bosses: who has hurt the boss most, and the player's own share.
class Boss54CopyUI : public BossCopyUI {
public:
    Boss54CopyUI() : Boss54CopyUI("boss_pilao54_tiaoti", "boss_pilao54_neirong") {}

protected:
    Boss54CopyUI(std::string_view title, std::string_view rule)
        : BossCopyUI({2, "boss_qiehuandaoxianmengmoshi", title, rule}) {}
    void showBoss(const GCGetNewBossHurtListRsp& hurts) override;
    void onBossListRsp(const GCGetSceneNewBossHPListRsp& bosses) override;
    void endBoss(); // he stands at none any more
};

} // namespace zk
