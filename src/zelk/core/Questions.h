#pragma once
#include "base/Codec.h"
#include "base/Instance.h"
#include "base/TypeName.h"

#include <functional>
#include <string_view>
#include <vector>

// A question whose name has none of the usual words, such as Get, Info and List, is named once beside who asks it:
//
//     ZK_ASKS(CGSearchFriendReq)
#define ZK_ASKS(Request) static const ::zk::QuestionEntry asks##Request(::zk::typeName<Request>());

namespace zk {

class Processable;

struct QuestionEntry {
    explicit QuestionEntry(std::string_view request);
};

// What was asked while the connection was lost, or just before, is asked again once the player is back, so nobody who
// asks need think of it. Only questions are: they change nothing, so one too many does no harm. Their names tell them
// from commands, and whoever takes something under such a name says so with ZK_SPENDS. Where the answer to a command is
// lost, NET_ANSWER_LOST tells so as soon as all else has been told again.
class Questions : public Object {
public:
    static bool has(std::string_view request); // it only asks
    void onSend(std::string_view name, ByteView frame);
    void onMessage(std::uint64_t number);
    // What a screen or a page asks as it opens is asked again after each lost connection while it is open: it may have
    // changed meanwhile.
    void whileOpening(Processable* who, const std::function<void()>& open);
    void askAgain(); // what this connection hasn't been asked yet

private:
    struct Question {
        std::string_view name;
        std::uint32_t answer;
        Bytes frame{}; // none for a command
    };
    std::vector<Question> _asked; // that still wait for their answers, the oldest first; commands among them
    std::vector<Question> _lost;  // with the last connection

    struct Shown : Question {
        Weak<Processable> who;
    };
    void forgetClosed();
    std::vector<Shown> _shown; // what open screens and pages have asked, the latest last
    Weak<Processable> _opening;

    void awaitAll(int beats);
    int _untilTold = 0; // so many heart beats, after a command whose answer is lost
};

} // namespace zk
