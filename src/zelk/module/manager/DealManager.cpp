/*
 * Leads a swap of items and money between two players, from the invitation to its end. The
 * server's trade data opens it and replaces _data each time, while the player's own offer grows in
 * _items and _money until sendReady() locks it; once both sides are ready, onSureDeal() agrees.
 * Whichever way a swap ends, closeScreens() resets its state. Only _asksHim, the player whose
 * question is open, and _left, the swap he has cancelled, outlive that.
 */
#include "module/manager/DealManager.h"

#include "base/Clock.h"
#include "core/Language.h"
#include "core/Spending.h"
#include "events/Module.h"
#include "events/Shop.h"
#include "loaddata/Deal.h"
#include "module/ModuleManager.h"
#include "module/manager/AlertManager.h"
#include "module/manager/Busy.h"
#include "module/manager/TipsWordManager.h"
#include "protocol/RoleProp.h"
#include "state/item/BagManager.h"
#include "state/people/FriendManager.h"
#include "state/player/RoleManager.h"

#include <algorithm>

namespace zk {

ZK_MANAGER(DealManager)
ZK_SPENDS(CGTradeReadyReq, GCTradeDataNotify)
ZK_SPENDS(CGTradeSureReq, GCTradeDataNotify)

namespace {

constexpr std::string_view ClockTimer = "DealManager_clock", ClosedTimer = "DealManager_closed";
constexpr std::string_view Prepares = "Deal", Agrees = "DealSure";
constexpr int Patience = 5; // seconds that the server may be late with the end

// Looks by sId because a position in the bag changes when it is sorted. The piece still belongs to
// the bag.
const ItemData* findPiece(ItemSId sId) {
    for (const auto& [pos, item] : the<BagManager>().getBagItems())
        if (item->getSId() == sId) return item.get();
    return nullptr;
}

} // namespace

void DealManager::registerAll(bool isRegister) {
    registerCmd(&DealManager::onGCTradeInviteNotify, isRegister);
    registerCmd(&DealManager::onGCTradeDataNotify, isRegister);
    registerCmd(&DealManager::onGCTradeEndNotify, isRegister);
    // followItems() looks the pieces up in the bag, so the bag has to have taken the change in
    // before these two handlers run.
    constexpr int AfterTheBag = MsgManager::MSG_STATE_LEVEL - 1;
    registerCmd(&DealManager::onItemChange, isRegister, AfterTheBag);
    registerCmd(&DealManager::onBagSort, isRegister, AfterTheBag);
    addEvent(EventName::NET_STATUS_CHANGE, &DealManager::onNetStatus, isRegister);
    addEvent(EventName::MODULABLE_UNLOADED, &DealManager::onScreenClosed, isRegister);
}

void DealManager::clear() {
    _asksHim.clear();
    _left = 0;
    closeScreens();
}

// ---- one asks, the other answers

bool DealManager::requestToDeal(const PlayerId& playerId, const std::string& name) {
    // The comma shows the tip and still returns false.
    if (_isDealing) return the<TipsWordManager>().showKey("trade_under_way"), false;
    if (playerId.empty() || playerId == the<RoleManager>().getPlayerId())
        return the<TipsWordManager>().showKey("trade_asked_end_4", name), false;
    request(CGTradeInviteReq{playerId});
    the<TipsWordManager>().showKey("trade_asked", name);
    return true;
}

void DealManager::answer(const PlayerId& playerId, bool isAccepted, bool isBusy) {
    // Only the answer to the open question clears it. If A's question is open and B is turned away
    // as busy, A's stays.
    if (_asksHim == playerId) _asksHim.clear();
    request(CGTradeAnswerReq{playerId, isAccepted, isBusy});
}

void DealManager::onGCTradeInviteNotify(const GCTradeInviteNotify& invitation) {
    const PlayerInfo& other = invitation.playerInfo;
    if (_asksHim == other.playerId) return; // he is still thinking about it
    // This is a plain refusal; only the line below says that he is busy.
    if (the<FriendManager>().isBlackFriendList(other.playerId)) return answer(other.playerId, false);
    if (_isDealing || !_asksHim.empty() || isPlayerBusy()) return answer(other.playerId, false, true);
    _asksHim = other.playerId;
    the<AlertManager>().showAlert(
        {.alertType = AlertType::DEAL_TIPS,
         .content = L("trade_asks", other.name),
         .finishHandler = {this, [this, id = other.playerId](AlertMode mode) { answer(id, mode == AlertMode::YES); }}});
}

// ---- what the player puts in

std::int64_t DealManager::getLocalDealMoney(int type) const {
    auto found = _money.find(type);
    return found == _money.end() ? 0 : found->second;
}

std::vector<ItemRecord> DealManager::packItemDataList(bool isSelf) const {
    if (!isSelf) return _data.other.itemList;
    // Once the server has confirmed the offer, its list counts. Until then the list is built from
    // the bag, with the count that is offered: 3 out of a stack of 20 show as 3.
    if (_data.own.isReady) return _data.own.itemList;
    std::vector<ItemRecord> list;
    for (const DealItem& entry : _items)
        if (const ItemData* item = the<BagManager>().getBagDataByPos(entry.itemPos)) {
            list.push_back(item->record());
            list.back().count = entry.count;
        }
    return list;
}

void DealManager::pushDealItem(int pos, std::int64_t count, bool isOut) {
    const ItemData* item = the<BagManager>().getBagDataByPos(pos);
    // followItems() drops what fails the same getBind() test, so the two have to agree.
    if (!item || !item->getBind() || _sentReady || count <= 0) return;
    auto entry = std::ranges::find(_items, pos, &DealItem::itemPos);
    if (entry == _items.end()) {
        if (isOut) return;
        if (_items.size() >= MostItems) return the<TipsWordManager>().showKey("trade_most_items", MostItems);
        // A new entry starts at 0 and goes through the same sum as an old one.
        entry = _items.insert(_items.end(), {pos, 0, item->getSId()});
    }
    // Cutting the count to the stack before adding keeps a huge one from overflowing. With 15 of
    // 20 in the offer, 10 more make 25, which the next line cuts to 20; taking 30 out gives -15,
    // so 0, and the entry goes.
    std::int64_t now = isOut ? entry->count - count : entry->count + std::min<std::int64_t>(count, item->getCount());
    entry->count = int(std::clamp<std::int64_t>(now, 0, item->getCount()));
    if (entry->count == 0) _items.erase(entry);
    changed();
}

void DealManager::removeItem(int pos) {
    if (_sentReady) return;
    std::erase_if(_items, [pos](const DealItem& entry) { return entry.itemPos == pos; });
    changed();
}

void DealManager::pushDealMoney(int itemType, std::int64_t count, bool isOut) {
    if (_sentReady || (itemType != RoleProp::gold && itemType != RoleProp::tael)) return;
    // A held sum below 0 would turn the bounds of the clamp round, which is undefined.
    std::int64_t held = std::max<std::int64_t>(0, the<RoleManager>().getProp(itemType));
    // Unlike with items, putting in sets the sum and only taking out counts from the old one. Of
    // 500 held, putting in 800 gives 500, and taking out 200 then leaves 300.
    std::int64_t sum = isOut ? getLocalDealMoney(itemType) - std::max<std::int64_t>(0, count) : count;
    _money[itemType] = std::clamp<std::int64_t>(sum, 0, held);
    changed();
}

// What is in the offer may have moved in the bag, or left it.
void DealManager::followItems() {
    // After sendReady() the positions and counts have gone to the server, so the offer stays as it
    // was sent.
    if (_items.empty() || _sentReady) return;
    for (DealItem& entry : _items) {
        const ItemData* item = findPiece(entry.sId);
        entry.itemPos = item ? item->getPos() : 0;
        // A stack that has shrunk to 4 cuts an offer of 6 to 4; a piece that is gone gets 0 and is
        // erased below.
        entry.count = item && item->getBind() ? std::min(entry.count, item->getCount()) : 0;
    }
    std::erase_if(_items, [](const DealItem& entry) { return entry.count <= 0; });
    changed();
}

// ---- from the beginning to the end

void DealManager::onGCTradeDataNotify(const GCTradeDataNotify& data) {
    if (!data.tradeId || data.tradeId == _left) return; // sent before the server heard that he has left
    bool isNew = data.tradeId != _data.tradeId;
    // Has to come before _data is set, since it empties _data as well.
    if (isNew) closeScreens();
    _data = data;
    _dealer = Dealer{data.playerInfo.name, data.other.gold, data.other.tael};
    // Before he is ready his money is known only here, so an update caused by the other side must
    // not overwrite it.
    if (data.own.isReady) _money = {{RoleProp::gold, data.own.gold}, {RoleProp::tael, data.own.tael}};
    // The time is what has run already: 30 received at clock 100 gives a beginning at 70, so
    // getDealTime() starts from 30.
    _begunAt = the<Clock>().running() - std::clamp(data.time, 0, Lasts);
    if (isNew) {
        // Set before the window opens, because cancelDeal() tells the server only while this is
        // true, and it is needed if the opening fails.
        _isDealing = true;
        startClock(true);
        the<AlertManager>().clearAlert(AlertType::DEAL_TIPS);
        // answer() clears _asksHim and then still reads the id that it was given, so it gets a
        // copy.
        if (!_asksHim.empty()) answer(std::string(_asksHim), false, true);
        if (!the<ModuleManager>().open(Prepares)) return cancelDeal();
    }
    changed();
}

void DealManager::sendReady() {
    // The exchange locks the offer and lets a second press do nothing. Outside a swap it isn't
    // reached, so the flag stays false.
    if (!_isDealing || std::exchange(_sentReady, true)) return;
    CGTradeReadyReq offer{.gold = getLocalDealMoney(RoleProp::gold), .tael = getLocalDealMoney(RoleProp::tael)};
    for (const DealItem& entry : _items) offer.itemPosList.push_back({entry.itemPos, entry.count});
    request(offer);
}

void DealManager::onSureDeal() {
    // The exchange comes last, so a press before both are ready doesn't count as his agreement.
    if (!isPrepare(true) || !isPrepare(false) || std::exchange(_agreed, true)) return;
    request(CGTradeSureReq{_data.tradeId});
}

// Without his agreement nothing can have changed hands, so this needs no answer.
void DealManager::cancelDeal() {
    // The id has to be kept before closeScreens() empties _data; onGCTradeDataNotify() then
    // ignores what still arrives for this swap.
    if (_isDealing) request(CGTradeCancelReq{}), _left = _data.tradeId;
    closeScreens();
}

void DealManager::clearnDealdata() {
    _items.clear();
    _money.clear();
    _data.own = _data.other = {};
}

void DealManager::onGCTradeEndNotify(const GCTradeEndNotify& end) {
    // The number becomes part of a text key, so a reason outside the known range is told as the
    // nearest one.
    int reason = std::clamp(int(end.reason), int(TradeEnd::Done), int(TradeEnd::Changed));
    // With an id a swap has ended, and the windows close only if it is the current one, though the
    // tip comes either way. Without an id it was an invitation.
    if (end.tradeId) {
        if (end.tradeId == _data.tradeId) closeScreens();
        return the<TipsWordManager>().showKey("trade_end_" + std::to_string(reason), end.playerName);
    }
    if (end.reason == TradeEnd::Cancelled) {
        the<AlertManager>().clearAlert(AlertType::DEAL_TIPS);
        _asksHim.clear();
    }
    std::string key = "trade_asked_end_" + std::to_string(reason); // where it reads otherwise than for a swap
    // textOrKey() giving the key back means that there is no such text, so the one for a swap is
    // used.
    if (textOrKey(key) == key) key = "trade_end_" + std::to_string(reason);
    the<TipsWordManager>().showKey(key, end.playerName);
}

// The server ends the swap of who is gone. If he had agreed already, it may be done.
void DealManager::onNetStatus(const NetStatusEvent& event) {
    if (event.status == NetStatus::Success || event.status == NetStatus::Connecting) return;
    the<AlertManager>().clearAlert(AlertType::DEAL_TIPS);
    _asksHim.clear();
    _left = 0;
    if (!_isDealing) return;
    // The name has to be read before closeScreens() drops _dealer.
    if (_agreed) the<TipsWordManager>().showKey("trade_lost");
    else the<TipsWordManager>().showKey("trade_end_1", _dealer->name);
    closeScreens();
}

// Whoever closes the window before he has agreed doesn't want to swap. One screen may give way to the other.
void DealManager::onScreenClosed(const std::string& screen) {
    if (!_isDealing || _agreed || (screen != Prepares && screen != Agrees)) return;
    // It looks again one frame later, when the other screen has had time to open, and cancels only
    // if neither is there and he hasn't agreed meanwhile.
    the<SchedulerCaller>().addCaller(ClosedTimer,
                                     {this,
                                      [this] {
                                          auto& modules = the<ModuleManager>();
                                          if (!_agreed && !modules.isOpen(Prepares) && !modules.isOpen(Agrees))
                                              cancelDeal();
                                      }},
                                     1, 0);
}

void DealManager::changed() {
    showTexts();
    the<EventManager>().dispatchEvent(EventName::LOCAL_DEAL_UPDATA);
}

void DealManager::closeScreens() {
    // The flags fall before the screens close; otherwise onScreenClosed() would take these
    // closings for the player's own.
    _isDealing = _sentReady = _agreed = false;
    startClock(false);
    clearnDealdata();
    _data = {};
    _dealer.reset();
    _begunAt.reset();
    the<AlertManager>().clearAlert(AlertType::DEAL_CANCEL_TIPS);
    for (std::string_view screen : {DealSelectData::key, Prepares, Agrees}) the<ModuleManager>().close(screen);
}

// ---- the clock

std::optional<int> DealManager::getDealTime() const {
    // No value means that no swap has begun, which showTexts() shows as an empty text rather than
    // as 0.
    if (!_begunAt) return {};
    return std::max(0, int(the<Clock>().running() - *_begunAt));
}

void DealManager::startClock(bool start) {
    if (!start) return the<SchedulerCaller>().removeCaller(ClockTimer);
    the<SchedulerCaller>().addCaller(ClockTimer,
                                     {this,
                                      [this] {
                                          showTexts();
                                          // Normally the server ends the swap. If its word is
                                          // still missing after the extra seconds, the swap is
                                          // given up here, with another text if he had agreed and
                                          // the outcome is unknown.
                                          if (getDealTime().value_or(0) > Lasts + Patience) {
                                              the<TipsWordManager>().showKey(_agreed ? "trade_lost" : "trade_end_5");
                                              cancelDeal();
                                          }
                                      }},
                                     0, 1);
}

void DealManager::showTexts() {
    // During the extra seconds this stays at 0 instead of going below.
    std::string left = _begunAt ? std::to_string(std::max(0, Lasts - *getDealTime())) : "";
    for (const Weak<Label>& label : {_timeText, _timeText2})
        if (label.get()) label.get()->text(left);
    // The labels are held weakly, so one whose window has closed is passed over.
    if (_prepareText.get()) _prepareText.get()->text(L(isPrepare(false) ? "trade_other_ready" : "Deal_duiFangZengZai"));
}

} // namespace zk
