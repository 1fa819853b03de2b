/*
 * Stores what the server tells of sign-ins, login gifts, level gifts and blessings, and decides
 * from that and the tables what waits on each page of the hall. Full answers replace the stored
 * part, while answers to a sign-in or a claim change it in place; both end in tellChange(), which
 * sets the red points and tells the screens. Sign-ins, login gifts and blessings are optional, and
 * until they are known their pages have nothing to claim. A blessing can become free by the
 * passing of time alone, so a timer calls tellChange() for it.
 */
#include "state/activity/BenefitManager.h"

#include "core/Date.h"
#include "core/InGame.h"
#include "core/RedPointManager.h"
#include "core/Spending.h"
#include "core/Tables.h"
#include "events/Activity.h"
#include "events/Day.h"
#include "state/activity/OnLineManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {

ZK_MANAGER(BenefitManager)
ZK_IN_GAME(4, [] { the<BenefitManager>().ask(); })
ZK_SPENDS(CGReportReq, GCReportRsp)
ZK_SPENDS(CGGetReportLevelAwardReq, GCGetReportLevelAwardRsp)
ZK_SPENDS(CGGetLoginGiftReq, GCGetLoginGiftRsp)
ZK_SPENDS(CGGetLevelGiftReq, GCGetGiftLevelDataRsp)
ZK_SPENDS(CGGiftCodeReq, GCGiftCodeRsp)
ZK_SPENDS(CGgoldtotaelReq, GCgoldtotaelRsp)

namespace {

constexpr int HallIcon = 103;
constexpr std::string_view FreeTimer = "BenefitManager_free";

bool contains(const std::vector<int>& list, int value) { return std::ranges::count(list, value) > 0; }

} // namespace

void BenefitManager::registerAll(bool isRegister) {
    registerCmd(&BenefitManager::onGCGetReportCountRsp, isRegister);
    registerCmd(&BenefitManager::onGCReportRsp, isRegister);
    registerCmd(&BenefitManager::onGCGetReportLevelAwardRsp, isRegister);
    registerCmd(&BenefitManager::onGCGetLoginGiftDataRsp, isRegister);
    registerCmd(&BenefitManager::onGCGetLoginGiftRsp, isRegister);
    registerCmd(&BenefitManager::onGCGetGiftLevelDataRsp, isRegister);
    registerCmd(&BenefitManager::onGCgoldtotaelDate, isRegister);
    registerCmd(&BenefitManager::onGCPlayerDataUpdata, isRegister, MsgManager::MSG_STATE_LEVEL - 1); // his new level
    registerCmd(&BenefitManager::onRecharged, isRegister);
    addEvent(EventName::NEW_DAY, &BenefitManager::ask, isRegister);
    addEvent(EventName::ONLINE_AWARD_CHANGE, &BenefitManager::onOnline, isRegister);
}

// The timer refers to this object, so it must not outlast it. clear() goes through here as well.
void BenefitManager::onUnload() { the<SchedulerCaller>().removeCaller(FreeTimer); }

void BenefitManager::clear() {
    onUnload();
    _sign.reset(), _login.reset(), _blessings.reset();
    _levelGifts = {};
    _showIndex = kSign;
}

// Also the handler of NEW_DAY, so the stored counts are renewed when the day changes.
void BenefitManager::ask() {
    request(CGGetReportCountReq{});
    request(CGGetGiftLevelDataReq{});
    request(CGGetgoldtotaelDateReq{});
    the<OnLineManager>().onCGGetDailyOnlineDataReq();
}

void BenefitManager::tellChange() {
    bool any = false;
    // kLogin lies outside this range and has its own icon below. The notice, code and kSit pages
    // end in the default branch of canGetByIndex() and never light the hall.
    for (int page = kSign; page <= kSit; ++page) any |= canGetByIndex(page);
    the<RedPointManager>().markIcon(HallIcon, any);
    the<RedPointManager>().markIcon(LoginIcon, canGetByIndex(kLogin));
    the<EventManager>().dispatchEvent(EventName::BENEFI_RED_POIND_EVENT);
}

