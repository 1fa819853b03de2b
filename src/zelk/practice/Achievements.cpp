#include "core/Tables.h"
#include "practice/Activities.h"
#include "practice/Friends.h"
#include "practice/People.h"
#include "practice/World.h"
#include "protocol/Benefit.h"
#include "protocol/RoleProp.h"
#include "tables/Benefit.h"
#include "tables/Growth.h"

#include <algorithm>
#include <utility>

// Achievements. Each is told to the player as he reaches it.

namespace zk {
namespace {

constexpr int Reason = 45, NotNow = 134003;

struct Achieved {
    std::map<int, AchievementState> states{}; // of those that he has reached
    bool has = false;                         // it has begun for him
    ZK_FIELDS(states, has)
};

struct Grown {
    bool isNew = false;
    bool hasClaimed = false; // what he has reached, but for the last
};

// How far he is with what an achievement counts; anything else is a deed.
std::int64_t progress(PracticePlayer& player, const std::string& deed) {
    constexpr int Mount = 1, Wings = 2;
    if (deed == "points") return practiceAchievementPoints(player);
    if (deed == "level") return player.role.level;
    if (deed == "power") return player.role.power;
    if (deed == "mount") return growthStep(practiceGrowth(player, Mount));
    if (deed == "wings") return growthStep(practiceGrowth(player, Wings));
    if (deed == "friends") return std::int64_t(practiceFriends(player).size());
    if (deed == "intensified") {
        int sum = 0;
        for (const auto& [pos, slot] : player.eqstre) sum += slot.intensifyLevel;
        return sum;
    }
    return practiceEver(player, deed);
}

// Those that he has just reached.
std::vector<AchievementRecord> findReached(PracticePlayer& player) {
    auto& states = player.data<Achieved>().states;
    std::vector<AchievementRecord> reached;
    for (const auto& [key, cfg] : require<AchievementConfig>()) {
        int id = int(key.number);
        if (states.contains(id)) continue;
        std::int64_t has = progress(player, cfg.deed);
        if (has < cfg.finishCondition) continue;
        states[id] = AchievementState::kFinished;
        reached.push_back({id, AchievementState::kFinished, has});
    }
    return reached;
}

} // namespace

int practiceAchievementPoints(PracticeRole& role) {
    int points = 0;
    for (const auto& [id, state] : role.data<Achieved>().states) points += rowOrNone<AchievementConfig>(id).point;
    return points;
}

ZK_ANSWER(CGGetAchievementDataReq) {
    const auto& states = player.data<Achieved>().states;
    GCGetAchievementDataRsp all;
    for (const auto& [key, cfg] : require<AchievementConfig>()) {
        auto state = states.find(int(key.number));
        all.achievementList.push_back({int(key.number),
                                       state == states.end() ? AchievementState::kUnfinished : state->second,
                                       progress(player, cfg.deed)});
    }
    player.send(all);
}

ZK_ANSWER(CGGetAchievementPrizeReq) {
    auto& states = player.data<Achieved>().states;
    auto state = states.find(request.achievementId);
    if (state == states.end() || state->second != AchievementState::kFinished) return player.error(NotNow);
    state->second = AchievementState::kReceive;
    practiceGive(player, rowOrNone<AchievementConfig>(request.achievementId).prize, Reason);
    player.send(GCGetAchievementPrizeRsp{request.achievementId});
}

// What the grown hero has reached before isn't told again, and the first of it he has claimed. The other features must
// have given him what they give first.
ZK_NEW_ROLE {
    player.data<Achieved>().has = true;
    player.data<Grown>().isNew = true;
}
ZK_HAS_PLAYED { player.data<Grown>().hasClaimed = true; }
ZK_ON_ENTER {
    if (!std::exchange(player.data<Grown>().isNew, false)) return;
    auto& states = player.data<Achieved>().states;
    std::vector<AchievementRecord> reached = findReached(player), byPoints = findReached(player);
    reached.insert(reached.end(), byPoints.begin(), byPoints.end());
    int claimed = player.data<Grown>().hasClaimed ? int(reached.size()) - 1 : 3;
    for (int i = 0; const AchievementRecord& record : reached)
        if (i++ < claimed) states[record.achievementId] = AchievementState::kReceive;
}
ZK_BEGINNER { player.data<Achieved>().has = true; }

ZK_ON_SECOND {
    if (!player.data<Achieved>().has) return;
    if (auto reached = findReached(player); !reached.empty()) player.send(GCAchievementNotify{reached});
}

} // namespace zk
