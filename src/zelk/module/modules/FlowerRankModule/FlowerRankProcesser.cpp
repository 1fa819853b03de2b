/*
 * Keeps the two rankings of the latest answer and tells its owner when they arrive or another one
 * is chosen.
 */
#include "module/modules/FlowerRankModule/FlowerRankProcesser.h"

#include "core/Questions.h"

namespace zk {

ZK_ASKS(CGOpenFlowerSortReq)

FlowerRankProcessor::Ranking* FlowerRankProcessor::getCurRankData() {
    // Tab 1 gives entry 0; tab 3 is past the two rankings and gives nothing.
    return _rankings && _selected <= int(_rankings->size()) ? &(*_rankings)[std::size_t(_selected) - 1] : nullptr;
}

void FlowerRankProcessor::onChoseRank(int index) {
    // The index is stored even before any ranking has come, but then nothing is announced.
    if (std::exchange(_selected, index) != index && _rankings) _changed();
}

void FlowerRankProcessor::onGCOpenFlowerSortRsp(const GCOpenFlowerSortRsp& all) {
    _rankings = {{{all.freshSort, all.freshFlowerFirst}, {all.protectSort, all.protectFlowerFirst}}};
    _changed();
}

} // namespace zk
