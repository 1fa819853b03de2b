#pragma once
#include "events/Values.h"
#include "module/BasePage.h"
#include "protocol/Activity.h"
#include "protocol/Recharge.h"
#include "tables/Activity.h"

#include <set>

namespace zk {

// What the page of an activity is told each time it comes into view.
struct ActivityPageData {
    int activityId = 0;
    int cfgKey = 0; // whose row of the activities holds for it
    int funcId = 0; // of its celebration
    ZK_FIELDS(activityId, cfgKey, funcId)
};

// A page of an activity window. It asks the server once an opening, waits for the answer, and is drawn from what the
// services then know; later answers and claims draw it anew. What the player pays or recharges meanwhile may count for
// it, and so may a new day, so then it asks again. One page serves all activities of its class:
//
//     class LoginActPanel : public ActivityPage {
//     public:
//         explicit LoginActPanel(Node* container);
//     protected:
//         void registerAll(bool isRegister) override {
//             ActivityPage::registerAll(isRegister);
//             drawOn<GCLoginActivityDataRsp>(isRegister);
//         }
//         void draw() override; // from cfg() and the<OpenActivityManager>().data<GCLoginActivityDataRsp>(activityId())
//     };
//     ZK_PAGE(LoginActPanel)
//
// Its root stands in the middle of its room.
class ActivityPage : public BasePage {
public:
    static constexpr Size Room{607, 464};  // in the windows with tabs at their left
    static constexpr Size Wide{1006, 488}; // in those with tabs beside them

    explicit ActivityPage(Node* container);
    void onChosen(const Data& loadData) final;
    void hidePage() override;

protected:
    void registerAll(bool isRegister) override;
    void onUnload() override;

    virtual bool ask();                            // false when there is nothing to wait for
    virtual void draw() = 0;                       // the activity may be another one than before
    virtual void onClaimed(int) { draw(); }        // the key of a prize that he has now
    virtual void onMark(const IndexEvent& marked); // that activity has something to be claimed, or nothing any more

    // Answers that draw it. One whose fields the page keeps itself has a handler of its own, which ends with arrived().
    template <class... Answers> void drawOn(bool isRegister) {
        (registerCmd(&ActivityPage::onAnswer<Answers>, isRegister), ...);
    }
    void arrived();
    void askAgain() { _asked.clear(); } // at the next showing, too
    void claim(int prizeKey);
    int activityId() const { return _shown.activityId; }
    int funcId() const { return _shown.funcId; }
    const ActivityConfig& cfg() const; // an empty one for an unknown activity

private:
    template <class Answer> void onAnswer(const Answer& answer) {
        if constexpr (requires { answer.activityId; })
            if (answer.activityId != activityId()) return;
        arrived();
    }
    void onGCServiceActivityPrizeRsp(const GCServiceActivityPrizeRsp& claimed);
    void onRecharged(const GCVipTopUpRsp&) { askAnew(); }
    void onReconnected();
    void onNewDay();
    void askAnew(); // while it can be seen

    ActivityPageData _shown;
    int _drawn = 0;       // the activity that can be seen: while another one is waited for, nobody can claim from it
    std::set<int> _asked; // since the window has opened
};

} // namespace zk
