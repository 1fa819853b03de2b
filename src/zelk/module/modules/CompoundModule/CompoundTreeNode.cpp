/*
 * Styles the recipe rows of a folding tree. A row shows at its right edge how often the recipe can
 * be made, and changes images and label colour when it is selected.
 */
#include "module/modules/CompoundModule/CompoundTreeNode.h"

#include "engine/Label.h"
#include "module/util/Palette.h"

namespace zk {

using namespace Palette;

namespace {

constexpr ButtonImages Row{"#common2plist/cm_but_xialahongbai_normal.png"},
    SelectedRow{"#common2plist/cm_but_xialahongbai_pressed.png"};
constexpr float Inset = 16;

} // namespace

CompoundTreeChildNode::CompoundTreeChildNode(Size own, std::string_view text, Data treeData)
    : FoldingEntry(own, Row, text, std::move(treeData)) {
    button()->swallow(false);
    button()->labelSize(18)->labelOutline({}, 0)->labelColor(COLOR_NEW_6);
    _count = button()->add<Label>("", 18, COLOR_Q_6)->anchor(1, .5f);
    _count->pos(button()->width() - Inset, button()->height() / 2);
}

void CompoundTreeChildNode::setCanCount(int count) {
    // At 0 the number is left blank, and this flag is what the panel's tree gathers to mark a
    // category.
    _canCompoundFla = count > 0;
    _count->text(_canCompoundFla ? std::to_string(count) : "");
}

void CompoundTreeChildNode::setSelected(bool selected, bool opens) {
    TreeNode::setSelected(selected, opens);
    // Kept from before the change of images and set again after it, so the row holds its size
    // whatever size the new pictures have.
    Size size = button()->size();
    button()->images(selected ? SelectedRow : Row)->size(size);
    button()->labelColor(selected ? COLOR_NEW_5 : COLOR_NEW_6);
}

void CompoundTreeChildNode::onButtonClickHandler() {
    // Tapping the selected row again does nothing, so its choice isn't announced twice.
    if (!isSelected()) FoldingEntry::onButtonClickHandler();
}

} // namespace zk
