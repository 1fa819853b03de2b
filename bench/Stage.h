/*
 * Sets up a client that benchmarks can drive by hand: a practice server in the same process, a
 * hidden window and a clock that stands still between frames. The constructor brings the game past
 * the login; after that frame() steps it, draw() paints it and wait() lets time pass without
 * painting.
 */
#pragma once
#include "base/Clock.h"
#include "engine/Background.h"
#include "engine/DeviceStore.h"
#include "engine/Scene.h"
#include "engine/Window.h"
#include "module/Game.h"
#include "module/ModuleManager.h"
#include "practice/PracticeServer.h"
#include "practice/PracticeTransport.h"
#include "state/LoginManager.h"
#include "state/world/WorldManager.h"

namespace zk {

// The whole client in the game, without a display. What a benchmark puts on it goes with it.
class Stage {
public:
    Stage() {
        DeviceStore::defaultFile = ":memory:";
        window();
        the<Clock>().stopByHand(1714521600);
        the<Scene>().resize({1280, 720});
        game = std::make_unique<Game>(std::make_unique<PracticeTransport>(std::make_shared<PracticeServer>()));
        the<LoginManager>().enterAtOnce();
        wait(.2);
    }

    void frame() {
        // The clock goes first, so that the game reads the time of the frame it is stepping.
        the<Clock>().advance(1 / 60.);
        game->frame(1 / 60.);
    }
    void wait(double seconds) {
        // Rounds up to whole frames: .02 seconds take two.
        for (; seconds > 0; seconds -= 1 / 60.) frame();
    }
    void draw() { window().draw(true); }
    void showMainScreen() {
        for (const char* key : {"World", "Main"}) the<ModuleManager>().open(key);
        wait(5);
        for (const char* key : {"OfflineAccounts", "OfflineOnlineTips"}) the<ModuleManager>().close(key);
        wait(1);
    }
    Node* root() { return the<Scene>().root(); }

    static AppWindow& window() {
        // One window for all stages, never deleted.
        static AppWindow* const one = new AppWindow({.width = 1280, .height = 720, .hidden = true});
        Background::sparesFrames = true; // as in front of a player
        return *one;
    }

    // Before game, so that it is made first and goes last.
    Client client;
    std::unique_ptr<Game> game;
};

} // namespace zk
