/*
 * Declares the smelting page, whose item lists hand over to one another as an order goes from
 * picked to sent to finished.
 */
#pragma once
#include "module/BasePage.h"
#include "protocol/Bag.h"
#include "protocol/Player.h"
#include "state/item/ItemData.h"

#include <optional>
#include <vector>

namespace zk {

class ItemCell;
class Label;
class ListView;
class ProgressBar;
class SmeltAddPop;
class Sprite;

// Smelts things of the bag into money, experience and materials, which raises the player's smelting level.
class SmeltPanel : public BasePage {
public:
    explicit SmeltPanel(Node* container);
    void load(const Data& loadData = {}) override;
    void unload() override;
    void showPage() override;
    void hidePage() override;

protected:
    void registerAll(bool isRegister) override;

private:
    void addPlaces(Node* board);
    void addLevel(Node* panel);

    using Items = std::vector<Ref<ItemData>>;
    void showSelectCells(const Items& items);
    Items offered() const; // all that can be put in
    void updateData();
    void openAddPop();
    void onQuickSelect();
    void onSmelt();
    void send();

    void onGCItemChangeNotify(const GCItemChangeNotify& change);
    void onCGRecycleDataRsp(const CGRecycleDataRsp& answer);
    void updateStep(int level);
    void updateExp(std::int64_t exp);

    // The stages of an item: picked in the cells, held back by the timer after the tap, and sent
    // but not yet seen to leave the bag.
    Items _selected, _waiting, _sent;
    std::vector<ItemCell*> _in, _out;
    // May refer to a window already closed, so check its parent as well.
    Ref<SmeltAddPop> _pop;
    // Empty until the first answer about the level.
    std::optional<int> _level;
    Label *_step, *_exp, *_gain;
    Node *_power, *_bonuses, *_bar;
    ProgressBar* _fill;
    Sprite* _isMost;
};

} // namespace zk
