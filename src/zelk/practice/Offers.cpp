/*
 * Answers the client's requests for three paid offers: an investment that is bought once and
 * repaid by day, stones exchanged for a drawn treasure, and a wheel turned for gold or for time
 * online. A handler gets the running activity from practiceActivity, checks the conditions, takes
 * the payment and only then gives the reward. The activities hold references to data of the
 * player, and the wheel also to a pool common to the server, so what they change outlasts them. A
 * check made every second mails late income and counts the time online.
 */
#include "tables/Offers.h"

#include "base/Clock.h"
#include "core/Date.h"
#include "core/Tables.h"
#include "practice/Activities.h"
#include "practice/Draw.h"
#include "practice/Friends.h"
#include "practice/World.h"
#include "protocol/Preferential.h"
#include "protocol/RoleProp.h"

#include <algorithm>

// The investment plan, rare stones and the lucky wheel. What is won is drawn here.
namespace zk {
namespace {

constexpr int Reason = 93, HuntScore = 10;
enum Error : int { TooLittle = 3, NotNow = NoSuchActivity };

// ---- investment

struct Plan {
    std::int64_t boughtOn = 0; // midnight before, 0 without it
    std::vector<int> taken{};
    ZK_FIELDS(boughtOn, taken)
};

struct Investment : PracticeActivity {
    static constexpr int Activity = 150001, Others = 57, Joining = 35; // the latter each day
    Investment(PracticePlayer& player, int id, const ActivityConfig& cfg)
        : PracticeActivity(player, id, cfg), plan(player.data<Plan>()) {}

    // Counts from 1, so the first income is due on the day of the purchase.
    int investDay() const { return plan.boughtOn ? practiceDaysSince(plan.boughtOn) + 1 : 0; }
    // On day 3 that makes 57 + 35 * 2 = 127, and 128 for a player who has bought the plan himself.
    int buyers() { return Others + Joining * (day() - 1) + (plan.boughtOn > 0); }
    // A day's key is directly followed by its VIP bonus. payLateInvestor relies on this order,
    // since the bonus becomes claimable only once the day is taken.
    std::vector<int> keys() override {
        std::vector<int> all;
        for (const auto& [key, cfg] : require<InvestConfig>())
            for (int bonus : {0, InvestConfig::VipBonus}) all.push_back(int(key.number) + bonus);
        for (const auto& [key, cfg] : require<InvestPeopleConfig>()) all.push_back(int(key.number));
        return all;
    }
    bool has(int key) const { return std::ranges::find(plan.taken, key) != plan.taken.end(); }
    // Tells by table lookup what a key stands for: a day's income, then a VIP bonus, then a number
    // of buyers. The bonus of day 3 is 3 + VipBonus; it needs day 3 to be claimed and the VIP
    // level of that row. In the last case the key itself is the number of buyers needed.
    AMState state(int key) override {
        if (has(key)) return AMState::kGot;
        int of = key > InvestConfig::VipBonus ? key - InvestConfig::VipBonus : 0;
        bool can = false;
        if (!plan.boughtOn) can = false;
        else if (require<InvestConfig>().find(key)) can = key <= investDay();
        else if (const InvestConfig* bonus = require<InvestConfig>().find(of))
            can = has(of) && player.prop(RoleProp::vipLevel) >= bonus->vipLevel;
        else can = require<InvestPeopleConfig>().find(key) && buyers() >= key;
        return can ? AMState::kCanGet : AMState::kDisable;
    }
    // Looks the key up in the same order as state(). The last lookup is dereferenced unchecked, so
    // ask only for keys that state() has found claimable.
    std::vector<Reward> prize(int key) override {
        if (const InvestConfig* own = require<InvestConfig>().find(key)) return own->reward;
        if (const InvestConfig* bonus = require<InvestConfig>().find(key - InvestConfig::VipBonus)) return bonus->prize;
        return require<InvestPeopleConfig>().find(key)->reward;
    }
    void claim(int) override { player.error(NotNow); } // they have a request of their own
    void tell() override { player.send(GCInvestmentInfoRsp{investDay(), buyers(), plan.taken}); }