bool BenefitManager::canGetByIndex(int pageId) const {
    switch (pageId) {
    case kSign: {
        if (!_sign) return false;
        auto isReady = [this](int day) { return getSignChestState(day) == SignChestState::kEnable; };
        return _sign->todayState == SignState::kEnable || _sign->todayState == SignState::kSecondEnable ||
               std::ranges::any_of(getSignChestDays(), isReady);
    }
    case kLevelGift:
        return std::ranges::any_of(require<GiftLevelConfig>(), [this](const auto& row) {
            // The number left is -1 for a gift without limit, so anything but 0 will do.
            return checkLevelGiftCanget(row.second) == LevelGiftState::kCanGet && getLevelGiftNum(row.second.index);
        });
    case kOnline: return the<OnLineManager>().canDraw();
    case kBlessing: return isBlessingFree();
    case kLogin:
        // Subtracts the claimed days from those granted: with 1, 2, 3 in loginGiftReceive and 1, 2
        // in loginGiftReceived, day 3 still waits.
        return _login && std::ranges::any_of(_login->loginGiftReceive,
                                             [this](int day) { return !contains(_login->loginGiftReceived, day); });
    default: return false;
    }
}

const NoticeConfig* BenefitManager::getNoticeData() const {
    const NoticeConfig& notice = requireRecord<NoticeConfig>();
    return notice.content.empty() ? nullptr : &notice;
}

// ---- signing in

void BenefitManager::onGCGetReportCountRsp(const GCGetReportCountRsp& all) {
    _sign = all;
    // The count is compared with cells of the month, so it is kept between 0 and the number of its
    // days.
    _sign->count = std::clamp(all.count, 0, getSignTotalDay());
    tellChange();
}

void BenefitManager::onGCReportRsp(const GCReportRsp& signedIn) {
    // A sign-in may be answered before the full data is there; it then starts from a blank record.
    if (!_sign) _sign.emplace();
    _sign->count = std::clamp(signedIn.count, 0, getSignTotalDay());
    _sign->todayState = signedIn.todayState;
    tellChange();
}

void BenefitManager::onGCGetReportLevelAwardRsp(const GCGetReportLevelAwardRsp& chest) {
    if (!_sign) return;
    if (!contains(_sign->levelAwards, chest.times)) _sign->levelAwards.push_back(chest.times);
    tellChange();
}

int BenefitManager::getSignTotalDay() const {
    Date today;
    bool isLast = today.getMonth() == 12;
    // Twelve hours before the first of next month lies on the last day of this one, whose number
    // is the length of the month: from 1 May back to 30 April gives 30. In December the year goes
    // up by one and the month back to 1.
    Date next(Date::at(today.getYear() + isLast, isLast ? 1 : today.getMonth() + 1, 1) - 12 * 3600);
    return next.getDay();
}

SignState BenefitManager::getSignState(int cell) const {
    if (!_sign || cell < 1) return SignState::kDisable;
    // With 4 sign-ins and none today, cell 5 is enabled, 1 to 4 are finished and 6 is disabled.
    // After signing in the count is 5, and cell 5 shows todayState, which may offer a second
    // sign-in.
    if (cell == _sign->count + 1 && !isSignInToday()) return SignState::kEnable;
    if (cell > _sign->count) return SignState::kDisable;
    return cell == _sign->count && isSignInToday() ? _sign->todayState : SignState::kFinish;
}

const SignInConfig& BenefitManager::getSignDayCfg(int cell) const { return rowOrNone<SignInConfig>(cell); }

const SignInConfig& BenefitManager::getSignTodayCfg() const {
    // Gives the same cell before and after signing in: 4 + 1 with four sign-ins and none today,
    // then 5 + 0. While nothing is known, -1 is raised to 0 and cell 1 results.
    return getSignDayCfg(std::max(0, getSignInDays()) + !isSignInToday());
}

int BenefitManager::getSignInAwardRate() const {
    const SignInConfig& today = getSignTodayCfg();
    // A row with rate 2 and vipLevel 3 gives 2 from VIP 3 on and 1 below. A rate under 1 counts as
    // 1, so the award can't vanish.
    return the<RoleManager>().getProp(RoleProp::vipLevel) >= today.vipLevel ? std::max(1, today.rate) : 1;
}

std::vector<Reward> BenefitManager::getSignInCfgByCareer(int cell) const {
    const auto& awards = getSignDayCfg(cell).awards;
    const PlayerRecord* human = the<RoleManager>().getHumanData();
    int career = human ? human->getCareer() : 1;
    // Must come before the clamp, whose upper bound would be 0 and thus below its lower one, which
    // is undefined.
    if (awards.empty()) return {};
    // Careers count from 1 and the lists from 0. A career beyond the last list gets the last one,
    // and without player data career 1 is taken.
    return awards[std::size_t(std::clamp<std::int64_t>(career, 1, std::ssize(awards))) - 1];
}

std::vector<int> BenefitManager::getSignChestDays() const {
    std::vector<int> days;
    for (const auto& [day, chest] : require<SignChestConfig>()) days.push_back(int(day.number));
    return days;
}

