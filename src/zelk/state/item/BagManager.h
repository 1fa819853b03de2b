#pragma once
#include "core/Processable.h"
#include "protocol/Bag.h"
#include "protocol/GameDef.h"
#include "protocol/Player.h"
#include "state/item/ItemData.h"
#include "tables/Item.h"

#include <functional>
#include <optional>
#include <set>

namespace zk {

class BattleRecord;

using ItemMap = std::map<int, Ref<ItemData>>; // by place, from 1; empty places have no entry

// The player's items: bag, warehouse and what he wears.
class BagManager : public BaseManager {
public:
    static constexpr int CellsInRow = 5, RowsInPage = 5, MaxPage = 16;

    void registerAll(bool isRegister) override;
    void clear() override;

    const ItemMap& getBagItems() const { return items(GameDef::BAGTYPE_BAG); }
    const ItemMap& getDepotItems() const { return items(GameDef::BAGTYPE_DEPOT); }
    const ItemMap& getEquips() const { return items(GameDef::BAGTYPE_EQUIP); } // by slot
    const ItemMap& getKidEquips() const { return items(GameDef::BAGTYPE_EQUIP_KID); }
    const ItemMap& items(int bagType) const;
    ItemData* getBagDataByPos(int pos) const { return getEquipData(GameDef::BAGTYPE_BAG, pos); }
    ItemData* getEquipByPos(int slot) const { return getEquipData(GameDef::BAGTYPE_EQUIP, slot); }
    ItemData* getEquipData(int bagType, int pos) const;

    ItemMap getBagEquips() const; // the equipment in the bag
    std::vector<ItemData*> getEquipsInBag() const;
    std::vector<ItemData*> getBagProps() const;
    std::vector<ItemData*> getGrowthEquipInBag() const;
    std::vector<ItemData*> getFashionInBag() const;
    std::map<ItemId, ItemMap> getBagIdItems() const; // the bag by kind of item

    // How many the bag holds, bound and unbound together unless one is asked for, and a place of one.
    struct Held {
        int count = 0;
        int pos = 0;
    };
    Held find(ItemId itemId, int bind = -1, const std::function<bool(const ItemData&)>& filter = {}) const;
    int getItemCount(ItemId itemId, int bind = -1) const { return find(itemId, bind).count; }
    int getItemPosByItemId(ItemId itemId) const { return find(itemId).pos; } // 0 for none

    ItemConfig* getCfg(ItemId itemId) const; // nothing for an id without one
    ItemConfig* getItemCfg(ItemId itemId) const { return getCfg(itemId); }
    ItemConfig* getEquipCfg(ItemId itemId) const { return getCfg(itemId); }

    void updateItemData(const ItemRecord& record); // count 0 empties its place
    void clearPlace(int bagType, int pos);
    const EqstreData& getEqstreData(int slot) const; // what has been made of it
    void setEqstreData(int slot, EqstreData data);
    // Worn slots to redraw; whoever has takes them out.
    std::map<int, bool>& getEquipChangeList() { return _equipChanges; }

    void useItem(int pos, int count = 1);
    void dressEquip(int pos);
    void unDressEquip(int slot, int bagType = GameDef::BAGTYPE_EQUIP);
    // Empty when the player may use or wear it now, else why not.
    std::string whyNotUsable(const ItemData& item) const;
    bool canUseItem(const ItemData& item) const { return whyNotUsable(item).empty(); }
    bool canUseItemByCareer(ItemId itemId) const;

    int getCell() const { return CellsInRow; }
    int getRell() const { return RowsInPage; }
    int getMaxPage() const { return MaxPage; }
    int getMaxBagCellNum() const { return CellsInRow * RowsInPage * MaxPage; }
    int getFreeCellNum() const;
    bool isBagFull() const { return getFreeCellNum() <= 0; }
    bool checkCanBag() const { return _canBag; } // the red dot of the bag's tab
    void setCanBag(bool full) { _canBag = full; }

    bool checkItemInvalid(std::int64_t vanishTime) const; // that end has passed; 0 never does
    std::optional<std::string> getItemLeftTimeDesc(std::int64_t vanishTime) const;
    std::optional<std::string> getItemCanUseTimeDesc(std::int64_t lockTime) const;
    std::string getItemName(const ItemConfig& cfg, const ItemData&) const { return cfg.name; }
    static ItemId getCoinToItemId(int currency); // that stands for it, 0 for none
    static int getEquipLevel(ItemId itemId);     // its step
    static int getEquipPos(ItemId itemId);
    static int getEquipQuality(ItemId itemId);
    static int getEquipCareer(ItemId itemId);

