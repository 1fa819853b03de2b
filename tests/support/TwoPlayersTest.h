#pragma once
#include "practice/Fight.h"
#include "protocol/Login.h"
#include "state/player/RoleManager.h"
#include "support/PlayerTest.h"

#include <algorithm>

namespace zk {

// The player, and another one on the same server whom he can meet.
class TwoPlayersTest : public PlayerTest {
protected:
    void SetUp() override { enterGame(); }
    void TearDown() override {
        other = nullptr;
        PlayerTest::TearDown();
    }
    int copyType() const { return the<RoleManager>().getCopyType(); }
    PracticePlayer& hero() { return *server().player(the<RoleManager>().getPlayerId()); }

    // A second player on the same server. He has no screen here: he only asks the server.
    void join() {
        other = server().connect();
        ask(CGInitReq{.account = "other"});
        ask(CGCreateRoleReq{.career = 2, .roleName = "青衫客"});
        ask(CGLoginReq{server().rolesOf("other").front().role.playerId, false});
    }
    void meet(int room) {
        join();
        practiceEnterScene(*other, room, room);
    }
    template <class Message> void ask(const Message& message) {
        Bytes frame;
        writeNumber(frame, nameHash(typeName<Message>()));
        encode(message, frame);
        server().receive(*other, frame);
    }
    template <class Message> int heard() { // how often by the other, since he was asked last
        return int(std::ranges::count_if(std::exchange(other->out, {}), [](const Bytes& frame) {
            ByteView bytes = frame;
            std::uint64_t number = 0;
            readNumber(bytes, number);
            return number == nameHash(typeName<Message>());
        }));
    }
    std::shared_ptr<PracticePlayer> other;
};

} // namespace zk
