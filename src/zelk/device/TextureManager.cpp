#include "device/TextureManager.h"

#include "base/Log.h"
#include "base/Resources.h"
#include "device/LoaderManager.h"
#include "device/SDKManager.h"

#include <filesystem>

namespace zk {

void TextureManager::requestSkin(const std::string& file, Done done) {
    if (!the<LoaderManager>().isNeedUpdate(file)) {
        std::string timer = "TextureManager.requestSkin_" + std::to_string(getZelkGuid());
        the<SchedulerCaller>().addCaller(timer,
                                         {this,
                                          [this, file, done] {
                                              if (Ref<Picture> picture = find(file)) done(file, picture);
                                          }},
                                         1, 0);
        return;
    }
    std::string place = the<SDKManager>().getUrl("resource");
    if (place.empty()) return;
    the<LoaderManager>().request(place + file,
                                 {this, [this, file, done](const std::string& content) { take(file, content, done); }});
}

Ref<Picture> TextureManager::find(const std::string& file) const {
    auto& cache = the<PictureCache>();
    if (cache.exists(file) || cache.find(file)) return cache.get(file);
    std::string kept = the<LoaderManager>().placeOf(file);
    Ref<Picture> picture = cache.add(file, readFile(kept).value_or(""));
    std::error_code fault;
    if (!picture) std::filesystem::remove(kept, fault); // next time it is fetched again
    return picture;
}

void TextureManager::take(const std::string& file, const std::string& content, const Done& done) const {
    Ref<Picture> picture = the<PictureCache>().add(file, content);
    if (!picture) return WRITE_ERROR(file + ", as it was fetched, is no picture", "picture");
    the<LoaderManager>().keep(file, content);
    done(file, picture);
}

} // namespace zk
