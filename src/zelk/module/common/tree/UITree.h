#pragma once
#include "engine/Button.h"
#include "engine/ScrollView.h"

#include <vector>

namespace zk {

// A row of a tree with rows of its own below it, which it shows or hides. Screens restyle it by overriding setSelected
// and viewChildNodes, or place other content in it.
class TreeNode : public NodeOf<TreeNode> {
public:
    // The padding moves it to the right once for each layer that it lies below the uppermost.
    explicit TreeNode(Size size = {100, 30}, float tabPadding = 0, Data treeData = {});
    TreeNode(Size size, const ButtonImages& images, std::string_view label, Data treeData = {}, float tabPadding = 0);

    TreeNode* appendNode(TreeNode* child); // after the others; takes over the handler of this row if it has none
    void removeNode(TreeNode* child);      // with all below it; nothing moves before the next layout
    const std::vector<Ref<TreeNode>>& getChildNodes() const { return _childNodes; }
    TreeNode* getParentNode() const { return _parentNode; }
    int getNodeLayer() const { return _nodeLayer; } // 0 for the uppermost rows

    Button* button() const { return _button.get(); }
    template <class T> const T& getTreeData() const { return _treeData.as<T>(); }
    void setTreeData(Data data) { _treeData = std::move(data); }

    virtual void setSelected(bool selected, bool opens = false); // opens: a tap opens it now
    bool isSelected() const { return _selected; }
    virtual void viewChildNodes(bool isView); // opens or closes it; rows start open
    bool isViewChildren() const { return _isViewChildren; }
    virtual void onButtonClickHandler() { _selectedHandler(this); }
    TreeNode* setSelectedHandler(Callback<void(TreeNode*)> handler) {
        return _selectedHandler = std::move(handler), this;
    }

    float layoutNode(float below); // from there down; tells where the next row follows

private:
    friend class UITree;
    std::vector<Ref<TreeNode>> _childNodes;
    TreeNode* _parentNode = nullptr;
    Ref<Button> _button;
    Data _treeData;
    Callback<void(TreeNode*)> _selectedHandler;
    float _tabPadding = 0;
    int _nodeLayer = 0;
    bool _selected = false, _isViewChildren = true;
};

// A menu of rows that open and close:
//
//     auto* tree = window->add<UITree>(Size{200, 400})->onSelect({this, &CompoundModule::onNode});
//     auto* category = tree->appendNode(new TreeNode({200, 60}, UIUtil::BLUE, "武器"));
//     category->appendNode(new TreeNode({190, 50}, Row, "长剑", swordId));
//     tree->closeOtherNodes();
//     tree->layout();
class UITree : public NodeOf<UITree, ScrollView> {
public:
    explicit UITree(Size view, bool openUnique = true, bool closeEnabled = true);

    TreeNode* appendNode(TreeNode* node);
    void removeNode(TreeNode* node);
    const std::vector<Ref<TreeNode>>& getChildNodes() const { return _childNodes; }
    void layout(); // after rows have come or gone

    void setSelectedNode(const std::vector<int>& indexes); // by its place on each level, from 1; opens it
    void toSelectedNode(TreeNode* node);                   // opens nothing
    TreeNode* getSelectedNode() const { return _selectedNode.get(); }
    UITree* onSelect(Callback<void(TreeNode*)> handler) { return _handler = std::move(handler), this; }

    void openChildNodes(TreeNode* node);
    void closeOtherNodes(TreeNode* node = nullptr); // all that do not lead to it

private:
    void onSelectedHandler(TreeNode* node);

    std::vector<Ref<TreeNode>> _childNodes;
    Weak<TreeNode> _selectedNode;
    Callback<void(TreeNode*)> _handler;
    bool _openUnique, _closeEnabled;
};

} // namespace zk
