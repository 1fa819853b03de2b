/*
 * Lets the player choose a formula from a tree, shows its materials, product and price, and sends
 * the order to make it. Tabs, taps, events and a formula stored in CompoundManager lead to
 * _formula, from which showFormula() rebuilds the right side. The button runs through
 * onCompound(), onChecked() and, if something would be lost, a warning before compound() sends the
 * request. Answers bring a message and a sound, while item changes refresh tree and formula a
 * little later. _page, the tree and _formula have to agree, so a change of page rebuilds the tree.
 */
#include "module/modules/CompoundModule/CompoundPanel.h"

#include "core/Language.h"
#include "core/SchedulerCaller.h"
#include "core/Spending.h"
#include "core/Tables.h"
#include "engine/AudioManager.h"
#include "engine/Button.h"
#include "engine/CheckBox.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "events/Guide.h"
#include "module/common/choice/SetNumbBar.h"
#include "module/common/choice/TabRow.h"
#include "module/common/item/ItemCell.h"
#include "module/manager/AlertManager.h"
#include "module/manager/GameUtilMoney.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/CompoundModule/CompoundTreeNode.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "protocol/RoleProp.h"
#include "state/item/BagManager.h"
#include "state/people/ChatManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {

ZK_SPENDS(CGCompoundItemAllReq, GCCompoundItemAllRsp)

ZK_PAGE(CompoundPanel)

using namespace Palette;

namespace {

constexpr Size Menu{316, 560}, Tree{300, 440}, Anvil{728, 560}, Category{292, 60}, Entry{280, 50}, PageTab{145, 51};
constexpr float MenuX = -372, TableX = 166;
// A formula shows at most four materials, one for each of these places, two on either side of the
// product.
constexpr Point Product{0, 76}, Slots[] = {{-230, 170}, {230, 170}, {-230, -30}, {230, -30}};
constexpr int Done = 2014, Failed = 2015;
constexpr int EquipmentPage = 3;
constexpr int ClickPause = 1000; // another formula may show as soon as this one can be made no more

// Shared by the call that starts the delayed refresh and the one in onUnload() that cancels it.
constexpr std::string_view ItemsTimer = "CompoundPanel_items";

// Each formula's entry in the tree carries this; categories are made without it, so their data
// must not be read as an EntryData.
struct EntryData {
    int id = 0; // of the formula
    ZK_FIELDS(id)
};

} // namespace

CompoundPanel::CompoundPanel(Node* container) : BasePage(container) {
    addMenu();
    addTable();
}

void CompoundPanel::registerAll(bool isRegister) {
    registerCmd(&CompoundPanel::onGCItemChangeNotify, isRegister);
    registerCmd(&CompoundPanel::onGCCompoundItemRsp, isRegister);
    registerCmd(&CompoundPanel::onGCCompoundItemAllRsp, isRegister);
    addEvent(EventName::COMPOUND_PANEL_SELECT_PAGE, &CompoundPanel::selectType, isRegister);
    addEvent(EventName::COMPOUND_PANEL_SELECT_ITEM, &CompoundPanel::select, isRegister);
    addEvent(EventName::COMPOUND_PANEL_ON_COMPOUND_ONE, &CompoundPanel::onCompound, isRegister);
    addEvent(EventName::COMPOUND_PANEL_ON_SURE_COMPOUND_ONE, &CompoundPanel::onSure, isRegister);
    addEvent(EventName::COMPOUND_REDWID_EVENT, &CompoundPanel::onRed, isRegister);
}

