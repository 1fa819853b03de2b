#pragma once
#include "core/Processable.h"
#include "protocol/Chat.h"

#include <deque>

namespace zk {

// Plays voice messages, one at a time. What isn't here yet is fetched from the server.
class VoicePlayer : public BaseManager {
public:
    ~VoicePlayer() override { stop(); }
    void registerAll(bool isRegister) override;
    void clear() override;

    void play(const std::string& voiceId);
    void keep(const std::string& voiceId, const ChatVoice& voice);
    void stop();

    static std::int16_t unpack(std::uint8_t sample); // what RecorderManager::pack has packed

private:
    void onData(const GCChatVoiceDataRsp& answer);
    void start(const ChatVoice& voice);

    std::deque<std::pair<std::string, ChatVoice>> _voices; // the latest last
    std::string _wanted;
    unsigned _speaker = 0;
};

} // namespace zk
