/*
 * Reports changes of the network state to one callback, and asks SDL for the battery level and to
 * open web pages.
 */
#include "core/SysUtils.h"

#include "base/Log.h"

#include <SDL.h>

namespace zk {

void SysUtils::setNetState(std::string_view state) {
    if (_netState == state) return;
    _netState = state;
    _netChanged(_netState);
}

int SysUtils::getBattery() const {
    int percent = -1;
    SDL_PowerState state = SDL_GetPowerInfo(nullptr, &percent);
    // SDL gives -1 where it can't tell the charge, which also counts as full.
    return state == SDL_POWERSTATE_NO_BATTERY || percent < 0 ? 100 : percent;
}

// Other schemes are refused, as SDL_OpenURL may open more than web pages.
void SysUtils::openUrl(const std::string& url) const {
    if (!url.starts_with("https://") && !url.starts_with("http://"))
        return WRITE_ERROR("no web address: " + url, "system");
    if (SDL_OpenURL(url.c_str()) != 0) WRITE_ERROR(url + ": " + SDL_GetError(), "system");
}

} // namespace zk
