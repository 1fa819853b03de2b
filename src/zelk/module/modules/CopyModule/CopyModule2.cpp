/*
 * Shows a window whose tabs come from one fixed table, each with a page of its own. Tabs count
 * from 1 in table order while other code asks by row number, so tabOf() translates before the
 * frame is told. The frame keeps the choice: opening and the select event go through its
 * selectIndex(), and showPage() is its onTouchTab callback, which puts the page on _place. Whether
 * a tab is open is asked of FuncManager by its funcId. What doLoad() sets up, doUnLoad() takes
 * back.
 */
#include "core/Language.h"
#include "core/RedPointManager.h"
#include "engine/AudioManager.h"
#include "events/Copy.h"
#include "events/Main.h"
#include "events/World.h"
#include "loaddata/CopyHall.h"
#include "module/UIManager.h"
#include "module/UIModule.h"
#include "module/common/item/MoneyBar.h"
#include "module/common/window/BgPage.h"
#include "module/modules/CopyModule/page/CopyRuneTowerPage.h"
#include "state/player/FuncManager.h"

#include <algorithm>

namespace zk {
namespace {

// In the order of the tabs.
constexpr struct Tab {
    int row; // by which others ask for its page
    int funcId, redId;
    std::string_view page, icon;
} Tabs[] = {
    {7, 450, 34, "CopyRuneTowerPage", "tower"}, {1, 76, 35, "CopyAdvancePage", "sword"},
    {2, 80, 36, "CopyExpPage", "exp"},          {3, 79, 37, "CopyPlotPage", "plot"},
    {4, 78, 38, "CopyClimbPage", "climb"},      {5, 77, 39, "CopyVipPage", "vip"},
    {6, 81, 0, "CopyMiJingPage", "realm"},
};
constexpr std::string_view Title = "word/brenvikta_zi_fubendating.png", Words = "copy_new_biaoqian_";
constexpr int HallIcon = 8; // of the main screen
constexpr Point Middle{-54, -24};
constexpr Size Room{1060, 560};

// Takes a tab number, so 1 is Tabs[0]; 0 must not get here.
bool isOpen(int tab) { return the<FuncManager>().checkFuncOpenLevel(Tabs[tab - 1].funcId); }
bool isOpenOrTells(int tab) {
    const Tab& own = Tabs[tab - 1];
    return the<FuncManager>().checkLevelAndShowError(own.funcId, L(std::string(Words) + std::to_string(own.row)));
}
// Of a row, 0 for none.
int tabOf(int row) {
    // Row numbers do not follow the table: row 7 stands first and gives tab 1, row 1 gives tab 2,
    // and an unknown row gives 0.
    auto found = std::ranges::find(Tabs, row, &Tab::row);
    return found == std::end(Tabs) ? 0 : int(found - Tabs) + 1;
}
std::vector<int> redIds() {
    std::vector<int> ids;
    for (const Tab& tab : Tabs)
        if (tab.redId) ids.push_back(tab.redId);
    return ids;
}

} // namespace

// The hall with a tab for each kind of copy for one player.
class CopyModule2 : public UIModule {
public:
    bool checkCanOpen(const Data& loadData) override {
        for (int tab = 1; tab <= int(std::size(Tabs)); ++tab)
            if (isOpen(tab)) return true;
        // Nothing is open at this point, so this call is there for the message it shows. It speaks
        // of the asked tab, or of tab 1 when tabOf() gave 0.
        int asked = std::max(1, tabOf(loadData.as<CopyData>().openPage));
        return isOpenOrTells(asked);
    }

protected:
    void registerAll(bool isRegister) override {
        UIModule::registerAll(isRegister);
        addEvent(EventName::COPY_MODULE_SELECT_PAGE, &CopyModule2::onSelectPageEvent, isRegister);
    }
    void doLoad(const Data& loadData) override {
        UIModule::doLoad(loadData);
        addFrame();
        // Has to exist before selectIndex() below, since showPage() hangs the pages on it.
        _place = _root->add<Node>()->pos(Middle);
        updateMoney(_root.get());
        the<EventManager>().dispatchEvent(EventName::SCENE_SLOWLY, true);
        the<EventManager>().dispatchEvent(EventName::MAIN_ICON_SHOW_GUIDE, IconGuideEvent{.index = HallIcon});
        // Comes after addFrame() because onRed() uses _frame; doUnLoad() likewise removes the
        // trigger before it disposes the frame.
        the<RedPointManager>().addRedListTrigger(redIds(), this, {this, &CopyModule2::onRed});
        the<UIManager>().addUIShowEffect(_root.get(), {this, &CopyModule2::onClose});
        _frame->selectIndex(firstTab(loadData.as<CopyData>().openPage));
    }
    void doUnLoad(const Data& loadData) override {
        the<RedPointManager>().delRedListTrigger(redIds(), this);
        _pages.dispose(); // the next opening makes its pages afresh
        _frame->dispose();
        the<EventManager>().dispatchEvent(EventName::SCENE_SLOWLY, false);
        UIModule::doUnLoad(loadData);
    }

private:
    static int firstTab(int asked) {
        // A closed wish shows its message here and then falls through to the first open tab.
        if (int tab = tabOf(asked); tab && isOpenOrTells(tab)) return tab;
        for (int tab = 1; tab <= int(std::size(Tabs)); ++tab)
            if (isOpen(tab)) return tab;
        return 1;
    }
    void addFrame() {
        std::vector<BgTab> tabs;
        for (const Tab& tab : Tabs) {
            std::string icon = "image/fubendating_icon_" + std::string(tab.icon) + ".png";
            // The word picture goes by row, not by tab: the first tab uses number 7.
            tabs.push_back({.iconNormal = icon, .wordNormal = std::string(Words) + std::to_string(tab.row)});
        }
        _frame = new BgPage(_root.get());
        _frame->load({.title = std::string(Title),
                      .closeFunc = {this, &CopyModule2::onClose},
                      .isShowShield = true,
                      .tabList = std::move(tabs),
                      .checkShow = {this, [](int tab) { return isOpen(tab); }},
                      .onTouchTab = {this, &CopyModule2::showPage}});
    }
    void showPage(int tab, int) {
        _pages.show(Tabs[tab - 1].page, _place);
        // Only the tower page is told the room it has; for other pages the cast gives null.
        if (auto* tower = dynamic_cast<CopyRuneTowerPage*>(_pages.current())) tower->fill(Room);
    }
    void onSelectPageEvent(const IndexEvent& event) { _frame->selectIndex(tabOf(event.index)); }
    void onRed(int redId, bool state) {
        // The ids come from redIds(), so the search finds its entry: 35 stands at index 1 and
        // marks tab 2.
        _frame->setTabRed(int(std::ranges::find(Tabs, redId, &Tab::redId) - Tabs) + 1, state);
    }

    Ref<BgPage> _frame;
    Node* _place = nullptr;
};
ZK_MODULE(CopyModule2)

} // namespace zk
