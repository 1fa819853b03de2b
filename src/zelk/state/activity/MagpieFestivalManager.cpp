/*
 * Reads the bridge's progress from the answer that OpenActivityManager keeps, and writes claims
 * back into it, so there is no second copy to keep in step. Both activities are found by their
 * kind at each call, as the open one may change. The red dots follow FestivalActivityManager,
 * whose event makes both be set again.
 */
#include "state/activity/MagpieFestivalManager.h"

#include "base/Format.h"
#include "core/RedPointManager.h"
#include "core/Spending.h"
#include "core/Tables.h"
#include "events/Activity.h"
#include "state/activity/FestivalActivityManager.h"
#include "state/activity/OpenActivityManager.h"

#include <algorithm>

namespace zk {

ZK_MANAGER(MagpieFestivalManager)
ZK_SPENDS(CGValentinePrizeReq, GCValentinePrizeRsp)
ZK_SPENDS(CGValentineOtherReq, GCValentineOtherRsp)
ZK_SPENDS(CGConvertFashionReq, GCConvertFashionRsp)

namespace {

bool holds(const std::vector<int>& keys, int key) { return std::ranges::find(keys, key) != keys.end(); }
void add(std::vector<int>& keys, int key) {
    // A key that is already listed isn't added twice, so a repeated answer changes nothing.
    if (!holds(keys, key)) keys.push_back(key);
}

} // namespace

void MagpieFestivalManager::registerAll(bool isRegister) {
    registerCmd(&MagpieFestivalManager::onGCValentinePrizeRsp, isRegister);
    registerCmd(&MagpieFestivalManager::onGCValentineOtherRsp, isRegister);
    addEvent(EventName::FESTIVAL_ACTIVITY_UPDATE_RED_POINT, &MagpieFestivalManager::updateReds, isRegister);
}

// Whichever activity the event was about, both dots are worked out anew.
void MagpieFestivalManager::updateReds() {
    auto& marks = the<FestivalActivityManager>();
    the<RedPointManager>().setRedState(RecordRed, marks.isCanget(getRecordActId()));
    the<RedPointManager>().setRedState(InstrumentRed, marks.isCanget(getInstrumentActId()));
}

// ---- the bridge

int MagpieFestivalManager::getRecordActId() const { return the<OpenActivityManager>().getOpenActIdByType(kRecord); }

// Hands out a reference, so the empty answer has to be static to outlive the call.
const GCValentineChargeRsp& MagpieFestivalManager::record() const {
    static const GCValentineChargeRsp none{};
    const auto* known = the<OpenActivityManager>().data<GCValentineChargeRsp>(getRecordActId());
    return known ? *known : none;
}

int MagpieFestivalManager::firstDayPrize() const {
    const auto& prizes = rowOrNone<ActivityConfig>(getRecordActId()).reward;
    // Keys count from 1 and the vector from 0, hence the - 1. With prizes for 1, 3 and 7 days,
    // chargeDay 3 and key 1 claimed, the result is 2.
    for (int key = 1; key <= int(prizes.size()); ++key)
        if (record().chargeDay >= prizes[std::size_t(key) - 1].days && !holds(record().prize, key)) return key;
    return 0;
}

int MagpieFestivalManager::firstPrizeOfToday() const {
    const auto& prizes = rowOrNone<ActivityConfig>(getRecordActId()).extraPrize;
    // The same search, but against the amount recharged today and the separate list otherPrize.
    for (int key = 1; key <= int(prizes.size()); ++key)
        if (record().todayCharge >= prizes[std::size_t(key) - 1].prizeCond && !holds(record().otherPrize, key))
            return key;
    return 0;
}

std::string MagpieFestivalManager::getPrizeLabelShowCfg(int key) const {
    const auto& prizes = rowOrNone<ActivityConfig>(getRecordActId()).reward;
    if (key < 1 || key > int(prizes.size())) return "";
    int days = prizes[std::size_t(key) - 1].days;
    // Asked before the days are compared, because a claimed prize has its days reached, too, and
    // would read as claimable.
    if (holds(record().prize, key)) return "已领取";
    return record().chargeDay >= days ? std::string("可领取") : format("累充%d天", days);
}

void MagpieFestivalManager::onGCValentinePrizeRsp(const GCValentinePrizeRsp& claimed) {
    if (auto* known = the<OpenActivityManager>().data<GCValentineChargeRsp>(getRecordActId()))
        add(known->prize, claimed.prizeKey);
}

void MagpieFestivalManager::onGCValentineOtherRsp(const GCValentineOtherRsp& claimed) {
    auto* known = the<OpenActivityManager>().data<GCValentineChargeRsp>(getRecordActId());
    if (!known) return;
    // This answer brings a new count of days along with the claim, so a prize for the days may
    // become claimable through it.
    known->chargeDay = claimed.chargeDay;
    add(known->otherPrize, claimed.prizeKey);
}

// ---- the words

int MagpieFestivalManager::getInstrumentActId() const {
    return the<OpenActivityManager>().getOpenActIdByType(kInstrument);
}

} // namespace zk
