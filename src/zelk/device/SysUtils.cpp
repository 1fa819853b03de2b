/*
 * Gives the game access to the device's network state, battery, browser, stored values, pictures
 * and files. The battery and the browser are reached through SDL, and stored values through
 * DeviceStore. Picking a photo and a failed start of an upload are answered through
 * SchedulerCaller, so the callback doesn't run inside the call that was given it.
 */
#include "device/SysUtils.h"

#include "base/Log.h"
#include "base/Resources.h"
#include "core/Language.h"
#include "core/Tables.h"
#include "device/SDKManager.h"
#include "engine/DeviceStore.h"
#include "engine/Http.h"
#include "tables/Launcher.h"

#include <SDL.h>
#include <cstdlib>
#include <filesystem>

namespace zk {

void SysUtils::setNetState(std::string_view state) {
    // Only a real change is told. The new state is stored first, so that a listener who asks
    // getNetState already gets it.
    if (_netState == state) return;
    _netState = state;
    _netChanged(_netState);
}

int SysUtils::getBattery() const {
    int percent = -1;
    SDL_PowerState state = SDL_GetPowerInfo(nullptr, &percent);
    // A charge that SDL can't tell stays at -1 and counts as full.
    return state == SDL_POWERSTATE_NO_BATTERY || percent < 0 ? 100 : percent;
}

void SysUtils::openUrl(const std::string& url) const {
    // Other schemes, such as "file:", don't reach the system.
    if (!url.starts_with("https://") && !url.starts_with("http://"))
        return WRITE_ERROR("no web address: " + url, "system");
    if (SDL_OpenURL(url.c_str()) != 0) WRITE_ERROR(url + ": " + SDL_GetError(), "system");
}

std::string SysUtils::getItunesAppId() const { return requireRecord<LauncherConfig>().itunesAppId; }

std::string SysUtils::getStringForKey(std::string_view key) const { return the<DeviceStore>().getStringForKey(key); }
void SysUtils::setStringForKey(std::string_view key, std::string_view value) {
    the<DeviceStore>().setStringForKey(key, value);
}

void SysUtils::pickPhoto(Callback<void(const std::string&)> callback) {
    const char* pictures = std::getenv("XDG_PICTURES_DIR");
    const char* home = std::getenv("HOME");
    // An empty variable counts as a missing one; without HOME the folder is "Pictures" under the
    // current directory.
    std::filesystem::path folder =
        pictures && *pictures ? pictures : std::filesystem::path(home ? home : ".") / "Pictures";
    std::vector<std::string> photos = listFolder(folder.string());
    std::erase_if(photos, [](const std::string& name) { return !name.ends_with(".jpg"); });
    // The counter runs on over all picks: three photos give the places 0, 1, 2 and 0 again. The
    // test for an empty list also prevents a division by zero.
    std::string picked = photos.empty() ? "" : (folder / photos[_photosPicked++ % photos.size()]).string();
    the<SchedulerCaller>().addCaller("SysUtils.pickPhoto", {this, [callback, picked] { callback(picked); }}, 1, 0);
}

void SysUtils::upload(Callback<void(const std::string&)> callback, const std::string& path, const std::string& name) {
    std::string url = the<SDKManager>().getUrl("upload");
    std::optional<std::string> content = readFile(path);
    auto fail = [callback] { callback(L("net_wangluocuowu")); };
    if (url.empty() || !content) {
        WRITE_ERROR(path + (url.empty() ? ": there is no place to send it to" : " can't be read"), "system");
        the<SchedulerCaller>().addCaller("SysUtils.upload_" + std::to_string(getZelkGuid()), {this, fail}, 1, 0);
        return;
    }
    // The name is escaped and put directly behind the address, so the address has to bring its own
    // separator.
    the<Http>().put(url + Http::escape(name), std::move(*content), {this, [callback] { callback("SUCCESS"); }},
                    {this, fail});
}

void SysUtils::deleteAllFilesExceptFile(const std::string& folder, const std::string& fileName) const {
    std::error_code fault;
    for (const std::string& name : listFolder(folder)) {
        std::filesystem::path file = std::filesystem::path(folder) / name;
        // Folders inside stay. Errors land in fault and are passed over, so one file that can't be
        // removed doesn't keep the others.
        if (name != fileName && std::filesystem::is_regular_file(file, fault)) std::filesystem::remove(file, fault);
    }
}

} // namespace zk
