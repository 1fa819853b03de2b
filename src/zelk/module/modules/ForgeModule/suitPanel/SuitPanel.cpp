/*
 * Shows the worn pieces that can be forged into a suit, and forges the chosen one for the chosen
 * type. showType sets _type and fills the list; onSelect then draws the piece, its cost and the
 * suit's attributes. checkEquipCanSuitByType is the single judge behind row texts, red marks and
 * the forge button, with 0 for a piece that can be forged now. A server answer or a red-mark event
 * leads to refresh, which redraws everything from the managers.
 */
#include "module/modules/ForgeModule/suitPanel/SuitPanel.h"

#include "base/Format.h"
#include "core/Language.h"
#include "core/Spending.h"
#include "core/Tables.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/RichText.h"
#include "engine/ScrollView.h"
#include "engine/Sprite.h"
#include "events/Forge.h"
#include "module/common/choice/TabRow.h"
#include "module/common/item/ItemCell.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/ForgeModule/WornList.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/item/BagManager.h"
#include "state/item/EquipManager.h"
#include "state/item/ForgeManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {

ZK_SPENDS(CGEquipSuiltReq, GCEquipSuiltRsp)

ZK_PAGE(SuitPanel)

using namespace Palette;

namespace {

constexpr Size Anvil{728, 560}, Attributes{330, 440}, Words{306, 380}, TypeTab{145, 51};
constexpr float ListX = -372, AnvilX = 166, PieceX = -188, AttributesX = 182, TypesX = -352;
// Indexed by type - 1, as the names are.
constexpr const char* Conditions[] = {"需要5阶橙色1星", "需要地煞2星"};

// Types count from 1 and the list from 0, so type 1 reads entry 0. A type of 0 would reach outside
// the list.
std::string nameOf(int type) { return ForgeManager::getSuitfontNameList()[std::size_t(type) - 1]; }

} // namespace

SuitPanel::SuitPanel(Node* container) : BasePage(container) {
    _list = _root->add<WornList>(
        "当前身上装备", [this](Node* row, const ItemData& piece) { fillPiece(row, piece); },
        Callback<void(int)>{this, [this](int) { onSelect(); }});
    _list->pos(ListX, 0);
    // Reads _type when asked, so the marks follow the chosen tab without being set again.
    _list->setRed([this](int slot) {
        const ItemData* piece = the<BagManager>().getEquipByPos(slot);
        return piece && the<ForgeManager>().checkEquipCanSuitByType(*piece, _type) == 0;
    });
    _anvil = _root->add<Node>()->pos(AnvilX, 0);
    _anvil->add<Sprite9>("image/duanzao_ditu.png", Anvil);
    std::vector<std::string> types{nameOf(ForgeManager::Earth) + "套装", nameOf(ForgeManager::Heaven) + "套装"};
    _types = _anvil->add<TabRow>(types, TypeTab, Callback<void(int)>{this, &SuitPanel::showType});
    _cell = _anvil->add<ItemCell>()->anchor(.5f, .5f)->scale(1.2f)->pos(PieceX, 90);
    _name = _anvil->add<Label>("装备名字", 20.f, COLOR_NEW_12)->pos(PieceX, 24);
    // The first material stands under the piece at x = -188, the second to its left at -284, the
    // third to its right at -92.
    for (std::size_t i = 0; i < _materials.size(); ++i)
        _materials[i] = _anvil->add<ItemCell>()->anchor(.5f, .5f)->pos(PieceX + std::array{0.f, -96.f, 96.f}[i], -64);
    _anvil->add<Button>(UIUtil::YELLOW_FLOWER, "套装锻造")
        ->size(170, 58)
        ->pos(PieceX, -170)
        ->onTap({this, &SuitPanel::onForge});
    _anvil->add<Label>(L("suit_tips"), 16.f, COLOR_9)->pos(0, -256);
    _anvil->add<Sprite9>("#common2plist/tongyong_toudi1.png", Attributes)->pos(AttributesX, -14);
    _title = _anvil->add<Label>("", 18.f, GameUtil::getQualityRGB(5, 2))->pos(AttributesX, 182);
    _attributes = _anvil->add<ScrollView>(Words)->anchor(.5f, .5f)->pos(AttributesX, -36);
}

