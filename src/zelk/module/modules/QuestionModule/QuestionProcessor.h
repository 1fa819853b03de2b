#pragma once
#include "core/Processable.h"
#include "protocol/DailyActivity.h"

#include <optional>

namespace zk {

struct GCGetPlayerPosRsp;
struct QuestionBankConfig;

// What the quiz shows: nothing yet, a pause, the last answer, a question, its end.
enum class QuizState { Normal, PreAnswer, ShowAnswer, InAnswer, EndAnswer };

// Whoever shows it.
class QuestionView {
public:
    virtual ~QuestionView() = default;
    virtual void updateLeftTime(int seconds) = 0;
    virtual void updateQuestStr(const std::string& text) = 0;
    virtual void updateQuestionLeftCount(int count) = 0;
    virtual void updateQuestionRightCount(int count) = 0;
    virtual void updateQuestionIndex(int number) = 0;
    virtual void updateAswera(const std::string& text) = 0;
    virtual void updateAswerb(const std::string& text) = 0;
    // `rightSlot` is 1 for A and 2 for B, 0 while it is not told.
    virtual void showSelectBtn(bool isShow, int rightSlot, QuizState state) = 0;
};

// Takes the quiz from one word of the server to the next: what is shown, the seconds, the player's answers, the result.
class QuestionProcessor : public Processable {
public:
    explicit QuestionProcessor(QuestionView* owner) : _owner(owner) {}
    void dispose() override;

protected:
    void registerAll(bool isRegister) override;
    void doLoad(const Data& loadData) override;
    void onUnload() override;

private:
    void onState(const GCAskQuestionStateRsp& state);
    void onResult(const GCQuestionResultNotify& result);
    void onPlayerPos(const GCGetPlayerPosRsp& player);
    void onJumpEnd();
    void go(QuizState to);
    void enterState();
    void tick();
    void redraw();
    std::string questionLine(const QuestionBankConfig* question) const;

    QuestionView* _owner; // which ends it before itself
    QuizState _state = QuizState::Normal;
    std::optional<GCAskQuestionStateRsp> _quiz; // as it was last told
    int _shownOrder = 0;                        // of the options, 0 before the first
    int _countdown = -1;                        // seconds, below 0 when there are none left to show
    bool _ticksAtOnce = false;                  // the server has just told the seconds
};

} // namespace zk
