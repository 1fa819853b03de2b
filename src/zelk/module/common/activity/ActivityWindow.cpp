/*
 * Fills a column with a tab for each open activity that has a page, and puts the page of the
 * chosen one beside it. Building makes the frame and then the tabs; each load picks a first
 * activity and goes through select(), as do taps on tabs and the select event. select() is where
 * the shown activity changes, and the tabs are redrawn from it. Subclasses replace single steps,
 * so the order of the calls between them matters.
 */
#include "module/common/activity/ActivityWindow.h"

#include "engine/Action.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/Sprite.h"
#include "events/Activity.h"
#include "module/UIManager.h"
#include "module/common/item/MoneyBar.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/activity/FestivalActivityManager.h"
#include "state/activity/OpenActivityManager.h"

#include <algorithm>

namespace zk {
namespace {

constexpr ButtonImages Plain{"#common2plist/cm_but_tuhuanga_normal.png", "#common2plist/cm_but_tuhuanga_pressed.png"};
constexpr ButtonImages Chosen{Plain.pressed};
constexpr std::string_view Running = "word/zuoqifanli_jinxinzhong.png";
constexpr Size Frame{891, 571}, Column{228, 459}, Row{228, 65}, TabSize{224, 60};
constexpr Point ColumnPlace{-326, -23}, PagePlace{99, -23}, RunningPlace{30, 52};
constexpr float NameSize = 22, MostName = 190;

} // namespace

void ActivityWindow::registerAll(bool isRegister) {
    UIModule::registerAll(isRegister);
    addEvent(EventName::FESTIVAL_ACTIVITY_UPDATE_RED_POINT, &ActivityWindow::showTabs, isRegister);
    addEvent(EventName::FESTIVAL_ACTIVITY_ADD_ONGOING_ACTIVITY, &ActivityWindow::showTabs, isRegister);
    addEvent(selectEvent(), &ActivityWindow::onSelectPanel, isRegister);
}

std::string_view ActivityWindow::selectEvent() const { return EventName::FESTIVAL_ACTIVITY_BASE_MODULE_SELECT_PANEL; }

void ActivityWindow::build() {
    buildFrame();
    loadTabs();
}

void ActivityWindow::buildFrame() {
    _window = _root->add<Window>(Frame, _moduleCfg ? _moduleCfg->moduleShowName : "");
    _window->onClose({this, &ActivityWindow::onClose});
    updateMoney(_window, Point{Frame.width / 2 - 475, Frame.height / 2 - 35});
    _column = _window->add<ListView>(Column, Row.height)->pos(ColumnPlace);
    _column->rows({this, [this] { return int(_tabs.size()); }}, {this, &ActivityWindow::fillTab});
    _place = _window->add<Node>()->pos(PagePlace);
}

void ActivityWindow::addGarland() { _window->add<Sprite>("image/chunjiehuodong_duandai.png")->pos(0, 72)->z(-1); }

void ActivityWindow::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    the<UIManager>().addUIShowEffect(_root.get(), {this, &ActivityWindow::onClose});
    enter(loadData);
}

// Forgets the shown activity, since select() refuses the one that is shown already: opened again
// on the same activity, the window would otherwise show no page.
void ActivityWindow::doUnLoad(const Data& loadData) {
    _shown = 0;
    UIModule::doUnLoad(loadData);
}

// ---- tabs

std::vector<ActivityWindow::Tab> ActivityWindow::openTabs() const {
    std::vector<Tab> tabs;
    for (int id : the<FestivalActivityManager>().getOpenPanelList(_moduleName)) {
        const ActivityConfig& cfg = *the<OpenActivityManager>().getCfg(id);
        const ActivityPageConfig* page = the<FestivalActivityManager>().getPageInfo(id, _moduleName);
        // An activity whose page is not registered gets no tab, so select() refuses it too. Here
        // the activity is its own key; a subclass may give another row.
        if (PageEntry::has(page->page)) tabs.push_back({id, id, page, cfg.btnName.empty() ? cfg.name : cfg.btnName});
    }
    return tabs;
}

void ActivityWindow::loadTabs() {
    _tabs = openTabs();
    layTabs();
}

void ActivityWindow::layTabs() { _column->show(); }

bool ActivityWindow::isRed(const Tab& tab) const { return the<FestivalActivityManager>().isCanget(tab.activityId); }

