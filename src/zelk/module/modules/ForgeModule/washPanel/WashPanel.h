#pragma once
#include "core/AlertMode.h"
#include "module/modules/ForgeModule/PiecePage.h"
#include "protocol/Forge.h"
#include "protocol/Player.h"
#include "tables/FlyEquip.h"

#include <set>

namespace zk {

class CheckBox;
class ItemCell;
class Label;
class ListRow;
class ListView;
class PriceLabel;
class ProgressBar;
class RichText;
struct LeaveWashEvent;

// Washes a flying piece: its attributes are rolled anew, but for those that the player has locked. What comes out waits
// until he keeps or drops it.
class WashPanel : public PiecePage {
public:
    explicit WashPanel(Node* container);
    void hidePage() override;

protected:
    void registerAll(bool isRegister) override;
    ItemData* usualPiece() override;
    void update() override;

private:
    struct Cost {
        ItemId itemId = 0;
        int count = 0;
        int missing() const;
    };
    struct CostCell {
        ItemCell* cell;
        RichText* text;
    };
    void addBoard();
    void addLevelBar();
    void addButtons();
    CostCell addCost(float x);

    // ---- what it shows
    bool isPending() const; // something waits to be kept or dropped
    const std::vector<ItemAttr>& shown() const;
    void fillRow(ListRow& row);
    std::int64_t powerWith(const std::vector<ItemAttr>& washed) const;
    void updateState();
    void updateCosts();
    void updateLevel();
    static void showCost(const CostCell& at, const Cost& cost);
    void onClickLock(int row);
    void showProperties();
    void showSuit();

    // ---- washing
    bool isHigh() const;
    Cost washCost() const;
    Cost lockCost() const;
    void setAutoBuy(bool to);
    void onWash();
    void checkMaterials();
    void checkRare();
    void wash();
    static void buy(const Cost& missing);
    void onSave(bool keep);
    void onBuyExp();
    void mayLeave(const LeaveWashEvent& asked);

    void onAnswer();
    bool hasSettled() const; // a second tap on what was there before isn't meant for what is there now
    void onGCImmortallRefineRsp(const GCImmortallRefineRsp&) { onAnswer(); }
    void onGCImmRefineAffirmRsp(const GCImmRefineAffirmRsp&) { onAnswer(); }
    void onGCBuyRefineExpRsp(const GCBuyRefineExpRsp&) { updateLevel(); }
    void onGCItemChangeNotify(const GCItemChangeNotify&) { updateCosts(); }

    std::set<int> _locks; // rows, from 1
    bool _autoBuy = false;
    ItemSId _lockedPiece = 0; // that the locks are for
    double _answeredAt = -10;
    ItemCell* _cell;
    Label *_name, *_title, *_first, *_level, *_exp, *_minStar;
    ListView* _rows;
    CostCell _lockCell, _washCell;
    Node *_levelBar, *_normal, *_pending;
    ProgressBar* _fill;
    Button* _levelUp;
    PriceLabel* _levelPrice;
    RichText* _power;
    Ref<Node> _properties;
};

} // namespace zk