void CompoundPanel::addMenu() {
    auto* menu = _root->add<Node>()->pos(MenuX, 0);
    menu->add<Sprite9>("#common2plist/tongyong_toudi1.png", Menu);
    std::vector<std::string> pages;
    // showMenu() takes the number of the tapped tab as the page, so the keys of this menu have to
    // run 1, 2, 3 in order.
    for (const auto& [page, name] : the<CompoundManager>().getFormulaMenu()) pages.push_back(name);
    _pageTabs = menu->add<TabRow>(pages, PageTab, Callback<void(int)>{this, &CompoundPanel::showMenu});
    _pageTabs->pos(-Menu.width / 2 + 10, 246);
    _tree = menu->add<UITree>(Tree)->onSelect({this, &CompoundPanel::onNode});
    _tree->anchor(.5f, .5f)->pos(0, -6);
    auto onFilter = [this](bool on, CheckBox*) {
        _onlyPossible = on;
        // The filter only hides or shows entries, so the nodes stay and the tree needn't be built
        // again.
        updateTree();
    };
    menu->add<CheckBox>("#common2plist/tongyong_gouxuankuang.png", "#common2plist/tongyong_gouxuan.png",
                        "仅显示可合成的选项", 18.f)
        ->labelColor(COLOR_NEW_5)
        ->onChange({this, onFilter})
        ->name("checkBtn")
        ->pos(-110, -252);
}

void CompoundPanel::addTable() {
    _table = _root->add<Node>()->pos(TableX, 0);
    _table->add<Sprite9>("image/duanzao_ditu.png", Anvil);
    _table->add<Label>("当前可合成数量：", 18, COLOR_Q_9)->anchor(1, .5f)->pos(-70, -130);
    // It hangs on _table and not on _shown, so it outlives the rebuilds by showFormula() and its
    // pause between clicks isn't lost with them.
    _table->add<Button>(UIUtil::YELLOW_FLOWER, "合 成")
        ->size(170, 58)
        ->pos(0, -234)
        ->clickInterval(ClickPause)
        ->onTap({this, &CompoundPanel::onCompound});
}

void CompoundPanel::load(const Data& loadData) {
    BasePage::load(loadData);
    // Has to be read before showMenu(), which can get to select() by way of selectPossible(), and
    // select() clears the stored place.
    auto asked = the<CompoundManager>().getOpenData();
    // Only the first load picks a page; later ones keep the page the player was on.
    if (!_page) showMenu(1);
    if (asked) select(*asked);
    else selectPossible();
    the<CompoundManager>().updateComoundRedWid();
}

void CompoundPanel::onUnload() {
    // A refresh that still waits would otherwise run on a panel that has been unloaded.
    the<SchedulerCaller>().removeCaller(ItemsTimer);
    BasePage::onUnload();
}

// ---- the tree

void CompoundPanel::showMenu(int page) {
    _page = page;
    _pageTabs->select(page);
    // Without this, selectPossible() would hold on to a formula of the page just left, as long as
    // that one can be made.
    _formula = {};
    buildTree();
    selectPossible();
}

void CompoundPanel::buildTree() {
    auto& compound = the<CompoundManager>();
    // Walks a copy of the list, because removeNode() changes the tree's own while the loop runs.
    for (const Ref<TreeNode>& node : std::vector(_tree->getChildNodes())) _tree->removeNode(node.get());
    // These are plain pointers to the nodes just removed, so they must go before anything walks
    // them again.
    _categories.clear();
    for (int type : compound.getFormulaMenuByIndex(_page)) {
        auto* category = new CompoundTreeNode(Category, compound.getTypeName(type));
        _tree->appendNode(category);
        for (const auto& [id, cfg] : compound.getFormulas(type))
            category->appendNode(new CompoundTreeChildNode(Entry, cfg->name, Data(EntryData{id})));
        category->setSelectedHandler({this, &CompoundPanel::onCategory});
        _categories.push_back(category);
    }
    _tree->closeOtherNodes();
    updateTree();
}

// What can be made has changed, or the filter has.
void CompoundPanel::updateTree() {
    for (CompoundTreeNode* category : _categories) {
        bool isPossible = false;
        for (const Ref<TreeNode>& node : category->getChildNodes()) {
            auto* row = static_cast<CompoundTreeChildNode*>(node.get());
            const FormulaConfig* formula = require<FormulaConfig>().find(row->getTreeData<EntryData>().id);
            // An id that the table doesn't know counts as impossible, with 0.
            row->setCanCount(formula ? the<CompoundManager>().getMaxCompoundCount(*formula) : 0);
            // One formula that can be made is enough to mark the whole category.
            isPossible |= row->getCanCompoundFla();
        }
        category->setShowInCanCompoud(_onlyPossible);
        category->showCanCompoundIcon(isPossible);
    }
    _tree->layout();
}

