#pragma once
#include "core/Language.h"
#include "core/Processable.h"
#include "loaddata/Chat.h"
#include "protocol/Chat.h"
#include "state/people/ChatData.h"
#include "state/people/ChatText.h"

#include <deque>
#include <optional>

namespace zk {

// What has been said. The system channel also tells what the player gains and pays.
class ChatManager : public BaseManager {
public:
    void registerAll(bool isRegister) override;
    void clear() override;

    template <class... Args> void writeSysLog(std::string_view textKey, const Args&... args) {
        addSysLine(L(textKey, args...));
    }
    const std::deque<std::string>& getSysLines() const { return _sysLines; } // rich text, the latest last

    // The pause after a message, which all screens share.
    bool isSendMsgLock() const;
    void setSendMsgLocker();

    void sendWordMsg(CGChatWordReq message);
    void
    onChatEmojiNotify(const GCChatEmojiNotify& emoji); // also for the player's own, which the server doesn't repeat
    void chatInfoLinkto(std::string_view target);      // a link in a message has been tapped

    // The oldest first; channel 0 has them all.
    std::vector<Ref<ChatData>> getChatListByChannel(int channel) const;
    const PlayerInfo* getPlayerInfoByName(std::string_view name) const; // who has written, or was written to
    void addPlayerInfo(const PlayerInfo& player) { _players[player.name] = player; }

    void sendTipsMsg(int channel, std::string_view text); // a line that only this player sees

    // Where the chat opens: with whoever has written in private since it was last open, else where the player wrote.
    std::optional<ChatLoadData> getLastChatInfo() const { return _unread; }
    int getLastSendChannel() const { return _lastSendChannel; }
    void setLastSendChannel(int channel) { _lastSendChannel = channel, _unread.reset(); }

private:
    void addSysLine(std::string line);
    void goTo(const ChatText::Place& place);
    void onWord(const GCChatWordNotify& word);
    void keep(ChatRow row);
    void tell(int channel, const PlayerInfo& from, const std::string& to, std::vector<TextRun> text);

    std::deque<std::string> _sysLines;
    std::deque<Ref<ChatData>> _messages;
    std::map<std::string, PlayerInfo, std::less<>> _players; // by name
    std::int64_t _lastTime = 0;
    std::optional<ChatLoadData> _unread;
    int _lastSendChannel = 0;
    double _lockedUntil = 0;
};

} // namespace zk
