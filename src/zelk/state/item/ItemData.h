#pragma once
#include "base/Object.h"
#include "protocol/Records.h"

#include <optional>

namespace zk {

// One item as the bag holds it, or a preview of one. An item with only an id is complete enough to be drawn and to open
// its tips.
class ItemData : public Object {
public:
    ItemData() = default;
    explicit ItemData(ItemId itemId) { setItemId(itemId); }
    explicit ItemData(ItemRecord record) : _record(std::move(record)) {}
    Ref<ItemData> copy() const; // with all its fields, so that a preview can change it

    ItemRecord* getItemData() { return _record ? &*_record : nullptr; } // nothing for an empty one
    const ItemRecord& record() const {
        static const ItemRecord none{};
        return _record ? *_record : none;
    }
    void setRecord(ItemRecord record) { _record = std::move(record); }

    ItemId getItemId() const { return record().itemId; }
    ItemSId getSId() const { return record().sId; }
    int getCount() const { return record().count; }
    int getBagType() const { return record().bagType; }
    int getPos() const { return record().pos; }
    int getBind() const { return record().bind; } // 0 bound, 1 free to trade
    std::int64_t getVanishTime() const { return record().vanishTime; }
    int getLevel() const { return record().level; }
    int getStepLevel() const { return record().stepLevel; }
    int getEquipLevel() const { return record().equipLevel; }
    std::int64_t getExp() const { return record().exp; }
    int getBlessing() const { return record().blessing; }
    const std::vector<ItemAttr>& getBaseAttrList() const { return record().baseAttrList; }
    const std::vector<ItemAttr>& getExtraAttrList() const { return record().extraAttrList; }
    const std::vector<ItemAttr>& getIntensifyAttrList() const { return record().intensifyAttrList; }
    const std::vector<ItemAttr>& getSpecialAttrList() const { return record().specialAttrList; }
    const std::vector<ItemAttr>& getFairyAttrList() const { return record().fairyAttrList; }
    const std::vector<ItemAttr>& getLevelAttrList() const { return record().levelAttrList; }
    const std::vector<ItemAttr>& getTmAttrList() const { return record().tmAttrList; }
    const std::map<int, int>& getBurnishMap() const { return record().burnishMap; }
    const std::map<int, ItemId>& getGemIdMap() const { return record().gemIdMap; }
    const EqstreData& getEqstreData() const { return _eqstreData; } // what has been made of its slot

    void setItemId(ItemId to) { edit().itemId = to; }
    void setBagType(int to) { edit().bagType = to; }
    void setVanishTime(std::int64_t to) { edit().vanishTime = to; }
    void setLevel(int to) { edit().level = to; }
    void setExp(std::int64_t to) { edit().exp = to; }
    void setBaseAttrList(std::vector<ItemAttr> to) { edit().baseAttrList = std::move(to); }
    void setExtraAttrList(std::vector<ItemAttr> to) { edit().extraAttrList = std::move(to); }
    void setIntensifyAttrList(std::vector<ItemAttr> to) { edit().intensifyAttrList = std::move(to); }
    void setSpecialAttrList(std::vector<ItemAttr> to) { edit().specialAttrList = std::move(to); }
    void setEqstreData(EqstreData to) { _eqstreData = std::move(to); }

    int growthCount = 0; // how often a preview of growth equipment has grown; of other equipment its stars

private:
    ItemRecord& edit() {
        if (!_record) _record.emplace();
        return *_record;
    }
    std::optional<ItemRecord> _record;
    EqstreData _eqstreData;
};

} // namespace zk
