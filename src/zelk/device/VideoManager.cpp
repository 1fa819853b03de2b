/*
 * Shows no film, only logs its name and has a timer call onComplete, so that whoever waits for its
 * end goes on.
 */
#include "device/VideoManager.h"

#include "base/Log.h"
#include "core/Processable.h"

namespace zk {

void VideoManager::addVideo(const std::string& file, Callback<void()> onComplete) {
    WRITE_INFO("no player for " + file, "video");
    the<SchedulerCaller>().addCaller("VideoManager.addVideo_" + std::to_string(getZelkGuid()),
                                     {this, [onComplete] { onComplete(); }}, 1, 0);
}

} // namespace zk
