#pragma once
#include "core/Processable.h"
#include "events/Main.h"
#include "protocol/World.h"
#include "state/item/ItemData.h"
#include "tables/Main.h"

#include <set>

namespace zk {

// Tells the player what would make him stronger: better things to wear, items to use and what can be raised, one after
// another, and the list of all that can be raised now.
class ElevateTipsManager : public BaseManager {
public:
    void registerAll(bool isRegister) override;
    void clear() override;

    // Notices slide in at the same place, so only one is open at a time.
    // Better things. Of two for the same place only the best waits.
    void pushBetterEequipt(ItemData& item, double gain);
    void removeBetterEquip(ItemId kind, int bagType = 0); // that notice has closed
    void clearBetterEquips();                             // the notice has closed, and no other is wanted
    ItemId getBetterThingsType(ItemId itemId) const;      // equal kinds are rivals
    int getBetterEquipCount() const { return int(_better.size()); }
    Ref<ItemData> getBestFor(const Ref<ItemData>& shown) const; // a better rival may have come while its notice waited

    void pushQuickUseItem(ItemData& item);
    void removeQuickUserItem(const ItemData& item); // that notice has closed

    // Something that can be raised now. Each type is told once a login.
    struct GrowUpTip {
        int type = 0;
        std::string icon{}, text{}, word{}, button{}; // of the last three, empty ones have a usual look
        int linkId = 0;
        LoadFields linkData{};
        Callback<void()> action{}; // leads there in place of the link
    };
    void pushGrowUpType(GrowUpTip tip);
    void removeGrowUpType(int type); // it has been raised meanwhile
    const GrowUpTip* getDataByType(int type) const;
    void clearGrowUpType(); // the player wants no more of them in this login
    void shiftGrowUpType(); // that notice has closed

    // The list. Services say when one of its entries is worth a visit.
    void setTips(std::string_view key, bool on);
    std::vector<ElevateTipsConfig*> getShowTipsCfgList() const;
    void onClick(const ElevateTipsConfig& entry);
    void delectElevateTipsAll();
    void openTipsUI();
    void remind(); // the icon of the list is new

    bool isLate() const; // the notice that opens has waited so long that he doesn't need it any more

private:
    struct Better {
        Ref<ItemData> item;
        double gain = 0;
        ItemId kind = 0;
        int bagType = 0;
    };
    static bool isGone(const Ref<ItemData>& item);
    static bool isOutdone(const Better& better);
    void showNext();
    void closed();                              // the notice that was open
    void onUnloaded(const std::string& screen); // perhaps by something else; then it is the next one's turn

    void onIconMarked(const IconStateEvent& event);
    void tellList(); // it may have changed
    void tellHint();
    void dropShown();
    void onGCPlayerReliveRsp(const GCPlayerReliveRsp& alive);

    enum { Nothing, BetterThing, ThingToUse, ThingToRaise } _open = Nothing; // always about the first of its list
    int _turn = 0; // of the notice that is open, or waits for others to close
    std::vector<Better> _better;
    std::vector<Ref<ItemData>> _quick;
    std::vector<GrowUpTip> _growUps;
    std::set<int> _toldGrowUps;
    int _shownType = 0; // of the one whose notice is open
    bool _noMoreGrowUps = false;
    std::set<std::string, std::less<>> _tips, _hinted;
    std::string _hint, _hintText; // the latest way, and what the bubble at the icon says of it
};

} // namespace zk
