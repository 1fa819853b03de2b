/*
 * Keeps a background picture spread over the whole screen, also after a resize, with three endless
 * movies in the scene. coverScreen does the fitting and serves the loading screen too. The scene
 * has to take off its listener and its movies itself, which the destructor does.
 */
#include "module/modules/LoginModule/LoginScene.h"

#include "core/EventManager.h"
#include "engine/Scene.h"
#include "events/Net.h"
#include "module/common/ZelkUtil.h"

namespace zk {

// The larger ratio leaves no gap and lets the rest hang over: 1000 x 500 on a screen of 1200 x 900
// is scaled by 1.8 to 1800 x 900. The empty touch handler makes the picture take touches itself.
void coverScreen(Sprite* picture) {
    Size screen = the<Scene>().size(), own = picture->size();
    picture->scale(std::max(screen.width / own.width, screen.height / own.height));
    picture->onTouch({picture, [](const TouchEvent&) {}});
}

LoginScene::LoginScene(std::string_view picture) : _picture(add<Sprite>(picture)) {
    coverScreen(_picture.get());
    the<EventManager>().addEventListener(EventName::SCREEN_RESIZED, this, [this] { coverScreen(_picture.get()); });
    struct Effect {
        std::uint32_t movie;
        Point at;
    };
    for (const Effect& effect : {Effect{0x9830004A, {-400, 150}}, {0x9830004B, {400, 150}}, {0x98300049, {240, -210}}})
        _movies.push_back(ZelkUtil::playMovie(
            {.movieName = effect.movie, .parent = this, .x = effect.at.x, .y = effect.at.y, .loopTime = -1}));
}

LoginScene::~LoginScene() {
    // The listener holds a bare pointer to this scene, so it must not outlive it.
    the<EventManager>().removeAll(this);
    for (auto& movie : _movies) movie->dispose();
}

} // namespace zk
