#pragma once
#include "core/GameDef.h"
#include "core/ItemData.h"
#include "core/Processable.h"
#include "protocol/Bag.h"
#include "protocol/Player.h"
#include "tables/Item.h"
#include <functional>
#include <optional>

namespace zk {

using ItemMap = std::map<int, Ref<ItemData>>; // by place, from 1; empty places have no entry

// The player's items: bag, warehouse and what he wears.
class BagManager : public BaseManager {
public:
    static constexpr int CellsInRow = 5, RowsInPage = 5, MaxPage = 8;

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

    // How many the bag holds, bound and unbound together unless one is asked for, and a place of one.
    struct Held { int count = 0; int pos = 0; };
    Held find(ItemId itemId, int bind = -1, const std::function<bool(const ItemData&)>& filter = {}) const;
    int getItemCount(ItemId itemId, int bind = -1) const { return find(itemId, bind).count; }
    int getItemPosByItemId(ItemId itemId) const { return find(itemId).pos; } // 0 for none

    ItemConfig* getCfg(ItemId itemId) const; // nothing for an id without one
    ItemConfig* getItemCfg(ItemId itemId) const { return getCfg(itemId); }
    ItemConfig* getEquipCfg(ItemId itemId) const { return getCfg(itemId); }

    void updateItemData(const ItemRecord& record); // count 0 empties its place
    void clearPlace(int bagType, int pos);
    const EqstreData& getEqstreData(int slot) const; // what has been made of it
    std::map<int, bool>& getEquipChangeList() { return _equipChanges; } // worn slots to redraw; whoever has takes them out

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
    struct Comparison { EquipState state = EquipState::None; double gain = 0; };
    Comparison checkEquipState(const ItemData& item) const;
    bool isBetterEquip(const ItemData& item) const { return checkEquipState(item).state == EquipState::Better; }
    ItemData* getChangeTargetEquipData(const ItemData& item) const; // the worn piece that it would replace
    static double power(const std::vector<ItemAttr>& attrs);
    static double equipPower(const ItemData& item);

    // What the popup of things got lists.
    struct GotItem { Ref<ItemData> itemData; int addCount = 0; int reason = 0; };
    std::vector<GotItem>& getNeedtoShowItems() { return _toShow; }
    void pushNeedtoShowItem(GotItem item) { _toShow.push_back(std::move(item)); }

private:
    void onGCBagDataRsp(const GCBagDataRsp& all);
    void onGCItemChangeNotify(const GCItemChangeNotify& change);
    void onGCBagSortRsp(const GCBagSortRsp& sorted);
    void onGCSplitItemRsp(const GCSplitItemRsp& split);
    void onGCMoveItemDepotRsp(const GCMoveItemDepotRsp& moved);
    void onGCDressEquipRsp(const GCDressEquipRsp& dressed);
    void onGCUndressEquipRsp(const GCUndressEquipRsp& undressed);

    std::map<int, ItemMap> _items; // by container
    std::map<int, bool> _equipChanges;
    std::map<int, EqstreData> _eqstre;
    std::vector<GotItem> _toShow;
    bool _canBag = false;
};

} // namespace zk