    Plan& plan;
};
ZK_PRACTICE_ACTIVITY(Investment, 15)

// ---- rare stones, which need nobody to remember anything

struct Stones : PracticeActivity {
    static constexpr int Activity = 340001;
    using PracticeActivity::PracticeActivity;
    std::vector<int> keys() override { return {}; }
    void tell() override {}

    static const RareStoneConfig* stone(int key) { return require<RareStoneConfig>().find(key); }
    bool canPay(const RareStoneConfig& stone) const {
        return std::ranges::all_of(
            stone.consume, [this](const ItemCount& each) { return player.itemCount(each.itemId) >= int(each.count); });
    }
};
ZK_PRACTICE_ACTIVITY(Stones, 34)

// ---- the lucky wheel

struct WheelOf {
    int seconds = 0, freeTaken = 0; // today
    int score = 0;
    std::map<int, int> exchanges{};
    std::vector<TurnPlateOwnWin> won{}; // the latest first
    std::string day{};
    ZK_FIELDS(seconds, freeTaken, score, exchanges, won, day)
};
struct AtTheWheel {
    int activity = 0; // that he has looked at since he came
};
struct WheelOfAll {
    std::int64_t pool = 23680;
    std::vector<TurnPlateWin> won{{8, "紫烟", 1580}, {6, "云中君", 0}, {10, "小桃", 0}, {4, "青萝", 320}};
    ZK_FIELDS(pool, won)
};

struct LuckyWheel : PracticeActivity {
    // The minutes must rise, as untilFree() uses earned() as the index of the next one.
    static constexpr int Price = 20, Points = 10, FreeAfter[] = {1, 10, 30, 60}; // minutes online
    static constexpr std::size_t MostKept = 20;
    LuckyWheel(PracticePlayer& player, int id, const ActivityConfig& cfg)
        : PracticeActivity(player, id, cfg), own(player.data<WheelOf>()), all(player.server.common.data<WheelOfAll>()) {
        // A new day clears the time and the free draws together, but neither the score nor the
        // exchanges, so the limit of an exchange holds over all days.
        if (practiceNewDay(own.day)) own.seconds = own.freeTaken = 0;
    }
    std::vector<int> keys() override { return {}; }
    int earned() const {
        return int(std::ranges::count_if(FreeAfter, [this](int minutes) { return own.seconds >= minutes * 60; }));
    }
    int freeLeft() const { return std::max(0, earned() - own.freeTaken); }
    // After 12 minutes the marks of 1 and 10 are passed and the next is 30, which leaves 18. 0
    // tells that no further free draw comes today.
    int untilFree() const {
        return earned() < int(std::size(FreeAfter)) ? std::max(1, FreeAfter[earned()] - own.seconds / 60) : 0;
    }
    bool beckons() override { return freeLeft() > 0; }
    void hasPlayed() override {
        own.seconds = PracticePlayedBefore;
        own.freeTaken = earned();
    }
    void tell() override {
        player.data<AtTheWheel>().activity = id;
        player.send(GCTurnPlateDataRsp{freeLeft(), untilFree(), own.score, all.pool, own.exchanges});
    }

