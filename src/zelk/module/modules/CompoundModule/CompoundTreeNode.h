#pragma once
#include "module/common/tree/UITree.h"

namespace zk {

class Label;
class Sprite;

// A recipe. It tells how often it can be made, and takes no taps while it is selected.
class CompoundTreeChildNode : public TreeNode {
public:
    CompoundTreeChildNode(Size size, std::string_view label, Data treeData = {});

    void setCanCount(int count);
    bool getCanCompoundFla() const { return _canCompoundFla; }
    void setSelected(bool selected, bool opens = false) override;
    void onButtonClickHandler() override;

private:
    Label* _count;
    bool _canCompoundFla = false;
};

// A category of recipes, which folds. With the filter on, it hides what can't be made, and itself when nothing can.
// What comes and goes needs a layout of the tree.
class CompoundTreeNode : public TreeNode {
public:
    CompoundTreeNode(Size size, std::string_view label, Data treeData = {});

    void showCanCompoundIcon(bool can); // a red dot: something in it can be made
    void setFoldIconState(bool isOpen);
    void toSelectedNode(CompoundTreeChildNode* row);
    void viewChildNodes(bool isView) override;

    void setShowInCanCompoud(bool to);
    void updateShowIncompud();

private:
    Sprite* _fold;
    Weak<CompoundTreeChildNode> _selectedNode;
    bool _canCompoundFla = false, _showInCanCompoud = false;
};

} // namespace zk
