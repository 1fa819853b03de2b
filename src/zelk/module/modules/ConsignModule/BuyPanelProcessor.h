#pragma once
#include "state/shop/ConsignManager.h"

#include <functional>

namespace zk {

// Finds goods on the market: by category, or by what a piece of equipment is to be like.
class BuyPanelProcessor : public Object {
public:
    struct SubType {
        std::int64_t key = 0; // part of an item's id, or a category of the table
        std::string name{};
    };
    struct Type {
        std::string name{};
        ConsignManager::SelectType selectType = ConsignManager::SELECT_OTHER_TYPE;
        std::int64_t objType = 0; // as the keys of its parts
        std::vector<SubType> stypelist{};
    };
    enum Condition { equipType, career, equipQuality, equipLevel, peerless1, peerless2, peerless3, ConditionCount };

    BuyPanelProcessor();

    // ---- categories
    const std::vector<Type>& getConsignTypeDataList() const { return _types; }
    int getCurTag() const { return _tag; } // from 1
    const Type& setCurTag(int tag);
    const Type& current() const { return _types[std::size_t(_tag - 1)]; }

    // ---- what is listed
    const ConsignManager::Items& getCanShowConsignItems() const { return _items; }
    void showNothing() {
        find([](const ConsignItem&) { return false; });
    }
    void showCollected() { find({}); }
    void showConsignItems(ItemId code, bool isQuick); // by the parts of their ids; all conditions count unless isQuick
    void showConsignItemsOther(int key);              // of a category
    void findAgain();                                 // among what is on sale now
    bool isAsce() const { return _isAscending; }
    void setAsce(bool to) { _isAscending = to, sort(); } // the cheapest first

    // ---- the search for equipment: places in its menus, from 1
    static const std::vector<int>&
    getMenu(Condition condition); // values; those of equipType are places in the bag's body
    static std::string nameOf(Condition condition, int value);
    int getCondition(Condition condition) const { return _conditions[condition]; }
    void setCondition(Condition condition, int index) { _conditions[condition] = index; }
    void restConditions() { std::ranges::fill(_conditions, 1); }
    void doSearch();

private:
    using Fits = std::function<bool(const ConsignItem& item)>;
    void find(Fits fits);
    void sort();
    int valueOf(Condition condition) const;
    static bool fits(const ItemRecord& item, ItemId code, bool isQuick);

    std::vector<Type> _types;
    int _tag = 1;
    ConsignManager::Items _items;
    Fits _fits; // none while he looks at what he has collected
    int _conditions[ConditionCount];
    bool _isAscending = true;
};

} // namespace zk
