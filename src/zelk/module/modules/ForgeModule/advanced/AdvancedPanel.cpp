/*
 * Lets the player raise a worn piece by using up two others of the same item, and previews the
 * result. The state is the chosen slot and _chosen, which maps a cost cell to the piece put in it;
 * the nodes for slots, cells and attributes are thrown away and built again from these. A change
 * of slot goes through select, and a change of the pieces through showCells, which also renews the
 * attributes. The button asks for confirmation, the answer sends the request, and the server's
 * reply returns the page to no slot.
 */
#include "module/modules/ForgeModule/advanced/AdvancedPanel.h"

#include "base/Format.h"
#include "core/Language.h"
#include "core/Spending.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/Sprite.h"
#include "events/Forge.h"
#include "loaddata/Equip.h"
#include "module/ModuleManager.h"
#include "module/common/choice/PiecePicker.h"
#include "module/common/item/ItemCell.h"
#include "module/manager/AlertManager.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/ForgeModule/PageTab.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/item/BagManager.h"
#include "state/item/EquipManager.h"
#include "state/item/ForgeManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {

ZK_SPENDS(CGEquipAdvanceReq, GCEquipAdvanceRsp)

ZK_PAGE(AdvancedPanel)

using namespace Palette;

namespace {

// The order here is the order of the rows, from the top.
constexpr int Slots[] = {GameDef::SHOUZHUO, GameDef::RING, GameDef::TREASURE};
constexpr Size Panel{316, 560}, Row{300, 100}, Anvil{728, 560}, Box{300, 236};
constexpr float ListX = -372, AnvilX = 166, BoxX = 176, BoxY = -120;
constexpr float CellsY = 116, CostStep = 110;

constexpr int CostCells = 2;
constexpr Point Own{-220, CellsY + 40};
// Cells count from 1, as 0 would be the place of the worn piece itself: cell 1 stands at x = -220
// + 110 = -110 and cell 2 at 0.
Point costPlace(int cell) { return {Own.x + CostStep * float(cell), Own.y}; }

std::string slotName(int slot) { return L("equipPos_" + std::to_string(slot)); }

} // namespace

// Builds only what stays the same. Slots, cells and attributes come with the select in load, which
// needs _anvil, _tab and _button to be there.
AdvancedPanel::AdvancedPanel(Node* container) : BasePage(container) {
    auto* list = _root->add<Sprite9>("#common2plist/tongyong_toudi1.png", Panel)->pos(ListX, 0);
    list->add<Label>("可进阶装备", 20.f, COLOR_NEW_6)->pos(Panel.width / 2, Panel.height - 26);
    _anvil = _root->add<Node>()->pos(AnvilX, 0);
    _anvil->add<Sprite9>("image/duanzao_ditu.png", Anvil);
    _tab = _anvil->add<PageTab>("进阶", ForgeManager::type_advance);
    _anvil->add<Label>("进阶预览", 18.f, COLOR_Q_9)->pos(220, CellsY - 28);
    _anvil->add<Sprite>("image/kuafuzhenba_jiantou.png")->pos(112, CellsY + 40);
    _anvil->add<Label>("已装备", 18.f, COLOR_NEW_10)->pos(-220, CellsY - 20);
    _button = _anvil->add<Button>(UIUtil::YELLOW_FLOWER, "进 阶")
                  ->size(170, 58)
                  ->pos(0, 40)
                  ->onTap({this, &AdvancedPanel::onAdvance});
    _anvil->add<Label>("装备进阶后星级以消耗品星级最低为准", 16.f, COLOR_9)->pos(0, -256);
}

void AdvancedPanel::registerAll(bool isRegister) {
    registerCmd(&AdvancedPanel::onGCEquipAdvanceRsp, isRegister);
    addEvent(EventName::FORGE_MODULE_CHECK_RED_WIDGET, &AdvancedPanel::updateRed, isRegister);
}

void AdvancedPanel::load(const Data& loadData) {
    BasePage::load(loadData);
    select(0);
}

void AdvancedPanel::showPage() {
    BasePage::showPage();
    // Pieces put in before the page was hidden are still in _chosen, so they are checked again.
    dropGone();
}

void AdvancedPanel::hidePage() {
    // Only the picker goes; the slot and the pieces already put in are kept.
    if (_picker) _picker->remove();
    BasePage::hidePage();
}

