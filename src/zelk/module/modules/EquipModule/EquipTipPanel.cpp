/*
 * Shows a piece of equipment on its own page and, a moment later, the piece worn in the same slot
 * beside it. Loading copies the data, builds the page, adds the buttons its mode calls for and
 * lays it out; compare then adds the second page, marks which piece is stronger and lays both out
 * again. The handlers that act on the piece do their work first and close the panel last, because
 * unloading empties the data they read.
 */
#include "module/modules/EquipModule/EquipTipPanel.h"

#include "engine/Action.h"
#include "events/Bag.h"
#include "loaddata/Forge.h"
#include "loaddata/Role.h"
#include "module/ModuleManager.h"
#include "module/common/NodeUtil.h"
#include "module/common/window/SaleWindow.h"
#include "module/manager/ItemUse.h"
#include "module/manager/TipsWordManager.h"
#include "protocol/Bag.h"
#include "state/item/BagManager.h"
#include "state/item/EquipManager.h"
#include "state/item/ForgeManager.h"

namespace zk {

ZK_MODULE(EquipTipPanel)

namespace {

constexpr float PageX = 145, ComparesAfter = .05f;
constexpr std::string_view Warehouse = "Warehouse", Better = "#common2plist/beibao_lvjiantou.png",
                           Worse = "#common2plist/beibao_hongjiantou.png";

} // namespace

void EquipTipPanel::registerAll(bool isRegister) {
    UIModule::registerAll(isRegister);
    // onDress, forge and renew send this same event, so the panel closes itself by hearing its own
    // dispatch.
    addEvent(EventName::CLOSE_EQUIP_TIP, &EquipTipPanel::closeSelf, isRegister, MsgManager::MSG_MIN_LEVEL);
}

void EquipTipPanel::doLoad(const Data& loadData) {
    UIModule::doLoad(loadData);
    const auto* data = loadData.find<EquipTipsData>();
    _data = data ? *data : EquipTipsData();
    NodeUtil::newShield(_root.get(), {this, &EquipTipPanel::closeSelf}, 128);
    // With no piece, or one without a config, just the shield is up and its callback still closes
    // the panel. _basePage stays null, so neither layOut nor compare may run from here.
    if (!_data.itemData || !the<EquipManager>().getEquipCfg(_data.itemData->getItemId())) return;
    _basePage = new EquipTipPage(_root.get(), _data);
    if (!_data.notBtns) _basePage->addFuncBtns(buttons());
    // An unset mode counts as CUSTOMIZE here. The figure therefore appears unasked for an unset
    // mode, CUSTOMIZE and OTHER, while in BAG and ROLE it waits for its button.
    bool looksAtOnce = !_data.notBtns && _data.mode.value_or(CUSTOMIZE) != BAG && _data.mode != ROLE;
    if (looksAtOnce && _basePage->hasSpine()) _basePage->showSpine();
    layOut();
    if (!_data.noCompare && _data.mode != ROLE)
        _root->run(sequence({delay(ComparesAfter), call({this, &EquipTipPanel::compare})}));
}

void EquipTipPanel::doUnLoad(const Data& loadData) {
    // Each field is emptied before its page is disposed, so code that runs during dispose finds
    // null instead of a page that is half gone.
    for (Ref<EquipTipPage>* page : {&_basePage, &_roleEquipPage})
        if (Ref<EquipTipPage> held = std::exchange(*page, nullptr)) held->dispose();
    _data = {};
    UIModule::doUnLoad(loadData);
}

// An empty slot, or a worn piece without a config, leaves the single page as it stands. Equal
// points set no arrow.
void EquipTipPanel::compare() {
    Ref<ItemData> worn = the<BagManager>().getEquipByPos(BagManager::getEquipPos(_data.itemData->getItemId()));
    if (!worn || !the<EquipManager>().getEquipCfg(worn->getItemId())) return;
    _roleEquipPage = new EquipTipPage(
        _root.get(), {.itemData = worn, .mode = ROLE, .eqstreData = worn->getEqstreData(), .notBtns = true});
    std::int64_t own = _basePage->calcEquipPoint(), other = _roleEquipPage->calcEquipPoint();
    if (own != other) _basePage->setContrast(own > other ? Better : Worse);
    layOut();
}

// With two pages their tops are level.
void EquipTipPanel::layOut() {
    // Half the taller page is the common top. With heights 400 and 600 it is 300: the first page
    // goes to 300 - 200 = 100 and the worn one to 300 - 300 = 0. A page alone gets 0.
    float highest = std::max(_basePage->height(), _roleEquipPage ? _roleEquipPage->height() : 0) / 2;
    float middle = _roleEquipPage ? highest : _basePage->height() / 2;
    _basePage->getRoot()->pos(PageX, middle - _basePage->height() / 2);
    if (_roleEquipPage) _roleEquipPage->getRoot()->pos(-PageX, highest - _roleEquipPage->height() / 2);
}

// ---- what can be done with it

std::vector<EquipTipsData::Button> EquipTipPanel::buttons() const {
    // The method is const, yet the callbacks must change the panel later, so they hold it without
    // const.
    auto* self = const_cast<EquipTipPanel*>(this);
    // Valid because doLoad has checked this config before it asks for the buttons. _basePage must
    // be set by then as well.
    const ItemConfig& cfg = *the<EquipManager>().getEquipCfg(_data.itemData->getItemId());
    bool isStoring = the<ModuleManager>().isOpen(Warehouse);
    std::vector<EquipTipsData::Button> all;
    if (_basePage->hasSpine()) all.push_back({"查看形象", {self, [self] { self->_basePage->showSpine(); }}});
    // Custom buttons are added for an explicit CUSTOMIZE, not for an unset mode.
    if (!_data.mode) return all;
    switch (*_data.mode) {
    case CUSTOMIZE: all.insert(all.end(), _data.customBtnInfo.begin(), _data.customBtnInfo.end()); break;
    case BAG:
        all.push_back({"穿上", {self, &EquipTipPanel::onDress}});
        // While the warehouse is open, storing takes the place of selling, even for a piece that
        // could be sold.
        if (isStoring) all.push_back({"存入", {self, [self] { self->move(true); }}});
        else if (canBeSold(cfg)) all.push_back({"出售", {self, &EquipTipPanel::onSell}});
        break;
    case ROLE:
        // A piece for this slot can be renewed but gets neither of the two forge buttons.
        if (BagManager::getEquipPos(_data.itemData->getItemId()) == GameDef::SHOUHU) {
            all.push_back({"续费", {self, &EquipTipPanel::renew}});
            break;
        }
        all.push_back({"强化", {self, [self] { self->forge(ForgeManager::type_intensify); }}});
        all.push_back({"镶嵌", {self, [self] { self->forge(ForgeManager::type_gemmounting); }}});
        break;
    default:
        if (isStoring) all.push_back({"取出", {self, [self] { self->move(false); }}});
    }
    return all;
}

// An empty reason means the piece can be worn. If it is no longer there nothing is requested, and
// the panel closes in either case.
void EquipTipPanel::onDress() {
    std::string why = the<BagManager>().whyNotUsable(*_data.itemData);
    if (!why.empty()) the<TipsWordManager>().showWord(why);
    else if (GameUtil::isStillThere(*_data.itemData)) request(CGDressEquipReq{_data.itemData->getPos()});
    the<EventManager>().dispatchEvent(EventName::CLOSE_EQUIP_TIP);
}

void EquipTipPanel::onSell() {
    askToSell(_root.get(), *the<EquipManager>().getEquipCfg(_data.itemData->getItemId()), 1,
              {this, [this] {
                   // The answer comes some time after the question, so the piece is looked up
                   // again before its position is sent.
                   if (GameUtil::isStillThere(*_data.itemData)) request(CGRecycleReq{{_data.itemData->getPos()}});
                   closeSelf();
               }});
}

void EquipTipPanel::move(bool intoWarehouse) {
    the<EventManager>().dispatchEvent(
        EventName::WAREHOUSE_PROCESSOR_ITEM_OPERATES,
        MoveItemsEvent{intoWarehouse ? DepotMove::Store : DepotMove::TakeOut, {_data.itemData->getPos()}});
    closeSelf();
}

void EquipTipPanel::forge(int page) {
    the<ModuleManager>().openOrTell(ForgeData{.openPage = page});
    the<EventManager>().dispatchEvent(EventName::CLOSE_EQUIP_TIP);
}

void EquipTipPanel::renew() {
    // The id is read before the closing event goes out, since unloading clears _data.
    the<ModuleManager>().openOrTell(ShouhuTipsData{.equipId = _data.itemData->getItemId()});
    the<EventManager>().dispatchEvent(EventName::CLOSE_EQUIP_TIP);
}

} // namespace zk
