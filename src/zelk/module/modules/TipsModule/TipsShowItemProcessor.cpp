/*
 * Turns two kinds of news into tips for the panel that owns it: changes in the bag and updates of
 * the player's own data. An item goes to the upper queue, the lower one or both, as the flags in
 * its config say, while copper goes to the lower one. The upper queue is checked at once, the
 * lower one through a timer.
 */
#include "module/modules/TipsModule/TipsShowItemProcessor.h"

#include "base/Numbers.h"
#include "module/modules/TipsModule/TipsShowItemPanel.h"
#include "module/util/GameUtil.h"
#include "state/item/BagManager.h"
#include "state/player/RoleManager.h"
#include "tables/Item.h"

namespace zk {
namespace {

constexpr std::string_view CheckTimer = "TipsShowItemPanel_Delay_Check_Down";
constexpr ItemId Copper = 0xA0300001;

} // namespace

// The player's update is heard before his data takes it in, so the old value is still there.
void TipsShowItemProcessor::registerAll(bool isRegister) {
    registerCmd(&TipsShowItemProcessor::onUpdatePlayerDataRsp, isRegister, MsgManager::MSG_MAX_LEVEL);
    addEvent(EventName::SHOW_GET_ITEM_TIPS, &TipsShowItemProcessor::onShowGetItemEvent, isRegister);
}

void TipsShowItemProcessor::onUnload() { the<SchedulerCaller>().removeCaller(CheckTimer); }

void TipsShowItemProcessor::dispose() {
    // The waiting check is bound to the panel, so it has to go before the panel does.
    the<SchedulerCaller>().removeCaller(CheckTimer);
    _owner = nullptr;
    Processable::dispose();
}

void TipsShowItemProcessor::onShowGetItemEvent(const ItemChangeEvent& change) {
    const ItemConfig* cfg = the<BagManager>().getCfg(change.itemData.itemId);
    if (!cfg || !change.itemData.isGet || isGainUnseen(change.reason)) return;
    ItemRecord gained = change.itemData;
    // A changed stack comes with its new total: from 5 to 8, the tip says 3.
    if (change.oldItem) gained.count -= change.oldItem->getCount();
    ItemTip tip{.itemData = new ItemData(gained), .itemName = GameUtil::getQualityRGBString(cfg->quality) + cfg->name};
    if (cfg->tipUpItemFlag) {
        _owner->addUpWaitQueueWord(tip);
        _owner->checkShowUpItem();
    }
    if (cfg->tipDownItemFlag) {
        _owner->addDownWaitQueueWord(tip);
        checkSoon();
    }
}

void TipsShowItemProcessor::onUpdatePlayerDataRsp(const GCPlayerDataUpdata& update) {
    auto copper = RoleManager::valueIn(update, RoleProp::tael);
    // An update to 1500 while 1200 is still held gives 300. One without tael gives 0 and ends at
    // the next line.
    std::int64_t gain = copper ? subClamped(*copper, the<RoleManager>().getProp(RoleProp::tael)) : 0;
    if (gain <= 0 || isGainUnseen(update.reason)) return;
    if (update.reason == PLAY_CHARGE_NOTIFY_REASON::goldtotael) return; // the blessing shows it itself
    _owner->addDownWaitQueueWord({.itemKey = Copper, .count = gain});
    checkSoon();
}

void TipsShowItemProcessor::checkSoon() {
    // One waiting check serves all tips that arrive before it runs.
    if (!the<SchedulerCaller>().hasCaller(CheckTimer))
        the<SchedulerCaller>().addCaller(CheckTimer, {_owner, &TipsShowItemPanel::checkShowDownItem}, 1, 1);
}

} // namespace zk
