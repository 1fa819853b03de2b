/*
 * Answers the requests for sign-ins, gifts and blessings, and keeps what each player has already
 * taken. Daily and monthly records come from helpers that start them anew when the day or month
 * has turned, so handlers go through those instead of reading the data directly. A gift handler
 * checks the limits first, then marks the gift as taken and gives it. The hook of each second adds
 * to login days and time online, which open further gifts. How many high level gifts are gone is
 * counted for the whole server.
 */
#include "base/Clock.h"
#include "core/Date.h"
#include "core/TableSteps.h"
#include "practice/Activities.h"
#include "practice/Forge.h"
#include "practice/Friends.h"
#include "practice/World.h"
#include "protocol/Benefit.h"
#include "protocol/ObjType.h"
#include "protocol/RoleProp.h"
#include "tables/Benefit.h"
#include "tables/Role.h"

#include <algorithm>

// What a player gets for coming back: sign-ins, login gifts, gifts for levels, draws for time online, blessings and
// gift codes.
namespace zk {
namespace {

constexpr int Reason = PLAY_CHARGE_NOTIFY_REASON::reportget, Blessing = PLAY_CHARGE_NOTIFY_REASON::goldtotael;
enum Error : int { TooLittleGold = 3, WrongCode = 134001, UsedCode, NotNow, NoneLeft };
constexpr int LoginDays = 7, Limited = 500; // gifts of the highest levels that the server has

bool contains(const std::vector<int>& list, int value) { return std::ranges::count(list, value) > 0; }
bool isToday(std::int64_t midnight) { return midnight == practiceMidnight(); }

// ---- signing in

struct SignIns {
    std::int64_t month = 0, day = 0, again = 0; // midnights before the last ones
    int count = 0;
    std::vector<int> chests{};
    ZK_FIELDS(month, day, again, count, chests)
};

SignIns& signInsOf(PracticePlayer& player) {
    SignIns& own = player.data<SignIns>();
    Date today;
    std::int64_t month = Date::at(today.getYear(), today.getMonth(), 1);
    // A new month starts the count and the chests from zero. The two midnights are carried over,
    // so whether he has signed in today doesn't depend on the month.
    if (own.month != month) own = {.month = month, .day = own.day, .again = own.again};
    return own;
}
// Who recharges may sign in once more.
SignState stateOf(PracticePlayer& player) {
    const SignIns& own = signInsOf(player);
    // The first sign-in is checked before the second, so the second can't be taken ahead of it.
    // After one sign-in today, a recharge since midnight decides between kSecondEnable and
    // kFirstFinish.
    if (!isToday(own.day)) return SignState::kEnable;
    if (isToday(own.again)) return SignState::kFinish;
    return practiceOn(player, Deed::Recharged, practiceMidnight()) > 0 ? SignState::kSecondEnable
                                                                       : SignState::kFirstFinish;
}

// ---- gifts

// Equipment has the attributes that were shown with it. A gift names the pieces of all careers.
void givePieces(PracticePlayer& player, const std::map<ItemId, std::vector<ItemAttr>>& pieces) {
    for (const auto& [itemId, attrs] : pieces)
        if (ObjType::careerOf(itemId) == player.role.career) practiceGivePiece(player, itemId, 0, attrs, Reason);
}

struct OwnWelfare {
    std::int64_t lastLogin = 0; // midnight before
    int loginDays = 0;
    std::vector<int> loginGifts{}, levelGifts{};
    std::vector<std::string> codes{};
    bool has = false; // it has begun for him
    ZK_FIELDS(lastLogin, loginDays, loginGifts, levelGifts, codes, has)
};

void tellLoginGifts(PracticePlayer& player) {
    OwnWelfare& own = player.data<OwnWelfare>();
    if (!own.has) return;
    GCGetLoginGiftDataRsp all{.loginGiftReceived = own.loginGifts};
    // All days reached are sent, those already received too, and the list stops at 7: after 9
    // login days it is still 1 to 7.
    for (int day = 1; day <= std::min(own.loginDays, LoginDays); ++day) all.loginGiftReceive.push_back(day);
    player.send(all);
}

struct LevelGiftsLeft {
    std::map<int, int> taken{};
    ZK_FIELDS(taken)
};
int levelGiftsLeft(PracticePlayer& player, const GiftLevelConfig& gift) {
    constexpr int RareFrom = 80;
    // -1 stands for a gift without a limit, unlike 0, which means none left; the handler refuses
    // at 0 alone.
    if (gift.level < RareFrom) return -1;
    // Level 80 has 500 / (1 + 0) = 500 gifts on the server, level 10080 has 500 / (1 + 1) = 250.
    // Those taken are subtracted, and the result stays at 0 or above, so it can't turn into the -1
    // of an unlimited gift.
    return std::max(0,
                    Limited / (1 + gift.level / 10000) - player.server.common.data<LevelGiftsLeft>().taken[gift.index]);
}
void tellLevelGifts(PracticePlayer& player) {
    GCGetGiftLevelDataRsp all{.levelGiftReceived = player.data<OwnWelfare>().levelGifts};
    for (const GiftLevelConfig* gift : rowsOf<GiftLevelConfig>())
        all.levelGiftNum[gift->index] = levelGiftsLeft(player, *gift);
    player.send(all);
}

// ---- time online

struct OnlineDay {
    std::int64_t day = 0;
    int seconds = 0;
    std::map<int, ItemId> drawn{}; // by minutes
    ZK_FIELDS(day, seconds, drawn)
};
OnlineDay& onlineOf(PracticePlayer& player) {
    OnlineDay& own = player.data<OnlineDay>();
    if (!isToday(own.day)) own = {.day = practiceMidnight()};
    return own;
}

// ---- blessings

struct Blessings {
    std::int64_t day = 0, free = 0; // when the last free one was made
    int taels = 0, exps = 0;
    ZK_FIELDS(day, free, taels, exps)
};
Blessings& blessingsOf(PracticePlayer& player) {
    Blessings& own = player.data<Blessings>();
    // The time of the last free blessing outlives the day, because its interval may run past
    // midnight; the two counts begin again at 0.
    if (!isToday(own.day)) own = {.day = practiceMidnight(), .free = own.free};
    return own;
}
int allowed(PracticePlayer& player, BlessingType type) {
    int vip = int(player.prop(RoleProp::vipLevel));
    // Halves are dropped: with a vipLevel of 3 it is 5 for taels and 2 for experience.
    return type == BlessingType::Tael ? 2 + vip : 1 + vip / 2;
}

constexpr struct {
    std::string_view code;
    Reward gift;
} Codes[] = {
    {"YUNMENG666", {0x20000001, 666, 0}}, {"WELCOME888", {0x20020003, 8, 0}}, {"FAIRY2026A", {0x200C0103, 2, 0}}};

} // namespace

ZK_ANSWER(CGGetReportCountReq) {
    const SignIns& own = signInsOf(player);
    player.send(GCGetReportCountRsp{own.count, stateOf(player), own.chests});
}

ZK_ANSWER(CGReportReq) {
    SignIns& own = signInsOf(player);
    SignState state = stateOf(player);
    if (state != SignState::kEnable && state != SignState::kSecondEnable) return player.error(NotNow);
    if (state == SignState::kEnable) {
        own.day = practiceMidnight(), ++own.count;
        practiceDid(player, Deed::SignedIn); // days, however often he signs in on one
    } else {
        // The second sign-in of a day leaves the count as it is, so it draws from the same row as
        // the first.
        own.again = practiceMidnight();
    }
    GCReportRsp answer{.index = 1, .count = own.count, .todayState = stateOf(player)};
    const SignInConfig& cell = rowOrNone<SignInConfig>(own.count);
    if (!cell.awards.empty()) {
        // Careers count from 1. With 3 lists, career 5 uses the third and career 0 the first.
        std::size_t career = std::min(cell.awards.size(), std::size_t(std::max(1, player.role.career)));
        const std::vector<Reward>& awards = cell.awards[career - 1];
        if (!awards.empty()) {
            answer.index = randomInt(1, int(awards.size()));
            Reward award = awards[std::size_t(answer.index) - 1];
            // The copy is multiplied, not the table's row, and a rate below 1 counts as 1.
            if (player.prop(RoleProp::vipLevel) >= cell.vipLevel) award.count *= std::max(1, cell.rate);
            practiceGive(player, {award}, Reason);
        }
    }
    player.send(answer);
}

ZK_ANSWER(CGGetReportLevelAwardReq) {
    SignIns& own = signInsOf(player);
    const SignChestConfig* chest = require<SignChestConfig>().find(request.times);
    // The times asked for are both the key of the row and the number of sign-ins needed this
    // month.
    if (!chest || own.count < request.times || contains(own.chests, request.times)) return player.error(NotNow);
    own.chests.push_back(request.times);
    practiceGive(player, chest->awards, Reason);
    player.send(GCGetReportLevelAwardRsp{request.times});
}

ZK_ANSWER(CGGetLoginGiftReq) {
    OwnWelfare& own = player.data<OwnWelfare>();
    const GiftLoginConfig* gift = require<GiftLoginConfig>().find(request.day);
    if (!gift || request.day > own.loginDays || contains(own.loginGifts, request.day)) return player.error(NotNow);
    own.loginGifts.push_back(request.day);
    practiceGive(player, {gift->giftValue.begin(), gift->giftValue.end()}, Reason);
    givePieces(player, gift->propList);
    player.send(GCGetLoginGiftRsp{request.day});
}

ZK_ANSWER(CGGetGiftLevelDataReq) { tellLevelGifts(player); }
ZK_ANSWER(CGGetLevelGiftReq) {
    OwnWelfare& own = player.data<OwnWelfare>();
    for (const GiftLevelConfig* gift : rowsOf<GiftLevelConfig>()) {
        if (gift->index != request.index) continue;
        // A level of 80 with a transLevel of 1 makes 10080, the form in which the gifts' levels
        // are compared.
        std::int64_t level = player.role.level + 10000 * player.prop(RoleProp::transLevel);
        if (level < gift->level || contains(own.levelGifts, gift->index)) break;
        if (!levelGiftsLeft(player, *gift)) { // others were faster
            // The fresh numbers go out with the refusal, since others may have taken the last one
            // after he was told.
            tellLevelGifts(player);
            return player.error(NoneLeft);
        }
        own.levelGifts.push_back(gift->index);
        // Counted for the server in the same step as for the player, or the next one would be told
        // too many are left.
        ++player.server.common.data<LevelGiftsLeft>().taken[gift->index];
        practiceGive(player, gift->giftValue, Reason);
        givePieces(player, gift->propList);
        return tellLevelGifts(player);
    }
    player.error(NotNow);
}

ZK_ANSWER(CGGiftCodeReq) {
    OwnWelfare& own = player.data<OwnWelfare>();
    auto found = std::ranges::find(Codes, request.code, [](const auto& one) { return one.code; });
    if (found == std::end(Codes)) return player.error(WrongCode);
    // A code works once for each player, not once for the server, and it is marked as used before
    // the mail goes out.
    if (std::ranges::count(own.codes, request.code)) return player.error(UsedCode);
    own.codes.push_back(request.code);
    practiceMail(player.server, player.role.playerId,
                 {.title = "激活码奖励", .content = "少侠，这是您兑换的奖励，请查收。", .things = {found->gift}});
    player.send(GCGiftCodeRsp{});
}

// ---- time online

ZK_ANSWER(CGGetDailyOnlineDataReq) {
    const OnlineDay& own = onlineOf(player);
    player.send(GCGetDailyOnlineDataRsp{own.seconds / 60, own.drawn});
}
ZK_ANSWER(CGGetDailyOnlineAwardReq) {
    OnlineDay& own = onlineOf(player);
    GCGetDailyOnlineAwardRsp answer;
    std::vector<Reward> won;
    for (const OnlineAwardConfig* slot : rowsOf<OnlineAwardConfig>()) {
        // Slots are named by minutes: 10 needs 600 seconds. One request draws from all slots that
        // are reached, not drawn yet and not empty.
        if (slot->key * 60 > own.seconds || own.drawn.contains(slot->key) || slot->award.empty()) continue;
        int place = randomInt(1, int(slot->award.size()));
        won.push_back(slot->award[std::size_t(place) - 1]);
        own.drawn[slot->key] = won.back().itemId;
        answer.minAwards[slot->key] = place;
    }
    practiceGive(player, won, Reason);
    player.send(GCGetDailyOnlineDataRsp{own.seconds / 60, own.drawn});
    player.send(answer);
}

// ---- blessings

ZK_ANSWER(CGGetgoldtotaelDateReq) {
    const Blessings& own = blessingsOf(player);
    player.send(GCGetgoldtotaelDateRsp{own.taels, allowed(player, BlessingType::Tael), own.exps,
                                       allowed(player, BlessingType::Exp), own.free});
}
ZK_ANSWER(CGgoldtotaelReq) {
    Blessings& own = blessingsOf(player);
    bool isExp = request.type == BlessingType::Exp;
    int& used = isExp ? own.exps : own.taels;
    if (used >= allowed(player, isExp ? BlessingType::Exp : BlessingType::Tael)) return player.error(NotNow);
    const GoldToTaelConfig& rules = rowOrNone<GoldToTaelConfig>();
    // The price is that of the next blessing: after 2 used, the row is looked up for 3.
    const auto& cost = rowUpTo<GoldToTaelCostConfig>(used + 1);
    const auto& yield = rowUpTo<GoldToTaelGetConfig>(player.role.level);
    std::int64_t now = std::int64_t(the<Clock>().now());
    // Taels alone can be free. The interval is multiplied by 60 to fit the clock, so an interval
    // of 30 opens the next free one 1800 after the last.
    bool isFree = !isExp && now >= own.free + rules.interval * 60;
    // Payment comes after the other checks, so a refusal has cost nothing. A free blessing skips
    // it but still uses up one of the day's.
    if (!isFree && !player.pay(RoleProp::gold, isExp ? cost.goldOfExp : cost.goldOfTael))
        return player.error(TooLittleGold);
    if (isFree) own.free = now;
    // Raised before the yield is worked out, so the first blessing of the day passes 1 to
    // promoted.
    ++used;
    // Six of the ten draws give 1, two give 2, one gives 3 and one gives 5, which makes 1.8 on
    // average.
    constexpr int Luck[] = {1, 1, 1, 1, 1, 1, 2, 2, 3, 5};
    int crit = Luck[randomInt(0, int(std::size(Luck)) - 1)];
    if (isExp) {
        const PlayerExpConfig* level = require<PlayerExpConfig>().find(player.role.level);
        // The percentage is rounded up: an expMax of 1050 with an expPer of 3 makes 3249 / 100 =
        // 32, not 31. A level without a row gives 0.
        std::int64_t exp = level ? (level->expMax * yield.expPer + 99) / 100 : 0;
        practiceGainExp(player, GoldToTaelConfig::promoted(exp, rules.expPromote, used) * crit, Blessing);
    } else {
        player.addProp(RoleProp::tael, GoldToTaelConfig::promoted(yield.tael, rules.taelPromote, used) * crit,
                       Blessing);
    }
    practiceDid(player, Deed::Blessed);
    player.send(GCgoldtotaelRsp{request.type, {crit}});
}

// ---- as time goes by

// The grown hero has come for some days already.
ZK_NEW_ROLE {
    player.data<OwnWelfare>() = {.loginDays = 3, .loginGifts = {1}, .levelGifts = {1, 2, 3, 4}, .has = true};
    SignIns& signIns = signInsOf(player);
    signIns.count = std::min(8, Date().getDay() - 1);
    if (signIns.count >= 3) signIns.chests = {3};
    onlineOf(player).seconds = PracticePlayedBefore;
}
// Until this is set, no login days are counted and no login gifts are told.
ZK_BEGINNER { player.data<OwnWelfare>().has = true; }

ZK_ON_ENTER { tellLoginGifts(player); }

ZK_ON_SECOND {
    OwnWelfare& own = player.data<OwnWelfare>();
    OnlineDay& online = onlineOf(player);
    if (own.has && practiceNewDay(own.lastLogin)) {
        ++own.loginDays;
        tellLoginGifts(player);
    }
    ++online.seconds;
    for (const OnlineAwardConfig* slot : rowsOf<OnlineAwardConfig>())
        if (own.has && slot->key * 60 == online.seconds)
            player.send(GCDailyOnlineAwardNotify{online.seconds / 60, online.drawn});
}

// All but what this day brings.
ZK_HAS_PLAYED {
    OwnWelfare& own = player.data<OwnWelfare>();
    practiceNewDay(own.lastLogin);
    own.loginGifts.clear(), own.levelGifts.clear();
    for (int day = 1; day <= own.loginDays; ++day) own.loginGifts.push_back(day);
    for (const GiftLevelConfig* gift : rowsOf<GiftLevelConfig>())
        if (gift->level <= player.role.level) own.levelGifts.push_back(gift->index);
    answerCGGetDailyOnlineAwardReq(player, {});
}

} // namespace zk
