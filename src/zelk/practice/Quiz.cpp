#include "base/Clock.h"
#include "base/Geometry.h"
#include "core/Date.h"
#include "core/TableSteps.h"
#include "practice/Fight.h"
#include "practice/People.h"
#include "protocol/Coins.h"
#include "protocol/CopyDef.h"
#include "protocol/DailyActivity.h"
#include "protocol/Move.h"
#include "protocol/Question.h"
#include "protocol/RoleProp.h"
#include "tables/Question.h"

#include <algorithm>

// The quiz. Players and people of the practice game hear the same questions, and each answers with the place where he
// stands when the time is up.
namespace zk {
namespace {

constexpr int People = 14, Speed = 300, Spread = 140, Points = 10, Winners = 3, Reason = 44;
constexpr int RightShare = 20, WrongShare = 60, PrizeShare = 10; // of what his level asks for: one part in so many
constexpr double Forgotten = 12; // seconds after which a quiz that everybody has left is no longer waited for

struct Quiz {
    int asked = 0;    // questions so far
    int question = 1; // the last one. The first of the bank is never asked: in a pause it tells that none has been yet
    int shownOrder = 1;
    bool isPause = true, isOver = false;
    int secondsLeft = 0;
    double seen = -Forgotten - 1; // when somebody was there
    std::set<int> used{};
    std::set<PlayerId> hearing{}; // players who have the present question before them
    std::map<PlayerId, int>
        decides{}; // seconds before the end of the time at which one of the people makes up his mind
    std::map<PlayerId, int> points{}, right{};
};

// It takes less time than its activity, so that another one may follow. The prize comes once.
struct QuizPrize {
    std::int64_t until = 0; // the end of the activity that has brought it
    ZK_FIELDS(until)
};

const QuestionActConfig& rules() { return rowOrNone<QuestionActConfig>(); }

// One for all who are there, which begins with the first of them.
Quiz& quizOf(PracticePlayer& player) {
    Quiz& quiz = player.server.common.data<Quiz>();
    double now = the<Clock>().running();
    bool comesAfterIt = quiz.isOver && !player.data<PracticeFight>().isOver;
    if (comesAfterIt || now > quiz.seen + Forgotten) quiz = {.secondsLeft = rules().readyTime};
    quiz.seen = now;
    return quiz;
}

std::vector<PracticePlayer*> playersThere(PracticePlayer& player) {
    std::vector<PracticePlayer*> all{&player};
    for (const auto& other : practiceOthersIn(player)) all.push_back(other.get());
    return all;
}

GCAskQuestionStateRsp stateOf(PracticePlayer& player, const Quiz& quiz) {
    GCAskQuestionStateRsp state{.state = quiz.isPause ? 1 : 2,
                                .leftTime = quiz.secondsLeft,
                                .questionIndex = quiz.question,
                                .leftQueNum = quiz.isOver ? 0 : rules().questionNum - std::max(1, quiz.asked),
                                .Ashow = quiz.shownOrder,
                                .rightMap = quiz.right};
    for (const auto& [id, points] : quiz.points)
        state.ranks.push_back({id, practiceRole(player.server, id).roleName, points});
    std::ranges::stable_sort(state.ranks, std::greater(), &QuizRankRow::point);
    return state;
}

// ---- where the answers are given

Point placeOf(int slot) {
    if (const GlobalWorldConfig* layout = require<GlobalWorldConfig>().find(CopyDef::COPY_QUESTION))
        for (const ObjLayout& flag : layout->npcLayout)
            if (flag.ObjId == quizFlag(slot)) return {flag.X, flag.Y};
    return {};
}

int optionAt(const MapPos& at, int shownOrder) {
    for (int slot : {1, 2})
        if (distance({at.x, at.y}, placeOf(slot)) <= QuizAnswerRange) return quizOption(slot, shownOrder);
    return 0;
}

// ---- the people

void bring(PracticePlayer& player, Quiz& quiz) {
    PracticeScene& scene = player.data<PracticeScene>();
    if (scene.people.empty()) {
        GCObjEnterNotify entered;
        int first = randomInt(1, PracticePeople);
        for (int i = 0; i < People; ++i) {
            RoleRecord role = practicePerson((first + i * 17) % PracticePeople + 1);
            MapPos at{float(randomInt(380, 1500)), float(randomInt(420, 860))};
            scene.people[role.playerId] = practiceFigure(role, at);
            entered.playerList.push_back(scene.people[role.playerId]);
        }
        practiceTell(player, entered);
    }
    for (const auto& [id, person] : scene.people) quiz.points.try_emplace(id);
}

void decide(PracticePlayer& player, const Quiz& quiz, ObjRecord& person) {
    const QuestionBankConfig* question = require<QuestionBankConfig>().find(quiz.question);
    if (!question) return;
    bool knows = randomInt(1, 100) <= 50 + practicePersonNumber(person.objId) * 7 % 45;
    Point place = placeOf(quizOption(knows ? question->answer : 3 - question->answer, quiz.shownOrder));
    MapPos to{place.x + float(randomInt(-Spread, Spread)), place.y + float(randomInt(-Spread, Spread))};
    practiceTell(player, GCObjMoveNotify{person.objId, person.pos, to, Speed, {}});
    person.pos = to;
}

// ---- its course

int nextQuestion(Quiz& quiz) {
    std::vector<int> left;
    for (auto& [id, row] : require<QuestionBankConfig>())
        if (id.number > 1 && !quiz.used.contains(int(id.number))) left.push_back(int(id.number));
    if (left.empty()) return quiz.used.clear(), 1;
    int next = left[std::size_t(randomInt(0, int(left.size()) - 1))];
    quiz.used.insert(next);
    return next;
}

void ask(PracticePlayer& player, Quiz& quiz) {
    constexpr int Latest = 4; // so that he is there in time
    ++quiz.asked;
    quiz.question = nextQuestion(quiz);
    quiz.shownOrder = randomInt(1, 2);
    quiz.isPause = false;
    quiz.secondsLeft = rules().answerTime;
    quiz.hearing.clear();
    for (const auto& [id, person] : player.data<PracticeScene>().people)
        quiz.decides[id] = randomInt(Latest, std::max(Latest, quiz.secondsLeft - 1));
}

void judge(PracticePlayer& player, Quiz& quiz) {
    const QuestionBankConfig* question = require<QuestionBankConfig>().find(quiz.question);
    auto credit = [&](const PlayerId& id, int option) {
        bool isRight = question && option == question->answer;
        if (isRight) quiz.points[id] += Points, ++quiz.right[id];
        return isRight;
    };
    for (const auto& [id, person] : player.data<PracticeScene>().people)
        credit(id, optionAt(person.pos, quiz.shownOrder));
    for (PracticePlayer* one : playersThere(player)) {
        int option = optionAt(practicePosition(*one), quiz.shownOrder);
        if (!option || !quiz.hearing.contains(one->role.playerId)) continue;
        bool isRight = credit(one->role.playerId, option);
        practiceGainExp(*one, one->prop(RoleProp::expMax) / (isRight ? RightShare : WrongShare),
                        PLAY_CHARGE_NOTIFY_REASON::questionExp);
    }
    quiz.isPause = true;
    quiz.secondsLeft = rules().readyTime;
}

std::vector<Reward> awardsOf(const PracticePlayer& player, int rank) {
    std::vector<Reward> awards = rowUpTo<QuestionLvAwardsConfig>(player.role.level).itemReward;
    awards.push_back({coinOf(RoleProp::exp), player.prop(RoleProp::expMax) / PrizeShare, 1});
    if (rank <= Winners)
        for (Reward& award : awards) award.count *= 2;
    return awards;
}

void end(PracticePlayer& player, const PracticeFight&, bool) {
    Quiz& quiz = player.server.common.data<Quiz>();
    quiz.isOver = true;
    quiz.secondsLeft = 0;
    GCAskQuestionStateRsp state = stateOf(player, quiz);
    auto own = std::ranges::find(state.ranks, player.role.playerId, &QuizRankRow::id);
    int rank = int(own - state.ranks.begin()) + 1;
    std::vector<Reward> awards;
    auto now = std::int64_t(the<Clock>().now());
    if (std::int64_t& until = player.data<QuizPrize>().until; now >= until) {
        awards = awardsOf(player, rank);
        until = now + std::max(0, practiceActTime(CopyDef::COPY_QUESTION));
    }
    practiceGive(player, awards, Reason);
    player.send(state);
    player.send(GCQuestionResultNotify{rank, awards});
    practiceLeaveSoon(player);
}
const PracticeFightEnd quizEnd(CopyDef::Question, end);

} // namespace

ZK_ANSWER(CGAskQuestionStateReq) {
    if (player.data<PracticeFight>().copyType != CopyDef::Question) return;
    Quiz& quiz = quizOf(player);
    if (quiz.points.try_emplace(player.role.playerId).second) { // A lies to his left then, and B to his right
        Point middle = (placeOf(1) + placeOf(2)) * .5f;
        practiceSetPosition(player, {middle.x + float(randomInt(-Spread, Spread)), middle.y});
    }
    bring(player, quiz);
    player.send(stateOf(player, quiz));
}

// From now on his place counts.
ZK_ANSWER(CGAnswerQuestionReq) { player.server.common.data<Quiz>().hearing.insert(player.role.playerId); }

ZK_ON_SECOND {
    const PracticeFight& fight = player.data<PracticeFight>();
    if (fight.copyType != CopyDef::Question || fight.isOver || !practiceLeads(player)) return;
    Quiz& quiz = quizOf(player);
    bring(player, quiz);
    --quiz.secondsLeft;
    if (!quiz.isPause)
        for (auto& [id, person] : player.data<PracticeScene>().people)
            if (quiz.decides[id] == quiz.secondsLeft) decide(player, quiz, person);
    // The last answer is still shown.
    bool wasLast = quiz.isPause && quiz.asked >= rules().questionNum - 1;
    if (wasLast && quiz.secondsLeft * 2 <= rules().readyTime) return practiceEndFight(player, true);
    if (quiz.secondsLeft > 0) return;
    if (quiz.isPause) ask(player, quiz);
    else judge(player, quiz);
    practiceTell(player, stateOf(player, quiz));
}

} // namespace zk
