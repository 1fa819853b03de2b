/*
 * Hands over a picture, either one already at hand or one fetched from the resource address and
 * put into the cache.
 */
#include "core/LoaderManager.h"

#include "base/Log.h"
#include "core/SchedulerCaller.h"

namespace zk {

void TextureManager::requestSkin(const std::string& file, Done done) {
    if (!the<LoaderManager>().isNeedUpdate(file)) {
        // Even a picture at hand goes through the scheduler, so that callers get their answer
        // later in both cases.
        the<SchedulerCaller>().addCaller("TextureManager." + file,
                                         {this, [file, done] { done(file, the<PictureCache>().get(file)); }}, 1, 0);
        return;
    }
    // Without a base address nothing is fetched, and `done` isn't called.
    if (GameLauncher::RESOURCE_URL.empty()) return;
    the<LoaderManager>().request(GameLauncher::RESOURCE_URL + file,
                                 {this, [file, done](const std::string& bytes) {
                                      // Fetched bytes may be no picture; then the error is logged
                                      // and `done` isn't called.
                                      if (Ref<Picture> picture = the<PictureCache>().add(file, bytes))
                                          done(file, picture);
                                      else WRITE_ERROR(file + ", as it was fetched, is no picture", "picture");
                                  }});
}

} // namespace zk