// Opens the category of the formula that shows, and brings it into sight.
void CompoundPanel::markFormula() {
    for (CompoundTreeNode* category : _categories)
        for (const Ref<TreeNode>& node : category->getChildNodes()) {
            // Ids tell the formulas apart here, so with no match on this page nothing is opened or
            // scrolled.
            if (node->getTreeData<EntryData>().id != _formula.id) continue;
            category->toSelectedNode(static_cast<CompoundTreeChildNode*>(node.get()));
            _tree->openChildNodes(category);
            _tree->scroll({0, -category->y() - node->y() - Tree.height})->clampScroll();
        }
}

// One that opens comes to the top of the view, with its formulas below it.
void CompoundPanel::onCategory(TreeNode* category) {
    // Read before the change, so it means that this tap opens the category. Closing one scrolls
    // back to 0 instead.
    bool opens = !category->isViewChildren();
    if (opens) _tree->openChildNodes(category);
    else category->viewChildNodes(false);
    _tree->layout();
    _tree->scroll({0, opens ? -category->y() - category->height() : 0})->clampScroll();
}

void CompoundPanel::onNode(TreeNode* node) {
    // Layer 0 holds the categories, which carry no formula and have their own handler.
    if (node->getNodeLayer() == 0) return;
    int id = node->getTreeData<EntryData>().id;
    // Another tap on the chosen formula must not rebuild the table, as that would reset the count
    // the player has set.
    if (id == _formula.id) return;
    _formula = {id, require<FormulaConfig>().find(id)};
    showFormula();
}

void CompoundPanel::selectPossible() {
    auto& compound = the<CompoundManager>();
    // Still redraws, since the amounts held may have changed though the choice has not. If this
    // formula can't be made, the first possible one of the page follows, and failing that the
    // first formula of the first type.
    if (_formula.cfg && compound.getMaxCompoundCount(*_formula.cfg) > 0) return showFormula();
    std::vector<int> types = compound.getFormulaMenuByIndex(_page);
    for (int type : types) {
        auto formulas = compound.getFormulas(type);
        auto possible = std::ranges::find_if(
            formulas, [&](const auto& formula) { return compound.getMaxCompoundCount(*formula.cfg) > 0; });
        // Places count from 1 in a CompoundItemEvent, so a formula found at index 2 is sent on as
        // place 3.
        if (possible != formulas.end()) return select({type, int(possible - formulas.begin()) + 1});
    }
    if (!types.empty()) selectType(types.front());
}

void CompoundPanel::select(const CompoundItemEvent& place) {
    // The stored place has served its purpose; left there, it would win again at the next load().
    the<CompoundManager>().setOpenData({});
    auto formulas = the<CompoundManager>().getFormulas(place.first);
    // Places run from 1 to the number of formulas of the type. Outside that, the choice and the
    // table stay as they were.
    if (place.second < 1 || place.second > int(formulas.size())) return;
    _formula = formulas[std::size_t(place.second) - 1];
    // The tens of the type give its page: type 23 belongs to page 2. This sets the page itself
    // rather than through showMenu(), which would drop the formula just chosen and look for
    // another.
    if (_page != place.first / 10) {
        _page = place.first / 10;
        _pageTabs->select(_page);
        buildTree();
    }
    markFormula();
    showFormula();
}

void CompoundPanel::onRed(const CompoundRedEvent& red) { _pageTabs->red(red.fType, red.state); }

// ---- the formula