    // Free draws are made without a question, so none beyond them is paid for with them.
    void play(int count) {
        // Only 1 or 10 can be asked for: 3 becomes 10, while 0 or less becomes 1.
        count = count > 1 ? 10 : 1;
        // With 2 free draws and ten asked for, 2 are made and nothing is paid. Without free ones a
        // single draw costs 20 * 1 * 10 / 10 = 20, and ten cost 20 * 10 * 9 / 10 = 180.
        if (int free = std::min(count, freeLeft())) own.freeTaken += free, count = free;
        else if (!player.pay(RoleProp::gold, Price * count * (count > 1 ? 9 : 10) / 10)) return player.error(TooLittle);
        GCPlayTurnPlateRsp answer;
        std::vector<Reward> won;
        std::vector<TurnplateConfig> slots;
        for (const auto& [key, slot] : require<TurnplateConfig>()) slots.push_back(slot);
        for (int i = 0; i < count && !slots.empty(); ++i) {
            int slot = int(practiceDraw(slots)) + 1;
            answer.prizeList.push_back(slot);
            note(slot, slots[std::size_t(slot) - 1], won);
            // Added after note(), so a draw's share of the pool is worked out without its own 10,
            // but later draws of the same ten see it.
            all.pool += Price / 2;
        }
        own.score += Points * count;
        practiceGive(player, won, Reason);
        answer.freeTimes = freeLeft(), answer.score = own.score, answer.prizePool = all.pool;
        player.send(answer);
        practiceMarks(player);
    }
    // Turns a slot into a reward and records it in both logs. A rank above 0 pays the fraction
    // prize2 of the pool in place of the row's count: at 0.5, a pool of 23680 pays 11840 and keeps
    // as much. If the share comes to 0, the count of the row stays.
    void note(int slot, const TurnplateConfig& cfg, std::vector<Reward>& won) {
        Reward prize = cfg.prize.empty() ? Reward{} : cfg.prize[0];
        std::int64_t money = cfg.prizeRank > 0 ? std::int64_t(double(all.pool) * cfg.prize2) : 0;
        if (money > 0) prize.count = money, all.pool -= money;
        won.push_back(prize);
        own.won.insert(own.won.begin(), {cfg.prizeRank, prize.itemId, prize.count, std::int64_t(the<Clock>().now())});
        all.won.insert(all.won.begin(), {slot, player.role.roleName, money});
        // The latest are at the front, so cutting the end drops the oldest.
        if (own.won.size() > MostKept) own.won.resize(MostKept);
        if (all.won.size() > MostKept) all.won.resize(MostKept);
    }

