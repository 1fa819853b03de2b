#pragma once
#include "engine/ProgressTimer.h"
#include "protocol/Combat.h"

namespace zk {

// A row about one buff: its picture with a sweep over it for the time that is left, its name, time and description.
class BuffCell : public NodeOf<BuffCell> {
public:
    static constexpr float Length = 66;

    explicit BuffCell(const BuffRecord& buff, bool isNotice = false); // stays empty for one that no table knows
    void updateTimer();
    const BuffRecord& buff() const { return _buff; }

private:
    BuffRecord _buff;
    Ref<ProgressTimer> _sweep;
};

double buffTimeLeft(const BuffRecord& buff);       // seconds; below 0 once it is over
std::string getBufferTime(const BuffRecord& buff); // in words
std::string getBuffDesc(const BuffRecord& buff);

} // namespace zk
