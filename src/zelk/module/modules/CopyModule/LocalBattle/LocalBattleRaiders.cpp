/*
 * Shows one of two guide pages for the siege between guilds, with SiegeRaiders doing the display.
 */
#include "loaddata/Battle.h"
#include "module/modules/CopyModule/LocalBattle/SiegeRaiders.h"

namespace zk {
namespace {

class LocalBattleRaiders : public SiegeRaiders {
public:
    LocalBattleRaiders()
        : SiegeRaiders(
              {.titles = {"copy_new_zhuchenggonglue", "copy_new_weichenggonglue"},
               .pictures = {"word/gongchengzhan_wangchenggonglue.jpg", "word/gongchengzhan_weichenggonglue.jpg"}}) {}

protected:
    void doLoad(const Data& loadData) override {
        // The base loads first; then the type from the load data picks the page.
        SiegeRaiders::doLoad(loadData);
        show(loadData.as<LocalBattleRaidersData>().type);
    }
};

} // namespace
ZK_MODULE(LocalBattleRaiders)
} // namespace zk
