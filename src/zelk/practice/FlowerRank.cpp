/*
 * Builds two lists whenever they are needed, one by flowers got and one by flowers given, out of
 * twenty practice people with fixed amounts and the roles who have done enough. The answer to the
 * client and the payment use the same builder, so the place that is paid follows the same rules as
 * the one shown. Nothing is stored here: practicePayRanking is handed a function that finds the
 * place.
 */
#include "base/Instance.h"
#include "core/Tables.h"
#include "practice/Activities.h"
#include "practice/Friends.h"
#include "practice/People.h"

#include <algorithm>

// The rankings by flowers: the people of the practice game, and whoever has got or given enough. They end a day before
// their activities, and are paid by mail.
namespace zk {
namespace {

constexpr int LeastOnList = 10, People = 20;

struct FlowerRanking {
    int activityId;
    std::string_view deed;
    // The member of the row that this ranking fills and sorts by, so that one function can build
    // both lists.
    int FriendFlowerRow::*amount;
    int step, most; // which people stand in it, and what the first one has
};
constexpr FlowerRanking Fresh{1250001, FlowersGot, &FriendFlowerRow::sumFresh, 11, 999},
    Protect{1250002, FlowersGiven, &FriendFlowerRow::sumProtect, 7, 720};

std::vector<FriendFlowerRow> rowsOf(PracticeServer& server, const FlowerRanking& ranking) {
    const ActivityConfig* cfg = require<ActivityConfig>().find(ranking.activityId);
    std::vector<FriendFlowerRow> rows;
    auto add = [&](const RoleRecord& one, int amount) {
        rows.push_back({one.playerId, one.roleName, 1});
        rows.back().*ranking.amount = amount;
    };
    // Amounts fall by thirtieths of the first one: in Fresh from 999 to 999 * 11 / 30 = 366 for
    // the twentieth.
    for (int place = 0; place < People; ++place)
        add(practicePerson((place + 1) * ranking.step + 2), ranking.most * (30 - place) / 30);
    // Without a row for the activity a role counts 0 and stays off the list. A settled amount goes
    // before the running one.
    for (PracticeRole* role : practiceRoles(server))
        if (auto done =
                cfg ? practiceSettled(*role, ranking.activityId).value_or(practiceDone(*role, ranking.deed, *cfg)) : 0;
            done >= LeastOnList)
            add(role->role, int(done));
    // Stable, so at equal amounts the practice people stay ahead of the roles, who were added
    // later.
    std::ranges::stable_sort(rows, std::greater(), ranking.amount);
    return rows;
}

PlayerLooks looksOf(PracticeServer& server, const std::vector<FriendFlowerRow>& rows) {
    // There is a first row even without any role, because the practice people are always added.
    RoleRecord first = practiceRole(server, rows.front().playerId);
    PlayerLooks looks = first.looks;
    constexpr std::uint32_t Usual[] = {0x10110001, 0x10120001}; // by career
    if (!looks.avatarId) looks.avatarId = Usual[first.career == 2];
    return looks;
}

void payOnce(PracticePlayer& player, const FlowerRanking& ranking) {
    practicePayRanking(player, ranking.activityId, ranking.deed, [&] {
        auto rows = rowsOf(player.server, ranking);
        auto own = std::ranges::find(rows, player.role.playerId, &FriendFlowerRow::playerId);
        // Places count from 1; 0 says that he is not on the list.
        return own == rows.end() ? 0 : int(own - rows.begin()) + 1;
    });
}

} // namespace

ZK_ANSWER(CGOpenFlowerSortReq) {
    GCOpenFlowerSortRsp sorts{.freshSort = rowsOf(player.server, Fresh), .protectSort = rowsOf(player.server, Protect)};
    sorts.freshFlowerFirst = looksOf(player.server, sorts.freshSort);
    sorts.protectFlowerFirst = looksOf(player.server, sorts.protectSort);
    player.send(sorts);
}

ZK_ON_SECOND {
    for (const FlowerRanking& ranking : {Fresh, Protect}) payOnce(player, ranking);
}

} // namespace zk
