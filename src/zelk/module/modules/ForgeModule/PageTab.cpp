#include "module/modules/ForgeModule/PageTab.h"

#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/item/ForgeManager.h"

namespace zk {

PageTab::PageTab(std::string_view text, int page)
    : NodeOf(ButtonImages{"#common2plist/cm_but_yeqianheng_pressed.png"}, text, 20.f), _page(page) {
    labelColor(Palette::COLOR_NEW_5)->labelOutline({}, 0)->size(145, 51)->pos(-280, 240);
    enabled(false);
    updateRed();
}

void PageTab::updateRed() { UIUtil::updateObjRedWid(this, !the<ForgeManager>().getRedRedState(_page).empty()); }

} // namespace zk
