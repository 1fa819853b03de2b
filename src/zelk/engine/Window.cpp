/*
 * Opens an SDL window with an OpenGL ES context and stands between it and the scene. pollEvents()
 * waits, then passes what has come in through handle(), which turns positions into scene points
 * and sends keys and text to a focused edit box first. draw() paints the scene to the screen when
 * something asks for it, while shot() paints it into a texture and saves that. The constructor
 * marks the window as open only after every step has worked, so callers have to ask isOpen()
 * before they use the canvas.
 */
#include "engine/Window.h"

#include "base/Instance.h"
#include "base/Log.h"
#include "engine/Background.h"
#include "engine/EditBox.h"
#include "engine/Scene.h"

#include <GLES2/gl2.h>
#include <SDL.h>
#include <SDL_image.h>
#include <chrono>
#include <cmath>
#include <thread>
#include <utility>

namespace zk {

// What belongs to the window, kept out of the header so that SDL's types aren't needed there. The
// canvas depends on the context and the context on the window, which sets the order for making and
// destroying them.
struct AppWindow::Inner {
    SDL_Window* window = nullptr;
    SDL_GLContext context = nullptr;
    std::unique_ptr<Canvas> canvas;
    bool open = false;
    bool uncovered = true; // its pixels may be lost

    // Real pixels, which can be more than the window's units on a dense display. At least 1 each
    // way, so that later divisions hold for a window without area.
    Size pixels() const {
        int width = 1, height = 1;
        SDL_GL_GetDrawableSize(window, &width, &height);
        return {float(std::max(1, width)), float(std::max(1, height))};
    }
    // From the window's own units to the scene's points.
    Point toScene(float x, float y) const {
        int width = 1, height = 1;
        SDL_GetWindowSize(window, &width, &height);
        Size points = the<Scene>().size();
        // The window counts y from the top and the scene from the bottom. In a window of 800 by
        // 600 with a scene of 1200 by 900, (200, 150) becomes (300, 675).
        return {x / float(std::max(1, width)) * points.width, (1 - y / float(std::max(1, height))) * points.height};
    }
    void resized() {
        Size size = pixels();
        Size points = Scene::sizeFor(int(size.width), int(size.height));
        if (points != the<Scene>().size()) the<Scene>().resize(points);
        // Also when the size is the same: an exposed window has to be painted again.
        the<Scene>().redraw();
        uncovered = true;
    }
    void handle(const SDL_Event& event);
    void handleKey(const SDL_Keysym& key);
};

void AppWindow::Inner::handleKey(const SDL_Keysym& key) {
    // While a box has the focus it takes every key, and those not listed do nothing here; the
    // letters arrive apart from this, as SDL_TEXTINPUT.
    if (EditBox* box = EditBox::focused()) {
        switch (key.sym) {
        case SDLK_BACKSPACE: return box->deleteBackward();
        case SDLK_RETURN:
        case SDLK_KP_ENTER: return box->confirm();
        case SDLK_ESCAPE: return box->blur();
        default: return;
        }
    }
    the<Scene>().key(int(key.scancode)); // the key itself, whatever it writes
}

void AppWindow::Inner::handle(const SDL_Event& event) {
    Scene& scene = the<Scene>();
    switch (event.type) {
    // Only the mark changes; the window itself lives until the destructor.
    case SDL_QUIT: open = false; break;
    case SDL_WINDOWEVENT:
        if (event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED || event.window.event == SDL_WINDOWEVENT_EXPOSED)
            resized();
        break;
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
        // Mouse events that SDL makes out of touches are left out, as the fingers below already
        // report them.
        if (event.button.which != SDL_TOUCH_MOUSEID && event.button.button == SDL_BUTTON_LEFT)
            scene.touch(event.type == SDL_MOUSEBUTTONDOWN ? TouchEvent::Began : TouchEvent::Ended,
                        toScene(float(event.button.x), float(event.button.y)));
        break;
    case SDL_MOUSEMOTION:
        // Without the left button held, a motion is no drag and the scene isn't told.
        if (event.motion.which != SDL_TOUCH_MOUSEID && (event.motion.state & SDL_BUTTON_LMASK))
            scene.touch(TouchEvent::Moved, toScene(float(event.motion.x), float(event.motion.y)));
        break;
    case SDL_MOUSEWHEEL: {
        int x = 0, y = 0;
        // The position is asked for separately, in the window's units like that of a click.
        SDL_GetMouseState(&x, &y);
        scene.wheel(toScene(float(x), float(y)), event.wheel.preciseX * -60, event.wheel.preciseY * -60);
        break;
    }
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION:
    case SDL_FINGERUP: {
        // SDL gives finger positions as 0 to 1 of the window, so they are multiplied by the
        // scene's size directly and don't pass through toScene().
        Point at{event.tfinger.x * scene.size().width, (1 - event.tfinger.y) * scene.size().height};
        scene.touch(event.type == SDL_FINGERDOWN ? TouchEvent::Began
                    : event.type == SDL_FINGERUP ? TouchEvent::Ended
                                                 : TouchEvent::Moved,
                    at, int(event.tfinger.fingerId % 1000) + 1);
        break;
    }
    case SDL_TEXTINPUT:
        if (EditBox* box = EditBox::focused()) box->insertText(event.text.text);
        break;
    case SDL_TEXTEDITING:
        if (EditBox* box = EditBox::focused()) box->setComposition(event.edit.text);
        break;
    case SDL_KEYDOWN: handleKey(event.key.keysym); break;
    case SDL_APP_WILLENTERBACKGROUND: scene.onAppState(false); break;
    case SDL_APP_DIDENTERFOREGROUND: scene.onAppState(true); break;
    default: break;
    }
}

AppWindow::AppWindow(const AppWindowOptions& options) : _inner(std::make_unique<Inner>()) {
    // The hints count only if they are set before the video part starts.
    if (options.hidden) SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    // Without a graphics card a thread for each core would mostly wait for the others.
    SDL_setenv("LP_NUM_THREADS", "1", 0);
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) {
        WRITE_ERROR(std::string("no display: ") + SDL_GetError(), "window");
        return;
    }
    std::string_view driver = SDL_GetCurrentVideoDriver();
    // SDL may fall back to a driver without a display by itself. That is an error for a visible
    // window, unless the environment chose the driver.
    if (!options.hidden && !SDL_getenv("SDL_VIDEODRIVER") && (driver == "offscreen" || driver == "dummy")) {
        WRITE_ERROR("no display is there to open a window on", "window");
        return;
    }
    // These attributes apply to windows and contexts made afterwards, so they must come before
    // SDL_CreateWindow.
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0); // nor a stencil: both would make each pixel dearer
    Uint32 flags =
        SDL_WINDOW_OPENGL | SDL_WINDOW_ALLOW_HIGHDPI | (options.hidden ? SDL_WINDOW_HIDDEN : SDL_WINDOW_RESIZABLE);
    _inner->window = SDL_CreateWindow(options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
                                      options.width, options.height, flags);
    _inner->context = _inner->window ? SDL_GL_CreateContext(_inner->window) : nullptr;
    // One check for both failures, since without a window the context is null too.
    if (!_inner->context) {
        WRITE_ERROR(std::string("nothing can be drawn here: ") + SDL_GetError(), "window");
        return;
    }
    // A visible window waits for the display's refresh at each swap; a hidden one has nothing to
    // wait for.
    SDL_GL_SetSwapInterval(options.hidden ? 0 : 1);
    _inner->canvas = std::make_unique<Canvas>();
    _inner->open = true;
    Size pixels = _inner->pixels();
    Background::sparesFrames = !options.hidden;
    if (!options.hidden)
        PictureCache::pixelsPerPoint = pixels.height / Scene::sizeFor(int(pixels.width), int(pixels.height)).height;
}

