#pragma once
#include "base/Geometry.h"
#include "base/Object.h"

#include <memory>
#include <string>

namespace zk {

class Canvas;
class Game;

struct AppWindowOptions {
    int width = 1280;
    int height = 720;
    std::string title{};
    bool hidden = false; // draws without a display
};

// The window of the client: its drawing surface, and the player's touches, keys and text on their way to the scene.
class AppWindow {
public:
    explicit AppWindow(const AppWindowOptions& options);
    ~AppWindow();

    bool isOpen() const;                // it could be made, and has not been closed
    void pollEvents(double waitAtMost); // sleeps until something happens, at most so long
    bool draw(bool always = false);     // the scene, when it has changed; false when it has not
    // Draws the scene as a screen of so many points would show it, into a file.
    bool shot(const std::string& pngFile, Size points);
    Canvas& canvas();

private:
    struct Inner;
    std::unique_ptr<Inner> _inner;
};

} // namespace zk
