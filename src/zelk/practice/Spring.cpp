/*
 * Runs an endless swimming contest among the guests of a spring and pays them experience for being
 * there. One guest leads: his tick counts the contest down, and the others copy his state each
 * second so that a successor can carry on. Guesses, daily counts and partners belong to each guest
 * alone. Whoever is outside the spring has all but the daily count reset.
 */
#include "protocol/Spring.h"

#include "core/Date.h"
#include "core/Tables.h"
#include "practice/Activities.h"
#include "practice/Days.h"
#include "practice/Fight.h"
#include "protocol/CopyDef.h"
#include "protocol/RoleProp.h"
#include "tables/Spring.h"

#include <utility>

// The hot spring: experience for its guests, and a swimming contest that goes on by itself.
namespace zk {
namespace {

constexpr int Prepares = 20, Swims = 15, ExpEvery = 5, Together = 60; // seconds
constexpr int GuessesOfADay = 5, Reason = 44;
constexpr std::int64_t Exp = 2400;

struct SpringDay {
    std::int64_t day = 0;
    int guesses = 0;
    ZK_FIELDS(day, guesses)
};
SpringDay& dayOf(PracticePlayer& player) {
    SpringDay& own = player.data<SpringDay>();
    if (practiceNewDay(own.day)) own.guesses = 0;
    return own;
}

struct Spring {
    GCSpringDataRsp contest{.round = 1, .leftTime = Prepares};
    int guess = 0, second = 0;
    int together = 0; // seconds that he still cultivates with another guest
    std::string partner{};
};

// All who bathe there see that of the first of them.
GCSpringDataRsp& contestOf(PracticePlayer& player) {
    // The leader isn't among his own others, so he falls through to the contest he keeps himself.
    for (const auto& other : practiceOthersIn(player))
        if (practiceLeads(*other)) return other->data<Spring>().contest;
    return player.data<Spring>().contest;
}

void tell(PracticePlayer& player) {
    // Works on a copy, because guess and guessCount differ from guest to guest.
    GCSpringDataRsp contest = contestOf(player);
    contest.guess = player.data<Spring>().guess;
    contest.guessCount = GuessesOfADay - dayOf(player).guesses;
    player.send(contest);
}

void payGuess(PracticePlayer& player, GCSpringDataRsp& contest) {
    const auto* cfg = require<SpringExtraConfig>().find(1);
    // The guess is cleared whether it wins or not, which lets him guess again in the next round.
    if (int guess = std::exchange(player.data<Spring>().guess, 0); cfg && guess && contest.rankMap[guess] == 1)
        practiceGive(player, {cfg->prize.begin(), cfg->prize.end()}, Reason);
}

void goOn(PracticePlayer& player, GCSpringDataRsp& contest) {
    // Preparing lasts 20 seconds and swimming 15. Ranks are drawn only when the swim ends, and
    // they stay in the contest until the next draw.
    contest.isSwimming = !contest.isSwimming;
    contest.leftTime = contest.isSwimming ? Swims : Prepares;
    if (contest.isSwimming) return;
    ++contest.round;
    contest.rankMap.clear();
    int swimmers = int(require<SpringNpcConfig>().size()), place = randomInt(1, 100);
    // A random start, then consecutive ranks that wrap round, so each rank falls once. With 5
    // swimmers and a start of 7 they are 3, 4, 5, 1, 2.
    for (auto& [id, npc] : require<SpringNpcConfig>()) contest.rankMap[int(id.number)] = place++ % swimmers + 1;
    payGuess(player, contest);
    for (const auto& other : practiceOthersIn(player)) payGuess(*other, contest);
}

} // namespace

ZK_ANSWER(CGSpringDataReq) { tell(player); }
ZK_ANSWER(CGSpringGuessReq) {
    int& guess = player.data<Spring>().guess;
    int& guesses = dayOf(player).guesses;
    bool isThere = player.data<PracticeFight>().copyType == CopyDef::Spring;
    // One guess a round, before the swim begins, and five a day. A refused guess costs nothing; he
    // just gets the state again.
    if (isThere && !contestOf(player).isSwimming && !guess && guesses < GuessesOfADay &&
        require<SpringNpcConfig>().find(request.npcId))
        guess = request.npcId, ++guesses;
    tell(player);
}
ZK_ANSWER(CGSpringPracticeReq) {
    Spring& spring = player.data<Spring>();
    const auto& guests = player.data<PracticeFight>().fighters; // he is the first
    if (guests.size() < 2) return;
    // While the time runs, asking again keeps the same partner. The draw starts at index 1 to
    // leave out himself.
    if (!spring.together)
        spring.together = Together, spring.partner = guests[std::size_t(randomInt(1, int(guests.size()) - 1))].roleName;
    player.send(GCSpringPracticeRsp{spring.partner, spring.together});
}

ZK_ON_SECOND {
    Spring& spring = player.data<Spring>();
    if (player.data<PracticeFight>().copyType != CopyDef::Spring) return void(spring = {});
    if (spring.together > 0) --spring.together;
    if (++spring.second % ExpEvery == 0) {
        practiceDid(player, "spring");
        // 2400 every fifth second, or 4800 while he still has time left with a partner.
        practiceGainExp(player, spring.together ? Exp * 2 : Exp, PLAY_CHARGE_NOTIFY_REASON::springExpPrize);
    }
    if (!practiceLeads(player)) return void(spring.contest = contestOf(player)); // he may go on with it
    if (--spring.contest.leftTime > 0) return;
    goOn(player, spring.contest);
    tell(player);
    for (const auto& other : practiceOthersIn(player)) tell(*other);
}

} // namespace zk