AppWindow::~AppWindow() {
    // The canvas goes first, while the context it was made under still exists; then the context,
    // then its window.
    _inner->canvas.reset();
    if (_inner->context) SDL_GL_DeleteContext(_inner->context);
    if (_inner->window) SDL_DestroyWindow(_inner->window);
}

bool AppWindow::isOpen() const { return _inner->open; }
// There is a canvas only if the constructor got to its end; otherwise this would follow a null
// pointer.
Canvas& AppWindow::canvas() { return *_inner->canvas; }

void AppWindow::pollEvents(double waitAtMost) {
    SDL_Event event;
    // A wait of 0.0125 seconds becomes 12 milliseconds. The first event ends it early, and the
    // loop below then takes all others that are queued.
    if (int milliseconds = int(waitAtMost * 1000); milliseconds > 0) {
        if (SDL_WaitEventTimeout(&event, milliseconds)) _inner->handle(event);
    } else { // what is left of a frame, too short for the library to wait
        std::this_thread::sleep_for(std::chrono::duration<double>(waitAtMost));
    }
    while (SDL_PollEvent(&event)) _inner->handle(event);
}

bool AppWindow::draw(bool always) {
    Scene& scene = the<Scene>();
    // Before the check, so that a change made by the blinking can still count for this frame.
    if (EditBox* box = EditBox::focused()) box->blink();
    if (!isOpen() || (!always && !scene.needsDrawing())) return false;
    Size pixels = _inner->pixels();
    Canvas& canvas = *_inner->canvas;
    canvas.beginScreen(int(pixels.width), int(pixels.height), scene.size());
    canvas.clear({0, 0, 0, 255});
    scene.draw(canvas);
    // With always set, the exchange isn't reached and uncovered stays for the next ordinary call.
    // When endScreen() returns false, the buffers aren't swapped and the window keeps its picture.
    if (!canvas.endScreen(always || std::exchange(_inner->uncovered, false))) return false;
    SDL_GL_SwapWindow(_inner->window);
    return true;
}

bool AppWindow::shot(const std::string& pngFile, Size points) {
    if (!isOpen()) return false;
    int width = int(std::lround(points.width)), height = int(std::lround(points.height));
    SDL_SetWindowSize(_inner->window, width, height);
    Canvas& canvas = *_inner->canvas;
    RenderTexture target(points);
    canvas.begin(width, height, points);
    canvas.pushTarget(target);
    canvas.clear({0, 0, 0, 255});
    the<Scene>().draw(canvas);
    // Read while the target is still pushed, because popTarget() ends drawing into it.
    std::vector<std::uint8_t> pixels = canvas.readPixels();
    int rows = target.picture()->texture->height(), columns = target.picture()->texture->width();
    canvas.popTarget();
    canvas.end();
    // The surface only borrows the memory of pixels, which therefore has to outlive it. A row
    // takes columns * 4 bytes.
    SDL_Surface* surface =
        SDL_CreateRGBSurfaceWithFormatFrom(pixels.data(), columns, rows, 32, columns * 4, SDL_PIXELFORMAT_RGBA32);
    // A null surface skips the writing and counts as a failure; SDL_FreeSurface takes null as
    // well.
    bool written = surface && IMG_SavePNG(surface, pngFile.c_str()) == 0;
    if (!written) WRITE_ERROR(pngFile + " can't be written: " + SDL_GetError(), "window");
    SDL_FreeSurface(surface);
    return written;
}

} // namespace zk
