#pragma once
#include "state/item/ItemData.h"

namespace zk {

// What a piece of equipment gives, section by section in the order in which its tips list them, and what that is worth
// in combat power.
struct EquipAttrs {
    enum Type : int { Base = 1, Extra = 3, Intensify, Gems, Refine, Wash, Fairy };
    struct Section {
        Type type = Base;
        std::vector<ItemAttr> attrs{};
        std::int64_t power = 0;
    };

    // `gives` is another piece from which it receives all that has been made of it.
    EquipAttrs(const ItemData& piece, bool worn, int wearerLevel, const ItemData* gives = nullptr);

    bool isFlying;
    int level = 0, intensifyLevel = 0, fairyGrade = 0;
    std::map<int, ItemId> gems{}; // by hole
    std::map<int, int> refined{}; // levels of attack, defence and life
    std::vector<ItemAttr> special{};
    std::vector<Section> sections{};
    std::int64_t power = 0;

    const Section* find(Type type) const;
    // How it compares with another piece: 1 better, -1 worse, 0 the same or nothing to compare. Without a type all in
    // all.
    int compare(const EquipAttrs& other, Type type) const;
    int compare(const EquipAttrs& other) const { return power == other.power ? 0 : power > other.power ? 1 : -1; }

private:
    void receive(const ItemData& piece, const ItemData& gives);
    void addFlying(const ItemData& piece, bool worn, const std::vector<ItemAttr>& washed);
    void addOrdinary(const ItemData& piece, bool worn, int wearerLevel);
    void add(Type type, std::vector<ItemAttr> attrs, bool worn);
    std::vector<ItemAttr> intensified(const ItemData& piece) const;
};

// A piece that nobody holds: what its record lacks comes from the tables.
Ref<ItemData> previewOfEquip(const ItemData& item);

} // namespace zk
