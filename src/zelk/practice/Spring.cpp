#include "protocol/Spring.h"

#include "core/Date.h"
#include "core/Tables.h"
#include "practice/Fight.h"
#include "practice/People.h"
#include "protocol/CopyDef.h"
#include "protocol/RoleProp.h"
#include "tables/Spring.h"

// The hot spring: experience for its guests, and a swimming contest that goes on by itself.
namespace zk {
namespace {

constexpr int Prepares = 20, Swims = 15, ExpEvery = 5, Together = 60; // seconds
constexpr std::int64_t Exp = 2400;

struct Spring {
    GCSpringDataRsp contest{.round = 1, .leftTime = Prepares, .guessCount = 5};
    int second = 0;
    int together = 0; // seconds that he still cultivates with another guest
    RoleRecord partner{};
};

void goOn(GCSpringDataRsp& contest) {
    contest.isSwimming = !contest.isSwimming;
    contest.leftTime = contest.isSwimming ? Swims : Prepares;
    if (contest.isSwimming) return;
    int place = contest.round++, swimmers = int(require<SpringNpcConfig>().size());
    for (auto& [id, npc] : require<SpringNpcConfig>()) contest.rankMap[int(id.number)] = place++ % swimmers + 1;
}

} // namespace

ZK_ANSWER(CGSpringDataReq) { player.send(player.data<Spring>().contest); }
ZK_ANSWER(CGSpringPracticeReq) {
    Spring& spring = player.data<Spring>();
    if (!spring.together) spring.together = Together, spring.partner = practicePerson(randomInt(1, PracticePeople));
    player.send(GCSpringPracticeRsp{spring.partner.roleName, spring.together});
}

ZK_ON_SECOND {
    Spring& spring = player.data<Spring>();
    if (player.data<PracticeFight>().copyType != CopyDef::Spring) return void(spring = {});
    if (spring.together > 0) --spring.together;
    if (++spring.second % ExpEvery == 0)
        practiceGainExp(player, spring.together ? Exp * 2 : Exp, PLAY_CHARGE_NOTIFY_REASON::springExpPrize);
    if (--spring.contest.leftTime > 0) return;
    goOn(spring.contest);
    player.send(spring.contest);
}

} // namespace zk
