#pragma once
#include "engine/Movie.h"
#include "engine/Sprite.h"

namespace zk {

// What the screens before the game look like: a picture that fills the screen, with three looping effects over it.
class LoginScene : public NodeOf<LoginScene> {
public:
    explicit LoginScene(std::string_view picture);
    ~LoginScene() override;

private:
    Ref<Sprite> _picture;
    std::vector<Ref<MoviePlayer>> _movies;
};

// Scales a picture evenly until it covers the screen, and keeps touches from what lies below it.
void coverScreen(Sprite* picture);

} // namespace zk
