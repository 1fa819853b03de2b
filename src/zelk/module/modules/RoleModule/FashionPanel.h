#pragma once
#include "module/BasePage.h"
#include "module/common/looks/LookShowcase.h"
#include "protocol/Fashion.h"
#include "state/growth/GrowthvaryEntry.h"

#include <optional>

namespace zk {

class AttrList;
class Button;
class FashionLevelBlock;
class FashionProcessor;
class Label;
class LookSide;
class LookTree;
class Sprite;

// The player's fashions: he activates them, gives them stars and wears them. Two lines sum up all clothes and all
// weapons, whose level is raised there. The processor decides what shows.
class FashionPanel : public BasePage {
public:
    explicit FashionPanel(Node* container);
    void load(const Data& loadData = {}) override;
    void dispose() override;

    void initMenuList(const std::vector<GrowthvaryMenu>& menu);
    void updateMenuState();
    void select(const GrowthvaryEntry* entry);
    void updateName(const std::string& name);
    void updateRoleAvartar(const LookShowcase::Look& look) { _figure->show(look); }
    void updateAttrList(const std::vector<ItemAttr>& now, const std::vector<ItemAttr>& next);
    void updateBtn(const GrowthvaryEntry& entry);
    void updateGradeArrtrList(FashionType type);
    void cheer() { _figure->cheer(); }

protected:
    void onUnload() override;

private:
    void addFigure();
    void addSide();
    void showOverview(bool to);
    const GrowthvaryEntry* selected() const;
    void raise();
    void dress();

    Ref<FashionProcessor> _processor;
    LookTree* _tree;
    Label* _name;
    Node* _stars;
    Sprite* _lit[5];
    LookShowcase* _figure;
    Button* _dress;
    LookSide* _side;
    Label *_costTitle, *_count, *_top, *_note;
    Node* _cost;
    ItemCell* _cell;
    Button* _raise; // activates it, later gives it its next star
    FashionLevelBlock* _level;
    AttrList* _rates;
};

} // namespace zk
