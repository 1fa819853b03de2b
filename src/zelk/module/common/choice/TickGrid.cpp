/*
 * Lists bag items in a grid of cells and keeps the ticked ones as places in the bag, not as items.
 * A tap goes to onTap(), which unticks at once or, before ticking, checks the limit, the bag and
 * the warning. A change by the player ends in changed(), which refreshes the list and then tells
 * the owner, while tick() refreshes without telling. Since the bag may change meanwhile, chosen()
 * compares the ticked places with it again.
 */
#include "module/common/choice/TickGrid.h"

#include "core/Language.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "module/common/item/ItemCell.h"
#include "module/manager/AlertManager.h"
#include "module/util/GameUtil.h"
#include "state/item/BagManager.h"

#include <algorithm>

namespace zk {

static constexpr float CellHeight = 108, NameWidth = 100, NameSize = 18;

TickGrid::TickGrid(Size view, int columns, Items items, int fewestCells)
    : _items(std::move(items)), _cell{view.width / float(columns), CellHeight} {
    _list = add<ListView>(view, CellHeight)->columns(columns)->delayCreate()->anchor(.5f, .5f);
    // Fills up the last row, so 13 items in 4 columns give 16 cells, but not beyond the bag's size
    // and not below fewestCells, which has the last word.
    auto count = [this, columns, fewestCells] {
        int full = (int(_items.size()) + columns - 1) / columns * columns;
        return std::max(fewestCells, std::min(full, the<BagManager>().getMaxBagCellNum()));
    };
    _list->rows({this, count}, {this, &TickGrid::fillCell});
}

void TickGrid::tick(const std::set<int>& places) {
    _ticked = places;
    _list->refresh();
}

TickGrid::Items TickGrid::chosen() const {
    Items items = _items;
    // The pointers are compared, so another item that now lies at a ticked place is not taken for
    // the chosen one.
    std::erase_if(items, [this](const Ref<ItemData>& item) {
        int place = item->getPos();
        return !_ticked.contains(place) || the<BagManager>().getBagDataByPos(place) != item.get();
    });
    return items;
}

void TickGrid::fillCell(ListRow& row) {
    // The cell is built anew at each filling, since an empty one and a full one hold different
    // children.
    row.removeChildren();
    auto place = std::size_t(row.index()) - 1;
    auto* cell = row.add<ItemCell>()->anchor(.5f, 1)->pos(_cell.width / 2, _cell.height - 2);
    if (place >= _items.size()) return void(cell->setItemData(nullptr));
    const Ref<ItemData>& item = _items[place];
    cell->setItemData(item.get())->showSelectIcon()->updateSelectIconFlag(_ticked.contains(item->getPos()));
    cell->onTap({this, &TickGrid::onTap});
    const ItemConfig* cfg = the<BagManager>().getCfg(item->getItemId());
    std::string name = cfg ? cfg->name : "";
    float most = std::min(NameWidth, _cell.width - 4);
    // The width of the dots is taken off first, so that the shortened name still fits together
    // with them.
    if (GameUtil::getStringWidth(name, NameSize) > most)
        name = GameUtil::getStringByWidth(name, most - GameUtil::getStringWidth("...", NameSize), NameSize) + "...";
    row.add<Label>(name, NameSize, GameUtil::getQualityRGB(cfg ? cfg->quality : 1, 2))->pos(_cell.width / 2, 14);
}

void TickGrid::onTap(const Ref<ItemData>& item) {
    int place = item->getPos();
    // Unticking comes before the limit, or nothing could be taken back from a full grid.
    if (_ticked.erase(place)) return changed();
    if (isFull()) return _onFull();
    if (the<BagManager>().getBagDataByPos(place) != item.get()) return; // it has gone meanwhile
    std::string warning = _warning(*item);
    if (warning.empty()) return mark(place);
    the<AlertManager>().showAlert({.alertType = AlertType::SMELT_CLICK_GOOD_ITEM,
                                   .content = warning,
                                   .finishHandler = {this,
                                                     [this, place](AlertMode answer) {
                                                         if (answer == AlertMode::YES) mark(place);
                                                     }},
                                   .yesLabel = L("SmeltAddPop_push_2"),
                                   .noLabel = L("SmeltAddPop_no"),
                                   .size = {440, 240},
                                   .noShowTip = AlertNoShowTips::NO_TIP_THIS_LOGIN});
}

void TickGrid::mark(int place) {
    _ticked.insert(place);
    changed();
}

void TickGrid::changed() {
    _list->refresh();
    _onChange();
}

} // namespace zk
