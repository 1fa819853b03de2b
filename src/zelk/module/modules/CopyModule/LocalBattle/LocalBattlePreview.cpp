/*
 * Shows the prizes of the siege between guilds by passing the pictures, texts and reward lists of
 * its config to SiegePreview.
 */
#include "module/modules/CopyModule/LocalBattle/SiegePreview.h"
#include "state/battle/LocalBattleManager.h"

namespace zk {
namespace {

class LocalBattlePreview : public SiegePreview {
protected:
    void doLoad(const Data& loadData) override {
        SiegePreview::doLoad(loadData);
        const LocalSiegeConfig& cfg = the<LocalBattleManager>().getBaseCfg();
        // The config holds lists of lists, of which the first is shown. An empty outer list yields
        // no rewards, since front() on it would be undefined.
        auto first = [](const auto& lists) { return lists.empty() ? std::vector<Reward>() : lists.front(); };
        show({.background = "image/gongchengzhan_di1.png",
              .texts = "localbattle_",
              .title = "word/gongchengzhan_zi_gongchengzhanjiangli.png",
              .cities = {{first(cfg.sKingAwardsShow), first(cfg.sMemberAwardsShow)},
                         {first(cfg.wKingAwardsShow), first(cfg.wMemberAwardsShow)}},
              .joining = first(cfg.noCityAwardsShow)});
    }
};

} // namespace
ZK_MODULE(LocalBattlePreview)
} // namespace zk
