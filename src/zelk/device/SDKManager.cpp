/*
 * Handles purchases with money, configured addresses and pages of the server list. An order is
 * stored on the device before the payment is asked, and stays there until an answer or a credit
 * closes it, so that a new try sends the same order again. The times in _asked and _last are only
 * in memory and hold back tries that come too soon.
 */
#include "device/SDKManager.h"

#include "base/Clock.h"
#include "core/Notices.h"
#include "core/Tables.h"
#include "device/SysUtils.h"
#include "engine/DeviceStore.h"
#include "tables/Launcher.h"
#include "tables/Login.h"

#include <SDL.h>

namespace zk {

void SDKManager::exitGame() {
    SDL_Event quit{};
    quit.type = SDL_QUIT;
    SDL_PushEvent(&quit);
}

// ---- buying with money

static constexpr double PaidWithin = 10; // seconds, after which a purchase may be tried again
static constexpr double DoubleTap = 1;   // in which nobody wants to pay twice

void SDKManager::doPay(const PayParam& purchase) {
    if (!_payment) _payment = makePayService(requireRecord<LauncherConfig>().payment);
    if (!_payment) return tellKey("pay_not_here");
    std::string product = purchase.buyer + "_" + std::to_string(purchase.proId), place = "pay_" + product;
    auto& clock = the<Clock>();
    // While no answer comes, taps at 0, 0.5 and 3 seconds ask for payment, do nothing and tell the
    // player to wait. One at 11 seconds asks again.
    if (place == _last.first && clock.running() < _last.second + DoubleTap) return;
    _last = {place, clock.running()};
    auto asked = _asked.find(place);
    if (asked != _asked.end() && clock.running() - asked->second < PaidWithin) return tellKey("pay_waiting");
    _asked[place] = clock.running();

    auto& store = the<DeviceStore>();
    std::string order = store.getStringForKey(place);
    // Only a purchase without an open order gets a new one; the time in it tells it from earlier
    // orders of the same product.
    if (order.empty()) store.setStringForKey(place, order = product + "_" + std::to_string(clock.milliseconds()));
    _payment->pay(order, purchase, {this, [this, place, order](bool isPaid) { onPaid(place, order, isPaid); }});
}

void SDKManager::onPaid(const std::string& place, const std::string& order, bool isPaid) {
    // A closed order is gone from the store, so a late answer to it can't close a newer order of
    // the same product.
    if (the<DeviceStore>().getStringForKey(place) != order) return; // answered before
    closeOrder(place);
    tellKey(isPaid ? "pay_done" : "pay_refused");
}

// With several open orders it can't be told which one has come.
void SDKManager::onCredited() {
    // The key is copied because closeOrder erases the entry that holds it and still needs the text
    // afterwards.
    if (_asked.size() == 1) closeOrder(std::string(_asked.begin()->first));
}

void SDKManager::closeOrder(const std::string& place) {
    _asked.erase(place);
    the<DeviceStore>().removeKey(place);
}

std::string SDKManager::getUrl(std::string_view name) const {
    const auto& urls = requireRecord<LauncherConfig>().urls;
    auto found = urls.find(std::string(name));
    return found == urls.end() ? std::string() : found->second;
}

std::string SDKManager::getChannelId() const { return requireRecord<LauncherConfig>().channel; }

void SDKManager::openTheGameStore() const {
    if (std::string url = getUrl("store"); !url.empty()) the<SysUtils>().openUrl(url);
}

void SDKManager::showFBActivity() const {
    if (std::string url = getUrl("community"); !url.empty()) the<SysUtils>().openUrl(url);
}

ServerRecord SDKManager::recordOf(const ServerConfig& server) { return {server.name, server.type, server.tip_str, ""}; }

void SDKManager::getServerPageInfo(int segId, int pageId, Callback<void(const std::vector<ServerRecord>&)> callback) {
    std::string key = "SDKManager.getServerPageInfo_" + std::to_string(segId) + "_" + std::to_string(pageId);
    // A segId that ends in 0 begins one higher: 10 and 11 both start at 11, and page 2 of either
    // at 21.
    int first = segId + (segId % 10 == 0) + (pageId - 1) * 10;
    auto answer = [first, callback] {
        std::vector<ServerRecord> page;
        // Ids without a server are passed over, so a page may hold fewer than ten.
        for (int id = first; id < first + 10; ++id)
            if (const ServerConfig* server = require<ServerConfig>().find(id)) page.push_back(recordOf(*server));
        callback(page);
    };
    the<SchedulerCaller>().addCaller(key, {this, answer}, 1, 0);
}

} // namespace zk
