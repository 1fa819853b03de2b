/*
 * Keeps the ranks and the experience won in the quiz up to date on an info page. initUI makes the
 * page before it opens the question window and asks for the data, so the page is there when
 * answers come in. Ranks are read from QuestionManager, whichever message gave the cause, while
 * experience is added up here from change events.
 */
#include "base/Numbers.h"
#include "core/ClassRegistry.h"
#include "events/Role.h"
#include "module/ModuleManager.h"
#include "module/modules/CopyModule/ui/CopyInfoUI.h"
#include "module/modules/MainModule/InfoPage/QuestionInfoPage.h"
#include "protocol/RoleProp.h"
#include "state/activity/QuestionManager.h"
#include "state/copy/CopyManager.h"

namespace zk {
namespace {

// The quiz. Its questions are asked in a window of their own, which is open as long as this panel is there.
class QuestionCopyUI : public CopyInfoUI {
public:
    void updateUI(const GCGetCopyInfoRsp&, const CopyConfig*, const WorldConfig*) override { updateRanks(); }
    void dispose() override {
        // A second call must stop here, before the quiz data is cleared and the window closed
        // again.
        if (isDisposed()) return;
        the<CopyManager>().setExitBtnState(false);
        the<QuestionManager>().clearAllData();
        the<ModuleManager>().close("Question");
        _page->dispose();
        CopyInfoUI::dispose();
    }

protected:
    void initUI() override {
        _page = new QuestionInfoPage(_root.get());
        _page->load();
        _page->showPage();
        the<ModuleManager>().open("Question");
        the<QuestionManager>().requestQuestiondata();
    }
    void registerAll(bool isRegister) override {
        registerCmd(&QuestionCopyUI::onState, isRegister);
        addEvent(EventName::ROLE_EXP_CHANGE_EVENT, &QuestionCopyUI::onExp, isRegister);
    }

private:
    void onState(const GCAskQuestionStateRsp&) { updateRanks(); }
    void updateRanks() {
        // Until the manager has quiz data the page keeps what it shows.
        if (const auto& quiz = the<QuestionManager>().getQuestionData()) _page->updateRankPoint(quiz->ranks);
    }
    void onExp(const RoleValueEvent& change) {
        // The reason is passed along so that experience from other sources does not count as won
        // in the quiz. The sum starts at 0 with each new panel and is clamped instead of
        // overflowing.
        _exp = addClamped(_exp, FightPage::expGained(change, PLAY_CHARGE_NOTIFY_REASON::questionExp));
        _page->updateGetExp(_exp);
    }

    Ref<QuestionInfoPage> _page;
    std::int64_t _exp = 0;
};

} // namespace
ZK_CLASS(QuestionCopyUI)
} // namespace zk
