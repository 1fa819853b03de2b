/*
 * Makes a piece of equipment out of several others, in stages: tab, category by star, step, slot,
 * then the recipe with its cells. The place on the right shows one panel at a time, and newPanel()
 * replaces it along with any open picker. _tab, _star, _step and _recipe record how far the player
 * has come, while _pieces holds what he has put in; a change to the pieces redraws the whole
 * recipe. The order goes from onCompound(), with a question if a piece is bound, to onAnswer(),
 * and the reply empties the cells.
 */
#include "module/modules/CompoundModule/EquipCompoundPanel.h"

#include "base/Format.h"
#include "core/Language.h"
#include "core/Spending.h"
#include "engine/AudioManager.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "loaddata/CopyHall.h"
#include "loaddata/Equip.h"
#include "module/ModuleManager.h"
#include "module/common/GameUtilNodes.h"
#include "module/common/NodeUtil.h"
#include "module/common/NpcTips.h"
#include "module/common/choice/PiecePicker.h"
#include "module/common/choice/TabRow.h"
#include "module/common/item/ItemCell.h"
#include "module/manager/AlertManager.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/CompoundModule/CompoundTreeNode.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/item/BagManager.h"
#include "state/item/CompoundManager.h"
#include "state/item/EquipManager.h"

#include <algorithm>

