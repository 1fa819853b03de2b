#pragma once
#include "base/Callback.h"

#include <string>

namespace zk {

// Films over the whole screen. Without a player for them, as here, each is over on the next frame.
class VideoManager : public Object {
public:
    void addVideo(const std::string& file, Callback<void()> onComplete);
};

} // namespace zk
