#pragma once
#include "module/BasePage.h"
#include "protocol/Forge.h"
#include "state/item/ItemData.h"

#include <array>
#include <map>

namespace zk {

class Button;
class ItemCell;
class Label;
class ScrollView;
class TabRow;
class WornList;

// Forges the slots of what the player wears for suits: the second type after the first.
class SuitPanel : public BasePage {
public:
    explicit SuitPanel(Node* container);
    void load(const Data& loadData = {}) override;

protected:
    void registerAll(bool isRegister) override;

private:
    void showType(int type);
    bool isListed(const ItemData& piece) const;
    void fillPiece(Node* row, const ItemData& piece);
    void onSelect();
    void showMaterials();
    void showAttributes();
    std::string blockOf(int step) const; // which slots count for a suit, and what it gives
    void onForge();
    void refresh();
    void onGCEquipSuiltRsp(const GCEquipSuiltRsp&) { refresh(); }

    int _type = 1;
    TabRow* _types;
    WornList* _list;
    Node* _anvil;
    ItemCell* _cell;
    std::array<ItemCell*, 3> _materials;
    Label *_name, *_title;
    ScrollView* _attributes;
};

} // namespace zk
