/*
 * Puts a row of tabs above a place in which one sub-page at a time is chosen by name. The two
 * pages at the end differ only in the table they hand to GangTabsPanel, which makes the tabs,
 * switches between the pages and lights the red dots from GangManager's state. Tabs count from 1
 * and the table from 0, so the lookups subtract 1.
 */
#include "core/Language.h"
#include "engine/CheckBox.h"
#include "events/Guild.h"
#include "module/BasePage.h"
#include "module/common/UIUtilWidgets.h"
#include "module/common/choice/TabRow.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/people/GangManager.h"

#include <span>

namespace zk {
namespace {

struct SubPage {
    std::string_view label, name;
    // Stays 0 for pages that name no number; showRed looks it up like the others, and a number
    // that isn't in the map gives no dot.
    int number = 0; // in GangDef, where something may be to do on it
};

constexpr Point Tabs{-530, 254}, Place{0, -30}; // below them there is room for 1060 x 500
constexpr Size Tab{145, 51};

} // namespace

// A page that holds pages of its own, with tabs above them.
class GangTabsPanel : public BasePage {
public:
    // The span refers to the caller's table without copying it, and choose reads it long after
    // construction. The table must therefore outlive the page, as the constexpr arrays below do.
    GangTabsPanel(Node* container, std::span<const SubPage> subPages) : BasePage(container), _subPages(subPages) {
        std::vector<std::string> labels;
        for (const SubPage& page : _subPages) labels.push_back(L(page.label));
        _tabs = _root->add<TabRow>(labels, Tab, Callback<void(int)>{this, &GangTabsPanel::choose}, 19.f)->pos(Tabs);
        _place = _root->add<Node>()->pos(Place);
    }

    void onChosen(const Data&) override {
        showRed();
        // Before a first choice this falls back to tab 1; later the tab that was open is chosen
        // again, so its page is shown anew when the player returns.
        choose(std::max(1, _tabs->selected()));
    }

protected:
    void registerAll(bool isRegister) override {
        addEvent(EventName::GANG_MAIN_MODULE_REFRESH_RED_STATE, &GangTabsPanel::showRed, isRegister);
    }

private:
    void choose(int index) {
        // Numbers outside the table are ignored before the tab or the page changes; with three
        // pages 1 to 3 are accepted.
        if (index < 1 || index > int(_subPages.size())) return;
        _tabs->select(index);
        _pages.show(_subPages[std::size_t(index) - 1].name, _place.get());
    }

    void showRed() {
        const auto& red = the<GangManager>().getRedStateInfo();
        for (int i = 1; i <= int(_subPages.size()); ++i) {
            // A missing number and one stored as false both clear the dot, so a dot lit earlier
            // goes out again.
            auto found = red.find(_subPages[std::size_t(i) - 1].number);
            UIUtil::updateObjRedWid(_tabs->tab(i), found != red.end() && found->second);
        }
    }

    std::span<const SubPage> _subPages;
    TabRow* _tabs;
    Ref<Node> _place;
};

// The order here is the order of the tabs, and each name must be that of a page that can be shown.
constexpr SubPage InfoPages[] = {{"gang_info_tag1", "GangInfoPanel", GangDef::GANG_PAGE_INFO},
                                 {"gang_info_tag2", "GangMemberPanel"},
                                 {"gang_info_tag3", "GangListPanelByJoin"}};
class GangInfoAndListPanel : public GangTabsPanel {
public:
    explicit GangInfoAndListPanel(Node* container) : GangTabsPanel(container, InfoPages) {}
};
ZK_PAGE(GangInfoAndListPanel)

constexpr SubPage ActivityPages[] = {{"gang_info_tag11", "GangBossPanel", GangDef::GANG_PAGE_BOSS},
                                     {"gang_info_tag12", "GangLocalBattlePanel"},
                                     {"gang_info_tag13", "GangCityPage", GangDef::GANG_PAGE_CITY},
                                     {"gang_info_tag14", "GangFlagPanel", GangDef::GANG_PAGE_FLAG}};
class GangActivitySumPanel : public GangTabsPanel {
public:
    explicit GangActivitySumPanel(Node* container) : GangTabsPanel(container, ActivityPages) {}
};
ZK_PAGE(GangActivitySumPanel)

} // namespace zk