const SignChestConfig& BenefitManager::getSignChestCfgByDay(int day) const { return rowOrNone<SignChestConfig>(day); }

BenefitManager::SignChestState BenefitManager::getSignChestState(int day) const {
    // The chest for day 5 can be opened from the fifth sign-in on, and stays so until its day is
    // among levelAwards.
    if (!_sign || _sign->count < day) return SignChestState::kDisable;
    return contains(_sign->levelAwards, day) ? SignChestState::kFinish : SignChestState::kEnable;
}

// ---- login days

void BenefitManager::onGCGetLoginGiftDataRsp(const GCGetLoginGiftDataRsp& all) {
    _login = all;
    tellChange();
}

void BenefitManager::onGCGetLoginGiftRsp(const GCGetLoginGiftRsp& gift) {
    if (!_login) return;
    if (!contains(_login->loginGiftReceived, gift.day)) _login->loginGiftReceived.push_back(gift.day);
    tellChange();
}

bool BenefitManager::checkLoginOpen() const {
    // Goes by the whole table, so days not yet granted keep it open too, unlike the red point,
    // which looks at granted days alone.
    return _login && std::ranges::any_of(require<GiftLoginConfig>(), [this](const auto& row) {
               return !contains(_login->loginGiftReceived, int(row.first.number));
           });
}

// ---- levels

void BenefitManager::onGCGetGiftLevelDataRsp(const GCGetGiftLevelDataRsp& all) {
    _levelGifts = all;
    tellChange();
}

void BenefitManager::onGCPlayerDataUpdata(const GCPlayerDataUpdata& changes) {
    // Level gifts are judged against the player's level, so one can become claimable without any
    // message about gifts.
    if (RoleManager::valueIn(changes, RoleProp::level) || RoleManager::valueIn(changes, RoleProp::transLevel))
        tellChange();
    if (RoleManager::valueIn(changes, RoleProp::vipLevel)) request(CGGetgoldtotaelDateReq{}); // it allows him more
}

int BenefitManager::getLevelGiftNum(int index) const {
    auto found = _levelGifts.levelGiftNum.find(index);
    return found == _levelGifts.levelGiftNum.end() ? -1 : found->second;
}

BenefitManager::LevelGiftState BenefitManager::checkLevelGiftCanget(const GiftLevelConfig& gift) const {
    // Tested first, as a claimed gift would otherwise pass the level test again. How many are left
    // plays no part here; canGetByIndex() adds that.
    if (contains(_levelGifts.levelGiftReceived, gift.index)) return LevelGiftState::kGot;
    return the<RoleManager>().getAllLevel() >= gift.level ? LevelGiftState::kCanGet : LevelGiftState::kTooLow;
}

bool BenefitManager::checkLevelGiftgettedAll() const {
    // An empty table counts as all claimed.
    return std::ranges::all_of(require<GiftLevelConfig>(), [this](const auto& row) {
        return checkLevelGiftCanget(row.second) == LevelGiftState::kGot;
    });
}

// ---- blessings

void BenefitManager::onGCgoldtotaelDate(const GCGetgoldtotaelDateRsp& blessings) {
    _blessings = blessings;
    tellChange();
    // The interval is in minutes and the times in seconds: with lastTime 1000 and interval 10 the
    // next one is ready at 1600, so at 1300 the wait is 300.
    std::int64_t ready = addClamped(blessings.lastTime, rowOrNone<GoldToTaelConfig>().interval * 60);
    std::int64_t wait = subClamped(ready, the<SchedulerCaller>().getServerTime());
    constexpr std::int64_t Longest = 86400;
    // A wait of more than a day gets no timer; NEW_DAY asks again, and the answer works it out
    // anew. In that case, and when nothing is left to wait for, a timer from an earlier answer is
    // removed.
    if (wait > 0 && wait <= Longest)
        the<SchedulerCaller>().addCaller(FreeTimer, {this, &BenefitManager::tellChange}, 1, double(wait));
    else the<SchedulerCaller>().removeCaller(FreeTimer);
}

bool BenefitManager::isBlessingFree() const {
    // Needs both a use left within the allowed count and the interval passed, so the timer may
    // fire without lighting anything.
    return _blessings && _blessings->useTaelCount < _blessings->allTaelCount &&
           the<SchedulerCaller>().getServerTime() >=
               addClamped(_blessings->lastTime, rowOrNone<GoldToTaelConfig>().interval * 60);
}

} // namespace zk
