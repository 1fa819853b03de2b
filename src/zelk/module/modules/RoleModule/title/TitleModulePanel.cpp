/*
 * Puts a row of tabs, one for each title type, above a place that holds either the list of that
 * type or the plot boss page. _selectedIndex is the shared state: doLoad resets it, onSelected
 * changes it, and gotoPage brings tabs, red marks, button and list in line with it.
 */
#include "engine/Button.h"
#include "module/BasePage.h"
#include "module/common/choice/TabRow.h"
#include "module/modules/RoleModule/title/TitlePanel.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/growth/TitleManager.h"

namespace zk {

// The titles, type by type. Those that plot bosses award have a page of their own beside the list.
class TitleModulePanel : public BasePage {
public:
    explicit TitleModulePanel(Node* container);
    void onChosen(const Data&) override { gotoPage(); }

protected:
    void doLoad(const Data&) override { _selectedIndex = 1; }

private:
    void onSelected(int position);
    void gotoPage();
    void openPlotBossTitle();

    TabRow* _tabs;
    Button* _plotBoss;
    Node* _place;
    // Counts from 1, and is passed on to TitlePanel as the position of the type.
    int _selectedIndex = 1;
};

ZK_PAGE(TitleModulePanel)

namespace {

constexpr Size Tab{145, 51};
constexpr std::string_view Captions[] = {"", "活 动", "荣 誉", "成 就"};

std::vector<std::string> captions() {
    std::vector<std::string> all;
    // A type outside 1 to 3 still gets an empty caption, so that the tabs keep the same places as
    // the types in the list.
    for (const auto& type : the<TitleManager>().getTitleTypeList())
        all.emplace_back(type.type >= 1 && type.type < int(std::size(Captions)) ? Captions[type.type] : "");
    return all;
}

} // namespace

TitleModulePanel::TitleModulePanel(Node* container) : BasePage(container) {
    _tabs = _root->add<TabRow>(captions(), Tab, Callback<void(int)>{this, &TitleModulePanel::onSelected}, 22.f);
    _tabs->pos(-530, 254);
    _plotBoss = _root->add<Button>(UIUtil::BLUE, "境界称号", 18.f)->size(120, 44)->pos(462, 254);
    _plotBoss->onTap({this, [this](Button*) { openPlotBossTitle(); }});
    _place = _root->add<Node>();
}

void TitleModulePanel::onSelected(int position) {
    // The selected tab is ignored only while the list is showing. From the plot boss page, a tap
    // on that same tab leads back to the list.
    if (position == _selectedIndex && _pages.current() && _pages.current() == _pages.find("TitlePanel")) return;
    _selectedIndex = position;
    gotoPage();
}

void TitleModulePanel::gotoPage() {
    auto& titles = the<TitleManager>();
    _tabs->select(_selectedIndex);
    // The selected tab carries no red mark, as its titles are about to be seen.
    for (int place = 1; place <= int(titles.getTitleTypeList().size()); ++place)
        _tabs->red(place, place != _selectedIndex && titles.hasUnseen(titles.getTitleTypeByIndex(place)));
    _plotBoss->visible(titles.getTitleTypeByIndex(_selectedIndex) == TitleManager::PlotBoss);
    _pages.show("TitlePanel", _place, TitlePanelData{_selectedIndex});
}

void TitleModulePanel::openPlotBossTitle() {
    // Hidden while its own page is open; gotoPage decides afresh whether to show it.
    _plotBoss->visible(false);
    _pages.show("PlotBossTitlePanel", _place);
}

} // namespace zk
