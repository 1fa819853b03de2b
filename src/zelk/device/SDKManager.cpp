#include "device/SDKManager.h"

#include "base/Log.h"
#include "core/Tables.h"
#include "device/SysUtils.h"
#include "state/LoginManager.h"
#include "tables/Launcher.h"

#include <SDL.h>

namespace zk {

void SDKManager::exitGame() {
    SDL_Event quit{};
    quit.type = SDL_QUIT;
    SDL_PushEvent(&quit);
}

void SDKManager::doPay(const PayParam& purchase) {
    WRITE_ERROR("nothing can be bought with money here: " + purchase.proName, "pay");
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

void SDKManager::getServerPageInfo(int segId, int pageId, Callback<void(const std::vector<ServerRecord>&)> callback) {
    std::string key = "SDKManager.getServerPageInfo_" + std::to_string(segId) + "_" + std::to_string(pageId);
    int first = segId + (segId % 10 == 0) + (pageId - 1) * 10;
    the<SchedulerCaller>().addCaller(
        key, {this, [first, callback] { callback(the<LoginManager>().serversFrom(first, 10)); }}, 1, 0);
}

} // namespace zk
