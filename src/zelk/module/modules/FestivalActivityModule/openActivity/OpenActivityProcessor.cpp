/*
 * Turns the config of an activity and the answers of the server into the rows, groups, texts and
 * claim keys that a page shows. The work meets in rows: it picks the rewards of a group, numbers
 * them from firstKey, asks reachOf, stateOf and titleOf about each, and sorts the result.
 * Progress, and for the daily kinds the day and the counts, are read once in the constructor,
 * while claims and other answers are looked up when needed. The config is held by reference and
 * must outlive the object.
 */
#include "module/modules/FestivalActivityModule/openActivity/OpenActivityProcessor.h"

#include "base/Format.h"
#include "module/util/GameUtil.h"
#include "state/activity/OpenActivityManager.h"

#include <algorithm>
#include <set>

namespace zk {
namespace {

using Activities = OpenActivityManager;
constexpr int Repeatable = Activities::kRepeatablePrize, Second = Activities::kSecondClaim;
constexpr int PlacesOfRanking = 3, LongestActivity = 1000; // days
// Indexed by key - 1: the first three prizes of a ranking stand for these places.
constexpr std::string_view Places[PlacesOfRanking] = {"1", "2~3", "4~10"};

} // namespace

OpenActivityProcessor::OpenActivityProcessor(int activityId, const ActivityConfig& cfg)
    : _id(activityId), _type(cfg.activityType), _cfg(cfg), _process(the<Activities>().getOpenActProcess(activityId)) {
    // Shared by the two daily kinds, whose answers differ in type but not in these fields. The
    // repeatable prize is not in the reward list, so it is put together from otherParam.
    auto takeDay = [this](const auto* data) {
        _isDaily = true;
        _repeatable.rechargeGold = _cfg.otherParam.rechargeGold;
        _repeatable.prize = _cfg.otherParam.prize;
        // Without an answer the day stays 1 and the counts stay 0: the rewards of the first day
        // are listed, and the repeatable prize is not reached.
        if (!data) return;
        // Keeps the keys made from the day within bounds: day 0 becomes 1, and day 1000 gives keys
        // from 10001.
        _day = std::clamp(data->activityDay, 1, LongestActivity);
        _leftTimes = data->leftTimes, _allTimes = data->allTimes, _leftMoney = data->leftMoney;
    };
    if (_type == Activities::kCombineAmassRecharge) takeDay(the<Activities>().data<GCMServerChargeAllRsp>(_id));
    if (_type == Activities::kAmassRechargeNew) takeDay(the<Activities>().data<GCFestivalChargeRsp>(_id));
}

bool OpenActivityProcessor::isRanking() const {
    return _type == Activities::ktoTop || _type == Activities::kCombineLigeanceAct;
}

// In a ktoTop ranking only keys 1 to 3 come by mail; from key 4 on the prizes depend on his own
// level and are claimed.
bool OpenActivityProcessor::isByMail(int key) const {
    return _type == Activities::kGangBest || _type == Activities::kCombineLigeanceAct ||
           (_type == Activities::ktoTop && key <= PlacesOfRanking);
}

bool OpenActivityProcessor::isOfStars() const { return _type == Activities::kSeven && _cfg.secondType == 3; }
bool OpenActivityProcessor::isOfPlace() const { return _type == Activities::kSeven && _cfg.secondType == 5; }

bool OpenActivityProcessor::hasGot(int key) const {
    const auto& keys = the<Activities>().getOpenActGettedList(_id);
    return std::ranges::find(keys, key) != keys.end();
}

// ---- rows

std::vector<int> OpenActivityProcessor::groups() const {
    if (_type != Activities::kTeamBuy) return {};
    // The set drops repeats and sorts: rewards that ask for 10, 5 and 10 players give 5 and 10, so
    // group 1 is the one for 5.
    std::set<int> players;
    for (const ActivityReward& reward : _cfg.reward) players.insert(reward.rechargeNum);
    return {players.begin(), players.end()};
}

// The pointers lead into the config's own list, in its order, which firstKey and rows rely on for
// the numbering.
std::vector<const ActivityReward*> OpenActivityProcessor::rewardsOf(int group) const {
    constexpr int HighStep = 9, ShownFrom = 8; // of a growth system
    std::vector<int> players = groups();
    std::vector<const ActivityReward*> rewards;
    // Guards the access to players[group - 1] in the loop.
    if (!players.empty() && (group < 1 || group > int(players.size()))) return rewards;
    for (const ActivityReward& reward : _cfg.reward) {
        bool isOfOther = (_isDaily && reward.day != _day) ||
                         (!players.empty() && reward.rechargeNum != players[std::size_t(group) - 1]);
        // For this class of growing, steps from 9 up stay hidden until he has reached 8: at
        // progress 7 the list ends with step 8, at progress 8 it shows all.
        bool isTooHigh = _type == Activities::kStepUp && _cfg.classify == 2 && reward.growthLevel >= HighStep &&
                         _process < ShownFrom;
        if (!isOfOther && !isTooHigh) rewards.push_back(&reward);
    }
    return rewards;
}

int OpenActivityProcessor::firstKey(int group) const {
    // Each day has its own range of ten keys: day 3 starts at 31 and day 4 at 41.
    if (_isDaily) return _day * 10 + 1;
    int key = 1;
    // Other keys run on through the groups: if group 1 has three rewards, group 2 starts at 4.
    // Counting with rewardsOf keeps this in step with what rows lists.
    for (int before = 1; before < group; ++before) key += int(rewardsOf(before).size());
    return key;
}

std::vector<OpenActivityRow> OpenActivityProcessor::rows(int group) const {
    std::vector<OpenActivityRow> rows;
    auto add = [&](const ActivityReward& reward, int key) {
        Reach reach = reachOf(reward, key);
        // Where the kind itself sets no target, a condition in the config serves as one: progress
        // 60 against condition 50 becomes reached. Prizes by mail are left out, as they have
        // nothing to reach by claiming.
        if (!reach.target && reward.condition > 0 && !isByMail(key))
            reach = {_process, reward.condition, reward.condition <= _process};
        OpenActivityRow row{.key = key, .state = stateOf(key, reach.reached), .title = titleOf(reward, key)};
        // Stars are packed as steps * 100 + stars, which makes no sense as a progress bar, so the
        // target is dropped for the row only.
        row.process = reach.process, row.target = isOfStars() ? 0 : reach.target;
        // For a place the lower number wins, and the repeatable prize goes by the times left, so
        // comparing process with target would mislead: place 3 of a required 10 is enough although
        // 3 < 10.
        row.isEnough = isOfPlace() || key == Repeatable ? reach.reached : reach.process >= reach.target;
        row.byMail = isByMail(key);
        row.first = key == Repeatable || (_type == Activities::ktoTop && key == 1);
        // For the repeatable prize this points into the processor, so the rows must not be used
        // after it is gone.
        row.prizes = &reward.prize;
        rows.push_back(std::move(row));
    };
    if (_isDaily) add(_repeatable, Repeatable);
    int key = firstKey(group);
    for (const ActivityReward* reward : rewardsOf(group)) add(*reward, key++);
    std::ranges::stable_sort(rows, {}, [](const OpenActivityRow& row) {
        // Indexed by the value of State, so it must change along with that enum. The list runs:
        // claimable, again now, again after a recharge, not reached, got.
        constexpr int Order[] = {3, 0, 4, 1, 2}; // by state
        // The negation brings first rows to the front, since false sorts before true. The key
        // settles ties.
        return std::tuple(!row.first, Order[row.state], row.key);
    });
    return rows;
}

bool OpenActivityProcessor::canGet(int group) const {
    // Counts CanGet alone. Only group buying has groups, and its prizes do not reach the states
    // for a second claim.
    return std::ranges::any_of(rows(group), [](auto& row) { return row.state == OpenActivityRow::CanGet; });
}

int OpenActivityProcessor::claimKey(const OpenActivityRow& row) const {
    // The second claim has its own key, the first plus Second, and stateOf looks for that same key
    // among the claimed ones.
    return row.state == OpenActivityRow::AgainNow ? row.key + Second : row.key;
}

OpenActivityRow::State OpenActivityProcessor::stateOf(int key, bool reached) const {
    using Row = OpenActivityRow;
    if (isByMail(key)) return Row::NotReached;
    // Covers each prize that is not being claimed a second time. The repeatable prize skips the
    // check for Got, so that it can be claimed as long as it is reached.
    if (_type != Activities::kMbzation || !hasGot(key))
        return key != Repeatable && hasGot(key) ? Row::Got : reached ? Row::CanGet : Row::NotReached;
    if (hasGot(key + Second)) return Row::Got;
    const auto* data = the<Activities>().data<GCMobilizeActivityRsp>(_id);
    // Taking the prize again needs a recharge of his own; with no answer yet it counts as missing.
    return reached && data && data->selfChargeCount > 0 ? Row::AgainNow : Row::AgainAfterRecharge;
}

// ---- what the kinds differ in

OpenActivityProcessor::Reach OpenActivityProcessor::reachOf(const ActivityReward& reward, int key) const {
    auto from = [](std::int64_t process, std::int64_t target) { return Reach{process, target, target <= process}; };
    switch (_type) {
    case Activities::kSeven:
        if (!isOfPlace()) return from(_process, reward.condition);
        // A place of 0 means none, so it must not pass as better than the first: with condition
        // 10, place 3 is reached, 12 and 0 are not.
        return {_process, reward.condition, _process > 0 && _process <= reward.condition};
    case Activities::kStepUp: return from(_process, reward.growthLevel);
    case Activities::kAmassRecharge:
    case Activities::kCumulateRecharge: return from(_process, reward.rechargeGold);
    case Activities::kCombineAmassRecharge:
    case Activities::kAmassRechargeNew:
        // Reached when times are left, whatever the money says; the money is only shown as
        // progress.
        if (key == Repeatable) return {_leftMoney, reward.rechargeGold, _leftTimes > 0};
        return from(_process, reward.rechargeGold);
    case Activities::kTeamBuy: {
        const auto* data = the<Activities>().data<GCFirstChargeActivityRsp>(_id);
        Reach all = from(data ? data->chargeCount : 0, reward.rechargeNum);
        // With the flag set he must have recharged too. The test for more than 0 matters when
        // rechargeGold is 0, where any amount will do but none will not.
        if (reward.rechargeFlag > 0) all.reached &= _process > 0 && _process >= reward.rechargeGold;
        return all;
    }
    case Activities::kMbzation: {
        const auto* data = the<Activities>().data<GCMobilizeActivityRsp>(_id);
        // Counts the players at this growth level; a level missing from the map counts as 0
        // players.
        auto players = data ? data->growthLevelMap.find(reward.growthLevel) : std::map<int, int>::const_iterator();
        return from(data && players != data->growthLevelMap.end() ? players->second : 0, reward.number);
    }
    // The places are left without a target, so their rows show no progress; later prizes compare
    // his own level.
    case Activities::ktoTop: return key <= PlacesOfRanking ? Reach{} : from(_process, reward.growthLevel);
    case Activities::kGangBest:
    case Activities::kCombineLigeanceAct: return {};
    case Activities::kConsumeCumulate: return from(_process, reward.consume);
    default: return from(_process, reward.condition);
    }
}

std::string OpenActivityProcessor::titleOf(const ActivityReward& reward, int key) const {
    const std::string& what = _cfg.desckey;
    switch (_type) {
    case Activities::kSeven:
        // Unpacks steps and stars: 305 becomes 3 and 5.
        if (isOfStars()) return format(what, reward.condition / 100, reward.condition % 100);
        return format(what, reward.condition);
    case Activities::kStepUp: return format("#f7fafa今日%s达到#f7b71e%d阶#f7fafa可领取：", what, reward.growthLevel);
    case Activities::kCombineAmassRecharge:
    case Activities::kAmassRechargeNew:
        if (key == Repeatable)
            return format("#f7fafa每累计充值#f7b71e%d元宝#f7fafa可领取#7df130 (已领次数：%d/%d)", reward.rechargeGold,
                          std::int64_t(_allTimes) - _leftTimes, _allTimes);
        // The other prizes of these kinds read like those of a plain daily sum.
        [[fallthrough]];
    case Activities::kAmassRecharge:
        return format("#f7fafa今日累计充值#f7b71e%d元宝#f7fafa可领取：", reward.rechargeGold);
    case Activities::kCumulateRecharge:
        return format("#f7fafa今日充值#f7b71e%d元宝#f7fafa可领取：", reward.rechargeGold);
    case Activities::kTeamBuy: {
        std::string title = format("#f7fafa今日全服首充#f7b71e%d人", reward.rechargeNum);
        if (reward.rechargeFlag <= 0) return title;
        // Matches reachOf, where a sum of 0 accepts any recharge.
        if (reward.rechargeGold <= 0) return title + "#f7fafa,个人充值#f7b71e任意金额";
        return title + format("#f7fafa,个人充值达#f7b71e%d元宝", reward.rechargeGold);
    }
    case Activities::kMbzation:
        return format("#f7fafa今日全服%s#f7b71e%d阶#f7fafa达到#f7b71e%d人", what, reward.growthLevel, reward.number);
    case Activities::ktoTop:
        if (key > PlacesOfRanking) return format("#f7fafa%s达到#f7b71e%d阶#f7fafa可获得", what, reward.growthLevel);
        return format("#f7fafa%s榜第#f7b71e%s#f7fafa名可获得", what, Places[std::max(1, key) - 1]);
    case Activities::kGangBest:
        return format("#f7fafa首次仙盟争霸获得#f7b71e第%s名#f7fafa%s可领取：", GameUtil::numToChineseNum(reward.key),
                      reward.isMaster ? "仙盟盟主" : "仙盟成员");
    case Activities::kCombineLigeanceAct:
        // Only two ranks are told apart here: key 1, and everything else as places 2 to 10.
        return format("#f7fafa首次领地战获得#f7b71e第%s名#f7fafa%s奖励：", reward.key == 1 ? "一" : "2-10",
                      reward.isMaster ? "仙盟盟主" : "仙盟成员");
    case Activities::kConsumeCumulate: return format(what, reward.consume);
    default: return format(what, reward.condition);
    }
}

std::string_view OpenActivityProcessor::linkText() const {
    switch (_type) {
    case Activities::kSeven: return "立即前往";
    case Activities::kStepUp:
    case Activities::kMbzation:
    case Activities::ktoTop:
    case Activities::kGangBest: return "前往升级";
    case Activities::kAmassRecharge:
    case Activities::kCombineAmassRecharge:
    case Activities::kTeamBuy:
    case Activities::kConsumeCumulate:
    case Activities::kCumulateRecharge: return "前往充值";
    default: return "";
    }
}

std::string OpenActivityProcessor::progressText() const {
    constexpr std::string_view Plain = "#f7fafa", Value = "#5fe03d";
    if (_type == Activities::kCumulateRecharge) return format("#f7fafa(今日充值#da1a27%d元宝#f7fafa)", _process);
    if (_cfg.process_title.empty()) return "";
    // The config's text must take its values in this order: plain colour, value colour, the
    // numbers, plain colour again. Stars fill two numbers, other kinds one.
    if (isOfStars()) return format(_cfg.process_title, Plain, Value, _process / 100, _process % 100, Plain);
    return format(_cfg.process_title, Plain, Value, _process, Plain);
}

} // namespace zk