ItemData* AdvancedPanel::worn() const { return the<BagManager>().getEquipByPos(_slot); }
const EquipAdvanceConfig* AdvancedPanel::way() const {
    // Null both when nothing is worn in the slot and when the worn piece can't be advanced. Where
    // this isn't null, worn() isn't either, and the code below relies on that.
    return worn() ? the<ForgeManager>().getAdvanceCfg(worn()->getItemId()) : nullptr;
}

// ---- the slots

void AdvancedPanel::showSlots() {
    // The old rows go as a whole, because the disabled button and the dots are set only when a row
    // is built.
    if (_slots) _slots->remove();
    _slots = _root->add<Node>()->pos(ListX, 0);
    for (int i = 0; i < int(std::size(Slots)); ++i) addSlot(i);
}

void AdvancedPanel::addSlot(int index) {
    int slot = Slots[index];
    ItemData* piece = the<BagManager>().getEquipByPos(slot);
    // A piece without an advance entry is treated like an empty slot: the row shows a closed cell
    // and tells what kind of piece would do.
    bool canRise = piece && the<ForgeManager>().getAdvanceCfg(piece->getItemId());
    // Rows are 106 apart, so they stand at 120, 14 and -92.
    auto* row = _slots->add<Node>()->pos(-Row.width / 2, 120 - float(index) * (Row.height + 6));
    auto* button =
        row->add<Button>(ButtonImages{"#common2plist/cm_but_lan_normal.png", "#common2plist/cm_but_lan_pressed.png"});
    button->size(Row)->pos(Row.width / 2, Row.height / 2)->enabled(slot != _slot);
    button->onTap({this, [this, slot] { select(slot); }});
    auto* cell = row->add<ItemCell>(canRise ? piece : nullptr)->touchable(false)->scale(.9f)->pos(10, 14);
    if (!canRise) cell->setItemData(nullptr)->setNotOpen();
    // A piece of level 6 is announced as able to reach 7. Without a suitable piece the row names
    // fixed requirements, level 6 and orange.
    int step = canRise ? BagManager::getEquipLevel(piece->getItemId()) + 1 : 6;
    std::string quality =
        canRise ? GameUtil::getQualityColorName(BagManager::getEquipQuality(piece->getItemId())) : "橙色";
    std::string first =
        canRise ? "#a8118d" + the<EquipManager>().getEquipName(*piece) : "#106f20装备部位：" + slotName(slot);
    std::string second = canRise ? format("#4E6070可进阶%s阶#9a4c13%s#4E6070%s", step, quality, slotName(slot))
                                 : format("#4E6070%s阶#9a4c13%s#4E6070%s可进阶", step, quality, slotName(slot));
    row->add<RichText>(first, 18)->anchor(0, .5f)->pos(94, 66);
    row->add<RichText>(second, 16)->anchor(0, .5f)->pos(94, 34);
    // The red state for this page holds slots, so each row can look itself up.
    bool isRed = the<ForgeManager>().getRedRedState(ForgeManager::type_advance).contains(slot);
    UIUtil::updateObjRedWid(button, isRed, Point{134, 34});
}

void AdvancedPanel::updateRed() {
    // The event's page number isn't taken, so the rows are renewed whichever page it was for.
    showSlots();
    _tab->updateRed();
    dropGone();
}

void AdvancedPanel::select(int slot) {
    // An open picker offers pieces for the former slot, and a pick from it would land in the new
    // one's cells.
    if (_picker) _picker->remove();
    _slot = slot;
    // The pieces put in had to match the former slot's item. They and the slot must be set before
    // the two calls below, which draw from them.
    _chosen.clear();
    showSlots();
    showCells();
}

// ---- what goes in and comes out

