#pragma once
#include "base/Fields.h"

#include <string>

// Answers of the quiz: the place where a player stands tells his.
namespace zk {

// Sent when a question comes, and whenever he has leapt.
struct CGAnswerQuestionReq {
    int answer = 0;       // option that his place stands for, 0 for none
    bool isFirst = false; // the question has just come
    ZK_FIELDS(answer, isFirst)
};

// Flags in the quiz scene mark where A (1) and B (2) are given, as far around them as the range.
constexpr float QuizAnswerRange = 230;
inline std::string quizFlag(int slot) { return "quiz_answer_" + std::to_string(slot); }

// Options are not always shown in their order: the option behind a shown answer, or the answer that shows an option.
constexpr int quizOption(int slot, int shownOrder) {
    return shownOrder == 2 && (slot == 1 || slot == 2) ? 3 - slot : slot;
}

} // namespace zk
