/*
 * Turns item data into rich text: a colour tag, an optional link mark and the name, with the
 * growth suffix made apart by its own function. It also builds a whole ItemData from a bare
 * record, which both text functions can then take.
 */
#include "module/modules/GangModule/GangItemName.h"

#include "module/util/GameUtil.h"
#include "protocol/ObjType.h"
#include "state/growth/GrowthSystemManager.h"
#include "state/item/BagManager.h"

#include <algorithm>

namespace zk {

std::string gangItemName(const ItemData& item, std::string_view link) {
    constexpr int HighestColour = 5; // of growth equipment
    const ItemConfig* cfg = the<BagManager>().getCfg(item.getItemId());
    int quality = GameUtil::getQuality(item).value_or(1);
    std::string name = cfg ? cfg->name : "";
    if (ObjType::isGrowthEquip(item.getItemId())) {
        // The prefix is chosen before the clamp below, so a quality of 7 still reads 至尊 and then
        // takes colour 5. An item without a quality counts as 1.
        if (quality == 4) name = "绝世·" + name;
        if (quality >= 5) name = "至尊·" + name;
        quality = std::min(quality, HighestColour);
        name += "(" + std::to_string(cfg ? cfg->limitLevel : 0) + "阶)";
    }
    std::string mark = link.empty() ? "" : "<line:" + std::string(link) + ">";
    return GameUtil::getQualityRGBString(quality, 2) + mark + name;
}

std::string gangItemGrowth(const ItemData& item) {
    int grown = ObjType::isGrowthEquip(item.getItemId()) ? GrowthSystemManager::getEquipExtraCount(item) : 0;
    return grown > 0 ? "+" + std::to_string(grown) : "";
}

Ref<ItemData> gangRecordItem(ItemRecord item, const std::vector<ItemAttr>& extraAttrs) {
    // The record came by value, so the caller's own copy keeps its place.
    item.bagType = item.pos = 0; // it isn't the player's
    item.extraAttrList = extraAttrs;
    Ref<ItemData> piece = new ItemData(std::move(item));
    piece->growthCount = std::max(0, piece->getLevel());
    return piece;
}

} // namespace zk
