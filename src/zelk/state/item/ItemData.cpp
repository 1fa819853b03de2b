/*
 * Copies an item field by field; a new field needs its line here.
 */
#include "state/item/ItemData.h"

namespace zk {

Ref<ItemData> ItemData::copy() const {
    Ref<ItemData> made = new ItemData;
    made->_record = _record;
    made->_eqstreData = _eqstreData;
    made->growthCount = growthCount;
    return made;
}

} // namespace zk
