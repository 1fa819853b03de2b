#pragma once
#include "core/Language.h"
#include "core/Processable.h"
#include <deque>

namespace zk {

// What has been said. The system channel also tells what the player gains and pays.
class ChatManager : public Disposable {
public:
    template <class... Args> void writeSysLog(std::string_view textKey, const Args&... args) { addSysLine(L(textKey, args...)); }
    const std::deque<std::string>& getSysLines() const { return _sysLines; } // rich text, the latest last

private:
    void addSysLine(std::string line) {
        constexpr std::size_t Most = 200;
        _sysLines.push_back(std::move(line));
        if (_sysLines.size() > Most) _sysLines.pop_front();
    }
    std::deque<std::string> _sysLines;
};

} // namespace zk
