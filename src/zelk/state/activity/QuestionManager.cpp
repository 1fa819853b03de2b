/*
 * Lets the player answer a quiz by walking: selectAnswer sends the hero near a flag, and
 * sendAnswer later turns his place into an option unless one is given.
 */
#include "state/activity/QuestionManager.h"

#include "core/Date.h"
#include "state/world/WorldManager.h"

namespace zk {

ZK_MANAGER(QuestionManager)

namespace {
// The offset applies to both axes, so the farthest corner is about 0.85 of the range away and
// still counts as standing at the flag.
constexpr int Spread = int(QuizAnswerRange * .6f); // so that not all stand on one point
}

void QuestionManager::registerAll(bool isRegister) {
    registerCmd(&QuestionManager::onGCAskQuestionStateRsp, isRegister);
}

const WorldObj* QuestionManager::getFlag(int slot) const { return the<WorldManager>().getObj(quizFlag(slot)); }

void QuestionManager::selectAnswer(int slot) {
    const WorldObj* flag = getFlag(slot);
    if (!flag) return;
    Point at = flag->getPosition();
    selectPos({at.x + float(randomInt(-Spread, Spread)), at.y + float(randomInt(-Spread, Spread))});
}

void QuestionManager::selectPos(const MapPos& pos) { the<WorldManager>().walkHero({pos.x, pos.y}); }

int QuestionManager::answerOfPlace() const {
    const Hero* hero = the<WorldManager>().getHero();
    // Flag 1 is tested first and wins where both are in range; standing at neither gives 0.
    for (int slot : {1, 2})
        if (const WorldObj* flag = getFlag(slot);
            hero && flag && distance(hero->getPosition(), flag->getPosition()) <= QuizAnswerRange)
            return quizOption(slot, _state ? _state->Ashow : 0);
    return 0;
}

void QuestionManager::sendAnswer(std::optional<int> answer, bool isFirst) {
    request(CGAnswerQuestionReq{answer ? *answer : answerOfPlace(), isFirst});
}

} // namespace zk
