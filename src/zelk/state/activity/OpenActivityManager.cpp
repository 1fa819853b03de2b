/*
 * Keeps the last answer of the server for each activity, whatever its kind, and tells from the
 * activity table which activities are open. An answer is stored under its activity's id together
 * with a function that knows its type, so a claim can be noted without asking which kind it is.
 * Progress and claimed prizes are reached through pointers into the stored answer. Opening,
 * settling and closing times are worked out with the day the server opened.
 */
#include "state/activity/OpenActivityManager.h"

#include "core/OpenTime.h"
#include "core/Spending.h"
#include "core/Tables.h"
#include "state/player/RoleManager.h"

#include <algorithm>
#include <limits>

namespace zk {

ZK_MANAGER(OpenActivityManager)
ZK_SPENDS(CGServiceActivityPrizeReq, GCServiceActivityPrizeRsp)

namespace {

// What a claim changes in the answer of a kind of activity.
template <class Answer> void noteClaim(Answer& known, int key) {
    // Each block is compiled only for answers that have the field, so one function serves all
    // kinds and an answer may pass through several blocks. The repeatable prize just uses up a
    // turn and returns: in the list of claimed prizes it would look as if it could be had only
    // once.
    if constexpr (requires { known.leftTimes; })
        if (key == OpenActivityManager::kRepeatablePrize) {
            if (known.leftTimes > 0) --known.leftTimes;
            return;
        }
    if constexpr (requires { known.prize; })
        if (std::ranges::find(known.prize, key) == known.prize.end()) known.prize.push_back(key);
    if constexpr (requires { known.prizeState; }) {
        // Writing through [] adds an entry for a key that the server hadn't told.
        known.prizeState[key] = AMState::kGot;
        // A count that is missing starts at 0 and stays there instead of going negative.
        if (int& left = known.prizeCount[key]; left > 0) --left;
    }
    // Stops at the largest int, as one more would overflow.
    if constexpr (requires { known.convertMap; })
        if (int& made = known.convertMap[key]; made < std::numeric_limits<int>::max()) ++made;
    // Key 1 is today's prize, 2 the extra one, and any other key the one for going on.
    if constexpr (requires { known.todayPrize; })
        (key == 1 ? known.todayPrize : key == 2 ? known.extraPrize : known.continuePrize) = AMState::kGot;
}

} // namespace

template <class Answer> void OpenActivityManager::take(const Answer& answer) {
    Known& known = _known[answer.activityId];
    auto* kept = known.answer.template find<Answer>();
    // An answer of the same type is assigned in place, so the pointers to its process and prize
    // stay valid.
    if (kept) {
        *kept = answer;
        return;
    }
    // The first answer, or one of another type, replaces the entry as a whole. The claim function
    // is set together with the answer whose type it looks for, so its find() can't come back
    // empty. The pointers are taken afterwards, from the stored answer rather than from the
    // argument, and stay null for a kind without the field.
    known = {.answer = answer, .claim = [](const Data& data, int key) { noteClaim(*data.find<Answer>(), key); }};
    kept = known.answer.template find<Answer>();
    if constexpr (requires { kept->process; }) known.process = &kept->process;
    if constexpr (requires { kept->prize; }) known.prize = &kept->prize;
}

template <class... Answers> void OpenActivityManager::takeAll(bool isRegister) {
    (registerCmd(&OpenActivityManager::take<Answers>, isRegister), ...);
}

void OpenActivityManager::registerAll(bool isRegister) {
    // A kind of answer has to be listed here to be kept at all; an unlisted one leaves data() and
    // the claims below with nothing to work on.
    takeAll<GCTargetActivityRsp, GCUpgradeActivityRsp, GCCumulativeChargeRsp, GCConsumeTotalDataRsp,
            GCMServerUpgradeRsp, GCMServerChargeRsp, GCMServerChargeAllRsp, GCFestivalChargeRsp,
            GCFirstChargeActivityRsp, GCMobilizeActivityRsp, GCGangActivityDataRsp, GCMServerLigeanceRsp,
            GCRankActivityDataRsp, GCLoginActivityDataRsp, GCCreateGangDataRsp, GCConvertActivityRsp,
            GCContinueChargeRsp, GCLotteryDataRsp, GCFashionConvertRsp, GCValentineChargeRsp>(isRegister);
    registerCmd(&OpenActivityManager::onGCServiceActivityPrizeRsp, isRegister);
    registerCmd(&OpenActivityManager::onGCLotteryDrawRsp, isRegister);
    registerCmd(&OpenActivityManager::onGCRefreshLotteryRsp, isRegister);
}

void OpenActivityManager::onGCServiceActivityPrizeRsp(const GCServiceActivityPrizeRsp& claimed) {
    auto found = _known.find(claimed.activityId);
    // A claim for an activity whose answer hasn't come yet is dropped, as there is nothing to
    // change.
    if (found != _known.end()) found->second.claim(found->second.answer, claimed.prizeKey);
}

void OpenActivityManager::onGCLotteryDrawRsp(const GCLotteryDrawRsp& drawn) {
    auto* eggs = data<GCLotteryDataRsp>(drawn.activityId);
    if (!eggs) return;
    // A draw tells only some eggs, so they are merged one by one and the others keep their state.
    // A refresh, below, replaces the whole map and forgets the items.
    for (auto [egg, state] : drawn.lotteryMap) eggs->lotteryMap[egg] = state;
    for (auto [egg, item] : drawn.lotteryItemMap) eggs->lotteryItemMap[egg] = item;
    eggs->freeLottery = drawn.freeLottery, eggs->process = drawn.process;
}

void OpenActivityManager::onGCRefreshLotteryRsp(const GCRefreshLotteryRsp& fresh) {
    auto* eggs = data<GCLotteryDataRsp>(fresh.activityId);
    if (!eggs) return;
    eggs->lotteryMap = fresh.lotteryMap;
    eggs->lotteryItemMap.clear();
    eggs->freeRefresh = fresh.freeRefresh;
}

std::int64_t OpenActivityManager::getOpenActProcess(int activityId) const {
    auto found = _known.find(activityId);
    // 0 stands for an unknown activity as well as for a kind without progress.
    return found == _known.end() || !found->second.process ? 0 : *found->second.process;
}

const std::vector<int>& OpenActivityManager::getOpenActGettedList(int activityId) const {
    static const std::vector<int> none;
    auto found = _known.find(activityId);
    return found == _known.end() || !found->second.prize ? none : *found->second.prize;
}

std::int64_t OpenActivityManager::secondsOf(const OpenTime& time) {
    // The zk:: is needed, since the member of the same name would hide the free function.
    return zk::secondsOf(time, the<RoleManager>().getServerOpenTime());
}

ActivityConfig* OpenActivityManager::getCfg(int activityId) const { return require<ActivityConfig>().find(activityId); }

int OpenActivityManager::panelID2type(int activityId) const {
    const ActivityConfig* cfg = getCfg(activityId);
    return cfg ? cfg->activityType : 0;
}

bool OpenActivityManager::isOpenPage(int activityId) const {
    const ActivityConfig* cfg = getCfg(activityId);
    return cfg && isRunning(*cfg, the<RoleManager>().getServerOpenTime());
}

bool OpenActivityManager::isOngoing(int activityId) const {
    if (!isOpenPage(activityId)) return false;
    // A negative time means that no settlement is set, and then the activity goes on for as long
    // as its page is open. From the second of settlement the page may still be open while this is
    // already false.
    std::int64_t settled = secondsOf(getCfg(activityId)->settlementTime);
    return settled < 0 || the<SchedulerCaller>().getServerTime() < settled;
}

std::vector<int> OpenActivityManager::getIdByTypeList(int type) const {
    std::vector<int> ids;
    for (const auto& [key, cfg] : require<ActivityConfig>())
        if (cfg.activityType == type) ids.push_back(int(key.number));
    return ids;
}

int OpenActivityManager::getOpenActIdByType(int type) const {
    // If several of a kind are open, the first in the order of the table wins.
    for (int id : getIdByTypeList(type))
        if (isOpenPage(id)) return id;
    return 0;
}

std::int64_t OpenActivityManager::getCloseTime(int activityId) const {
    const ActivityConfig* cfg = getCfg(activityId);
    return cfg ? secondsOf(cfg->closeTime) : -1;
}

} // namespace zk
