/*
 * Draws the bag page and turns taps on its cells and buttons into requests, events and other
 * windows. The processor reports changes and calls back into the page, which redraws only the
 * cells concerned where it can. Two states steer the buttons and taps: whether the warehouse is
 * open, which is asked anew each time, and whether places are being ticked for a batch. A batch is
 * sent as an event and ends when the processor reports the items as stored, or when it is
 * cancelled or the page is shown again.
 */
#include "module/modules/BagModule/BagCon.h"

#include "core/Language.h"
#include "engine/Button.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "events/Bag.h"
#include "events/Role.h"
#include "module/ModuleManager.h"
#include "module/common/item/ItemCell.h"
#include "module/manager/GameUtilMoney.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/BagModule/PagedCells.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "state/item/BagManager.h"
#include "state/player/RoleManager.h"

namespace zk {

ZK_PAGE(BagCon)

namespace {

constexpr ButtonImages Yellow{"#common2plist/cm_but_huangseda_normal.png"};
constexpr ButtonImages Green{"#common2plist/cm_but_lvseda_normal.png"};
constexpr std::string_view Warehouse = "Warehouse", OneKeySale = "RecoveryItem";
constexpr std::string_view OpenedTimer = "BagCon_openedHand", InvalidTimer = "BagCon_checkInvalid";
constexpr double SortEvery = 5; // seconds
constexpr float MoneyY = 274, MoneyStep = 146, CellsY = 34, ButtonY = -262, ButtonStep = 148;
constexpr Size ButtonSize{140, 54};

int openCells() { return int(the<RoleManager>().getProp(RoleProp::cellNum)); }
bool isWarehouseOpen() { return the<ModuleManager>().isOpen(Warehouse); }
// The event says whether to show, so the flag is turned round here.
void hideEquipment(bool hides) {
    the<EventManager>().dispatchEvent(EventName::ROLE_HIDE_EQUIP_PAGE_EVENT, ShowEvent{!hides});
}

} // namespace

BagCon::BagCon(Node* container) : BasePage(container), _processor(new BagProcessor(this)) {
    auto& bag = the<BagManager>();
    addMoneyBar();
    _cells = _root->add<PagedCells>(
        PagedCellsOptions{
            .columns = bag.getCell(), .rows = bag.getRell(), .pages = bag.getMaxPage(), .owner = "BagCon"},
        Callback<void(ItemCell*, int)>{this, &BagCon::updateItem});
    _cells->pos(0, CellsY);
    _cells->onTap({this, &BagCon::onSingleClick});
    // The second callback answers true while a double tap has nothing to do: during ticking, or
    // with the warehouse closed.
    _cells->onDoubleTap({this, &BagCon::onDoubleClick},
                        {this, [this] { return _isBatchOperation || !isWarehouseOpen(); }});
    _recycleBtn = _root->add<Button>(Yellow)->pos(-ButtonStep, ButtonY)->onTap({this, &BagCon::onLeftButton});
    _warehouseBtn = _root->add<Button>(Yellow)->pos(0, ButtonY)->onTap({this, &BagCon::onMiddleButton});
    auto* sortBtn = _root->add<Button>(Yellow, "整理")->pos(ButtonStep, ButtonY)->onTap({this, &BagCon::onSortBag});
    for (Button* button : {_recycleBtn, _warehouseBtn, sortBtn}) button->size(ButtonSize)->countsOnce();
    // Needs the left and middle buttons, so it comes after both have been made.
    updateButtons();
}

void BagCon::addMoneyBar() {
    float x = -MoneyStep;
    // updateMoney fills the labels by index, so both lists must keep the same order and length.
    // The columns stand at -146, 0 and 146.
    for (int currency : {RoleProp::gold, RoleProp::bindGold, RoleProp::tael}) {
        _root->add<Sprite9>("#common2plist/tongyong_xianshikuang.png", Size{128, 32})->pos(x + 6, MoneyY);
        _root->add<Sprite>(GameUtil::getPropIcon(currency))->size(32, 32)->pos(x - 56, MoneyY);
        _money.push_back(_root->add<Label>("", 18.f, Palette::COLOR_NEW_5)->pos(x + 12, MoneyY));
        x += MoneyStep;
    }
    updateMoney();
}

void BagCon::updateMoney() {
    std::size_t i = 0;
    for (std::int64_t held : {GameUtil::getGoldCount(), GameUtil::getBindGoldCount(), GameUtil::getTaelCount()})
        _money[i++]->text(GameUtil::getQMoneyNumShow(double(held)));
}

// ---- its life

void BagCon::load(const Data& loadData) {
    // A second load would add the timers again.
    if (isLoaded()) return;
    BasePage::load(loadData);
    _processor->load();
    // Remembered so that updateOpenCells can tell where the newly opened places begin.
    _openCells = openCells();
    the<SchedulerCaller>().addCaller(OpenedTimer, {this, &BagCon::updateaAllList}, 1, .1);
    the<SchedulerCaller>().addCaller(InvalidTimer, {_processor.get(), &BagProcessor::checkInvalid}, 1, 1);
    updateMoney();
}

void BagCon::unload() {
    if (!isLoaded()) return;
    // Both callers point to this page or its processor, so they are taken out under the names used
    // in load before these are unloaded.
    the<SchedulerCaller>().removeCaller(OpenedTimer);
    the<SchedulerCaller>().removeCaller(InvalidTimer);
    _cells->stop();
    _processor->unload();
    BasePage::unload();
}

void BagCon::dispose() {
    if (isDisposed()) return;
    BasePage::dispose();
    _processor->dispose();
}

void BagCon::showPage() {
    BasePage::showPage();
    // Ticks from an earlier visit are dropped, and since the warehouse is closed next, the button
    // texts are set only after that.
    leaveBatch();
    hideEquipment(false);
    the<EventManager>().dispatchEvent(EventName::CLOSE_WAREHOUSE_MODULE);
    updateButtons();
    _cells->pauseMovies(false);
    _cells->each([this](ItemCell* cell, int pos) { // its gleam ended with the page
        // Uses the comparison kept from the last drawing, without working it out again.
        if (_compared[pos] == BagManager::EquipState::Better) cell->playMovie();
    });
}

void BagCon::hidePage() {
    _cells->pauseMovies(true);
    BasePage::hidePage();
}

// ---- the cells

void BagCon::updateaAllList() { _cells->refresh(); }
// Other things lie in the places that he has ticked.
void BagCon::onSorted() {
    _batchItem.clear();
    updateaAllList();
}
void BagCon::updateItems(int first, int last) { _cells->refresh(first, last); }
void BagCon::updateOpenCells() {
    // Growing from 50 to 60 places redraws 51 to 60; the earlier ones look the same as before.
    int before = std::exchange(_openCells, openCells());
    _cells->refresh(before + 1, _openCells);
}
void BagCon::updateTrends() {
    _cells->each([this](ItemCell* cell, int pos) {
        const ItemData* item = the<BagManager>().getBagDataByPos(pos);
        // A change of worn equipment affects only the comparison, so a cell whose result is the
        // same as the one shown is left alone.
        if (item && the<BagManager>().checkEquipState(*item).state != _compared[pos]) updateItem(cell, pos);
    });
}

void BagCon::updateItem(ItemCell* cell, int pos) {
    ItemData* item = the<BagManager>().getBagDataByPos(pos);
    // Places count from 1, so pos is open up to and including the number of open cells. The result
    // is kept for showPage and updateTrends.
    _compared[pos] = PagedCells::showItem(cell, item, pos <= openCells(), _batchItem.contains(pos));
    if (_compared[pos] == BagManager::EquipState::Better) cell->playMovie();
}

void BagCon::onSingleClick(int pos) {
    Ref<ItemData> item = the<BagManager>().getBagDataByPos(pos);
    // While ticking, a tap on an item only marks it. An empty open place does nothing. A closed
    // one offers to open places up to itself: with 50 open, a tap on 53 asks for 3.
    if (item && _isBatchOperation) toggle(pos);
    else if (item) GameUtil::clickItemDataHandler(item->copy());
    else if (pos > openCells()) the<ModuleManager>().openOrTell(AddCellData{.type = 1, .num = pos - openCells()});
}

void BagCon::onDoubleClick(int pos) {
    if (!_isBatchOperation && the<BagManager>().getBagDataByPos(pos))
        the<EventManager>().dispatchEvent(EventName::WAREHOUSE_PROCESSOR_ITEM_OPERATES,
                                          MoveItemsEvent{DepotMove::Store, {pos}});
}

// ---- the buttons

void BagCon::updateButtons() {
    // Ticking is looked at before the open warehouse, since it begins only while that is open and
    // needs its own texts.
    bool isOpen = isWarehouseOpen();
    _recycleBtn->text(_isBatchOperation ? "确认存入" : isOpen ? "批量存入" : "一键出售");
    _warehouseBtn->images(_isBatchOperation ? Green : Yellow);
    _warehouseBtn->text(_isBatchOperation ? "取消" : isOpen ? "返回背包" : "仓库");
}

// With the warehouse open this button works in two steps: the first tap starts the ticking, the
// next one sends the ticked places. With nothing ticked it only gives a hint and the ticking goes
// on.
void BagCon::onLeftButton() {
    if (!isWarehouseOpen()) {
        the<ModuleManager>().openOrTell(OneKeySale);
    } else if (!_isBatchOperation) {
        _isBatchOperation = true;
        updateButtons();
    } else if (_batchItem.empty()) {
        the<TipsWordManager>().showWord("请点击要存入的物品");
    } else {
        // Ticks and mode stay until batchOperationItemSuccess clears them, so a move that is not
        // confirmed leaves the choice as it was.
        the<EventManager>().dispatchEvent(EventName::WAREHOUSE_PROCESSOR_ITEM_OPERATES,
                                          MoveItemsEvent{DepotMove::Store, {_batchItem.begin(), _batchItem.end()}});
    }
}

void BagCon::onMiddleButton() {
    // Cancelling comes first, so one tap ends the ticking and leaves the warehouse open; a second
    // tap closes it.
    if (_isBatchOperation) {
        leaveBatch();
    } else if (isWarehouseOpen()) {
        hideEquipment(false);
        the<EventManager>().dispatchEvent(EventName::CLOSE_WAREHOUSE_MODULE);
    } else if (the<ModuleManager>().openOrTell(Warehouse)) {
        // Only when the warehouse did open, or the equipment would vanish with nothing in its
        // place.
        hideEquipment(true);
    }
    updateButtons();
}

void BagCon::toggle(int pos) {
    // erase returns 0 for a place that was not ticked, and only then is it added.
    if (!_batchItem.erase(pos)) _batchItem.insert(pos);
    // The set is the truth and the icon follows it; a place without a cell at hand still counts as
    // ticked.
    if (ItemCell* cell = _cells->cell(pos)) cell->updateSelectIconFlag(_batchItem.contains(pos));
}

void BagCon::leaveBatch() {
    // The set is emptied before the icons change, so a cell drawn from here on finds no ticks.
    for (int pos : std::exchange(_batchItem, {}))
        if (ItemCell* cell = _cells->cell(pos)) cell->updateSelectIconFlag(false);
    _isBatchOperation = false;
}

void BagCon::batchOperationItemSuccess(const std::vector<int>& posList) {
    for (int pos : posList) updateItems(pos, pos);
    leaveBatch();
    updateButtons();
}

void BagCon::onSortBag() {
    double now = GameUtil::getTimerS();
    // Zero means that no sorting was asked for yet. After one at second 100, a tap at 105 is still
    // refused and one at 105.1 passes.
    if (_lastSort && now - _lastSort <= SortEvery) return the<TipsWordManager>().showKey("BagCon_sort_cd");
    _lastSort = now;
    // The cells are not touched here; they are redrawn when the processor reports the sorted bag
    // through onSorted.
    request(CGBagSortReq{});
    _cells->gotoPage(1);
    the<TipsWordManager>().showWord("整理成功");
}

} // namespace zk
