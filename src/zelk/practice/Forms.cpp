/*
 * Works out from a role's level which forms it has and how far each has risen, and tells the
 * player. The level told last is kept, so the check made each second sends only after a change;
 * entering clears it, so the list goes out again.
 */
#include "practice/Forms.h"

#include "practice/People.h"

namespace zk {
namespace {

constexpr int Forms = 4, FirstForm = 1001, FirstAt = 55, NextAfter = 10, LevelsInStep = 10;

struct ToldForms {
    int level = 0; // of the player
};

} // namespace

std::vector<GrowthAwake> practiceForms(int roleLevel) {
    std::vector<GrowthAwake> forms;
    // At level 78 the first form has risen 23 levels, which gives level 3, subLevel 4; the third,
    // from 75, stands at 1 and 4.
    for (int i = 0, from = FirstAt; i < Forms && roleLevel >= from; ++i, from += NextAfter)
        forms.push_back({FirstForm + i, (roleLevel - from) / LevelsInStep + 1, (roleLevel - from) % LevelsInStep + 1});
    return forms;
}

int practiceFormLevels(const GrowthAwake& form) { return (form.level - 1) * LevelsInStep + form.subLevel; }

static void tellForms(PracticePlayer& player) {
    if (std::exchange(player.data<ToldForms>().level, player.role.level) != player.role.level)
        player.send(GCAwakeDataRsp{practiceForms(player.role.level)});
}
ZK_ON_ENTER {
    player.data<ToldForms>() = {};
    tellForms(player);
}
ZK_ON_SECOND { tellForms(player); }

ZK_ANSWER(CGOtherAwakeDataReq) {
    int number = practicePersonNumber(request.otherPlayerId);
    const PracticeRole* role = player.server.roleOf(request.otherPlayerId);
    int level = number ? practicePerson(number).level : role ? role->role.level : 0;
    player.send(GCOtherAwakeDataRsp{request.otherPlayerId, practiceForms(level)});
}

} // namespace zk
