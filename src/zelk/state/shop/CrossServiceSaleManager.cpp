/*
 * Holds the auction lots as the server last told them and turns them into texts for the screen. A
 * full list replaces all lots; the smaller messages then alter the state or the bids of a lot that
 * is already there. What changes during the auction is read through lot(), what is fixed through
 * row(), both by the same id.
 */
#include "state/shop/CrossServiceSaleManager.h"

#include "base/Clock.h"
#include "base/Numbers.h"
#include "core/Date.h"
#include "core/Language.h"
#include "core/Spending.h"
#include "core/Tables.h"

#include <algorithm>

namespace zk {

ZK_MANAGER(CrossServiceSaleManager)
ZK_SPENDS(CGOfferPriceReq, GCMaxPriceNotify)

void CrossServiceSaleManager::registerAll(bool isRegister) {
    registerCmd(&CrossServiceSaleManager::onGCTradeLotsNotify, isRegister);
    registerCmd(&CrossServiceSaleManager::onGCNewItemStateNotify, isRegister);
    registerCmd(&CrossServiceSaleManager::onGCMaxPriceNotify, isRegister);
}

// An unknown id gives a shared empty lot, so the getters need no check of their own. The reference
// to a known lot holds only until the next full list, which clears the map.
const TradeLot& CrossServiceSaleManager::lot(int actId) const {
    static const TradeLot none{};
    auto found = _lots.find(actId);
    return found == _lots.end() ? none : found->second;
}

const TradeLotConfig& CrossServiceSaleManager::row(int actId) { return rowOrNone<TradeLotConfig>(actId); }

void CrossServiceSaleManager::onGCTradeLotsNotify(const GCTradeLotsNotify& all) {
    _lots.clear();
    for (const TradeLot& lot : all.lotList) _lots[lot.itemKey] = lot;
}

void CrossServiceSaleManager::onGCNewItemStateNotify(const GCNewItemStateNotify& news) {
    if (auto lot = _lots.find(news.itemKey); lot != _lots.end()) lot->second.state = news.state;
}

// Touches only the bids; state and times stay as they were. News about a lot that isn't in the map
// is dropped rather than creating half a lot.
void CrossServiceSaleManager::onGCMaxPriceNotify(const GCMaxPriceNotify& news) {
    auto lot = _lots.find(news.itemKey);
    if (lot == _lots.end()) return;
    lot->second.maxPrice = news.maxPrice;
    lot->second.playerId = news.playerId;
    lot->second.playerName = news.playerName;
    lot->second.selfPrice = news.selfPrice;
}

std::vector<int> CrossServiceSaleManager::getSortActivityIdArray() const {
    std::vector<int> ids;
    // Lots without a row in the table are left out, as their name, prices and pictures come from
    // there.
    for (const auto& [id, lot] : _lots)
        if (require<TradeLotConfig>().find(id)) ids.push_back(id);
    // Open lots go by their end, all others by their start. Two open lots that end at 500 and 300
    // and one that opens at 400 come out as 300, 500, 400. Ids arrive in ascending order from the
    // map, and the stable sort keeps that order for equal times.
    std::ranges::stable_sort(ids, {}, [this](int id) {
        const TradeLot& one = lot(id);
        int place = one.state == OPENING ? 0 : one.state == CLOSE ? 1 : 2;
        return std::pair(place, one.state == OPENING ? one.endTime : one.openTime);
    });
    return ids;
}

// ---- texts

std::string CrossServiceSaleManager::getMaxPriceHumanStrById(int actId, bool) const { return lot(actId).playerName; }

std::string CrossServiceSaleManager::getCountDownTimeStrById(int actId) const {
    // Never below 0, so a lot past its end shows no negative time.
    std::int64_t left = std::max<std::int64_t>(0, subClamped(lot(actId).endTime, std::int64_t(the<Clock>().now())));
    // From one hour on it gives hours and minutes, below that minutes and seconds: 7380 seconds
    // become 2 and 3, 125 seconds become 2 and 5.
    return left >= 3600 ? L("trade_lot_hours", left / 3600, left / 60 % 60) : L("trade_lot_left", left / 60, left % 60);
}

std::string CrossServiceSaleManager::getBtnShowActivityTimeById(int actId) const {
    const TradeLot& one = lot(actId);
    if (one.state == OPENING) return L("trade_lot_open");
    return one.state == CLOSE ? L("trade_lot_opens", Date(one.openTime).format("%H:%M")) : L("trade_lot_over");
}

std::string CrossServiceSaleManager::getSaleTypeStrByFlag(int flag) const {
    return L(flag == 1 ? "trade_lot_all_servers" : "trade_lot_own_server");
}

std::string CrossServiceSaleManager::getTitleImgByFlag(int flag) const {
    return flag == 1 ? "word/kuafupaimai_zi_quanfupaimai.png" : "word/kuafupaimai_zi_benfupaimai.png";
}

std::string CrossServiceSaleManager::getActivityNameByIdAndCount(int actId, int index) const {
    return L("trade_lot_title", index, row(actId).name);
}

// A selfPrice above 0 is taken to mean that the player's own bid is the leading one: won once the
// lot is over, in the lead before that. Without one, the general note is shown.
std::string CrossServiceSaleManager::getOverMoneyShowStrById(int actId) const {
    if (getSelfPriceById(actId) <= 0) return L("trade_lot_note");
    return L(getActivityOpenStateById(actId) == OVER ? "trade_lot_won" : "trade_lot_leads");
}

} // namespace zk
