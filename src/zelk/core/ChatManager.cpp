/*
 * Keeps the latest system lines, dropping the oldest beyond the limit, and times the pause between
 * messages. The lock only answers; whoever sends must ask it and set it.
 */
#include "core/ChatManager.h"

namespace zk {

ZK_MANAGER(ChatManager)

namespace {
constexpr std::size_t MostLines = 200;
constexpr double Pause = 5; // seconds between two messages
} // namespace

void ChatManager::clear() {
    _sysLines.clear();
    _lockedUntil = 0;
}

void ChatManager::addSysLine(std::string line) {
    _sysLines.push_back(std::move(line));
    if (_sysLines.size() > MostLines) _sysLines.pop_front();
}

bool ChatManager::isSendMsgLock() const { return the<Clock>().running() < _lockedUntil; }
// Set at 12 seconds, it holds until 17.
void ChatManager::setSendMsgLocker() { _lockedUntil = the<Clock>().running() + Pause; }

} // namespace zk
