/*
 * Turns the server's notices of changed items and player values into bag contents, tips, log lines
 * and flying icons. An item change is written into BagManager at once, then waits in
 * _delayDealDataList, from which a timer lets handleNext take one at a time. handle() sorts it
 * into gain or loss, and gained() goes on to offer what can be used or worn. Rises in money take a
 * path of their own through onPlayerData, which compares the update with the values RoleManager
 * still holds.
 */
#include "module/modules/MainModule/processor/ItemProcessor.h"

#include "core/ClassRegistry.h"
#include "core/Language.h"
#include "engine/Scene.h"
#include "events/Main.h"
#include "loaddata/Bag.h"
#include "loaddata/OrvathActivity.h"
#include "module/LayerManager.h"
#include "module/ModuleManager.h"
#include "module/common/UIUtilWidgets.h"
#include "module/manager/Busy.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/GameUtil.h"
#include "state/item/BagManager.h"
#include "state/item/ElevateTipsManager.h"
#include "state/people/ChatManager.h"
#include "state/player/RoleManager.h"
#include "state/shop/VipManager.h"

namespace zk {

ZK_CLASS(ItemProcessor)

namespace {

namespace Reason = PLAY_CHARGE_NOTIFY_REASON;
constexpr std::string_view ChangeTimer = "delay_deal_itemData", PopTimer = "ShowPop_delay_check",
                           GoldTimer = "item_processor_show_gold_effect_lock";
constexpr int FewCells = 3;
constexpr ItemId Voucher = 0x20020001; // pays for a recharge
constexpr int GoldPieces = 6, MostPieces = 10;
constexpr auto GoldPiece =
    "image/zhujiemian_yuanbao.png|image/zhujiemian_yuanbao1.png|image/zhujiemian_yuanbao2.png"; // as it turns

bool isIgnored(int reason) { return RoleProp::itemChangeIgnoreMap.contains(reason); }

struct Told {
    std::string colour, name;
};
// A quality of 0 in the record falls back on the configured one. An item without configuration
// gets an empty name, so the tip still appears with its count.
Told nameOf(const ItemRecord& record) {
    const ItemConfig* cfg = the<BagManager>().getCfg(record.itemId);
    int quality = record.quality ? record.quality : GameUtil::getConfigQuality(record.itemId);
    return {GameUtil::getQualityRGBString(quality, 3), cfg ? cfg->name : ""};
}

// What he earns by fighting flies behind the windows, where the fight goes on.
Node* coinLayer(int reason) {
    Node* screens = the<LayerManager>().getLayer(LAYER::FRAME_LAYER);
    if (!isOfFight(reason)) return screens;
    Node* behind = screens->child("coins");
    return behind ? behind : screens->add<Node>()->z(-1)->name("coins");
}

void tip(std::string_view textKey, const Told& item, int count) {
    the<TipsWordManager>().showGain(L(textKey) + item.colour + item.name + "*" + std::to_string(count));
}

} // namespace

void ItemProcessor::registerAll(bool isRegister) {
    // Both handlers have to come before other listeners: the bag must be up to date when those
    // read it, and a rise in money shows only against the old value.
    registerCmd(&ItemProcessor::onItemChange, isRegister, MsgManager::MSG_MAX_LEVEL);
    registerCmd(&ItemProcessor::onPlayerData, isRegister, MsgManager::MSG_MAX_LEVEL);
}

void ItemProcessor::dispose() {
    // The callback of ChangeTimer points at this object, so the timer must not outlive it.
    for (std::string_view timer : {ChangeTimer, PopTimer, GoldTimer}) the<SchedulerCaller>().removeCaller(timer);
    Processable::dispose();
}

void ItemProcessor::onItemChange(const GCItemChangeNotify& notify) {
    auto& bag = the<BagManager>();
    for (const ItemRecord& record : notify.changeItemList) {
        // A bagType of 0 counts as the player's bag. Changes elsewhere are stored without tip, log
        // or queue.
        if (record.bagType && record.bagType != GameDef::BAGTYPE_BAG) { // worn, or in the warehouse
            bag.updateItemData(record);
            continue;
        }
        ItemData* before = bag.getBagDataByPos(record.pos);
        // A copy, since the write below may change or drop the item in the cell, while handle()
        // later needs the old count and, for an emptied cell, the old record.
        Ref<ItemData> oldItem = before ? new ItemData(before->record()) : nullptr;
        // Marked before the write, so the bag receives the record with its flag. From 3 to 5
        // pieces is a gain, from 5 to 3 is not; in an empty cell any positive count is one.
        record.isGet = record.count > 0 && (!oldItem || record.count > oldItem->getCount());
        bag.updateItemData(record);
        ItemChangeEvent change{.itemData = record, .reason = notify.reason};
        change.oldItem = oldItem;
        change.newItem = bag.getBagDataByPos(record.pos);
        _delayDealDataList.push_back(std::move(change));
    }
    if (!_delayDealDataList.empty() && !the<SchedulerCaller>().hasCaller(ChangeTimer))
        the<SchedulerCaller>().addCaller(ChangeTimer, {this, &ItemProcessor::handleNext}, 0, .1);
}

// The tick that finds the queue empty ends the timer and does the closing work, so a burst of
// changes gets it once, after the last of them.
void ItemProcessor::handleNext() {
    if (!_delayDealDataList.empty()) {
        ItemChangeEvent next = std::move(_delayDealDataList.front());
        _delayDealDataList.pop_front();
        return handle(next);
    }
    the<SchedulerCaller>().removeCaller(ChangeTimer);
    // Takes back the warning that gained() gives: 4 free cells clear it, 3 don't.
    if (the<BagManager>().getFreeCellNum() > FewCells)
        the<EventManager>().dispatchEvent(EventName::EVENT_BAGFILLED, false);
    the<SchedulerCaller>().addCaller(PopTimer,
                                     {this,
                                      [] {
                                          if (!the<BagManager>().getNeedtoShowItems().empty() &&
                                              the<ModuleManager>().exists("showGetPop"))
                                              the<ModuleManager>().open("showGetPop");
                                      }},
                                     1, .8);
}

void ItemProcessor::handle(const ItemChangeEvent& change) {
    the<EventManager>().dispatchEvent(EventName::SHOW_GET_ITEM_TIPS, change);
    const ItemRecord& record = change.itemData;
    // A number of pieces is never negative, whatever a server says.
    int before = change.oldItem ? std::max(0, int(change.oldItem->getCount())) : 0,
        now = std::max(0, int(record.count));
    if (now > before) return gained(change, now - before);
    // Stands ahead of the ignore test, so used vouchers are counted even if their reason is a
    // silent one. From 5 to 3 reports 2.
    if (record.itemId == Voucher && change.reason == Reason::useItem)
        the<VipManager>().setDaiJingQuangUseTime(before - now);
    if (now == before || isIgnored(change.reason)) return;
    ItemRecord gone = record;
    // An emptied cell may come with item id 0; the name is then taken from the item that was
    // there.
    if (!gone.itemId && change.oldItem) gone = change.oldItem->record();
    Told item = nameOf(gone);
    bool destroyed = now == 0 && change.reason == Reason::destroyItem;
    tip(destroyed ? "ItemProcessor_qingChu" : "ItemProcessor_xiaoHao", item, before - now);
    the<ChatManager>().writeSysLog(destroyed ? "itemDestroy" : "itemConsume", before - now, item.colour, item.name);
}

void ItemProcessor::gained(const ItemChangeEvent& change, int count) {
    auto& bag = the<BagManager>();
    auto& events = the<EventManager>();
    bool ignored = isIgnored(change.reason);
    // Ignored reasons give neither tip nor log. For a cell that already held something they end
    // here, while a newly filled cell still goes on to the offers below.
    if (ignored && change.oldItem) return;
    if (!ignored) {
        Told item = nameOf(change.itemData);
        if (change.reason != Reason::reportget && !isGainUnseen(change.reason)) tip("ItemProcessor_huoDe", item, count);
        bool bought = change.reason == Reason::bagShopBuy || change.reason == Reason::mallBuy;
        the<ChatManager>().writeSysLog(bought ? "buyItem" : "itemGet", count, item.colour, item.name);
    }
    if (!change.newItem) return;
    bool isSeen = the<ModuleManager>().isOpen(OrvathOpenEquipData::key); // there: the egg shows what was in it
    if (RoleProp::needtoShowReasonMap.contains(change.reason) && !isSeen)
        bag.pushNeedtoShowItem({change.newItem, count, change.reason});
    const ItemConfig* cfg = bag.getItemCfg(change.itemData.itemId);
    if (cfg && cfg->quickUse > 0 && bag.canUseItem(*change.newItem))
        the<ElevateTipsManager>().pushQuickUseItem(*change.newItem);
    if (auto better = bag.isGoodThings(*change.newItem); better.state == BagManager::EquipState::Better) {
        events.dispatchEvent(EventName::GET_NEW_EQUIP_EVENT, ItemIdEvent{change.itemData.itemId});
        the<ElevateTipsManager>().pushBetterEequipt(*change.newItem, better.gain);
    }
    if (bag.getFreeCellNum() <= FewCells) events.dispatchEvent(EventName::EVENT_BAGFILLED, true);
}

// ---- money that flies to the player's portrait

void ItemProcessor::onPlayerData(const GCPlayerDataUpdata& update) {
    std::vector<UIUtil::FlyingIcons> pieces;
    for (const auto& [name, itemId] : RoleProp::needFlyEffectMap) {
        int key = RoleProp::propNum().at(name);
        auto value = RoleManager::valueIn(update, key);
        if (!value || *value <= the<RoleManager>().getProp(key)) continue;
        if (key != RoleProp::gold && key != RoleProp::bindGold) {
            // The cap is applied as a double before the cast, so a huge gain can't overflow the
            // int: 3 gained send 3 pieces, 250 send 10.
            pieces.push_back(
                {.itemId = ItemId(itemId),
                 .count = int(std::min<double>(double(*value) - double(the<RoleManager>().getProp(key)), MostPieces))});
        } else if (!the<SchedulerCaller>().hasCaller(GoldTimer)) {
            // The callback does nothing; the timer's presence is the lock. gold and bindGold share
            // it, so when both rise in one update a single shower of six pieces flies.
            the<SchedulerCaller>().addCaller(GoldTimer, Callback<void(double)>([](double) {}), 1, 2);
            pieces.push_back({.iconUrl = GoldPiece, .count = GoldPieces});
        }
    }
    Size screen = the<Scene>().size();
    UIUtil::showEffectTo(pieces, coinLayer(update.reason), {170, screen.height - 20}, {screen.width / 2, 200});
}

} // namespace zk
