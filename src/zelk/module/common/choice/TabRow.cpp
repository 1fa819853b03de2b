/*
 * Sets up a TabGroup as a row in a fixed look, then shrinks the labels that are too wide for their
 * tabs.
 */
#include "module/common/choice/TabRow.h"

#include "module/util/Palette.h"
#include "module/util/UIUtil.h"

#include <algorithm>

namespace zk {
namespace {

constexpr float Gap = 6, Side = 8; // beside a label

TabGroupLook lookOf(Size tab, float fontSize) {
    return {.off = "#common2plist/cm_but_yeqianheng_normal.png",
            .on = "#common2plist/cm_but_yeqianheng_pressed.png",
            .fontSize = fontSize,
            .offColor = Palette::COLOR_NEW_6,
            .onColor = Palette::COLOR_NEW_5,
            .inRow = true,
            .margin = Gap,
            .tabSize = tab};
}

} // namespace

TabRow::TabRow(const std::vector<std::string>& labels, Size tab, Callback<void(int)> onSelect, float fontSize)
    : NodeOf(labels, lookOf(tab, fontSize), std::move(onSelect)) {
    // Tabs count from 1. A label may use the tab's width less 8 on either side: in a tab of 145
    // that is 129, so one 172 wide at size 20 is set to 20 * 129 / 172 = 15.
    for (int i = 1; i <= count(); ++i)
        if (Label* label = this->tab(i)->label(); label && label->width() > tab.width - 2 * Side) {
            label->fontSize(fontSize * (tab.width - 2 * Side) / label->width());
            this->tab(i)->labelOffset(0, 0); // on the picture again
        }
}

void TabRow::red(int index, bool state) {
    if (CheckBox* one = tab(index)) UIUtil::updateObjRedWid(one, state);
}

} // namespace zk
