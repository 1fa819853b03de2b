#pragma once
#include "core/Processable.h"
#include "state/item/ItemData.h"
#include "tables/Equip.h"
#include "tables/Forge.h"
#include "tables/Item.h"

namespace zk {

// What screens tell about equipment. Every call answers at once and changes nothing.
class EquipManager : public Disposable {
public:
    std::string getEquipName(const ItemData& item) const;
    std::string getEquipNameWithIntenLevel(const ItemData& item) const; // "青霜剑+12"
    int getEquipStar(const ItemData& item) const;                       // its best attributes of worth
    std::vector<ItemAttr> getBestAttrListById(ItemId itemId) const;     // that such a piece can have
    // What the base attributes of a piece are at its level: those of a marriage ring grow with it.
    std::vector<ItemAttr> getBaseAttrListByLevel(ItemId itemId, std::vector<ItemAttr> base, int level) const;
    ItemConfig* getEquipCfg(ItemId itemId) const; // nothing for an id without one
    EquipSuitConfig* getEquipSuitCfg(int step) const;

    // Sums over what he wears.
    int getTotalIntenLevel() const;
    int getTotalStarLevel() const;
    int getTotalGemLevel() const;
    // Such sums give attributes, tier by tier: by number from 1, and the tier that a sum reaches, 0 for none.
    enum Total : int { Intensify = 1, Star, Gem };
    EquipTotalConfig* getIntensifySuitCfg(int tier, Total kind) const; // nothing for tier 0 and past the top
    int getTierByTotal(int total, Total kind) const;

    std::vector<int> getGainEquipMethod(int slot) const; // links to ways of winning a piece
    std::string getPassiveEffectTips(int effectId) const;
    const WisdomBookConfig& getWisdombookconfig() const;

    // Guardians, worn for a time that is bought.
    struct Guardian {
        ItemId itemId = 0;
        ShouhuConfig* cfg = nullptr;
    };
    Guardian getShouhuCfgByIndex(int type) const; // nothing for an unknown one
    ShouhuConfig* getShouhuCfgByItemId(ItemId itemId) const;

    struct Held {
        ItemData* worn = nullptr;
        ItemData* inBag = nullptr;
        explicit operator bool() const { return worn || inBag; }
    };
    Held checkHasEquip(ItemId itemId) const;

    // Once the player is in the game.
    void checkWisdomBookTips(); // its time is over, or soon
    void checkGuardian();       // the same of the one that he wears
    void checkForLogin();       // there is something better in the bag
};

} // namespace zk
