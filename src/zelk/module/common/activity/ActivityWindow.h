#pragma once
#include "module/UIModule.h"
#include "module/common/activity/ActivityPage.h"
#include "module/common/window/Window.h"

#include <optional>
#include <string>
#include <vector>

namespace zk {

class ListRow;
class ListView;

// A window with a tab for each activity that is open, and the page of the chosen one. Which page shows an activity of a
// kind, in which window and at which place, stands in cfg.activity.activitypageconfig; all of them are ActivityPages.
// The tabs are those of the time when the window was made.
class ActivityWindow : public UIModule {
protected:
    struct Tab {
        int activityId = 0;
        int cfgKey = 0; // whose row holds for it
        const ActivityPageConfig* page = nullptr;
        std::string name{};
    };

    void registerAll(bool isRegister) override;
    void build() override;
    void doLoad(const Data& loadData) override;
    void doUnLoad(const Data& loadData) override;

    // What windows differ in.
    virtual std::vector<Tab> openTabs() const;
    // The activity that is shown first; without one the window says that there is none, and closes.
    virtual std::optional<int> firstActivity(const Data& loadData) const;
    virtual int functionOf() const { return 0; }  // of a celebration
    virtual std::string_view selectEvent() const; // by which a page switches to another one
    virtual void buildFrame();                    // with _window, _place and its column of tabs
    virtual void layTabs();                       // into their column
    virtual void showTabs();                      // as they are now: the chosen one, red dots
    virtual void bringIntoView(int place);        // of a tab, from 1
    virtual void beforePage(const Tab&) {}
    virtual bool isRed(const Tab& tab) const;

    void addGarland();                // of holidays
    void loadTabs();                  // in place of the present ones
    void enter(const Data& loadData); // shows the first page
    bool select(int activityId);      // false when it has no tab, or is shown already
    std::optional<int> openOrFirst(int activityId) const;
    std::optional<int> firstOfKind(int kind) const; // or, for 0, the one that was shown last
    bool isChosen(const Tab& tab) const { return tab.activityId == _shown; }

    Window* _window = nullptr;
    Ref<Node> _place; // of the pages: the middle of their room
    std::vector<Tab> _tabs;

private:
    void fillTab(ListRow& row);
    void onSelectPanel(const SelectPanelEvent& asked) { select(asked.selectId); }

    ListView* _column = nullptr;
    int _shown = 0;
};

// The kind of activity that a window is asked to show first, whichever of these structs it was opened with.
template <class... LoadData> int askedKind(const Data& loadData) {
    int kind = 0;
    ((loadData.find<LoadData>() && (kind = loadData.find<LoadData>()->openPage, true)) || ...);
    return kind;
}

} // namespace zk
