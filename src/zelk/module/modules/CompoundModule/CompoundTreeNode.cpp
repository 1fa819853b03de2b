#include "module/modules/CompoundModule/CompoundTreeNode.h"

#include "engine/Label.h"
#include "engine/Sprite.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"

namespace zk {

using namespace Palette;

namespace {

constexpr ButtonImages Closed{"#common2plist/cm_but_lanse_normal.png"}, Open{"#common2plist/cm_but_lanse_pressed.png"},
    Row{"#common2plist/cm_but_xialahongbai_normal.png"}, SelectedRow{"#common2plist/cm_but_xialahongbai_pressed.png"};
constexpr float Inset = 16;

} // namespace

// ---- a recipe

CompoundTreeChildNode::CompoundTreeChildNode(Size own, std::string_view text, Data treeData)
    : TreeNode(own, Row, text, std::move(treeData)) {
    button()->swallow(false);
    button()->labelSize(18)->labelOutline({}, 0)->labelColor(COLOR_NEW_6);
    _count = button()->add<Label>("", 18, COLOR_Q_6)->anchor(1, .5f);
    _count->pos(button()->width() - Inset, button()->height() / 2);
}

void CompoundTreeChildNode::setCanCount(int count) {
    _canCompoundFla = count > 0;
    _count->text(_canCompoundFla ? std::to_string(count) : "");
}

void CompoundTreeChildNode::setSelected(bool selected, bool opens) {
    TreeNode::setSelected(selected, opens);
    Size size = button()->size();
    button()->images(selected ? SelectedRow : Row)->size(size);
    button()->labelColor(selected ? COLOR_NEW_5 : COLOR_NEW_6);
}

void CompoundTreeChildNode::onButtonClickHandler() {
    if (isSelected()) return;
    if (auto* category = dynamic_cast<CompoundTreeNode*>(getParentNode())) category->toSelectedNode(this);
    TreeNode::onButtonClickHandler();
}

// ---- a category

CompoundTreeNode::CompoundTreeNode(Size own, std::string_view text, Data treeData)
    : TreeNode(own, Open, text, std::move(treeData)) {
    button()->swallow(false);
    _fold = button()->add<Sprite>("image/hecheng_xialabiaozhi.png");
    _fold->pos(button()->width() - Inset - 10, button()->height() / 2);
    viewChildNodes(true);
}

void CompoundTreeNode::setFoldIconState(bool isOpen) { _fold->rotation(isOpen ? 180 : 0); }

void CompoundTreeNode::showCanCompoundIcon(bool can) {
    _canCompoundFla = can;
    UIUtil::updateObjRedWid(button(), can);
    updateShowIncompud();
}

void CompoundTreeNode::toSelectedNode(CompoundTreeChildNode* row) {
    if (CompoundTreeChildNode* before = _selectedNode.get()) before->setSelected(false);
    _selectedNode = row;
    row->setSelected(true);
}

void CompoundTreeNode::viewChildNodes(bool isView) {
    if (!isView && !isViewChildren()) return;
    TreeNode::viewChildNodes(isView);
    for (const Ref<TreeNode>& child : getChildNodes())
        if (auto* row = dynamic_cast<CompoundTreeChildNode*>(child.get()); row && isView)
            row->visible(!_showInCanCompoud || row->getCanCompoundFla());
    Size size = button()->size();
    button()->images(isView ? Open : Closed)->size(size);
    button()->labelColor(isView ? COLOR_BTN_BLUE : COLOR_NEW_6)->labelOutline({20, 30, 38, 255}, isView ? 1 : 0);
    setFoldIconState(isView);
}

void CompoundTreeNode::setShowInCanCompoud(bool to) {
    _showInCanCompoud = to;
    updateShowIncompud();
}

void CompoundTreeNode::updateShowIncompud() {
    visible(_canCompoundFla || !_showInCanCompoud);
    if (visible() && isViewChildren()) viewChildNodes(true);
}

} // namespace zk
