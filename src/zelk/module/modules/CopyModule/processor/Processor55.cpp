/*
 * Lets a player into the forbidden land against a number of passes that depends on how often he
 * has been there. With enough passes in the bag he enters at once, otherwise a window names the
 * price of the missing ones and its callback enters.
 */
#include "core/ClassRegistry.h"
#include "core/Language.h"
#include "loaddata/Boss.h"
#include "module/ModuleManager.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/CopyModule/processor/BossSceneProcessor.h"
#include "state/copy/CopyManager.h"
#include "state/item/BagManager.h"
#include "tables/Boss.h"

namespace zk {
namespace {

// The forbidden land, which takes a pass.
class Processor55 : public BossSceneProcessor {
public:
    bool checkEnterCdt(const CopyEntry& entry, const EnterFunc& enterFunc) override {
        auto& copies = the<CopyManager>();
        const CopyConfig* copy = copies.getCopyCfg(entry.worldId);
        const CopyProgress* progress = copies.getCopyItem(entry.worldId);
        // The ticket list holds one price for each entry, indexed by the entries already made.
        // With three tickets, two entries read index 2, and a third entry made means refusal. No
        // progress, or a negative count, reads the first.
        std::size_t entries = std::size_t(progress ? std::max(0, progress->times) : 0);
        if (!copy || entries >= copy->ticket.size()) {
            the<TipsWordManager>().showKey("boss_ruchangquanbuzu");
            return false;
        }
        CopyEntry paid = entry;
        // The flag is set on both ways in, also when the bag holds enough passes.
        paid.autoBuy = 1;
        const ItemCount& ticket = copy->ticket[entries];
        int held = the<BagManager>().getItemCount(ticket.itemId);
        if (held >= ticket.count) return enterFunc(paid);
        // If 5 passes are needed and 2 are held, 3 are missing, and at a price of 10 the window
        // shows 30.
        int missing = int(ticket.count) - held;
        the<ModuleManager>().openOrTell(
            BossItemTipsData{.itemId = ticket.itemId,
                             .bagCount = held,
                             .count = int(ticket.count),
                             .txt = L("boss_tiaozhanmanhuangjingdi"),
                             .countTxt = L("boss_xuyaoxiaohaotongxingzheng", ticket.count),
                             .priceTxt = L("boss_kexiaohaojinru", missing * copies.getBossOtherCfg().price),
                             .callback = {this, [=] {
                                              enterFunc(paid);
                                              the<ModuleManager>().close(BossItemTipsData::key);
                                          }}});
        return false;
    }
};

} // namespace
ZK_CLASS(Processor55)
} // namespace zk
