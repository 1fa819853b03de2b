/*
 * Answers from the recipe tables and the bag what can be made, what it would take and what would
 * be lost by it. The bag is counted anew for each question, so the two methods that tell the red
 * dots have to run again after the bag changes. Formulas count through heldOf, which leaves out
 * flying equipment with fairy attributes, while equipment recipes match single pieces by id and
 * stars. Only the index of equipment recipes is kept, built on first use.
 */
#include "state/item/CompoundManager.h"

#include "core/EventManager.h"
#include "core/InGame.h"
#include "core/RedPointManager.h"
#include "core/Tables.h"
#include "protocol/ObjType.h"
#include "state/item/BagManager.h"
#include "state/item/EquipManager.h"
#include "state/player/FuncManager.h"

#include <algorithm>

namespace zk {

ZK_IN_GAME(11, [] { the<CompoundManager>().checkCanCompoundEquiptWidget(); })

static constexpr int MostAtOnce = 100000, EquipFunction = 308;

// Flying equipment with fairy attributes is no material.
static bool isMaterial(const ItemData& item) {
    return !ObjType::isFlyEquip(item.getItemId()) || item.getFairyAttrList().empty();
}
static std::int64_t heldOf(ItemId itemId, int bind = -1) {
    // getLoss applies the same filter, so what is counted as a material and what is warned about
    // stay in agreement.
    return the<BagManager>().find(itemId, bind, &isMaterial).count;
}

const std::map<int, std::string>& CompoundManager::getFormulaMenu() const {
    static const std::map<int, std::string> pages{{1, "宝石"}, {2, "材料"}};
    return pages;
}

std::vector<int> CompoundManager::getFormulaMenuByIndex(int page) const {
    std::vector<int> types;
    // The tens of a category's number are its page: 23 / 10 gives page 2. canCompound relies on
    // the same numbering.
    for (const auto& [type, cfg] : require<FormulaTypeConfig>())
        if (type.number / 10 == page) types.push_back(int(type.number));
    return types;
}

std::string CompoundManager::getTypeName(int type) const {
    const FormulaTypeConfig* cfg = require<FormulaTypeConfig>().find(type);
    return cfg ? cfg->name : std::string();
}

std::vector<CompoundManager::Formula> CompoundManager::getFormulas(int type) const {
    std::vector<Formula> formulas;
    for (const auto& [id, cfg] : require<FormulaConfig>())
        if (cfg.type == type) formulas.push_back({int(id.number), &cfg});
    return formulas;
}

int CompoundManager::getMaxCompoundCount(const FormulaConfig& formula) const {
    std::int64_t most = MostAtOnce;
    // The scarcest cost decides: 7 held at 3 each and 10 held at 2 each give min(2, 5) = 2. Costs
    // of 0 are skipped, which also avoids dividing by zero; a formula without any other cost stays
    // at MostAtOnce.
    for (const ItemCount& cost : formula.costItem)
        if (cost.count > 0) most = std::min(most, heldOf(cost.itemId) / cost.count);
    return int(most);
}

std::vector<CompoundManager::Material> CompoundManager::getMaterials(const FormulaConfig& formula) const {
    std::vector<Material> materials;
    // An item may be listed more than once, so each line has to start where the earlier ones
    // stopped.
    std::map<ItemId, std::int64_t> taken; // by those before it
    for (const auto& [itemId, count] : formula.costItem) {
        std::int64_t held = heldOf(itemId), free = heldOf(itemId, 1), before = taken[itemId];
        std::int64_t after = taken[itemId] += count;
        // Bound pieces are used once the running total passes the free ones, provided that earlier
        // lines left a bound one over. With 5 held, 3 of them free, and two lines of 2, the first
        // reaches 2 and uses none; the second reaches 4, which is still enough but takes a bound
        // one.
        materials.push_back({itemId, count, held, after <= held, after > free && held > std::max(free, before)});
    }
    return materials;
}

CompoundManager::Loss CompoundManager::getLoss(const FormulaConfig& formula) const {
    Loss loss;
    for (const auto& [pos, item] : the<BagManager>().getBagItems()) {
        // Every piece in the bag that could be taken is looked at, not just as many as the formula
        // needs, so a flag means that a loss is possible.
        bool isTaken = std::ranges::any_of(formula.costItem,
                                           [&item](const ItemCount& cost) { return cost.itemId == item->getItemId(); });
        if (!isTaken || !ObjType::isFlyEquip(item->getItemId()) || !isMaterial(*item)) continue;
        loss.levels |= item->getLevel() > 0;
        loss.washing |= !item->getLevelAttrList().empty();
    }
    return loss;
}

std::vector<EquipMenuConfig*> CompoundManager::getEquipMenuCfg() const { return rowsOf<EquipMenuConfig>(); }

const CompoundManager::Recipes& CompoundManager::getEquipsByPos(int slot) const {
    // The index is filled once for all slots. Of two recipes with the same slot, stars, step and
    // career, the later one in the table replaces the earlier.
    if (_recipes.empty())
        for (const auto& [recipe, cfg] : require<EquipCompoundConfig>()) {
            ItemId made = cfg.targetEquip.itemId;
            _recipes[BagManager::getEquipPos(made)][cfg.targetEquip.star][BagManager::getEquipLevel(made)]
                    [BagManager::getEquipCareer(made)] = int(recipe.number);
        }
    // A slot without recipes gets an empty entry here, so the reference is valid for it too.
    return _recipes[slot];
}

EquipCompoundConfig* CompoundManager::getEquipCfgByIndex(int recipe) const {
    return require<EquipCompoundConfig>().find(recipe);
}

bool CompoundManager::isPieceOf(const EquipCompoundConfig& recipe, const ItemData& piece) const {
    // The stars must match exactly; a piece with more of them doesn't count.
    return piece.getItemId() == recipe.sourceEquip.itemId &&
           the<EquipManager>().getEquipStar(piece) == recipe.sourceEquip.star;
}

bool CompoundManager::canCompoundEquip(int recipe) const {
    const EquipCompoundConfig* cfg = getEquipCfgByIndex(recipe);
    auto isHeld = [](const ItemCount& cost) { return the<BagManager>().getItemCount(cost.itemId) >= cost.count; };
    if (!cfg || !std::ranges::all_of(cfg->costItems, isHeld)) return false;
    // Counts places in the bag that hold a fitting piece, and needs three of them on top of the
    // other costs.
    return std::ranges::count_if(the<BagManager>().getBagEquips(),
                                 [&](const auto& piece) { return isPieceOf(*cfg, *piece.second); }) >= FewestPieces;
}

bool CompoundManager::checkCanCompoundEquiptWidget(bool, int) {
    // While the function is closed the recipes aren't searched at all. The icon is marked either
    // way, so its dot also goes out when nothing can be made any more.
    bool can = the<FuncManager>().getFuncState(EquipFunction) &&
               std::ranges::any_of(require<EquipCompoundConfig>(),
                                   [this](const auto& recipe) { return canCompoundEquip(int(recipe.first.number)); });
    the<RedPointManager>().markIcon(Icon, can);
    return can;
}

bool CompoundManager::canCompound(int page) const {
    return std::ranges::any_of(require<FormulaConfig>(), [&](const auto& row) {
        return row.second.type / 10 == page && getMaxCompoundCount(row.second) > 0;
    });
}

// Pages where nothing can be made are told as well, so that their dots go out.
void CompoundManager::updateComoundRedWid() const {
    for (const auto& [page, name] : getFormulaMenu())
        the<EventManager>().dispatchEvent(EventName::COMPOUND_REDWID_EVENT, CompoundRedEvent{page, canCompound(page)});
}

} // namespace zk
