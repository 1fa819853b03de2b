#pragma once
#include "engine/Movie.h"

#include <array>

namespace zk {

// What goes with a player: his pet at his heels, his magic weapon in the air behind him.
class Followers : public NodeOf<Followers> {
public:
    ~Followers() override;
    void show(std::uint32_t pet, std::uint32_t magicWeapon); // 0 for none
    void follow(int action, int direction);

private:
    struct Follower {
        std::uint32_t movie = 0;
        Ref<MoviePlayer> player;
    };
    void place(Follower& one, bool moves);

    std::array<Follower, 2> _all;
    int _action = 0, _direction = 0;
};

} // namespace zk
