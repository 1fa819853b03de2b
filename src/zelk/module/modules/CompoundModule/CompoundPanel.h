#pragma once
#include "core/AlertMode.h"
#include "events/Forge.h"
#include "module/BasePage.h"
#include "protocol/Bag.h"
#include "protocol/Forge.h"
#include "protocol/Player.h"
#include "state/item/CompoundManager.h"

namespace zk {

class Button;
class CompoundTreeNode;
class ItemCell;
class Label;
class SetNumbBar;
class TabRow;
class TreeNode;
class UITree;

// Makes items out of others, by formulas that stand in a tree.
class CompoundPanel : public BasePage {
public:
    explicit CompoundPanel(Node* container);
    void load(const Data& loadData = {}) override;

protected:
    void registerAll(bool isRegister) override;
    void onUnload() override;

private:
    void addMenu();
    void addTable();
    void showMenu(int page);
    void buildTree();
    void updateTree();
    void markFormula();
    void onCategory(TreeNode* category);
    void onNode(TreeNode* node);
    void selectPossible(); // what is shown stays as long as it can be made
    void select(const CompoundItemEvent& place);
    void selectType(int type) { select({type, 1}); }

    void showFormula();
    void addMaterial(const CompoundManager::Material& material, int index);
    void onCompound();
    void onChecked(AlertMode answer);
    std::string warning() const; // of what is lost with it
    void compound(int count);
    void onSure(); // as a yes to that warning
    void onGCItemChangeNotify(const GCItemChangeNotify&);
    void onGCCompoundItemRsp(const GCCompoundItemRsp& answer);
    void onGCCompoundItemAllRsp(const GCCompoundItemAllRsp& answer);
    void showResult(bool isDone, const std::string& text);
    void onRed(const CompoundRedEvent& red);

    int _page = 0;
    TabRow* _pageTabs;
    UITree* _tree;
    std::vector<CompoundTreeNode*> _categories; // in it
    Node* _table;
    Ref<Node> _shown;
    Ref<SetNumbBar> _count;
    CompoundManager::Formula _formula;
    bool _onlyPossible = false;
};

} // namespace zk
