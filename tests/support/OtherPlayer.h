#pragma once
#include "base/Codec.h"
#include "base/TypeName.h"
#include "practice/World.h"
#include "protocol/Combat.h"
#include "protocol/Login.h"

#include <map>
#include <memory>
#include <string>
#include <utility>

namespace zk {

// A second player on the server of a test. He has no screen: he only asks the server, and remembers what it has told.
class OtherPlayer {
public:
    explicit OtherPlayer(PracticeServer& server, const std::string& name = "青衫客") : _player(server.connect()) {
        ask(CGInitReq{.account = name});
        ask(CGCreateRoleReq{.career = 2, .roleName = name});
        ask(CGLoginReq{server.rolesOf(name).front().role.playerId, false});
    }
    PracticePlayer* operator->() const { return _player.get(); }
    PracticePlayer& operator*() const { return *_player; }
    const PlayerId& id() const { return _player->role.playerId; }

    template <class Message> void ask(const Message& message) {
        Bytes frame;
        writeNumber(frame, nameHash(typeName<Message>()));
        encode(message, frame);
        _player->server.receive(*_player, frame);
    }
    Bytes has() { // all that the server keeps of him
        _player->write();
        Bytes all;
        encode<PracticeRole>(*_player, all);
        return all;
    }
    // A monster that is put before him, so that he needn't walk there.
    void strike(const ObjId& monster, int skill = 2001) {
        MapPos at = practicePosition(*_player);
        _player->data<PracticeScene>().monsters.at(monster).pos = at;
        ask(CGUseSkillReq{.casterId = id(), .skillType = skill, .skillLevel = 1, .destPos = at, .targetId = monster});
    }
    template <class Message> int heard() { // how often, since this was last asked
        for (const Bytes& frame : std::exchange(_player->out, {})) {
            ByteView bytes = frame;
            std::uint64_t number = 0;
            readNumber(bytes, number);
            ++_heard[number];
        }
        return std::exchange(_heard[nameHash(typeName<Message>())], 0);
    }

private:
    std::shared_ptr<PracticePlayer> _player;
    std::map<std::uint64_t, int> _heard;
};

} // namespace zk
