#pragma once
#include "module/BasePage.h"
#include "protocol/Bag.h"
#include "protocol/Forge.h"
#include "state/item/ForgeManager.h"

namespace zk {

class ItemCell;
class Label;
class PiecePicker;
class WornList;

// Puts gems into the six holes of what the player wears.
class GemMountingPanel : public BasePage {
public:
    explicit GemMountingPanel(Node* container);
    void showPage() override;
    void hidePage() override;

protected:
    void registerAll(bool isRegister) override;

private:
    void fillPiece(Node* row, const ItemData& piece);
    void onSelect();
    void showHoles();
    void addHole(int hole);
    void addLock(Node* at, const GemHoleConfig::Condition& condition);
    void openPicker(int hole);
    void openShop(int gemType);
    void mount(int hole, const Ref<ItemData>& gem);
    void refresh();
    void onGCAddEquipGemRsp(const GCAddEquipGemRsp&);
    void onGCDecEquipGemRsp(const GCDecEquipGemRsp&) { refresh(); }
    void onGCDressEquipRsp(const GCDressEquipRsp&) { refresh(); }

    WornList* _list;
    Node* _plate;
    ItemCell* _cell;
    Label* _name;
    Ref<Node> _holes;
    Ref<PiecePicker> _picker;
    ForgeManager::GemHoleCfg _cfg;
};

} // namespace zk
