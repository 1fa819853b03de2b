#include "engine/Sprite.h"
#include "loaddata/CombineActivity.h"
#include "loaddata/ExcitingActivity.h"
#include "loaddata/FestivalActivity.h"
#include "loaddata/HolidayActivity.h"
#include "loaddata/LuckyActivity.h"
#include "module/common/activity/ActivityWindow.h"
#include "module/manager/ScreenEffectManager.h"
#include "state/activity/TurnplateManager.h"

#include <algorithm>

namespace zk {

// The activities for a new server, for holidays, for merged servers, for luck and for spending: a window of its own
// each, which differ only in what they show.
class FestivalActivityModule : public ActivityWindow {
protected:
    void build() override {
        ActivityWindow::build();
        if (_moduleName.starts_with("Holiday")) addGarland();
    }

    void doLoad(const Data& loadData) override {
        ActivityWindow::doLoad(loadData);
        if (_moduleName.starts_with("Holiday") && !_tabs.empty())
            the<ScreenEffectManager>().welcome(_root.get(), _moduleName,
                                               std::ranges::min(_tabs, {}, &Tab::activityId).activityId);
    }

    std::optional<int> firstActivity(const Data& loadData) const override {
        return firstOfKind(askedKind<FestivalActivityData, ExcitingActivityData, HolidayActivityData,
                                     HolidayActivity2Data, LuckyActivityData, CombineActivityData>(loadData));
    }

    // Who is in a hurry goes on to another page, or away.
    void beforePage(const Tab&) override { the<ScreenEffectManager>().endWelcome(); }

    void doUnLoad(const Data& loadData) override {
        if (_moduleName == ExcitingActivityData::key) the<TurnplateManager>().setSaveToRes();
        the<ScreenEffectManager>().endWelcome();
        ActivityWindow::doUnLoad(loadData);
    }
};

ZK_MODULE(FestivalActivityModule)

} // namespace zk
