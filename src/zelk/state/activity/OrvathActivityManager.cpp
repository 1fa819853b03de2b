/*
 * Stores server answers by their type, so that a page can fetch the latest one of a kind without
 * an activity id. Answers that carry full data go through keep, while answers to a claim,
 * purchase, refresh or draw go through change, which also writes them into the full data already
 * held. The open activities arrive separately and are stored by function.
 */
#include "state/activity/OrvathActivityManager.h"

namespace zk {

ZK_MANAGER(OrvathActivityManager)

template <class... Answers> void OrvathActivityManager::keepAll(bool isRegister) {
    (registerCmd(&OrvathActivityManager::keep<Answers>, isRegister), ...);
}

// Takes over the fields of the same name.
template <class Change, class Answer> void OrvathActivityManager::change(const Change& change) {
    // The change is kept under its own type too, so data can return it even when there is no full
    // answer to update.
    keep(change);
    auto found = _answers.find(typeid(Answer));
    // Without the full answer there is nothing to merge into, and none is made up from the partial
    // one.
    if (found == _answers.end()) return;
    eachField(*found->second.template find<Answer>(), [&](std::string_view name, auto& to) {
        eachField(change, [&](std::string_view changed, const auto& from) {
            // The type test must happen at compile time, because the two loops pair fields of
            // unrelated types whose assignment would not compile. A field that only one side has
            // stays as it was.
            if constexpr (std::is_same_v<std::decay_t<decltype(from)>, std::decay_t<decltype(to)>>)
                if (name == changed) to = from;
        });
    });
}

void OrvathActivityManager::registerAll(bool isRegister) {
    using Self = OrvathActivityManager;
    registerCmd(&Self::onGCCelebrationActivityRsp, isRegister);
    keepAll<GCConsumeRankExtraRsp, GCChargeRankExtraRsp, GCChargeGiftDataRsp, GCChestCarnivalDataRsp,
            GCTreasureGiftDataRsp, GCShapeDiscountRsp, GCServerTreasureRsp, GCServerDoubleDataRsp, GCTortoiseDataRsp,
            GCSecretShopDataRsp, GCGrowthShopDataRsp, GCLuckyRichDataRsp>(isRegister);
    registerCmd(&Self::change<GCChargeGiftPrizeRsp, GCChargeGiftDataRsp>, isRegister);
    registerCmd(&Self::change<GCChestCarnivalPrizeRsp, GCChestCarnivalDataRsp>, isRegister);
    registerCmd(&Self::change<GCTreasureGiftPrizeRsp, GCTreasureGiftDataRsp>, isRegister);
    registerCmd(&Self::change<GCSecretRefreshRsp, GCSecretShopDataRsp>, isRegister);
    registerCmd(&Self::change<GCSecretShopBuyRsp, GCSecretShopDataRsp>, isRegister);
    registerCmd(&Self::change<GCGrowthShopBuyRsp, GCGrowthShopDataRsp>, isRegister);
    registerCmd(&Self::change<GCLuckyRichLotteryRsp, GCLuckyRichDataRsp>, isRegister);
    registerCmd(&Self::change<GCLuckyRichPrizeRsp, GCLuckyRichDataRsp>, isRegister);
}

void OrvathActivityManager::clear() {
    _open.clear();
    _answers.clear();
}

const std::map<int, int>* OrvathActivityManager::getOpenActMap(int funcId) const {
    auto found = _open.find(funcId);
    return found == _open.end() ? nullptr : &found->second;
}

} // namespace zk
