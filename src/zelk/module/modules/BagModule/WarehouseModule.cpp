/*
 * Moves items between the bag and the warehouse and draws the warehouse's cells. A move travels as
 * an event to DepotMoves, which remembers it and sends the request; when the answer comes,
 * DepotMoves finds the remembered move by its places and empties them in BagManager.
 * WarehouseModule hears the same answer and asks DepotMoves which way it went, so it relies on
 * DepotMoves having handled it first. The ticks of a batch live in _batchItem, from which the
 * cells are drawn.
 */
#include "module/modules/BagModule/WarehouseModule.h"

#include "engine/AudioManager.h"
#include "engine/Label.h"
#include "engine/Sprite.h"
#include "module/ModuleManager.h"
#include "module/common/NodeUtil.h"
#include "module/common/item/ItemCell.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/BagModule/PagedCells.h"
#include "module/util/GameUtil.h"
#include "module/util/Palette.h"
#include "protocol/Bag.h"
#include "state/item/BagManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {

ZK_MODULE(WarehouseModule)
ZK_MANAGER(DepotMoves)

namespace {

// A page holds 6 * 5 = 30 cells, so 40 pages give 1200 places, numbered from 1.
constexpr int Columns = 6, Rows = 5, Pages = 40, SortSound = 2011, OfDepot = 2;
constexpr double SortEvery = 5;   // seconds
constexpr Point Place{-300, -20}; // beside the bag
constexpr float CellsY = 34, HintY = 274, ButtonY = -262, ButtonStep = 148;
constexpr Size ButtonSize{140, 54};

void moveOut(std::vector<int> places) {
    the<EventManager>().dispatchEvent(EventName::WAREHOUSE_PROCESSOR_ITEM_OPERATES,
                                      MoveItemsEvent{DepotMove::TakeOut, std::move(places)});
}

} // namespace

void DepotMoves::registerAll(bool isRegister) {
    addEvent(EventName::WAREHOUSE_PROCESSOR_ITEM_OPERATES, &DepotMoves::onItemOperates, isRegister,
             MsgManager::MSG_MIN_LEVEL);
    registerCmd(&DepotMoves::onGCMoveItemDepotRsp, isRegister);
    registerCmd(&DepotMoves::onGCBagDataRsp, isRegister);
    registerCmd(&DepotMoves::onGCError, isRegister);
}

void DepotMoves::onItemOperates(const MoveItemsEvent& move) {
    if (std::exchange(_isRefused, false)) _asked.clear(); // the refusal was the whole answer
    // Remembered because the direction of an answer is taken from this list and not from the
    // answer itself.
    _asked.push_back(move);
    request(CGMoveItemDepotReq{move.operateType, move.posList});
}

// Of what was asked for only the places that the answer names are empty now. What was refused may have no answer.
void DepotMoves::onGCMoveItemDepotRsp(const GCMoveItemDepotRsp& moved) {
    _isRefused = false;
    // The oldest move that contains all the answered places counts as the one meant. With Store
    // {3, 4} and then TakeOut {7} waiting, an answer of {7} passes over the first and matches the
    // second.
    auto asked = std::ranges::find_if(_asked, [&moved](const MoveItemsEvent& move) {
        return std::ranges::all_of(moved.posList, [&](int pos) { return std::ranges::count(move.posList, pos) > 0; });
    });
    if (asked == _asked.end()) return;
    _answered = asked->operateType;
    // Moves older than the matched one are dropped with it, as refused ones. In the example above
    // the list ends up empty.
    _asked.erase(_asked.begin(), asked + 1);
    bool stored = _answered == DepotMove::Store;
    // The places are those on the side that the items left: the bag after storing, the depot after
    // taking out.
    for (int pos : moved.posList)
        the<BagManager>().clearPlace(stored ? GameDef::BAGTYPE_BAG : GameDef::BAGTYPE_DEPOT, pos);
    if (stored) the<EventManager>().dispatchEvent(EventName::BAG_ITEMS_DEPOT, moved.posList);
}

void WarehouseModule::registerAll(bool isRegister) {
    UIModule::registerAll(isRegister);
    addEvent(EventName::CLOSE_WAREHOUSE_MODULE, &WarehouseModule::closeSelf, isRegister, MsgManager::MSG_MIN_LEVEL);
    addEvent(EventName::DEPOT_ITEMS_SORT_EVENT, &WarehouseModule::onDepotSort, isRegister);
    addEvent(EventName::BAG_DEPOT_UPDATE_EVENT, &WarehouseModule::onDepotUpdateEvent, isRegister);
    registerCmd(&WarehouseModule::onGCMoveItemDepotRsp, isRegister);
    registerCmd(&WarehouseModule::updateOnPropChange, isRegister);
}

