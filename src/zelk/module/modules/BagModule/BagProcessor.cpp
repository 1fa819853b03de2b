/*
 * Listens for changes of the bag, the worn equipment and the player, and passes each to the
 * matching update of the page. After a sort it also goes through the items and puts forward better
 * equipment and things to use. A check started by the page's timer asks for the removal of expired
 * items. Apart from the page, a manager keeps the red dot in step with whether the bag is full.
 */
#include "module/modules/BagModule/BagProcessor.h"

#include "core/RedPointManager.h"
#include "engine/AudioManager.h"
#include "events/Main.h"
#include "events/Role.h"
#include "events/Values.h"
#include "module/ModuleManager.h"
#include "module/manager/AlertManager.h"
#include "module/modules/BagModule/BagCon.h"
#include "state/item/BagManager.h"
#include "state/item/ElevateTipsManager.h"
#include "state/item/EquipManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {
namespace {

constexpr int SortSound = 2011, UsedAfterSorting = 2, FreePotions = 3;
constexpr ItemId Potions[] = {0x20010003, 0x20010004}; // gold members of that grade don't need them

} // namespace

// One list serves for adding and removing, so a handler entered here is also taken out again with
// the same flag.
void BagProcessor::registerAll(bool isRegister) {
    addEvent(EventName::BAG_POS_UPDATE_EVENT, &BagProcessor::onCells, isRegister);
    addEvent(EventName::BAG_ITEMS_SORT_EVENT, &BagProcessor::onBagSort, isRegister);
    addEvent(EventName::BAG_ITEMS_DEPOT, &BagProcessor::onBagDepot, isRegister);
    addEvent(EventName::DRESS_EQUIP_CHANGE_EVENT, &BagProcessor::onWorn, isRegister);
    addEvent(EventName::ROLE_MONEY_CHANGE_EVENT, &BagProcessor::onMoneyChange, isRegister);
    registerCmd(&BagProcessor::updateOnPropChange, isRegister);
    registerCmd(&BagProcessor::onGCRubbleObtainNotify, isRegister);
}

void BagProcessor::onCells(const CellRangeEvent& range) { _module->updateItems(range.first, range.last); }
void BagProcessor::onWorn() { _module->updateTrends(); }
void BagProcessor::onMoneyChange() { _module->updateMoney(); }
void BagProcessor::onBagDepot(const std::vector<int>& posList) { _module->batchOperationItemSuccess(posList); }

void BagProcessor::onBagSort(const ItemsSortEvent&) {
    the<AudioManager>().playAudio(SortSound);
    // The page is redrawn first; the hints below do not depend on it.
    _module->onSorted();
    auto& bag = the<BagManager>();
    auto& hints = the<ElevateTipsManager>();
    const PlayerRecord* human = the<RoleManager>().getHumanData();
    // Walks over a copy of the map, so a change to the bag during the loop can't break the
    // iteration.
    for (const auto& [pos, item] : ItemMap(bag.getBagItems())) {
        // The two hints are independent: an item may be put forward as better equipment, for quick
        // use, or both.
        if (auto better = bag.isGoodThings(*item); better.state != BagManager::EquipState::None)
            hints.pushBetterEequipt(*item, better.gain);
        const ItemConfig* cfg = bag.getItemCfg(item->getItemId());
        // Holds for exactly grade 3. A member of grade 3 gets no hint for 0x20010003, while one of
        // grade 2 does. Without player data nothing counts as free.
        bool isFree = human && human->getGoldMember() == FreePotions &&
                      std::ranges::find(Potions, item->getItemId()) != std::end(Potions);
        if (cfg && cfg->quickUse == UsedAfterSorting && !isFree && bag.canUseItem(*item)) hints.pushQuickUseItem(*item);
    }
}

void BagProcessor::updateOnPropChange(const GCPlayerDataUpdata& changes) {
    // The message can carry other properties too; only a change in the number of places matters
    // here, as money comes through its own event.
    if (RoleManager::valueIn(changes, RoleProp::cellNum)) _module->updateOpenCells();
}

void BagProcessor::onGCRubbleObtainNotify(const GCRubbleObtainNotify& gained) {
    the<ModuleManager>().open(ShowGetRubblePopData{gained.newRubbleList});
}

// A guardian that has run out stays, since its time can be bought again.
void BagProcessor::checkInvalid() {
    auto& bag = the<BagManager>();
    // One expired item is enough, since the request names no items and a single notice serves for
    // them together.
    bool isOver = std::ranges::any_of(bag.getBagItems(), [&](const auto& place) {
        const ItemData& item = *place.second;
        return bag.checkItemInvalid(item.getVanishTime()) &&
               !the<EquipManager>().getShouhuCfgByItemId(item.getItemId());
    });
    if (!isOver) return;
    // The request goes out from the notice's handler, not at once, so the player is told before
    // the items are removed.
    the<AlertManager>().showAlert({.alertType = "bagInvalid_tips",
                                   .content = "您的背包中存在过期道具,系统将其移除",
                                   .finishHandler = {this, [this] { request(CGDestroyVanishReq{}); }},
                                   .mode = AlertMode::YES,
                                   .yesLabel = "知道了"});
}

// While the bag is full its icon and its tab have a red dot.
class FullBagMark : public BaseManager {
protected:
    void registerAll(bool isRegister) override {
        hear<GCBagDataRsp, GCItemChangeNotify, GCBagSortRsp, GCSplitItemRsp, GCDressEquipRsp, GCUndressEquipRsp,
             GCMoveItemDepotRsp, GCPlayerDataUpdata>(isRegister);
    }

private:
    // Makes one look for each message type, because a handler is registered by the type of its
    // parameter. A further message that can fill or empty the bag only needs adding to the list
    // above.
    template <class... Messages> void hear(bool isRegister) { // after all state has taken them in
        (registerCmd(&FullBagMark::look<Messages>, isRegister, MsgManager::MSG_MIN_LEVEL), ...);
    }
    template <class Message> void look(const Message&) {
        // With no places known yet the bag does not count as full, which avoids a dot before the
        // player's data is there.
        bool full = the<RoleManager>().getProp(RoleProp::cellNum) > 0 && the<BagManager>().isBagFull();
        the<BagManager>().setCanBag(full);
        // Many of these messages leave the state as it was, so the dot and the event are touched
        // only when it flips.
        if (the<RedPointManager>().isIconMarked(IconStateEvent::Bag) == full) return;
        the<RedPointManager>().markIcon(IconStateEvent::Bag, full);
        // Sent after the icon is marked, so a listener that reads the mark finds the new state.
        the<EventManager>().dispatchEvent(EventName::ROLE_MODULE_CHECK_RED_WIDGET, IndexEvent{GameDef::ROLE_PAGE_BAG});
    }
};
ZK_MANAGER(FullBagMark)

} // namespace zk
