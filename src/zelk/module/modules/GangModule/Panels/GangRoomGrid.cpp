/*
 * Shows items by place on pages of 25 cells and remembers which are ticked. show, the tick methods
 * and turn change the state and then call fill, which redraws the cells of the current page. Items
 * are keyed by their place in this grid, ticks by the position in the item's own container, so
 * ticks outlast a change of page.
 */
#include "module/modules/GangModule/Panels/GangRoomGrid.h"

#include "engine/Button.h"
#include "engine/Label.h"
#include "module/common/item/ItemCell.h"
#include "module/manager/TipsWordManager.h"
#include "module/util/Palette.h"
#include "state/people/GangManager.h"

#include <algorithm>

namespace zk {
namespace {

constexpr int Columns = 5, Rows = 5;
constexpr float Step = 76, CellScale = .92f, PagerY = -210, ArrowX = 62;

} // namespace

GangRoomGrid::GangRoomGrid(Callback<void(const Ref<ItemData>&)> onTap) {
    // The margin on each side of a scaled cell within its step, which centres the cell there.
    constexpr float Inset = (Step - ItemCell::WIDTH * CellScale) / 2;
    for (int i = 0; i < Columns * Rows; ++i) {
        auto* cell = add<ItemCell>()->setBgShowAlways(true)->clear()->showSelectIcon();
        cell->scale(CellScale)->tag(i + 1);
        // Fills rows from the top left. Without the inset the first cell is at (-190, 114) and the
        // last at (114, -190).
        cell->pos(float(i % Columns) * Step - Step * Columns / 2 + Inset,
                  Step * Rows / 2 - float(i / Columns + 1) * Step + Inset);
        cell->onTap({this, [onTap](const Ref<ItemData>& item, ItemCell*) { onTap(item); }});
        _cells.push_back(cell);
    }
    _label = add<Label>("1/1", 20, Palette::COLOR_NEW_5)->pos(0, PagerY);
    addArrow(-1);
    addArrow(1);
}

void GangRoomGrid::addArrow(int way) {
    auto* arrow = add<Button>("#common2plist/tongyong_jiantou.png")->pos(ArrowX * float(way), PagerY);
    arrow->clickInterval(250)->onTap({this, [this, way] { turn(way); }});
    arrow->name(way < 0 ? "before" : "next")->scaleX(float(-way)); // the picture points to the left
}

void GangRoomGrid::show(ItemMap items) {
    _items = std::move(items);
    ItemMap ticked;
    for (const auto& [place, item] : _items) {
        auto held = _ticked.find(item->getPos());
        // A tick survives only if the same item is still at that position, by both ids. Something
        // else that has moved there starts unticked. The new object is kept in place of the old
        // one, so ticked() returns current data.
        if (held != _ticked.end() && held->second->getSId() == item->getSId() &&
            held->second->getItemId() == item->getItemId())
            ticked[item->getPos()] = item;
    }
    _ticked = std::move(ticked);
    fill();
}

void GangRoomGrid::tick(const Ref<ItemData>& item, bool to) {
    if (to) _ticked[item->getPos()] = item;
    else _ticked.erase(item->getPos());
    fill();
}

void GangRoomGrid::tickNone() {
    _ticked.clear();
    fill();
}

void GangRoomGrid::turn(int way) {
    int page = _page + way;
    // Beyond either end only a tip appears and the page stays.
    if (page < 1) return the<TipsWordManager>().showKey("GangRoomPanel_MinPage");
    if (page > pages()) return the<TipsWordManager>().showKey("GangRoomPanel_MaxPage");
    _page = page;
    fill();
}

void GangRoomGrid::fill() {
    // Fewer items may mean fewer pages: if page 3 was open and the last place is now 30, page 2 is
    // shown.
    _page = std::min(_page, pages());
    _label->text(std::to_string(_page) + "/" + std::to_string(pages()));
    // Page 2 starts at place 25 and ends at 49. The product is formed in 64 bits, so a high page
    // number does not overflow it.
    std::int64_t place = std::int64_t(_page - 1) * std::int64_t(_cells.size());
    for (ItemCell* cell : _cells) {
        // Places may have gaps, and a cell whose place holds nothing gets null and is emptied.
        auto found = _items.find(int(place++));
        fillCell(*cell, found == _items.end() ? nullptr : found->second.get());
    }
}

void GangRoomGrid::fillCell(ItemCell& cell, ItemData* item) {
    auto& gang = the<GangManager>();
    cell.setItemData(item);
    // hasData comes first because item may be null. The call is made for empty cells too, which
    // removes the tick left from the page before.
    cell.updateSelectIconFlag(cell.hasData() && isTicked(*item));
    if (!cell.hasData()) return;
    auto trend = gang.getTrendFlag(*item);
    cell.setRedShader(!gang.isCanUseRoomItem(item->getItemId()))->setTrendFlag(trend.isShown, trend.isUp);
    if (item->getPos() == GangManager::OwnItem) cell.setBind(0)->setCount(1); // there is always more of it
}

} // namespace zk
