/*
 * Runs the selling page: the player's stalls on one side, the sellable part of the bag on the
 * other. Tapping a bag item opens CellPop, whose answer leads through a confirmation to the
 * request that puts it up. Tapping a stall opens CellPop to take it off or put it up again. The
 * stalls come from ConsignManager and are redrawn when the server's reply arrives; _goods is the
 * page's own filtered copy of the bag, and must be rebuilt before the bag list is refreshed.
 */
#include "module/modules/ConsignModule/SalePanel.h"

#include "core/Language.h"
#include "core/Questions.h"
#include "engine/Label.h"
#include "engine/ListView.h"
#include "engine/Sprite.h"
#include "module/ModuleManager.h"
#include "module/UIManager.h"
#include "module/common/NpcTips.h"
#include "module/common/choice/TabColumn.h"
#include "module/common/item/ItemCell.h"
#include "module/manager/AlertManager.h"
#include "module/manager/TipsWordManager.h"
#include "module/modules/ConsignModule/ConsignModule.h"
#include "module/modules/ConsignModule/SalesCell.h"
#include "module/util/Palette.h"
#include "protocol/ObjType.h"
#include "state/item/BagManager.h"
#include "state/player/RoleManager.h"
#include "state/shop/ConsignManager.h"

namespace zk {

ZK_ASKS(CGConsignBoothReq)

ZK_PAGE(SalePanel)

namespace {

constexpr Size Stalls{632, 450}, StallView{586, 330}, Bag{206, 450}, BagView{190, 416}, Tab{44, 110};
// BottomY is the height that createBaseBtn gives the buttons, -262, so the count of stalls lines
// up with them; change them together.
constexpr float StallsX = -104, BagX = 317, TitleY = 192, StallsY = -20, CountX = -96, BottomY = -262, KindsX = 444;
constexpr float StallStep = 104, CellStep = 84;
// Deposit must equal the constant in CellPop, which shows it to the player before this page checks
// it.
constexpr int Cells = 48, Hours = 72, Deposit = 100; // taels

} // namespace

SalePanel::SalePanel(Node* container) : BasePage(container) {
    buildStalls();
    buildBag();
    _count = _root->add<Label>("", 22, Palette::COLOR_NEW_5)->pos(CountX, BottomY);
    ConsignModule::createBaseBtn(_root.get(), 1, L("consign_sale_record"),
                                 {this, [] { the<ModuleManager>().open("ConsignRecordPop"); }});
    ConsignModule::createBaseBtn(
        _root.get(), 0, L("consign_sale_sendAd"),
        {this, [this] {
             the<ModuleManager>().open(AdvertisePopData{
                 {this, [this](const ConsignItem& item) { request(CGConsignADReq{item.itemData.sId}); }}});
         }});
}

void SalePanel::buildStalls() {
    ConsignModule::createComBg(_root.get(), Stalls)->pos(StallsX, 0);
    ConsignModule::createPanelTitle(_root.get(), 247, L("consign_sale_mystall"))->pos(StallsX, TitleY);
    _stalls = _root->add<ListView>(StallView, StallStep)->columns(2)->delayCreate();
    _stalls->anchor(.5f, .5f)->pos(StallsX, StallsY);
    _stalls->rows({this, [] { return int(the<ConsignManager>().getStalls().size()); }}, {this, &SalePanel::fillStall});
    _empty = _root->add<NpcTips>(L("trade_no_stalls"), NpcTipsOptions{.scale = .8f});
    // Stays hidden until onGCConsignBoothRsp knows whether there are stalls.
    _empty->pos(StallsX, StallsY)->visible(false);
}

void SalePanel::buildBag() {
    ConsignModule::createComBg(_root.get(), Bag)->pos(BagX, 0);
    _bag = _root->add<ListView>(BagView, CellStep)->columns(2);
    _bag->anchor(.5f, .5f)->pos(BagX, 0);
    // The number of cells is fixed, so the grid keeps its shape with few goods; fillItem leaves
    // the rest empty.
    _bag->rows({this, [] { return Cells; }}, {this, &SalePanel::fillItem});
    _kinds = _root->add<TabColumn>(std::vector{L("consign_sale_pro"), L("consign_sale_equip")}, Tab,
                                   Callback<void(int)>{this, &SalePanel::chooseKind}, 20.f);
    // Selecting the kind already held changes nothing in chooseKind, so the bag is first filled by
    // onChosen.
    _kinds->select(_kind)->pos(KindsX, Bag.height / 2 - 6);
}

void SalePanel::registerAll(bool isRegister) {
    BasePage::registerAll(isRegister);
    registerCmd(&SalePanel::onGCConsignBoothRsp, isRegister);
    registerCmd(&SalePanel::onGCConsignDealRecordRsp, isRegister);
    registerCmd(&SalePanel::onGCItemChangeNotify, isRegister);
}

void SalePanel::doLoad(const Data&) { request(CGConsignBoothReq{}); }

// Draws with what is known at the moment; the reply to doLoad's request brings the stalls up to
// date later.
void SalePanel::onChosen(const Data&) {
    showBag();
    showStalls();
}

// ---- what he has to sell

// Only soldiers' equipment is traded here.
void SalePanel::sortBag() {
    _goods.clear();
    for (const auto& [pos, item] : the<BagManager>().getBagItems()) {
        ItemId id = item->getItemId();
        // The Equips tab takes soldiers' equipment, the other tab whatever is not equipment, so
        // the player's own gear appears in neither. Items whose bind value is not 1 are dropped
        // from both.
        bool fits = _kind == Equips ? ObjType::isSoldierEquip(id) : !ObjType::isEquip(id);
        if (item->getBind() == 1 && fits) _goods.push_back(item);
    }
}

void SalePanel::showBag() {
    sortBag();
    _bag->reload();
    std::vector<Node*> cells;
    // The animation wants the cells themselves, so they are collected from the rows that exist
    // after the reload. The 2 matches the columns of the list.
    for (ListRow* row : _bag->loadedRows())
        for (const Ref<Node>& cell : row->children()) cells.push_back(cell.get());
    the<UIManager>().showObjListAction(cells, {.vdirection = ObjListAction::Up, .number = 2});
}

void SalePanel::fillItem(ListRow& row) {
    // A row gets its ItemCell once and keeps it. The cast relies on that cell being the row's
    // first child, so nothing else may be added before it.
    auto* cell = row.isNew() ? row.add<ItemCell>() : static_cast<ItemCell*>(row.children().front().get());
    std::size_t index = std::size_t(row.index() - 1);
    cell->anchor(.5f, .5f)->pos(row.width() / 2, CellStep / 2);
    // Rows count from 1: with 5 goods, row 6 has index 5 and is emptied, which matters when the
    // cell showed an item before.
    if (index >= _goods.size()) return void(cell->clear());
    cell->setItemData(_goods[index].get())->setClickFunction({this, &SalePanel::putUp});
}

void SalePanel::chooseKind(int kind) {
    if (std::exchange(_kind, kind) != kind) showBag();
}

void SalePanel::onGCItemChangeNotify(const GCItemChangeNotify&) {
    // fillItem reads _goods, so the filter has to run before the refresh. The list is refreshed
    // without the opening animation of showBag.
    sortBag();
    _bag->refresh();
}

void SalePanel::putUp(const Ref<ItemData>& item) {
    if (!item) return;
    // No consignItem is given, so CellPop lets the player set count and price. As lBtnCallback is
    // not set, it shows a single button.
    the<ModuleManager>().open(CellPopData{.mode = 2,
                                          .itemData = item,
                                          .rBtnName = L("consign_pop_online"),
                                          .lBtnName = L("consign_pop_sealtoss"),
                                          .rBtnCallback = {this, &SalePanel::askToPutUp}});
}

// The bag may change while he thinks about it: only the piece that he has chosen is put up.
void SalePanel::askToPutUp(const CellPopData::Choice& choice) {
    const PlayerRecord* human = the<RoleManager>().getHumanData();
    // Checked before asking, so a player with 99 taels gets the hint instead of a question; 100 is
    // enough.
    if (!human || human->getTael() < Deposit)
        return the<TipsWordManager>().showWord(L("SalePanelProcessor_yinLianBuZhu"));
    // Holds the choice by value, since the answer comes after this method has returned. The
    // position finds the item and the sId proves it is the same one, for another may have moved
    // into that place.
    auto answer = [this, choice](AlertMode mode) {
        const ItemData* item = the<BagManager>().getBagDataByPos(choice.pos);
        if (mode == AlertMode::YES && item && item->getSId() == choice.sId)
            request(CGConsignAddBoothReq{choice.pos, choice.count, choice.price});
    };
    const ItemData* item = the<BagManager>().getBagDataByPos(choice.pos);
    // The item may be gone by now; the text then has an empty name, and the check in the answer
    // stops the request.
    const ItemConfig* cfg = item ? the<BagManager>().getCfg(item->getItemId()) : nullptr;
    std::string price = L("trade_put_up", cfg ? cfg->name : "", choice.count, choice.price); // he sees it once more
    the<AlertManager>().showAlert({.alertType = AlertType::CONSIGN_ADDSTALL_TIPS,
                                   .content = price + "\n" + L("SalePanelProcessor_shangJiaTiShi", Hours, Deposit),
                                   .finishHandler = {this, answer},
                                   .yesLabel = L("SalePanelProcessor_shangJiaChuShou"),
                                   .noLabel = L("SalePanelProcessor_quXiao"),
                                   .size = {480, 270},
                                   .btnConY = -90,
                                   .noShowTip = AlertNoShowTips::NO_TIP_THIS_LOGIN});
}

// ---- his stalls

void SalePanel::showStalls() {
    // The number and the rows both come from ConsignManager, so they agree with each other whoever
    // calls this.
    _count->text(L("consign_sale_stallnum", int(the<ConsignManager>().getStalls().size())));
    _stalls->show();
}

void SalePanel::onGCConsignBoothRsp(const GCConsignBoothRsp& own) {
    // Only the server's reply decides about the note; showStalls leaves it as it is.
    _empty->visible(own.itemList.empty());
    showStalls();
}

void SalePanel::fillStall(ListRow& row) {
    row.removeChildren();
    const ConsignItem& stall = the<ConsignManager>().getStalls()[std::size_t(row.index() - 1)];
    auto* cell = row.add<SalesCell>(stall)->anchor(.5f, .5f)->pos(row.width() / 2, StallStep / 2);
    // The stall is captured as a copy, because the manager's list may be replaced before the
    // player taps.
    cell->onTap({this, [this, stall] { changeStall(stall); }});
}

void SalePanel::changeStall(const ConsignItem& stall) {
    the<ModuleManager>().open(CellPopData{
        .mode = 2,
        .itemData = new ItemData(stall.itemData),
        .consignItem = stall,
        .rBtnName = L("consign_pop_offline"),
        .lBtnName = L("consign_pop_reonline"),
        .rBtnCallback = {this,
                         [this](const CellPopData::Choice& choice) { request(CGConsignSubBoothReq{choice.sId}); }},
        .lBtnCallback = {this,
                         [this](const CellPopData::Choice& choice) { request(CGConsignReBoothReq{choice.sId}); }}});
}

void SalePanel::onGCConsignDealRecordRsp(const GCConsignDealRecordRsp& deals) {
    // A sale changes the stalls, so they are requested again, and the reply redraws them through
    // onGCConsignBoothRsp. Records of purchases alone cause no request.
    if (!deals.sell.empty()) request(CGConsignBoothReq{});
}

} // namespace zk
