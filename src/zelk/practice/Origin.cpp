/*
 * Raises a player's origins in percent until they are won at 100, and then in levels paid for with
 * experience. A kill gives experience to won origins that have costs for rising, and percent to
 * the next one in the table; a copy wins the origins tied to it at once. Both ways lead through
 * grow(), which tells the client, teaches the skill and adds the first attributes. The state is
 * kept in OwnOrigins by origin id, and a player without entries plays without origins.
 */
#include "base/Clock.h"
#include "core/Tables.h"
#include "practice/World.h"
#include "protocol/ObjType.h"
#include "protocol/Player.h"
#include "protocol/Skill.h"
#include "tables/Role.h"

#include <algorithm>

// Origins: most of them grow with every monster that falls, some are fought for in copies of their own.
namespace zk {
namespace {

constexpr int FirstOrigin = 10001, Won = 100, GrowsBy = 4, GrowsAtFirst = 34, GrowsEarly = 12, BossCounts = 5,
              ExpOfAKill = 20;
constexpr double Rest = 60; // seconds
enum Error : int { NotUsable = 8 };

struct OwnOrigins {
    std::map<int, OriginData> all{};
    double restsUntil = 0; // the next one, so that he gets to know each skill before another comes
    ZK_FIELDS(all, restsUntil)
};
std::map<int, OriginData>& originsOf(PracticePlayer& player) { return player.data<OwnOrigins>().all; }

// Uses find(), because [] would add an entry, and an empty map has a meaning of its own.
bool isWon(PracticePlayer& player, int id) {
    auto own = originsOf(player).find(id);
    return own != originsOf(player).end() && own->second.percent >= Won;
}

void sendAll(PracticePlayer& player) {
    GCAskBenSourceDataRsp answer;
    for (const auto& [id, origin] : originsOf(player)) answer.originList.push_back(origin);
    player.send(answer);
}

void learnFrom(PracticePlayer& player, const OriginConfig& cfg) {
    if (auto skill = cfg.skillId.find(player.role.career); skill != cfg.skillId.end())
        practiceLearn(player, skill->second);
}

// Callers ask isWon() first; otherwise an origin at 100 would bring its rest, skill and attributes
// again.
void grow(PracticePlayer& player, const OriginConfig& cfg, int percent) {
    OriginData& origin = originsOf(player).try_emplace(cfg.id, OriginData{.id = cfg.id}).first->second;
    origin.percent = std::min(Won, origin.percent + percent);
    player.send(GCUpBenSourceDataNotify{{origin}});
    if (origin.percent < Won) return;
    player.data<OwnOrigins>().restsUntil = the<Clock>().now() + Rest;
    learnFrom(player, cfg);
    if (!cfg.prop.empty()) practiceGainAttributes(player, {cfg.prop.front()});
}

// The button of the skill pad comes with its origin.
bool isHidden(PracticePlayer& player, const OriginConfig& cfg) { return cfg.funcId && !isWon(player, cfg.id); }

} // namespace

// He wins the first one with his first fight.
ZK_BEGINNER { originsOf(player)[FirstOrigin] = {.id = FirstOrigin}; }

ZK_NEW_ROLE {
    for (int id : {10001, 10002, 10003, 20001}) {
        originsOf(player)[id] = {.id = id, .percent = Won};
        if (const OriginConfig* cfg = require<OriginConfig>().find(id)) learnFrom(player, *cfg);
    }
    originsOf(player)[10004] = {.id = 10004, .percent = 60};
    originsOf(player)[20001].exp = 150;
}

ZK_ON_ENTER {
    if (originsOf(player).empty()) return; // he plays without them
    GCUpdataFuncRsp hidden;
    for (const auto& [id, cfg] : require<OriginConfig>())
        if (isHidden(player, cfg)) hidden.funcState.push_back({cfg.funcId, 0});
    player.send(hidden);
}

ZK_ANSWER(CGAskBenSourceDataReq) { sendAll(player); }

ZK_ANSWER(CGUpBenSourceReq) {
    const OriginConfig* cfg = require<OriginConfig>().find(request.id);
    if (!cfg || !isWon(player, request.id)) return player.error(NotUsable);
    OriginData& origin = originsOf(player)[request.id];
    // The cost of rising from level n is at n - 1, so with three costs levels 1 to 3 can rise and
    // 4 is refused.
    if (origin.level > int(cfg->upcost.size()) || origin.exp < cfg->upcost[std::size_t(origin.level) - 1])
        return player.error(NotUsable);
    origin.exp -= cfg->upcost[std::size_t(origin.level) - 1];
    // From level 2, prop[1] is taken out and prop[2] put in, which has to happen before the level
    // is raised. Where prop has no further entry, only the level rises.
    if (std::size_t level = std::size_t(origin.level); level < cfg->prop.size())
        practiceChangeAttributes(player, {cfg->prop[level - 1]}, {cfg->prop[level]});
    ++origin.level;
    sendAll(player);
}

// It brings him nearer to the first one that he still lacks, and those that he has gain experience.
void practiceOriginKill(PracticePlayer& player, std::uint32_t monsterId) {
    if (originsOf(player).empty()) return;
    int times = ObjType::isBoss(monsterId) ? BossCounts : 1;
    GCUpBenSourceDataNotify gained;
    const OriginConfig* next = nullptr;
    for (const auto& [id, cfg] : require<OriginConfig>()) {
        if (!isWon(player, cfg.id)) {
            if (!next && !cfg.copyId) next = &cfg;
        } else if (!cfg.upcost.empty()) {
            originsOf(player)[cfg.id].exp += ExpOfAKill * times;
            gained.originList.push_back(originsOf(player)[cfg.id]);
        }
    }
    if (!gained.originList.empty()) player.send(gained);
    // The rest holds back only the percent; experience has been added above.
    if (!next || the<Clock>().now() < player.data<OwnOrigins>().restsUntil) return;
    // From 0, an origin takes 25 common kills at 4. A beginner needs 3 for his first one (34, 68,
    // 100) and 9 for a later one at 12. A boss counts as five kills.
    int growth = !player.isBeginner ? GrowsBy : next->id == FirstOrigin ? GrowsAtFirst : GrowsEarly;
    grow(player, *next, growth * times);
}

// Finishing a copy again changes nothing, as its origins are won by then.
void practiceOriginCopy(PracticePlayer& player, int copyId) {
    for (const auto& [id, cfg] : require<OriginConfig>())
        if (cfg.copyId == copyId && !isWon(player, cfg.id)) grow(player, cfg, Won);
}

int practiceOriginBonus(PracticePlayer& player, int kind) {
    double sum = 0;
    for (const auto& [id, origin] : originsOf(player)) {
        const auto& byLevel = rowOrNone<OriginConfig>(id).addDropRate;
        if (origin.percent < Won || byLevel.empty()) continue;
        // A level below 1 is read as 1, and one beyond the list as its last entry.
        const auto& bonus = byLevel[std::min(std::size_t(std::max(1, origin.level)), byLevel.size()) - 1];
        if (bonus.kind == kind) sum += bonus.value;
    }
    // Cut only at the end, so 0.5 and 0.5 give 1.
    return int(sum);
}

} // namespace zk
