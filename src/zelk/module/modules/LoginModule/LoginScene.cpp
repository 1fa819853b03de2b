#include "module/modules/LoginModule/LoginScene.h"

#include "engine/Scene.h"
#include "engine/Sprite.h"
#include "module/common/ZelkUtil.h"

namespace zk {

void coverScreen(Sprite* picture) {
    Size screen = the<Scene>().size(), own = picture->size();
    picture->scale(std::max(screen.width / own.width, screen.height / own.height));
    picture->onTouch({picture, [](const TouchEvent&) {}});
}

LoginScene::LoginScene(std::string_view picture) {
    coverScreen(add<Sprite>(picture));
    struct Effect {
        std::uint32_t movie;
        Point at;
    };
    for (const Effect& effect : {Effect{0x9830004A, {-400, 150}}, {0x9830004B, {400, 150}}, {0x98300049, {240, -210}}})
        _movies.push_back(ZelkUtil::playMovie(
            {.movieName = effect.movie, .parent = this, .x = effect.at.x, .y = effect.at.y, .loopTime = -1}));
}

LoginScene::~LoginScene() {
    for (auto& movie : _movies) movie->dispose();
}

} // namespace zk
