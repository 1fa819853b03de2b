#pragma once
#include "tables/Values.h"

namespace zk {

// How a quiz runs. One row, 1.
struct QuestionActConfig {
    static constexpr std::string_view table = "cfg.question.questionactconfig";

    int readyTime = 0;   // seconds between two questions: the first half shows the last answer
    int answerTime = 0;  // seconds for each
    int questionNum = 0; // the count down to its end starts here; with none to come it is over
    ZK_FIELDS(readyTime, answerTime, questionNum)
};

struct QuestionBankConfig {
    static constexpr std::string_view table = "cfg.question.questionbankconfig";

    std::string question{};
    std::vector<std::string> options{}; // two
    int answer = 0;                     // the right one, 1 or 2
    ZK_FIELDS(question, options, answer)
};

// What taking part brings. The key is the level from which it does.
struct QuestionLvAwardsConfig {
    static constexpr std::string_view table = "cfg.question.questionlvawardsconfig";

    std::vector<Reward> itemReward{};
    ZK_FIELDS(itemReward)
};

} // namespace zk
