#pragma once
#include "core/AlertMode.h"
#include "module/BasePage.h"
#include "protocol/Forge.h"
#include "protocol/Player.h"
#include "state/item/ItemData.h"
#include "tables/Compound.h"

#include <map>
#include <vector>

namespace zk {

class Button;
class PiecePicker;
class TabRow;
class TreeNode;
class UITree;

// Makes a piece of equipment out of several others. Tabs, stars, a step and a slot lead to its recipe.
class EquipCompoundPanel : public BasePage {
public:
    explicit EquipCompoundPanel(Node* container);
    void load(const Data& loadData = {}) override;
    void hidePage() override;

protected:
    void registerAll(bool isRegister) override;

private:
    // ---- the way to a recipe
    using Slots = std::map<int, int>; // recipe by slot
    void onTabClicked(std::size_t tab);
    std::map<int, Slots> getStepMenu(const EquipMenuConfig& tab, int star) const; // by step
    void showRed();                                                               // on the ways to what can be made
    void buildTree();
    void onNode(TreeNode* node);
    void showBlank();
    void onShowEquipSelectClicked(); // the slots of the chosen step
    void onEquipPosClicked(int recipe);
    Node* newPanel(std::string_view ground); // in place of the one that shows

    // ---- the recipe
    struct Piece {
        int cell = 0;
        Ref<ItemData> item;
    };
    void showRecipe();
    void addMaterialCell(int cell, Point at);
    void addCostCells();
    int missingCosts() const; // kinds of things
    bool fits(const ItemData& piece) const;
    void openPicker(int cell, Point at);
    void takeOut(int cell);
    void onAddAll();
    void onCompound();
    void onAnswer(AlertMode answer);
    void onGCEquipCoumpRsp(const GCEquipCoumpRsp& answer);
    void onGCItemChangeNotify(const GCItemChangeNotify&);
    void onRule();

    std::vector<EquipMenuConfig*> _menu;
    TabRow* _tabs;
    std::size_t _tab = 0;
    UITree* _tree;
    int _star = 0, _step = 0, _recipeId = 0, _missing = 0;
    const EquipCompoundConfig* _recipe = nullptr;
    std::vector<Piece> _pieces; // in the order in which they were put in

    Node* _place;
    Ref<Node> _shown;
    Ref<PiecePicker> _picker;
};

} // namespace zk
