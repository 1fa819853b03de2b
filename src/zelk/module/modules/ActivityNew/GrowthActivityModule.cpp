/*
 * Shows activities in a window with a bar of tabs beside it. openTabs keeps one tab for each page,
 * layTabs and showTabs hand them to the bar, and a tap goes back to select with the activity's id
 * as a number. Before a page comes, beforePage unloads the old one and fits window and bar to the
 * new size.
 */
#include "events/Activity.h"
#include "loaddata/ActivityNew.h"
#include "module/common/activity/ActivityWindow.h"
#include "module/common/choice/TabBar.h"
#include "module/common/window/TitleInMiddle.h"
#include "module/util/UIUtil.h"
#include "state/activity/FestivalActivityManager.h"
#include "state/activity/OpenActivityManager.h"

#include <algorithm>

namespace zk {
namespace {

constexpr Size Frame{1050, 600};
constexpr Point Middle{-40, 0}, PagePlace{-20, -23};
constexpr float BesideFrame = 58;

} // namespace

// The activities of a new server and those for growing: two windows with large pages, whose tabs stand for whole kinds
// of activities. A page is loaded anew each time it is chosen.
class GrowthActivityModule : public ActivityWindow {
protected:
    std::string_view selectEvent() const override { return EventName::ACTIVITY_BASE_MODULE_SELECT_PANEL; }

    std::optional<int> firstActivity(const Data& loadData) const override {
        return firstOfKind(askedKind<OpenServerActivityData, AllGrowthActivityData>(loadData));
    }

    // Of several activities with the same page the latest has its tab; the page leads to the others.
    std::vector<Tab> openTabs() const override {
        std::vector<Tab> tabs;
        for (Tab& tab : ActivityWindow::openTabs()) {
            auto same = std::ranges::find(tabs, tab.page, &Tab::page);
            if (same == tabs.end()) tabs.push_back(std::move(tab));
            else *same = std::move(tab);
        }
        return tabs;
    }
    bool isRed(const Tab& tab) const override {
        // Asks all activities of the page's type, not just the tab's own, because openTabs may
        // have dropped others that still have something to claim.
        return std::ranges::any_of(the<OpenActivityManager>().getIdByTypeList(tab.page->activityType),
                                   [](int id) { return the<FestivalActivityManager>().isCanget(id); });
    }

    void buildFrame() override {
        _window = _root->add<Window>(Frame, _moduleCfg ? _moduleCfg->moduleShowName : "", WindowType::FirstLevel,
                                     TitleInMiddle);
        _window->pos(Middle)->onClose({this, &GrowthActivityModule::onClose});
        _place = _window->add<Node>()->pos(PagePlace);
        _bar = _root->add<TabBar>(Frame.height - 60);
        _bar->onSelect({this, [this](const std::string& id) { return select(std::stoi(id)), false; }});
        placeTabs(Frame);
    }
    // The bar stands beside the right edge, so it has to move with each size: a width of 1050
    // gives -40 + 525 + 58 = 543.
    void placeTabs(Size frame) { _bar->pos(Middle.x + frame.width / 2 + BesideFrame, -30); }

    void layTabs() override {
        std::vector<TabBar::Tab> tabs;
        for (const Tab& tab : _tabs)
            tabs.push_back({std::to_string(tab.activityId), {}, {UIUtil::wordVertical(tab.name)}});
        _bar->loadTabs(std::move(tabs));
    }
    void showTabs() override {
        for (const Tab& tab : _tabs) {
            std::string id = std::to_string(tab.activityId);
            _bar->setRedPointFun(std::string_view(id), isRed(tab));
            if (isChosen(tab)) _bar->mark(id);
        }
    }
    void bringIntoView(int) override {}

    void beforePage(const Tab& tab) override {
        _pages.unload();
        Size size{float(tab.page->winSize.width), float(tab.page->winSize.height)};
        // A page that tells no width gets the whole Frame, its height included.
        if (size.width <= 0) size = Frame;
        _window->setBg(size, TitleInMiddle);
        placeTabs(size);
    }

private:
    TabBar* _bar = nullptr;
};

ZK_MODULE(GrowthActivityModule)

} // namespace zk
