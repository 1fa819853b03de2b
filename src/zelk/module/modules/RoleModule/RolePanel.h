#pragma once
#include "events/Values.h"
#include "module/BasePage.h"
#include "protocol/Bag.h"
#include "protocol/Forge.h"
#include "protocol/Player.h"

namespace zk {

class AttributeView;
class EquipGrid;
class ItemData;
class RoleFigure;

struct RolePanelData {
    int selectIndex = 1; // GameDef::ROLE_PAGE_BAG for equipment and bag, any other page for the attributes
    bool flying = false;
    ZK_FIELDS(selectIndex, flying)
};

// The player's figure, with his equipment around it and the bag beside it, or with his attributes.
class RolePanel : public BasePage {
public:
    explicit RolePanel(Node* container);

    void hidePage() override;
    void onChosen(const Data& data) override;

protected:
    void registerAll(bool isRegister) override;
    void onUnload() override;

private:
    void addSuitButtons();
    void addWays();
    void openSuit(int kind);
    static void openForgedSuit();
    void onPiece(const Ref<ItemData>& piece);
    void openSource(int slot);
    void updateLater();
    void update();
    void updateWays();
    void onGCPlayerDataUpdata(const GCPlayerDataUpdata&) { updateLater(); }
    void onGCItemChangeNotify(const GCItemChangeNotify&) { updateLater(); }
    void onGCDressEquipRsp(const GCDressEquipRsp& dressed);
    void onGCUndressEquipRsp(const GCUndressEquipRsp&) { updateLater(); }
    void onGCIntensifyEquipRsp(const GCIntensifyEquipRsp&) { updateLater(); }
    void onGCTransEquipIntensifyRsp(const GCTransEquipIntensifyRsp&) { updateLater(); }
    void onShowEquips(const ShowEvent& event) { _equipment->visible(event.isShow); }
    void onEquipType(int kind);
    void updateEquips();

    Node *_equipment, *_bag, *_ways;
    RoleFigure* _figure;
    EquipGrid* _grid;
    AttributeView* _attributes;
    Ref<Node> _xianYuan; // the button of his immortal affinity
    bool _showsBag = false;
};

} // namespace zk
