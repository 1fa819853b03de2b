/*
 * Runs the window of one celebration, whose tabs are the open activities of a single function.
 * Loading settles the function, taking the first running one if none was asked for. If the manager
 * already knows that function's open activities the tabs are built at once, otherwise the server
 * is asked and its answer builds them. Both ways meet in begin(), which runs again with later
 * answers. The function number in _asked is what tabs, answers and close events are matched
 * against.
 */
#include "core/Questions.h"
#include "core/Tables.h"
#include "events/Activity.h"
#include "loaddata/OrvathActivity.h"
#include "module/UIManager.h"
#include "module/common/activity/ActivityWindow.h"
#include "module/manager/TipsWordManager.h"
#include "state/activity/FestivalActivityManager.h"
#include "state/activity/OpenActivityManager.h"
#include "state/activity/OrvathActivityManager.h"
#include "state/player/FuncManager.h"

#include <algorithm>

namespace zk {

ZK_ASKS(CGCelebrationActivityReq)

// A celebration: the activities that run under one function. The server tells which they are.
class OrvathActivityModule : public ActivityWindow {
protected:
    void registerAll(bool isRegister) override {
        ActivityWindow::registerAll(isRegister);
        registerCmd(&OrvathActivityModule::onGCCelebrationActivityRsp, isRegister);
        addEvent(EventName::ORVATH_CLOSE_MODULE_EVENT, &OrvathActivityModule::onCloseEvent, isRegister);
    }

    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        the<UIManager>().addUIShowEffect(_root.get(), {this, &OrvathActivityModule::onClose});
        _asked = loadData.as<OrvathActivityData>();
        // Cleared at each load, so that the first answer is not taken for a change to pages
        // already on view.
        _hasBegun = false;
        if (!_asked.openPage) _asked.openPage = firstRunning();
        if (!_asked.openPage) return begin(); // and says that there is none
        if (const FuncConfig* function = require<FuncConfig>().find(_asked.openPage)) _window->setTitle(function->name);
        if (the<OrvathActivityManager>().getOpenActMap(_asked.openPage)) begin();
        else request(CGCelebrationActivityReq{_asked.openPage});
    }

    int functionOf() const override { return _asked.openPage; }

    std::vector<Tab> openTabs() const override {
        std::vector<Tab> tabs;
        const auto* open = the<OrvathActivityManager>().getOpenActMap(_asked.openPage);
        if (!open) return tabs;
        for (auto [id, row] : *open) {
            // A row gets no tab unless it has page info for this module and its page is registered
            // with PageEntry.
            const ActivityPageConfig* page = the<FestivalActivityManager>().getPageInfo(row, _moduleName);
            if (page && PageEntry::has(page->page))
                tabs.push_back({id, row, page, the<OpenActivityManager>().getCfg(row)->name});
        }
        // Being stable, the sort leaves tabs with equal keys in the order of the map, so a rebuild
        // does not shuffle them.
        std::ranges::stable_sort(tabs, {}, [](const Tab& tab) { return tab.page->sortKey; });
        return tabs;
    }

    std::optional<int> firstActivity(const Data& loadData) const override {
        return _asked.openActiId ? openOrFirst(_asked.openActiId) : ActivityWindow::firstActivity(loadData);
    }

private:
    // The function of the first celebration that runs, 0 for none.
    int firstRunning() const {
        // The first match in table order wins. A row with classify 0 is passed over, because
        // doLoad() reads 0 as nothing found.
        for (const auto& [key, cfg] : require<ActivityConfig>())
            if (cfg.classify && the<OpenActivityManager>().isOpenPage(int(key.number)) &&
                the<FestivalActivityManager>().getPageInfo(int(key.number), _moduleName))
                return cfg.classify;
        return 0;
    }
    void begin() {
        _hasBegun = true;
        loadTabs();
        enter(_asked);
    }
    // Comes again when they change. Its page goes with an activity that has ended.
    void onGCCelebrationActivityRsp(const GCCelebrationActivityRsp& open) {
        if (open.funcId != _asked.openPage) return;
        // Read before begin(), which enters the pages anew and may change the index. On a first
        // answer nothing has been shown yet, so 0 keeps the notice about an ended activity away.
        int shown = _hasBegun ? the<FestivalActivityManager>().getShowIndex(_moduleName) : 0;
        begin();
        if (shown && !open.openActMap.contains(shown)) the<TipsWordManager>().showWord("活动已结束");
    }
    void onCloseEvent(const FunctionEvent& asked) {
        if (asked.funcId == _asked.openPage) onClose();
    }

    OrvathActivityData _asked;
    bool _hasBegun = false; // its pages are there
};

ZK_MODULE(OrvathActivityModule)

} // namespace zk
