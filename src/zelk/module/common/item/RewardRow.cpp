/*
 * Fills a row of item cells from a reward list, shrinks it to the allowed width and reuses its
 * cells on the next show.
 */
#include "module/common/item/RewardRow.h"

#include "module/util/GameUtil.h"

#include <algorithm>

namespace zk {

RewardRow::RewardRow(const RewardRowOptions& options) : _options(options) { anchor(.5f, .5f); }

RewardRow* RewardRow::show(const RewardList& rewards) {
    // Counts filled cells, not rewards, so one skipped for its career neither leaves a gap nor
    // uses up the limit.
    _count = 0;
    for (const Prize& reward : rewards) {
        if (_count >= _options.most) break;
        if (_options.mine && !GameUtil::isMyCareerItem(reward.itemId)) continue;
        if (_count == int(_cells.size())) _cells.emplace_back(add<ItemCell>()->setShowQualityEffect(_options.glows));
        _cells[std::size_t(_count++)]->setReward(reward)->setColourGray(false)->visible(true);
    }
    // Three cells at step 87 are 2 * 87 + 77 = 251 wide; with mostWidth 200 the scale is about
    // 0.8. The floor of 1 keeps an empty row from dividing by zero.
    float width = _count ? float(_count - 1) * _options.step + ItemCell::WIDTH : 0;
    float scale = std::min(_options.scale, _options.mostWidth / std::max(1.f, width));
    size(width * scale, ItemCell::WIDTH * scale);
    for (int i = 0; i < int(_cells.size()); ++i) {
        ItemCell* cell = _cells[std::size_t(i)].get();
        if (i < _count) cell->scale(scale)->pos(float(i) * _options.step * scale, 0);
        else cell->clear()->visible(false);
    }
    return this;
}

// Lasts until the next show, which takes the grey off, so call it afterwards.
RewardRow* RewardRow::got(bool to) {
    for (int i = 0; i < _count; ++i) _cells[std::size_t(i)]->setColourGray(to);
    return this;
}

ItemCell* RewardRow::cell(int index) const {
    return index >= 1 && index <= _count ? _cells[std::size_t(index) - 1].get() : nullptr;
}

} // namespace zk
