/*
 * Lays out rewards as item cells in a scroll view and can send copies of them flying to the bag.
 * show may be called again with another list: it reuses the cells it has, drops the surplus and
 * adds what is missing.
 */
#include "module/modules/CopyModule/ui/RewardBox.h"

#include "core/EventManager.h"
#include "engine/ScrollView.h"
#include "events/Main.h"

namespace zk {

RewardBox::RewardBox(const RewardBoxOptions& options) : _options(options) {
    _view = add<ScrollView>(options.view, options.columns ? ScrollView::Vertical : ScrollView::Horizontal);
    _view->anchor(0, 1);
}

void RewardBox::show(const RewardList& rewards) {
    while (_cells.size() > rewards.size()) {
        _cells.back()->remove();
        _cells.pop_back();
    }
    std::size_t columns = _options.columns ? std::size_t(_options.columns) : rewards.size();
    for (std::size_t i = 0; i < rewards.size(); ++i) {
        if (i == _cells.size()) _cells.push_back(_view->content()->add<ItemCell>());
        _cells[i]->setReward(rewards[i])->scale(_options.scale);
        if (_options.glows) _cells[i]->setShowQualityEffect(true);
        // With 3 columns and a step of 70, the fifth reward (i = 4) lands at x = 70, y = -140. In
        // a single row, columns is the number of rewards; an empty list makes it 0, but then the
        // loop never divides by it.
        _cells[i]->pos(_options.step * float(i % columns), -_options.step * float(i / columns + 1));
    }
    // A shorter list could otherwise leave the view scrolled beyond its end.
    _view->clampScroll();
}

void RewardBox::flyToBag() {
    constexpr int Bag = 201;
    if (_cells.empty()) return;
    ItemFlightEvent flight{.id = Bag, .time = .7};
    for (const Ref<ItemCell>& shown : _cells) {
        if (!shown->hasData()) continue;
        Ref<ItemCell> copy = new ItemCell(shown->getItemData().get());
        copy->pos(shown->toScreen({}));
        flight.cells.push_back(copy);
    }
    the<EventManager>().dispatchEvent(EventName::ITEM_MOVE_TO_MAIN_ICON, flight);
}

} // namespace zk
