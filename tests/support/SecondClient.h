#pragma once
#include "base/Clock.h"
#include "engine/Scene.h"
#include "module/Game.h"
#include "practice/PracticeTransport.h"
#include "protocol/Login.h"
#include "state/LoginManager.h"
#include "state/player/RoleManager.h"
#include "support/OtherPlayer.h"
#include "support/PlayerTest.h"

namespace zk {

// The game runs one client; only here do two take turns, so only here is it told which one the<...>() reaches.
Client*& currentClient();
template <Client** Current> struct CurrentClient {
    friend Client*& currentClient() { return *Current; }
};
template struct CurrentClient<&Client::_current>;

// Another whole client on the server of a test, with a screen and a player of its own.
class SecondClient {
public:
    SecondClient(PracticeServer& server, const std::string& account) : _first(currentClient()) {
        { OtherPlayer made(server, account); } // his role stays
        double now = the<Clock>().now();
        _client = std::make_unique<Client>();
        the<Clock>().stopByHand(now);
        the<Scene>().resize({1280, 720});
        auto shared = std::shared_ptr<PracticeServer>(std::shared_ptr<void>(), &server); // the test owns it
        _game = std::make_unique<Game>(std::make_unique<PracticeTransport>(shared));
        the<MsgManager>().timeToHandle = 10;
        the<LoginManager>().setAccount(account);
        the<LoginManager>().enterAtOnce();
        for (int i = 0; i < 10 && !the<RoleManager>().getHumanData(); ++i) frame();
        currentClient() = _first;
    }
    ~SecondClient() {
        currentClient() = _client.get();
        _game.reset();
        _client.reset(); // and the first one is current again
    }

    // What is done meanwhile is done on its screen, by its player.
    template <class Do> void turn(Do act) {
        currentClient() = _client.get();
        act();
        currentClient() = _first;
    }
    void frame() {
        the<Clock>().advance(1 / 60.);
        _game->frame(1 / 60.);
    }

private:
    Client* _first;
    std::unique_ptr<Client> _client;
    std::unique_ptr<Game> _game;
};

} // namespace zk
