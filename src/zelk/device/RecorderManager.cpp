/*
 * Records from the microphone and turns the samples into a voice message. SDL queues the sound by
 * itself; listen moves it into _samples whenever the loudness, the content or the end of the
 * record is asked for. Stopping empties _samples, so the message has to be packed before that.
 */
#include "device/RecorderManager.h"

#include "base/Log.h"

#include <SDL.h>
#include <algorithm>
#include <cmath>

namespace zk {
namespace {

constexpr int Rate = 8000;
constexpr std::size_t MostSamples = Rate * 60;
constexpr std::size_t LoudnessSamples = Rate / 10;
constexpr double Silence = 30; // average of samples of a quiet room
constexpr int Bias = 0x84, Loudest = 32635;

} // namespace

bool RecorderManager::checkCanRecord() const {
    // SDL answers -1 when it can't list the devices, which still counts as having one.
    return SDL_InitSubSystem(SDL_INIT_AUDIO) == 0 && SDL_GetNumAudioDevices(SDL_TRUE) != 0;
}

bool RecorderManager::startRecorder(int id) {
    stopRecorder();
    if (!checkCanRecord()) return false;
    SDL_AudioSpec wanted{};
    wanted.freq = Rate;
    wanted.format = AUDIO_S16SYS;
    wanted.channels = 1;
    wanted.samples = 512;
    // Without a callback in the wanted spec SDL queues the sound for SDL_DequeueAudio, and the
    // final 0 makes it convert to exactly this format.
    _microphone = SDL_OpenAudioDevice(nullptr, SDL_TRUE, &wanted, nullptr, 0);
    if (!_microphone) {
        WRITE_INFO("record " + std::to_string(id) + ": " + SDL_GetError(), "audio");
        return false;
    }
    SDL_PauseAudioDevice(_microphone, 0);
    return true;
}

void RecorderManager::listen() {
    std::int16_t heard[1024];
    while (_microphone) {
        std::size_t count = SDL_DequeueAudio(_microphone, heard, sizeof heard) / sizeof *heard;
        if (count == 0) return;
        // After a minute the sound is still taken from the queue but dropped, so that neither side
        // grows further.
        if (_samples.size() < MostSamples) _samples.insert(_samples.end(), heard, heard + count);
    }
}

double RecorderManager::getRecordDB() {
    listen();
    std::size_t count = std::min(_samples.size(), LoudnessSamples);
    if (count == 0) return 0;
    double sum = 0;
    for (std::size_t i = _samples.size() - count; i < _samples.size(); ++i) sum += double(_samples[i]) * _samples[i];
    // Decibels over the quiet room: an effective value of 3000 is 100 times Silence and gives 40,
    // and whatever is below 30 gives 0.
    return std::max(0., 20 * std::log10(std::sqrt(sum / double(count)) / Silence));
}

bool RecorderManager::hasHeard() {
    listen();
    return !_samples.empty();
}

std::optional<ChatVoice> RecorderManager::stopRecorderReturnData(int seconds) {
    std::optional<ChatVoice> voice;
    if (hasHeard()) voice = ChatVoice{seconds, {}};
    // voice is empty only when there are no samples, and then this loop doesn't touch it.
    for (std::int16_t sample : _samples) voice->data += char(pack(sample));
    stopRecorder();
    return voice;
}

void RecorderManager::stopRecorder() {
    if (_microphone) SDL_CloseAudioDevice(std::exchange(_microphone, 0));
    _samples.clear();
}

std::uint8_t RecorderManager::pack(std::int16_t sample) {
    // The bias makes sure that one of the bits 7 to 14 is set, and the limit keeps the sum within
    // 15 bits. For 1000 the size is 1132, the exponent 3 and the next four bits 1, so 0x31 is
    // inverted to 0xCE.
    int size = std::min(std::abs(int(sample)), Loudest) + Bias, exponent = 7;
    while (exponent > 0 && !(size & 0x80 << exponent)) --exponent;
    return std::uint8_t(~((sample < 0 ? 0x80 : 0) | exponent << 4 | (size >> (exponent + 3) & 15)));
}

} // namespace zk
