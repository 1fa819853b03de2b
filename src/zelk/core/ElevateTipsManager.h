#pragma once
#include "core/ItemData.h"
#include "core/Processable.h"
#include "tables/Main.h"

#include <set>

namespace zk {

// Tells the player what would make him stronger: better things to wear and items to use one after another, and the list
// of all that can be raised now.
class ElevateTipsManager : public BaseManager {
public:
    void clear() override;

    // Better things. Of two for the same place only the best waits.
    void pushBetterEequipt(ItemData& item, double gain);
    void removeBetterEquip(ItemId kind, int bagType = 0); // that notice has closed
    void clearBetterEquips() { _better.clear(); }
    ItemId getBetterThingsType(ItemId itemId) const; // equal kinds are rivals
    int getBetterEquipCount() const { return int(_better.size()); }

    void pushQuickUseItem(ItemData& item);
    void removeQuickUserItem(const ItemData& item); // that notice has closed

    // The list. Services say when one of its entries is worth a visit.
    void setTips(std::string_view key, bool on);
    std::vector<ElevateTipsConfig*> getShowTipsCfgList() const;
    void onClick(const ElevateTipsConfig& entry);
    void delectElevateTipsAll();
    void openTipsUI();

private:
    struct Better {
        Ref<ItemData> item;
        double gain = 0;
        ItemId kind = 0;
        int bagType = 0;
    };
    void showBetter();
    void showQuickUse();

    std::vector<Better> _better;       // the first one shows
    std::vector<Ref<ItemData>> _quick; // so does this one
    std::set<std::string, std::less<>> _tips;
};

} // namespace zk
