#include "module/util/ItemTips.h"

#include "engine/Node.h"
#include "loaddata/Bag.h"
#include "loaddata/Equip.h"
#include "module/ModuleManager.h"
#include "protocol/ObjType.h"
#include "state/item/BagManager.h"
#include "state/player/RoleManager.h"

namespace zk::GameUtil {

void clickItemDataHandler(const Ref<ItemData>& item, const ItemTipsOptions& options) {
    // Without an item or its table entry nothing opens and nothing is told.
    if (!item || !the<BagManager>().getCfg(item->getItemId())) return;
    auto& modules = the<ModuleManager>();
    ItemId id = item->getItemId();
    int mode = item->getBagType();
    Ref<ItemData> shown = item; // what lies in no bag can't be used or sold: it may be somebody else's
    if (options.hideBtn && mode) {
        // The bag type is cleared on a new ItemData, since clearing it on the item itself would
        // change it for everyone who holds that item.
        shown = new ItemData(item->record());
        shown->getItemData()->bagType = 0;
    }
    // The first kind that matches wins, so the order counts. The test for neither equipment nor
    // growth equipment sends all remaining items to the plain window; only equipment gets to the
    // last two branches.
    if (ObjType::isRubble(id)) modules.openOrTell(RubbleTipsPopData{.itemData = shown});
    else if (ObjType::isRing(id))
        modules.openOrTell(RingTipsData{
            .itemData = shown, .mode = shown->getBagType(), .playerData = nullptr, .hideBtn = options.hideBtn});
    else if (ObjType::isPet(id)) modules.openOrTell(PetTipsPopData{.itemData = shown});
    else if (ObjType::isSoldier(id)) modules.openOrTell(SoldierTipsPopData{.itemData = shown});
    else if (ObjType::isSoldierEquip(id)) modules.openOrTell(SoldierEquipTipsData{shown});
    else if (!ObjType::isEquip(id) && !ObjType::isGrowthEquip(id)) modules.openOrTell(PropTipsData{.itemData = shown});
    else if (ObjType::isFlyEquip(id) || ObjType::isGrowthEquip(id))
        modules.openOrTell(EquipTipsPopData{.itemData = item,
                                            .mode = mode,
                                            .playerData = nullptr,
                                            .hideBtn = options.hideBtn,
                                            .noCompaire = options.noCompaire,
                                            .compaireAll = options.compaireAll});
    else {
        // A bag type or an SId is enough to be real. A piece with an SId but no bag passes mode 0,
        // which differs from no mode at all, as passed for one that has neither.
        bool isReal = mode || item->getSId(); // then it gets no more best attributes
        modules.openOrTell(EquipTipsData{.itemData = item,
                                         .mode = isReal ? std::optional(mode) : std::nullopt,
                                         .eqstreData = item->getEqstreData(),
                                         .notBtns = options.hideBtn,
                                         .noCompare = options.noCompaire});
    }
}

} // namespace zk::GameUtil
