/*
 * Shows one window with a picture of the war and four captions for its steps, built once in the
 * constructor; what closes the window arrives later, through doLoad.
 */
#include "module/BasePage.h"
#include "module/common/NodeUtil.h"
#include "module/common/fight/StrategyPicture.h"

namespace zk {
namespace {

constexpr Size Frame{830, 500}, Stage{782, 404};
constexpr std::string_view Steps[] = {"击杀资源怪，积攒战争资源", "用资源换取弩车、投石机",
                                      "推倒敌方战旗，夺取中央图腾", "守住图腾与战旗，直到战斗结束"};

} // namespace

// A picture of the war over the territories. It is given what closes it.
class GangCityStrategyPage : public BasePage {
public:
    explicit GangCityStrategyPage(Node* container) : BasePage(container) {
        // The tap handler reads _close when it runs and not here, because the constructor comes
        // before doLoad and _close is still empty.
        auto* window = NodeUtil::newBgLevel2(_root.get(), {.size = Frame,
                                                           .title = "word/xianmenglingdi_zi_duojiagongluo.png",
                                                           .closeFunc = {this, [this] { _close(); }}});
        window->add<StrategyPicture>("word/xianmenglingdi_gongluetu.jpg", Stage, Steps)->pos(0, -20);
    }

protected:
    void doLoad(const Data& loadData) override { _close = loadData.as<Callback<void()>>(); }

private:
    Callback<void()> _close;
};
ZK_PAGE(GangCityStrategyPage)

} // namespace zk
