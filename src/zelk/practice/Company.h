#pragma once
#include "practice/PracticeServer.h"
#include "protocol/RoleProp.h"

// Who else is on the practice server.
namespace zk {

PlayerInfo practiceInfo(const PracticeRole& player); // also of who is away
const std::vector<PlayerInfo>& practiceOthers();     // they talk and give, and stand nowhere
const PlayerInfo* practiceOther(const PlayerId& id);

inline bool isSameGuild(const PracticePlayer& one, const PracticePlayer& other) {
    return one.prop(RoleProp::gangId) != 0 && one.prop(RoleProp::gangId) == other.prop(RoleProp::gangId);
}

// Calls for everybody in the game whom the test lets pass.
template <class Test, class Call> void practiceEach(PracticeServer& server, Test&& fits, Call&& call) {
    for (const auto& each : server.players())
        if (auto one = each.lock(); one && one->inGame && fits(*one)) call(*one);
}
template <class Call> void practiceEach(PracticeServer& server, Call&& call) {
    practiceEach(
        server, [](PracticePlayer&) { return true; }, call);
}
template <class Message> void practiceTellAll(PracticeServer& server, const Message& message) {
    practiceEach(server, [&](PracticePlayer& one) { one.send(message); });
}

} // namespace zk
