#pragma once
#include "module/BasePage.h"
#include "state/item/ItemData.h"

#include <vector>

namespace zk {

class RichText;
class TickGrid;

// Chooses what is smelted into immortal affinity. Filters pick most of it; valuable things ask first. What was picked
// goes to whoever has opened it, which then disposes it, as it does when nothing was.
class XianYuanAddPop : public BasePage {
public:
    using Items = std::vector<Ref<ItemData>>;
    using Done = Callback<void(const std::vector<int>& places)>; // in the bag; none for nothing
    XianYuanAddPop(Node* container, Items items, Done done);

protected:
    void registerAll(bool isRegister) override;

private:
    void addFilters();
    void onQuickSelectType(); // in place of what was picked before
    bool checkCanOnekey(const ItemData& item) const;
    void updateGainExpValue();
    void onSmelt();

    Done _done;
    int _step = 0, _quality = 4; // highest ones that the filters pick, step 0 for any
    bool _oneStar = false, _props = true;
    Node* _window;
    TickGrid* _grid;
    RichText* _gain;
};

} // namespace zk
