#pragma once
#include "base/Instance.h"

#include <map>
#include <memory>

namespace zk {

// Plays sounds by their number, "sound/ID"; one without a file has tones, or is silent. So is a device without a
// loudspeaker.
class AudioManager : public Object {
public:
    AudioManager();
    ~AudioManager() override;

    void playAudio(int id); // several sounds mix
    void preloadAudio(int id);
    void stopAudio(int id);
    void playMusic(int id); // one piece at a time, again and again
    void setMusicOpenState(bool on);
    void setEffectOpenState(bool on);

private:
    struct Inner;
    std::unique_ptr<Inner> _inner;
};

} // namespace zk