    WheelOf& own;
    WheelOfAll& all;
};
ZK_PRACTICE_ACTIVITY(LuckyWheel, 35)

} // namespace

ZK_ANSWER(CGInvestmentInfoReq) {
    if (auto investment = practiceActivity<Investment>(player, Investment::Activity)) investment->tell();
}

ZK_ANSWER(CGBuyInvestmentReq) {
    auto investment = practiceActivity<Investment>(player, Investment::Activity);
    if (!investment || investment->plan.boughtOn) return player.error(NotNow);
    if (!player.pay(RoleProp::gold, InvestConfig::Price)) return player.error(TooLittle);
    // Set before the answer is made, as buyers() counts him only then.
    investment->plan.boughtOn = practiceMidnight();
    player.send(GCBuyInvestmentRsp{investment->buyers()});
    practiceMarks(player);
}

ZK_ANSWER(CGGetIncomeReq) {
    auto investment = practiceActivity<Investment>(player, Investment::Activity);
    // request.day may be any of the keys, not just a day. This check also guarantees that prize()
    // finds a row.
    if (!investment || investment->state(request.day) != AMState::kCanGet) return player.error(NotNow);
    investment->plan.taken.push_back(request.day);
    practiceGive(player, investment->prize(request.day), Reason);
    player.send(GCGetIncomeRsp{request.day});
    practiceMarks(player);
}

// Whoever has bought it late gets the rest by mail, day by day.
static void payLateInvestor(PracticePlayer& player) {
    Plan& plan = player.data<Plan>();
    const ActivityConfig& cfg = rowOrNone<ActivityConfig>(Investment::Activity);
    if (!plan.boughtOn || practiceRuns(player, cfg)) return;
    // Built by hand from the row, because the activity doesn't run for him, yet state() and
    // prize() are needed.
    Investment over(player, Investment::Activity, cfg);
    std::vector<Reward> due;
    for (int key : over.keys()) {
        // Prizes for the number of buyers aren't mailed. Marking a key as taken at once keeps it
        // from being mailed again a second later and opens the VIP bonus that follows it in the
        // list.
        if (require<InvestPeopleConfig>().find(key) || over.state(key) != AMState::kCanGet) continue;
        plan.taken.push_back(key);
        practiceAddRewards(due, over.prize(key));
    }
    if (!due.empty())
        practiceMail(player.server, player.role.playerId,
                     {.title = "投资计划收益", .content = "您的投资计划仍在返利，收益已随信附上。", .things = due});
}

ZK_ANSWER(CGCheckStoneReq) {
    auto stones = practiceActivity<Stones>(player, request.activityId);
    const RareStoneConfig* stone = Stones::stone(request.stoneKey);
    if (!stones || !stone || stone->treasure.empty()) return player.error(NotNow);
    if (!stones->canPay(*stone)) return player.error(TooLittle);
    for (const ItemCount& each : stone->consume) player.takeItem(each.itemId, int(each.count), Reason);
    // An empty treasure was refused above, so there is something to draw. The index counts from 0,
    // the answer from 1.
    std::size_t found = practiceDraw(stone->treasure);
    const ItemCount& item = stone->treasure[found].item;
    practiceGive(player, {{item.itemId, item.count, 0}}, Reason);
    practiceDid(player, Deed::Hunted);
    player.addProp(RoleProp::treasureScore, HuntScore);
    player.send(GCCheckStoneRsp{request.stoneKey, int(found) + 1});
}

ZK_ANSWER(CGTurnPlateDataReq) {
    if (auto wheel = practiceActivity<LuckyWheel>(player, request.activityId)) wheel->tell();
}

ZK_ANSWER(CGPlayTurnPlateReq) {
    if (auto wheel = practiceActivity<LuckyWheel>(player, request.activityId)) wheel->play(request.count);
    else player.error(NotNow);
}

ZK_ANSWER(CGTurnPlateExchangeReq) {
    auto wheel = practiceActivity<LuckyWheel>(player, request.activityId);
    const TurnplateExchangeConfig* offer = require<TurnplateExchangeConfig>().find(request.key);
    if (!wheel || !offer) return player.error(NotNow);
    // Creates the count at 0 for a first exchange, so it comes after the check that the offer
    // exists. A limit of 0 or less sets no bound.
    int& made = wheel->own.exchanges[request.key];
    if ((offer->limit > 0 && made >= offer->limit) || wheel->own.score < offer->score) return player.error(TooLittle);
    ++made;
    wheel->own.score -= offer->score;
    practiceGive(player, offer->item, Reason);
    player.send(GCTurnPlateExchangeRsp{request.key, wheel->own.score});
}

ZK_ANSWER(CGTurnPlateLogReq) {
    if (auto wheel = practiceActivity<LuckyWheel>(player, request.activityId))
        player.send(GCTurnPlateLogRsp{wheel->all.won, wheel->own.won});
}

// Time online brings free draws, and what stones are appraised with is found where bosses fall.
ZK_ON_SECOND {
    payLateInvestor(player);
    if (++player.data<WheelOf>().seconds % 60 != 0) return;
    if (auto wheel = practiceActivity<LuckyWheel>(player, player.data<AtTheWheel>().activity)) wheel->tell();
}

static const PracticeVictory materials([](PracticePlayer& player) {
    constexpr int FromLevel = 20; // when their window opens
    constexpr std::size_t Second = 2;
    const RareStoneConfig* stone = Stones::stone(Second);
    if (player.role.level < FromLevel || !stone || !practiceActivity<Stones>(player, Stones::Activity)) return;
    const auto& all = stone->consume;
    // A roll of 1 gives the last material, another the first; with a single material both are the
    // same.
    if (!all.empty()) practiceGive(player, {{all[randomInt(1, 3) == 1 ? all.size() - 1 : 0].itemId, 1, 0}}, Reason);
});

// Enough for one appraisal of stone 2 and one of stone 3, and the score of 12 draws.
ZK_NEW_ROLE {
    for (int key : {2, 3})
        if (const RareStoneConfig* stone = Stones::stone(key))
            for (const ItemCount& each : stone->consume) player.addItem(each.itemId, int(each.count));
    player.data<WheelOf>().score = 120;
}

} // namespace zk
