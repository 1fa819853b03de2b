/*
 * Lists the pieces of equipment that one kind of forging can work on and reports which one is
 * chosen. update turns the pieces for the forge type and tab into places, pairs of bag type and
 * position, and a row looks its place up again when it is filled. A tap leads through onRow to
 * select, which marks the place and tells the others by events; washing asks in between. A window
 * beside the list can show a figure, which is closed on scrolling, on a change of tab and when the
 * page is hidden or disposed.
 */
#include "module/modules/ForgeModule/BagPanel.h"

#include "core/AlertMode.h"
#include "core/Language.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/Sprite.h"
#include "events/Guide.h"
#include "loaddata/Compound.h"
#include "loaddata/Main.h"
#include "module/ModuleManager.h"
#include "module/common/NpcTips.h"
#include "module/common/choice/TabRow.h"
#include "module/common/window/Window.h"
#include "module/modules/ForgeModule/PieceRow.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "protocol/ObjType.h"
#include "state/item/BagManager.h"
#include "state/item/ForgeManager.h"

#include <algorithm>

namespace zk {

using Forge = ForgeManager;

namespace {

constexpr Size Area{300, 405}, Row{300, 96}, FigureSize{209, 351};
constexpr float Gap = 2, GemRoom = 75; // gems need no button below the list
constexpr int Gems = 3;
constexpr Color Edge{20, 30, 38, 255};

// So that its bubble is as narrow as the list.
std::string inLines(std::string text, float size) {
    // Each line is erased from the front of the text by its length, so getStringByWidth has to
    // return the beginning of what it is given.
    constexpr float Width = 160;
    std::string lines;
    for (std::string line; !text.empty(); text.erase(0, line.size())) {
        line = GameUtil::getStringByWidth(text, Width, size);
        // If not even one character fits, the rest goes into one line; an empty line would erase
        // nothing and the loop would not end.
        if (line.empty()) line = text;
        lines += (lines.empty() ? "" : "\n") + line;
    }
    return lines;
}

} // namespace

BagPanel::BagPanel(Node* container, int forgeType) : BasePage(container), _forgeType(forgeType) {
    auto* frame = _root->add<Sprite9>("#common2plist/tongyong_toudi1.png", Frame);
    // With gems the list is 405 + 75 = 480 high, otherwise 405.
    float height = Area.height + (forgeType == Forge::type_gemmounting ? GemRoom : 0);
    _list = frame->add<ListView>(Size{Area.width, height}, Row.height)->gap(Gap)->delayCreate();
    _list->anchor(.5f, 1)->pos(Frame.width / 2, Frame.height - 8);
    _list->rows({this, [this] { return int(_places.size()); }}, {this, &BagPanel::fillRow});
    _list->onScroll({this, [this](const ScrollView::Event& event) {
                         if (event.kind == ScrollView::Event::Began) closeFigure();
                     }});
    // Without tabs _tabs stays null, which the other methods test before they use it.
    if (!hasTabs()) return;
    _tabs = _root->add<TabRow>(std::vector<std::string>{"战装", "仙器"}, Size{145, 51},
                               Callback<void(int)>{this, &BagPanel::onTab});
    _tabs->select(1)->pos(-Frame.width / 2 + 10, -Frame.height / 2 + 46);
}

void BagPanel::registerAll(bool isRegister) {
    addEvent(EventName::BAG_PANEL_UPDATE_CUR_EQUIP_LIST, &BagPanel::onChange, isRegister);
    addEvent(EventName::EQUIP_GEM_UPDATA, &BagPanel::onGems, isRegister);
    addEvent(EventName::BAG_PANEL_SHOW_SPINE_TIPS, &BagPanel::showFigure, isRegister);
}

void BagPanel::showPage() {
    BasePage::showPage();
    // Before loading there is nothing to bring up to date yet.
    if (isLoaded()) update();
}

void BagPanel::hidePage() {
    closeFigure();
    BasePage::hidePage();
}

void BagPanel::dispose() {
    // Before the base class disposes the page, since closing a figure also scrolls the list.
    closeFigure();
    BasePage::dispose();
}

// ---- what it lists

bool BagPanel::hasTabs() const {
    // Asked while the panel is built, so a panel made before flying gear was opened gets no tabs
    // later on.
    return (_forgeType == Forge::type_intensify || _forgeType == Forge::type_advance) &&
           the<Forge>().getFlyEquipForgeOpen();
}

std::vector<ItemData*> BagPanel::pieces() const {
    auto& forge = the<Forge>();
    std::vector<ItemData*> worn = forge.getNormalEquipList(the<BagManager>().getEquips());
    switch (_forgeType) {
    case Forge::type_wash: return forge.getWashEquipList();
    case Forge::type_enchant: return forge.getEnchantEquipList();
    case Forge::type_intensify: return isFlying() ? forge.getFlyEquipList() : worn;
    case Forge::type_advance:
        // Advancing flying gear works on the same list as enchanting.
        if (isFlying()) return forge.getEnchantEquipList();
        // A worn piece without an entry for advancing can't be advanced and is left out, which may
        // leave the list empty.
        std::erase_if(worn, [&](const ItemData* piece) { return !forge.getAdvanceCfg(piece->getItemId()); });
        return worn;
    default: return worn;
    }
}

void BagPanel::update() {
    _places.clear();
    // Places are kept instead of pointers, so a row filled later shows what lies there by then.
    for (const ItemData* piece : pieces()) _places.push_back({piece->getBagType(), piece->getPos()});
    if (_tabs) _tabs->select(_tab);
    _list->visible(!_places.empty());
    if (_list->show(_tab)) scrollToSelected(false);
    updateTip();
    updateRed();
}

void BagPanel::updateTip() {
    // The former tip goes first, both when there are pieces again and when another text takes its
    // place.
    if (_tip) _tip->remove();
    _tip = nullptr;
    if (!_places.empty()) return;
    std::string_view text = "forge_bag_noequip";
    NpcTipsOptions options{.scale = .8f, .lableSize = 22};
    // Washing has a text without a link; ordinary advancing leads to compounding and flying gear
    // or enchanting to a list of sources. The remaining cases keep the general text.
    if (_forgeType == Forge::type_wash) text = "forge_bag_nowashequip";
    else if (_forgeType == Forge::type_advance && !isFlying()) {
        text = "forge_bag_noconditionequip";
        options.linkText = "获得橙装";
        options.linkHandler = {this, [] { the<ModuleManager>().openOrTell(CompoundData{}); }};
    } else if (isFlying() || _forgeType == Forge::type_enchant) {
        options.linkText = "获得仙器";
        options.linkHandler = {
            this, [] {
                the<ModuleManager>().openOrTell(
                    SourcePopData{.showType = 2, .itemName = "仙器", .quality = 5, .source = {1098, 21072, 21079}});
            }};
    }
    _tip = _root->add<NpcTips>(inLines(L(text), options.lableSize), options)->pos(0, 60);
}

void BagPanel::updateRed() {
    if (!_tabs) return;
    _tabs->red(1, !the<Forge>().getRedRedState(_forgeType).empty());
}

void BagPanel::scrollToSelected(bool always) {
    // Counted from 1. If the selected place is not listed, find gives the end, the index is one
    // more than the number of rows, and nothing scrolls.
    int index = int(std::ranges::find(_places, _selected) - _places.begin()) + 1;
    if (index > int(_places.size())) return;
    // A row takes 96 + 2 = 98. In a list 405 high row 4 ends at 392 and stays put, while row 5 at
    // 490 scrolls to row 3, which leaves two rows above it in view.
    if (always || float(index) * (Row.height + Gap) > _list->height()) _list->toRow(std::max(1, index - 2));
}

void BagPanel::fillRow(ListRow& row) {
    Place place = _places[std::size_t(row.index()) - 1];
    ItemData* piece = the<BagManager>().getEquipData(place.bagType, place.pos);
    std::string step;
    // The step is written for gear of quality 5 and above that is not flying gear; for the rest it
    // stays empty.
    if (piece && GameUtil::getConfigQuality(piece->getItemId()) >= 5 && !ObjType::isFlyEquip(piece->getItemId()))
        step = "(" + std::to_string(BagManager::getEquipLevel(piece->getItemId())) + "阶)";
    fillPieceRow(row, Row, piece, place == _selected, {this, [this, place] { onRow(place); }}, step);
    // The place may have become empty since update; the row is then drawn without a piece and gets
    // no marks.
    if (!piece) return;
    if (isFlying() || _forgeType == Forge::type_wash || _forgeType == Forge::type_enchant) {
        bool ofKid = place.bagType == GameDef::BAGTYPE_Fly_EQUIP_KID;
        row.add<Sprite>(ofKid ? "word/duanzao_zinv.png" : "word/duanzao_juese.png")->pos(Row.width - 40, 30);
    }
    if (_forgeType == Forge::type_enchant && !piece->getSpecialAttrList().empty())
        row.add<Label>(L("enchat_yi_mo_hua"), 18.f, Palette::COLOR_Q_3)->anchor(0, .5f)->pos(94, 30);
    if (_forgeType == Forge::type_gemmounting) fillGems(&row, *piece);
}

void BagPanel::fillGems(Node* row, const ItemData& piece) const {
    const auto& gems = the<BagManager>().getEqstreData(piece.getPos()).gemMap;
    // Holes count from 1 and stand at 164, 208 and 252. The frame is drawn for each hole, the gem
    // only if one is set in it and has an entry.
    for (int hole = 1; hole <= Gems; ++hole) {
        auto* frame = row->add<Sprite>("image/xiangqian_baoshikuang.png")->pos(120 + 44 * float(hole), 30);
        auto gem = gems.find(hole);
        const GemConfig* cfg = gem == gems.end() ? nullptr : the<Forge>().getGemCfg(gem->second);
        if (cfg) frame->add<Sprite>(GameUtil::getItemIcon(0, cfg->icon))->scale(.516f)->pos(18, 18);
    }
}

// ---- choosing

void BagPanel::onTab(int tab) {
    if (tab == _tab) return;
    closeFigure();
    // Has to be set before update, which selects the tab and shows the list by it.
    _tab = tab;
    update();
    if (_places.empty()) return;
    // The two events name the kind differently: intensifying gets an EQUIP value, advancing a
    // BAGTYPE value, so they can't be swapped.
    if (_forgeType == Forge::type_intensify)
        the<EventManager>().dispatchEvent(EventName::INTENSIFY_RESET,
                                          EquipKindEvent{isFlying() ? GameDef::EQUIP_FLY : GameDef::EQUIP_NORMAL});
    else
        the<EventManager>().dispatchEvent(
            EventName::ADVANCE_RESET, EquipKindEvent{isFlying() ? GameDef::BAGTYPE_Fly_EQUIP : GameDef::BAGTYPE_EQUIP});
}

// What washing has just brought would be lost with another piece, so the page is asked first.
void BagPanel::onRow(Place place) {
    if (place == _selected) return;
    if (_forgeType != Forge::type_wash) return select(place);
    // The selection stays as it is until the answer comes, and moves only on YES.
    the<EventManager>().dispatchEvent(EventName::LEFT_WASH_EQUIP_EVENT,
                                      LeaveWashEvent{{this, [this, place](AlertMode answer) {
                                                          if (answer == AlertMode::YES) select(place);
                                                      }}});
}

void BagPanel::select(Place place) {
    ItemData* piece = the<BagManager>().getEquipData(place.bagType, place.pos);
    // Where nothing lies any more the old selection remains and no event goes out.
    if (!piece) return;
    // Must be set before the refresh, since fillRow marks the row whose place equals it.
    _selected = place;
    _list->refresh();
    auto& events = the<EventManager>();
    events.dispatchEvent(EventName::FORGE_ITEMCELL_CLICK, ForgeItemEvent{_forgeType, piece->record()});
    if (_forgeType != Forge::type_intensify) return;
    events.dispatchEvent(EventName::ITEM_SELECT_EVENT, "pos_" + std::to_string(place.pos));
    events.dispatchEvent(EventName::BUTTON_CLICK_EVENT, std::string("ForgeItemCell"));
}

// Sets the selection from outside without sending the events of select. Tab 2 is taken only if
// there are tabs and the place belongs to flying gear, his own or the child's.
void BagPanel::setSelectEquipData(int bagType, int pos) {
    _selected = {bagType, pos};
    bool flying = bagType == GameDef::BAGTYPE_Fly_EQUIP || bagType == GameDef::BAGTYPE_Fly_EQUIP_KID;
    _tab = _tabs && flying ? 2 : 1;
    update();
}

void BagPanel::onChange(const EquipPlaceEvent& changed) {
    // With a bag type the listed places remain and only their rows are drawn again; with 0 the
    // list itself is made anew.
    if (changed.bagType) _list->refresh();
    else update();
    updateRed();
}

void BagPanel::onGems(const EquipPlaceEvent&) { _list->refresh(); }

// ---- how he looks with a piece

void BagPanel::showFigure(const SpineTipsEvent& figure) {
    // An open figure is closed first, so there is one at most, and an event with showTips off does
    // nothing more than that.
    closeFigure();
    if (!figure.showTips) return;
    _figureWindow = _root->add<Window>(FigureSize, "", WindowType::SpecialLevel,
                                       WindowOptions{.showContentBg = true, .offx = 4, .offy = 4});
    _figureWindow->z(100);
    // Half the panel and half the window to the left, so that the two stand edge to edge.
    _figureWindow->pos(-Frame.width / 2 - FigureSize.width / 2, 0);
    _figureWindow->onClose({this, &BagPanel::closeFigure});
    _figure = GameUtil::createRoleSpine(_figureWindow->add<Node>()->pos(0, -106)->scale(1.3f),
                                        {.avatarId = figure.avatarId, .weaponId = figure.weaponId});
    auto write = [this](const std::string& text, float size, float y) {
        _figureWindow->add<Label>(text, size, Palette::COLOR_Q_9)->outline(Edge)->pos(0, y);
    };
    if (!figure.imageName.empty()) write(figure.imageName, 22, 140);
    if (figure.defStep) write(L("BagPanel_zaiJingJie") + std::to_string(figure.defStep) + L("BagPanel_ount"), 20, -145);
}

void BagPanel::closeFigure() {
    // Callers need not know whether a figure is open, and without one the list does not scroll
    // either.
    if (!_figureWindow) return;
    // The figure's players are disposed while the window whose node they were made on still
    // exists.
    for (const auto& player : _figure) player->dispose();
    _figure.clear();
    std::exchange(_figureWindow, nullptr)->remove();
    // Goes to the selected piece even if its row is near the top, unlike the scrolling in update.
    scrollToSelected(true);
}

} // namespace zk