void ActivityWindow::showTabs() { _column->refresh(); }

void ActivityWindow::bringIntoView(int place) {
    // Places count from 1. The column is 459 high and a row 65, so place 7 (455) still fits and
    // nothing moves; place 8 (520) scrolls to row 6, which leaves tabs before the chosen one in
    // sight.
    if (Row.height * float(place) > Column.height) _column->toRow(place - 2);
}

// The button stays when a red dot comes or goes, so that no tap is lost.
void ActivityWindow::fillTab(ListRow& row) {
    const Tab& tab = _tabs[std::size_t(row.index()) - 1];
    // A row is kept and filled again, so its button is made once and all that depends on the tab
    // is set below on each filling.
    if (row.isNew()) {
        auto* made = row.add<Button>(Plain, "", NameSize)->name("tab")->pos(Row.width / 2, Row.height / 2);
        made->labelOutline({}, 0)->add<Sprite>(Running)->name("running")->pos(RunningPlace);
        // Asks the row for its index at the time of the tap, because the row may have been filled
        // for another tab since the button was made.
        made->onTap({this, [this, row = &row] { select(_tabs[std::size_t(row->index()) - 1].activityId); }});
    }
    auto* button = row.child<Button>("tab");
    bool chosen = isChosen(tab);
    button->images(chosen ? Chosen : Plain)->size(TabSize)->touchable(!chosen);
    button->text(tab.name)->labelColor(chosen ? Palette::COLOR_NEW_5 : Palette::COLOR_NEW_6);
    // Names wider than 190 are shrunk to fit: one of 250 gets scale .76. Shorter ones stay as they
    // are, and the inner max keeps an empty name from dividing by zero.
    button->label()->scale(std::min(1.f, MostName / std::max(1.f, button->label()->width())));
    button->child("running")->visible(the<OpenActivityManager>().isOngoing(tab.activityId));
    UIUtil::updateObjRedWid(button, isRed(tab));
}

// ---- the page

std::optional<int> ActivityWindow::firstActivity(const Data&) const {
    return openOrFirst(the<FestivalActivityManager>().getShowIndex(_moduleName));
}

std::optional<int> ActivityWindow::openOrFirst(int activityId) const {
    // An activity without a tab gives way to the first tab; nothing comes back only when there are
    // no tabs at all.
    if (std::ranges::find(_tabs, activityId, &Tab::activityId) != _tabs.end()) return activityId;
    return _tabs.empty() ? std::nullopt : std::optional(_tabs.front().activityId);
}

std::optional<int> ActivityWindow::firstOfKind(int kind) const {
    // Names the class so that the call is not virtual: a subclass whose firstActivity() calls
    // firstOfKind() would otherwise come back here without end.
    if (!kind) return ActivityWindow::firstActivity({});
    auto found = std::ranges::find(_tabs, kind, [](const Tab& tab) { return tab.page->activityType; });
    // 0 stands for a kind that has no tab, and leads to the first one.
    return openOrFirst(found == _tabs.end() ? 0 : found->activityId);
}

void ActivityWindow::enter(const Data& loadData) {
    std::optional<int> first = firstActivity(loadData);
    if (first) {
        auto found = std::ranges::find(_tabs, *first, &Tab::activityId);
        if (select(*first)) bringIntoView(int(found - _tabs.begin()) + 1);
        return;
    }
    // Closes from an action of the root and not at once, because this runs while doLoad() is still
    // under way.
    _root->run(sequence({delay(0), call({this, [this] {
                                             the<TipsWordManager>().showKey("festival_close_text");
                                             closeSelf();
                                         }})}));
}

bool ActivityWindow::select(int activityId) {
    auto found = std::ranges::find(_tabs, activityId, &Tab::activityId);
    if (found == _tabs.end() || activityId == _shown) return false;
    // A copy, since showTabs() and beforePage() can be overridden and a reference would not
    // outlive a change of _tabs.
    Tab tab = *found;
    // Set before showTabs(), which finds the chosen tab by comparing with it.
    _shown = activityId;
    the<FestivalActivityManager>().setShowIndex(activityId, _moduleName);
    showTabs();
    beforePage(tab);
    _pages.show(tab.page->page, _place.get(), ActivityPageData{activityId, tab.cfgKey, functionOf()});
    return true;
}

} // namespace zk
