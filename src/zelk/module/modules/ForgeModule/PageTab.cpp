/*
 * Makes a row of a single tab, selected from the start and with nothing to do on a tap, whose dot
 * is set anew from ForgeManager by updateRed.
 */
#include "module/modules/ForgeModule/PageTab.h"

#include "state/item/ForgeManager.h"

namespace zk {

PageTab::PageTab(std::string_view text, int page)
    : NodeOf(std::vector{std::string(text)}, Size{145, 51}, Callback<void(int)>{}), _page(page) {
    select(1)->pos(-352, 240);
    updateRed();
}

void PageTab::updateRed() { red(1, !the<ForgeManager>().getRedRedState(_page).empty()); }

} // namespace zk
