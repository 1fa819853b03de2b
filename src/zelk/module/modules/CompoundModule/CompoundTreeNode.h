#pragma once
#include "module/common/tree/FoldingNode.h"

namespace zk {

class Label;

// A recipe. It tells how often it can be made, and takes no taps while it is selected.
class CompoundTreeChildNode : public FoldingEntry {
public:
    CompoundTreeChildNode(Size size, std::string_view label, Data treeData = {});

    void setCanCount(int count);
    void setSelected(bool selected, bool opens = false) override;
    void onButtonClickHandler() override;

private:
    Label* _count;
};

// A category of recipes.
class CompoundTreeNode : public FoldingNode {
public:
    using FoldingNode::FoldingNode;
};

} // namespace zk
