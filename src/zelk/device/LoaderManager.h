#pragma once
#include "base/Instance.h"
#include "engine/Http.h"

namespace zk {

// Files that don't ship with the client are fetched when they are first needed, and stay on the device.
class LoaderManager : public Object {
public:
    int isNeedUpdate(std::string_view file) const; // 0 when it is on the device
    // An HTTP GET; one of the two comes later.
    void request(const std::string& url, Http::Answer onDone, Http::Answer onError = {}) {
        the<Http>().get(url, std::move(onDone), std::move(onError));
    }

    std::string placeOf(std::string_view file) const; // where it is kept once fetched; empty when nothing is
    void keep(std::string_view file, std::string_view content) const;
};

} // namespace zk
