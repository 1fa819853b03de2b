/*
 * Adds folding categories with a filter to the tree. A tapped entry is first marked by its
 * category and then goes the usual way to the tree's handler. Button look, arrow and filtered rows
 * are all set in viewChildNodes, which the filter runs again when something changes.
 */
#include "module/common/tree/FoldingNode.h"

#include "engine/Label.h"
#include "engine/Sprite.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"

namespace zk {

using namespace Palette;

namespace {

constexpr ButtonImages Closed{"#common2plist/cm_but_lanse_normal.png"}, Open{"#common2plist/cm_but_lanse_pressed.png"};
constexpr float FoldInset = 26;

} // namespace

void FoldingEntry::onButtonClickHandler() {
    if (auto* category = dynamic_cast<FoldingNode*>(getParentNode())) category->toSelectedNode(this);
    TreeNode::onButtonClickHandler();
}

FoldingNode::FoldingNode(Size own, std::string_view text, Data treeData)
    : TreeNode(own, Open, text, std::move(treeData)), _closedColor(COLOR_NEW_6) {
    button()->swallow(false);
    _fold = button()->add<Sprite>("image/hecheng_xialabiaozhi.png");
    _fold->pos(button()->width() - FoldInset, button()->height() / 2);
    // Rows start open, so the base returns at once here; the call is for the open look and needs
    // _fold to exist.
    viewChildNodes(true);
}

void FoldingNode::setFoldIconState(bool isOpen) { _fold->rotation(isOpen ? 180 : 0); }

// An open category keeps its colour; the new one is used at the next closing.
FoldingNode* FoldingNode::closedColor(Color to) {
    _closedColor = to;
    if (!isViewChildren()) button()->labelColor(to);
    return this;
}

void FoldingNode::showCanCompoundIcon(bool can) {
    _canCompoundFla = can;
    UIUtil::updateObjRedWid(button(), can);
    updateShowIncompud();
}

void FoldingNode::toSelectedNode(FoldingEntry* row) {
    if (FoldingEntry* before = _selectedNode.get()) before->setSelected(false);
    _selectedNode = row;
    row->setSelected(true);
}

void FoldingNode::viewChildNodes(bool isView) {
    // Only a repeated closing is skipped. A repeated opening must go through, since
    // updateShowIncompud uses it to filter the rows anew.
    if (!isView && !isViewChildren()) return;
    TreeNode::viewChildNodes(isView);
    for (const Ref<TreeNode>& child : getChildNodes())
        if (auto* row = dynamic_cast<FoldingEntry*>(child.get()); row && isView)
            row->visible(!_showInCanCompoud || row->getCanCompoundFla());
    // The size is read before the images change and put back after, so that the new image can't
    // alter it.
    Size size = button()->size();
    button()->images(isView ? Open : Closed)->size(size);
    button()->labelColor(isView ? COLOR_BTN_BLUE : _closedColor)->labelOutline({20, 30, 38, 255}, isView ? 1 : 0);
    setFoldIconState(isView);
}

void FoldingNode::setShowInCanCompoud(bool to) {
    _showInCanCompoud = to;
    updateShowIncompud();
}

void FoldingNode::updateShowIncompud() {
    // Hidden only when the filter is on and nothing can be done. A closed category needs no more,
    // as opening it filters its rows.
    visible(_canCompoundFla || !_showInCanCompoud);
    if (visible() && isViewChildren()) viewChildNodes(true);
}

} // namespace zk
