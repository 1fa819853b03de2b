#pragma once
#include "state/item/ItemData.h"

#include <string>
#include <string_view>

namespace zk {

// An item's name as rich text for light ground, in the colour of its quality; growth equipment also with how fine it is
// and the step that it takes: "至尊·五阶马鞍(5阶)". A link target makes it a link.
std::string gangItemName(const ItemData& item, std::string_view link = {});
std::string gangItemGrowth(const ItemData& item); // "+3" for growth equipment that has grown

// A piece that a record of the warehouse tells of.
Ref<ItemData> gangRecordItem(ItemRecord item, const std::vector<ItemAttr>& extraAttrs);

} // namespace zk
