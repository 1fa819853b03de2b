#pragma once
#include "core/Processable.h"
#include "events/Forge.h"
#include "tables/Compound.h"

#include <optional>

namespace zk {

// What the player can make out of what he holds.
class CompoundManager : public Disposable {
public:
    struct Formula {
        int id = 0;
        const FormulaConfig* cfg = nullptr;
    };
    const std::map<int, std::string>& getFormulaMenu() const; // pages by number
    std::vector<int> getFormulaMenuByIndex(int page) const;   // their categories
    std::string getTypeName(int type) const;
    std::vector<Formula> getFormulas(int type) const;            // of a category
    int getMaxCompoundCount(const FormulaConfig& formula) const; // money aside

    // What a formula takes once. Pieces that can be traded go first.
    struct Material {
        ItemId itemId = 0;
        std::int64_t needed = 0, held = 0;
        bool isEnough = false, usesBound = false;
    };
    std::vector<Material> getMaterials(const FormulaConfig& formula) const;
    // Flying equipment among it may have been worked on, which is lost then.
    struct Loss {
        bool levels = false, washing = false;
    };
    Loss getLoss(const FormulaConfig& formula) const;

    // Equipment out of equipment: its tabs, and the recipes for a slot by stars, step and career.
    std::vector<EquipMenuConfig*> getEquipMenuCfg() const;
    using Recipes = std::map<int, std::map<int, std::map<int, int>>>;
    const Recipes& getEquipsByPos(int slot) const;
    EquipCompoundConfig* getEquipCfgByIndex(int recipe) const; // nothing for an unknown one
    static constexpr int FewestPieces = 3;                     // that a recipe takes
    bool isPieceOf(const EquipCompoundConfig& recipe, const ItemData& piece) const;
    bool canCompoundEquip(int recipe) const;

    // The formula that is to show next: its category, and its place there.
    void setOpenData(std::optional<CompoundItemEvent> data) { _openData = std::move(data); }
    const std::optional<CompoundItemEvent>& getOpenData() const { return _openData; }

    bool canCompound(int page) const;
    void updateComoundRedWid() const; // tells it of each page
    static constexpr int Icon = 165;  // of the main screen, with a dot while some equipment can be made
    bool checkCanCompoundEquiptWidget(bool isGet = false, int redType = 0);

private:
    std::optional<CompoundItemEvent> _openData;
    mutable std::map<int, Recipes> _recipes; // by slot
};

} // namespace zk
