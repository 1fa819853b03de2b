#pragma once
#include "core/Language.h"
#include "core/Processable.h"
#include "engine/Node.h"
#include "protocol/Player.h"

#include <deque>

namespace zk {

// Short messages to the player: floating tips that rise one after another, the server's error codes, and three single
// tips. A refused action is told with showKey or showWord.
class TipsWordManager : public BaseManager {
public:
    void registerAll(bool isRegister) override;
    void clear() override; // what still waits is of the game that the player has left
    void dispose() override;

    template <class... Args> void showKey(std::string_view langKey, const Args&... args) {
        push(format(langText(langKey), args...));
    }
    // A text that is ready; it is only formatted when values are given.
    template <class... Args> void showWord(std::string_view word, const Args&... args) {
        if constexpr (sizeof...(Args) == 0) push(std::string(word));
        else push(format(word, args...));
    }

    // What has come and gone: it waits while there is anything else to tell, such as why a tap was refused.
    void showGain(std::string word) { push(std::move(word), _gains); }

    void onErrorCodeRsp(const GCError& error);
    void showErrorCode(int errorcode); // with the number before it for a developer
    void showErrorTips(int errorcode);
    std::string getErrorCodeTips(int errorcode) const; // empty for an unknown code

    void showBottomWord(std::string_view word); // in place of the one before
    void showMiddleTips(Node* node);
    void showActivityTips(std::string_view word, Callback<void()> handler = {});
    void removeAvtivityTips();

private:
    void push(std::string word);
    void push(std::string word, std::deque<std::string>& to);
    void startTimer(bool start);
    void onTiming();
    bool preProcessError(const GCError& error);

    std::deque<std::string> _toShowWords, _gains;
    std::deque<std::string> _refusals; // of taps on a result
    bool _isStart = false;
    Ref<Node> _bottomWordNode;
    Ref<Node> _activityTips;
};

} // namespace zk
