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

// A message that scrolls over everybody's screen.
struct TrumpetData {
    std::int64_t time = 0; // no other one has the same
    PlayerInfo playerInfo{};
    std::string message{};
    std::string titleImg{}; // of the title that he wears
};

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

    bool checkSendPermission(int channel) const; // tells the player why not
    void sendWordMsg(CGChatWordReq message);
    std::string ownPlace() const; // where the hero is, as a message that leads there; empty while he is nowhere
    // Also for the player's own, which the server doesn't repeat.
    void onChatEmojiNotify(const GCChatEmojiNotify& emoji);
    void onChatVoiceNotify(const GCChatVoiceNotify& voice);
    void chatInfoLinkto(std::string_view target); // a link in a message has been tapped

    // The oldest first; channel 0 has them all but the trumpets.
    std::vector<Ref<ChatData>> getChatListByChannel(int channel) const;
    std::vector<Ref<ChatData>> getPmList(const PlayerId& playerId) const; // with that player
    const PlayerInfo* getPlayerInfoByName(std::string_view name) const;   // who has written, or was written to
    void addPlayerInfo(const PlayerInfo& player);

    void sendTipsMsg(int channel, std::string_view text); // a line that only this player sees

    // Where the chat opens: with whom the player has talked in private since it was last open, else where he wrote.
    std::optional<ChatLoadData> getLastChatInfo() const { return _lastTalk; }
    int getLastSendChannel() const { return _lastSendChannel; }
    void setLastSendChannel(int channel) { _lastSendChannel = channel, _lastTalk.reset(); }

    const TrumpetData* getCurTrumpetData() const; // the one on show, or nothing
    void setTrumpetId(std::int64_t time) { _shownTrumpet = time; }
    void removeTrumpetData(std::int64_t time); // it has run

    // Seconds until the next one may be sent, 0 when that is now.
    double getSendTrumpetCd() const { return secondsUntil(_trumpetAt); }
    void setSendTrumpetCd(double seconds);
    double getSendBarrageCd() const { return secondsUntil(_barrageAt); }
    void setSendBarrageCd(double seconds);

private:
    void addSysLine(std::string line);
    void goTo(const ChatText::Place& place);
    void showItem(std::string_view id) const;
    void onWord(const GCChatWordNotify& word);
    void onTrumpet(const GCTrumpetNotify& trumpet);
    void onNotice(const GCPHPMsgNotify& notice);
    void onRedGift(const GCRedGiftNotify& gift);
    void keep(ChatRow row);
    void tell(ChatRow row, const std::string& toName);
    std::int64_t nextTime();
    static double secondsUntil(double moment);

    std::deque<std::string> _sysLines;
    std::map<int, std::deque<Ref<ChatData>>> _messages;      // by channel
    std::map<std::string, PlayerInfo, std::less<>> _players; // by name
    std::deque<TrumpetData> _trumpets;
    std::int64_t _lastTime = 0, _shownTrumpet = 0;
    std::optional<ChatLoadData> _lastTalk;
    int _lastSendChannel = 0;
    double _lockedUntil = 0, _trumpetAt = 0, _barrageAt = 0;
};

} // namespace zk
