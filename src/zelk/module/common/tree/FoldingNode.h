#pragma once
#include "module/common/tree/UITree.h"

namespace zk {

class Sprite;

// An entry of a category, of which one is chosen at a time.
class FoldingEntry : public TreeNode {
public:
    using TreeNode::TreeNode;
    bool getCanCompoundFla() const { return _canCompoundFla; } // something can be done with it now
    void onButtonClickHandler() override;                      // its category chooses it first

protected:
    bool _canCompoundFla = false;
};

// A category that folds. With the filter on, it hides the entries with which nothing can be done, and itself when there
// are no others. What comes and goes needs a layout of the tree.
class FoldingNode : public TreeNode {
public:
    FoldingNode(Size size, std::string_view label, Data treeData = {});

    void showCanCompoundIcon(bool can); // a red dot: something can be done in it
    void setFoldIconState(bool isOpen);
    FoldingNode* closedColor(Color to); // of its name while it is closed
    void toSelectedNode(FoldingEntry* row);
    void viewChildNodes(bool isView) override;

    void setShowInCanCompoud(bool to);
    void updateShowIncompud();

private:
    Sprite* _fold;
    Color _closedColor;
    Weak<FoldingEntry> _selectedNode;
    bool _canCompoundFla = false, _showInCanCompoud = false;
};

} // namespace zk
