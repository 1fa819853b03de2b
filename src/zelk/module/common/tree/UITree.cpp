/*
 * Keeps rows in a tree, stacks the visible ones downwards and follows which one is chosen. A tap
 * runs from the row's button through its handler to the UITree, which marks the row, opens or
 * closes it, lays everything out and then tells the screen. Opening or closing a row only changes
 * visibility; positions follow with layout().
 */
#include "module/common/tree/UITree.h"

#include <algorithm>

namespace zk {

TreeNode::TreeNode(Size own, float tabPadding, Data treeData)
    : _treeData(std::move(treeData)), _tabPadding(tabPadding) {
    size(own);
}

TreeNode::TreeNode(Size own, const ButtonImages& images, std::string_view label, Data treeData, float tabPadding)
    : TreeNode(own, tabPadding, std::move(treeData)) {
    _button = add<Button>(images, label, 20.f)->size(own.width - 4, own.height - 4)->pos(own.width / 2, own.height / 2);
    _button->onTap({this, &TreeNode::onButtonClickHandler});
}

// Layer and handler are taken from this row as it is now and not passed further down. So build
// from the top: put a row into the tree before giving it rows of its own.
TreeNode* TreeNode::appendNode(TreeNode* child) {
    _childNodes.emplace_back(child);
    addChild(child);
    child->_parentNode = this;
    child->_nodeLayer = _nodeLayer + 1;
    child->visible(_isViewChildren);
    if (!child->_selectedHandler) child->_selectedHandler = _selectedHandler;
    if (_button) _button->countsOnce();
    return child;
}

void TreeNode::removeNode(TreeNode* child) {
    // Holds the row while erase drops the list's reference, so that remove() still has an object
    // to work on.
    Ref<TreeNode> held = child;
    if (std::erase(_childNodes, held)) child->remove();
}

void TreeNode::setSelected(bool selected, bool) { _selected = selected; }

void TreeNode::viewChildNodes(bool isView) {
    if (_isViewChildren == isView) return;
    _isViewChildren = isView;
    for (auto& child : _childNodes) {
        child->visible(isView);
        if (!isView) child->setSelected(false);
    }
}

// Rows below are placed relative to this one, so their count starts again at 0. A row 60 high at 0
// with two open rows of 50 goes to -60 and returns -160; a hidden row takes no room.
float TreeNode::layoutNode(float below) {
    if (!visible()) return below;
    pos(_tabPadding * float(_nodeLayer), below - height());
    float under = 0;
    for (auto& child : _childNodes) under = child->layoutNode(under);
    return below - height() + under;
}

UITree::UITree(Size view, bool openUnique, bool closeEnabled)
    : NodeOf(view, Vertical), _openUnique(openUnique), _closeEnabled(closeEnabled) {}

TreeNode* UITree::appendNode(TreeNode* node) {
    _childNodes.emplace_back(node);
    node->setSelectedHandler({this, &UITree::onSelectedHandler});
    content()->addChild(node);
    return node;
}

void UITree::removeNode(TreeNode* node) {
    Ref<TreeNode> held = node;
    if (std::erase(_childNodes, held)) node->remove();
}

void UITree::layout() {
    float below = 0;
    for (auto& node : _childNodes) below = node->layoutNode(below);
    contentSize({width(), -below});
    clampScroll();
}

void UITree::toSelectedNode(TreeNode* node) {
    if (TreeNode* before = _selectedNode.get()) before->setSelected(false);
    _selectedNode = node;
    // Whether the tap opens the row is read from its present state, so this has to come before
    // viewChildNodes.
    if (node) node->setSelected(true, !node->isViewChildren());
}

// {2, 1} means the first row under the second. An index out of range ends the search at the last
// row found; if there is none, nothing changes.
void UITree::setSelectedNode(const std::vector<int>& indexes) {
    TreeNode* found = nullptr;
    const auto* rows = &_childNodes;
    for (int index : indexes) {
        if (index < 1 || index > int(rows->size())) break;
        found = (*rows)[std::size_t(index) - 1].get();
        rows = &found->getChildNodes();
    }
    if (!found) return;
    for (TreeNode* above = found->getParentNode(); above; above = above->getParentNode()) above->viewChildNodes(true);
    toSelectedNode(found);
    openChildNodes(found);
}

void UITree::onSelectedHandler(TreeNode* node) {
    toSelectedNode(node);
    if (!node->isViewChildren()) {
        openChildNodes(node);
        toStart();
        // openChildNodes has already told the handler, so going on would tell it twice.
        return;
    }
    if (_closeEnabled) {
        node->viewChildNodes(false);
        layout();
    }
    _handler(node);
}

void UITree::openChildNodes(TreeNode* node) {
    node->viewChildNodes(true);
    if (_openUnique) closeOtherNodes(node);
    layout();
    _handler(node);
}

// Climbs from the row to the top and closes its siblings on each level, leaving the row and those
// above it alone. With null it makes one round and closes all uppermost rows.
void UITree::closeOtherNodes(TreeNode* node) {
    do {
        TreeNode* parent = node ? node->getParentNode() : nullptr;
        for (auto& sibling : parent ? parent->_childNodes : _childNodes)
            if (sibling.get() != node) sibling->viewChildNodes(false);
        node = parent;
    } while (node);
}

} // namespace zk
