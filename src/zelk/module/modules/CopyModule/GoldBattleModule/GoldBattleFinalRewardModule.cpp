/*
 * Lists the war zones with the rewards of their champions, one row for each zone. doLoad takes the
 * zones from the manager, drops those without such rewards and only then sets up the list, whose
 * callbacks read _zones for the number of rows and for their content.
 */
#include "core/Language.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/Sprite.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/item/ItemCell.h"
#include "module/common/window/Window.h"
#include "module/util/Palette.h"
#include "state/battle/GoldBattleManager.h"

#include <algorithm>

namespace zk {
namespace {

using namespace Palette;

constexpr Size Row{440, 80};

// What the champion of each war zone gets.
class GoldBattleFinalReward : public UIModule {
protected:
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        _zones = the<GoldBattleManager>().getBattleListConfig();
        // Removes pointers from the module's own vector; the configurations they point to aren't
        // touched.
        std::erase_if(_zones, [](const CrossPvpBattleConfig* zone) { return zone->areaChampionList.empty(); });
        the<UIManager>().addUIShowEffect(_root.get(), {this, &GoldBattleFinalReward::onClose});
        auto* window =
            _root->add<Window>(Size{560, 400}, "", WindowType::SpecialLevel, WindowOptions{.showContentBg = true});
        window->onClose({this, &GoldBattleFinalReward::onClose});
        window->add<Sprite9>("#common2plist/tongyong_biaotilan_b.png", Size{360, 36})->pos(0, 164);
        window->add<Label>(L("gold_battle_zhanqujiangliyilanbiao"), 22, COLOR_NEW_6)->pos(0, 164);
        auto* list = window->add<ListView>(Size{Row.width, 316}, Row.height)->anchor(.5f, .5f)->pos(0, -22);
        list->rows({this, [this] { return int(_zones.size()); }}, {this, &GoldBattleFinalReward::fillRow});
    }

private:
    void fillRow(ListRow& row) {
        // Rows count from 1, the vector from 0.
        const CrossPvpBattleConfig& zone = *_zones[std::size_t(row.index() - 1)];
        // A row can be filled more than once, so what it held before must go first.
        row.removeChildren();
        row.add<Label>(zone.battleName + "：", 20, COLOR_NEW_6)->anchor(0, .5f)->pos(10, Row.height / 2);
        float x = 130;
        // The exchange hands out the old x and moves on by 80: cells stand at 130, 210, 290 and so
        // on.
        for (const Reward& reward : zone.areaChampionList)
            row.add<ItemCell>(reward)->setShowQualityEffect(true)->scale(.9f)->pos(std::exchange(x, x + 80), 6);
    }

    // Stays unchanged after doLoad, so row numbers keep their meaning while the list is open.
    std::vector<CrossPvpBattleConfig*> _zones;
};

} // namespace
ZK_MODULE(GoldBattleFinalReward)
} // namespace zk