namespace zk {

ZK_SPENDS(CGEquipCoumpReq, GCEquipCoumpRsp)

ZK_PAGE(EquipCompoundPanel)

using namespace Palette;

namespace {

constexpr Size Menu{316, 500}, Tree{296, 484}, Panel{728, 500}, Category{288, 60}, Entry{276, 50}, Tab{145, 51};
constexpr float MenuX = -372, PanelX = 166, BelowTabs = -30;
constexpr std::size_t FewestPieces = CompoundManager::FewestPieces;
constexpr int Done = 2014, Failed = 2015;

// The two kinds of recipes.
struct Layout {
    int pieces, costs;
    bool canAddAll; // and the more pieces, the better
};
constexpr Layout Layouts[] = {{5, 1, true}, {3, 2, false}};
// The comparison serves as the index: panelType 2 gives the second layout, with three pieces and
// two costs, and any other value the first.
const Layout& layoutOf(const EquipMenuConfig& tab) { return Layouts[tab.panelType == 2]; }

constexpr float CellStep = 112, PiecesY = -8, CostsY = -114, ButtonsY = -208;
constexpr Point Product{0, 168};

// Carried by categories and entries alike, so onNode() can read it from either and tell them apart
// by the step.
struct StepData {
    int star = 0, step = 0; // step 0 for a category
    ZK_FIELDS(star, step)
};

std::string slotName(ItemId piece) { return L("equipPos_" + std::to_string(BagManager::getEquipPos(piece))); }

} // namespace

EquipCompoundPanel::EquipCompoundPanel(Node* container)
    : BasePage(container), _menu(the<CompoundManager>().getEquipMenuCfg()) {
    std::vector<std::string> tabs;
    for (const EquipMenuConfig* menu : _menu) tabs.push_back(menu->name);
    // The row counts its tabs from 1 and _menu from 0.
    auto onTab = [this](int tab) { onTabClicked(std::size_t(tab) - 1); };
    _tabs = _root->add<TabRow>(tabs, Tab, Callback<void(int)>{this, onTab})->pos(-530, 254);
    _root->add<Sprite9>("#common2plist/tongyong_toudi1.png", Menu)->pos(MenuX, BelowTabs);
    _tree = _root->add<UITree>(Tree, true, false)->onSelect({this, &EquipCompoundPanel::onNode});
    _tree->anchor(.5f, .5f)->pos(MenuX, BelowTabs);
    _place = _root->add<Node>()->pos(PanelX, BelowTabs);
}

void EquipCompoundPanel::registerAll(bool isRegister) {
    registerCmd(&EquipCompoundPanel::onGCEquipCoumpRsp, isRegister);
    registerCmd(&EquipCompoundPanel::onGCItemChangeNotify, isRegister);
}

void EquipCompoundPanel::load(const Data& loadData) {
    BasePage::load(loadData);
    // Starts over at the first tab with each load. With an empty menu nothing is built, since
    // buildTree() needs an entry at _tab.
    if (!_menu.empty()) onTabClicked(0);
}

void EquipCompoundPanel::hidePage() {
    if (_picker) _picker->remove();
    BasePage::hidePage();
}

// ---- the way to a recipe

void EquipCompoundPanel::onTabClicked(std::size_t tab) {
    _tab = tab;
    // Forgets the choice made under the old tab, so that a category with the same star here counts
    // as newly chosen.
    _star = 0;
    _tabs->select(int(tab) + 1);
    buildTree();
    showBlank();
}

// Recipes of the tab's own career come first; a slot may have one that serves another or all.
std::map<int, EquipCompoundPanel::Slots> EquipCompoundPanel::getStepMenu(const EquipMenuConfig& tab, int star) const {
    std::map<int, Slots> steps;
    for (int slot : tab.position) {
        // Nested by star, then step, then career, down to the recipe's id. The result turns this
        // round into step, then slot, so a step can list its slots.
        const auto& byStar = the<CompoundManager>().getEquipsByPos(slot);
        auto own = byStar.find(star);
        // A slot with no recipe for this star is simply left out.
        if (own == byStar.end()) continue;
        for (const auto& [step, careers] : own->second)
            for (int career : {tab.careerType, 1, 2})
                if (auto recipe = careers.find(career); recipe != careers.end()) {
                    steps[step][slot] = recipe->second;
                    break;
                }
    }
    return steps;
}

void EquipCompoundPanel::buildTree() {
    // The list is copied because removing nodes changes the one being walked.
    for (const Ref<TreeNode>& node : std::vector(_tree->getChildNodes())) _tree->removeNode(node.get());
    const EquipMenuConfig& tab = *_menu[_tab];
    // Names and stars belong together by index, so whatever one list has beyond the other is
    // dropped.
    for (std::size_t i = 0; i < std::min(tab.menuName.size(), tab.menuStar.size()); ++i) {
        int star = tab.menuStar[i];
        auto* category = new CompoundTreeNode(Category, tab.menuName[i], Data(StepData{star}));
        _tree->appendNode(category);
        for (const auto& [step, slots] : getStepMenu(tab, star))
            category->appendNode(
                new CompoundTreeChildNode(Entry, std::to_string(step) + "阶装备", Data(StepData{star, step})));
    }
    _tree->closeOtherNodes();
    _tree->layout();
    // Comes after the entries are in, as the marks are put on these very nodes.
    showRed();
}

// The same question is asked at three levels: a tab is red if any of its stars has something to
// make, a category if any step has, and an entry if any slot has. Tabs look at the whole menu, the
// tree just at the open tab.
void EquipCompoundPanel::showRed() {
    auto canMake = [](const auto& slot) { return the<CompoundManager>().canCompoundEquip(slot.second); };
    auto canMakeAny = [&](const auto& step) { return std::ranges::any_of(step.second, canMake); };
    for (std::size_t i = 0; i < _menu.size(); ++i)
        _tabs->red(int(i) + 1, std::ranges::any_of(_menu[i]->menuStar, [&](int star) {
                       return std::ranges::any_of(getStepMenu(*_menu[i], star), canMakeAny);
                   }));
    for (const Ref<TreeNode>& node : _tree->getChildNodes()) {
        // A copy of its own, so looking up a missing step below adds an empty one, which gives no
        // mark.
        std::map<int, Slots> steps = getStepMenu(*_menu[_tab], node->getTreeData<StepData>().star);
        if (auto* category = dynamic_cast<CompoundTreeNode*>(node.get()))
            category->showCanCompoundIcon(std::ranges::any_of(steps, canMakeAny));
        for (const Ref<TreeNode>& entry : node->getChildNodes())
            UIUtil::updateObjRedWid(entry->button(),
                                    std::ranges::any_of(steps[entry->getTreeData<StepData>().step], canMake));
    }
}

void EquipCompoundPanel::onNode(TreeNode* node) {
    const auto& [star, step] = node->getTreeData<StepData>();
    if (!step && star == _star) { // it is open already, and its chosen step stays marked
        for (const Ref<TreeNode>& entry : node->getChildNodes())
            if (entry->getTreeData<StepData>().step == _step) _tree->toSelectedNode(entry.get());
        return;
    }
    // Both are set first, because onShowEquipSelectClicked() reads them to find its slots.
    _star = star;
    _step = step;
    if (step) onShowEquipSelectClicked();
    else showBlank();
}

Node* EquipCompoundPanel::newPanel(std::string_view ground) {
    // The picker hangs on the panel that is about to go, so it is removed first. The pointer
    // returned is good until the next call, which removes that panel too.
    if (_picker) _picker->remove();
    if (_shown) _shown->remove();
    _shown = _place->add<Node>();
    _shown->add<Sprite9>(ground, Panel);
    return _shown.get();
}

void EquipCompoundPanel::showBlank() {
    // The recipe and the pieces go together, since the pieces were chosen to fit that recipe.
    _recipe = nullptr;
    _pieces.clear();
    newPanel("#common2plist/tongyong_toudi1.png")->add<NpcTips>("点击左侧需要合成的装备", NpcTipsOptions{.scale = .8f});
}

void EquipCompoundPanel::onShowEquipSelectClicked() {
    constexpr Size Box{216, 124};
    constexpr int Columns = 3;
    _recipe = nullptr;
    _pieces.clear();
    Node* panel = newPanel("#common2plist/tongyong_toudi1.png");
    panel->add<Label>("请选择需要合成的部位", 20, COLOR_NEW_6)->pos(0, Panel.height / 2 - 28);
    int place = 0;
    // Kept in a variable because the loop below walks a map inside it. A step that isn't there
    // yields no boxes.
    std::map<int, Slots> steps = getStepMenu(*_menu[_tab], _star);
    for (const auto& [slot, recipe] : steps[_step]) {
        const EquipCompoundConfig* cfg = the<CompoundManager>().getEquipCfgByIndex(recipe);
        // Skipped before the place is counted, so a recipe without a configuration leaves no hole
        // in the grid.
        if (!cfg) continue;
        // Places fill rows of three from the left, starting at -228, 126. Place 4 falls in column
        // 1 of row 1, which is 0, -8.
        Point at{(float(place % Columns) - 1) * (Box.width + 12), 126 - float(place / Columns) * (Box.height + 10)};
        ++place;
        auto* box = panel->add<Button>(
            ButtonImages{"#common2plist/cm_but_lan_normal.png", "#common2plist/cm_but_lan_pressed.png"});
        // The id is copied into the handler, since the map it comes from is gone when the player
        // taps.
        box->size(Box)->pos(at)->onTap({this, [this, recipe = recipe] { onEquipPosClicked(recipe); }});
        auto* icon = box->add<ItemCell>(cfg->targetEquip.itemId, ItemCellParam{.bind = 1, .notShowDetail = true});
        // Takes no touches itself, so that a tap on the icon reaches the box.
        icon->setStars(_star)->anchor(.5f, .5f)->touchable(false)->pos(Box.width / 2, Box.height / 2 + 14);
        box->add<Label>(L("equipPos_" + std::to_string(slot)), 18, COLOR_NEW_5)->pos(Box.width / 2, 18);
        UIUtil::updateObjRedWid(box, the<CompoundManager>().canCompoundEquip(recipe));
    }
}

void EquipCompoundPanel::onEquipPosClicked(int recipe) {
    // The id is kept beside the configuration, because the order to the server names the recipe by
    // it.
    _recipeId = recipe;
    _recipe = the<CompoundManager>().getEquipCfgByIndex(recipe);
    // Pieces put in for one recipe need not fit the next, so each starts empty.
    _pieces.clear();
    showRecipe();
}

// ---- the recipe

void EquipCompoundPanel::showRecipe() {
    const Layout& layout = layoutOf(*_menu[_tab]);
    Node* panel = newPanel("image/duanzao_ditu.png");
    panel->add<Button>(UIUtil::HELP)->pos(330, 216)->onTap({this, &EquipCompoundPanel::onRule});
    panel->add<Button>(UIUtil::BLUE, "选择部位")
        ->size(170, 58)
        ->pos(layout.canAddAll ? -200 : -105, ButtonsY)
        ->onTap({this, [this] { onShowEquipSelectClicked(); }});
    if (layout.canAddAll)
        panel->add<Button>(UIUtil::BLUE, "一键添加")
            ->size(170, 58)
            ->pos(0, ButtonsY)
            ->onTap({this, &EquipCompoundPanel::onAddAll});
    auto* make = panel->add<Button>(UIUtil::YELLOW_FLOWER, "合 成")->size(170, 58);
    make->pos(layout.canAddAll ? 200 : 105, ButtonsY)->onTap({this, &EquipCompoundPanel::onCompound});
    // The same limit as in onCompound(), so the button looks ready just when a tap would go on.
    make->grey(_pieces.size() < FewestPieces, true);
    // With no configuration for the id the buttons still stand, so the player can go back to the
    // slots.
    if (!_recipe) return;

    bool isBound =
        std::ranges::any_of(_pieces, [](const Piece& in) { return !in.item->getBind(); }); // so is the product
    Ref<ItemData> product =
        new ItemData(ItemRecord{.itemId = _recipe->targetEquip.itemId, .count = 1, .bind = isBound ? 0 : 1});
    auto* cell = panel->add<ItemCell>(product.get())->setStars(_recipe->targetEquip.star)->anchor(.5f, .5f);
    cell->scale(1.2f)->pos(Product)->onTap(
        {this, [this, product](const Ref<ItemData>&, ItemCell*) {
             ItemId made = _recipe->targetEquip.itemId;
             EquipTipsData tips{.itemData = product, .mode = 0};
             tips.fakeBestAttrInfo = {_recipe->targetEquip.star, the<EquipManager>().getBestAttrListById(made)};
             the<ModuleManager>().open(std::move(tips));
         }});
    if (const ItemConfig* cfg = the<EquipManager>().getEquipCfg(_recipe->targetEquip.itemId))
        panel->add<Label>(cfg->name, 20, GameUtil::getQualityRGB(cfg->quality, 3))->pos(Product.x, Product.y - 66);

    std::size_t count = _pieces.size();
    // The list holds the rate for one piece first, so three pieces read the third entry: 60 if it
    // runs 20, 40, 60. No pieces, or more than the list has, give 0.
    int rate = count < 1 || count > _recipe->succRate.size() ? 0 : _recipe->succRate[count - 1];
    panel->add<Label>("成功率", 18, COLOR_Q_9)->pos(200, Product.y + 24);
    // Three digits take more room, so 100% starts 12 further left.
    auto* digits = panel->add<Node>()->pos(rate >= 100 ? 168 : 180, Product.y - 10);
    GameUtil::numToPic(digits, std::to_string(rate) + "%", NumCol::HAOYOU);
    if (layout.canAddAll) panel->add<Label>("放入装备越多，成功率越高", 16, COLOR_9)->pos(0, 60);

    for (int i = 1; i <= layout.pieces; ++i)
        addMaterialCell(i, {(float(i) - float(layout.pieces + 1) / 2) * CellStep, PiecesY});
    addCostCells();
}

void EquipCompoundPanel::addMaterialCell(int number, Point at) {
    // Pieces are found by the number of their cell and not by their order, so taking one out
    // leaves its own cell empty and the others stay put.
    auto piece = std::ranges::find(_pieces, number, &Piece::cell);
    auto* cell = _shown->add<ItemCell>()->anchor(.5f, .5f)->pos(at);
    cell->setItemData(piece == _pieces.end() ? nullptr : piece->item.get());
    if (piece == _pieces.end()) cell->showAddSymbol({this, [this, number, at] { openPicker(number, at); }});
    else cell->setClickFunction({this, [this, number](const Ref<ItemData>&, ItemCell*) { takeOut(number); }});
}

// What is used up besides; grey is what he lacks.
void EquipCompoundPanel::addCostCells() {
    int places = layoutOf(*_menu[_tab]).costs, place = 0;
    auto add = [&](ItemId itemId, bool isMissing) {
        // Costs beyond the places of this layout aren't drawn; missingCosts() still counts them.
        if (place >= places) return;
        auto* cell = _shown->add<ItemCell>()->anchor(.5f, .5f);
        cell->pos((float(place++) - float(places - 1) / 2) * CellStep, CostsY);
        if (itemId) cell->initForIcon(itemId, {.bind = 1})->setColourGray(isMissing);
        cell->add<Sprite>("image/jineng_suo.png")->scale(.5f)->pos(ItemCell::WIDTH - 12, 14)->z(50);
    };
    for (const ItemCount& cost : _recipe->costItems)
        for (int i = 1; i <= std::min<std::int64_t>(cost.count, places); ++i)
            add(cost.itemId, the<BagManager>().getItemCount(cost.itemId) < i);
    while (place < places) add(0, false);
    // Remembers what this drawing was based on, for onGCItemChangeNotify() to compare with.
    _missing = missingCosts();
}

int EquipCompoundPanel::missingCosts() const {
    // Counts the kinds that fall short, not the units: lacking three of one material gives 1.
    return int(std::ranges::count_if(_recipe->costItems, [](const ItemCount& cost) {
        return the<BagManager>().getItemCount(cost.itemId) < cost.count;
    }));
}

bool EquipCompoundPanel::fits(const ItemData& piece) const {
    return the<CompoundManager>().isPieceOf(*_recipe, piece) &&
           std::ranges::none_of(_pieces, [&](const Piece& in) { return in.item->getPos() == piece.getPos(); });
}

void EquipCompoundPanel::openPicker(int cell, Point at) {
    if (_picker) _picker->remove();
    std::vector<Ref<ItemData>> candidates;
    for (const auto& [pos, piece] : the<BagManager>().getBagEquips())
        if (fits(*piece)) candidates.push_back(piece);
    auto onPick = [this, cell](const Ref<ItemData>& piece) {
        _pieces.push_back({cell, piece});
        // Redrawing goes through newPanel(), which also closes the picker.
        showRecipe();
    };
    _picker = _shown->add<PiecePicker>("点击选择装备", "", std::move(candidates),
                                       Callback<void(const Ref<ItemData>&)>{this, onPick});
    _picker->beside(at, Panel);
}

// Its tips offer to take it out again.
void EquipCompoundPanel::takeOut(int cell) {
    auto piece = std::ranges::find(_pieces, cell, &Piece::cell);
    if (piece == _pieces.end()) return;
    auto remove = [this, cell] {
        the<ModuleManager>().close(EquipTipsData::key);
        // Looks for the cell again rather than keeping the place found above, since the pieces may
        // have changed while the tips were open.
        std::erase_if(_pieces, [cell](const Piece& in) { return in.cell == cell; });
        showRecipe();
    };
    EquipTipsData tips{.itemData = piece->item, .mode = 0};
    tips.customBtnInfo.push_back({.name = "卸下", .func = {this, remove}});
    the<ModuleManager>().open(std::move(tips));
}

void EquipCompoundPanel::onAddAll() {
    if (!_recipe) return;
    // Emptied first, because fits() turns down whatever is already in and would pass over those
    // pieces.
    _pieces.clear();
    // Takes fitting pieces in the bag's order until the layout is full, and numbers their cells
    // from 1 without gaps.
    for (const auto& [pos, piece] : the<BagManager>().getBagEquips())
        if (int(_pieces.size()) < layoutOf(*_menu[_tab]).pieces && fits(*piece))
            _pieces.push_back({int(_pieces.size()) + 1, piece});
    if (_pieces.empty()) the<TipsWordManager>().showWord("没有符合条件的装备");
    showRecipe();
}

void EquipCompoundPanel::onCompound() {
    if (!_recipe || _pieces.size() < FewestPieces) return;
    // With no bound piece there is nothing to ask, so it goes on as if the player had said yes.
    if (std::ranges::none_of(_pieces, [](const Piece& piece) { return piece.item->getBind() == 0; }))
        return onAnswer(AlertMode::YES);
    the<AlertManager>().showAlert({.alertType = "EquipCompoundPanelconfirmCompound",
                                   .content = L("equipcompound_bind_word"),
                                   .finishHandler = {this, &EquipCompoundPanel::onAnswer},
                                   .yesLabel = L("tips_sure")});
}

void EquipCompoundPanel::onAnswer(AlertMode answer) {
    // The number is checked again, because pieces can be taken out or used up between the question
    // and its answer.
    if (answer != AlertMode::YES || _pieces.size() < FewestPieces) return;
    CGEquipCoumpReq order{.index = _recipeId};
    // Names the pieces by their places in the bag, which tells the exact ones even among equal
    // items.
    for (const Piece& piece : _pieces) order.sourceEquipPos.push_back(piece.item->getPos());
    request(order);
}

void EquipCompoundPanel::onGCEquipCoumpRsp(const GCEquipCoumpRsp& answer) {
    the<TipsWordManager>().showWord(answer.successState ? "合成成功" : "合成失败");
    the<AudioManager>().playAudio(answer.successState ? Done : Failed);
    // The cells are emptied after a failure as well as a success, and this has to come before the
    // redraw.
    _pieces.clear();
    if (_recipe) showRecipe();
    showRed();
}

void EquipCompoundPanel::onGCItemChangeNotify(const GCItemChangeNotify&) {
    // Redraws just when the number of lacking kinds changes. A redraw closes an open picker, so
    // other changes in the bag leave the panel alone.
    if (_recipe && missingCosts() != _missing) showRecipe();
}

void EquipCompoundPanel::onRule() {
    if (!_recipe) return;
    ItemId material = _recipe->sourceEquip.itemId;
    int star = _recipe->sourceEquip.star;
    std::string career = GameUtil::getCareerName(_menu[_tab]->careerType);
    // The rule is put together from what the recipe takes in, not from what it makes. A source
    // with star 0 leaves out the words for the star.
    std::string rule = format("#4E60701.多件%s职业%s阶%s的%s%s装备可合成", career.empty() ? " " : career,
                              BagManager::getEquipLevel(material), star ? std::to_string(star) + "星" : "",
                              GameUtil::getQualityColorName(BagManager::getEquipQuality(material)), slotName(material));
    // The second rule belongs to the layout where more pieces raise the rate.
    if (layoutOf(*_menu[_tab]).canAddAll) rule += "\n2.合成有概率失败，放入的装备越多，成功率越高";
    the<ModuleManager>().openOrTell(CopyRuleData{.title = "装备合成规则", .rule = rule});
}

} // namespace zk