void SuitPanel::registerAll(bool isRegister) {
    registerCmd(&SuitPanel::onGCEquipSuiltRsp, isRegister);
    addEvent(EventName::FORGE_MODULE_CHECK_RED_WIDGET, &SuitPanel::refresh, isRegister);
}

// Whoever has the second type everywhere no longer needs the first.
void SuitPanel::load(const Data& loadData) {
    BasePage::load(loadData);
    bool isDone = std::ranges::all_of(require<SuitSlotConfig>(), [](const auto& slot) {
        return the<BagManager>().getEqstreData(int(slot.first.number)).suitType >= ForgeManager::Heaven;
    });
    _types->tab(ForgeManager::Earth)->visible(!isDone);
    // With the first tab hidden, the row is shifted so that the second takes its place. If that
    // tab's x is 217.5, the row goes to -352 - 217.5 + 72.5 = -497, and the tab lands at -279.5,
    // half a tab's width right of -352.
    _types->pos(isDone ? TypesX - _types->tab(ForgeManager::Heaven)->x() + TypeTab.width / 2 : TypesX, 240);
    showType(isDone ? ForgeManager::Heaven : ForgeManager::Earth);
}

void SuitPanel::showType(int type) {
    // Must be set before the list is shown, because isListed, the row texts and the red marks all
    // read it.
    _type = type;
    _types->select(type);
    std::vector<int> slots;
    // Goes through the groups, so pieces of one group stand together in the list. Empty slots are
    // left out.
    for (const auto& [group, members] : ForgeManager::getSuitGroups())
        for (int slot : members)
            if (const ItemData* piece = the<BagManager>().getEquipByPos(slot); piece && isListed(*piece))
                slots.push_back(slot);
    _list->show(std::move(slots));
}

// A group that has the second type everywhere is gone from the list of the first.
bool SuitPanel::isListed(const ItemData& piece) const {
    if (_type == ForgeManager::Heaven) return true;
    auto groups = ForgeManager::getSuitGroups();
    // The piece's place must have a row in the slot table, as the result of find is used
    // unchecked.
    const auto& group = groups[require<SuitSlotConfig>().find(piece.getPos())->group];
    return !std::ranges::all_of(
        group, [](int slot) { return the<BagManager>().getEqstreData(slot).suitType == ForgeManager::Heaven; });
}

void SuitPanel::fillPiece(Node* row, const ItemData& piece) {
    // A piece short of materials alone gets no text here, like one that is ready; the grey
    // material cells tell of the shortage.
    int why = the<ForgeManager>().checkEquipCanSuitByType(piece, _type);
    std::string text;
    if (why == ForgeManager::Forged) text = L("suit_fail_str1");
    else if (why && why != ForgeManager::FewMaterials) text = Conditions[_type - 1];
    row->add<Label>(text, 18.f, why == ForgeManager::Forged ? COLOR_Q_3 : COLOR_Q_6)->anchor(0, .5f)->pos(94, 30);
}

// ---- the chosen piece

void SuitPanel::refresh() {
    _list->refresh();
    // Called directly as well, since materials and suit data may have changed while the same piece
    // stays chosen.
    onSelect();
}

void SuitPanel::onSelect() {
    // Null when nothing is chosen. The cell is then emptied and the name goes back to its
    // placeholder.
    ItemData* piece = _list->piece();
    _cell->setItemData(piece);
    _name->text(piece ? the<EquipManager>().getEquipName(*piece) : "装备名字");
    if (piece) _name->color(GameUtil::getQualityRGB(GameUtil::getConfigQuality(piece->getItemId()), 3));
    // Marks both tabs, and looks at everything worn rather than the listed pieces, so the tab not
    // in view shows its mark too.
    for (int type : {ForgeManager::Earth, ForgeManager::Heaven})
        _types->red(type, std::ranges::any_of(the<BagManager>().getEquips(), [type](const auto& worn) {
                        return the<ForgeManager>().checkEquipCanSuitByType(*worn.second, type) == 0;
                    }));
    showMaterials();
    showAttributes();
}

