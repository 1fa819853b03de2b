/*
 * Opens a window in which the player ticks items to put in for smelting, and hands the chosen ones
 * to a callback. Items already present start out ticked, so the callback gets the whole choice and
 * not just what was added.
 */
#include "module/modules/ForgeModule/smeltPanel/SmeltAddPop.h"

#include "engine/Button.h"
#include "module/common/NodeUtil.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/ForgeModule/smeltPanel/Smelting.h"

namespace zk {
namespace {

constexpr Size WindowSize{495, 396}, Grid{470, 270};
constexpr float GridY = 46, ButtonY = -144;

} // namespace

SmeltAddPop::SmeltAddPop(Items items, const Items& present, Callback<void(const Items&)> onPut)
    : _present(present.size()), _onPut(std::move(onPut)) {
    NodeUtil::newShield(this, {this, &SmeltAddPop::close}, 100);
    auto* window =
        add<Window>(WindowSize, "", WindowType::SpecialLevel, WindowOptions{.showContentBg = true, .offHeight = 72});
    window->onClose({this, &SmeltAddPop::close});
    _grid = window->add<TickGrid>(Grid, 4, std::move(items))->pos(0, GridY);
    _grid->most(Smelting::Places)->warning(Smelting::warning);
    _grid->onFull({this, [] { the<TipsWordManager>().showKey("SmeltProcessor_tips_1"); }});
    std::set<int> ticked;
    // Items are known to the grid by their bag position, not by identity.
    for (const Ref<ItemData>& item : present) ticked.insert(item->getPos());
    _grid->tick(ticked);
    window->add<Button>(UIUtil::GREEN)
        ->face("word/fenjie_zi_yijianfangru.png")
        ->size(225, 58)
        ->pos(-95, ButtonY)
        ->onTap({this, &SmeltAddPop::onQuickSelect});
    window->add<Button>(UIUtil::YELLOW_FLOWER)
        ->face("word/fenjie_zi_fangru.png")
        ->size(165, 58)
        ->pos(125, ButtonY)
        ->onTap({this, &SmeltAddPop::onSmelt});
}

// Adds all that is no longer of use, or when there is none takes everything out again.
void SmeltAddPop::onQuickSelect() {
    // Counts what was present when the window opened, not the ticks set since.
    if (_present >= Smelting::Places) return the<TipsWordManager>().showKey("SmeltProcessor_tips_1");
    std::set<int> ticked = _grid->ticked();
    for (const Ref<ItemData>& item : _grid->items())
        if (int(ticked.size()) < Smelting::Places && Smelting::isLesser(*item)) ticked.insert(item->getPos());
    // A changed set means something was added. If nothing was and ticks exist, the last line
    // clears them, so a second tap undoes the first.
    if (ticked != _grid->ticked()) return _grid->tick(ticked);
    if (ticked.empty()) return the<TipsWordManager>().showKey("SmeltProcessor_tips_2");
    _grid->tick({});
}

void SmeltAddPop::onSmelt() {
    Items chosen = _grid->chosen();
    if (chosen.empty()) return the<TipsWordManager>().showKey("SmeltProcessor_tips_3");
    // The callback is copied first because close() may destroy this window and _onPut with it.
    auto put = _onPut;
    close();
    put(chosen);
}

} // namespace zk