void AdvancedPanel::showCells() {
    const EquipAdvanceConfig* cfg = way();
    if (_cells) _cells->remove();
    _cells = _anvil->add<Node>();
    auto* target = _cells->add<ItemCell>()->anchor(.5f, .5f)->scale(1.2f)->pos(-Own.x, Own.y);
    auto* own = _cells->add<ItemCell>()->anchor(.5f, .5f)->tipsOptions({.hideBtn = true})->pos(Own);
    // The target is drawn from the configuration alone, as no such piece exists yet; the other
    // cell shows the worn piece itself.
    if (cfg) {
        target->initForIcon(cfg->tarEquip, {.bind = 1});
        own->setItemData(worn());
    } else
        for (ItemCell* cell : {target, own}) cell->setItemData(nullptr)->setNotOpen();
    for (int cell = 1; cell <= CostCells; ++cell) addCost(cell);
    // Grey until both cost cells are filled.
    _button->grey(int(_chosen.size()) < CostCells, true);
    // The preview names the lowest star, which changes with each piece put in or taken out.
    showAttributes();
}

// Chosen pieces may have been smelted on another page.
void AdvancedPanel::dropGone() {
    auto isGone = [](const auto& chosen) {
        // The objects are compared and not just the positions, so a different piece that has moved
        // into the same position counts as gone.
        return the<BagManager>().getBagDataByPos(chosen.second->getPos()) != chosen.second.get();
    };
    // The cells are drawn again only if something was erased.
    if (std::erase_if(_chosen, isGone)) showCells();
}

void AdvancedPanel::addCost(int cell) {
    auto* place = _cells->add<ItemCell>()->anchor(.5f, .5f)->pos(costPlace(cell));
    auto chosen = _chosen.find(cell);
    // A cell is in one of three states: closed while there is nothing to advance, empty with a
    // sign that opens the picker, or filled, where a tap leads to takeOut.
    place->setItemData(chosen == _chosen.end() ? nullptr : chosen->second.get());
    if (!way()) place->setNotOpen();
    else if (chosen == _chosen.end()) place->showAddSymbol({this, [this, cell] { openPicker(cell); }});
    else place->setClickFunction({this, [this, cell](const Ref<ItemData>&, ItemCell*) { takeOut(cell); }});
}

int AdvancedPanel::lowestStar() const {
    auto& equips = the<EquipManager>();
    // The worn piece counts as well: with 3 stars on it and 2 and 3 on the chosen ones, the result
    // is 2. With nothing worn it is 0.
    int stars = worn() ? equips.getEquipStar(*worn()) : 0;
    for (const auto& [cell, piece] : _chosen) stars = std::min(stars, equips.getEquipStar(*piece));
    return stars;
}

void AdvancedPanel::showAttributes() {
    if (_attributes) _attributes->remove();
    _attributes = _anvil->add<Node>();
    const EquipAdvanceConfig* cfg = way();
    if (!cfg) {
        // Null lists stand for no piece at all and give dashes; an empty list gives a blank
        // heading instead.
        addAttributes(-BoxX, "进阶前", nullptr, nullptr, false);
        addAttributes(BoxX, "进阶后", nullptr, nullptr, true);
        return;
    }
    const ItemConfig *now = the<EquipManager>().getEquipCfg(worn()->getItemId()),
                     *then = the<EquipManager>().getEquipCfg(cfg->tarEquip);
    // These lists are locals whose addresses are handed on, so addAttributes must use them up
    // before it returns and not keep them.
    std::vector<ItemAttr> base = worn()->getBaseAttrList(), none,
                          best = the<EquipManager>().getBestAttrListById(cfg->tarEquip);
    // A piece that brings no base attributes of its own shows those of its configuration.
    if (base.empty() && now) base = now->attr;
    addAttributes(-BoxX, "进阶前", &base, &worn()->getExtraAttrList(), false);
    addAttributes(BoxX, "进阶后", then ? &then->attr : &none, &best, true);
}

