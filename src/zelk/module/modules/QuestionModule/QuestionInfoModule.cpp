/*
 * Keeps a side panel beside the running quiz and ties the question window to it. Loading creates
 * the page, opens "Question", puts a leave handler on the exit button and asks for the quiz data;
 * unloading undoes the first three. Messages and events then update the ranks, the experience
 * gained and the folding. The experience sum outlives closing, and the manager's data is cleared
 * on disposal only.
 */
#include "base/Numbers.h"
#include "core/Language.h"
#include "engine/Action.h"
#include "engine/Scene.h"
#include "events/Main.h"
#include "events/Role.h"
#include "module/ModuleManager.h"
#include "module/UIModule.h"
#include "module/manager/AlertManager.h"
#include "module/modules/MainModule/InfoPage/QuestionInfoPage.h"
#include "protocol/RoleProp.h"
#include "state/activity/QuestionManager.h"
#include "state/copy/CopyManager.h"

namespace zk {

namespace {
constexpr float FromTop = 254, X = -2, FoldWay = 270, FoldTime = .2f; // right below the side box's head
}

// Beside the quiz: its best players and what it has brought. The questions are open as long as it is.
class QuestionInfoModule : public UIModule {
public:
    void dispose() override {
        // Asked before the base disposes, so that a repeated call doesn't clear the manager's data
        // again.
        if (!isDisposed()) the<QuestionManager>().clearAllData();
        UIModule::dispose();
    }

protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        registerCmd(&QuestionInfoModule::onState, isRegister);
        addEvent(EventName::ROLE_EXP_CHANGE_EVENT, &QuestionInfoModule::onExp, isRegister);
        addEvent(EventName::MAIN_MIN_MENU_EXPAND, &QuestionInfoModule::onExpand, isRegister);
    }
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        // The panel may have been closed while folded; flag and position are both reset here so
        // that they agree.
        _isFolded = false;
        _root->pos(X, the<Scene>().size().height - FromTop)->pin(0, 1);
        _page = new QuestionInfoPage(_root.get());
        _page->load();
        _page->showPage();
        // A new page knows nothing of the sum kept from before, so it is handed over.
        if (_exp) _page->updateGetExp(_exp);
        // An empty message will do, because onState reads the manager and not the message. Ranks
        // already there are shown without waiting for an answer.
        onState({});
        the<ModuleManager>().open("Question");
        the<CopyManager>().setExitBtnState(true, "", {this, &QuestionInfoModule::askToLeave});
        the<QuestionManager>().requestQuestiondata();
    }
    void doUnLoad(const Data& loadData) override {
        the<ModuleManager>().close("Question");
        // The member is emptied before the page is disposed of, so a second unload finds nothing
        // to dispose.
        if (auto page = std::exchange(_page, {})) page->dispose();
        the<CopyManager>().setExitBtnState(false);
        UIModule::doUnLoad(loadData);
    }

private:
    void onState(const GCAskQuestionStateRsp&) {
        // Without quiz data the page keeps the ranks it has.
        if (const auto& quiz = the<QuestionManager>().getQuestionData()) _page->updateRankPoint(quiz->ranks);
    }
    void onExp(const RoleValueEvent& change) {
        // Adds only what expGained finds for the quiz's own reason, so that experience from
        // elsewhere isn't counted as brought by the quiz.
        _exp = addClamped(_exp, FightPage::expGained(change, PLAY_CHARGE_NOTIFY_REASON::questionExp));
        _page->updateGetExp(_exp);
    }
    void onExpand(bool wasFolded) {
        // The event tells the state before the switch. If the panel is open, false folds it and
        // slides it from -2 to -272; a second false no longer matches and is ignored.
        if (wasFolded != _isFolded) return;
        _isFolded = !wasFolded;
        _root->run(moveXTo(FoldTime, _isFolded ? X - FoldWay : X));
    }
    void askToLeave() {
        the<AlertManager>().showAlert({.alertType = AlertType::COPY_LEAVE,
                                       .content = L("question_tuiChuDaTi"),
                                       .finishHandler = {this, [](AlertMode answer) {
                                                             // Any answer but YES changes nothing. On YES the
                                                             // question window is closed before the copy is left.
                                                             if (answer != AlertMode::YES) return;
                                                             the<ModuleManager>().close("Question");
                                                             the<CopyManager>().leave();
                                                         }}});
    }

    Ref<QuestionInfoPage> _page;
    std::int64_t _exp = 0; // for as long as it is kept, also while it is closed
    bool _isFolded = false;
};
ZK_MODULE(QuestionInfoModule)

} // namespace zk
