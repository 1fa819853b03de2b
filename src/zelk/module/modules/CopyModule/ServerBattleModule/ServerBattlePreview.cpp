/*
 * Fills the reward preview inherited from SiegePreview with the awards from the CrossSiegeConfig
 * that ServerBattleManager holds, read anew at each load.
 */
#include "core/Language.h"
#include "module/modules/CopyModule/LocalBattle/SiegePreview.h"
#include "state/battle/ServerBattleManager.h"

namespace zk {
namespace {

class ServerBattlePreview : public SiegePreview {
protected:
    void doLoad(const Data& loadData) override {
        SiegePreview::doLoad(loadData);
        const CrossSiegeConfig& cfg = the<ServerBattleManager>().getBaseCfg();
        // A config list that is too short gives an empty reward list instead of a read past its
        // end: with one entry, place 1 yields no rewards.
        auto entry = [](const auto& lists, std::size_t place) {
            return place < lists.size() ? lists[place] : std::vector<Reward>();
        };
        show({.background = "word/kuafugongchengzhan_jianglichakandi.png",
              .texts = "serverbattle_",
              .cities = {{entry(cfg.wangAwardsShow, 0), entry(cfg.wangAwardsShow, 1)},
                         {entry(cfg.weiAwardsShow, 0), entry(cfg.weiAwardsShow, 1)}},
              .joining = cfg.joinAwards,
              .note = L("serverbattle_jieshujiangli")});
    }
};

} // namespace
ZK_MODULE(ServerBattlePreview)
} // namespace zk
