#include "module/modules/CopyModule/LocalBattle/SiegeRaiders.h"

#include "module/common/NodeUtil.h"
#include "module/common/StrategyPicture.h"

namespace zk {
namespace {

constexpr Size Frame{748, 472}, Stage{700, 380};
constexpr std::string_view Royal[] = {"先占领一座卫城，取得进入王城的资格", "摧毁王城中的三座图腾",
                                      "在神兽身旁停留，将它驯服", "守住护盾直到战斗结束，夺取王城"};
constexpr std::string_view Outer[] = {"进入卫城，与同伴会合", "击退守军，合力攻击图腾", "图腾倒下，卫城随即易主",
                                      "经传送门进入王城，继续进攻"};

} // namespace

void SiegeRaiders::show(int type) {
    int which = type == 1 ? 0 : 1;
    auto* window = NodeUtil::newBgLevel2(
        _root.get(), {.size = Frame, .title = _look.titles[which], .closeFunc = {this, &SiegeRaiders::closeSelf}});
    std::span<const std::string_view> steps = which ? std::span(Outer) : std::span(Royal);
    window->add<StrategyPicture>(_look.pictures[which], Stage, steps)->pos(window->area().middle());
}

} // namespace zk
