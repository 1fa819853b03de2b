/*
 * Plays voice messages and keeps the latest twenty in memory. A message that is kept starts at
 * once; for another one play notes its id in _wanted and asks the server, and onData starts it
 * only if that id is still wanted. Each start closes the speaker before, so two messages don't
 * sound together.
 */
#include "device/VoicePlayer.h"

#include "core/Notices.h"

#include <SDL.h>
#include <algorithm>

namespace zk {

ZK_MANAGER(VoicePlayer)

namespace {
constexpr int Rate = 8000;
constexpr std::size_t MostVoices = 20, LongestVoice = Rate * 60;
} // namespace

void VoicePlayer::registerAll(bool isRegister) { registerCmd(&VoicePlayer::onData, isRegister); }

void VoicePlayer::clear() {
    stop();
    _voices.clear();
    _wanted.clear();
}

void VoicePlayer::keep(const std::string& voiceId, const ChatVoice& voice) {
    _voices.emplace_back(voiceId, voice);
    if (_voices.size() > MostVoices) _voices.pop_front();
}

void VoicePlayer::play(const std::string& voiceId) {
    auto known = std::ranges::find(_voices, voiceId, &std::pair<std::string, ChatVoice>::first);
    if (known != _voices.end()) return start(known->second);
    _wanted = voiceId;
    request(CGChatVoiceDataReq{voiceId});
}

void VoicePlayer::onData(const GCChatVoiceDataRsp& answer) {
    if (answer.voiceId != _wanted) return; // he has chosen another one meanwhile
    _wanted.clear();
    if (answer.voiceMessage.data.empty()) return tellKey("chat_voice_gone");
    keep(answer.voiceId, answer.voiceMessage);
    start(answer.voiceMessage);
}

void VoicePlayer::start(const ChatVoice& voice) {
    stop();
    SDL_AudioSpec wanted{};
    wanted.freq = Rate;
    wanted.format = AUDIO_S16SYS;
    wanted.channels = 1;
    wanted.samples = 512;
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) return;
    _speaker = SDL_OpenAudioDevice(nullptr, SDL_FALSE, &wanted, nullptr, 0);
    if (!_speaker) return;
    std::vector<std::int16_t> samples;
    // Each byte is one sample, so the limit of 480000 bytes is one minute.
    for (char sample : voice.data.substr(0, LongestVoice)) samples.push_back(unpack(std::uint8_t(sample)));
    // SDL copies the samples into its queue, so the vector may end with this method.
    SDL_QueueAudio(_speaker, samples.data(), Uint32(samples.size() * sizeof samples[0]));
    // SDL opens a device paused; without this nothing would be heard.
    SDL_PauseAudioDevice(_speaker, 0);
}

void VoicePlayer::stop() {
    // The handle is set to 0 as it is closed, so stopping twice is harmless.
    if (_speaker) SDL_CloseAudioDevice(std::exchange(_speaker, 0));
}

std::int16_t VoicePlayer::unpack(std::uint8_t sample) {
    constexpr int Bias = 0x84;
    sample = std::uint8_t(~sample);
    // Takes the middle of pack's bias back out: 0xCE inverts to 0x31, which gives (8 + 132) << 3 =
    // 1120 and so 988, where pack was given 1000. The largest result is 32124, which fits 16 bits.
    int size = (((sample & 15) << 3) + Bias) << (sample >> 4 & 7);
    return std::int16_t(sample & 0x80 ? Bias - size : size - Bias);
}

} // namespace zk
