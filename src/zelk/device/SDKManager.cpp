#include "device/SDKManager.h"

#include "base/Log.h"
#include "core/Notices.h"
#include "core/Tables.h"
#include "device/SysUtils.h"
#include "tables/Launcher.h"
#include "tables/Login.h"

#include <SDL.h>

namespace zk {

void SDKManager::exitGame() {
    SDL_Event quit{};
    quit.type = SDL_QUIT;
    SDL_PushEvent(&quit);
}

void SDKManager::doPay(const PayParam& purchase) {
    WRITE_DEBUG("nothing can be bought with money here: " + purchase.proName, "pay");
    tellKey("pay_not_here");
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
    int first = segId + (segId % 10 == 0) + (pageId - 1) * 10;
    auto answer = [first, callback] {
        std::vector<ServerRecord> page;
        for (int id = first; id < first + 10; ++id)
            if (const ServerConfig* server = require<ServerConfig>().find(id)) page.push_back(recordOf(*server));
        callback(page);
    };
    the<SchedulerCaller>().addCaller(key, {this, answer}, 1, 0);
}

} // namespace zk
