/*
 * Builds the window of the career transfers and swaps the page inside it as the player picks a
 * tab. Tabs count from 1 and stand for the transfer of the same number. The transfer level that
 * build() reads decides which tabs are open and which one is chosen at first. After that a touched
 * tab goes straight to showPage().
 */
#include "module/modules/ChangeCareerModule/ChangeCareerModule.h"

#include "core/Language.h"
#include "state/growth/ChangeCareerManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {

ZK_MODULE(ChangeCareerModule)

namespace {

constexpr std::string_view Pages[] = {"OneChangePanel", "TwoChangePanel", "ThreeChangePanel", "FourChangePanel"};
constexpr int LastTransfer = ChangeCareerManager::FOURCHANGE;

} // namespace

void ChangeCareerModule::build() {
    _frame = new BgPage(_root.get());
    // The clamp keeps an odd level from choosing a tab that isn't there. With level 1, tabs 1 and
    // 2 pass checkShow and tab 2 is chosen, the transfer in progress. With level 4 the sum would
    // be 5, so the minimum holds it at the last tab.
    int transfers = std::clamp(the<RoleManager>().getTransLevel(), 0, LastTransfer);
    _frame->load({.title = "word/zhuanzhi_zi_zhuanzhi.png",
                  .closeFunc = {this, &ChangeCareerModule::onClose},
                  .tabList = getTabList(),
                  .checkShow = {this, [transfers](int tab) { return transfers >= tab - 1; }},
                  .onTouchTab = {this, [this](int tab, int) { showPage(tab); }},
                  .selectIndex = std::min(transfers + 1, LastTransfer)});
}

// At its first opening the chosen tab has shown its page already.
void ChangeCareerModule::show(const Data&) {
    if (!_pages.current()) showPage(_frame->getSelectIndex());
}

std::vector<BgTab> ChangeCareerModule::getTabList() const {
    std::int64_t career = the<RoleManager>().getProp(RoleProp::career);
    std::vector<BgTab> tabs;
    for (int i = 1; i <= LastTransfer; ++i)
        tabs.push_back({L("imageCareerFormatStr", "image/zhuanzhi_icon_normal_", career, i),
                        L("imageCareerFormatStr", "image/zhuanzhi_icon_pressed_", career, i),
                        L("imageFormatStr", "word/zhuanzhi_zi_normal_", i),
                        L("imageFormatStr", "word/zhuanzhi_zi_pressed_", i)});
    return tabs;
}

// Tabs count from 1 and the array from 0, so `transfer` must lie between 1 and 4.
void ChangeCareerModule::showPage(int transfer) { _pages.show(Pages[transfer - 1], _root.get()); }

void ChangeCareerModule::dispose() {
    // The frame is null until build() has run.
    if (_frame) _frame->dispose();
    TransferScreen::dispose();
}

} // namespace zk