    // How a piece compares with the worn one, and its gain in power.
    enum class EquipState { None, Better, Worse, Same, Other, NotForMe };
    struct Comparison {
        EquipState state = EquipState::None;
        double gain = 0;
    };
    Comparison checkEquipState(const ItemData& item) const;
    // The same for a piece that the player can put on now; no state for any that is not better.
    Comparison isGoodThings(const ItemData& item) const;
    bool isBetterEquip(const ItemData& item) const { return isGoodThings(item).state == EquipState::Better; }
    // The worn piece that it would replace. A flying one is worn in a place of its own.
    ItemData* getChangeTargetEquipData(const ItemData& item) const;
    struct WornPair {
        ItemData* own = nullptr; // by the player
        ItemData* kid = nullptr; // and by his child
    };
    WornPair getTheSamePosEquip(int slot) const {
        return {getEquipByPos(slot), getEquipData(GameDef::BAGTYPE_EQUIP_KID, slot)};
    }
    WornPair getTheSameFlyRing(ItemId itemId) const;

    // What a point of an attribute is worth, and what several give together. A percentage counts the points that it
    // adds to the battle attributes of its wearer: the player, unless others are given.
    static double getQualityAttrLevel(int key);
    static double power(const std::vector<ItemAttr>& attrs, bool worn = true, const BattleRecord* battle = nullptr);
    static double calcEquipPoint(const std::vector<ItemAttr>& base, const std::vector<ItemAttr>& extra) {
        return power(base) + power(extra);
    }
    static double equipPower(const ItemData& item);

    // What can be sold in one go, and for how much, by place in the bag.
    struct Sale {
        Ref<ItemData> itemData;
        std::int64_t money = 0;
        const ItemConfig* cfg = nullptr;
    };
    std::map<int, Sale> getBagOnkeyRecycleMap() const;

    // What the popup of things got lists.
    struct GotItem {
        Ref<ItemData> itemData;
        int addCount = 0;
        int reason = 0;
    };
    std::vector<GotItem>& getNeedtoShowItems() { return _toShow; }
    void pushNeedtoShowItem(GotItem item) { _toShow.push_back(std::move(item)); }
    void setNeedtoShowItems(std::vector<GotItem> items) { _toShow = std::move(items); }

    // Notices about something rare, and about what runs out soon, show one after another: the next one comes once the
    // last has been closed.
    void removeRareData(const ItemData* item) { closeNotice(_rare, item); }
    void removeVanishData(const ItemData* item) { closeNotice(_vanishing, item); }

private:
    void onGCBagDataRsp(const GCBagDataRsp& all);
    void onGCItemChangeNotify(const GCItemChangeNotify& change);
    void onGCBagSortRsp(const GCBagSortRsp& sorted);
    void onGCSplitItemRsp(const GCSplitItemRsp& split);
    void onGCUpgradeGiftSelectRsp(const GCUpgradeGiftSelectRsp& upgraded);
    void onGCDressEquipRsp(const GCDressEquipRsp& dressed);
    void onGCUndressEquipRsp(const GCUndressEquipRsp& undressed);
    template <class Answer> void onPieces(const Answer& answer); // an answer that carries pieces as they are now
    void takeIn(const std::vector<ItemRecord>& records);

    struct Notices {
        std::vector<Ref<ItemData>> items;
        void (*open)(ItemData& item);
        std::string_view screen;
    };
    void checkNotices(ItemData& item, bool isNew);
    void closeNotice(Notices& notices, const ItemData* item);
    void onScreenUnloaded(const std::string& screen); // perhaps by something else
    static void openRare(ItemData& item);
    static void openVanishing(ItemData& item);

    Notices _rare{{}, &openRare, "ItemRareTips"}, _vanishing{{}, &openVanishing, "ItemVanishTips"};
    std::set<ItemSId> _toldVanishing;
    std::map<int, ItemMap> _items; // by container
    std::map<int, bool> _equipChanges;
    std::map<int, EqstreData> _eqstre;
    std::vector<GotItem> _toShow;
    bool _canBag = false;
};

} // namespace zk
