/*
 * Shows what something costs as a row of item cells, each with the number held and the number
 * needed below it. show() rebuilds the row from nothing and notes in _isEnough whether all costs
 * can be met; held() finds the number for one item.
 */
#include "module/common/activity/CostRow.h"

#include "engine/Label.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "state/item/BagManager.h"

namespace zk {

using namespace Palette;

namespace {

constexpr float CountHeight = 20, CountSize = 16;

} // namespace

CostRow::CostRow(const CostRowOptions& options) : _options(options) { anchor(.5f, .5f); }

std::int64_t CostRow::held(ItemId itemId) {
    // An item that stands for a currency is counted from the player's money, any other from the
    // bag.
    int currency = GameUtil::getItemProp(itemId);
    return currency ? GameUtil::getGoldCountByType(currency) : the<BagManager>().getItemCount(itemId);
}

CostRow* CostRow::show(const std::vector<Reward>& costs) {
    float cell = ItemCell::WIDTH * _options.scale;
    // Three costs with step 100 and cells of 80 take 2 * 100 + 80 = 280.
    float width = costs.empty() ? 0 : float(costs.size() - 1) * _options.step + cell;
    removeChildren();
    _cells.clear();
    size(width, cell + CountHeight);
    // Without costs this stays true; a single shortage turns it false for good.
    _isEnough = true;
    float x = 0;
    for (const Reward& cost : costs) {
        std::int64_t has = held(cost.itemId);
        bool enough = has >= cost.count;
        _isEnough &= enough;
        _cells.push_back(add<ItemCell>(Reward{cost.itemId, 1, cost.bind}));
        _cells.back()->scale(_options.scale)->pos(x, CountHeight);
        Color color =
            enough ? (_options.onDark ? COLOR_NEW_10 : COLOR_Q_3) : (_options.onDark ? COLOR_NEW_14 : COLOR_Q_6);
        add<Label>(GameUtil::getNumShow(double(has)) + "/" + GameUtil::getNumShow(double(cost.count)), CountSize, color)
            ->pos(x + cell / 2, CountHeight / 2 - 2);
        // Compares addresses, not values, so two equal costs still get their plus between them and
        // none follows the last.
        if (_options.signs && &cost != &costs.back())
            add<Label>("+", 24, _options.onDark ? COLOR_NEW_12 : COLOR_NEW_6)
                ->pos(x + (cell + _options.step) / 2, CountHeight + cell / 2);
        x += _options.step;
    }
    return this;
}

} // namespace zk
