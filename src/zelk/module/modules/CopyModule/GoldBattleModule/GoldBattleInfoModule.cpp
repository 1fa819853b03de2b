/*
 * Shows the war zones in a small window: number, name and level range of each. doLoad copies the
 * zone list out of GoldBattleManager and builds the window with its headings and a ListView; the
 * list then asks that copy for its length and calls fillRow to draw a row.
 */
#include "core/Language.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/Shapes.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/window/Window.h"
#include "module/util/Palette.h"
#include "state/battle/GoldBattleManager.h"

namespace zk {
namespace {

using namespace Palette;

constexpr Size Row{500, 30};
constexpr float Columns[] = {80, 250, 420};

// The war zones of the championship.
class GoldBattleInfoModule : public UIModule {
protected:
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        _zones = the<GoldBattleManager>().getBattleListConfig();
        the<UIManager>().addUIShowEffect(_root.get(), {this, &GoldBattleInfoModule::onClose});
        auto* window =
            _root->add<Window>(Size{550, 340}, "", WindowType::SpecialLevel, WindowOptions{.showContentBg = true});
        window->onClose({this, &GoldBattleInfoModule::onClose});
        const std::string_view heads[] = {"gold_battle_zhanqubianhao", "gold_battle_zhanqumingzi",
                                          "gold_battle_wanjidengji"};
        // Columns count from a row's left edge, while the window places things from its middle,
        // hence the shift by half a row: 80, 250 and 420 become -170, 0 and 170.
        for (int i = 0; i < 3; ++i)
            window->add<Label>(L(heads[i]), 20, COLOR_NEW_6)->pos(Columns[i] - Row.width / 2, 130);
        auto* list = window->add<ListView>(Size{Row.width, 260}, Row.height);
        list->bounces(false)->anchor(.5f, .5f)->pos(0, -20);
        list->rows({this, [this] { return int(_zones.size()); }}, {this, &GoldBattleInfoModule::fillRow});
    }

private:
    void fillRow(ListRow& row) {
        // Row indices start at 1 and the vector at 0, so row 1 shows _zones[0].
        const CrossPvpBattleConfig& zone = *_zones[std::size_t(row.index() - 1)];
        const std::string texts[] = {std::to_string(row.index()), zone.battleName,
                                     std::to_string(zone.minLevel) + "-" + std::to_string(zone.maxLevel)};
        // The row may be filled again, so its former labels and shading go first.
        row.removeChildren();
        if (row.index() % 2) row.add<ColorLayer>(Color{78, 96, 112, 30}, Row)->anchor(0, 0);
        for (int i = 0; i < 3; ++i) row.add<Label>(texts[i], 18, COLOR_NEW_5)->pos(Columns[i], Row.height / 2);
    }

    // Taken at loading; the row count and fillRow both read it, so they agree.
    std::vector<CrossPvpBattleConfig*> _zones;
};

} // namespace
ZK_MODULE(GoldBattleInfoModule)
} // namespace zk
