#include "engine/Label.h"
#include "engine/Sprite.h"
#include "module/BasePage.h"
#include "module/common/NodeUtil.h"
#include "module/util/Palette.h"

namespace zk {
namespace {

constexpr Size Frame{830, 500}, Stage{782, 404};
constexpr Color Edge{20, 30, 38, 255};
constexpr struct {
    std::string_view step, text;
} Steps[] = {{"一", "击杀资源怪，积攒战争资源"},
             {"二", "用资源换取弩车、投石机"},
             {"三", "推倒敌方战旗，夺取中央图腾"},
             {"四", "守住图腾与战旗，直到战斗结束"}};

} // namespace

// A picture of the war over the territories. It is given what closes it.
class GangCityStrategyPage : public BasePage {
public:
    using BasePage::BasePage;

protected:
    void doLoad(const Data& loadData) override {
        auto* window = NodeUtil::newBgLevel2(_root.get(), {.size = Frame,
                                                           .title = "word/xianmenglingdi_zi_duojiagongluo.png",
                                                           .closeFunc = loadData.as<Callback<void()>>()});
        auto* picture = window->add<Sprite>("word/xianmenglingdi_gongluetu.jpg")->size(Stage)->pos(0, -20);
        float y = Stage.height - 46;
        for (const auto& [step, text] : Steps) {
            auto* line = picture->add<Sprite9>("#common2plist/tongyong_tipsdiban.png", Size{430, 50})->pos(235, y);
            line->add<Label>(step, 24, Palette::COLOR_Q_9)->outline(Edge)->pos(34, 25);
            line->add<Label>(text, 20, Palette::COLOR_NEW_12)->outline(Edge)->anchor(0, .5f)->pos(66, 25);
            y -= 62;
        }
    }
};
ZK_PAGE(GangCityStrategyPage)

} // namespace zk
