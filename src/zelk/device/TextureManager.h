#pragma once
#include "base/Callback.h"
#include "base/Instance.h"
#include "engine/draw/Picture.h"

namespace zk {

// Pictures that may have to be fetched first.
class TextureManager : public Object {
public:
    using Done = Callback<void(const std::string& file, const Ref<Picture>& texture)>;
    // Hands the picture over later. A failed fetch calls nothing.
    void requestSkin(const std::string& file, Done done);

private:
    void take(const std::string& file, const std::string& content, bool fetched, const Done& done);
};

} // namespace zk