void WarehouseModule::build() {
    UIModule::build();
    auto* place = _root->add<Node>()->pos(Place);
    place->add<Sprite>("#common2plist/cm_but_gandanhao_normal.png")->size(24, 24)->pos(-150, HintY);
    place->add<Label>("双击物品可以存入或取出", 18, Palette::COLOR_Q_2)->anchor(0, .5f)->pos(-130, HintY);
    _cells = place->add<PagedCells>(
        PagedCellsOptions{.columns = Columns, .rows = Rows, .pages = Pages, .owner = "WarehouseModule"},
        Callback<void(ItemCell*, int)>{this, &WarehouseModule::updateItem});
    _cells->pos(0, CellsY);
    _cells->onTap({this, &WarehouseModule::onSingleClick});
    _cells->onDoubleTap({this, &WarehouseModule::onDoubleClick}, {this, [this] { return _isBatchOperation; }});
    auto button = [&](std::string_view label, float x, void (WarehouseModule::*act)()) {
        return place->add<Button>(UIUtil::YELLOW_FLOWER, label, 20.f)
            ->size(ButtonSize)
            ->pos(x, ButtonY)
            ->countsOnce()
            ->onTap({this, act});
    };
    button("仓库整理", -ButtonStep, &WarehouseModule::onSortWarehouse);
    _cancelBtn = button("取消", 0, &WarehouseModule::cancelBatchOperation);
    _batchBtn = button("批量取出", ButtonStep, &WarehouseModule::onBatch);
    // Puts both buttons in their idle state. It writes to _batchBtn and _cancelBtn, so it has to
    // come after both are made.
    cancelBatchOperation();
}

void WarehouseModule::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    _cells->refresh();
}

void WarehouseModule::doUnLoad(const Data& loadData) {
    _cells->stop();
    // A batch does not outlive the closing, so the next opening starts without ticks.
    cancelBatchOperation();
    UIModule::doUnLoad(loadData);
}

// ---- the cells

void WarehouseModule::updateItem(ItemCell* cell, int pos) {
    // The tick is read from _batchItem and not kept in the cell, so it is right again whenever a
    // place is redrawn.
    PagedCells::showItem(cell, the<BagManager>().getEquipData(GameDef::BAGTYPE_DEPOT, pos),
                         pos <= the<RoleManager>().getProp(RoleProp::depotCellNum), _batchItem.contains(pos));
}

// A filled place is ticked during a batch and otherwise shows its item. An empty one reacts only
// if it is still locked: with 60 places open, a tap on 65 offers to open 65 - 60 = 5.
void WarehouseModule::onSingleClick(int pos) {
    Ref<ItemData> item = the<BagManager>().getEquipData(GameDef::BAGTYPE_DEPOT, pos);
    int open = int(the<RoleManager>().getProp(RoleProp::depotCellNum));
    if (item && _isBatchOperation) toggle(pos);
    else if (item) GameUtil::clickItemDataHandler(item->copy());
    else if (pos > open) the<ModuleManager>().openOrTell(AddCellData{.type = OfDepot, .num = pos - open});
}

void WarehouseModule::onDoubleClick(int pos) {
    if (!_isBatchOperation && the<BagManager>().getEquipData(GameDef::BAGTYPE_DEPOT, pos)) moveOut({pos});
}

// ---- its buttons

void WarehouseModule::onSortWarehouse() {
    double now = GameUtil::getTimerS();
    // Zero means that nothing has been sorted yet, so the first sort passes. One exactly 5 seconds
    // after the last is still refused.
    if (_sortime && now - _sortime <= SortEvery) return the<TipsWordManager>().showKey("warehouse_sort_cd");
    _sortime = now;
    request(CGDepotSortReq{});
    _cells->gotoPage(1);
    the<TipsWordManager>().showWord("整理成功");
}

// The same button starts the batch and then confirms it. After moveOut the batch stays on until
// the answer reaches onGCMoveItemDepotRsp, so without an answer the ticks remain.
void WarehouseModule::onBatch() {
    if (!_isBatchOperation) {
        _isBatchOperation = true;
        _batchBtn->text("确认取出");
        _cancelBtn->visible(true);
    } else if (_batchItem.empty()) {
        the<TipsWordManager>().showWord("请点击要取出的物品");
    } else {
        moveOut({_batchItem.begin(), _batchItem.end()});
    }
}

void WarehouseModule::toggle(int pos) {
    // erase returns how many it removed, so 0 means that the place was not ticked and is to be
    // added.
    if (!_batchItem.erase(pos)) _batchItem.insert(pos);
    if (ItemCell* cell = _cells->cell(pos)) cell->updateSelectIconFlag(_batchItem.contains(pos));
}

void WarehouseModule::cancelBatchOperation() {
    // exchange empties the set and leaves the loop its own copy of the old places.
    for (int pos : std::exchange(_batchItem, {}))
        if (ItemCell* cell = _cells->cell(pos)) cell->updateSelectIconFlag(false);
    _isBatchOperation = false;
    _batchBtn->text("批量取出");
    _cancelBtn->visible(false);
}

// ---- what it hears

void WarehouseModule::onGCMoveItemDepotRsp(const GCMoveItemDepotRsp& moved) {
    // Only a taking out ends the batch here; items stored meanwhile leave the ticks alone.
    if (the<DepotMoves>().getAnswered() != DepotMove::TakeOut) return;
    for (int pos : moved.posList) _cells->refresh(pos, pos);
    cancelBatchOperation();
}

void WarehouseModule::updateOnPropChange(const GCPlayerDataUpdata& changes) {
    // The number of open places decides for each cell whether it is locked, so a change redraws
    // them all.
    if (RoleManager::valueIn(changes, RoleProp::depotCellNum)) _cells->refresh();
}

// Other things lie in the places that he has ticked.
void WarehouseModule::onDepotSort() {
    the<AudioManager>().playAudio(SortSound);
    // Has to come before the refresh, which draws the ticks from this set. The batch mode itself
    // stays on.
    _batchItem.clear();
    _cells->refresh();
}

void WarehouseModule::onDepotUpdateEvent(const CellRangeEvent& range) { _cells->refresh(range.first, range.last); }

} // namespace zk
