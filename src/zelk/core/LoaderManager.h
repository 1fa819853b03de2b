#pragma once
#include "base/Instance.h"
#include "engine/Http.h"
#include "engine/draw/Picture.h"

namespace zk {

namespace GameLauncher {
inline std::string RESOURCE_URL; // where pictures are fetched that don't ship with the client, with a "/" at its end
}

// Files that are fetched when they are first needed.
class LoaderManager : public Object {
public:
    int isNeedUpdate(std::string_view file) const {
        return the<PictureCache>().exists(file) || the<PictureCache>().find(file) ? 0 : 1;
    }
    // An HTTP GET; one of the two comes later.
    void request(const std::string& url, Callback<void(const std::string& text)> onDone,
                 Callback<void(const std::string& fault)> onError = {}) {
        the<Http>().get(url, std::move(onDone), std::move(onError));
    }
};

class TextureManager : public Object {
public:
    using Done = Callback<void(const std::string& file, const Ref<Picture>& texture)>;
    // Fetches the picture if need be and hands it over later. A failed fetch calls nothing.
    void requestSkin(const std::string& file, Done done);
};

} // namespace zk
