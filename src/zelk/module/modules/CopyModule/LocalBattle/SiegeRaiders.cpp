/*
 * Opens an illustrated four-step guide to taking either the royal city or the others. The module's
 * key selects the set of titles and pictures, and the type in the load data selects the guide
 * within it.
 */
#include "loaddata/Battle.h"
#include "module/common/NodeUtil.h"
#include "module/common/fight/StrategyPicture.h"
#include "module/modules/CopyModule/LocalBattle/SiegePopup.h"

namespace zk {
namespace {

constexpr Size Frame{748, 472}, Stage{700, 380};
constexpr std::string_view Royal[] = {"先占领一座卫城，取得进入王城的资格", "摧毁王城中的三座图腾",
                                      "在神兽身旁停留，将它驯服", "守住护盾直到战斗结束，夺取王城"};
constexpr std::string_view Outer[] = {"进入卫城，与同伴会合", "击退守军，合力攻击图腾", "图腾倒下，卫城随即易主",
                                      "经传送门进入王城，继续进攻"};

// The outer index is isCross(), so the local look has to stay first. Its titles are text keys,
// those of the cross-server look are pictures.
constexpr struct {
    std::string_view titles[2], pictures[2]; // of the royal city, of the others
} Looks[] = {{{"copy_new_zhuchenggonglue", "copy_new_weichenggonglue"},
              {"word/gongchengzhan_wangchenggonglue.jpg", "word/gongchengzhan_weichenggonglue.jpg"}},
             {{"word/jingcaihuodong_zi_wangchenggonglue.png", "word/jingcaihuodong_zi_weichenggonglue.png"},
              {"word/jingcaihuodong_wangchenggonglue.png", "word/jingcaihuodong_weichenggonglue.png"}}};

// How the cities of a siege are taken: the royal one, or the others.
class SiegeRaiders : public SiegePopup {
protected:
    void doLoad(const Data& loadData) override {
        SiegePopup::doLoad(loadData);
        // Each siege has a load data type of its own, so whoever opens the popup must pass the one
        // that fits its key.
        int type = isCross() ? loadData.as<ServerBattleRaidersData>().type : loadData.as<LocalBattleRaidersData>().type;
        // Type 1 gives index 0, the royal city; any other value gives index 1.
        int which = type != 1;
        const auto& [titles, pictures] = Looks[isCross()];
        auto* window = NodeUtil::newBgLevel2(
            _root.get(), {.size = Frame, .title = titles[which], .closeFunc = {this, &SiegeRaiders::closeSelf}});
        // Royal and Outer must have the same length: it is part of the type that std::span
        // deduces, and the two branches need a common type.
        std::span<const std::string_view> steps = which ? std::span(Outer) : std::span(Royal);
        window->add<StrategyPicture>(pictures[which], Stage, steps)->pos(window->area().middle());
    }
};

} // namespace
ZK_MODULE(SiegeRaiders)
} // namespace zk
