/*
 * Sets up the guide inherited from SiegeRaiders with two titles and two pictures, then calls
 * show() with the type from the load data.
 */
#include "loaddata/Battle.h"
#include "module/modules/CopyModule/LocalBattle/SiegeRaiders.h"

namespace zk {
namespace {

class ServerBattleRaiders : public SiegeRaiders {
public:
    // Titles and pictures belong together by position, so both lists must keep the same order.
    ServerBattleRaiders()
        : SiegeRaiders(
              {.titles = {"word/jingcaihuodong_zi_wangchenggonglue.png", "word/jingcaihuodong_zi_weichenggonglue.png"},
               .pictures = {"word/jingcaihuodong_wangchenggonglue.png", "word/jingcaihuodong_weichenggonglue.png"}}) {}

protected:
    void doLoad(const Data& loadData) override {
        SiegeRaiders::doLoad(loadData);
        show(loadData.as<ServerBattleRaidersData>().type);
    }
};

} // namespace
ZK_MODULE(ServerBattleRaiders)
} // namespace zk
