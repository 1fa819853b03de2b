/*
 * Opens a hidden window of its own and checks how screen sizes, input and the app's coming and
 * going reach the scene. The tests send events through SDL's queue and let the window poll them,
 * the way real input takes.
 */
#include "engine/Scene.h"
#include "engine/Window.h"
#include "support/PlayerTest.h"

#include <SDL.h>

namespace zk {
namespace {

// A window of its own; the one that all tests share draws on afterwards.
class DrawWindow : public PlayerTest {
protected:
    ~DrawWindow() override {
        // Done here rather than left to the members' destruction, so that making the shared
        // context current is the last step.
        window.reset();
        SDL_GL_MakeCurrent(_sharedWindow, _sharedContext);
    }
    void happens(SDL_Event event) {
        SDL_PushEvent(&event);
        window->pollEvents(0);
    }
    static SDL_Event mouse(Uint32 type, int x, int y) {
        SDL_Event event{};
        event.type = type;
        // SDL_Event is a union: assigning motion or button overwrites the type set above, so it is
        // given again.
        if (type == SDL_MOUSEMOTION) event.motion = {.type = type, .state = SDL_BUTTON_LMASK, .x = x, .y = y};
        else event.button = {.type = type, .button = SDL_BUTTON_LEFT, .x = x, .y = y};
        return event;
    }
    static SDL_Event finger(Uint32 type, float x, float y) {
        SDL_Event event{};
        event.tfinger = {.type = type, .fingerId = 5, .x = x, .y = y};
        return event;
    }

private:
    // Stands before window, since members are initialised in the order of their declaration and
    // the shared window must be noted first.
    SDL_Window* _sharedWindow = SDL_GL_GetCurrentWindow();
    SDL_GLContext _sharedContext = SDL_GL_GetCurrentContext();

protected:
    std::unique_ptr<AppWindow> window =
        std::make_unique<AppWindow>(AppWindowOptions{.width = 640, .height = 360, .hidden = true});
};

TEST_F(DrawWindow, ScreensOfAnyShapeHoldTheDesignSize) {
    // The smaller scale decides: 2400 x 1080 has 1.875 and 1.5 against 1280 x 720, and divided by
    // 1.5 it gives 1600 x 720. A screen without a size gets 1280 x 1280.
    struct {
        int width, height;
        Size points;
    } const cases[] = {
        {1280, 720, {1280, 720}}, {2560, 1440, {1280, 720}}, {2400, 1080, {1600, 720}},
        {1024, 768, {1280, 960}}, {0, 0, {1280, 1280}},
    };
    for (const auto& one : cases) {
        Size points = Scene::sizeFor(one.width, one.height);
        EXPECT_NEAR(points.width, one.points.width, .01f) << one.width << " x " << one.height;
        EXPECT_NEAR(points.height, one.points.height, .01f) << one.width << " x " << one.height;
    }
}

TEST_F(DrawWindow, TouchesArriveInPointsOfTheScene) {
    struct Hand : Object {
        std::vector<TouchEvent> touches;
        void feel(const TouchEvent& event) { touches.push_back(event); }
    };
    Ref<Hand> hand = new Hand;
    const std::vector<TouchEvent>& touches = hand->touches;
    Node* page = the<Scene>().root()->add<Node>()->size(1280, 720);
    page->onTouch({hand.get(), &Hand::feel});
    happens(mouse(SDL_MOUSEBUTTONDOWN, 100, 60));
    happens(mouse(SDL_MOUSEMOTION, 200, 60));
    happens(mouse(SDL_MOUSEBUTTONUP, 200, 90));
    happens(finger(SDL_FINGERDOWN, .25f, .25f));
    happens(finger(SDL_FINGERUP, .5f, .25f));
    // The window has half the scene's size and counts y downwards, so the mouse at 100, 60 is at
    // 200 and 720 - 120 = 600. Fingers come as fractions: .25, .25 is at 320, 540.
    struct {
        TouchEvent::Phase phase;
        Point at;
    } const expected[] = {
        {TouchEvent::Began, {200, 600}}, {TouchEvent::Moved, {400, 600}}, {TouchEvent::Ended, {400, 540}},
        {TouchEvent::Began, {320, 540}}, {TouchEvent::Ended, {640, 540}},
    };
    ASSERT_EQ(touches.size(), std::size(expected));
    for (std::size_t i = 0; i < touches.size(); ++i) {
        EXPECT_EQ(touches[i].phase, expected[i].phase) << i;
        EXPECT_LT(distance(touches[i].at, expected[i].at), .01f) << i;
    }
    page->remove();
}

TEST_F(DrawWindow, LeavesTheScreenComesBackAndCloses) {
    std::vector<bool> inSight;
    the<Scene>().onAppState = [&inSight](bool now) { inSight.push_back(now); };
    for (Uint32 type : {SDL_APP_WILLENTERBACKGROUND, SDL_APP_DIDENTERFOREGROUND}) happens({.type = type});
    EXPECT_EQ(inSight, (std::vector<bool>{false, true}));
    // The handler holds inSight by reference and the scene outlives this test, so it is replaced
    // before the list goes.
    the<Scene>().onAppState = [](bool) {};

    window->draw(true);
    EXPECT_FALSE(window->draw()) << "nothing has changed";
    the<Scene>().redraw();
    EXPECT_TRUE(window->draw());

    EXPECT_TRUE(window->isOpen());
    happens({.type = SDL_QUIT});
    EXPECT_FALSE(window->isOpen());
    EXPECT_FALSE(window->draw(true));
}

} // namespace
} // namespace zk
