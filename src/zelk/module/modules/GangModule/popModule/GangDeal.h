#pragma once
#include "module/modules/GangModule/popModule/GangPopup.h"
#include "state/people/GangManager.h"

namespace zk {

class Label;
class RichText;
class SetNumbBar;

// Saves some pieces of an item in the guild's warehouse, or takes them out.
class GangDeal : public GangPopup {
protected:
    explicit GangDeal(GangManager::Deal deal) : _deal(deal) {}
    void show(const Ref<ItemData>& item);

private:
    std::int64_t mostPieces() const;
    bool liesThere() const;
    void addItem(Window* window);
    void addPower(Window* window);
    void addCount(Window* window);
    void showPrice(std::int64_t count);
    void deal();

    GangManager::Deal _deal;
    Ref<ItemData> _item;
    std::int64_t _price = 0; // of one piece
    RichText* _cost = nullptr;
    SetNumbBar* _count = nullptr;
};

} // namespace zk
