/*
 * Builds a window with up to two chariot cards side by side, each with a picture, a name, a
 * description and three rows of prices. The costs come in with the page data: doLoad picks one
 * entry for each card, addChariot splits it into its three prices, and createResItem makes a row
 * of each. The page keeps no state and checks no balance. A tap hands the kind of chariot, and for
 * a purchase the way of paying, to the callbacks of that same data.
 */
#include "module/modules/CopyModule/GangBattle/GangBattleToolPage.h"

#include "core/Language.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "module/common/NodeUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"

namespace zk {

using namespace Palette;

namespace {

constexpr Size Frame{940, 570}, Half{436, 470}, Stage{412, 196}, Line{412, 62};
constexpr struct {
    std::string_view name, picture, text;
} Chariots[] = {
    {"word/xianmenglingdi_zi_nuche.png", "image/xianmenglingdi_nuche.png", "word/xianmenglingdi_zi_nuchemiaoshu.png"},
    {"word/xianmenglingdi_zi_toushiji.png", "image/xianmenglingdi_toushiji.png",
     "word/xianmenglingdi_zi_toushijimiaoshu.png"}};

// Two chariots, each of which can be paid for in three ways.
class GangBattleToolPage : public BasePage {
public:
    using BasePage::BasePage;

protected:
    void doLoad(const Data& loadData) override {
        const auto& data = loadData.as<GangBattleToolPageData>();
        auto* window = NodeUtil::newBgLevel2(
            _root.get(), {.size = Frame, .title = "word/xianmenglingdi_zi_jiqifang.png", .closeFunc = data.closeFunc});
        // Kinds count from 1, as the callbacks expect. The second bound keeps addChariot from
        // reading past resList: with a single cost in it only the left card is drawn, with none
        // the window stays empty.
        for (int kind = 1; kind <= int(std::size(Chariots)) && kind <= int(data.resList.size()); ++kind)
            addChariot(window->add<Node>()->pos(kind == 1 ? -224 : 224, window->area().middle().y), kind, data);
    }

private:
    void addChariot(Node* in, int kind, const GangBattleToolPageData& data) {
        const auto& [name, picture, text] = Chariots[kind - 1];
        const LigeanceConfig::ChariotCost& cost = data.resList[std::size_t(kind) - 1];
        in->add<Sprite9>("#common2plist/tongyong_toudi1.png", Half);
        auto* stage = in->add<Sprite>("image/xianmenglingdi_jiqifang.png")->size(Stage)->pos(0, 125);
        stage->add<Sprite>(picture)->pos(Stage.width / 2, Stage.height / 2 + 4);
        stage->add<Sprite>(name)->pos(60, Stage.height - 24);
        stage->add<Sprite9>("image/xianmenglingdi_hongtiao.png", Size{Stage.width, 34})->pos(Stage.width / 2, 17);
        stage->add<Sprite>(text)->pos(Stage.width / 2, 17);
        // Captures by reference, which is enough because the lambda is used up before addChariot
        // returns.
        auto pay = [&](std::string_view key, std::int64_t price, int way) {
            createResItem(in, key, price, kind, way, data);
        };
        pay("copy_new_ziyuanduihuan", cost.res, 1);
        pay("copy_new_yuanbaoduihuan", cost.gold, 2);
        pay("copy_new_bangyuanduihuan", cost.bindGold, 3);
    }
    void createResItem(Node* in, std::string_view key, std::int64_t price, int kind, int way,
                       const GangBattleToolPageData& data) {
        constexpr float First = -24;
        auto* line = in->add<Sprite9>("#common2plist/tongyong_wenzidikuang.png", Line);
        // Each row sits one line height plus a gap of 6 below the one before: way 1 at -24, way 2
        // at -92, way 3 at -160.
        line->pos(0, First - (Line.height + 6) * float(way - 1));
        float y = Line.height / 2;
        line->add<Label>(L(key), 18, COLOR_NEW_6)->anchor(0, .5f)->pos(16, y);
        line->add<Label>(L("copy_new_stai", price), 18, COLOR_NEW_5)->anchor(0, .5f)->pos(108, y);
        // Only the first way has a button to get more of what it costs; the other rows leave that
        // place free.
        if (way == 1)
            line->add<Button>(UIUtil::BLUE, L("fashion_huoQu"), 18)
                ->size(96, 42)
                ->pos(252, y)
                ->onTap({this, [call = data.getFunc, kind](Button*) { call(kind); }});
        // The tap handler takes its own copy of the callback, since data is just a reference to
        // what the page was loaded with. The name joins kind and way, so the second chariot's
        // third way is "buy23" and no two buttons of the page share a name.
        line->add<Button>(UIUtil::YELLOW, L("copy_new_duihuan"), 18)
            ->size(96, 42)
            ->name("buy" + std::to_string(kind) + std::to_string(way))
            ->pos(354, y)
            ->onTap({this, [call = data.exChangeFunc, kind, way](Button*) { call(kind, way); }});
    }
};

} // namespace
ZK_PAGE(GangBattleToolPage)
} // namespace zk