void SuitPanel::showMaterials() {
    std::vector<ItemCount> cost;
    // Without a piece the cost stays empty, and every material cell is shown as not open.
    if (_list->piece()) cost = the<ForgeManager>().getSuitCost(*_list->piece(), _type);
    for (std::size_t i = 0; i < _materials.size(); ++i) {
        // The cells are reused, so the icon and the grey of the previous piece are cleared before
        // anything new is set.
        _materials[i]->setItemData(nullptr)->setColourGray(false);
        if (i >= cost.size()) {
            _materials[i]->setNotOpen();
            continue;
        }
        bool enough = the<BagManager>().getItemCount(cost[i].itemId) >= cost[i].count;
        _materials[i]->initForIcon(cost[i].itemId, {.count = cost[i].count, .bind = 1})->setColourGray(!enough);
    }
}

void SuitPanel::showAttributes() {
    _attributes->content()->removeChildren();
    const ItemData* piece = _list->piece();
    int step = piece ? BagManager::getEquipLevel(piece->getItemId()) : 0;
    // Without a piece this is an empty step, which tests false below and leaves title and text
    // blank.
    auto suit = piece ? the<ForgeManager>().getSuitStepDataByPos(piece->getPos(), step) : ForgeManager::SuitStep();
    if (!suit) return void(_title->text(""));
    // Counts with >=, so a slot forged to the second type counts for the first as well.
    auto active =
        std::ranges::count_if(suit.actPosStepMap, [this](const auto& slot) { return slot.second.suitType >= _type; });
    _title->text(format("【%s】%s套装(%s/%s)", nameOf(_type), ForgeManager::getSuitName(suit.suitStep, suit.suitIndex),
                        active, suit.posList.size()));
    // Describes the step the suit stands at. If the chosen piece is of a higher step, a second
    // block follows: a suit at 5 and a piece at 7 give the blocks for 5 and 7.
    std::string text = blockOf(suit.suitStep);
    if (step > suit.suitStep)
        text += format("\n#bd5400【%s】%s套装\n", nameOf(_type), ForgeManager::getSuitName(step, suit.suitIndex)) +
                blockOf(step);
    _attributes->content()->add<RichText>(text, 18)->wrap(Words.width)->lineSpacing(5)->anchor(0, 1);
    _attributes->show(_list->selected(), _type);
}

std::string SuitPanel::blockOf(int step) const {
    // Fetched again for the given step, since showAttributes asks for two different ones.
    auto suit = the<ForgeManager>().getSuitStepDataByPos(_list->selected(), step);
    std::string text = std::string(COLOR_Q_5_STR) + "激活部位：";
    for (int slot : suit.posList) {
        auto found = suit.actPosStepMap.find(slot);
        // A slot lights up only if it reaches both the step and the type; a high step of the lower
        // type is not enough.
        bool isActive =
            found != suit.actPosStepMap.end() && found->second.suitStep >= step && found->second.suitType >= _type;
        // Puts a dot before every slot but the first.
        text += (slot == suit.posList.front() ? "" : ".") + std::string(isActive ? COLOR_Q_3_STR : COLOR_Q_6_STR) +
                L("equipPos_" + std::to_string(slot));
    }
    text += "\n" + std::string(COLOR_Q_5_STR) + "激活等阶：" + COLOR_Q_3_STR + std::to_string(step) + "\n";
    for (const ItemAttr& attr : ForgeManager::getSuitAttrs(step, suit.suitIndex, _type))
        text += "    " + std::string(COLOR_Q_5_STR) + GameUtil::getAttrNameByKey(attr.key) + COLOR_Q_3_STR + "+" +
                the<RoleManager>().getAttrValue(attr.key, attr.value) + "\n";
    return text;
}

void SuitPanel::onForge() {
    const ItemData* piece = _list->piece();
    if (!piece) return;
    // The reason doubles as the end of the tip's key: a result of 3 shows suit_fail_str3. The
    // request goes out for 0 alone.
    if (int why = the<ForgeManager>().checkEquipCanSuitByType(*piece, _type))
        the<TipsWordManager>().showKey("suit_fail_str" + std::to_string(why));
    else request(CGEquipSuiltReq{piece->getPos(), _type});
}

} // namespace zk