void AdvancedPanel::addAttributes(float x, std::string_view title, const std::vector<ItemAttr>* base,
                                  const std::vector<ItemAttr>* best, bool isPreview) {
    auto* box = _attributes->add<Sprite9>("#common2plist/tongyong_toudi1.png", Box)->pos(x, BoxY);
    box->add<Label>(title, 20, COLOR_NEW_6)->pos(Box.width / 2, Box.height - 22);
    // Lines run downwards from 236 - 46 = 190, and add moves y by 22 after each, so the second
    // stands at 168. A blank heading takes up its line too.
    float y = Box.height - 46;
    auto add = [&](std::string_view text, Color color) {
        box->add<RichText>(text, 16, color)->anchor(0, .5f)->pos(14, y);
        y -= 22;
    };
    int stars = lowestStar();
    // Only the preview tells how many attributes are drawn at random, and only if there is at
    // least one star; 2 stars give 2.
    std::string random = isPreview && stars > 0 ? format("  随机%s项", stars) : "";
    add(!base ? "--" : base->empty() ? "" : "基础属性", COLOR_NEW_6);
    if (base)
        for (const ItemAttr& attr : *base)
            add("· " + GameUtil::getPropName(attr.key) + " : " + the<RoleManager>().getAttrValue(attr.key, attr.value),
                COLOR_NEW_5);
    add(!best ? "--" : best->empty() ? "" : "极品属性#da1a27" + random, COLOR_NEW_6);
    if (best)
        for (const ItemAttr& attr : *best)
            add("· " + std::string(isPreview ? "[推荐]" : "") + GameUtil::getPropAdd(attr), COLOR_Q_4);
}

void AdvancedPanel::openPicker(int cell) {
    if (_picker) _picker->remove();
    std::vector<Ref<ItemData>> pieces;
    // Only pieces with the same item id as the worn one are offered. There must be a worn piece
    // here, which holds because addCost offers the picker only where way() finds something.
    auto held = the<BagManager>().getBagIdItems();
    if (auto same = held.find(worn()->getItemId()); same != held.end())
        for (const auto& [pos, piece] : same->second) {
            // A piece already in one cell is left out, so that it can't be paid twice.
            bool isTaken = std::ranges::any_of(_chosen, [&](const auto& each) { return each.second == piece; });
            if (!isTaken) pieces.push_back(piece);
        }
    auto onPick = [this, cell](const Ref<ItemData>& piece) {
        _chosen[cell] = piece;
        showCells();
    };
    _picker = _anvil->add<PiecePicker>("点击选择装备", "", std::move(pieces),
                                       Callback<void(const Ref<ItemData>&)>{this, onPick});
    _picker->beside(costPlace(cell), Anvil);
}

// Its tips offer to take it out again.
void AdvancedPanel::takeOut(int cell) {
    auto remove = [this, cell] {
        // The tips show the piece that is being taken out, so they are closed along with it.
        the<ModuleManager>().close(EquipTipsData::key);
        _chosen.erase(cell);
        showCells();
    };
    // The cell is filled whenever this is called; on an empty one the index would insert a null
    // piece that counts as chosen.
    EquipTipsData tips{.itemData = _chosen[cell], .mode = 0};
    tips.customBtnInfo.push_back({.name = "卸下", .func = {this, remove}});
    the<ModuleManager>().openOrTell(std::move(tips));
}

void AdvancedPanel::onAdvance() {
    const EquipAdvanceConfig* cfg = way();
    // The button may be tapped too early, so the number is checked against the configuration
    // before anything is asked.
    if (!cfg || int(_chosen.size()) < cfg->bagCount) return;
    // The question gets an additional text if the worn piece belongs to a suit.
    std::string suit = worn()->getEqstreData().suitType > 0 ? L("equip_advance_confirmed_add") : "";
    the<AlertManager>().showAlert({.alertType = "equip_advance_confirmed",
                                   .content = L("equip_advance_confirmed", BagManager::getEquipLevel(cfg->tarEquip),
                                                lowestStar(), slotName(_slot), suit),
                                   .finishHandler = {this, &AdvancedPanel::onAnswer},
                                   .size = {450, 235},
                                   .clickMaskHandler = {this, [] {}}});
}

void AdvancedPanel::onAnswer(AlertMode answer) {
    // The worn piece may have changed while the question was open, so way() is looked up again.
    if (answer != AlertMode::YES || !way()) return;
    CGEquipAdvanceReq order{.pos = _slot};
    // The server gets positions and not the pieces, read at the moment of sending.
    for (const auto& [cell, piece] : _chosen) order.costPosList.push_back(piece->getPos());
    request(order);
}

void AdvancedPanel::onGCEquipAdvanceRsp(const GCEquipAdvanceRsp& answer) {
    if (answer.equip.bagType != GameDef::BAGTYPE_EQUIP) return; // a flying piece was enchanted
    the<TipsWordManager>().showWord("进阶成功");
    // The chosen pieces are used up now, so the slot and _chosen are cleared and the rows drawn
    // again with what is worn.
    select(0);
}

} // namespace zk
