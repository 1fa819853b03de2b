/*
 * Lays out item cells for worn equipment and fills them through the _worn callback. The
 * constructor only builds the cells; refresh() asks _worn for each slot and shows either the piece
 * or the word of the empty place. The same cells serve ordinary and flying pieces: shownSlot() and
 * refresh(int) translate between place and slot by the Flying offset, so showFlying() just
 * switches the flag and refreshes.
 */
#include "module/common/item/EquipGrid.h"

#include "engine/Sprite.h"
#include "module/common/item/ItemCell.h"
#include "module/manager/TipsWordManager.h"
#include "protocol/ObjType.h"
#include "state/item/BagManager.h"

#include <algorithm>

namespace zk {
namespace {

constexpr float Column = 232, Top = 200, RowStep = 106, Bottom = -224, BottomStep = 116;
constexpr std::int64_t LongAgo = 1'000'000'000; // a moment; small numbers are durations

// The slots in their order: two columns beside the figure, then the row under it.
constexpr const char* Words[] = {"wuqidi",     "toukuidi", "diaozhuidi", "yifudi",  "hufudi",   "hushoudi",
                                 "shouzhuodi", "yaodaidi", "jiezhidi",   "xuezidi", "zhibaodi", "shouhudi"};
constexpr int FlyingSlots[] = {GameDef::WEAPON, GameDef::HELMET, GameDef::CLOTHES, GameDef::RING};
// In the default case odd slots go to the left column and even ones to the right, each pair a row
// lower: 3 gives row (3 - 1) / 2 = 1, so {-232, 94}.
Point placeOf(int slot) {
    switch (slot) {
    case GameDef::RING: return {-2 * BottomStep, Bottom};
    case GameDef::SHOUHU: return {-BottomStep, Bottom};
    case GameDef::TREASURE: return {0, Bottom};
    case GameDef::SHOE: return {2 * BottomStep, Bottom};
    default: return {slot % 2 ? -Column : Column, Top - RowStep * float((slot - 1) / 2)};
    }
}

} // namespace

EquipGrid::EquipGrid(Worn worn) : _worn(std::move(worn)) {
    for (int slot = GameDef::WEAPON; slot <= GameDef::SHOUHU; ++slot)
        addSlot(placeOf(slot), "word/beibao_" + std::string(Words[slot - 1]) + ".png");
    auto* ring = add<ItemCell>();
    _marriage = ring->anchor(.5f, .5f)->pos(BottomStep, Bottom);
    // setItemData() comes first: it hides the lock and takes the grey off the background, both of
    // which setNotOpen() then sets.
    ring->setItemData(nullptr)->setNotOpen()->onEmptyTap(
        {this, [](ItemCell*) { the<TipsWordManager>().showWord("尚未开放，尽请期待"); }});
    ring->add<Sprite>("word/beibao_hunjiedi.png")->scale(.8f)->pos(ItemCell::WIDTH / 2, 14); // below its lock
}

void EquipGrid::addSlot(Point at, std::string_view word) {
    auto* cell = add<ItemCell>()->setNotShowUseMask(true)->anchor(.5f, .5f)->pos(at); // its wearer can use it
    std::size_t place = _cells.size();
    // The place is captured, not the slot, so a tap after showFlying() asks for the slot shown at
    // that moment.
    cell->setClickFunction(
        {this, [this, place](const Ref<ItemData>&, ItemCell*) { _onPiece(_worn(shownSlot(place))); }});
    cell->onEmptyTap({this, [this, place](ItemCell*) { _onEmpty(shownSlot(place)); }});
    _cells.push_back({cell, add<Sprite>(word)->pos(at)});
}

void EquipGrid::showFlying(bool to) {
    _flying = to;
    _marriage->visible(!to);
    refresh();
}

void EquipGrid::refresh() {
    for (std::size_t place = 0; place < _cells.size(); ++place) refresh(shownSlot(place));
}

void EquipGrid::refresh(int slot) {
    // A slot of the set that is not shown falls out of range: with flying pieces shown, 5 gives 5
    // - 64 = -59; without them, 69 is above the 12 cells.
    int place = slot - (_flying ? Flying : 0);
    if (place < 1 || place > int(_cells.size())) return;
    auto& [cell, word] = _cells[std::size_t(place) - 1];
    ItemData* piece = _worn(slot);
    // A flying place outside FlyingSlots appears only while a piece is in it.
    bool isPlace = !_flying || piece || std::ranges::count(FlyingSlots, place);
    cell->setItemData(piece)->visible(isPlace);
    word->visible(isPlace && !piece);
    if (!piece) return;
    // A guardian always has a limit: one without any has run out.
    if (slot == GameDef::SHOUHU && !piece->getVanishTime()) cell->setLeftTime(LongAgo);
    int step = ObjType::isEquip(piece->getItemId()) ? BagManager::getEquipLevel(piece->getItemId()) : 0;
    cell->showRightBottomTips(step ? std::to_string(step) + "阶" : "");
}

} // namespace zk
