/*
 * Turns payments into gold, VIP experience and progress on recharge gifts, and hands out those
 * gifts and the packs sold for gold. Requests to pay and practiceCredit end in the same routine,
 * which first begins the day, then counts the gold and moves the gifts on. A gift goes from
 * disabled to enabled by recharging and to finished by claiming it. The records live in the
 * player's data, and the per-day numbers rely on the day being begun before anything is added.
 */
#include "protocol/Recharge.h"

#include "base/Clock.h"
#include "core/Date.h"
#include "core/Tables.h"
#include "practice/Activities.h"
#include "practice/Forge.h"
#include "practice/Friends.h"
#include "practice/Payment.h"
#include "practice/World.h"
#include "protocol/ObjType.h"
#include "protocol/Player.h"
#include "protocol/RoleProp.h"
#include "tables/Recharge.h"
#include "tables/Role.h"
#include "tables/Vip.h"

#include <algorithm>

// Gold for money, and the gifts and packs for it.
namespace zk {
namespace {

// Recharged is the reason passed along with what is given here. People is the base of the number
// shown as having a gift, and OfTheDay is the distance from a gift's first row to its daily one.
constexpr int Recharged = 20, People = 86, OfTheDay = 10;
enum Error : int { TooLittleGold = 3, NotNow = 134003 };

// An order stands with false once it is accepted and turns true when it is credited. Money is
// counted at the first step, gold at the second.
struct Recharges {
    std::map<std::string, bool> orders{}; // paid ones, and whether he has got what he paid for
    int money = 0;                        // that he has paid
    std::int64_t total = 0, today = 0;    // gold
    std::string day{};
    ZK_FIELDS(orders, money, total, today, day)
};

GCGetFirstAwardDataRsp& giftsOf(PracticePlayer& player) {
    auto& gifts = player.data<GCGetFirstAwardDataRsp>();
    // The bare index creates the entries 1 to 3 where they are missing; the loops over the gifts
    // depend on that.
    for (int gift = 1; gift <= 3; ++gift) gifts.firstAwardFlag[gift];
    // The bool adds 0 or 1: the number is 86, or 87 once he has claimed at least one gift.
    gifts.personAccount = People + std::ranges::any_of(gifts.firstAwardFlag, [](const auto& gift) {
                              return gift.second.state == FirstRechargeState::kFinish;
                          });
    return gifts;
}

const FirstRechargeConfig* cfgOf(int gift, FirstRechargeType type) {
    // Gift 2 is row 2 at first and row 12 as a daily offer.
    return require<FirstRechargeConfig>().find(gift + (type == FirstRechargeType::kDaily ? OfTheDay : 0));
}

// On the day after a new role's gifts have all been claimed, the offers of the day begin. What he has earned by them
// and not claimed comes by mail.
void beginDay(PracticePlayer& player) {
    auto& own = player.data<Recharges>();
    std::string day = Date::now().format("%Y%m%d");
    // Lets the rest run once a day, however often pages are opened or payments arrive.
    if (own.day == day) return;
    // Noted even if the daily offers do not begin yet, so gifts finished later today turn into
    // daily ones on another day.
    own.day = day, own.today = 0;
    auto& gifts = giftsOf(player).firstAwardFlag;
    // One daily gift is enough to tell, since the loop below changes them all together.
    bool isDaily = std::ranges::any_of(gifts, [](auto& gift) { return gift.second.type == FirstRechargeType::kDaily; });
    bool isDone =
        std::ranges::all_of(gifts, [](auto& gift) { return gift.second.state == FirstRechargeState::kFinish; });
    if (!isDaily && !isDone) return;
    for (auto& [gift, data] : gifts) {
        const FirstRechargeConfig* cfg = cfgOf(gift, data.type);
        // Just enabled gifts are mailed: finished ones have been had, and disabled ones were not
        // earned. It must happen before the entry is overwritten, which also drops its progress.
        if (cfg && data.state == FirstRechargeState::kEnable)
            practiceMail(player.server, player.role.playerId,
                         {.title = "每日首充奖励",
                          .content = "您有一份充值奖励尚未领取，已随信附上。",
                          .things = {cfg->awards.begin(), cfg->awards.end()}});
        data = {.type = FirstRechargeType::kDaily};
    }
}

void countDay(PracticePlayer& player, std::int64_t gold) {
    auto& own = player.data<Recharges>();
    const ContiRechargeConfig* first = require<ContiRechargeConfig>().find(1);
    // True only for the payment that crosses the threshold. With 300 needed and 200 so far,
    // another 100 counts the day, and a further 100 does not. It has to be worked out before today
    // is raised.
    bool counts = first && own.today < first->gold && own.today + gold >= first->gold;
    own.today += gold, own.total += gold;
    // Feeds the amount that the recharge ranking below is asked for.
    practiceDid(player, Deed::Recharged, gold);
    if (counts) ++giftsOf(player).contiTopupDay;
}

// The passion treasure opens at the first of these levels, and promises the other one to whoever recharges.
void liftBeginner(PracticePlayer& player) {
    constexpr int From = 35, To = 60;
    if (player.role.level < From || player.role.level >= To) return;
    // Starts below zero by the experience he already has, so that he lands exactly at the start of
    // level 60. At level 58 with 30, and 100 and 120 needed, he gains 190.
    std::int64_t exp = -player.prop(RoleProp::exp);
    for (int level = player.role.level; level < To; ++level) exp += rowOrNone<PlayerExpConfig>(level).expMax;
    practiceGainExp(player, exp, Recharged);
}

void credit(PracticePlayer& player, const RechargeConfig& goods) {
    // Goes first: it sets today's gold to zero and switches the gifts to daily ones, so this
    // payment counts toward the new day.
    beginDay(player);
    countDay(player, goods.buyGold);
    player.addProp(RoleProp::gold, goods.buyGold + goods.giftGold, Recharged);
    // Gold given on top of the bought amount brings no VIP experience, nor does it count toward
    // the gifts or the day.
    player.addProp(RoleProp::vipExp, goods.buyGold, Recharged);
    std::int64_t level = player.prop(RoleProp::vipLevel);
    // Finds the highest level whose threshold is reached, without relying on the order of the
    // table. It starts from the present level, so it cannot lower him.
    for (const auto& [key, row] : require<VipConfig>())
        if (row.vipExp <= player.prop(RoleProp::vipExp)) level = std::max(level, key.number);
    if (level != player.prop(RoleProp::vipLevel)) player.setProp(RoleProp::vipLevel, level);
    auto& gifts = giftsOf(player).firstAwardFlag;
    for (auto& [gift, data] : gifts) {
        const FirstRechargeConfig* cfg = cfgOf(gift, data.type);
        data.curRecharge += goods.buyGold;
        // Only a disabled gift can become enabled; a finished one keeps counting but does not open
        // again until its entry is renewed.
        if (cfg && data.state == FirstRechargeState::kDisable && data.curRecharge >= cfg->limit)
            data.state = FirstRechargeState::kEnable;
    }
    player.send(GCVipTopUpRsp{gifts});
    liftBeginner(player);
}

} // namespace

// ---- paying

int practicePaid(PracticePlayer& player) { return player.data<Recharges>().money; }

// For payments without an order; neither the orders nor the money he has paid change here.
void practiceCredit(PracticePlayer& player, int money) {
    constexpr int GoldForOne = 10;
    // What applies if no goods have this price: ten gold for one, and nothing on top. Goods with
    // this price replace it, the last one in the table if there are several.
    RechargeConfig recharge{.money = money, .buyGold = money * GoldForOne, .giftGold = 0};
    for (const auto& [key, goods] : require<RechargeConfig>())
        if (goods.money == money) recharge = goods;
    credit(player, recharge);
}

ZK_ANSWER(CGPracticePayReq) {
    PracticePayment::Answer answer = the<PracticePayment>().answer;
    const RechargeConfig* goods = require<RechargeConfig>().find(request.product);
    auto& own = player.data<Recharges>();
    // No refuses new orders only; one that was accepted earlier goes on and can still be credited.
    if (!goods || (answer == PracticePayment::No && !own.orders.contains(request.order)))
        return player.send(GCPracticePayRsp{request.order, false});
    // The insertion succeeds once for an order, so asking again does not count its money twice.
    if (own.orders.try_emplace(request.order, false).second) own.money += goods->money;
    // The order stays noted as not credited and no answer goes out. If the same order comes again
    // under another setting, it is completed then.
    if (answer == PracticePayment::Nothing) return;
    player.send(GCPracticePayRsp{request.order, true});
    // The old mark decides, and setting it in the same step means a repeated request is confirmed
    // but brings no second gold.
    if (!std::exchange(own.orders[request.order], true)) credit(player, *goods);
}

// ---- gifts

ZK_ANSWER(CGGetFirstAwardDataReq) {
    beginDay(player);
    player.send(giftsOf(player));
}

// Equipment has the attributes that were shown with it, or some best ones for its stars.
static void give(PracticePlayer& player, const FirstRechargeConfig& gift) {
    for (const Prize& award : gift.awards) {
        // Found by item, so two pieces of the same item in one gift would get the same attributes.
        auto shown = gift.propList.find(award.itemId);
        if (!ObjType::isEquip(award.itemId)) practiceGive(player, {award}, Recharged);
        else
            practiceGivePiece(player, award.itemId, award.bind,
                              shown != gift.propList.end() ? shown->second
                                                           : practiceBestAttributes(award.itemId, award.growthCount),
                              Recharged);
    }
}

ZK_ANSWER(CGTakeFirstAwardReq) {
    auto& gifts = giftsOf(player).firstAwardFlag;
    // Flag 1 is gift 1; otherwise tab 1 is gift 2 and tab 2 is gift 3. The clamp keeps other tabs
    // within these, so the index below creates no new entry.
    int gift = request.flag == 1 ? 1 : std::clamp(request.tabs, 1, 2) + 1;
    FirstRechargeGift& data = gifts[gift];
    const FirstRechargeConfig* cfg = cfgOf(gift, data.type);
    if (!cfg || data.state != FirstRechargeState::kEnable) return player.error(NotNow);
    // Marked before the awards are given, and a second request then fails the test above.
    data.state = FirstRechargeState::kFinish;
    give(player, *cfg);
    player.send(GCTakeFirstAwardRsp{gifts});
    player.send(giftsOf(player)); // he is one more of those who have one
}

ZK_ANSWER(CGGetTopup300AwardsReq) {
    auto& gifts = giftsOf(player);
    const ContiRechargeConfig* cfg = require<ContiRechargeConfig>().find(request.index);
    // These are the days on which countDay saw the threshold crossed, whether or not they followed
    // each other.
    if (!cfg || gifts.contiTopupDay < cfg->day) return player.error(NotNow);
    auto& claimed = gifts.contiTopupState;
    // Only ever grows, as shrinking would forget claims. Index 3 on an empty list makes three
    // entries, of which the third is marked next.
    if (claimed.size() < std::size_t(request.index)) claimed.resize(std::size_t(request.index));
    // Marks the award and tells in one step whether it was marked before.
    if (std::exchange(claimed[std::size_t(request.index) - 1], 1)) return player.error(NotNow);
    practiceGive(player, cfg->reward, Recharged);
    player.send(GCGetTopup300AwardsRsp{request.index});
}

// ---- packs for gold

static GCGetCostRebateDataRsp& packsOf(PracticePlayer& player) {
    constexpr std::int64_t Days = 3 * 86400;
    auto& packs = player.data<GCGetCostRebateDataRsp>();
    // Zero means not started: the three days run from the first time his packs are looked up.
    if (!packs.closeTime) packs.closeTime = std::int64_t(the<Clock>().now()) + Days;
    // try_emplace adds packs he has no entry for and leaves bought ones as they are.
    for (const auto& [key, row] : require<CostRebateConfig>())
        packs.costRebateList.try_emplace(int(key.number), CostRebateState::kCanGet);
    return packs;
}

ZK_ANSWER(CGGetCostRebateDataReq) {
    constexpr int Packs = 75; // their function, with which their icon goes
    player.send(packsOf(player));
    if (packsOf(player).closeTime <= the<Clock>().now()) player.send(GCUpdataFuncRsp{.funcState = {{Packs, 0}}});
}

ZK_ANSWER(CGBuyCostRebateAwardReq) {
    auto& packs = packsOf(player);
    const CostRebateConfig* cfg = require<CostRebateConfig>().find(request.index);
    // Every row of the table has an entry by now, so a found row can be looked up without creating
    // one.
    if (!cfg || packs.closeTime <= the<Clock>().now() ||
        packs.costRebateList[request.index] != CostRebateState::kCanGet)
        return player.error(NoSuchActivity);
    if (player.prop(RoleProp::gold) < cfg->costLimit || !player.pay(RoleProp::gold, cfg->costLimit))
        return player.error(TooLittleGold);
    // Set once the gold is paid, so that a failed payment leaves the pack for sale.
    packs.costRebateList[request.index] = CostRebateState::kGot;
    practiceGive(player, {cfg->showAwards.begin(), cfg->showAwards.end()}, Recharged);
    player.send(GCBuyCostRebateAwardRsp{request.index});
}

// ---- the ranking

ZK_ANSWER(CGChargeRankDataReq) {
    if (auto ranks = practiceRanks(player, request.activityId, Deed::Recharged))
        player.send(GCChargeRankDataRsp{ranks->places, ranks->amount});
}
ZK_ON_SECOND {
    constexpr int Ranking = 80001;
    practicePayRanking(player, Ranking, Deed::Recharged);
}

} // namespace zk
