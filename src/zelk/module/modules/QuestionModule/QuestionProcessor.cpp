/*
 * Runs the quiz as a small state machine between the server's messages and the view. onState
 * stores the quiz and its seconds and picks the next state through go; enterState then redraws and
 * starts or stops the timer. Between messages tick counts down and moves from ShowAnswer to
 * PreAnswer by itself. What is shown is worked out anew in redraw from _state, _quiz and
 * _shownOrder, so these must be set before a state is entered.
 */
#include "module/modules/QuestionModule/QuestionProcessor.h"

#include "base/Numbers.h"
#include "core/Language.h"
#include "core/Tables.h"
#include "events/World.h"
#include "loaddata/Copy.h"
#include "module/ModuleManager.h"
#include "module/manager/TipsWordManager.h"
#include "protocol/CopyDef.h"
#include "protocol/World.h"
#include "state/activity/QuestionManager.h"
#include "state/copy/CopyManager.h"
#include "state/player/RoleManager.h"
#include "tables/Question.h"

#include <algorithm>

namespace zk {

namespace {

// The scheduler is shared and finds the tick by this key, so adding and removing must use the same
// one.
constexpr std::string_view Timer = "QuestionProcessor_tick";
constexpr int ResultTime = 5; // seconds

const QuestionActConfig& rules() { return rowOrNone<QuestionActConfig>(); }

// Options count from 1: option 1 reads options[0]. Without a question, or with a number outside
// the list, the text is empty, so callers need no check of their own.
std::string optionOf(const QuestionBankConfig* question, int option) {
    return question && option >= 1 && option <= int(question->options.size())
               ? question->options[std::size_t(option) - 1]
               : "";
}

} // namespace

void QuestionProcessor::registerAll(bool isRegister) {
    registerCmd(&QuestionProcessor::onState, isRegister);
    registerCmd(&QuestionProcessor::onResult, isRegister);
    registerCmd(&QuestionProcessor::onPlayerPos, isRegister);
    addEvent(EventName::JUMP_END_EVENT, &QuestionProcessor::onJumpEnd, isRegister);
}

// Sets the state directly because go would return at once if it were Normal already, and nothing
// would be drawn. _quiz is kept, so after a reload the last known counts appear until the next
// message.
void QuestionProcessor::doLoad(const Data&) {
    _state = QuizState::Normal;
    enterState();
}

void QuestionProcessor::onUnload() { the<SchedulerCaller>().removeCaller(Timer); }

void QuestionProcessor::dispose() {
    if (!isDisposed()) onUnload();
    Processable::dispose();
}

// ---- what the server tells

void QuestionProcessor::onState(const GCAskQuestionStateRsp&) {
    // The quiz is read from the manager, not from the message. If it has none, the screen and the
    // running timer stay as they are.
    _quiz = the<QuestionManager>().getQuestionData();
    if (!_quiz) return;
    the<SchedulerCaller>().removeCaller(Timer);
    // Marks the seconds as fresh. enterState clears the mark when it enters a running state, which
    // is how the end of this method learns whether go has done anything.
    _ticksAtOnce = true;
    _countdown = _quiz->leftTime;
    _owner->updateLeftTime(_countdown);
    if (_quiz->leftQueNum == 0) {
        go(QuizState::EndAnswer);
        _owner->updateLeftTime(0);
    } else if (_quiz->state == 1) {
        if (!_shownOrder) _shownOrder = _quiz->Ashow; // else the last question is still shown as it was asked
        // Dividing by 2. keeps the half second: a readyTime of 5 gives 2.5, so 3 seconds left
        // still tell the answer and 2 do not. An index below 2 leads to the pause whatever the
        // time.
        bool tellsAnswer = _quiz->leftTime > rules().readyTime / 2. && _quiz->questionIndex >= 2;
        go(tellsAnswer ? QuizState::ShowAnswer : QuizState::PreAnswer);
    } else {
        _shownOrder = _quiz->Ashow;
        go(QuizState::InAnswer);
    }
    // EndAnswer leaves the mark set too, as enterState returns early there; the test of leftQueNum
    // keeps that case out.
    if (_ticksAtOnce && _quiz->leftQueNum) enterState(); // the same again: another question perhaps, and its time
}

void QuestionProcessor::onResult(const GCQuestionResultNotify& result) {
    // Comes first because it stops the timer and shows the end before the result opens over it.
    go(QuizState::EndAnswer);
    int point = 0;
    if (_quiz) {
        // A player who is not in the ranking keeps 0 points.
        auto own = std::ranges::find(_quiz->ranks, the<RoleManager>().getPlayerId(), &QuizRankRow::id);
        if (own != _quiz->ranks.end()) point = own->point;
    }
    // The result outlives this screen.
    Callback<void()> leave{&the<CopyManager>(), [] {
                               the<ModuleManager>().close("Question");
                               // Asked when the result closes, not when it opens: by then the
                               // player may be in another copy, which must not be left.
                               if (the<CopyManager>().getCopyType() == CopyDef::Question) the<CopyManager>().leave();
                           }};
    the<ModuleManager>().open(CopyOverData{.funcName = "createPaneQuesttion",
                                           .stateName = "word/dati_huodongjieshu.png",
                                           .leftClick = CopyOverData::Click{.txt = L("GangMemberModule_ok")},
                                           .leftTime = ResultTime,
                                           .closeFunc = leave,
                                           .itemList = result.awards,
                                           .rank = result.myRank,
                                           .point = point});
}

// Somebody whom the player follows.
void QuestionProcessor::onPlayerPos(const GCGetPlayerPosRsp& player) {
    // A position is passed on only if it lies in the quiz scene; otherwise the player just gets a
    // notice.
    if (player.sceneId != CopyDef::COPY_QUESTION) the<TipsWordManager>().showWord("该玩家已离开答题");
    else the<QuestionManager>().selectPos(player.pos);
}

void QuestionProcessor::onJumpEnd() {
    // The end of a jump matters only while a question is open; in other states nothing is sent.
    if (_state == QuizState::InAnswer) the<QuestionManager>().sendAnswer({});
}

// ---- from state to state

void QuestionProcessor::go(QuizState to) {
    // The answer may follow only Normal or InAnswer. Once tick has moved on to the pause, a
    // message that still counts more than half of readyTime cannot bring the answer back.
    bool comesTooLate = to == QuizState::ShowAnswer && _state != QuizState::Normal && _state != QuizState::InAnswer;
    if (to == _state || comesTooLate) return;
    _state = to;
    enterState();
}

void QuestionProcessor::enterState() {
    redraw();
    if (_state == QuizState::Normal || _state == QuizState::EndAnswer) {
        the<SchedulerCaller>().removeCaller(Timer);
        // Below 0 makes a tick that still arrives return without drawing.
        _countdown = -1;
        return;
    }
    the<SchedulerCaller>().addCaller(Timer, {this, &QuestionProcessor::tick}, 0, 1);
    if (_state == QuizState::InAnswer) the<QuestionManager>().sendAnswer({}, true);
    // The mark is cleared before the tick, because tick can enter the next state from within. With
    // readyTime 5 and 3 seconds left it shows 3, counts down to 2, finds 2 below 2.5 and goes to
    // PreAnswer, whose enterState must not tick a second time.
    if (std::exchange(_ticksAtOnce, false)) tick();
}

void QuestionProcessor::tick() {
    if (_countdown < 0) return;
    // Shows first and counts down after, so 0 is still drawn; then _countdown is -1 and the
    // display rests until the server tells new seconds.
    _owner->updateLeftTime(_countdown--);
    if (_state == QuizState::ShowAnswer && _countdown < rules().readyTime / 2.) go(QuizState::PreAnswer);
}

// ---- what is shown

std::string QuestionProcessor::questionLine(const QuestionBankConfig* question) const {
    switch (_state) {
    case QuizState::Normal: return "答题未开始...";
    case QuizState::PreAnswer: return "准备下一题...";
    case QuizState::EndAnswer: return "本次答题活动已结束";
    case QuizState::InAnswer: return "问题：" + (question ? question->question : "");
    case QuizState::ShowAnswer: break;
    }
    std::string line = "上一题的答案是：";
    if (!question) return line;
    // The letter follows the order in which the options were shown, while the text is taken by the
    // option's own number in the table.
    bool isA = quizOption(question->answer, _shownOrder) == 1;
    return line + (isA ? "A." : "B.") + optionOf(question, question->answer);
}

void QuestionProcessor::redraw() {
    // Before the first message the first row, the full number of questions and 0 right answers
    // stand in.
    const QuestionBankConfig* question = require<QuestionBankConfig>().find(_quiz ? _quiz->questionIndex : 1);
    int left = _quiz ? _quiz->leftQueNum : rules().questionNum, right = 0;
    if (_quiz)
        if (auto own = _quiz->rightMap.find(the<RoleManager>().getPlayerId()); own != _quiz->rightMap.end())
            right = own->second;
    _owner->updateQuestStr(questionLine(question));
    _owner->updateQuestionLeftCount(left);
    _owner->updateQuestionRightCount(right);
    // The number comes from what is left: of 20 questions with 15 left it is 5, and 0 before the
    // first message.
    _owner->updateQuestionIndex(subClamped(rules().questionNum, left));
    bool hasAnswers = _state == QuizState::InAnswer || _state == QuizState::ShowAnswer;
    const auto& quiz = the<QuestionManager>();
    if (hasAnswers) {
        // Here the mapping turns a slot into an option, and below it turns the right option into
        // its slot. One function can serve both ways because swapping two options twice restores
        // their order.
        _owner->updateAswera("A." + optionOf(question, quiz.getAswerIndex(1, _shownOrder)));
        _owner->updateAswerb("B." + optionOf(question, quiz.getAswerIndex(2, _shownOrder)));
    }
    bool tellsRight = _state == QuizState::ShowAnswer && question;
    _owner->showSelectBtn(hasAnswers, tellsRight ? quiz.getAswerIndex(question->answer, _shownOrder) : 0, _state);
}

} // namespace zk
