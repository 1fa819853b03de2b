/*
 * Decides whether the player may enter, change or leave a copy, and works out entries, tickets,
 * stars and rewards. Nothing is stored here: the configuration and the player's state are read
 * from the managers at the time of the call. Entry counts start in freeTimes, getCopyTimes adds
 * the bought and takes off the used ones, and checkEnterCondition and isReady build on that before
 * they look for a missing ticket. checkEnterCondition tells the player of a refusal itself, while
 * checkToScene hands the reason back to its caller.
 */
#include "state/copy/CopyUtil.h"

#include "base/Numbers.h"
#include "core/Notices.h"
#include "protocol/Hangup.h"
#include "state/copy/CopyManager.h"
#include "state/copy/EscortManager.h"
#include "state/item/BagManager.h"
#include "state/player/RoleManager.h"
#include "state/world/WorldCfgManager.h"
#include "state/world/WorldManager.h"

#include <algorithm>

namespace zk::CopyUtil {
namespace {

constexpr std::string_view LeaveGate = "copyLeaveNpc";
constexpr std::uint32_t GateType = 0x60200113;
constexpr float BesideHero = 160;
constexpr int NoLimit = 999;

// The level is looked up exactly, not rounded down to a lower row: with rows for 3 and 5, a player
// at VIP 4 gets 0.
template <class Map> int byVip(const Map& counts) {
    auto found = counts.find(int(the<RoleManager>().getProp(RoleProp::vipLevel)));
    return found == counts.end() ? 0 : found->second;
}

// A limit of 0 or less means none, and the bonuses are then left out. Otherwise the parts add up:
// 2 entries, 1 for his VIP level and 1 as gold member make 4.
int freeTimes(const CopyConfig& cfg) {
    if (cfg.times <= 0) return NoLimit;
    return cfg.times + byVip(cfg.vipMemberCount) +
           (the<RoleManager>().getProp(RoleProp::goldMember) > 0 ? cfg.goldMemberCount : 0);
}

int qualityOf(const Reward& reward) {
    const ItemConfig* cfg = the<BagManager>().getItemCfg(reward.itemId);
    return cfg ? cfg->quality : 0;
}

// The ticket that is missing for the next entry.
const ItemCount* missingTicket(int copyId, const CopyConfig& cfg, int count) {
    if (cfg.ticket.empty()) return nullptr;
    const CopyProgress* progress = the<CopyManager>().getCopyItem(copyId);
    std::size_t run = std::size_t(progress ? std::max(0, progress->times) : 0);
    // Tickets are listed by run, counted from the entries already used: with three in the list,
    // the third run takes index 2 and the fourth falls back to the first ticket. Several entries
    // at once are all reckoned at the ticket of the next run.
    const ItemCount& ticket = run < cfg.ticket.size() ? cfg.ticket[run] : cfg.ticket.front();
    return the<BagManager>().getItemCount(ticket.itemId) < ticket.count * count ? &ticket : nullptr;
}

// On any of its floors, unless another one is meant. Each home has a line of its own.
bool isIn(int copyId, int line) {
    int scene = the<WorldManager>().getQuarnel().getWorldId();
    return (copyId == scene || copyId == RoleManager::copyOf(scene)) &&
           (!line || line == the<RoleManager>().getProp(RoleProp::line));
}

// The second chapter of the climb.
bool isForAscended(int copyId) {
    auto floors = the<CopyManager>().getCopyClimbCfg();
    auto floor = std::ranges::find(floors, copyId, &CopyClimbConfig::copyId);
    return floor != floors.end() && (*floor)->cantoId > 1;
}

} // namespace

// The tests run from level to ticket and stop at the first that fails, so the player gets one
// reason. False also comes back when the purchase question has been put; going on is then up to
// `answer`.
bool checkEnterCondition(int copyId, int count, Callback<void(AlertMode)> answer) {
    const CopyConfig* cfg = the<CopyManager>().getCopyCfg(copyId);
    if (!cfg) return true; // a place in the open world
    auto& role = the<RoleManager>();
    // Without the player's record the level and ascension tests are passed over; VIP level,
    // entries and ticket are still checked.
    if (role.getHumanData() && role.getAllLevel() < cfg->level) {
        tellKey("copyEnter_dengjibuzu", cfg->level % 10000);
        return false;
    }
    if (role.getHumanData() && role.getHumanData()->getFlyStep() < 1 && isForAscended(copyId)) {
        tellKey("copy_new_feishengdengjibuzu");
        return false;
    }
    if (role.getProp(RoleProp::vipLevel) < cfg->vipLevel) {
        tellKey("copy_new_vipdengjibuzu");
        return false;
    }
    if (getCopyTimes(copyId) < std::max(1, count)) {
        tellKey("copy_jinrucishubuzu");
        return false;
    }
    if (const ItemCount* ticket = missingTicket(copyId, *cfg, std::max(1, count))) {
        const ItemConfig* item = the<BagManager>().getItemCfg(ticket->itemId);
        std::string name = item ? item->name : "";
        // With 2 tickets an entry, 3 entries and 4 in the bag, 2 are missing, and at a price of 50
        // he is asked for 100.
        std::int64_t missing = ticket->count * std::max(1, count) - the<BagManager>().getItemCount(ticket->itemId);
        std::int64_t price = missing * the<CopyManager>().getBossOtherCfg().price;
        if (answer) askPlayer("copy_buy_ticket", L("copy_tips_buy_ticket", name, price), answer);
        else tellKey("copy_tips_no_ticket", name);
        return false;
    }
    return true;
}

std::pair<bool, std::string> checkToScene(int copyId, int line) {
    const Hero* hero = the<WorldManager>().getHero();
    if (hero && hero->isDeath()) return {false, L("copy_tips_dead")};
    if (the<EscortManager>().getEscortInfo() && copyId != CopyDef::COPY_ID_ESCORT)
        return {false, L("copy_tips_escorting")};
    auto& copies = the<CopyManager>();
    int here = copies.getCopyId(the<RoleManager>().getSceneId());
    const CopyConfig* there = copies.getCopyCfg(copyId);
    if (there && isIn(copyId, line)) return {false, L("copy_tips_yizaigaichangjing")};
    // From one floor of a copy to the next of its kind, and to anywhere from where he hunts or chooses bosses, but into
    // no other copy.
    using namespace CopyDef;
    constexpr int BossLines = 20;
    constexpr int Open[] = {BossLines, HuntCopyType, CrossBoss, GoldVip, SuperGoldVip, FamBoss};
    int type = copies.getCopyType(here);
    // A refusal takes all of these at once: he is in a copy, the target is another copy of another
    // type, his own type is not listed in Open, and canJoinTeamCopy says no. A target without a
    // copy row passes.
    if (here && there && here != there->copyId && type != there->copyType && !std::ranges::count(Open, type) &&
        !copies.canJoinTeamCopy())
        return {false, L("copy_tips_already_in_copy")};
    return {true, ""};
}

void checkLeaveScene(Callback<void()> leave) {
    const CopyConfig* copy = the<CopyManager>().getCopyCfg(the<RoleManager>().getSceneId());
    if (!copy || the<CopyManager>().canJoinTeamCopy()) return leave();
    askPlayer("copy_leave", L("copy_new_querentuichu", copy->name), {&the<CopyManager>(), [leave](AlertMode mode) {
                                                                         if (mode == AlertMode::YES) leave();
                                                                     }});
}

bool checkHasLine(int sceneId) { return the<CopyManager>().getCopyType(sceneId) == CopyDef::MainScene; }

// May go below zero: 2 free and 1 bought less 4 used gives -1. An unknown copy gives 0 here,
// though checkEnterCondition lets such a place through before it asks for entries.
int getCopyTimes(int copyId) {
    const CopyConfig* cfg = the<CopyManager>().getCopyCfg(copyId);
    if (!cfg) return 0;
    const CopyProgress* progress = the<CopyManager>().getCopyItem(copyId);
    return freeTimes(*cfg) + (progress ? progress->buyTimes - progress->times : 0);
}

bool isReady(int copyId) {
    const CopyConfig* cfg = the<CopyManager>().getCopyCfg(copyId);
    return cfg && getCopyTimes(copyId) > 0 && !missingTicket(copyId, *cfg, 1);
}

bool isNoCopyTimes(int copyId) { return getCopyTimes(copyId) <= 0; }

int getCopyBuyCount(int copyId) {
    const CopyConfig* cfg = the<CopyManager>().getCopyCfg(copyId);
    return cfg ? cfg->buyCount + byVip(cfg->vipBuyCount) : 0;
}

std::string getLeftTimesStr(const CopyProgress* progress, const CopyConfig& cfg, std::string_view colour) {
    int all = freeTimes(cfg) + (progress ? progress->buyTimes : 0);
    return L("copy_times_left", std::string(colour), std::max(0, all - (progress ? progress->times : 0)), all);
}

bool isSingleCopy(int copyType) {
    return copyType == CopyDef::Single || copyType == CopyDef::Plot || copyType == CopyDef::Pet ||
           copyType == CopyDef::Money;
}

int getCopyStarFromWave(int star, int copyId) {
    const CopyConfig* cfg = the<CopyManager>().getCopyCfg(copyId);
    if (!cfg || cfg->score.empty()) return std::clamp(star, 0, 3);
    // Each limit that is reached gives one star, whatever their order: with limits 10, 20 and 30 a
    // value of 25 makes 2 stars. More than three limits still give at most 3.
    return int(std::min<std::ptrdiff_t>(
        3, std::count_if(cfg->score.begin(), cfg->score.end(), [star](int limit) { return star >= limit; })));
}

std::vector<Reward> wonBefore(const CopyConfig& copy, int wave, const std::vector<Reward>& picked) {
    std::vector<Reward> won;
    for (const auto& [number, rewards] : copy.waveReward)
        if (number < wave) won.insert(won.end(), rewards.begin(), rewards.end());
    won.insert(won.end(), picked.begin(), picked.end());
    return won;
}

// Bound and unbound pieces of an item stay apart: 3 bound, 2 bound and 1 unbound become 5 and 1.
// Equal qualities keep the order in which they first appeared, as the sort is stable, and an item
// without a configuration ranks as quality 0.
std::vector<Reward> mergeSortItem(std::vector<Reward> items) {
    std::vector<Reward> merged;
    for (const Reward& item : items) {
        auto same = std::find_if(merged.begin(), merged.end(), [&](const Reward& other) {
            return other.itemId == item.itemId && other.bind == item.bind;
        });
        if (same == merged.end()) merged.push_back(item);
        else same->count = addClamped(same->count, item.count);
    }
    std::stable_sort(merged.begin(), merged.end(),
                     [](const Reward& a, const Reward& b) { return qualityOf(a) > qualityOf(b); });
    return merged;
}

void createLeaveGate() {
    auto& world = the<WorldManager>();
    // The fixed id serves as the guard: a second call finds the gate and adds no other.
    if (!world.getHero() || world.getObj(std::string(LeaveGate))) return;
    Point at = world.within(world.getHero()->getPosition() + Point{BesideHero, 0});
    world.addObj(new ObjInfo(ObjLayout{.ObjType = GateType,
                                       .ObjId = std::string(LeaveGate),
                                       .Category = ObjCategory::GATE,
                                       .ObjName = L("copy_leave_gate"),
                                       .X = at.x,
                                       .Y = at.y}));
}

const ObjLayout* nearestGateway() {
    const GlobalWorldConfig* layout = the<WorldCfgManager>().getGlobalWorldCfg(the<RoleManager>().getSceneId());
    const Hero* hero = the<WorldManager>().getHero();
    // On an empty list min_element gives the end, which must not be dereferenced below. The result
    // points into the layout of that configuration, so the caller does not own it.
    if (!layout || !hero || layout->gateWayLayout.empty()) return nullptr;
    return &*std::ranges::min_element(layout->gateWayLayout, {}, [at = hero->getPosition()](const ObjLayout& gate) {
        return distance(at, {gate.X, gate.Y});
    });
}

} // namespace zk::CopyUtil
