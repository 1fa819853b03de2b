#pragma once
#include "base/Instance.h"
#include "protocol/Chat.h"

#include <cstdint>
#include <optional>
#include <vector>

namespace zk {

// Records the player's voice for a message: 8000 samples a second, each a byte by the mu-law of telephones.
class RecorderManager : public Object {
public:
    ~RecorderManager() override { stopRecorder(); }

    bool checkCanRecord() const; // there is a microphone
    int getRecordId() { return ++_lastId; }
    bool startRecorder(int id);
    double getRecordDB(); // how loud it is now, 0 for silence, about 40 for a voice
    bool hasHeard();      // anything since it records
    std::optional<ChatVoice> stopRecorderReturnData(int seconds); // nothing when nothing was heard
    void stopRecorder();                                          // harmless when nothing records

    static std::uint8_t pack(std::int16_t sample);

private:
    void listen(); // takes over what the microphone has heard

    std::vector<std::int16_t> _samples;
    unsigned _microphone = 0;
    int _lastId = 0;
};

} // namespace zk
