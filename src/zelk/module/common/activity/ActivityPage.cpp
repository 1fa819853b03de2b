/*
 * Decides when a page asks the server for its activity and when it can draw at once. onChosen asks
 * once for each activity, remembered in _asked, and shows a waiting mark; arrived ends the wait
 * and draws. _drawn tells whose content the root holds, so that one activity's content isn't shown
 * for another.
 */
#include "module/common/activity/ActivityPage.h"

#include "core/Tables.h"
#include "events/Activity.h"
#include "events/Day.h"
#include "events/Net.h"
#include "events/Role.h"
#include "module/UIManager.h"
#include "module/manager/Busy.h"
#include "module/manager/TipsWordManager.h"
#include "state/activity/FestivalActivityManager.h"
#include "state/activity/OpenActivityManager.h"

namespace zk {

ActivityPage::ActivityPage(Node* container) : BasePage(container) {}

void ActivityPage::registerAll(bool isRegister) {
    BasePage::registerAll(isRegister);
    registerCmd(&ActivityPage::onGCServiceActivityPrizeRsp, isRegister);
    registerCmd(&ActivityPage::onRecharged, isRegister);
    addEvent(EventName::UPDATE_MONEY_SHOW, &ActivityPage::askAgain, isRegister);
    addEvent(EventName::FESTIVAL_ACTIVITY_UPDATE_RED_POINT, &ActivityPage::onMark, isRegister);
    addEvent(EventName::NET_RECONNECT_SUCCESS, &ActivityPage::onReconnected, isRegister);
    addEvent(EventName::NEW_DAY, &ActivityPage::onNewDay, isRegister);
}

void ActivityPage::onUnload() {
    BasePage::onUnload();
    the<UIManager>().hideWaitingAction(this);
    // The next opening then asks afresh.
    _asked.clear();
}

void ActivityPage::hidePage() {
    the<UIManager>().hideWaitingAction(this);
    BasePage::hidePage();
}

void ActivityPage::onChosen(const Data& loadData) {
    _shown = loadData.as<ActivityPageData>();
    // Its tab may still be there when it has ended. The server no longer answers then; a celebration tells by itself.
    if (!funcId() && !the<OpenActivityManager>().isOpenPage(activityId())) {
        the<TipsWordManager>().showWord("活动已结束");
        return arrived();
    }
    // An activity already in _asked is drawn without calling ask again. When ask returns false
    // there is no answer to wait for, so that is drawn at once too.
    if (!_asked.insert(activityId()).second || !ask()) return arrived();
    // While waiting, earlier content stays in view only if it belongs to this activity.
    _root->visible(_drawn == activityId());
    the<UIManager>().showWaitingAction(this, _container.get());
}

bool ActivityPage::ask() {
    the<OpenActivityManager>().requsetOpenActData(activityId());
    return true;
}

void ActivityPage::arrived() {
    if (!activityId()) return; // nobody has looked at it yet
    the<UIManager>().hideWaitingAction(this);
    _drawn = activityId();
    _root->visible(true);
    draw();
}

void ActivityPage::onGCServiceActivityPrizeRsp(const GCServiceActivityPrizeRsp& claimed) {
    if (claimed.activityId == activityId()) onClaimed(claimed.prizeKey);
}

// Something can be claimed of which the last answer didn't know.
void ActivityPage::onMark(const IndexEvent& marked) {
    // Done for an activity that isn't on show as well, so that choosing it later asks again.
    _asked.erase(marked.index);
    if (marked.index == activityId() && the<FestivalActivityManager>().isCanget(marked.index)) askAnew();
}

// The answer may have been lost with the connection.
void ActivityPage::onReconnected() {
    askAgain();
    // Calls ask directly, past _asked, as the page on screen won't be chosen anew.
    if (activityId() && _root->isRunning()) ask();
}

void ActivityPage::onNewDay() {
    askAgain();
    askAnew();
}

void ActivityPage::askAnew() {
    // Only a page that is drawn and on screen is refreshed. It shows no waiting mark, so the old
    // content stays until the answer; if ask returns false, it is redrawn right away.
    if (_drawn == activityId() && _root->isRunning() && !drawsOnShow && !ask()) arrived();
}

void ActivityPage::claim(int prizeKey) { the<OpenActivityManager>().reqGetReward(activityId(), prizeKey); }

const ActivityConfig& ActivityPage::cfg() const { return rowOrNone<ActivityConfig>(_shown.cfgKey); }

} // namespace zk
