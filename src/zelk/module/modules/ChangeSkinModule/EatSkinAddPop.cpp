/*
 * Puts up a window over a shield, with a grid that starts with each piece ticked. On confirming,
 * the ticked pieces are turned into their positions, which go to the callback given at
 * construction, and the window then removes itself.
 */
#include "module/modules/ChangeSkinModule/EatSkinAddPop.h"

#include "engine/Button.h"
#include "engine/Label.h"
#include "module/common/NodeUtil.h"
#include "module/common/choice/TickGrid.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"

namespace zk {

using namespace Palette;

namespace {

constexpr Size Frame{500, 540}, Grid{448, 344};
constexpr int Columns = 4;

} // namespace

EatSkinAddPop::EatSkinAddPop(const std::vector<ItemData*>& food, Callback<void(const std::vector<int>&)> eat)
    : _eat(std::move(eat)) {
    // The extra reference keeps this object alive until the lambda is over, even if remove() drops
    // the last other one.
    auto close = [this] {
        Ref<Node> held = this;
        remove();
    };
    NodeUtil::newShield(this, {this, close}, 100);
    auto* window = add<Window>(Frame, "", WindowType::SpecialLevel,
                               WindowOptions{.showContentBg = true, .offy = 88, .offHeight = 84})
                       ->onClose({this, close});
    window->onTouch({this, [](const TouchEvent&) {}});
    window->add<Label>("是否吞噬以下幻灵进行升级？", 22, COLOR_NEW_5)->pos(0, 236);
    window->add<Label>("(未兑换幻形的幻灵碎片不会被吞噬)", 18, COLOR_Q_2)->pos(0, 206);
    _grid = window->add<TickGrid>(Grid, Columns, TickGrid::Items(food.begin(), food.end()));
    std::set<int> all;
    for (const ItemData* item : food) all.insert(item->getPos());
    _grid->tick(all);
    window->add<Button>(UIUtil::YELLOW_FLOWER, "确定吞噬")
        ->size(170, 58)
        ->pos(0, -226)
        ->onTap({this, &EatSkinAddPop::onSmelt});
}

void EatSkinAddPop::onSmelt() {
    std::vector<int> places; // in the order in which they stand
    for (const Ref<ItemData>& item : _grid->chosen()) places.push_back(item->getPos());
    // With nothing ticked the window stays open, so he can still choose, and the callback doesn't
    // run.
    if (places.empty()) return the<TipsWordManager>().showWord("请选择碎片进行升级！");
    // Held because _eat may run code that lets go of this window before remove() is reached.
    Ref<Node> held = this;
    _eat(places);
    remove();
}

} // namespace zk
