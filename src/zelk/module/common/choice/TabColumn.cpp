/*
 * Sets up a TabGroup as an upright column in a fixed look and leaves choosing and telling to that
 * base; its one addition is a red dot for a tab.
 */
#include "module/common/choice/TabColumn.h"

#include "module/util/Palette.h"
#include "module/util/UIUtil.h"

namespace zk {

TabColumn::TabColumn(const std::vector<std::string>& labels, Size tab, Callback<void(int)> onSelect, float fontSize)
    : NodeOf(labels,
             TabGroupLook{.off = "#common2plist/tab_but_b_normal.png",
                          .on = "#common2plist/tab_but_b_pressed.png",
                          .fontSize = fontSize,
                          .offColor = Palette::COLOR_NEW_12,
                          .onColor = Palette::COLOR_NEW_12,
                          .upright = true,
                          .margin = 8,
                          .tabSize = tab},
             std::move(onSelect)) {}

// An index for which tab() gives no check box is passed over without a word.
void TabColumn::red(int index, bool state) {
    if (CheckBox* one = tab(index)) UIUtil::updateObjRedWid(one, state);
}

} // namespace zk
