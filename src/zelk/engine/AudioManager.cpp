/*
 * Plays effects and one piece of music by their numbers through SDL_mixer. An effect is loaded or
 * rendered on first use and kept until the manager ends, while a new piece of music replaces the
 * one before. The device opens when a sound first needs it, and the mixer calls here are reached
 * only once it is open.
 */
#include "engine/AudioManager.h"

#include "base/Log.h"
#include "base/Resources.h"
#include "engine/Tones.h"

#include <SDL.h>
#include <SDL_mixer.h>
#include <string>

namespace zk {

constexpr int Rate = 44100;
constexpr int EffectLoudness = 100, MusicLoudness = 64; // of 128: blows are heard over the music, also many at once

struct AudioManager::Inner {
    std::map<int, Mix_Chunk*> sounds; // nothing for a silent one
    // The mixer plays these samples in place without copying them, so a vector must stay unchanged
    // for as long as its chunk lives.
    std::map<int, std::vector<std::int16_t>> tones;
    Mix_Music* music = nullptr;
    int musicId = 0;
    bool tried = false, opened = false, musicOn = true, effectsOn = true;

    // The device is opened with the first sound, off the way to the first frame.
    bool open() {
        // A failed attempt counts too: the device is not tried again and later calls get the same
        // false.
        if (std::exchange(tried, true)) return opened;
        opened = SDL_InitSubSystem(SDL_INIT_AUDIO) == 0 && Mix_OpenAudio(Rate, MIX_DEFAULT_FORMAT, 2, 1024) == 0;
        if (opened) {
            Mix_AllocateChannels(24);
            Mix_Volume(-1, EffectLoudness);
            Mix_VolumeMusic(MusicLoudness);
        } else if (LOG_LEVEL > 0) WRITE_INFO(std::string("no sound: ") + SDL_GetError(), "audio");
        return opened;
    }
    static std::string file(int id) {
        // With both files there, the .ogg wins; with neither, the path is empty.
        for (const char* ending : {".ogg", ".wav"})
            if (std::string path = "sound/" + std::to_string(id) + ending; resourceExists(path))
                return resourcePath(path);
        return {};
    }
    Mix_Chunk* sound(int id) {
        auto found = sounds.find(id);
        if (found != sounds.end()) return found->second;
        std::string path = file(id);
        // A null from a failed load is kept as well, so that number stays silent and is not loaded
        // again.
        if (!path.empty()) return sounds[id] = open() ? Mix_LoadWAV(path.c_str()) : nullptr;
        std::vector<std::int16_t>& samples = tones[id] = Tones::render(id, Rate);
        return sounds[id] = samples.empty() || !open() ? nullptr
                                                       : Mix_QuickLoad_RAW(reinterpret_cast<Uint8*>(samples.data()),
                                                                           Uint32(samples.size() * 2));
    }
};

AudioManager::AudioManager() : _inner(std::make_unique<Inner>()) {}

AudioManager::~AudioManager() {
    // Without an open device there is no chunk or music to free. Otherwise playback halts first,
    // and all is freed before the mixer closes.
    if (!_inner->opened) return;
    Mix_HaltChannel(-1);
    Mix_HaltMusic();
    for (auto& [id, sound] : _inner->sounds) Mix_FreeChunk(sound);
    Mix_FreeMusic(_inner->music);
    Mix_CloseAudio();
}

void AudioManager::playAudio(int id) {
    if (!_inner->effectsOn) return;
    if (Mix_Chunk* sound = _inner->sound(id)) Mix_PlayChannel(-1, sound, 0);
}

void AudioManager::preloadAudio(int id) { _inner->sound(id); }

void AudioManager::stopAudio(int id) {
    auto found = _inner->sounds.find(id);
    if (found == _inner->sounds.end() || !found->second) return;
    // Asked for -1 channels, the mixer changes nothing and returns their count.
    for (int channel = 0; channel < Mix_AllocateChannels(-1); ++channel)
        if (Mix_GetChunk(channel) == found->second) Mix_HaltChannel(channel);
}

void AudioManager::playMusic(int id) {
    // A piece that failed to load left null here, so asking for it again tries again.
    if (id == _inner->musicId && _inner->music) return;
    std::string path = Inner::file(id);
    if (path.empty() || !_inner->open()) return;
    Mix_HaltMusic();
    Mix_FreeMusic(_inner->music);
    _inner->musicId = id;
    _inner->music = Mix_LoadMUS(path.c_str());
    // The piece is loaded even while music is off, so that setMusicOpenState can start it later.
    if (_inner->music && _inner->musicOn) Mix_PlayMusic(_inner->music, -1);
}

void AudioManager::setMusicOpenState(bool on) {
    _inner->musicOn = on;
    if (!_inner->opened) return;
    if (!on) Mix_HaltMusic();
    else if (_inner->music && !Mix_PlayingMusic()) Mix_PlayMusic(_inner->music, -1);
}

void AudioManager::setEffectOpenState(bool on) {
    _inner->effectsOn = on;
    if (!on && _inner->opened) Mix_HaltChannel(-1);
}

} // namespace zk
