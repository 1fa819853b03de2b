#pragma once

namespace zk {
class ItemData;
}

namespace zk::GameUtil {

// Whether it lies in the bag where it did when it was shown. Something else may lie there by now; then he is told that
// it is gone.
bool isStillThere(const ItemData& item);

// Uses items of a place in the bag as their kind asks: equipment is worn, some open a popup, the rest is used. What may
// not be used now is told why.
void checkAndUseItem(int pos, int count = 1);
void useItem(int pos, int count = 1);    // without these checks
void useGuajika(int pos, int count = 1); // a card for hanging up; asks where much time is left

} // namespace zk::GameUtil
