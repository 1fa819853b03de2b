/*
 * Shows the categories on the left and, on the right, either the parts of the chosen category or
 * the goods on sale. A choice on the left goes through updateSelectTag(), which has the processor
 * gather the goods and then calls resetGoodsView() to fill the right side. Both contents share one
 * list, and _mode tells which of them its rows stand for. The chosen item is kept by its sId and
 * looked up again before it is collected or bought. Answers from the server lead back to
 * updateGoods() or select(), which redraw without leaving the current view.
 */
#include "module/modules/ConsignModule/BuyPanel.h"

#include "core/Language.h"
#include "engine/AudioManager.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/Sprite.h"
#include "loaddata/Consign.h"
#include "module/ModuleManager.h"
#include "module/UIManager.h"
#include "module/common/NpcTips.h"
#include "module/modules/ConsignModule/ConsignModule.h"
#include "module/modules/ConsignModule/SalesCell.h"
#include "module/modules/ConsignModule/SearchPop.h"
#include "module/util/Palette.h"
#include "module/util/UIUtil.h"
#include "state/item/ItemData.h"

#include <algorithm>

namespace zk {

ZK_PAGE(BuyPanel)

namespace {

constexpr Size Types{206, 450}, TypeSize{184, 70}, Area{624, 450}, Goods{567, 349};
constexpr Size PartsView{557, 270}, GoodsView{541, 320}, PartSize{270, 68}, SortBar{209, 36}, SearchSize{120, 46};
// The list stands on its lower edge, 10 above the bottom of the goods frame, whose centre is at
// GoodsY.
constexpr float TypesX = -312, AreaX = 107, GoodsY = -26, ListBottom = GoodsY - Goods.height / 2 + 10;
constexpr float PartStep = 78, GoodsStep = 105, TitleY = 110, HeadY = 184;
constexpr Color TypeColor = Palette::COLOR_NEW_5, ChosenColor{120, 70, 25, 255};
constexpr int TapSound = 2003;

} // namespace

// Nothing is selected or loaded while building: select() uses _collect and _buy, which are set
// last.
BuyPanel::BuyPanel(Node* container) : BasePage(container) {
    buildTypes();
    buildGoods();
    _collect = ConsignModule::createBaseBtn(_root.get(), 1, L("consign_buy_interest"), {this, &BuyPanel::onCollect});
    _buy = ConsignModule::createBaseBtn(_root.get(), 0, L("consign_buy_buy"), {this, &BuyPanel::onBuy});
}

void BuyPanel::buildTypes() {
    _root->add<Sprite9>("#common2plist/tongyong_diban_d.png", Types)->pos(TypesX, 0);
    _types = _root->add<ListView>(Size{Types.width, Types.height - 20}, TypeSize.height + 6)->anchor(.5f, .5f);
    _types->pos(TypesX, 0);
    _types->rows({this, [this] { return int(_processor->getConsignTypeDataList().size()); }},
                 {this, &BuyPanel::fillType});
    _types->onRowTap({this, [this](ListRow& row) { chooseType(row.index()); }});
}

void BuyPanel::buildGoods() {
    ConsignModule::createComBg(_root.get(), Area)->pos(AreaX, 0);
    _root->add<Sprite9>("#common2plist/tongyong_biankuang_a.png", Goods)->pos(AreaX, GoodsY);
    _title = ConsignModule::createPanelTitle(_root.get(), 247, L("consign_buy_please_chose"))->pos(AreaX, TitleY);
    _empty = _root->add<NpcTips>(L("Consign_meiWuPingTiShi"), NpcTipsOptions{.scale = .8f});
    _empty->pos(AreaX, GoodsY)->visible(false);
    _list = _root->add<ListView>(GoodsView, GoodsStep)->columns(2)->delayCreate();
    _list->anchor(.5f, 0)->pos(AreaX, ListBottom);
    // The count is read from _mode at the time the list asks, so _mode has to be set before a
    // reload.
    _list->rows({this,
                 [this] {
                     bool hasParts = _mode == ConsignManager::SHOW_CONTENT;
                     return int(hasParts ? _processor->current().stypelist.size()
                                         : _processor->getCanShowConsignItems().size());
                 }},
                {this, &BuyPanel::fillGoods});
    auto* bar = _root->add<Sprite9>("#common2plist/tongyong_xianshikuang.png", SortBar);
    // Lines up the left edges of bar and frame: 107 - 283.5 + 104.5 puts the centre of the bar at
    // -72.
    bar->pos(AreaX - Goods.width / 2 + SortBar.width / 2, HeadY)->onTap({this, &BuyPanel::onSort});
    _sort = bar->add<Label>(L("consign_buy_sortPrice") + "↑", 20, Palette::COLOR_NEW_5);
    _sort->anchor(0, .5f)->pos(14, SortBar.height / 2);
    _arrow = bar->add<Sprite>("#main2plist/cm_but_shousuo_normal.png")->scale(.8f)->rotation(270);
    _arrow->pos(SortBar.width - 23, SortBar.height / 2);
    _root->add<Button>(UIUtil::YELLOW, L("consign_buy_search"), 24)
        ->size(SearchSize)
        ->pos(AreaX + Goods.width / 2 - SearchSize.width / 2, HeadY)
        ->onTap({this, &BuyPanel::onSearch});
}

void BuyPanel::registerAll(bool isRegister) {
    BasePage::registerAll(isRegister);
    registerCmd(&BuyPanel::onGCGetConsignItemsRsp, isRegister);
    registerCmd(&BuyPanel::onGCGetConsignCollectRsp, isRegister);
    registerCmd(&BuyPanel::onGCConsignAddCollectRsp, isRegister);
    registerCmd(&BuyPanel::onGCConsignSubCollectRsp, isRegister);
    registerCmd(&BuyPanel::onGCConsignBuyRsp, isRegister);
}

void BuyPanel::onChosen(const Data&) {
    // Comes before the buttons are gathered, because refreshing the categories replaces the
    // children of their rows.
    updateSelectTag();
    std::vector<Node*> buttons;
    for (ListRow* row : _types->loadedRows())
        for (const Ref<Node>& button : row->children()) buttons.push_back(button.get());
    the<UIManager>().showObjListAction(buttons, {.vdirection = ObjListAction::Down});
}

// ---- categories

void BuyPanel::fillType(ListRow& row) {
    row.removeChildren();
    bool isChosen = row.index() == _processor->getCurTag();
    auto* button = row.add<Sprite9>(
        isChosen ? "#common2plist/cm_but_tuhuang_pressed.png" : "#common2plist/cm_but_tuhuang_normal.png", TypeSize);
    button->pos(row.width() / 2, row.height() / 2);
    // Rows count from 1 and the vector from 0, so row 1 shows entry 0. The current tag is compared
    // with the row index and counts from 1 too.
    const auto& type = _processor->getConsignTypeDataList()[std::size_t(row.index() - 1)];
    button->add<Label>(type.name, 24, isChosen ? ChosenColor : TypeColor)->pos(TypeSize.width / 2, TypeSize.height / 2);
}

void BuyPanel::chooseType(int tag) {
    // Only the sound depends on a change. Tapping the current category again still resets the
    // right side, which leads from the goods back to the parts.
    if (tag != _processor->getCurTag()) the<AudioManager>().playAudio(TapSound);
    _processor->setCurTag(tag);
    updateSelectTag();
}

void BuyPanel::updateSelectTag() {
    const auto& type = _processor->current();
    _types->refresh();
    // Empties the goods first, so that a category with parts doesn't keep those of the one before.
    _processor->showNothing();
    if (type.selectType == ConsignManager::SELECT_COLLECT_TYPE) {
        // What is already known as collected is shown at once; the answer to this request
        // refreshes it through updateGoods().
        request(CGGetConsignCollectReq{});
        _processor->showCollected();
        return resetGoodsView(ConsignManager::SHOW_ITEM);
    }
    if (!type.stypelist.empty()) return resetGoodsView(ConsignManager::SHOW_CONTENT);
    _processor->showConsignItemsOther(int(type.objType));
    resetGoodsView(ConsignManager::SHOW_ITEM);
}

void BuyPanel::chooseSubType(const BuyPanelProcessor::SubType& part) {
    const auto& type = _processor->current();
    // Here the key is only a piece of an item id and is joined to the objType by bits: 0x500 and 3
    // would give 0x503. Otherwise the key is itself the type to look for.
    if (type.selectType == ConsignManager::SELECT_ITEM_TYPE)
        _processor->showConsignItems(ItemId(type.objType | part.key), true);
    else _processor->showConsignItemsOther(int(part.key));
    resetGoodsView(ConsignManager::SHOW_ITEM);
}

// ---- goods

void BuyPanel::resetGoodsView(ConsignManager::ShowMode mode) {
    bool hasParts = mode == ConsignManager::SHOW_CONTENT;
    // Set before select() and reload(), since both the row callbacks and select() read it.
    _mode = mode;
    _title->visible(hasParts);
    _empty->visible(!hasParts && _processor->getCanShowConsignItems().empty());
    // A choice from the former content must not stay open to buying, so both buttons go grey until
    // a new tap.
    select(0);
    // The parts get a lower view: from the list's bottom near -190 it reaches up to about 80,
    // which leaves the title at 110 free.
    _list->size(hasParts ? PartsView : GoodsView);
    _list->reload();
}

// The same list, with what is on sale now: the player stays where he is in it.
void BuyPanel::updateGoods() {
    // An answer may come while the parts are shown; there are no goods to renew then.
    if (_mode != ConsignManager::SHOW_ITEM) return;
    // Has to come before selected(), which searches the renewed goods.
    _processor->findAgain();
    _empty->visible(_processor->getCanShowConsignItems().empty());
    // Keeps the choice if the item is still there and drops it if it is gone. select() also
    // redraws the rows.
    select(selected() ? _selected : 0);
}

void BuyPanel::fillGoods(ListRow& row) {
    // Rows are filled again on each refresh, so the former content has to go first.
    row.removeChildren();
    std::size_t index = std::size_t(row.index() - 1);
    bool hasParts = _mode == ConsignManager::SHOW_CONTENT;
    row.size(row.width(), hasParts ? PartStep : GoodsStep);
    if (hasParts) {
        const auto& part = _processor->current().stypelist[index];
        row.add<Button>("#common2plist/cm_but_fenlei_normal.png", part.name, 20)
            ->labelColor(Palette::COLOR_NEW_5)
            ->labelOutline({}, 0)
            ->size(PartSize)
            ->pos(row.width() / 2, PartStep / 2)
            ->onTap({this, [this, part] { chooseSubType(part); }});
        return;
    }
    const ConsignItem& item = _processor->getCanShowConsignItems()[index];
    // The handler keeps the sId and not the item, whose place in the goods may change when they
    // are searched again.
    ItemSId sId = item.itemData.sId;
    auto* cell = row.add<SalesCell>(item)->anchor(.5f, .5f)->pos(row.width() / 2, GoodsStep / 2);
    cell->setCollectState(the<ConsignManager>().isCollected(sId))->setSelectState(sId == _selected);
    cell->onTap({this, [this, sId] { select(sId); }});
}

// Points into the processor's goods, so use it before they are searched again. Null if nothing is
// chosen or the chosen item is no longer among them.
const ConsignItem* BuyPanel::selected() const {
    const auto& items = _processor->getCanShowConsignItems();
    auto found = std::ranges::find(items, _selected, [](const ConsignItem& item) { return item.itemData.sId; });
    return _selected && found != items.end() ? &*found : nullptr;
}

void BuyPanel::select(ItemSId sId) {
    _selected = sId;
    // Id 0 means no choice: the text falls back to the one for collecting, and both buttons are
    // grey and take no touch.
    bool isCollected = sId && the<ConsignManager>().isCollected(sId);
    _collect->text(L(isCollected ? "consign_buy_cancelInterest" : "consign_buy_interest"));
    for (Button* button : {_collect, _buy}) button->grey(!sId, true)->touchable(sId);
    // Refilling the rows moves the selection mark and renews the collected marks, for which
    // fillGoods() asks again.
    if (_mode == ConsignManager::SHOW_ITEM) _list->refresh();
}

// ---- what the player does

void BuyPanel::onSort() {
    the<AudioManager>().playAudio(TapSound);
    _processor->setAsce(!_processor->isAsce());
    _sort->text(L("consign_buy_sortPrice") + (_processor->isAsce() ? "↑" : "↓"));
    _arrow->rotation(_processor->isAsce() ? 270 : 90);
    // Goes through the full reset, so a new order also drops the choice. While parts are shown,
    // only the label and the arrow change here.
    if (_mode == ConsignManager::SHOW_ITEM) resetGoodsView(_mode);
}

void BuyPanel::onSearch() {
    // The pop works on the same processor, so its results are already there when onSearch switches
    // to the goods, even from a view of parts.
    the<ModuleManager>().open(SearchPopData{.processor = _processor,
                                            .onSearch = {this, [this] { resetGoodsView(ConsignManager::SHOW_ITEM); }}});
}

void BuyPanel::onCollect() {
    if (!selected()) return;
    // Text and mark don't change here but when the answer arrives and calls select() with the same
    // id.
    if (the<ConsignManager>().isCollected(_selected)) request(CGConsignSubCollectReq{_selected});
    else request(CGConsignAddCollectReq{_selected});
}

void BuyPanel::onBuy() {
    const ConsignItem* item = selected();
    if (!item) return;
    // The pop gets its own ItemData, made from the entry, since the goods may be renewed while it
    // is open. The purchase uses the id and count that the pop hands back.
    the<ModuleManager>().open(CellPopData{.itemData = new ItemData(item->itemData),
                                          .consignItem = *item,
                                          .rBtnName = L("consign_buy_buy"),
                                          .lBtnName = L("consign_buy_cancel"),
                                          .rBtnCallback = {this, [this](const CellPopData::Choice& choice) {
                                                               request(CGConsignBuyReq{choice.sId, choice.count});
                                                           }}});
}

} // namespace zk
