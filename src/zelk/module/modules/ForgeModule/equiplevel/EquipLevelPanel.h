#pragma once
#include "module/modules/ForgeModule/PiecePage.h"
#include "protocol/Forge.h"

namespace zk {

class ItemCell;
class Label;
class PriceLabel;

// Raises the equipment level of what the player wears, for taels, as far as his own level.
class EquipLevelPanel : public PiecePage {
public:
    explicit EquipLevelPanel(Node* container);

protected:
    void registerAll(bool isRegister) override;
    ItemData* usualPiece() override;
    void update() override;

private:
    int level() const;
    void updateAttributes();
    void updateMoney();
    bool step();
    void onOnce();
    void onGCGrowLevelEquipRsp(const GCGrowLevelEquipRsp& answer);

    ItemCell* _cell;
    Label *_now, *_next, *_gain, *_owned;
    Node *_arrow, *_attributes;
    PriceLabel* _cost;
    Button *_once, *_auto;
};

} // namespace zk
