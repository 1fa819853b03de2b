#include "practice/Fight.h"
#include "protocol/CopyDef.h"
#include "protocol/DailyActivity.h"
#include "protocol/RoleProp.h"

#include <algorithm>

// A quiz that goes on by itself: a question every few seconds, and others who know the answers.
namespace zk {
namespace {

constexpr int Questions = 20, Seconds = 15, Pause = 5;
constexpr std::int64_t ExpEach = 3600;
constexpr const char* Others[] = {"月下独酌", "剑问苍穹", "独孤求败", "清风徐来"};

struct Quiz {
    int asked = 0, second = 0;
    std::vector<int> points = std::vector<int>(std::size(Others));
};

void tell(PracticePlayer& player) {
    const Quiz& quiz = player.data<Quiz>();
    bool isPause = quiz.second < Pause;
    GCAskQuestionStateRsp state{.state = isPause ? 1 : 2,
                                .leftTime = (isPause ? Pause : Seconds) - quiz.second,
                                .questionIndex = quiz.asked,
                                .leftQueNum = std::max(0, Questions - quiz.asked)};
    for (std::size_t i = 0; i < std::size(Others); ++i)
        state.ranks.push_back({"quiz_" + std::to_string(i), Others[i], quiz.points[i]});
    state.ranks.push_back({player.role.playerId, player.role.roleName, quiz.asked});
    std::ranges::stable_sort(state.ranks, std::greater(), &QuizRankRow::point);
    player.send(state);
}

} // namespace

ZK_ANSWER(CGAskQuestionStateReq) { tell(player); }

ZK_ON_SECOND {
    Quiz& quiz = player.data<Quiz>();
    if (player.data<PracticeFight>().copyType != CopyDef::Question) return void(quiz = {});
    if (quiz.asked >= Questions) return;
    if (++quiz.second == Pause) tell(player);
    if (quiz.second < Seconds) return;
    quiz.second = 0;
    ++quiz.asked;
    for (std::size_t i = 0; i < std::size(Others); ++i) quiz.points[i] += (quiz.asked + int(i)) % (int(i) + 2) ? 2 : 0;
    practiceGainExp(player, ExpEach, PLAY_CHARGE_NOTIFY_REASON::questionExp);
    tell(player);
}

} // namespace zk
