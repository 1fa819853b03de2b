/*
 * Adds a second player, without a client of his own, to the server that the first one plays on.
 * SetUp() brings in only the first; join() or meet() must come before anything that goes through
 * _second.
 */
#pragma once
#include "practice/Fight.h"
#include "state/player/RoleManager.h"
#include "support/OtherPlayer.h"
#include "support/PlayerTest.h"

#include <algorithm>
#include <optional>

namespace zk {

// The player, and another one on the same server whom he can meet.
class TwoPlayersTest : public PlayerTest {
protected:
    void SetUp() override { enterGame(); }
    void TearDown() override {
        // It points to what _second holds, so it is cleared first.
        other = nullptr;
        _second.reset();
        PlayerTest::TearDown();
    }
    int copyType() const { return the<RoleManager>().getCopyType(); }
    PracticePlayer& hero() { return *server().player(the<RoleManager>().getPlayerId()); }

    // A second call drops the earlier player and makes another.
    void join() { other = &*_second.emplace(server()); }
    void meet(int room) {
        join();
        practiceEnterScene(*other, room, room);
    }
    template <class Message> void ask(const Message& message) { _second->ask(message); }
    void strike(const ObjId& monster, int skill = 2001) { _second->strike(monster, skill); }
    template <class Message> int heard() { return _second->heard<Message>(); }

    PracticePlayer* other = nullptr;

private:
    std::optional<OtherPlayer> _second;
};

} // namespace zk
