/*
 * Finds a picture in the nearest of three places: the cache, the files kept on the device, or the
 * resource address. Content from the last two goes through take, which unpacks it in the
 * background and then caches it, stores it if it was fetched, and hands it over. A cached picture
 * is handed over by a timer.
 */
#include "device/TextureManager.h"

#include "base/Log.h"
#include "base/Resources.h"
#include "device/LoaderManager.h"
#include "device/SDKManager.h"
#include "engine/Background.h"

#include <filesystem>

namespace zk {

void TextureManager::requestSkin(const std::string& file, Done done) {
    auto& cache = the<PictureCache>();
    if (cache.exists(file) || cache.find(file)) {
        std::string timer = "TextureManager.requestSkin_" + std::to_string(getZelkGuid());
        the<SchedulerCaller>().addCaller(timer, {this, [file, done] { done(file, the<PictureCache>().get(file)); }}, 1,
                                         0);
    } else if (!the<LoaderManager>().isNeedUpdate(file)) {
        // The cache was ruled out above, so the file itself must lie in its place.
        take(file, readFile(the<LoaderManager>().placeOf(file)).value_or(""), false, done);
    } else if (std::string place = the<SDKManager>().getUrl("resource"); !place.empty()) {
        the<LoaderManager>().request(
            place + file, {this, [this, file, done](const std::string& content) { take(file, content, true, done); }});
    }
}

// Unpacked beside the frames. What is no picture isn't kept, so that it is fetched again the next time.
void TextureManager::take(const std::string& file, const std::string& content, bool fetched, const Done& done) {
    // Shared by both functions: the background one fills it, and show moves the content on into
    // the cache.
    auto pixels = std::make_shared<Pixels>();
    auto show = [file, content, fetched, done, pixels] {
        auto& cache = the<PictureCache>();
        Ref<Picture> picture = cache.find(file); // somebody else has asked for it as well
        if (!picture) picture = cache.add(file, std::move(*pixels));
        std::error_code fault;
        if (picture && fetched) the<LoaderManager>().keep(file, content);
        // A kept file that is no picture is removed, or it would be found again each time and
        // never be fetched anew.
        if (!picture && !fetched) std::filesystem::remove(the<LoaderManager>().placeOf(file), fault);
        if (picture) done(file, picture);
        else WRITE_ERROR(file + ", as it was fetched, is no picture", "picture");
    };
    the<Background>().run([content, pixels] { *pixels = readPictureFile(content); }, {this, show});
}

} // namespace zk
