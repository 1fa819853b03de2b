/*
 * Ends the game through SDL's event queue and hands out pages of servers from a one-shot timer.
 */
#include "core/SDKManager.h"

#include "core/LoginManager.h"

#include <SDL.h>

namespace zk {

void SDKManager::exitGame() {
    SDL_Event quit{};
    quit.type = SDL_QUIT;
    SDL_PushEvent(&quit);
}

void SDKManager::getServerPageInfo(int segId, int pageId, Callback<void(const std::vector<ServerRecord>&)> callback) {
    std::string key = "SDKManager.getServerPageInfo_" + std::to_string(segId) + "_" + std::to_string(pageId);
    // A segId divisible by ten starts one later: 20 on page 2 gives 20 + 1 + 10 = 31, and so does
    // 21 with 21 + 0 + 10.
    int first = segId + (segId % 10 == 0) + (pageId - 1) * 10;
    the<SchedulerCaller>().addCaller(
        key, {this, [first, callback] { callback(the<LoginManager>().serversFrom(first, 10)); }}, 1, 0);
}

} // namespace zk
