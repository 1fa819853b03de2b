#pragma once
#include "core/AlertMode.h"
#include "module/modules/ForgeModule/PiecePage.h"
#include "protocol/Forge.h"
#include "state/item/ItemData.h"

namespace zk {

class ItemCell;
class Label;
class RichText;
class Sprite;

// Enchants a flying piece: others of its kind are spent, and it gets special attributes.
class EnchantPanel : public PiecePage {
public:
    explicit EnchantPanel(Node* container);

protected:
    void registerAll(bool isRegister) override;
    ItemData* usualPiece() override;
    void update() override;

private:
    struct Stand {
        ItemCell* cell;
        Label *name, *count;
    };
    Stand addStand(Point at);
    void show(const Stand& stand, ItemData* piece);
    void showMissing(const Stand& stand, ItemId itemId);
    Ref<ItemData> enchanted(const ItemData& piece) const;
    static std::vector<ItemData*> spareFor(const ItemData& piece); // in the bag, to be spent on it
    void updateStands();
    void updateAttributes();
    void updateSuit();
    std::string suitText(int level) const;

    void onEnchant();
    void onGCEquipAdvanceRsp(const GCEquipAdvanceRsp& answer);
    void onGCItemChangeNotify(const GCItemChangeNotify& change);

    Stand _result, _own, _cost[2];
    RichText *_suitTitle, *_suitNow, *_suitNext;
    Sprite* _suitArrow;
    Label* _title;
    Node* _attributes;
};

} // namespace zk
