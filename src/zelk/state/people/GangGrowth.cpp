/*
 * Answers questions about the guild's growth from config tables, looked up by level or stage, and
 * writes the server's answers into _info. Handlers whose values feed a red dot finish with
 * updateRedInfoData(), directly or through setActivityState(). The current activity is kept as a
 * table row, an end time and a flag. getActivityData() works out the remaining seconds from these
 * at each call, so no counter has to tick.
 */
#include "base/Numbers.h"
#include "core/Notices.h"
#include "core/SchedulerCaller.h"
#include "state/copy/CopySceneManager.h"
#include "state/people/GangManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>
#include <cmath>

// What the guild builds up together: donations, skills, its boss, its banner, and its activities.
namespace zk {
namespace {

constexpr int BossActivity = 1;
// atRewardRate() raises only these; other rewards keep the count from the table.
constexpr ItemId GuildItems[] = {0xA0500001, 0xA0600001, 0xA0900001}; // merits and money of members

// Takes the greatest key, whatever the order of the rows, and gives 0 for an empty table.
template <class Row> int lastKeyOf() {
    int last = 0;
    for (auto& [key, row] : require<Row>()) last = std::max(last, int(key.number));
    return last;
}

// The sort is stable, so members with equal values keep the order of getGangMemberData(): by post,
// then by power. The pointers lead into _info's member list and are good only until that member is
// erased or _info is replaced.
std::vector<GangMember*> ranked(std::vector<GangMember*> members, std::int64_t GangMember::*value) {
    std::ranges::stable_sort(members, std::greater(), [value](const GangMember* member) { return member->*value; });
    return members;
}

} // namespace

// ---- donations

std::vector<std::string> GangManager::getGangTagCfg() const { return requireRecord<GangOtherConfig>().tags; }
std::vector<GangMember*> GangManager::getDayDonateList() {
    return ranked(getGangMemberData(), &GangMember::dayGangContribute);
}
std::vector<GangMember*> GangManager::getDonateList() {
    return ranked(getGangMemberData(), &GangMember::gangContribute);
}
// A missing argument leaves its value as it was. Nothing happens while the player isn't in the
// member list.
void GangManager::setGangMoney(std::optional<std::int64_t> day, std::optional<std::int64_t> total) {
    GangMember* own = getMember(the<RoleManager>().getPlayerId());
    if (!own) return;
    own->dayGangContribute = day.value_or(own->dayGangContribute);
    own->gangContribute = total.value_or(own->gangContribute);
}

// ---- skills

std::vector<GangSkillConfig*> GangManager::getGangSkillCfg() const { return rowsOf<GangSkillConfig>(); }
Table<AttributeSkillConfig>& GangManager::getAttributeSkillCfg() const { return require<AttributeSkillConfig>(); }
void GangManager::onGCUpgradeGangSkillRsp(const GCUpgradeGangSkillRsp& raised) {
    // A skill that was never raised has no entry yet; the index operator creates it.
    _info.gangSkillMap[raised.gangSkillId] = raised.gangSkillLevel;
    updateRedInfoData();
}

// ---- the boss

const GangBossConfig* GangManager::bossOf(int stage) const { return require<GangBossConfig>().find(stage); }
std::string GangManager::getBossId(int stage) const { return bossOf(stage) ? bossOf(stage)->spineName : ""; }
std::string GangManager::getBossName(int stage) const { return bossOf(stage) ? bossOf(stage)->name : ""; }
std::int64_t GangManager::getBossUpdataExp(int stage) const { return bossOf(stage) ? bossOf(stage)->exp : 0; }
int GangManager::getBossUpdataMaxLevel() const { return lastKeyOf<GangBossConfig>(); }
std::vector<Reward> GangManager::getBossReward(int stage) const {
    return bossOf(stage) ? atRewardRate(bossOf(stage)->reward) : std::vector<Reward>();
}
std::vector<Reward> GangManager::getBossDropReward() const {
    return bossOf(0) ? atRewardRate(bossOf(0)->drop) : std::vector<Reward>();
}
// Works on its own copy, so the config rows keep their base counts. At guild level 2 the rate is
// 1.05: a count of 10 becomes 10.5 and is rounded up to 11.
std::vector<Reward> GangManager::atRewardRate(std::vector<Reward> rewards) const {
    constexpr double Tiny = 1e-6; // ten percent more of 100 are 110, not 111
    for (Reward& reward : rewards)
        if (std::ranges::count(GuildItems, reward.itemId))
            reward.count = clampTo<std::int64_t>(std::ceil(double(reward.count) * getRewardRate() - Tiny));
    return rewards;
}
ItemId GangManager::getFeedPropsId() const { return requireRecord<GangOtherConfig>().feedPropId; }
std::int64_t GangManager::getBossCost() const { return requireRecord<GangOtherConfig>().superBossCost; }
ItemId GangManager::getGangBossByMonsterId(std::uint32_t monsterId) const {
    for (const GangBossConfig* boss : rowsOf<GangBossConfig>())
        if (boss->monsterId == monsterId) return boss->shieldGiftId;
    return 0;
}
// No red dot reads the boss's level or experience, so none has to be worked out here.
void GangManager::onGCFeedGangBossRsp(const GCFeedGangBossRsp& fed) {
    _info.gangBossLevel = fed.gangBossLevel;
    _info.bossExp = fed.bossExp;
}
// The two calls have separate flags. Only the first boss's flag turns off the boss page's dot;
// both stay set until the activity stops or _info is replaced.
void GangManager::onGCCallBossRsp(const GCCallBossRsp& called) {
    bool isSuper = called.bossType == GangBossCall::Super;
    if (isSuper) setSuperBossState(1);
    else setFirstBossState(1);
    updateRedInfoData();
    tellKey(isSuper ? "GangBossPanel_kill" : "GangBossPanel_called"); // all members read it
}

// ---- the banner

GangBannerConfig GangManager::getBannerCfg(int level) const {
    // Returns a copy, so callers such as getBannerNextExp() can read a field without asking
    // whether the level has a row.
    const GangBannerConfig* cfg = require<GangBannerConfig>().find(level);
    return cfg ? *cfg : GangBannerConfig{};
}
int GangManager::getFlagMaxLevel() const { return lastKeyOf<GangBannerConfig>(); }
std::int64_t GangManager::getZhanDouLi(int level) const {
    GangBannerConfig cfg = getBannerCfg(level);
    return std::int64_t(BagManager::power(cfg.prop) + BagManager::power(cfg.masterProp));
}
std::string GangManager::getFlagEffec() const { return std::to_string(getBannerLevel()) + "%"; }
// Level and experience are both stored before the dots are worked out, since the banner page's dot
// compares the experience with what this level needs.
void GangManager::onGCBannerUpgradeRsp(const GCBannerUpgradeRsp& raised) {
    _info.bannerLevel = raised.bannerLevel;
    _info.bannerExp = raised.bannerExp;
    updateRedInfoData();
}

// ---- activities

void GangManager::onGCGangActivityStartNotify(const GCGangActivityStartNotify& start) {
    // The row's key is kept, not the activity's id. An id without a row leaves 0, which stands for
    // no activity.
    _activity = 0;
    for (auto& [key, activity] : require<GangActivityConfig>())
        if (activity.id == start.id) _activity = int(key.number);
    // The sign of the time tells the phase: 120 means it runs for 120 more seconds, -300 that it
    // begins in 300. Both become a moment in the future, and this flag remembers which one it is.
    _activityRuns = start.time >= 0;
    // Widened before abs(), because the smallest int has no positive counterpart in its own range.
    _activityEnd = the<SchedulerCaller>().getServerTime() + std::abs(std::int64_t(start.time));
    // Comes last: the dots ask isInActivityTime(), which reads the row, the flag and the end set
    // above.
    setActivityState(_activity);
}
void GangManager::onGCGangActivityStopNotify(const GCGangActivityStopNotify&) {
    _activity = 0;
    // Both calls are forgotten, so the next activity starts with neither boss called.
    _info.firstBossState = _info.superBossState = 0;
    setActivityState();
}

std::optional<GangManager::Activity> GangManager::getActivityData() const {
    const GangActivityConfig* cfg = require<GangActivityConfig>().find(_activity);
    if (!cfg) return std::nullopt;
    // Stops at 0 once the moment has passed. An activity that was only announced then stays at 0
    // and doesn't turn into a running one by itself; that takes another start notice.
    int left = clampTo<int>(std::max<std::int64_t>(0, _activityEnd - the<SchedulerCaller>().getServerTime()));
    return Activity{_activityRuns ? left : -left, *cfg};
}
void GangManager::setActivityState(int to) {
    _newActivity = to;
    updateRedInfoData();
}
bool GangManager::isInActivityTime() const {
    // Compares the config's id, not its row. A time above 0 rules out both an activity that is
    // still to begin and one whose time is up.
    auto activity = getActivityData();
    return activity && activity->cfg.id == BossActivity && activity->time > 0;
}

std::vector<GangTokenConfig*> GangManager::getBossTokenCfg() const { return rowsOf<GangTokenConfig>(); }
void GangManager::enterGangCity() { the<CopySceneManager>().checkAndEnterScene({.worldId = CITY_SCENE}); }

} // namespace zk
