/*
 * Decides what happens when the player uses something from his bag. checkAndUseItem first turns
 * away what can't be used or still cools down, then wears equipment, opens a popup or follows a
 * link, and only passes on to useItem what is left. A popup may come back to useItem later with a
 * place and a count. Items can move while a question is open, so isStillThere compares the place
 * again before the item is used.
 */
#include "module/manager/ItemUse.h"

#include "core/Language.h"
#include "core/Tables.h"
#include "loaddata/Bag.h"
#include "loaddata/OrvathActivity.h"
#include "module/ModuleManager.h"
#include "module/manager/AlertManager.h"
#include "module/manager/CDManager.h"
#include "module/manager/LinkManager.h"
#include "module/manager/TipsWordManager.h"
#include "protocol/GameEnum.h"
#include "protocol/ObjType.h"
#include "state/item/BagManager.h"
#include "state/player/RoleManager.h"
#include "state/player/SettingManager.h"
#include "tables/ItemUse.h"

namespace zk::GameUtil {
namespace {

// 54000 / 3600 = 15 hours. Exactly that much is still used without a question; only more than that
// asks.
constexpr std::int64_t MuchOfflineTime = 54000; // seconds
constexpr std::string_view OfflineTimeAlert = "guajika_offline_time";

bool coolsDown(ItemId id) {
    auto& cooldowns = the<CDManager>().getInstance(the<RoleManager>().getPlayerId());
    cooldowns.addSkillToCommonCDMap(id); // that of its group counts too
    return !cooldowns.checkCDOver(id);
}

// Whether the item has a popup of its own, or a place where it is used, which is open now. What is only needed for
// something else tells that.
bool opensPopup(const Ref<ItemData>& item, int pos, int count) {
    auto& modules = the<ModuleManager>();
    ItemId id = item->getItemId();
    // The comma drops what open returns: even if the popup doesn't open, this counts as handled
    // and the item isn't used up. The other branches do the same.
    if (id == GameDef::NAME_CHANGE_ROLE || id == GameDef::NAME_CHANGE_GANG)
        return modules.open(NameChangeData{.itemId = id}), true;
    if (id == ENUM::ITEM_ID::ORVATH_ITEMID_1 || id == ENUM::ITEM_ID::ORVATH_ITEMID_2)
        return modules.open(OrvathOpenEquipData{.itemData = item}), true;
    if (require<GiftSelectConfig>().find(id)) return modules.open(SelectableGiftData{.itemData = item}), true;
    const ItemUseConfig* use = require<ItemUseConfig>().find(id);
    // A row of its own wins. Otherwise the low 16 bits are cleared, so one row can serve a whole
    // range: 0x00120034 falls back to 0x00120000.
    if (!use) use = require<ItemUseConfig>().find(id & 0xFFFF0000);
    if (!use) return false;
    // A link goes before module and effect, whatever else the row holds.
    if (use->link) return the<LinkManager>().gotoLink(use->link), true;
    // False sends the item back to checkAndUseItem, which then uses it directly.
    if (use->module.empty() && use->effectId) return false; // a box
    if (use->module.empty()) return the<TipsWordManager>().showWord(the<BagManager>().getCfg(id)->desc), true;
    // This popup gets the place, the count and the price, and calls useItem itself, so the checks
    // made before it opened aren't made again.
    if (use->module == PropTakeGoldItemData::key)
        modules.open(PropTakeGoldItemData{.effectId = use->effectId,
                                          .pos = pos,
                                          .buyNum = count,
                                          .costData = use->price,
                                          .takeFun = [](int at, int boxes) { useItem(at, boxes); }});
    else modules.open(use->module, PropGoldRichargeTipsData{.itemData = item});
    return true;
}

} // namespace

bool isStillThere(const ItemData& item) {
    const ItemData* held = the<BagManager>().getBagDataByPos(item.getPos());
    // Equal item ids are enough for ordinary items, but two pieces of equipment can share one, so
    // the sId must match as well. An empty place counts as gone.
    if (held && held->getItemId() == item.getItemId() &&
        (!ObjType::isEquip(item.getItemId()) || held->getSId() == item.getSId()))
        return true;
    the<TipsWordManager>().showWord("物品已移除！");
    return false;
}

void useItem(int pos, int count) { the<BagManager>().useItem(pos, count); }

void checkAndUseItem(int pos, int count) {
    auto& bag = the<BagManager>();
    Ref<ItemData> item = bag.getBagDataByPos(pos);
    if (!item) return;
    if (std::string why = bag.whyNotUsable(*item); !why.empty()) return the<TipsWordManager>().showWord(why);
    ItemId id = item->getItemId();
    if (coolsDown(id)) return the<TipsWordManager>().showKey("bag_item_cooling");
    // Equipment is worn before the use table is looked at, so a row there has no effect on it.
    if (ObjType::isEquip(id) || ObjType::isGrowthEquip(id)) bag.dressEquip(pos);
    else if (!opensPopup(item, pos, count)) useItem(pos, count);
}

void useGuajika(int pos, int count) {
    Ref<ItemData> card = the<BagManager>().getBagDataByPos(pos);
    if (!card) return;
    if (the<SettingManager>().getOfflineTime() <= MuchOfflineTime) return useItem(pos, count);
    the<AlertManager>().showAlert({.alertType = OfflineTimeAlert,
                                   .content = L("setting_chaoguolixianshijian"),
                                   .finishHandler = {&the<AlertManager>(), [card, count](AlertMode answer) {
                                                         // The captured reference keeps the card's data alive
                                                         // while the alert waits. The place is read from it
                                                         // only now, and checked before use.
                                                         if (answer == AlertMode::YES && isStillThere(*card))
                                                             useItem(card->getPos(), count);
                                                     }}});
}

} // namespace zk::GameUtil
