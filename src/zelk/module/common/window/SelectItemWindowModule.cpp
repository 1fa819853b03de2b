/*
 * Builds a popup with a centred grid of item icons, one of which the player marks and confirms.
 * doLoad works out the grid from the load data, sizes the window to it, adds title and buttons,
 * and leaves the icons to addCells. A tap on an icon goes to itemClicked, which moves the mark and
 * stores the item's id. The confirm button sends that id as an event and then closes; the cancel
 * button and a tap on the mask close without sending.
 */
#include "module/common/window/SelectItemWindowModule.h"

#include "core/Language.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "events/Module.h"
#include "module/UIManager.h"
#include "module/common/item/ItemCell.h"
#include "module/common/window/Window.h"
#include "module/util/Palette.h"

namespace zk {

ZK_MODULE(SelectItemWindowModule)

namespace {

constexpr float CellGapX = 86, CellGapY = 90;
constexpr float ButtonsFromBottom = 39;

} // namespace

void SelectItemWindowModule::doLoad(const Data& loadData) {
    const auto& data = loadData.as<SelectItemWindowData>();
    UIModule::doLoad(loadData);
    // The module can be loaded again, so the cells and the choice of the last time are dropped
    // first.
    _cells.clear();
    _selectedItemId = 0;
    // Rounded up: 7 items in 5 columns give (7 + 4) / 5 = 2 rows. An empty list still gives one
    // row, and a column count below 1 counts as 1, which also keeps the division valid.
    int column = std::max(1, data.column), rows = std::max(1, (int(data.itemList.size()) + column - 1) / column);
    Size size{480 + 90 * float(column - 5), 260 + 90 * float(rows - 1)};
    auto* window =
        _root->add<Window>(size, "", WindowType::SpecialLevel, WindowOptions{.showContentBg = true, .offHeight = 78});
    // This keeps the title 40 below the top edge for any number of rows: with 2 rows the height is
    // 350, half of it 175, and the title is at 135.
    float titleY = 45 * float(rows + 1);
    window->add<Sprite>("#common2plist/tongyong_biaotilan_c.png")->pos(0, titleY);
    window->add<Label>(data.title.empty() ? L("choose_request_item") : data.title, 20, Palette::COLOR_NEW_5)
        ->pos(0, titleY);
    // The middle of the 78 high strip that offHeight leaves free under the content panel.
    float buttonY = -size.height / 2 + ButtonsFromBottom;
    window->add<Button>("#common2plist/cm_but_lvse_normal.png")
        ->size(120, 50)
        ->pos(-100, buttonY)
        ->face("word/haoyou_zi_queding.png")
        ->onTap({this, &SelectItemWindowModule::confirmClicked});
    window->add<Button>("#common2plist/cm_but_huangse_normal.png")
        ->size(120, 50)
        ->pos(100, buttonY)
        ->face("word/haoyou_zi_quxiao.png")
        ->onTap({this, &SelectItemWindowModule::onClose});
    addCells(data, rows);
    the<UIManager>().addUIShowEffect(_root.get(), {this, &SelectItemWindowModule::onClose});
}

void SelectItemWindowModule::addCells(const SelectItemWindowData& data, int rows) {
    // The column count must be limited just as in doLoad, or the cells won't fit the rows counted
    // there.
    int column = std::max(1, data.column), count = int(data.itemList.size());
    for (int i = 0; i < count; ++i) {
        // A short last row is centred by its own count: 7 items in 5 columns leave 2 there, whose
        // middles are at -43 and 43. Half a cell is then taken off because a cell is placed by its
        // corner.
        int row = i / column, inRow = std::min(column, count - row * column);
        float x = (float(i % column) - float(inRow - 1) / 2) * CellGapX - ItemCell::WIDTH / 2;
        float y = (float(rows - 1) / 2 - float(row)) * CellGapY - ItemCell::WIDTH / 2 + 14;
        auto* cell = _root->add<ItemCell>()->setShowQualityEffect(true)->initForIcon(
            data.itemList[std::size_t(i)], {.count = 1, .enableSelectIcon = true});
        cell->pos(x, y);
        cell->setClickFunction({this, [this](const Ref<ItemData>&, ItemCell* tapped) { itemClicked(tapped); }});
        _cells.push_back(cell);
    }
}

void SelectItemWindowModule::itemClicked(ItemCell* cell) {
    // A tap on an empty cell leaves the earlier choice as it is.
    if (!cell->hasData()) return;
    for (const Ref<ItemCell>& other : _cells) other->updateSelectIconFlag(false);
    _selectedItemId = cell->getItemData()->getItemId();
    cell->updateSelectIconFlag(true);
}

void SelectItemWindowModule::confirmClicked() {
    // An id of 0 means nothing was chosen; the window then closes without an event.
    if (_selectedItemId) the<EventManager>().dispatchEvent(EventName::SEND_SELECTED_ITEM, ItemIdEvent{_selectedItemId});
    onClose();
}

} // namespace zk
