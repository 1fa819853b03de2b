#pragma once
#include "core/Language.h"
#include "core/Processable.h"

#include <deque>

namespace zk {

// What has been said. The system channel also tells what the player gains and pays.
class ChatManager : public BaseManager {
public:
    void clear() override;

    template <class... Args> void writeSysLog(std::string_view textKey, const Args&... args) {
        addSysLine(L(textKey, args...));
    }
    const std::deque<std::string>& getSysLines() const { return _sysLines; } // rich text, the latest last

    // The pause after a message, which all screens share.
    bool isSendMsgLock() const;
    void setSendMsgLocker();

private:
    void addSysLine(std::string line);

    std::deque<std::string> _sysLines;
    double _lockedUntil = 0;
};

} // namespace zk
