#pragma once
#include "core/Processable.h"
#include "protocol/DailyActivity.h"
#include "protocol/Question.h"

#include <optional>

namespace zk {

class WorldObj;

// The quiz that the player takes part in.
class QuestionManager : public BaseManager {
public:
    void registerAll(bool isRegister) override;
    void clear() override { clearAllData(); }

    void requestQuestiondata() { request(CGAskQuestionStateReq{}); }
    const std::optional<GCAskQuestionStateRsp>& getQuestionData() const { return _state; } // nothing before the first
    void clearAllData() { _state.reset(); }

    // Answers are given by standing at a flag: 1 is A, 2 is B.
    int getAswerIndex(int index, int shownOrder) const { return quizOption(index, shownOrder); }
    const WorldObj* getFlag(int slot) const; // nothing outside of the quiz scene
    void selectAnswer(int slot);             // the hero goes there
    void selectPos(const MapPos& pos);
    void sendAnswer(std::optional<int> answer, bool isFirst = false); // without one that of the hero's place

private:
    void onGCAskQuestionStateRsp(const GCAskQuestionStateRsp& state) { _state = state; }
    int answerOfPlace() const;

    std::optional<GCAskQuestionStateRsp> _state;
};

} // namespace zk