void CompoundPanel::showFormula() {
    if (_shown) _shown->remove();
    _shown = _table->add<Node>();
    // Cleared before the return below, so that without a formula no old bar is left for
    // onCompound() to read.
    _count = {};
    if (!_formula.cfg) return;
    const FormulaConfig& cfg = *_formula.cfg;
    const ItemConfig* product = the<BagManager>().getCfg(cfg.result.itemId);
    auto materials = the<CompoundManager>().getMaterials(cfg);
    // One bound material makes the product bound, and in the cell a bind of 0 means bound.
    bool isBound = std::ranges::any_of(materials, &CompoundManager::Material::usesBound);
    _shown->add<ItemCell>(cfg.result.itemId, ItemCellParam{.count = cfg.result.count, .bind = isBound ? 0 : 1})
        ->anchor(.5f, .5f)
        ->scale(1.2f)
        ->pos(Product);
    // Without a configuration the cell still stands, just with no name under it.
    if (product)
        _shown->add<Label>(product->name, 20, GameUtil::getQualityRGB(product->quality, 3))->pos(0, Product.y - 66);
    for (int i = 0; i < int(std::size(Slots)); ++i) {
        // Places beyond the last material get an empty cell marked as not open, so the four always
        // stand.
        if (i < int(materials.size())) addMaterial(materials[std::size_t(i)], i);
        else _shown->add<ItemCell>()->anchor(.5f, .5f)->setItemData(nullptr)->setNotOpen()->pos(Slots[i]);
    }
    int most = the<CompoundManager>().getMaxCompoundCount(cfg);
    // Starts at the most that can be made. If that is 0 the bar stays at 0, and onCompound() asks
    // for a count instead of sending an order.
    _count =
        _shown->add<SetNumbBar>(SetNumbOptions{.minCount = 0, .maxCount = most, .initCount = most, .keybord = true});
    _count->pos(34, -130);
    _shown->add<Button>(UIUtil::BLUE, L("popTips_zuida"), 18.f)
        ->size(84, 38)
        ->pos(204, -130)
        ->onTap({this, [this, most] { _count->setCurCount(most); }});
    // The price comes last because a formula that costs nothing ends here; whatever is added below
    // would be missing for it.
    if (cfg.costTael <= 0) return;
    // Compares with the price of a single compound, which is also what the label shows.
    bool enough = GameUtil::getTaelCount() >= cfg.costTael;
    _shown->add<Label>("每次消耗：", 18, COLOR_Q_9)->anchor(1, .5f)->pos(-70, -180);
    _shown->add<Sprite>(GameUtil::getPropIcon(RoleProp::tael))->size(28, 28)->pos(-44, -180);
    _shown->add<Label>(std::to_string(cfg.costTael), 20, enough ? COLOR_NEW_12 : COLOR_NEW_14)
        ->anchor(0, .5f)
        ->pos(-24, -180);
}

void CompoundPanel::addMaterial(const CompoundManager::Material& material, int index) {
    auto* slot = _shown->add<Node>()->pos(Slots[index]);
    slot->add<ItemCell>(material.itemId, ItemCellParam{.bind = material.usesBound ? 0 : 1})->anchor(.5f, .5f);
    // Held comes before needed: 3 in the bag with 5 needed reads 3/5, in the colour for too few.
    slot->add<Label>(std::to_string(material.held) + "/" + std::to_string(material.needed), 18,
                     material.isEnough ? COLOR_NEW_10 : COLOR_NEW_14)
        ->pos(0, -52);
    if (const ItemConfig* item = the<BagManager>().getCfg(material.itemId))
        slot->add<Label>(item->name, 16, GameUtil::getQualityRGB(item->quality, 3))->pos(0, -74);
}

void CompoundPanel::onCompound() {
    the<EventManager>().dispatchEvent(EventName::BUTTON_CLICK_EVENT, std::string("CompoundOneBtn"));
    // The checks go from formula to materials to count to money, and the first that fails gives
    // its tip and ends the attempt.
    if (!_formula.cfg) return the<TipsWordManager>().showKey("CompoundProcessor_select_caiLiao");
    const ItemConfig* missing = nullptr;
    for (const auto& material : the<CompoundManager>().getMaterials(*_formula.cfg))
        if (!material.isEnough) missing = the<BagManager>().getCfg(material.itemId);
    if (missing)
        return the<TipsWordManager>().showWord("#e8edf2您的" + GameUtil::getQualityRGBString(missing->quality, 2) +
                                               missing->name + "#e8edf2不足!");
    if (!_count || _count->count() < 1) return the<TipsWordManager>().showWord("请选择合成数量");
    GameUtil::checkCoinEnough({.coinType = RoleProp::tael,
                               .needCount = _formula.cfg->costTael,
                               .finishHandler = {this, &CompoundPanel::onChecked}});
}

