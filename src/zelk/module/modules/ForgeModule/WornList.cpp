/*
 * Shows a list of equipment slots and keeps which one is chosen, by slot and not by piece, so that
 * whatever is worn there is looked up anew. Both show and a tap go through select, which redraws
 * the rows and then tells the page.
 */
#include "module/modules/ForgeModule/WornList.h"

#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/Sprite.h"
#include "module/modules/ForgeModule/PieceRow.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/item/BagManager.h"

#include <algorithm>

namespace zk {
namespace {

constexpr Size Row{300, 88};
constexpr Point RedAt{134, 30};

} // namespace

WornList::WornList(std::string_view title, Fill fill, Callback<void(int)> onSelect)
    : _fill(std::move(fill)), _onSelect(std::move(onSelect)) {
    auto* panel = add<Sprite9>("#common2plist/tongyong_toudi1.png", Panel);
    panel->add<Label>(title, 20.f, Palette::COLOR_NEW_6)->pos(Panel.width / 2, Panel.height - 26);
    _list = panel->add<ListView>(Size{Row.width, 500}, Row.height)->gap(6)->anchor(0, 0)->pos(8, 8);
    _list->delayCreate()->rows({this, [this] { return int(_slots.size()); }}, {this, &WornList::fillRow});
}

ItemData* WornList::piece() const { return the<BagManager>().getEquipByPos(_selected); }

void WornList::show(std::vector<int> slots) {
    bool isSame = slots == _slots; // then it stands where he has scrolled it to
    _slots = std::move(slots);
    isSame ? _list->refresh() : _list->reload();
    bool isThere = std::ranges::find(_slots, _selected) != _slots.end();
    // The page is told even if the slot is the same as before, so show also makes it renew what it
    // displays. With no slots it hears 0.
    select(isThere ? _selected : _slots.empty() ? 0 : _slots.front());
}

void WornList::refresh() { _list->refresh(); }

void WornList::select(int slot) {
    _selected = slot;
    _list->refresh();
    _onSelect(slot);
}

void WornList::fillRow(ListRow& row) {
    // Rows count from 1, slots in the vector from 0.
    int slot = _slots[std::size_t(row.index()) - 1];
    ItemData* worn = the<BagManager>().getEquipByPos(slot);
    Button* button = fillPieceRow(row, Row, worn, slot == _selected, {this, [this, slot] { select(slot); }});
    // A slot may have been emptied since show; its row then stays without the page's text and
    // without a dot.
    if (!worn) return;
    _fill(&row, *worn);
    UIUtil::updateObjRedWid(button, _isRed && _isRed(slot), RedAt);
}

} // namespace zk