void CompoundPanel::onChecked(AlertMode answer) {
    // The answer may come later than the tap, so the bar is checked again before it is read.
    if (answer != AlertMode::YES || !_count) return;
    int count = int(_count->count());
    std::string text = warning();
    if (text.empty()) return compound(count);
    // Keeps the count that was set when the question came up, even if a refresh replaces the bar
    // before the answer.
    auto onAnswer = [this, count](AlertMode sure) {
        if (sure == AlertMode::YES) compound(count);
    };
    the<AlertManager>().showAlert({.alertType = AlertType::COMPOUND_MODULE_CLICK_BUTTON,
                                   .content = text,
                                   .finishHandler = {this, onAnswer},
                                   .yesLabel = L("CompoundProcessor_yes"),
                                   .noLabel = L("CompoundProcessor_no"),
                                   .size = {440, 240}});
}

std::string CompoundPanel::warning() const {
    // Each part adds a line of its own, and an empty text tells onChecked() to go on without
    // asking.
    auto [levels, washing] = the<CompoundManager>().getLoss(*_formula.cfg);
    int career = BagManager::getEquipCareer(_formula.cfg->result.itemId);
    // Career 0 suits everybody, and pages other than that of equipment aren't checked. An item for
    // career 2 warns a player of career 1.
    bool fits = _page != EquipmentPage || !career || career == the<RoleManager>().getProp(RoleProp::career);
    return (levels ? L("compoundPanel_flyforge_tips") + "\n" : "") +
           (washing ? L("compoundPanel_flywash_tips") + "\n" : "") +
           (fits ? "" : L("compoundPanel_career_tips") + "\n");
}

void CompoundPanel::onSure() {
    // Answers the open alert in the player's place, which runs the same handler as his own tap;
    // with no such alert nothing happens.
    if (UIAlert* asking = the<AlertManager>().getAlert(AlertType::COMPOUND_MODULE_CLICK_BUTTON))
        asking->answer(AlertMode::YES);
}

void CompoundPanel::compound(int count) {
    the<EventManager>().dispatchEvent(EventName::BUTTON_CLICK_EVENT, std::string("CompoundOneBtnSure"));
    request(CGCompoundItemAllReq{.formulaId = _formula.id, .flag = 0, .count = count});
}

// One compound changes several things at once.
void CompoundPanel::onGCItemChangeNotify(const GCItemChangeNotify&) {
    auto update = [this] {
        updateTree();
        showFormula();
        the<CompoundManager>().updateComoundRedWid();
    };
    // Put off on a named timer rather than done at once, so that tree, formula and red marks are
    // worked out after the changes have come in.
    the<SchedulerCaller>().addCaller(ItemsTimer, {this, update}, 1, 0);
}

void CompoundPanel::showResult(bool isDone, const std::string& text) {
    the<TipsWordManager>().showWord(isDone ? text : L("CompoundProcessor_lianZhiShiBai"));
    the<AudioManager>().playAudio(isDone ? Done : Failed);
    the<ChatManager>().writeSysLog(isDone ? "compoundSucc" : "compoundFail");
}

void CompoundPanel::onGCCompoundItemRsp(const GCCompoundItemRsp& answer) {
    // Success is read from the number made: 0 counts as a failure, with its own text, sound and
    // log entry.
    showResult(answer.num > 0, L("CompoundProcessor_lianZhiChengGong", answer.itemName, answer.num));
}

void CompoundPanel::onGCCompoundItemAllRsp(const GCCompoundItemAllRsp& answer) {
    showResult(answer.trueNum > 0, L("CompoundProcessor_lianZhiWanCheng", answer.trueNum));
    // Stays on this formula while it can still be made, and otherwise moves on to the next choice.
    selectPossible();
}

} // namespace zk
